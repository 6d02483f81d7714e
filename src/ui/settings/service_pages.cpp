/*
 * Connects the buttons of the settings with the popups, banners and outside pages they open. Most
 * handlers pass the click straight on. UpdateUI() hides the entries for coupons and customer
 * support when they can't be used. Customer support is the longest path: it needs the public
 * address and then a reply from the server before a page can open.
 */
#include "ui/settings/service_pages.h"

#include "commerce/attendance/panel_attendance.h"
#include "core/loaded_scene_check_util.h"
#include "core/outside_pages.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/user_options.h"
#include "ui/popups/dwarf_browser.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_staff_roll.h"
#include "ui/popups/popup_text_input.h"
#include "ui/profile/popup_privacy_setting.h"
#include "ui/settings/popup_locale_setting.h"
#include "ui/widget_util.h"

COMPONENT(ServicePages)

void ServicePages::Describe(engine::ComponentClass& type) {
    type.Operation("SetLocale", &ServicePages::SetLocale);
    type.Operation("ShowPrivacy", &ServicePages::ShowPrivacy);
    type.Operation("ShowHelp", &ServicePages::ShowHelp);
    type.Operation("ShowQNA", &ServicePages::ShowQNA);
    type.Operation("ShowCoupon", &ServicePages::ShowCoupon);
    type.Operation("ShowCafe", &ServicePages::ShowCafe);
    type.Operation("ShowAttendance", &ServicePages::ShowAttendance);
    type.Operation("ShowCredit", &ServicePages::ShowCredit);
    type.Operation("ShowZtArenaCustomerSupport", &ServicePages::ShowZtArenaCustomerSupport);
}

void ServicePages::UpdateUI() {
    Util::SetObjectVisible(object().Find("Coupon"), UserOptions::instance().couponEnabled);
    // The token tested here is the one that OpenCustomerSupport() sends, so the button is missing
    // when there would be nothing to send.
    Util::SetObjectVisible(object().Find("CustomerSupport"), !PluginManager::ZtArenaToken.empty());
}

void ServicePages::SetLocale() { PopupLocaleSetting::Show(); }
void ServicePages::ShowPrivacy() { PopupPrivacySetting::Show(); }

void ServicePages::ShowHelp() { PluginManager::ShowBasePlate(PluginManager::GetGroupCodeByNationOS); }
void ServicePages::ShowQNA() {
    constexpr int questions = 3;
    PluginManager::ShowBanner(questions);
    Util::ShowQNA();
}
void ServicePages::ShowCoupon() {
    constexpr int coupons = 5;
    PluginManager::ShowBanner(coupons);
    PanelPopupCoupon::Show();
}
void ServicePages::ShowCafe() { Util::GotoCafe(); }

void ServicePages::ShowAttendance() {
    // Attendance opens from the world map alone; elsewhere a note is shown for 1.6 seconds.
    if (!LoadedSceneCheckUtil::isWorldMap())
        return PanelPopupCenterText::Show("전략맵에서 확인해주세요.", 1.6f);
    PanelAttendance::ShowByUser();
}

void ServicePages::ShowCredit() { PopupStaffRoll::Show(); }

// Opens the launcher's own support page, which knows the player by session and address.
static engine::Routine OpenCustomerSupport() {
    const std::string address = co_await PluginManager::GetPublicIP();
    // Without an address the request is not sent, and the player sees no message.
    if (address.empty()) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/option/requestCSPage", {{"token", PluginManager::ZtArenaToken}, {"publicIp", address}},
        {.disableAutoRetry = true});
    // A failed request and a reply without "url" both end as an empty text, so one test covers
    // them.
    const std::string page = reply.success() ? reply.packet().Get("url", "") : "";
    if (!page.empty()) DwarfBrowser::Show(page, 1024, 576, true);
}
void ServicePages::ShowZtArenaCustomerSupport() {
    // The routine runs on HttpRequest and not on this component, so it isn't tied to the settings
    // staying open while it waits.
    HttpRequest::instance().StartRoutine(OpenCustomerSupport());
}
