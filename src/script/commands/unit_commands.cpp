// Commands for units on the map: they come, go, turn, are hurt, healed and given orders.

#include "battle/ai/ai_manager.h"
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_integer.h"
#include "battle/effects/effect_turn.h"
#include "battle/effects/effect_weakness.h"
#include "battle/field/battle_map_object.h"
#include "battle/field/battle_missions.h"
#include "battle/field/geo_man.h"
#include "battle/field/map_common_func.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/flow/control_flow.h"
#include "battle/record/unit_records.h"
#include "battle/rules/sides.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/magic_effects.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/random_generater.h"
#include "core/enums/signs.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/sounds_lib.h"
#include "core/texts/number_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/condition_util.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "engine/device/sound.h"
#include "guild/siege/guild_siege_war_defence_controller.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "script/commands/ongoing.h"
#include "script/commands/placements.h"
#include "script/commands/run_memory.h"
#include "script/event_scenario.h"

using EnumData::Conditions;
using EnumData::RevivalPosType;
using EnumData::UnitResType;
using Zorvik::UnitDirection;
using Zorvik::UnitSide;

// Polls once per frame until no ongoing command is registered for the unit. A null unit ends the
// wait at once, and the reference is tested again on each pass.
engine::Routine UntilFree(engine::Ref<const UnitData> unit) {
    while (unit && EventScenario::instance().GetOngoingCmd(*unit)) co_await engine::NextFrame();
}

// Called for a unit that appears or revives in the middle of a turn. Its AI is reset when its own
// side holds the turn and the battle isn't in user mode. In other cases nothing happens.
void EnterTurn(UnitData& unit) {
    if (unit.unitSide() == runningBattle.currentTurnOwner && !runningBattle.isUserMode())
        nAI::AiManager::ResetUnitAi(unit, EnumData::UnitActionChangeReason::eventEntryReturn);
}

namespace {

using Units = std::vector<UnitData*>;

// ---- Appearing and leaving

struct EventCmd0x31 final : EventCmdBase {
    // Takes units off the map. On the battle map a unit is merely hidden and stays registered, so
    // it can be shown again. Elsewhere it is deactivated and unregistered.
    COMMAND(EventCmd0x31, 502, "UnitClear", scope, unitInfo, startPosition, endPosition, groupIndex)
    int scope = 0;  // 0: the unit of unitInfo, else all units of groupIndex in the area
    UnitInfo unitInfo;
    IntVector2 startPosition, endPosition;
    EnumData::ForceType groupIndex = {};

    engine::Routine Run() override {
        Units leaving;
        for (UnitData* const unit : Targets()) {
            // An earlier background walk may still be going on. It sets the unit's tile and
            // direction when it ends, so it has to finish before the unit is taken away.
            co_await UntilFree(unit);
            if (!LoadedSceneCheckUtil::isBattleMap()) {
                if (unit->figure && !runningScript.isFastForwardProcess) unit->figure->Enqueue("WarpStart");
                // Noted here and removed in the second loop, so that each "WarpStart" is queued
                // before the first wait begins.
                leaving.push_back(unit);
            } else if (unit->isAlive() && !unit->isHiddenByEvent()) {
                // The test above passes over units that are dead or already hidden, so no second
                // hide is recorded for them.
                unit->SetHiddenByEvent(true);
                BattleRecorder::Manager::RecordHide(*unit);
            }
        }
        for (UnitData* const unit : leaving) {  // all leaving units fade away together
            // The unit must stay active until its figure has played its queued states. When
            // fast-forwarding, this command has queued none.
            if (unit->figure) co_await unit->figure->AwaitStates();
            unit->SetActive(false);
            TroopMan::instance().UnregisterUnit(*unit);
        }
    }
    // Returns a list of its own, so unregistering units later doesn't disturb the loop in Run. An
    // unknown unit ID or nickname gives an empty list.
    Units Targets() const {
        const TroopMan& troops = TroopMan::instance();
        if (scope == 0) {
            UnitData* const unit = troops.GetUnitID2Unit(unitInfo.unitID, unitInfo.nickName);
            return unit ? Units{unit} : Units();
        }
        Units units = troops.allUnitData();
        // Works on a local copy of the troop list. A unit stays in it if it stands in the area and
        // its side matches groupIndex; failing either test drops it.
        std::erase_if(units, [this](const UnitData* unit) {
            return !IsInArea(unit->gridPos(), startPosition, endPosition) ||
                   !Util::IsMatchedUnitSide(Util::ForceType2FoceFlags(groupIndex), unit->unitSide());
        });
        return units;
    }
};

// Where a unit appears.
struct Appearance {
    // Decides which of the other two fields counts: position is read for GRID, beside for
    // AROUND_UNIT.
    RevivalPosType type;
    IntVector2 position;
    // A reference, so the TargetInfo must outlive this object. The callers build an Appearance and
    // use it within one expression, with a field of the command.
    const TargetInfo& beside;

    // Picks the tile without moving the unit. The results for GRID are fitted to the unit's job
    // type, while the spawn tile and the unit's own tile come back as they are.
    IntVector2 PlaceOf(UnitData& unit) const {
        const auto near = [&](IntVector2 gridPos) {
            return MapCommonFunc::GetSettableGridPosAsJobType(gridPos, unit.userUnit().jobType());
        };
        // Stays null for the other types. The later test of other thus covers two cases: a unit
        // that appears in place, and an AROUND_UNIT target that can't be found. Both keep the
        // unit's own tile.
        const UnitData* const other = type == RevivalPosType::AROUND_UNIT ? beside.GetUnit() : nullptr;
        if (type == RevivalPosType::GRID) return near(position);
        if (type == RevivalPosType::SPAWN_GRID) return unit.spawnGridPos;
        if (!other) return unit.gridPos();
        // With both units on one tile there is no way to search for, so a tile that suits the job
        // type is taken near that spot.
        if (other->gridPos() == unit.gridPos()) return near(unit.gridPos());
        QuickPathFinderContext context;
        constexpr int anywhere = 255;
        context.Init(unit, anywhere, true);
        // The area must be built after Init and before the lookup below, which chooses its tile
        // from this context.
        context.BuildFindingArea(true, true);
        return MapCommonFunc::GetClosestMovableGridPos(unit.gridPos(), other->gridPos(), context);
    }
};

// Shows units that were hidden.
struct EventCmd0x4C final : RecordedCmd {
    // The work is split: _Apply changes the units and notes how to undo that, and Run adds the
    // arrival effects for the units that _Apply left in m_arrived.
    COMMAND(EventCmd0x4C, 514, "UnitShowBattle", targetUnitInfo, position, showPosType, showPosTargetInfo)
    TargetInfo targetUnitInfo;
    IntVector2 position;
    RevivalPosType showPosType = RevivalPosType::IN_PLACE;
    TargetInfo showPosTargetInfo;

    engine::Routine Run() override {
        Do();
        for (UnitData* const unit : m_arrived) MagicEffects::ShowArrival(*unit);
        // The short pause is left out when nobody arrived or when there is no view to show it in.
        if (!m_arrived.empty() && Turns().view) co_await engine::Seconds(0.2f);
    }
    // Calls the base class's Run by name. This goes round the Run above, so a skipped command
    // shows no arrival effects and makes no pause of its own.
    engine::Routine Skip() override { return RecordedCmd::Run(); }
    void _Apply() override {
        std::vector<Before> shown;
        m_arrived.clear();
        for (UnitData* const unit : targetUnitInfo.GetUnits()) {
            // Active units are on the map already. Dead ones aren't brought back here; UnitRevival
            // does that.
            if (unit->isActive() || unit->isDead()) continue;
            // The old tile has to be noted before SetGridPos below, because _Revert puts the unit
            // back on it.
            shown.emplace_back(unit, unit->gridPos());
            const IntVector2 place = Appearance{showPosType, position, showPosTargetInfo}.PlaceOf(*unit);
            // PlaceOf may return a spawn tile or the unit's own tile unchecked, so every result
            // goes through the search for a settable tile here. The unit moves while still hidden
            // and then shows up at its new place.
            unit->SetGridPos(MapCommonFunc::GetSettableGridPosAsJobType(place, unit->userUnit().jobType()));
            unit->SetHiddenByEvent(false);
            EnterTurn(*unit);
            m_arrived.push_back(unit);
        }
        m_shown.Note(std::move(shown));
    }
    // Undoes one run: the units noted by _Apply go back to their old tiles and are hidden again.
    // Units that _Apply passed over aren't in the list and stay untouched.
    void _Revert() override {
        for (const auto& [unit, gridPos] : m_shown.Take()) {
            unit->SetGridPos(gridPos);
            unit->SetHiddenByEvent(true);
        }
    }

private:
    using Before = std::pair<UnitData*, IntVector2>;  // a unit, and the tile where it was
    RunMemory<std::vector<Before>> m_shown;
    Units m_arrived;  // the units of the latest run
};

// ---- Moving and turning

struct EventCmd0x32 final : EventCmdBase {
    // In battle the script waits for the walk to end. On a story map it waits if waiting is set;
    // otherwise the walk runs in the background, and later commands for the same unit hold back
    // through UntilFree.
    COMMAND(EventCmd0x32, 509, "UnitMove", targetUnitInfo, position, moveFromCurrentGrid, direction, waiting)
    TargetInfo targetUnitInfo;
    IntVector2 position;
    bool moveFromCurrentGrid = false;  // position is an offset from the unit's tile
    UnitDirection direction = {};
    // Matters outside battle alone, since a walk in battle is awaited in any case.
    bool waiting = false;

    engine::Routine Run() override {
        const engine::Ref<UnitData> unit = targetUnitInfo.GetUnit();
        co_await UntilFree(unit);  // an earlier walk may still be going on
        const bool isBattle = LoadedSceneCheckUtil::isBattleState();
        // Tested after the wait, because the unit may have died or left the map while its earlier
        // walk was ending.
        if (!unit || unit->isDead() || (isBattle && !unit->isActive())) co_return;
        // Worked out after the wait as well, so an offset counts from where the earlier walk
        // ended. If that walk led to (5,4), an offset of (1,0) gives the goal (6,4).
        const IntVector2 goal = moveFromCurrentGrid ? unit->gridPos() + position : position;
        if (isBattle || waiting) {
            co_await Go(unit, goal);
        } else {
            EventScenario::instance().StartRoutine(Go(unit, goal));
        }
    }

private:
    // The walk itself, framed by SetOnGoingCmd and RemoveOngoingCmd. Between these two calls
    // UntilFree sees the unit as busy.
    engine::Routine Go(UnitData* unit, IntVector2 goal) {
        EventScenario::instance().SetOnGoingCmd(*unit, *this);
        if (LoadedSceneCheckUtil::isScenarioMap()) {
            // Without a figure, or when fast-forwarding, there is no walk to see. The unit is then
            // put straight on the goal by the next step.
            if (!runningScript.isFastForwardProcess && unit->figure)
                co_await unit->figure->Walk(FindWayInStory(*unit, goal));
            unit->SetGridPos(goal);
            // The value num names no direction, so on a story map it is replaced by back before
            // the unit turns.
            unit->Turn(direction == UnitDirection::num ? UnitDirection::back : direction);
        } else {
            co_await Turns().MoveByEvent(unit, goal);
            BattleRecorder::Manager::RecordChangeDirection(*unit, direction);
        }
        // Every path through this routine must come here. If the entry stayed, later commands that
        // wait in UntilFree would never go on.
        EventScenario::instance().RemoveOngoingCmd(*unit, *this);
    }
    static std::vector<IntVector2> FindWayInStory(UnitData& unit, IntVector2 goal) {
        QuickPathFinderContext context;
        // The search range is the map's x dimension instead of a value taken from the unit, so a
        // story walk isn't tied to how far the unit could go in one turn.
        context.Init(unit, GeoMan::instance().dimension().x, true);
        context.BuildScenarioFindingArea();
        return context.FindTileNodePath(goal);
    }
};

// Two units or groups face each other; without a second one the first turns to direction.
struct EventCmd0x4F final : EventCmdBase {
    // If both sides have units, the way they face follows from where they stand, and direction
    // matters just by not being num. If one side is empty, the other turns to direction.
    COMMAND(EventCmd0x4F, 507, "UnitDirectionBattle", targetUnitInfo1, targetUnitInfo2, direction,
            beforeDelay, afterDelay, isGrouping, useMultiTargetOption)
    TargetInfo targetUnitInfo1, targetUnitInfo2;
    UnitDirection direction = {};  // num: nobody turns
    bool beforeDelay = false, afterDelay = false;
    bool isGrouping = true;  // the second unit turns too
    bool useMultiTargetOption = false;

    engine::Routine Run() override {
        if (beforeDelay) co_await Pause();
        TurnAll();
        if (afterDelay) co_await Pause();
    }
    // Each of the two delays lasts half a second and is dropped when fast-forwarding.
    static engine::Routine Pause() {
        if (!runningScript.isFastForwardProcess) co_await engine::Seconds(0.5f);
    }
    void TurnAll() const {
        Units first = targetUnitInfo1.GetUnits(), second = targetUnitInfo2.GetUnits();
        if (direction == UnitDirection::num) return;
        if (!useMultiTargetOption) {
            // Keeps the first unit of each list. Taking the minimum means that resize can shrink a
            // list but never grow it, so an empty list isn't filled with a null pointer.
            first.resize(std::min<std::size_t>(first.size(), 1));
            second.resize(std::min<std::size_t>(second.size(), 1));
        }
        // Turning an empty list does nothing, so the two calls below serve whichever side has
        // units.
        if (first.empty() || second.empty()) {
            Turn(first, direction);
            Turn(second, direction);
            return;
        }
        // Points from the first group to the second. With centres (2,3) and (5,4) it is (3,1): the
        // x part is larger, so the first group turns right and the second left.
        const IntVector2 way = Centre(second) - Centre(first);
        // The comparison is strict, so a diagonal such as (2,2) counts as sideways. With both
        // centres on one tile the first group turns left and the second right.
        const bool isUpright = std::abs(way.x) < std::abs(way.y);
        using enum UnitDirection;
        Turn(first, isUpright ? (way.y > 0 ? front : back) : (way.x > 0 ? right : left));
        // The second group gets the opposite direction. Without isGrouping it still serves as the
        // point to look at, but keeps its own direction.
        if (isGrouping) Turn(second, isUpright ? (way.y > 0 ? back : front) : (way.x > 0 ? left : right));
    }
    // Must not be called with an empty list, because it divides by the number of units. TurnAll
    // returns before this point if either group is empty.
    static IntVector2 Centre(const Units& units) {
        IntVector2 sum;
        for (const UnitData* const unit : units) sum += unit->gridPos();
        return sum / static_cast<float>(units.size());
    }
    static void Turn(const Units& units, UnitDirection to) {
        for (UnitData* const unit : units) BattleRecorder::Manager::RecordChangeDirection(*unit, to);
    }
};

// Scripts may hold these commands, which have no effect.
struct EventCmd0x1E final : EventCmdBase {
    COMMAND(EventCmd0x1E, 506, "AniInitialize")
};
struct EventCmd0x3E final : EventCmdBase {
    COMMAND(EventCmd0x3E, 503, "ItemUnitEquip")
};
struct EventCmd0x52 final : EventCmdBase {
    COMMAND(EventCmd0x52, 803, "UnitJobTypeChange")
};
struct EventCmd0x54 final : EventCmdBase {
    COMMAND(EventCmd0x54, 715, "CheckRetreat")
};

// ---- Points and conditions

// Makes a change to a unit. It isn't shown to a player who hurries through the script, or sees no map yet.
engine::Routine ChangeBy(EffectBase::Pointer effect) {
    // The change is complete when this routine ends, whichever branch it took. ChangeHP relies on
    // that when it asks right afterwards whether the unit is still alive.
    if (runningScript.isFastForwardProcess || !ZorvikLoadIndicator::instance().isSceneShown())
        effect->Apply();
    else
        co_await Turns().Carry(std::move(effect));
}
// A gate whose HP a script changes is seen to break, or to be whole again, before the story goes on.
void ShowWounds(const UnitData& unit) {
    // Map objects are matched by the address of the base unit. A unit that no active map object
    // belongs to passes through without effect.
    for (const auto& object : GeoMan::instance().mapObjects())
        if (object->isActive() && object->unitData == &unit.baseUnit()) object->CheckHP();
}
// A unit that falls by this change leaves without last words.
engine::Routine ChangeHP(UnitData* unit, int delta) {
    const UserUnit& hero = unit->userUnit();
    // Healing a unit at full HP is passed over, so no empty effect is shown. At 500 of 500 HP, +50
    // ends here while -50 goes on.
    if (delta == 0 || (delta > 0 && hero.res()[UnitResType::HP] >= hero.maxRes()[UnitResType::HP])) co_return;
    co_await ChangeBy(std::make_shared<EffectHP>(nullptr, *unit, *unit, delta, EffectHP::Kind()));
    ShowWounds(*unit);
    if (unit->isAlive()) co_return;
    // Must be set before Die, which comes last. The kill missions are also brought up to date
    // before the unit leaves.
    unit->userUnit().showDefeatMsg = false;
    BattleMissions::instance().UpdateKillMissions(std::array{unit}, nullptr);
    co_await Turns().Die(unit, !IsUnheard(), true);
}
// A command that changes the state of several units, one after the other.
struct StateCmd : EventCmdBase {
    // Fixes the order for its subclasses: HP first, then whatever ChangeState does. Each unit is
    // finished before the next one begins.
    TargetInfo targetUnitInfo;
    int hp = 0, mp = 0;
    bool usePercent = false;  // else hp and mp are points

    engine::Routine Run() override {
        for (UnitData* const unit : targetUnitInfo.GetUnits()) {
            // Hidden and dead units are left out, so a state command can neither revive a unit nor
            // change one that waits off the map.
            if (unit->isHiddenByEvent() || unit->IsDead()) continue;
            co_await ChangeHP(unit, Amount(*unit, UnitResType::HP, hp));
            co_await ChangeState(unit);
        }
    }

protected:
    // Each subclass changes MP and conditions here. HP has already been dealt with by Run.
    virtual engine::Routine ChangeState(UnitData* unit) = 0;

    // A percentage is taken of the maximum, not of what the unit has left. With a maximum of 800,
    // the number 25 gives 200 points; without usePercent it gives 25.
    int Amount(const UnitData& unit, UnitResType type, int number) const {
        return usePercent ? Util::GetValueAsPercent(unit.userUnit().maxRes()[type], number) : number;
    }
    // Either of the two passives is enough. Give asks this for debuffs, so buffs reach such a unit
    // as usual.
    static bool KeepsOffDebuffs(const UnitData& unit) {
        using enum EnumData::spAction;
        return unit.Has(CONDITION_REFLECTION) || unit.Has(CONDITION_DEF);
    }
    // An id of 0 stands for no condition. A debuff on a protected unit is dropped without an
    // effect, so nothing is shown for it.
    static engine::Routine Give(UnitData* unit, int condition) {
        if (condition == 0 || (ConditionUtil::IsDebuffCondition(condition) && KeepsOffDebuffs(*unit)))
            co_return;
        co_await ChangeBy(std::make_shared<EffectCondition>(*unit, *unit, Conditions{condition}));
    }
    static engine::Routine Release(UnitData* unit, int condition) {
        if (condition != 0)
            co_await ChangeBy(std::make_shared<EffectOneConditionRelease>(*unit, *unit, condition));
    }
};

// Besides HP and MP, gives or takes four bad conditions, and raises or lowers a stat.
struct EventCmd0x4D final : StateCmd {
    COMMAND(EventCmd0x4D, 515, "UnitStatusBattle", targetUnitInfo, attribution, changing, state, hp, mp,
            usePercent)
    EnumData::StatType attribution = {};
    // Any value other than INCREASE and DECREASE leaves the stat alone.
    EnumData::ChangingState changing = {};
    // The number modulo 15, plus 1, is read as four bits. State 4 gives 5, binary 0101, so NOMOVE
    // and CONFUSE are given; state 19 takes the same two away.
    int state = 0;  // a set of the four conditions: 0 to 14 gives it, 15 to 29 takes it away

protected:
    engine::Routine ChangeState(UnitData* unit) override {
        if (const int delta = Amount(*unit, UnitResType::MP, mp); delta != 0)
            co_await ChangeBy(std::make_shared<EffectMP>(*unit, *unit, delta));
        // Four conditions make 15 sets that aren't empty, numbered 1 to 15. That is why 1 is added
        // to the remainder below.
        constexpr int sets = 15;
        // A number outside 0 to 29 leads to the empty set 0. The four conditions are then left
        // alone, but the stat change further down still takes place.
        const bool isNone = state < 0 || state >= 2 * sets;
        const int set = isNone ? 0 : state % sets + 1;
        // Moves along with the list: NOMOVE is 1, NOART 2, CONFUSE 4 and POISON 8. Reordering the
        // list would change what the state numbers in scripts mean.
        int bit = 1;
        for (const Conditions each :
             {Conditions::NOMOVE_ID, Conditions::NOART_ID, Conditions::CONFUSE_ID, Conditions::POISON_ID}) {
            if ((set & bit) != 0)
                co_await (state < sets ? Give(unit, ToInt(each)) : Release(unit, ToInt(each)));
            bit <<= 1;
        }
        using enum EnumData::ChangingState;
        // Used as an offset from ATK_DOWN and ATK_UP. The condition ids must therefore run in the
        // same order as StatType, without gaps, up to MOVE.
        const int stat = ToInt(attribution);
        if (stat > ToInt(EnumData::StatType::MOVE)) co_return;
        // Lowering a stat goes through Give too, so a unit that keeps off debuffs isn't weakened.
        if (changing == DECREASE) co_await Give(unit, ToInt(Conditions::ATK_DOWN) + stat);
        if (changing == INCREASE) co_await Give(unit, ToInt(Conditions::ATK_UP) + stat);
    }
};

struct EventCmd537 final : StateCmd {
    // A wider form of the state command: lists of condition ids take the place of the packed
    // number, and units that use EP are served as well.
    COMMAND(EventCmd537, 537, "UnitStatusBattleExt", targetUnitInfo, hp, mp, ep, usePercent, applyConditions,
            releaseConditions, releaseAllBuffs, releaseAllDebuffs)
    int ep = 0;
    std::vector<int> applyConditions, releaseConditions;  // Conditions ids
    bool releaseAllBuffs = false, releaseAllDebuffs = false;

protected:
    engine::Routine ChangeState(UnitData* unit) override {
        // A unit is changed in one resource: EP if that is its type, else MP. The script's number
        // for the other one is ignored.
        const bool hasEp = unit->userUnit().resourceType() == ToInt(UnitResType::EP);
        const int points = hasEp ? Amount(*unit, UnitResType::EP, ep) : Amount(*unit, UnitResType::MP, mp);
        if (points != 0 && hasEp) co_await ChangeBy(std::make_shared<EffectEP>(*unit, *unit, points));
        if (points != 0 && !hasEp) co_await ChangeBy(std::make_shared<EffectMP>(*unit, *unit, points));
        // Releases come before gifts. A condition named in both lists is ended first and then
        // given anew, unless the unit keeps it off.
        for (const int condition : releaseConditions) co_await Release(unit, condition);
        for (const int condition : applyConditions) co_await Give(unit, condition);
        // This sweep runs last, so it also reaches buffs or debuffs that were given a step
        // earlier.
        if (releaseAllBuffs || releaseAllDebuffs)
            co_await ChangeBy(std::make_shared<EffectReleaseAllConditions>(
                *unit, *unit, releaseAllBuffs, releaseAllDebuffs, EffectReleaseAllConditions::wholeStack));
    }
};

// Restores all HP and MP of a unit, and ends its conditions.
void Recover(UnitData& unit) {
    // The effects are applied directly instead of through ChangeBy, so nothing has to be awaited.
    // Plain functions such as Do and Revive can therefore call this.
    const auto& most = unit.userUnit().maxRes();
    std::make_shared<EffectReleaseAllConditions>(unit, unit, true, true,
                                                 EffectReleaseAllConditions::wholeStack)
        ->Apply();
    std::make_shared<EffectHP>(nullptr, unit, unit, most[UnitResType::HP],
                               EffectHP::Kind{.isSurvivalHP = true})
        ->Apply();
    std::make_shared<EffectMP>(unit, unit, most[UnitResType::MP])->Apply();
    // Has to follow the HP effect, since it makes a gate check its HP again.
    ShowWounds(unit);
    if (unit.figure) unit.figure->Enqueue("FsmStart");
}

struct EventCmd0x51 final : EventCmdBase {
    // Heals every living unit except those named in ignoreNicks. With an empty list nobody is left
    // out.
    COMMAND(EventCmd0x51, 517, "UnitCureAll", ignoreNicks)
    std::vector<std::string> ignoreNicks;
    void Do() override {
        for (UnitData* const unit : TroopMan::instance().GetUnitsByGroup(Zorvik::UnitGroup::ALL))
            if (!unit->IsDead() && &unit->baseUnit() == unit &&
                std::ranges::count(ignoreNicks, unit->nickName) == 0)
                Recover(*unit);
    }
};

// ---- Retreat and return

struct EventCmd0x53 final : EventCmdBase {
    // Makes units leave by taking their HP and sending them through the same Die step as a fall,
    // with the message, the missions and the hiding each open to choice.
    COMMAND(EventCmd0x53, 518, "UnitRetreat", targetUnitInfo, waiting, showRetreatMsg, notCheckMission,
            hideAsEvent)
    TargetInfo targetUnitInfo;
    bool waiting = false;  // the units leave one after the other, each with the camera on it
    bool showRetreatMsg = false, notCheckMission = false, hideAsEvent = false;

    engine::Routine Run() override {
        // Handles of the retreats that run side by side. They are kept so that the command ends
        // after the last of them, not right after starting them.
        std::vector<engine::RoutineHandle> retreats;
        for (UnitData* const unit : targetUnitInfo.GetUnits()) {
            if (!unit->isActive()) continue;
            if (waiting && Turns().view) Turns().view->MoveCamera(*unit);
            if (waiting)
                co_await Retreat(unit);
            else
                retreats.push_back(EventScenario::instance().StartRoutine(Retreat(unit)));
        }
        for (const engine::RoutineHandle& retreat : retreats) co_await retreat;
    }
    engine::Routine Retreat(UnitData* unit) {
        UserUnit& hero = unit->userUnit();
        // Takes away exactly what the unit has left: at 320 HP the change is -320.
        std::make_shared<EffectHP>(nullptr, *unit, *unit, -hero.res()[UnitResType::HP],
                                   EffectHP::Kind{.isRetreat = true})
            ->Apply();
        ShowWounds(*unit);
        hero.showDefeatMsg = showRetreatMsg;
        // Set before Die together with the message flag. With notCheckMission the unit is marked
        // as retreated and the kill missions aren't told of it.
        unit->isRetreatUnit = notCheckMission;
        if (!notCheckMission) BattleMissions::instance().UpdateKillMissions(std::array{unit}, nullptr);
        co_await Turns().Die(unit, !IsUnheard(), false);
        if (!hideAsEvent) co_return;
        // Hiding waits until Die has finished, so the unit's leaving can still be shown.
        unit->SetHiddenByEvent(true);
        BattleRecorder::Manager::RecordHide(*unit);
    }
};

struct EventCmd0x55 final : EventCmdBase {
    // Brings dead units back. Without allRevival this is one unit at the place the script names;
    // with it, all targets return to their spawn tiles and receive the orders in aiType.
    COMMAND(EventCmd0x55, 519, "UnitRevival", targetUnitInfo, targetPosType, position, revivalPosTargetInfo,
            direction, allRevival, aiType, countRevivalNum)
    TargetInfo targetUnitInfo;
    RevivalPosType targetPosType = {};
    IntVector2 position;
    TargetInfo revivalPosTargetInfo;
    UnitDirection direction = {};  // num: the unit keeps its direction
    bool allRevival = false;       // the units come back where they began, unless the place is taken
    int aiType = 0;                // the orders that units get with allRevival
    bool countRevivalNum = false;

    void Do() override {
        // Overrides the place type from the script, so position and revivalPosTargetInfo don't
        // count with allRevival.
        if (allRevival) targetPosType = RevivalPosType::SPAWN_GRID;
        Units units = targetUnitInfo.GetUnits();
        if (!allRevival && units.size() > 1) units.resize(1);
        for (UnitData* const unit : units) {
            // Found anew for each unit after the earlier ones are back, so the test for a taken
            // place also sees units revived a moment ago.
            const IntVector2 place = Appearance{targetPosType, position, revivalPosTargetInfo}.PlaceOf(*unit);
            if (unit->isDead() &&
                !(allRevival && UnitCommonFunc::ExistsUnitData(place, Zorvik::UnitGroup::ALL)))
                Revive(*unit, place);
        }
    }
    // The order matters: the unit is made visible and active, then placed, healed and given
    // orders, and after that it may enter the running turn.
    void Revive(UnitData& unit, IntVector2 place) const {
        namespace Record = BattleRecorder::Manager;
        if (unit.isHiddenByEvent()) {
            unit.SetHiddenByEvent(false);
            // Called once the flag has changed, just as when a unit is hidden.
            Record::RecordHide(unit);
        }
        if (!unit.isActive()) {
            unit.SetActive(true);
            Record::RecordDeath(unit, false);
            if (unit.figure && !runningBattle.fastforward()) unit.figure->Enqueue("Resurrection");
        }
        // The old tile and direction are copied before the unit moves, because the record of the
        // movement needs them along with the new ones.
        const IntVector2 from = unit.gridPos();
        const UnitDirection faced = unit.faceDirection;
        unit.SetGridPos(place);
        if (direction != UnitDirection::num) unit.Turn(direction);
        Record::RecordMovement(unit, from, faced);
        Recover(unit);
        // The orders must be in place before EnterTurn, which may reset the unit's AI for the turn
        // that is going on.
        if (allRevival) SetUnitAiInfo(unit, aiType, {});
        EnterTurn(unit);
        MagicEffects::ShowArrival(unit);
        if (Turns().view && !runningBattle.fastforward())
            engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE15"));
        if (countRevivalNum)
            std::make_shared<EffectUnitSpecificCount>(UnitData::SpecificCount::RevivalCnt, unit, 1)->Apply();
    }
};

struct EventCmd523 final : EventCmdBase {
    // Units that are on the wanted side already are skipped, so no change is recorded for them.
    // The command takes one frame if it has targets, and none otherwise.
    COMMAND(EventCmd523, 523, "UnitChangeCampEvent", targetUnitInfo, unitSide)
    TargetInfo targetUnitInfo;
    UnitSide unitSide = {};
    engine::Routine Run() override {
        const Units units = targetUnitInfo.GetUnits();
        for (UnitData* const unit : units)
            if (unit->unitSide() != unitSide) BattleRecorder::Manager::RecordChangeUnitSide(*unit, unitSide);
        if (!units.empty()) co_await engine::NextFrame();
    }
};

// ---- Passives, weak points and skills

struct EventCmd526 final : UnitPassiveCmd {
    // Adds or takes away passives from two sources: an id with a value given directly, and a row
    // of the passive list. Either or both may be set.
    COMMAND(EventCmd526, 526, "ControlUnitPassive", targetUnitInfo, spActionID, spActionValue, addPassive,
            origin, passiveListID)
    using Origin = SpActionBase::Origin;
    Origin origin = Origin::None;  // the origin of a passive that is taken away; None: any

    // An id without a table row is passed over. The changes from both sources go into one list, so
    // a single undo covers the whole run.
    void _Apply() override {
        std::vector<Passive> changes;
        if (Rows<::Passive>()[spActionID]) Change(spActionID, spActionValue, changes);
        if (const PassiveList* const row = Rows<PassiveList>()[passiveListID])
            Change(row->passive, row->val, changes);
        m_changes.Note(std::move(changes));
    }
    void _Revert() override {
        const std::vector<Passive> changes = m_changes.Take();
        // Goes backwards with the opposite action: if A and then B were added, B is removed first
        // and then A.
        for (const Passive& change : changes | std::views::reverse) Set(change, !addPassive);
    }

private:
    // Hides the table row type of the same name inside this struct, which is why _Apply writes
    // ::Passive for the table.
    struct Passive {
        UnitData* unit;
        int id, value;
        Origin origin;
    };
    void Change(int id, int value, std::vector<Passive>& changes) const {
        for (UnitData* const unit : targetUnitInfo.GetUnits()) {
            // A passive that is added gets the origin Event. For one that is taken away, this is
            // replaced below by the origin it really had.
            Passive change{unit, id, value, Origin::Event};
            if (!addPassive) {
                const auto wanted = origin == Origin::None ? std::nullopt : std::optional(origin);
                const auto held = unit->userUnit().GetSpAction(id, value, wanted);
                // A unit without the passive isn't noted, so the undo can't hand it something it
                // never had.
                if (!held) continue;
                change.origin = held->origin();
            }
            Set(change, addPassive);
            changes.push_back(change);
        }
    }
    // Serves both the change and its undo. Removing a passive that is no longer there does
    // nothing.
    static void Set(const Passive& passive, bool has) {
        UserUnit& hero = passive.unit->userUnit();
        // Must be read before the passive changes, since the change can shift the stats it is
        // judged by.
        const bool isFresh = hero.IsInFullStrength();
        if (has)
            hero.AddSpAction(passive.id, passive.value, passive.origin);
        else if (const auto held = hero.GetSpAction(passive.id, passive.value, passive.origin))
            hero.RemoveSpAction(held.get());
        if (isFresh) hero.SetStat(true);  // a unit in full strength stays so with its new passives
    }
    RunMemory<std::vector<Passive>> m_changes;
};

// Removes all entries of a passive, whatever gave them.
struct EventCmd543 final : RecordedCmd {
    // Unlike ControlUnitPassive it asks for neither value nor origin, so several entries with the
    // same id all go at once.
    COMMAND(EventCmd543, 543, "RemoveUnitPassive", targetUnitInfo, spActionID)
    TargetInfo targetUnitInfo;
    int spActionID = 0;  // Passives id
    void _Apply() override {
        std::vector<Removed> removed;
        for (UnitData* const unit : targetUnitInfo.GetUnits()) {
            UserUnit& hero = unit->userUnit();
            const bool isFresh = hero.IsInFullStrength();
            // A copy of the list, because RemoveSpAction changes the unit's own list while this
            // loop runs. Its shared pointers also keep each removed entry alive until it is noted.
            const auto held = hero.spActions();
            for (const auto& each : held) {
                if (each->id() != spActionID) continue;
                hero.RemoveSpAction(each.get());
                removed.push_back({&hero, each});
            }
            if (isFresh) hero.SetStat(true);  // a unit in full strength stays so without the passive
        }
        m_removed.Note(std::move(removed));
    }
    // Hands back the very objects that were removed, so their values and origins need not be
    // stored separately.
    void _Revert() override {
        for (const Removed& each : m_removed.Take()) {
            const bool isFresh = each.hero->IsInFullStrength();
            each.hero->AddSpAction(each.passive);
            if (isFresh) each.hero->SetStat(true);
        }
    }

private:
    struct Removed {
        UserUnit* hero;
        std::shared_ptr<SpActionBase> passive;
    };
    RunMemory<std::vector<Removed>> m_removed;
};

// Gives a boss a weak point at another place, or for another kind of attacks.
struct EventCmd540 final : EventCmdBase {
    // Changes one slot of the first target. Nothing happens without a unit, without active
    // weaknesses, or if weaknessSlot isn't a valid index, even when the slot is to be drawn at
    // random.
    COMMAND(EventCmd540, 540, "ChangeWeakPoint", targetUnitInfo, weaknessSlot, isRandomSlot, weaknessType,
            isRandomWeakness)
    using Weakness = EnumData::WeaknessType;
    TargetInfo targetUnitInfo;
    int weaknessSlot = 0;
    bool isRandomSlot = false;
    Weakness weaknessType = Weakness::None;
    bool isRandomWeakness = false;  // a weakness that the boss doesn't have yet
    void Do() override {
        const UnitData* const unit = targetUnitInfo.GetUnit();
        const UnitWeaknessInfo* const guard = unit ? &unit->userUnit().WeaknessInfo : nullptr;
        if (!guard || !guard->Active() || !UnitWeaknessInfo::CheckValidIndex(weaknessSlot)) return;
        const auto isKnown = [guard](Weakness type) { return guard->FindWeakness(type) >= 0; };
        // A boss shouldn't hold the same weakness twice, so a fixed type that it already has ends
        // the command.
        if (!isRandomWeakness && isKnown(weaknessType)) return;
        const int place =
            isRandomSlot ? RandomGenerater::Next(0, UnitWeaknessInfo::WeaknessCount, false) : weaknessSlot;
        Weakness type = weaknessType;
        if (isRandomWeakness) {
            std::vector<Weakness> others;
            // Gathers the types from 0 up to and including Poison that the boss lacks, so a random
            // draw can't repeat one it has.
            for (int each = 0; each <= ToInt(Weakness::Poison); ++each)
                if (!isKnown(Weakness{each})) others.push_back(Weakness{each});
            const int drawn = RandomGenerater::Next(static_cast<int>(others.size()), false);
            type = others[static_cast<std::size_t>(drawn)];
        }
        EffectWeakness::Update(*unit, place, type, true)->Apply();
    }
};

struct EventCmd541 final : RecordedCmd {
    COMMAND(EventCmd541, 541, "UnitSkillAdd", targetUnitInfo, addedSkill)
    TargetInfo targetUnitInfo;
    std::vector<int> addedSkill;  // Skills ids
    // Each target gets each listed skill: two units and three ids make six calls. An empty list
    // changes nothing.
    void _Apply() override {
        for (UnitData* const unit : targetUnitInfo.GetUnits())
            for (const int skill : addedSkill) unit->userUnit().AddEventSkill(skill);
    }
    void _Revert() override {
        for (UnitData* const unit : targetUnitInfo.GetUnits())
            for (const int skill : addedSkill) unit->userUnit().RemoveEventSkill(skill);
    }
};

// ---- Orders for units that the computer leads

struct EventCmd0x4E final : EventCmdBase {
    // Gives new orders to each target that isn't hidden. The goal position is worked out per unit,
    // so defenders can be sent to different places by one command.
    COMMAND(EventCmd0x4E, 516, "UnitAIControl", targetUnitInfo, aiType, aiTargetUnitInfo, targetPosition,
            originalPosition)
    TargetInfo targetUnitInfo;
    int aiType = 0;
    TargetInfo aiTargetUnitInfo;
    IntVector2 targetPosition;
    bool originalPosition = false;  // defenders of a guild's facility go back to where they began
    void Do() override {
        for (UnitData* const unit : targetUnitInfo.GetUnits())
            if (!unit->isHiddenByEvent()) SetUnitAiInfo(*unit, aiType, {aiTargetUnitInfo, Target(*unit)});
    }

private:
    // Both conditions must hold for a defender to be sent back: the flag, and targets chosen by
    // siege slot. If no original place is known for the unit, targetPosition is used.
    IntVector2 Target(const UnitData& unit) const {
        if (!originalPosition || targetUnitInfo.targetRange != EnumData::TargetRange::GUILDSIEGE_SLOT)
            return targetPosition;
        return SiegeFlow().defenceController().GetDefenceUnitOriginalPos(unit).value_or(targetPosition);
    }
};

// Changes how much the computer likes places or targets, and can be taken back.
struct AiScoreCmd : RecordedCmd {
    // Subclasses say who is changed and how, while this class keeps the undo. Hidden units are
    // neither changed nor noted.
    void _Apply() override {
        std::vector<std::pair<UnitData*, AiOrders>> before;
        for (UnitData* const unit : Receivers()) {
            if (unit->isHiddenByEvent()) continue;
            // Copies the whole orders before Change touches them, so a subclass may alter any part
            // without an undo of its own.
            before.emplace_back(unit, unit->aiOrders);
            Change(unit->aiOrders);
        }
        m_before.Note(std::move(before));
    }
    // Replaces the orders as a whole, not just the part that was changed. Several such commands
    // must therefore be undone in the reverse order of their runs.
    void _Revert() override {
        for (auto& [unit, orders] : m_before.Take()) unit->aiOrders = std::move(orders);
    }

protected:
    virtual Units Receivers() const = 0;
    virtual void Change(AiOrders& orders) const = 0;

private:
    RunMemory<std::vector<std::pair<UnitData*, AiOrders>>> m_before;
};

// Areas that the computer's units prefer or avoid.
struct EventCmd534 final : AiScoreCmd {
    COMMAND(EventCmd534, 534, "SetUnitAIPermitArea", targetUnitInfo, areaType, areaBonusAIPoint, coords,
            attackAreaIndex, attackAreaPivot, pivotUnitInfo)
    TargetInfo targetUnitInfo;
    EnumData::aiMovableAreaType areaType = {};
    int areaBonusAIPoint = 0;
    std::vector<IntRect> coords;
    int attackAreaIndex = 0;
    IntVector2 attackAreaPivot;
    TargetInfo pivotUnitInfo;

protected:
    // A bonus of 0 would change nothing, so it yields no receivers and no orders are touched.
    Units Receivers() const override { return areaBonusAIPoint != 0 ? targetUnitInfo.GetUnits() : Units(); }
    void Change(AiOrders& orders) const override {
        constexpr std::size_t most = 10;
        AiOrders::Area area{areaType, coords, attackAreaPivot, attackAreaIndex, pivotUnitInfo};
        // Keeps the first 10 rectangles: of 13, the last three are dropped, while a list of 4
        // stays as it is.
        area.rects.resize(std::min(area.rects.size(), most));
        // Added behind the earlier bonuses, which stay in force. Running the command twice leaves
        // two entries.
        orders.bonuses.push_back({std::move(area), areaBonusAIPoint});
    }
};

struct EventCmd535 final : AiScoreCmd {
    COMMAND(EventCmd535, 535, "UnitAIGoalScoreAdd", targetUnitInfo, score)
    TargetInfo targetUnitInfo;
    int score = 0;

protected:
    Units Receivers() const override { return targetUnitInfo.GetUnits(); }
    // Sets the score instead of adding to it: 30 after an earlier 20 gives 30, not 50.
    void Change(AiOrders& orders) const override { orders.targetedScore = score; }
};
struct EventCmd536 final : AiScoreCmd {
    // Clears the targeted score of all units that aren't hidden. An undo gives each of them back
    // the score it had before.
    COMMAND(EventCmd536, 536, "UnitAIGoalScoreInitialize")

protected:
    Units Receivers() const override { return TroopMan::instance().allUnitData(); }
    void Change(AiOrders& orders) const override { orders.targetedScore = 0; }
};

}  // namespace
