/*
 * Runs two widgets over the world map: a label that shows the player's protection and is renewed
 * by a timer of one second, and a closer that hides a group of buttons on a touch or the back key.
 * Both sign up for calls from shared managers and must sign off again when they end.
 */
#include "world/menu/map_widgets.h"

#include "core/back_button.h"
#include "core/central_timer.h"
#include "engine/application.h"
#include "player/my_user_data.h"

COMPONENT(WorldProtectTime)
COMPONENT(PanelBtnController)

void WorldProtectTime::Describe(engine::ComponentClass& type) {
    type.Field("status", &WorldProtectTime::m_statusUI);
}
void WorldProtectTime::OnStarted() {
    UpdateUI();
    CentralTimer::instance().AddTimer(1, {this, &WorldProtectTime::UpdateUI});
}
void WorldProtectTime::OnDestroyed() {
    // The timer is found by the same object and method that were given to AddTimer, so the two
    // must stay alike.
    CentralTimer::instance().RemoveTimer({this, &WorldProtectTime::UpdateUI});
}

static LocalizedText TextOf(TimeSpan time) {
    // From 24 hours on, minutes give way to days: 50 hours read as 2 days and 2 hours, while 23
    // hours and 59 minutes are still shown as such.
    if (time.totalHours() >= 24) return {"{0}일 {1}시간", time.days(), time.hours()};
    return {"{0}시간 {1}분", time.hours(), time.minutes()};
}
void WorldProtectTime::UpdateUI() {
    if (!m_statusUI) return;
    using Status = MyUserData::ProtectionStatus;
    const MyUserData& player = Mine();
    const Status status = player.protectionStatus();
    m_statusUI->SetColor(status == Status::AbsoluteProtected ? engine::Color{0, 1, 0} : engine::Color{});
    m_statusUI->SetContext(status == Status::AbsoluteProtected ? LocalizedText("절대보호")
                           : status == Status::Protected       ? TextOf(player.protectionDuration())
                                                               : LocalizedText("없음"));
}

void PanelBtnController::OnEnabled() {
    m_isOpening = true;
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->AddBackButtonListener({this, &PanelBtnController::Close});
}
void PanelBtnController::OnDisabled() {
    if (BackButtonManager* const back = BackButtonManager::instance())
        back->RemoveBackButtonListener({this, &PanelBtnController::Close});
}
void PanelBtnController::OnUpdate() {
    // The first update after opening is skipped whole, since it may still see the end of the tap
    // that opened the group.
    if (std::exchange(m_isOpening, false)) return;
    for (const engine::Touch& touch : engine::Application::instance().input().touches())
        if (touch.phase == engine::TouchPhase::ended) return Close();
}
void PanelBtnController::Close() {
    if (engine::Object* const group = object().parent()) group->SetActive(false);
}
