/*
 * Runs the account part of the settings: linking, logging out, withdrawing, and the switches for
 * automatic login and the game service. OnCreated binds the switches, while the other actions are
 * operations called by name. UpdateUI only reads the current state from PluginManager and
 * UserOptions; the switch handlers change that state and then call TellScreen. Linking and the
 * game service login are routines, since both wait for PluginManager's result.
 */
#include "ui/settings/account_settings.h"

#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/restart.h"
#include "core/scene_util.h"
#include "core/texts/languages.h"
#include "engine/device/device.h"
#include "engine/widgets/button.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/settings/withdrawal_flow.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/toggle_button_ui.h"

COMPONENT(AccountSettings)

void AccountSettings::Describe(engine::ComponentClass& type) {
    // Templates bind operations by these strings, so a change here has to be made there too.
    type.Operation("LinkAccount", &AccountSettings::LinkAccount);
    type.Operation("LogoutAccount", &AccountSettings::LogoutAccount);
    type.Operation("WithdrawAccount", &AccountSettings::WithdrawAccount);
}

void AccountSettings::OnCreated() {
    if (auto* const autoLogin =
            Util::GetSpecificComponent<ToggleButtonUI>(object().Find("NationInfo/AutoLogin/Switch")))
        autoLogin->OnClickHandler = {this, &AccountSettings::SetAutoLogin};
    // The change takes time, so the handler only starts a routine and returns at once.
    if (auto* const games =
            Util::GetSpecificComponent<ToggleButtonUI>(object().Find("NationInfo/Gpgs/Switch")))
        games->OnClickHandler = {this, [this](bool isOn) { StartRoutine(SetGpgsLogin(isOn)); }};
    // The login can also change without the switch. The new value is ignored because UpdateUI asks
    // PluginManager itself.
    PluginManager::QBGpgsLoginChanged.Add({this, [this](bool) { UpdateUI(); }});
}

void AccountSettings::UpdateUI() {
    const bool isLinked = PluginManager::IsSNSAccount();
    Util::SetUILabel(object().Find("NationInfo/Btn_account/Label"), {"{0}", PluginManager::BRXCode});
    Util::SetUILabel(object().Find("NationInfo/Account/AccountLinkButton/AccountInfo"),
                     isLinked ? LocalizedText("{0}", PluginManager::GetKivLoginMailAddr())
                              : LocalizedText("계정을 연동해주세요."));
    Util::SetUISprite(object().Find("NationInfo/Account/AccountLinkButton/AccountInfo/Sprite"),
                      PluginManager::GetAccountInfoSprite());
    Util::SetUILabel(object().Find("NationInfo/Account/OSInfo"), {"OS: {0}", engine::GetSystemName()});
    Util::SetUILabel(object().Find("NationInfo/Account/MarketInfo"),
                     {"Market: {0}({1})", ZorvikIABManager::market(), Util::GetCountryCodeTo3letter()});
    if (auto* const autoLogin =
            Util::GetSpecificComponent<ToggleButtonUI>(object().Find("NationInfo/AutoLogin/Switch")))
        autoLogin->SetIsOn(UserOptions::instance().autoLogin());
    if (auto* const games =
            Util::GetSpecificComponent<ToggleButtonUI>(object().Find("NationInfo/Gpgs/Switch")))
        games->SetIsOn(PluginManager::QBGpgsIsLogin());
    // Logging out needs a linked account: without one the player could never come back.
    for (const char* const button : {"Btn_log", "NationInfo/Btn_withdraw"})
        Util::SetButtonEnable(object().Find(button), isLinked);
    // The button is only tinted, not disabled: a tap with a linked account still reaches
    // LinkAccount, which answers that it is linked already.
    if (auto* const link =
            Util::GetSpecificComponent<engine::Button>(object().Find("NationInfo/Account/AccountLinkButton")))
        link->SetColor(engine::Button::State::normal,
                       isLinked ? engine::Color{0.5f, 0.5f, 0.5f} : engine::Color());
}

// Links the account. The routine goes on without its screen, since the player has to log in anew afterwards.
static engine::Routine Link() {
    using enum PluginManager::AccountResult;
    const auto result = co_await PluginManager::LoginReq();
    if (result == succeeded) {
        // The session ends before the popup appears, not when it is confirmed, so the old login is
        // given up even if the player leaves the popup open. The restart waits for the button.
        HttpRequest::instance().ExpireSession();
        PanelPopup1BtnConfirm::ShowUrgentPopup("연동 완료", "연동이 완료되었습니다. 다시 로그인합니다.",
                                               Util::Restart);
    } else {
        // Any result other than success or cancellation is told as a failure. The session is kept
        // in both cases, so the player can go on as before.
        PanelPopupCenterText::Show(
            result == canceled ? "계정 연동을 취소하였습니다." : "계정 연동에 실패했습니다.", 1);
    }
}

void AccountSettings::LinkAccount() {
    if (PluginManager::IsSNSAccount()) return PanelPopupCenterText::Show("이미 연동되어 있습니다.", 1);
    // Started on HttpRequest's instance instead of this component, so that the routine does not
    // depend on the settings screen.
    HttpRequest::instance().StartRoutine(Link());
}

void AccountSettings::LogoutAccount() { PluginManager::LogoutReq(); }
void AccountSettings::WithdrawAccount() { WithdrawalFlow::StartFlow(); }

void AccountSettings::SetAutoLogin(bool isOn) {
    UserOptions::instance().SetAutoLogin(isOn);
    TellScreen();
}

// Logs in to or out of the game service. isOn is taken by value, so the routine has its own copy
// after the wait.
engine::Routine AccountSettings::SetGpgsLogin(bool isOn) {
    const bool isDone = co_await (isOn ? PluginManager::QBGpgsLogin() : PluginManager::QBGpgsLogout());
    // Only a completed logout is announced here. TellScreen runs after a failure as well, when the
    // real state may differ from what the tap asked for.
    if (isDone && !isOn)
        PanelPopupCenterText::ShowCenterMiddle("Google Play Game Service 로그아웃하였습니다.", 1.6f);
    TellScreen();
}
