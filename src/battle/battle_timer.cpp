/*
 * Runs the battle clock from two sources of time: the distance between the end and the server's
 * time, or a count of seconds of its own for replays and waits. StartTimer sets both and registers
 * UpdateTime with the central timer at 0.1 seconds; that tick writes the label, rings the alarm
 * and reports the end, while OnUpdate moves the display of a competition. A wait freezes the
 * seconds left, and GoOn turns them back into an end time.
 */
#include "battle/battle_timer.h"

#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "engine/application.h"
#include "net/server_time.h"
#include "pvp/competition/competition_profile.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "ui/construction.h"
#include "ui/ui_components.h"

COMPONENT(BattleTimer)

void BattleTimer::Describe(engine::ComponentClass& type) {
    type.Field("timeLabel", &BattleTimer::m_timeLabel);
}

BattleTimer* BattleTimer::Shown() {
    engine::Object* const shown = UIComponents::instance().Item("BattleTimer");
    return shown ? shown->Get<BattleTimer>() : nullptr;
}

void BattleTimer::Init() {
    m_alarmSec = 0;
    m_onAlarm = nullptr;
    OnTimeOver = nullptr;
    m_timeOver = false;
    // ShowTime never gets a negative number from UpdateTime, so -1 makes the next call write the
    // label even if the seconds are the same as before.
    m_shownSeconds = -1;
    m_expireTime = DateTime::MaxValue;
    if (!TheBattle().isMultiplayMode() || m_profile) return;
    m_profile = Util::InstantiateOnUIRoot<CompetitionProfile>(PrefabsLib::competitionBattleTimer());
    if (!m_profile) return;
    for (int i = 0; i < object().childCount(); ++i) object().Child(i)->SetActive(false);
    m_profile->object().SetParent(&object());
    m_timeLabel = m_profile->time();
}

void BattleTimer::StartTimer(DateTime expireTime, bool init, bool opponentWait) {
    if (init) Init();
    m_opponentWait = false;
    m_expireTime = expireTime;
    m_ownSec = static_cast<float>((expireTime - ServerTime::Now()).totalSeconds());
    m_totalSeconds = remainSec();
    if (TheBattle().isMultiplayMode()) {
        if (opponentWait && !runningBattle.isEndBattle)
            WaitForOpponent();
        else
            MultiplayIndicator::Off(false);
        UpdateTime();
        if (m_profile) m_profile->ShowTurn(runningBattle.currentTurnOwner);
    }
    CentralTimer& timer = CentralTimer::instance();
    // Removed first, so that a clock which is started again while it runs stays registered only
    // once.
    timer.RemoveTimer({this, &BattleTimer::UpdateTime});
    timer.AddTimer(0.1f, {this, &BattleTimer::UpdateTime});
}

void BattleTimer::WaitForOpponent(float seconds) {
    constexpr float longest = ClientConst::CompetitionOpponentWaitExpireSec;
    // Read before the flag is set, because remainSecFloat answers with m_ownSec itself during a
    // wait.
    m_ownSec = remainSecFloat();
    m_opponentWait = true;
    MultiplayIndicator::On("상대방을 기다리고 있습니다.", std::min(seconds, longest),
                           {this, &BattleTimer::GoOn});
}
void BattleTimer::GoOn(float) {
    // Must be read while m_opponentWait still holds: expireTime then adds the frozen seconds to
    // the present server time. With the flag cleared first it would give the old end, and the wait
    // would eat up the player's time.
    m_expireTime = expireTime();
    m_opponentWait = false;
}
DateTime BattleTimer::expireTime() const {
    return m_opponentWait ? ServerTime::Now() + TimeSpan::FromSeconds(m_ownSec) : m_expireTime;
}

void BattleTimer::StopTimer() {
    if (std::exchange(m_opponentWait, false)) MultiplayIndicator::Off();
    Init();
    CentralTimer::instance().RemoveTimer({this, &BattleTimer::UpdateTime});
}

void BattleTimer::AddAlarm(int alarmSec, engine::Callback<void(int)> onAlarm) {
    m_alarmSec = alarmSec;
    m_onAlarm = std::move(onAlarm);
}

float BattleTimer::remainSecFloat() const {
    if (runningMatch.isReplayBattle || m_opponentWait) return m_ownSec;
    return static_cast<float>((m_expireTime - ServerTime::Now()).totalSeconds());
}
int BattleTimer::remainSec() const {
    constexpr float most = 1e9f;  // for a clock without an end
    // Rounding up shows 0.2 seconds as 1. The cap comes before the cast, since DateTime::MaxValue
    // lies further away than an int can count in seconds.
    return static_cast<int>(std::ceil(std::min(remainSecFloat(), most)));
}

void BattleTimer::ShowTime(int seconds) {
    if (!m_timeLabel || std::exchange(m_shownSeconds, seconds) == seconds) return;
    if (TheBattle().isMultiplayMode())
        m_timeLabel->SetContext({"{0}", seconds});
    else
        m_timeLabel->SetContext({"{0:00}:{1:00}", seconds / 60, seconds % 60});
}

void BattleTimer::UpdateTime() {
    if (runningMatch.isPending) return;
    const int left = remainSec();
    // Whole hours are dropped: 3725 seconds become 125, shown as 02:05 outside of multiplayer.
    ShowTime(std::max(left, 0) % 3600);
    // Since the rest is rounded up, -0.5 still counts as 0; the time is over only once a full
    // second has passed after the end.
    if (left < 0) {
        // Taken off before the handler is called, so a clock that the handler starts stays
        // registered.
        CentralTimer::instance().RemoveTimer({this, &BattleTimer::UpdateTime});
        m_timeOver = true;
        if (OnTimeOver) OnTimeOver();
    } else if (left == m_alarmSec && m_onAlarm) {
        m_onAlarm(left);
    } else if (m_profile && !runningMatch.isReplayBattle) {
        m_profile->WarnOfSeasonEnd();
    }
}

void BattleTimer::OnUpdate() {
    if (!m_profile || runningMatch.isPending || !runningBattle.isBattleStart) return;
    if (runningMatch.isReplayBattle) m_ownSec -= engine::Application::instance().time().delta;
    // The share of the turn that is left: 12 of 30 seconds give 0.4. A total below 1 gives 0
    // instead of a division by zero.
    m_profile->ShowTimeLeft(runningBattle.currentTurnOwner,
                            m_totalSeconds < 1 ? 0 : remainSecFloat() / static_cast<float>(m_totalSeconds));
}

void BattleTimer::OnApplicationPause(bool paused) {
    const bool isIdle = m_expireTime == DateTime::MaxValue;
    // Time went on during the pause, so the clock catches up at once. Without a started clock the
    // end is still MaxValue, and there is nothing to update.
    if (!paused && !isIdle) UpdateTime();
}
void BattleTimer::OnDestroyed() {
    if (CentralTimer::HasInstance()) CentralTimer::instance().RemoveTimer({this, &BattleTimer::UpdateTime});
}
