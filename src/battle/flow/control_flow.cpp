#include "battle/flow/control_flow.h"

#include "battle/effects/effect_turn.h"
#include "battle/effects/effect_use_item.h"
#include "battle/field/geo_man.h"
#include "battle/flow/battle_clock.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/fast_forward.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/passives/counters.h"
#include "battle/passives/turn_start.h"
#include "battle/record/battle_recorder.h"
#include "battle/rules/attack_targets.h"
#include "battle/rules/game_mode.h"
#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_relations.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/features.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "engine/application.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "pvp/arena/arena_util.h"
#include "pvp/brawl/brawl_tags.h"
#include "ui/ui_components.h"

COMPONENT(ControlFlow)

using EnumData::BattleMode;
using Zorvik::UnitSide;

void ControlFlow::OnCreated() {
    if (!runningBattle.controlStatus) {  // the scene is new
        const bool isNewArena = TheBattle().isArenaMode() && !TheBattle().isLoadedBattle;
        runningBattle.controlStatus = isNewArena ? ControlStatus::ARENA_SETTING : ControlStatus::IDLE;
        runningBattle.currentTurnOwner = UnitSide::OWN;
        runningBattle.isOrderedUnitTurn =
            TheBattle().isArenaMode() || (TheBattle().isMultiplayMode() &&
                                          UnitTurnOrder::PvpTurnType == UnitTurnOrder::TurnType::OneByOne);
    }
    OnStatusChanged.Add(&BattleRecorder::Manager::OnControlFlowStatusChange);
    OnStatusChanged.Add({&UIComponents::instance(), &UIComponents::UpdateButtonStatesByCFStatus});
    OnBattleStart.Add({&UnitRelationMan::instance(), &UnitRelationMan::OnBattleStart});
}

void ControlFlow::OnDestroyed() {
    BattleRecorder::Manager::Delete();
    runningBattle = {};
    engine::Graphics::Current().isWatched = false;
}

void ControlFlow::OnUpdate() {
    engine::Graphics::Current().isWatched = runningBattle.isEntrust() || TheBattle().isMultiplayMode();
    if (runningBattle.isBattleStart && !runningBattle.isEndBattle)
        runningBattle.used.battlePlayTime += engine::Application::instance().time().unscaledDelta;
}

// ---- The course of a battle

void ControlFlow::InitializeTurnLimitation() {
    if (runningBattle.originalTurnLimitation > 0) return;  // a script can have changed the limitation
    if (TheBattle().isArenaMode()) {
        const ArenaStage* const stage = Rows<ArenaStage>()[TheBattle().arenaStageId];
        runningBattle.originalTurnLimitation = stage ? stage->turn : 0;
    } else {
        const BattleMap* const map = Rows<BattleMap>()[GeoMan::instance().mapID];
        runningBattle.originalTurnLimitation = map ? map->turn : 0;
    }
}

static bool IsOwnGroupFirst() {
    if (TheBattle().isAnnihilationWarMode())
        return RandomGenerater::Next(std::numeric_limits<int>::max(), false) % 2 == 0;
    if (!TheBattle().isMultiplayMode()) return true;
    const auto camp = runningMatch.camps.find(runningMatch.hostUid);
    return camp == runningMatch.camps.end() || camp->second == EnumData::CampLocation::Left;
}

void ControlFlow::InitializeTurn() {
    InitializeTurnLimitation();
    runningBattle.isOwnGroupFirst = IsOwnGroupFirst();
    if (TheBattle().isLoadedBattle) {
        StayInRecordedTurn();
        if (runningBattle.isOrderedUnitTurn)
            StayInRecordedUnitTurn();
        else
            SetCurrentTurnOwner(UnitSide::OWN);
        runningBattle.canTouchUnits = runningBattle.isUserMode();
        OnActionCountChanged.Raise();
        return;
    }
    std::make_shared<EffectTurn>(0)->Apply();
    if (runningBattle.isOrderedUnitTurn && TheBattle().isMultiplayMode()) {
        UnitTurns().currentUnitTurnIdx = 0;
        std::make_shared<EffectUnitTurnIdx>(0)->Apply();
    }
    if (runningBattle.isOrderedUnitTurn)
        UnitTurns().InitUnitTurn();
    else
        runningBattle.currentTurnOwner = UnitSide::NUM;
    std::make_shared<EffectTurnOwner>(runningBattle.currentTurnOwner)->Apply();
}

void ControlFlow::BattleStart() {
    if (TheBattle().isArenaMode())
        ArenaUtil::UpdateUnitsBfIndex();
    else if (!TheBattle().isLoadedBattle)
        for (UnitData* const unit : TroopMan::instance().allUnitData()) unit->specificCounts = {};
    OnBattleStart.Raise();
}

void ControlFlow::StartFlow() {
    if (runningBattle.isBattleStart) return;
    if (runningBattle.isOrderedUnitTurn) {
        UnitTurns().InitUnitTurn();
        UnitTurns().FollowStats();
    }
    FastForward::instance().GoOnAsLastTime();
    // all clients of a match hear of each move
    runningBattle.isAllControlMode |= TheBattle().isMultiplayMode();
    if (!TheBattle().isLoadedBattle) StartFirstTurn();
    // Passives are read here once: those that nobody has asked for yet would seem to come later.
    for (const UnitData* const unit : TroopMan::instance().allUnitData())
        unit->userUnit().UpdateSpActionCache();
    runningBattle.isBattleStart = true;
    if (BattleMatch* const match = BattleMatch::Current()) StartRoutine(match->WaitForMatch());
    if (TheBattle().isLoadedBattle && runningBattle.isEntrust()) ProcessTurnStart();
}

void ControlFlow::StartFirstTurn() {
    for (UnitData* const unit : TroopMan::instance().allUnitData())
        if (!unit->isExtraTile()) TurnStartPassives::BeginBattle(*unit);
    if (TheBattle().isArenaMode()) {
        std::make_shared<EffectSetRandomTable>()->Apply();
        std::make_shared<EffectStoreRandomTableIndex>()->Apply();
    }
    SetControlStatus(ControlStatus::END_OWN_TURN);
    std::make_shared<EffectTurn>(0)->Apply();
    AvailableTurnSide();
}

void ControlFlow::BattleEnd() {
    runningBattle.used.battlePlayTime = 0;
    BattleClock::instance().StopTimer();
    OnBattleEnd.Raise();
}

void ControlFlow::Clear() { runningBattle.used = {}; }

// ---- Selecting units and commands, by the player or the computer

void ControlFlow::SetControlStatus(ControlStatus status) {
    m_controlBeforeStatus = runningBattle.controlStatus.value_or(ControlStatus::IDLE);
    runningBattle.controlStatus = status;
    DescribeControllingUnit();
    if (status == ControlStatus::SELECT_UNIT || status == ControlStatus::DONE)
        PassiveCounters::ForgetMoveSteps();
    OnStatusChanged.Raise(status);
}

void ControlFlow::SetControllingUnit(UnitData* unit) {
    m_controllingUnit = unit;
    DescribeControllingUnit();
    OnControllingUnitChanged.Raise();
}

void ControlFlow::DescribeControllingUnit() {
    if (!m_controllingUnit) {
        runningBattle.controllingUnit.reset();
        return;
    }
    using EnumData::Conditions;
    const UnitData& unit = *m_controllingUnit;
    const bool hasSkills = !unit.userUnit().skillArr().empty() || !unit.GetImitatedSkills().empty();
    runningBattle.controllingUnit = {
        .side = unit.unitSide(),
        .isDone = unit.isCompleteAction(),
        .isItsTurn = &unit == UnitTurns().unitTurnOwner(),
        .canAttack = unit.CanAttack() && unit.IsAvailableAttack(unit.gridPos()),
        .canUseArtifice = hasSkills && !unit.HasAnyConditions({Conditions::CONFUSE_ID, Conditions::NOART_ID}),
        .hasQuickArtifice = unit.lastUsedSkillId != 0 && UserOptions::instance().quickSlot,
        .canUseItem = UnitCommonFunc::IsAvailableUserItem(unit) && Mine().items->HasConsumables(),
        .canPincer = UnitCommonFunc::CanBeginPincer(unit) && UnitCommonFunc::IsPincerableAround(unit),
        .canBeChanged = BrawlTags::CanBeChanged(unit)};
}

void ControlFlow::SetControlSkillId(int skillId) {
    if (std::exchange(runningBattle.controlSkillId, skillId) != skillId) OnControlSKillIdChanged.Raise();
}
void ControlFlow::SetControlItemId(int itemId) {
    if (std::exchange(runningBattle.controlItemId, itemId) != itemId) OnControlItemIdChanged.Raise();
}
bool ControlFlow::isSkillByItem() {
    constexpr int skillItem = 45;
    const Item* const item = Rows<Item>()[runningBattle.controlItemId];
    return item && item->itemType == skillItem;
}

void ControlFlow::BackupStatus() {
    m_unitBeforeEvent = m_controllingUnit;
    m_statusBeforeEvent = runningBattle.controlStatus.value_or(ControlStatus::IDLE);
}
void ControlFlow::RecoverStatus() {
    runningBattle.controlStatus = m_statusBeforeEvent;
    if (m_controllingUnit == m_unitBeforeEvent)
        DescribeControllingUnit();
    else
        SetControllingUnit(m_unitBeforeEvent);
    OnStatusChanged.Raise(m_statusBeforeEvent);
}

// ---- After an undo

void ControlFlow::OnRevertAction(int numUndoActions, bool emergency) {
    OnActionCountChanged.Raise();
    OnActionReverted.Raise();
    if (emergency) return;
    runningBattle.used.usedUndoActionCount += numUndoActions;
    runningBattle.usedUndoActionCountByTurn += numUndoActions;
}

int ControlFlow::lastUndoActionCount() {
    return std::max(Features::Manager::GetValue("한수무르기(한도)") - runningBattle.used.usedUndoActionCount,
                    0);
}

// ---- Hints for the player

ControlFlow::ActionCount ControlFlow::GetActionCount() {
    const UnitSide owner = runningBattle.currentTurnOwner;
    ActionCount count;
    if (owner == UnitSide::NUM || runningBattle.isOrderedUnitTurn) return count;
    const bool isMainSide = owner == UnitSide::OWN || owner == UnitSide::ENEMY;
    for (const UnitData* const unit : TroopMan::instance().allUnitData()) {
        if (!unit->isActive() || unit->isExtraTile() || unit->isMapObjectUnit) continue;
        if (!UnitCommonFunc::CheckUnitGroup(owner, UnitCommonFunc::GetUnitGroup(unit->unitSide()))) continue;
        ++count.total;
        // Allies act after the side that they help.
        count.done += unit->unitSide() == owner ? unit->isCompleteAction() : !isMainSide;
    }
    return count;
}
