/*
 * A click asks the plugin for the publisher's packages and then keeps the network indicator on
 * until they are ready or ten seconds have passed.
 */
#include "commerce/banners/special_package_button.h"

#include "engine/application.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/user_options.h"
#include "ui/network_indicator.h"

COMPONENT(SpecialPackageButton)

static constexpr std::string_view packages = "PackageList";

void SpecialPackageButton::Describe(engine::ComponentClass& type) {
    type.Operation("OnSpecialPackageClick", &SpecialPackageButton::OnSpecialPackageClick);
}

// The option is read when the component is enabled, so a later change of it does not show or hide
// the button by itself.
void SpecialPackageButton::OnEnabled() { object().SetActive(UserOptions::instance().specialPackageEnabled); }

void SpecialPackageButton::OnSpecialPackageClick() {
    PluginManager::ShowPlacementContent(packages);
    HttpRequest::instance().StartRoutine(WaitWithIndicator());  // the button may be hidden meanwhile
}

engine::Routine SpecialPackageButton::WaitWithIndicator() {
    constexpr float patience = 10;  // seconds; the platform may never have the packages
    NetworkIndicator::On();
    // Readiness is polled once a frame, and content that is ready at once ends the loop without
    // waiting. Both ways out lead to Off, which balances the On above.
    for (const double begin = engine::Application::instance().time().sinceStart;
         !PluginManager::CheckContentReady(packages) &&
         engine::Application::instance().time().sinceStart - begin < patience;)
        co_await engine::NextFrame();
    NetworkIndicator::Off();
}
