// Battles against the clock, and what happens when the time is over.

#include "battle/battle_timer.h"
#include "battle/effects/effect_create_object.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/record/undo.h"
#include "battle/record/unit_records.h"
#include "battle/time_controller.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "engine/application.h"
#include "net/server_time.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "pvp/brawl/brawl_tags.h"
#include "pvp/user_spells/user_spell_action.h"
#include "pvp/user_spells/user_spell_rule.h"
#include "social/missions/panel_mission_info.h"
#include "ui/depth_manager.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;
using Zorvik::UnitSide;

void ControlFlow::OnUpdate() {
    if (runningBattle.isBattleStart && !runningBattle.isEndBattle)
        runningBattle.used.battlePlayTime += engine::Application::instance().time().unscaledDelta;
}

// ---- When the time ends

DateTime ControlFlow::GetExpireTimeOfUnitTurn() const {
    const DateTime now = ServerTime::Now();
    if (const auto known = m_expireTimes.find(currentUnitTurnIdx); known != m_expireTimes.end())
        return known->second > now ? known->second : now + TimeSpan::FromSeconds(1);
    const UnitData* const unit = unitTurnOwner();
    const BattleMatch* const match = BattleMatch::Current();
    const auto seconds = match ? match->GetTurnTime(unit ? unit->uid() : 0, currentUnitTurn()) : std::nullopt;
    return seconds ? now + TimeSpan::FromSeconds(*seconds) : DateTime::MaxValue;
}

ControlFlow::Deadline ControlFlow::GetDeadline() const {
    const auto in = [](int minutes) { return ServerTime::Now() + TimeSpan::FromMinutes(minutes); };
    switch (TheBattle().battleMode()) {
        case BattleMode::Siege: {
            const int townId = ActingTownId();
            const auto& town = (*Mine().towns)[townId];
            return town ? Deadline{town->limitTime(), 300} : Deadline();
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

BattleTimer* ControlFlow::battleTimer() {
    engine::Object* const shown = UIComponents::instance().Item("BattleTimer");
    return shown ? shown->Get<BattleTimer>() : nullptr;
}

void ControlFlow::StartTimer(Deadline deadline, bool init, bool opponentWait) {
    BattleTimer* const timer = battleTimer();
    if (!timer) return;
    timer->StartTimer(deadline.expireTime, init, opponentWait);
    if (!init) return;
    timer->AddAlarm(deadline.alarmSeconds, {this, &ControlFlow::OnAlarm});
    timer->OnTimeOver = {this, &ControlFlow::OnTimeOver};
}

void ControlFlow::SetBattleTimer(bool opponentWait) {
    const Deadline deadline = GetDeadline();
    if (deadline.expireTime == DateTime::MaxValue) return;
    UIComponents::instance().SetVisible("BattleTimer", true);
    UIComponents::instance().SetVisible("TopUserSpellGauge", UserSpellRule::IsOn());
    // A unit that takes the place of another in its turn has what is left of that turn's time.
    const UnitData* const replacement = BrawlTags::taggingUnitData();
    if (!replacement || replacement != unitTurnOwner()) StartTimer(deadline, true, opponentWait);
}

void ControlFlow::SetExpireTime(int unitTurnIdx, DateTime expireTime) {
    if (unitTurnIdx == currentUnitTurnIdx) StartTimer({expireTime}, false, false);
    if (unitTurnIdx > currentUnitTurnIdx) m_expireTimes[unitTurnIdx] = expireTime;
}

void ControlFlow::AddUnitTurnTime(int seconds, int alarmSeconds) {
    const BattleTimer* const timer = battleTimer();
    if (timer && timer->expireTime() != DateTime::MaxValue)
        StartTimer({timer->expireTime() + TimeSpan::FromSeconds(seconds), alarmSeconds}, true, false);
}

// ---- When the time is over

// After the alarm the player is warned as each turn begins.
void ControlFlow::OnAlarm(int) {
    if (TheBattle().isMultiplayMode() || std::exchange(m_isTimeShort, true)) return;
    OnTurnOwnerChanged.Add([] {
        if (runningBattle.currentTurnOwner == UnitSide::OWN && !runningBattle.isEndBattle)
            PanelPopupCenterText::ShowCenterMiddle("전투 제한 시간이 얼마 남지 않았습니다.", 1,
                                                   EnumData::PanelPopupCenterTextColor::red);
    });
}

void ControlFlow::OnTimeOver() {
    if (BattleMatch* const match = BattleMatch::Current())
        match->OnTimeOver();
    else
        StartRoutine(EndByTime());
}

// The script sees that the time is over, and has the battle lost.
engine::Routine ControlFlow::EndByTime() {
    if (runningBattle.isEndBattle) co_return;
    runningBattle.isTimeOver = runningBattle.isEndBattle = true;
    DepthManager::instance().PopAllNormalPopups();
    PanelMissionInfo::Hide();
    if (UIComponents::instance().IsActiveSelf("TurnUnDo1ActionPanel"))
        BattleRecorder::Manager::OnCancelUndo();
    for (const char* const panel :
         {"MiniMapPanel", "OwnTroopPanel", "UnitInfo", "TurnUnDo1ActionPanel", "TileInfo", "PopupPause"})
        UIComponents::instance().SetVisible(panel, false);
    TimeController::instance().Resume();
    co_await RunEvents();
}

// ---- Skipping what a unit could still do

bool ControlFlow::CanSkipTurnStatus() const {
    using enum ControlStatus;
    if (atkType == EnumData::AttackType::postAttack) return false;
    switch (runningBattle.controlStatus.value_or(DONE)) {
        case TURN_START:
        case MOVING:
        case DOSOMETHING:
        case PINCER:
        case END_OWN_TURN:
        case DONE:
        case CHECK_RESULT:
        case TURN_TRANSITION:
            return false;
        default:
            return true;
    }
}

void ControlFlow::SkipControllingUnitAction() {
    BattleMatch* const match = BattleMatch::Current();
    UnitData* const unit = match ? unitTurnOwner() : m_controllingUnit;
    if (unit && match)
        match->SkipTurn(*unit);
    else if (unit)
        UnitActionCompleted(*unit);
}

void ControlFlow::SkipTurn() {
    CancelAllAction(false);
    // Popups stay open for whoever only watches.
    const bool isPlayers = !runningMatch.isWatchingBattle && !runningMatch.isReplayBattle;
    if (isPlayers && runningBattle.currentTurnOwner == UnitSide::OWN)
        DepthManager::instance().PopAllNormalPopups();
    if (UnitData* const unit = unitTurnOwner()) UnitActionCompleted(*unit);
}

// ---- One step back

// After a step back the status, the skill and the item decide what is shown: a list when nothing is chosen
// yet, or else where the chosen thing can be used.
bool ControlFlow::OnCancelAction(std::optional<IntVector2> tapped) {
    using enum ControlStatus;
    UnitData* const unit = m_controllingUnit;
    const bool isMatch = TheBattle().isMultiplayMode();
    const bool isOnItself = unit && tapped && unit->gridPos() == *tapped;
    const auto status = runningBattle.controlStatus.value_or(IDLE);
    if (!isMatch && status == MOVED && !UserOptions::instance().unitMoveWait && isOnItself) return true;
    runningBattle.canTouchUnits = runningBattle.isUserMode();
    if (status == USER_SPELL) {
        SetControllingUnit(nullptr);
        UserSpellAction::instance().ResetData();
        return true;
    }
    if (!unit) {
        if (!isMatch && status == SELECT_UNIT) SetControlStatus(IDLE);
        return !isMatch;
    }
    const auto backToUnit = [&] {
        SetControlStatus(unit->isCompleteMove() ? MOVED : SELECT_UNIT);
        runningBattle.canTouchUnits = false;
    };
    const auto takeMoveBack = [&] {
        if (unit->isCompleteMove()) BattleRecorder::Manager::CancelMovement();
        SetControlStatus(SELECT_UNIT);
        if (SpActionBase* const steps = unit->Get(EnumData::spAction::DASH_DEF)) steps->ResetIntState();
        unit->userUnit().InvalidateStat();
        CheckBattleMapObject(*unit);
    };
    const bool isByItem = isSkillByItem();
    switch (status) {
        case SELECT_UNIT:
            SetControllingUnit(nullptr);
            SetControlStatus(IDLE);
            break;
        case MOVED:
            if (isOnItself) {
                UnitActionCompleted(*unit);
                break;
            }
            takeMoveBack();
            break;
        case ATTACK:
        case PINCER:
            takeMoveBack();
            break;
        case ARTIFICE:
            if (runningBattle.controlSkillId == 0) {
                backToUnit();
                break;
            }
            SetControlSkillId(0);
            if (isByItem) SetControlItemId(0);
            SetControlStatus(isByItem ? USEITEM : ARTIFICE);
            break;
        case USEITEM:
            if (runningBattle.controlItemId == 0)
                backToUnit();
            else
                SetControlItemId(0);
            break;
        case MULTI_TARGET_ATK:
            SetControlStatus(MOVED);
            break;
        case MULTI_TARGET_ART:
            SetControlStatus(m_controlBeforeStatus == QUICK_ARTIFICE ? QUICK_ARTIFICE : ARTIFICE);
            OnControlSKillIdChanged.Raise();
            break;
        case QUICK_ARTIFICE:
        case QUICK_USEITEM:
            SetControlSkillId(0);
            SetControlItemId(0);
            backToUnit();
            break;
        default:
            return status != ARENA_SETTING;
    }
    return true;
}

void ControlFlow::CancelAllAction(bool cancelSelectUnit) {
    using enum ControlStatus;
    for (;;) {
        switch (runningBattle.controlStatus.value_or(IDLE)) {
            case SELECT_UNIT:
                if (!OnCancelAction() || !cancelSelectUnit) return;
                break;
            case USER_SPELL:
            case ARTIFICE:
            case USEITEM:
            case MULTI_TARGET_ATK:
            case MULTI_TARGET_ART:
            case QUICK_ARTIFICE:
            case QUICK_USEITEM:
                if (!OnCancelAction()) return;
                break;
            default:
                return;
        }
    }
}
