/*
 * Asks the server for new mail and lights the mark on the mail button. The timer, other callers
 * and AskLater all enter through CheckNewMail, which either starts Ask or leaves one delayed try.
 * Ask drops its own reply: OnReply hears it through the response handler and raises
 * OnCheckNewMail, to which the button listens.
 */
#include "social/mail/mail_checker.h"

#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "social/mail/panel_mail.h"
#include "ui/widget_util.h"

COMPONENT(MailChecker)
COMPONENT(TopMailButton)

void MailChecker::OnEnabled() {
    CentralTimer::instance().AddTimer(ClientConst::CHECK_NEW_MAIL_SECONDS, {this, &MailChecker::CheckAgain});
    HttpRequest::instance().AddResponseHandler("", {this, &MailChecker::OnReply});
}
void MailChecker::OnDisabled() {
    if (CentralTimer::HasInstance()) CentralTimer::instance().RemoveTimer({this, &MailChecker::CheckAgain});
    if (HttpRequest::HasInstance())
        HttpRequest::instance().RemoveResponseHandler("", {this, &MailChecker::OnReply});
}

void MailChecker::CheckNewMail(bool checkNow) {
    // With a minimum of 10 seconds, a call 4 seconds after the last check isn't due. AskLater then
    // waits the full 10 seconds, so the next question comes 14 seconds after the last one.
    const bool isDue =
        !m_asking.IsRunning() && !LoadedSceneCheckUtil::isBattleState() &&
        (ServerTime::Now() - m_lastChecked).totalSeconds() >= ClientConst::CHECK_NEW_MAIL_MIN_SECONDS;
    if (!checkNow && !isDue) {
        // Early calls share one waiting routine, so many of them lead to one question.
        if (!m_waiting.IsRunning()) m_waiting = StartRoutine(AskLater());
        return;
    }
    // The time is taken before the request, so a request that fails counts as a check, too.
    m_lastChecked = ServerTime::Now();
    m_asking = StartRoutine(Ask());
}

engine::Routine MailChecker::AskLater() {
    co_await engine::RealSeconds(ClientConst::CHECK_NEW_MAIL_MIN_SECONDS);
    CheckNewMail(false);
}
engine::Routine MailChecker::Ask() {
    const bool updatesGmMail =
        (ServerTime::Now() - m_lastGmMailUpdated).totalSeconds() > ClientConst::CHECK_UPDATE_GM_MAIL_SECONDS;
    // Noted before the answer comes, so a failed request isn't repeated with this flag until the
    // interval is over.
    if (updatesGmMail) m_lastGmMailUpdated = ServerTime::Now();
    co_await HttpRequest::SendAndWait("/mail/checkNewMail",
                                      {{"updateGmMail", updatesGmMail}, {"qbsn", PluginManager::BRXqbsn}},
                                      {.showNetworkIndicator = false});
}

// Not only the answer to Ask tells of new mail, but whatever has sent a letter to the player.
void MailChecker::OnReply(const Reply& reply) {
    // A reply without the member raises nothing, and the mark stays as it was.
    if (reply.body().Find("existNewMail")) OnCheckNewMail.Raise(reply.body().Get("existNewMail", false));
}

// ---- The button

void TopMailButton::Describe(engine::ComponentClass& type) {
    type.Operation("ShowMail", &TopMailButton::ShowMail);
}
void TopMailButton::OnEnabled() {
    self = this;
    UpdateMailIcon(false);
    const bool isOpen = !LoadedSceneCheckUtil::isBattleState();
    Util::SetButtonEnable(&object(), isOpen);
    if (!isOpen) return;
    // The listener is added before Init, which asks at once and whose answer must find it.
    MailChecker::instance().OnCheckNewMail.Add({this, &TopMailButton::UpdateMailIcon});
    MailChecker::instance().Init();
}
void TopMailButton::OnDisabled() {
    if (MailChecker::HasInstance())
        MailChecker::instance().OnCheckNewMail.Remove({this, &TopMailButton::UpdateMailIcon});
}
void TopMailButton::UpdateMailIcon(bool exist) { Util::SetObjectVisible(object().Find("new"), exist); }
void TopMailButton::SetExistNewMail(bool exist) {
    if (self) self->UpdateMailIcon(exist);
}
void TopMailButton::ShowMail() { PanelMail::ShowMailPanel(); }
