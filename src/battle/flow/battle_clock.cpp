/*
 * Counts down the time of a battle or of a unit's turn and ends the battle when it runs out.
 * SetBattleTimer takes the end that GetDeadline gives for the battle mode, and StartTimer hands it
 * to the BattleTimer on the screen together with OnAlarm and OnTimeOver. End times told ahead for
 * later unit turns wait in m_expireTimes until their turn comes. When the time is over, a match is
 * told of it, while a battle without one goes through EndByTime, which marks it as ended before
 * the script runs.
 */
#include "battle/flow/battle_clock.h"

#include "battle/battle_timer.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/record/undo.h"
#include "battle/time_controller.h"
#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "net/server_time.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "pvp/brawl/brawl_tags.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/user_spells/user_spell_rule.h"
#include "script/event_scenario.h"
#include "social/missions/panel_mission_info.h"
#include "ui/depth_manager.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;
using Zorvik::UnitSide;

// ---- The end of the time

DateTime BattleClock::GetExpireTimeOfUnitTurn() const {
    const DateTime now = ServerTime::Now();
    // A time told through SetExpireTime goes before the match's turn time. One that has passed
    // already becomes one second from now, so that the countdown still starts and runs out: told
    // 12:00:00 and read at 12:00:05, the turn ends at 12:00:06.
    if (const auto known = m_expireTimes.find(UnitTurns().currentUnitTurnIdx); known != m_expireTimes.end())
        return known->second > now ? known->second : now + TimeSpan::FromSeconds(1);
    const UnitData* const unit = UnitTurns().unitTurnOwner();
    const BattleMatch* const match = BattleMatch::Current();
    const auto seconds =
        match ? match->GetTurnTime(unit ? unit->uid() : 0, UnitTurns().currentUnitTurn()) : std::nullopt;
    // Without a match, or before it has told the turn time, this is MaxValue, for which
    // SetBattleTimer starts nothing.
    return seconds ? now + TimeSpan::FromSeconds(*seconds) : DateTime::MaxValue;
}

BattleClock::Deadline BattleClock::GetDeadline() const {
    const auto in = [](int minutes) { return ServerTime::Now() + TimeSpan::FromMinutes(minutes); };
    switch (TheBattle().battleMode()) {
        case BattleMode::Siege: {
            // A siege that goes on later may have outlived its match-up.
            const auto town = ActingTown();
            const auto matchUp = town ? town->matchUp() : nullptr;
            // An empty Deadline holds MaxValue and so means no clock, just as in the default case.
            return matchUp ? Deadline{matchUp->limitTime, 300} : Deadline();
        }
        case BattleMode::Competition_Annihilation:
        case BattleMode::Competition_Brawl:
            return {GetExpireTimeOfUnitTurn(), ClientConst::competitionAlarmTime};
        case BattleMode::AnnihilationWar:
            return {in(ClientConst::annihilationWarExpireTime), ClientConst::annihilationWarAlarmTime};
        case BattleMode::BattleField:
            return {in(ClientConst::BattleFieldExpireTime), ClientConst::BattleFieldAlarmTime};
        case BattleMode::GuildSiegeWar:
            return {in(ClientConst::GuildSiegeWarBattleExpireTime),
                    ClientConst::GuildSiegeWarBattleAlarmTime};
        default:
            return {};
    }
}

// With init the alarm and the handler for the end are set as well. Without it only the end time
// moves, and alarmSeconds is ignored.
void BattleClock::StartTimer(Deadline deadline, bool init, bool opponentWait) {
    BattleTimer* const timer = BattleTimer::Shown();
    if (!timer) return;
    timer->StartTimer(deadline.expireTime, init, opponentWait);
    if (!init) return;
    timer->AddAlarm(deadline.alarmSeconds, {this, &BattleClock::OnAlarm});
    timer->OnTimeOver = {this, &BattleClock::OnTimeOver};
}

void BattleClock::SetBattleTimer(bool opponentWait) {
    const Deadline deadline = GetDeadline();
    if (deadline.expireTime == DateTime::MaxValue) return;
    UIComponents::instance().SetVisible("BattleTimer", true);
    UIComponents::instance().SetVisible("TopUserSpellGauge", UserSpellRule::IsOn());
    const UnitData* const replacement = BrawlTags::taggingUnitData();
    if (!replacement || replacement != UnitTurns().unitTurnOwner())
        return StartTimer(deadline, true, opponentWait);
    // A unit that takes the place of another in its turn has what is left of that turn's time.
    if (BattleTimer* const timer = BattleTimer::Shown(); timer && opponentWait)
        timer->WaitForOpponent();
    else
        MultiplayIndicator::Off(true);
}

void BattleClock::StopTimer() {
    if (BattleTimer* const timer = BattleTimer::Shown()) timer->StopTimer();
}

void BattleClock::SetExpireTime(int unitTurnIdx, DateTime expireTime) {
    // The running turn gets its new end at once, and a later one keeps it for
    // GetExpireTimeOfUnitTurn. The time of a turn that is already past fits neither condition and
    // is dropped.
    if (unitTurnIdx == UnitTurns().currentUnitTurnIdx) StartTimer({expireTime}, false, false);
    if (unitTurnIdx > UnitTurns().currentUnitTurnIdx) m_expireTimes[unitTurnIdx] = expireTime;
}

void BattleClock::AddUnitTurnTime(int seconds, int alarmSeconds) {
    const BattleTimer* const timer = BattleTimer::Shown();
    // MaxValue is no countdown that could be extended. The start is made with init, so the alarm
    // is set for the new end: with 20 seconds left, 15 more make it 35.
    if (timer && timer->expireTime() != DateTime::MaxValue)
        StartTimer({timer->expireTime() + TimeSpan::FromSeconds(seconds), alarmSeconds}, true, false);
}

// ---- After the end of the time

// After the alarm the player is warned as each turn begins.
void BattleClock::OnAlarm(int) {
    // The flag goes up at the first alarm, so a later one, as after AddUnitTurnTime, adds no
    // second listener and the warning isn't doubled. Multiplay modes return before the flag is
    // touched.
    if (TheBattle().isMultiplayMode() || std::exchange(m_isTimeShort, true)) return;
    Turns().OnTurnOwnerChanged.Add([] {
        if (runningBattle.currentTurnOwner == UnitSide::OWN && !runningBattle.isEndBattle)
            PanelPopupCenterText::ShowCenterMiddle("전투 제한 시간이 얼마 남지 않았습니다.", 1,
                                                   EnumData::PanelPopupCenterTextColor::red);
    });
}

void BattleClock::OnTimeOver() {
    if (BattleMatch* const match = BattleMatch::Current())
        match->OnTimeOver();
    else
        Turns().StartRoutine(EndByTime());
}

// The script sees that the time is over, and has the battle lost.
engine::Routine BattleClock::EndByTime() {
    if (BattleRecorder::Manager::IsPaying()) co_await engine::While(BattleRecorder::Manager::IsPaying);
    // The battle can end while the payment is awaited, and then that result stands.
    if (runningBattle.isEndBattle) co_return;
    // Both flags are set before the next wait, so a second run of this routine stops at the check
    // above.
    runningBattle.isTimeOver = runningBattle.isEndBattle = true;
    DepthManager::instance().PopAllNormalPopups();
    PanelMissionInfo::Hide();
    // This has to come before the loop below, which hides the very panel that is asked about here.
    if (UIComponents::instance().IsActiveSelf("TurnUnDo1ActionPanel"))
        BattleRecorder::Manager::OnCancelUndo();
    for (const char* const panel :
         {"MiniMapPanel", "OwnTroopPanel", "UnitInfo", "TurnUnDo1ActionPanel", "TileInfo", "PopupPause"})
        UIComponents::instance().SetVisible(panel, false);
    TimeController::instance().Resume();
    // A script that runs already can be past its check for the defeat.
    co_await engine::While([] { return runningScript.isRunningMain; });
    co_await EventScenario::instance().RunAsRoutine();
}
