// The login on the title: leads the player into the game, with the publisher's account, with that of the
// desktop's launcher, or with that of a region's own platform.
#pragma once

#include "net/http_request.h"
#include "ui/ui_label_localized.h"

class LoginUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // Shows the login buttons; to be called once the patch is done.
    void ShowButtons();
    void TryAutoLogin();  // for players who were logged in before

    void ClickBRXLoginRequest();
    void ClickBRXLogoutRequest();
    void ClickZtArenaLoginRequest();
    void ClickVQRLoginRequest();

    void OnEnabled() override;
    void OnStarted() override;

private:
    // A way to log in: how the login is checked, and what to say when that fails.
    struct Road {
        void (LoginUI::*begin)();
        const char* failed;
        const char* title;
    };
    static const Road publisher, launcher;

    engine::Routine LoginWithAccount();
    engine::Routine LoginWithLauncher();
    engine::Routine LoginWithRegion();
    void SendBRXLoginRequest();
    void OnBRXLoginValidationResult(const Reply& reply);
    void OnLauncherLoginValidationResult(const Reply& reply);
    void InformValidationFailed(const Road& road, int code);

    void SendLoginRequest(int channelType = 0);
    void OnLogin(const Reply& reply);
    void OnAccepted(const Reply& reply);
    void OnRefused(const Reply& reply);

    void SetWaiting(bool waiting);
    void SetLoginResult(const char* text);
    // Ends this login; the player may begin another.
    void End(const char* loginResult);
    void LogOut(const char* loginResult);

    bool m_waiting = false;             // a login is on its way
    std::string m_authid;               // the id by which the game server knows the player
    std::string m_loggedInCountryCode;  // two letters
    engine::Ref<UILabelLocalized> m_LoginLog, m_version;
    engine::Ref<engine::Object> m_login, m_launcher, m_region;  // buttons
    engine::Ref<engine::Object> m_logout;  // button for players who are logged in at the publisher
};
