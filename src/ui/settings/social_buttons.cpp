/*
 * Shows the buttons for the device's game service and the forum where they are available, and
 * keeps the login label current. OpenGames() and HasForum() are static because the menu of the
 * settings button uses them too.
 */
#include "ui/settings/social_buttons.h"

#include "core/build.h"
#include "core/outside_pages.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "player/user_options.h"
#include "ui/widget_util.h"

COMPONENT(SocialButtons)

void SocialButtons::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickGPGS", &SocialButtons::OnGPGS);
    type.Operation("OnClickCommunity", &SocialButtons::OnCommunity);
}

bool SocialButtons::HasForum() {
    return Util::GetPlatformType() != EnumData::PlatformType::Standalone &&
           Util::IsValidCountryCode(EnumData::CountryCode::GLB) && UserOptions::instance().communityEnabled &&
           Util::HasCommunity();
}
void SocialButtons::OnStarted() {
    Util::SetObjectVisible(object().Find("Gpgs"), Platform::instance().HasGames());
    Util::SetObjectVisible(object().Find("Community"), HasForum());
    PluginManager::QBGpgsLoginChanged.Add({this, &SocialButtons::UpdateGPGSBtn});
    // The event tells of later changes, so the label needs the present state once at the start.
    UpdateGPGSBtn(PluginManager::QBGpgsIsLogin());
    // Comes after the buttons are hidden or shown, so that the grid is arranged for their final
    // state.
    if (auto* const grid = object().Get<engine::Grid>()) grid->Reposition();
}

void SocialButtons::UpdateGPGSBtn(bool isLogin) {
    Util::SetUILabel(object().Find("Gpgs/Label"), isLogin ? "업적" : "게임 서비스 로그인");
}

void SocialButtons::OnCommunity() { Util::GotoCommunity(); }

static engine::Routine Login() {
    if (co_await PluginManager::QBGpgsLogin()) PluginManager::QBGpgsLoadAchievementData();
}
void SocialButtons::OpenGames() {
    // A signed-in player sees the achievements at once. Otherwise this click just signs in and
    // loads their data, and another click shows them.
    if (PluginManager::QBGpgsIsLogin()) return PluginManager::QBGpgsShowAchievement();
    HttpRequest::instance().StartRoutine(Login());
}
