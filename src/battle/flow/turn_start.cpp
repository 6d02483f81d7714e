// The start of a turn: which side has it, what happens to units, and who leads them then. Effects on units
// are applied first and shown after it.

#include "battle/passives/turn_start.h"
#include "battle/ai/ai_manager.h"
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_create_object.h"
#include "battle/effects/effect_integer.h"
#include "battle/effects/effect_turn.h"
#include "battle/effects/effect_unit_defeat.h"
#include "battle/effects/sp_action_attack.h"
#include "battle/field/arrow_rain.h"
#include "battle/field/geo_man.h"
#include "battle/flow/ai_turns.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/record/unit_records.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/vibrations_lib.h"
#include "data/condition_util.h"
#include "data/tables/tiles.h"
#include "data/tables/units.h"
#include "pvp/brawl/brawl_tags.h"

using EnumData::BattleMode;
using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;
using Zorvik::UnitSide;

void ControlFlow::ProcessTurnStart() {
    if (!runningBattle.isEndBattle) StartRoutine(TurnStart());
}

// Events at a turn's start can end the turn. The next one begins then, so this routine must stop.
engine::Routine ControlFlow::TurnStart() {
    const auto isOver = [this, turn = ++m_turnStarts] { return turn != m_turnStarts; };
    const BattleMode mode = TheBattle().battleMode();
    const bool isWar = mode == BattleMode::AnnihilationWar, isArena = mode == BattleMode::Arena;
    const bool isCompetition = SceneDataPipe::IsCompetitionMode(mode);
    if (isWar || isArena || isCompetition) SetControlStatus(ControlStatus::TURN_TRANSITION);
    engine::RoutineHandle events;
    if (isWar) events = StartRoutine(RunEvents());
    // A turn that has begun before keeps the actions which its start has cost units.
    if (runningBattle.currentTurnOwner == UnitSide::OWN && !m_hasTurnBegun)
        runningBattle.ownerActionCount = 0;
    OnActionCountChanged.Raise();
    if (mode == BattleMode::Competition_Brawl) BrawlTags::instance().CheckReleaseNonAggression();

    // The arena waits for the banner only in the first turn.
    engine::RoutineHandle banner;
    const bool isTurnKnown =
        (isCompetition && (runningMatch.isContinuedBattle || runningMatch.isLoadingBattleForWatching)) ||
        (isArena && TheBattle().isLoadedBattle && !std::exchange(m_hasSkippedLoadedTurn, true));
    if (isTurnKnown) {
        if (view) view->SkipTurnSide(runningBattle.currentTurn);
        // A turn may change units only once the battle has started.
        if (isCompetition && !runningBattle.isBattleStart) co_await engine::NextFrame();
    } else {
        banner = StartRoutine(TurnSideAnimation());
        if (!isArena || runningBattle.currentTurn < 1) co_await banner;
    }

    UnitTurns().RefreshAtTurnStart();
    if (isWar) co_await events;
    if (isOver()) co_return;
    SetControlStatus(ControlStatus::TURN_START);
    co_await RunEvents();
    if (isOver()) co_return;
    if (isArena && UnitTurns().RepairUnitInTurn()) OnTurnOwnerChanged.Raise();
    co_await banner;

    const bool isNew = !std::exchange(m_hasTurnBegun, false);
    if (isNew)
        co_await DoSpActionTurnStart();
    else
        TroopMan::instance().InvalidateAllUnitStats();  // some go by whose turn it is
    if (isOver()) co_return;
    if (isNew && (isArena || runningBattle.currentTurnOwner == UnitSide::OWN))
        BattleRecorder::Manager::RecordKeptUnits();
    // the battle can be left from here on
    if (isArena) std::make_shared<EffectStoreRandomTableIndex>()->Apply();
    SetControlStatus(ControlStatus::IDLE);
    if (view)
        if (UnitData* const leader = GetUnitToLookAt()) view->MoveCamera(*leader);
    if (view && runningBattle.currentTurnOwner == Zorvik::UnitSide::OWN) VibrationsLib::Vibrate();

    nAI::AiManager::ResetOnTurnStart();
    if (BattleMatch* const match = BattleMatch::Current()) match->OnTurnStart();
    co_await RunEvents();
    if (isOver()) co_return;
    HandOver();
    runningBattle.prevTurn = runningBattle.currentTurn;
}

// The unit at which the camera looks as the turn begins.
UnitData* ControlFlow::GetUnitToLookAt() const {
    if (runningBattle.isOrderedUnitTurn) return UnitTurns().unitTurnOwner();
    UnitData* first = nullptr;
    for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(runningBattle.currentTurnOwner)) {
        if (!unit->isAlive()) continue;
        if (unit->isLeader()) return unit;
        if (!first) first = unit;
    }
    return first;
}

engine::Routine ControlFlow::TurnSideAnimation() {
    if (view) {
        if (UnitData* const leader = GetUnitToLookAt()) view->MoveCamera(*leader);
        co_await view->ShowTurnSide();
    }
    // The rain of arrows strikes also when nobody has watched it.
    if (TheBattle().isCompetitionAnnihilationMode() && Battle::ArrowRain::instance().IsTurnChanged())
        Battle::ArrowRain::instance().DoOnlyDamage();
}

void ControlFlow::HandOver() {
    UnitData* const inTurn = UnitTurns().unitTurnOwner();
    // A unit can fall by what the start of its own turn does to it.
    if (inTurn && inTurn->isDead()) {
        BattleMatch* const match = BattleMatch::Current();
        return match ? match->OnFallenInTurn(*inTurn) : UnitActionCompleted(*inTurn);
    }
    if (runningBattle.isUserMode()) {
        runningBattle.canTouchUnits = true;
        m_notification = StartRoutine(UnitTurnNotification(
            inTurn ? Units{inTurn} : TroopMan::instance().GetUnitsBySide(runningBattle.currentTurnOwner)));
    } else {
        AiTurns::instance().StartAI();
    }
}

// The player's units show that they can act, for a while.
engine::Routine ControlFlow::UnitTurnNotification(Units units) {
    if (runningBattle.currentTurnOwner != UnitSide::OWN) co_return;
    for (const UnitData* const unit : units)
        if (unit->figure) unit->figure->SetFlickering(true);
    using namespace ClientConst;
    co_await engine::Seconds(UNIT_FLICKERING_TIME * MAX_UNIT_NOTIFICATION_FLICKER_COUNT);
}

// ---- Effects of conditions, tiles and passives

engine::Routine ControlFlow::Carry(EffectBase::Pointer effect) {
    if (!effect) co_return;
    effect->Apply();
    if (view && !runningBattle.fastforward()) co_await view->ShowChange(effect);
}

// Carries out the steps of a passive, and completes the actions of the units that are done with them.
engine::Routine ControlFlow::Do(SpActionBase* passive) {
    const auto alive = passive->shared_from_this();  // the unit may lose the passive by what it does
    for (SpActionBase::Step& step : passive->OnDo()) {
        co_await Carry(step.effect);
        // Where units take turns one by one, the turn ends with the unit in turn, which comes last.
        std::ranges::stable_partition(step.done, [inTurn = UnitTurns().unitTurnOwner()](
                                                     const UnitData* unit) { return unit != inTurn; });
        co_await UnitActionCompleted(step.done, Reason::normal);
    }
}

static bool IgnoresTile(UnitData& unit) {
    SpActionBase* const ignoring = unit.Get(IGNORE_TILE_PENALTY);
    return ignoring && ignoring->OnGetCalculatedBoolResult(false, std::array{&unit});
}

static EffectBase::Pointer Change(UnitData& unit, int hp, EffectHP::DamageType type) {
    return std::make_shared<EffectHP>(nullptr, unit, unit, hp,
                                      EffectHP::Kind{.damageType = type, .isArtificeAttack = hp < 0});
}

static std::int64_t PartOfHp(const UserUnit& hero, int percent) {
    return static_cast<std::int64_t>(hero.maxRes()[UnitResType::HP]) * percent / 100;
}

// A condition that hurts takes a part of all hit points. Only one of them kills.
static EffectBase::Pointer Penalty(UnitData& unit, Conditions condition) {
    using enum EffectHP::DamageType;
    const UserUnit& hero = unit.userUnit();
    const int id = ToInt(condition);
    int rate = ClientConst::bleedingHpDmgRate;
    EffectHP::DamageType type = normal;
    if (condition == Conditions::POISON_ID || condition == Conditions::DEADLY_POISON_ID) {
        rate = ClientConst::poisonHpDmgRate;
        type = poison;
    } else if (condition == Conditions::BURNS_ID) {
        rate = ClientConst::burnsHpDmgRate;
        type = burn;
    } else if (condition == Conditions::DEADLY_WOUND) {
        rate = ClientConst::deadlyWoundHpDmgRate;
    } else if (condition == Conditions::MARK_OF_FLAME_ID) {
        rate = ConditionUtil::GetStackConditionValue(id, hero.GetConditionStack(id));
        type = burn;
    }
    if (const SpActionBase* const worse = unit.Get(CONDITION_UP)) rate += worse->spActionValue();

    const int hp = hero.res()[UnitResType::HP];
    auto damage = static_cast<int>(std::min<std::int64_t>(PartOfHp(hero, rate), hp));
    if (condition == Conditions::MARK_OF_FLAME_ID) damage = std::min(damage, 1000);
    const int left =
        std::max(hp - damage, condition == Conditions::DEADLY_WOUND ? 0 : ClientConst::minPoisonHp);
    return Change(unit, left - hp, type);
}

// The condition that the unit can get from its tile; 0: none.
static int ConditionOfTile(const UnitData& unit) {
    const Tile* const tile = Rows<Tile>()[unit.GetTileId()];
    const int id = tile ? text::Parse<int>(tile->setCondition).value_or(0) : 0;
    const auto& present = unit.userUnit().FindUnitCondition(id);
    return present && present->IsMaxStacked() ? 0 : id;
}
// Draws whether the unit gets the condition of its tile.
static EffectBase::Pointer TileCondition(UnitData& unit) {
    const int id = ConditionOfTile(unit);
    if (id == 0) return nullptr;
    const Text& rate = Rows<Tile>()[unit.GetTileId()]->effectRate;
    if (RandomGenerater::Next(100, false) >= text::Parse<int>(rate).value_or(0)) return nullptr;
    return std::make_shared<EffectCondition>(unit, unit, static_cast<Conditions>(id));
}

engine::Routine ControlFlow::ConditionPenalty(UnitData* unit) {
    const bool suffers =
        unit->HasAnyConditions({Conditions::POISON_ID, Conditions::DEADLY_POISON_ID, Conditions::BURNS_ID,
                                Conditions::BLEEDING, Conditions::DEADLY_WOUND});
    // IgnoresTile is asked again below, and must be: each question can draw a random number.
    if (!suffers && (IgnoresTile(*unit) || ConditionOfTile(*unit) == 0)) co_return;
    const bool isPoisoned = unit->HasConditions(Conditions::POISON_ID);
    if (isPoisoned || unit->HasConditions(Conditions::DEADLY_POISON_ID))
        co_await Carry(Penalty(*unit, isPoisoned ? Conditions::POISON_ID : Conditions::DEADLY_POISON_ID));
    for (const Conditions condition : {Conditions::BURNS_ID, Conditions::BLEEDING})
        if (unit->HasConditions(condition)) co_await Carry(Penalty(*unit, condition));
    if (unit->userUnit().GetConditionStack(ToInt(Conditions::DEADLY_WOUND)) >= 2)
        co_await Carry(Penalty(*unit, Conditions::DEADLY_WOUND));
    if (!IgnoresTile(*unit)) co_await Carry(TileCondition(*unit));
}

// The points that a tile gives or takes: more at a higher level of the unit.
struct TerrainChange {
    int hp = 0, mp = 0;
};
static TerrainChange GetTerrainChange(const UnitData& unit) {
    const Tile* const tile = Rows<Tile>()[unit.GetTileId()];
    if (!tile) return {};
    const auto level = static_cast<float>(unit.userUnit().level());
    using namespace ClientConst;
    return {RoundToInt((level / tileUnitLvHp * tileAddHp + 1) * static_cast<float>(tile->hp)),
            RoundToInt((level / tileUnitLvMp * tileAddMp + 1) * static_cast<float>(tile->mp))};
}

engine::Routine ControlFlow::TerrainPenalty(UnitData* unit) {
    // A unit that a condition has just felled isn't asked whether it ignores the tile. All others are, on any
    // ground, since the question can draw a random number.
    if (unit->isDead() || IgnoresTile(*unit)) co_return;
    const TerrainChange change = GetTerrainChange(*unit);
    if (change.hp < 0) co_await Carry(Change(*unit, change.hp, EffectHP::DamageType::normal));
    if (change.mp < 0) co_await Carry(std::make_shared<EffectMP>(*unit, *unit, change.mp));
}

engine::Routine ControlFlow::Bonus(UnitData* unit) {
    const UserUnit& hero = unit->userUnit();
    const auto missing = [&hero](UnitResType type) { return hero.maxRes()[type] - hero.res()[type]; };
    if (unit->HasConditions(Conditions::REGENERATION)) {
        const auto heal = std::min<std::int64_t>(hero.res()[UnitResType::HP],
                                                 PartOfHp(hero, ClientConst::regenerationHpRate));
        co_await Carry(Change(*unit, static_cast<int>(heal), EffectHP::DamageType::heal));
    }
    for (SpActionBase* const passive : TurnStartPassives::GetConditionBonus(*unit)) co_await Do(passive);

    const TerrainChange terrain = GetTerrainChange(*unit);
    if (terrain.hp > 0 && missing(UnitResType::HP) > 0)
        co_await Carry(Change(*unit, terrain.hp, EffectHP::DamageType::heal));
    if (terrain.mp > 0 && missing(UnitResType::MP) > 0)
        co_await Carry(std::make_shared<EffectMP>(*unit, *unit, terrain.mp));
    if (hero.resourceType() == ToInt(UnitResType::EP) && missing(UnitResType::EP) > 0)
        co_await Carry(std::make_shared<EffectEP>(
            *unit, *unit, std::min(ClientConst::turnAddEp, missing(UnitResType::EP))));
}

engine::Routine ControlFlow::DoSpActionTurnStart() {
    const TroopMan& troops = TroopMan::instance();
    const UnitSide owner = runningBattle.currentTurnOwner;
    UnitData* const inTurn = UnitTurns().unitTurnOwner();
    Units acting = troops.GetUnitsBySide(owner), all = troops.allUnitData();
    if (runningBattle.isOrderedUnitTurn) acting = inTurn ? Units{inTurn} : Units();
    for (Units* const units : {&acting, &all}) std::erase_if(*units, &UnitData::isExtraTile);
    UnitCommonFunc::SortByGridPos(acting);
    UnitCommonFunc::SortByGridPos(all);
    const auto living = std::views::filter(&UnitData::isAlive);

    if (runningBattle.isBattleStart)
        for (UnitData* const unit : acting | living) {
            if (unit->Has(TURN_CONDITION_HEAL)) co_await Carry(GetTurnConditionHeal(*unit));
            if (unit->Has(TURN_RANGE_CONDITION_HEAL)) co_await Carry(GetTurnRangeConditionHeal(*unit));
            if (!unit->userUnit().conditions().empty())
                co_await Carry(std::make_shared<EffectConditionReleaseByTurn>(*unit));
        }
    for (UnitData* const unit : acting | living) {
        for (const auto& group : TurnStartPassives::ConditionApply(*unit))
            for (const EffectBase::Pointer& effect : group)
                if (effect != group.back())
                    StartRoutine(Carry(effect));
                else
                    co_await Carry(effect);
        CheckBattleMapObject(*unit);
    }
    for (UnitData* const unit : all | living) {
        if (unit->Has(ELUSIVE)) unit->userUnit().InvalidateStat();
        if (unit->Has(HIDE_DEF) && unit->unitSide() != owner)
            BattleRecorder::Manager::RecordChangeUnitSide(*unit, owner);
        if (SpActionBase* const passive = unit->Get(VERMILIONBIRD_FIREBAND)) co_await Do(passive);
        if (runningBattle.isOrderedUnitTurn ? unit != inTurn : unit->unitSide() != owner) continue;
        for (const EnumData::spAction id : {ART_DEFENSE, DASH_DEF})
            if (SpActionBase* const passive = unit->Get(id)) passive->ResetIntState();
    }
    for (UnitData* const unit : acting | living) {
        co_await ConditionPenalty(unit);
        co_await TerrainPenalty(unit);
    }
    co_await AllOnceConditionPenalty(acting);
    for (UnitData* const unit : acting | living) co_await Bonus(unit);
    for (UnitData* const unit : acting | living) {
        unit->SetCompleteAction(false, Reason::turnChange);
        if (SpActionBase* const passive = unit->Get(GUARD_WEAKNESS)) co_await Do(passive);
    }
    if (owner == UnitSide::NUM) co_return;

    const int turn = m_turnStarts;
    Units others = troops.GetUnitsByGroup(UnitCommonFunc::GetOppositGroup(owner));
    std::erase_if(others, &UnitData::isExtraTile);
    for (UnitData* const unit : others)
        for (const EnumData::spAction id : {CHECK_ACTION, ACTION_BLOCK}) {
            if (SpActionBase* const passive = unit->isAlive() ? unit->Get(id) : nullptr) co_await Do(passive);
            if (m_turnStarts != turn) co_return;  // the turn has ended, since nobody was left who could act
        }
    if (owner != UnitSide::OWN && owner != UnitSide::ENEMY) co_return;
    Units opposed = troops.GetUnitsBySide(owner == UnitSide::OWN ? UnitSide::ENEMY : UnitSide::OWN);
    std::erase_if(opposed, &UnitData::isExtraTile);
    for (UnitData* const unit : opposed)
        if (SpActionBase* const shout =
                unit->isAlive() && m_turnStarts == turn ? unit->Get(DRAGON_SHOUT) : nullptr)
            co_await Do(shout);
}

// The marks of flame on a side's units burn all at the same time.
engine::Routine ControlFlow::AllOnceConditionPenalty(Units units) {
    std::erase_if(units, [](const UnitData* unit) {
        return !unit->isAlive() || !unit->HasConditions(Conditions::MARK_OF_FLAME_ID);
    });
    if (units.empty()) co_return;
    for (UnitData* const unit : units | std::views::drop(1))
        StartRoutine(Carry(Penalty(*unit, Conditions::MARK_OF_FLAME_ID)));
    co_await Carry(Penalty(*units[0], Conditions::MARK_OF_FLAME_ID));
}

// ---- Units that have fallen

static bool HasDefeatMessage(const UnitData& unit) {
    const Unit* const row = Rows<Unit>()[unit.unitId()];
    const Hero* const hero = row ? Rows<Hero>()[row->heroId] : nullptr;
    return hero && !hero->defeatMsg.empty() &&
           !(TheBattle().isMultiplayMode() &&
             (runningMatch.isContinuedBattle || runningMatch.isLoadingBattleForWatching));
}

// Units with a last message fall one after the other, the others at once. In a match all fall at once: what
// their end brings about happens in the same order on each client, also on one that only catches up.
engine::Routine ControlFlow::ProcessComaUnits() {
    const bool isHurried = runningBattle.fastforward(), isMatch = TheBattle().isMultiplayMode();
    std::vector<engine::RoutineHandle> silent;
    Units speaking;
    for (UnitData* const unit : UnitCommonFunc::GetComaUnits()) {
        if (runningBattle.isOrderedUnitTurn) unit->SetDeadUnitTurn(UnitTurns().currentUnitTurn());
        if (!isMatch && HasDefeatMessage(*unit) && !(isHurried && unit->unitSide() != UnitSide::OWN))
            speaking.push_back(unit);
        else
            silent.push_back(StartRoutine(Die(unit, !isHurried, false)));
    }
    for (UnitData* const unit : speaking) co_await Die(unit, !isHurried, true);
    for (const engine::RoutineHandle& death : silent) co_await death;
}

engine::Routine ControlFlow::Die(UnitData* unit, bool showAnimation, bool moveCamera) {
    unit = &unit->baseUnit();
    if (!unit->isActive() || !m_dying.insert(unit).second) co_return;
    if (moveCamera && view) view->MoveCamera(*unit);
    if (unit->figure) unit->figure->ShowConditions(false);
    BattleRecorder::Manager::RecordDeath(*unit, true);
    for (const EffectBase::Pointer& effect : unit->ConditionTriggerUnitDied()) StartRoutine(Carry(effect));
    std::make_shared<EffectUnitDefeatMission>(*unit)->Apply();
    if (unit->figure && HasDefeatMessage(*unit) && (showAnimation || unit->unitSide() == UnitSide::OWN))
        co_await unit->figure->ShowDefeatMessage();
    if (unit->figure && showAnimation) co_await unit->figure->ShowDeath();
    unit->SetActive(false);
    m_dying.erase(unit);
}
