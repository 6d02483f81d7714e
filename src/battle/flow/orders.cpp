/*
 * Checks an order against the present state of the battle and, when nothing stands in its way,
 * turns it into a routine that moves the unit and then starts its action. WhyNot settles the tile
 * from which the unit would act and passes it to the check for the deed; the first obstacle found
 * is the answer. Start makes that check and then starts CarryOut, while Give lets a running match
 * take the order over first. GoAndAct leaves the walking to Go and the deed itself to ControlFlow,
 * whose target and control ids are set before the call.
 */
#include "battle/flow/orders.h"

#include "battle/effects/effect_use_item.h"
#include "battle/field/quick_path_finder_context.h"
#include "battle/flow/battle_match.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/player_deeds.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/rules/attack_targets.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_targets.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/format.h"
#include "core/texts/localized_text.h"
#include "data/tables/items.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::Skills;
using Deed = Order::Deed;

// ms_find can be empty, so it is tested before it is called. Give takes null as leave to carry the
// order out at once.
BattleMatch* BattleMatch::Current() {
    return ms_find && TheBattle().isMultiplayMode() ? &ms_find() : nullptr;
}

// ---- Conditions of an order

static bool HasTheTurn(const UnitData& unit) {
    // With ordered unit turns it isn't enough to be on the right side: the unit itself must own
    // the turn.
    return runningBattle.isOrderedUnitTurn ? &unit == UnitTurns().unitTurnOwner()
                                           : unit.unitSide() == runningBattle.currentTurnOwner;
}

// A unit's own tile is free for itself.
static bool CanGoTo(UnitData& unit, IntVector2 gridPos) {
    // The area is built anew for each question, so it goes by the battle as it stands now. Init
    // has to come before BuildFindingArea. A tile without a node counts as out of reach.
    QuickPathFinderContext context;
    context.Init(unit);
    context.BuildFindingArea();
    const TileNode* const node = context.GetTileNode(gridPos);
    return node && node->isMovableTile();
}

// The tile in from is where the unit will stand, so that going and striking can be judged as one
// order before the unit moves.
static const char* WhyNotAttack(const Order& order, IntVector2 from) {
    // A part of a big unit stands for the whole: the base unit is what is compared with the
    // provoker and looked for among the attackable.
    const UnitData &unit = order.unit, *const target = order.target ? &order.target->baseUnit() : nullptr;
    if (!target || target->IsDead()) return "nobody is there";
    if (unit.provoker() && unit.provoker() != target) return "the unit is provoked by somebody else";
    // Towers strike, though they never strike back.
    const bool isReached = unit.isMapObjectUnit ? std::ranges::count(unit.GetAttackable(from), target) > 0
                                                : unit.IsAvailableAttackByTargetObj(from, *target, false);
    return isReached ? nullptr : "the attack doesn't reach it";
}

static bool Knows(const UnitData& unit, const Order& order) {
    if (order.itemId != 0) {
        // The skill must be the one in the item's own row, so an order can't pair an item with
        // some other skill.
        const Item* const item = Rows<Item>()[order.itemId];
        return item && item->skillId == order.skillId && UnitCommonFunc::IsAvailableUserItem(unit);
    }
    const auto has = [&](const std::vector<int>& skills) {
        return std::ranges::count(skills, order.skillId) > 0;
    };
    return has(unit.userUnit().skillArr()) || has(unit.GetImitatedSkills()) ||
           (order.skillId == ToInt(Skills::SPAWN) && unit.aiOrders.isSpawner);
}

static const char* WhyNotSkill(const Order& order, IntVector2 from) {
    const UnitData& unit = order.unit;
    const int skillId = order.skillId;
    // An order can name any number, so the row is looked for before the id goes to the other
    // checks.
    if (!Rows<Skill>().Contains(skillId)) return "there is no such skill";
    if (!Knows(unit, order)) return "the unit doesn't know the skill";
    const bool isOfItem = order.itemId != 0;  // whoever is kept from arts can still throw a fire bottle
    if (unit.HasAnyConditions(
            {Conditions::CONFUSE_ID, isOfItem ? Conditions::NOITEM_ID : Conditions::NOART_ID}))
        return "the unit is kept from skills";
    const SpActionBase* const seal = unit.Get(EnumData::spAction::NOT_USE_ART);
    // A seal holds the id of one skill: a seal on 12 leaves skill 13 usable.
    if (!isOfItem && seal && seal->rawSpActionValue() == skillId) return "the skill is sealed";
    if (!isOfItem && !unit.HasEnoughRes(skillId)) return "the unit hasn't the points for the skill";
    if (!SkillUtil::CanUseSkillMode(skillId) || !unit.CanUseSkillOnWeather(skillId, runningBattle.weather) ||
        (!isOfItem && (!unit.CheckEnvoySkill(skillId) || !unit.CheckSongSkill(skillId))))
        return "the skill can't be used now";
    // A skill that works by itself needs no target; GoAndAct then passes the caster in its place.
    if (SkillUtil::WorksByItself(skillId) || order.landing) return nullptr;
    if (!order.target || order.target->IsDead()) return "nobody is there";
    return UnitCommonFunc::CanAimSkill(unit, from, *order.target, skillId) ? nullptr
                                                                           : "the skill doesn't reach it";
}

static const char* WhyNotItem(const Order& order, IntVector2 from) {
    const UnitData& unit = order.unit;
    if (!order.target || order.target->IsDead()) return "nobody is there";
    if (!UnitCommonFunc::IsAvailableUserItem(unit) ||
        !UnitCommonFunc::CheckAvailableItemTarget(unit, *order.target, order.itemId))
        return "the item can't be used now";
    const auto reach = UnitMetaData::GetAttackAreaShape(unit.GetItemRangeType(order.itemId));
    // The shape is asked for an offset from the user: from tile (3, 3), a target on (5, 3) is
    // looked up as (2, 0).
    return reach.Contains(order.target->gridPos() - from) ? nullptr : "the item doesn't reach it";
}

const char* Orders::WhyNot(const Order& order) {
    UnitData& unit = order.unit;
    if (unit.IsDead()) return "the unit has fallen";
    if (!HasTheTurn(unit)) return "it isn't the unit's turn";
    if (unit.isCompleteAction()) return "the unit has acted already";
    if (order.from && !order.landing && !CanGoTo(unit, *order.from)) return "the unit can't go there";
    // Without a move, the reach is measured from the tile on which the unit stands now.
    const IntVector2 from = order.from.value_or(unit.gridPos());
    switch (order.deed) {
        case Deed::Attack:
            return WhyNotAttack(order, from);
        case Deed::Skill:
            return WhyNotSkill(order, from);
        case Deed::Item:
            return WhyNotItem(order, from);
        default:
            return nullptr;
    }
}

// ---- Carrying orders out

// The unit's figure is out of sight until the skill has struck, which lets it come down.
static engine::Routine TakeOff(engine::Ref<UnitData> unit) {
    // Only the looks change here, so without a figure or a view, or in fast forward, there is
    // nothing to wait for.
    if (!unit->figure || !Turns().view || runningBattle.fastforward()) co_return;
    unit->figure->Enqueue("WarpStart");
    unit->figure->ShowConditions(false);
    co_await unit->figure->AwaitStates();
}

// Needs a tile in order.from, which is read even when there is a landing, since the argument of
// value_or is evaluated first. The order is held by value because the routine can outlast the
// caller's copy; the units it points to must still live on.
static engine::Routine Go(Order order) {
    ControlFlow& turns = Turns();
    UnitData& unit = order.unit;
    const auto skill = static_cast<Skills>(order.skillId);
    // Units with these two ids don't walk, whatever the deed, and their teleport gets 0 in place
    // of the order's skill.
    const bool onlyTeleports = unit.unitId() == 1101110 || unit.unitId() == 1101111;
    const bool flies = skill == Skills::BIRD_FLY_PUSH || skill == Skills::BIRD_FLY_PULL ||
                       skill == Skills::BIRD_FLY;  // a flying unit comes down where it was
    unit.userUnit().inProgressingFlow = true;
    if (onlyTeleports || order.landing)
        co_await turns.Teleport(&unit, order.landing.value_or(*order.from),
                                onlyTeleports ? 0 : order.skillId);
    else if (skill == Skills::BIRD_FLY)
        co_await TakeOff(&unit);
    else if (!flies)
        co_await turns.Move(&unit, *order.from);
    unit.userUnit().inProgressingFlow = false;
}

// Null means that the order has been started, not that it is finished: the check is made at once,
// the rest happens in the routine.
const char* Orders::Start(const Order& order) {
    const char* const refusal = WhyNot(order);
    if (!refusal) Turns().StartRoutine(CarryOut(order));
    return refusal;
}
bool Orders::Give(const Order& order) {
    // In a match the order goes on unchecked, and the answer is that of the match.
    if (BattleMatch* const match = BattleMatch::Current()) return match->Give(order);
    const char* const refusal = Start(order);
    if (!refusal) return true;
    engine::LogWarning(Format("{0} does nothing: {1}", order.unit.ToString(), refusal));
    if (Turns().view) Turns().view->ShowRefusal("지금은 수행할 수 없습니다.", true);
    return false;
}

static engine::Routine GoAndAct(Order order) {
    ControlFlow& turns = Turns();
    UnitData& unit = order.unit;
    if (order.from) co_await Go(order);
    // The action is left open here, so a unit that has only gone somewhere can get another order.
    if (order.deed == Deed::Go) co_return;
    const bool isForItself = order.deed == Deed::Skill && SkillUtil::WorksByItself(order.skillId);
    UnitData* const target = isForItself || !order.target ? &unit : order.target;
    switch (order.deed) {
        case Deed::Attack:
            turns.targetUnitData = target;
            // IsPincer is asked after Go, so it goes by the tile where the unit stands now and not
            // by the one it has left.
            turns.Attack(unit, *target, EnumData::AttackType::normalAttack,
                         !order.isAlone && UnitCommonFunc::IsPincer(unit, *target, unit.gridPos()));
            break;
        case Deed::Skill:
            turns.targetUnitData = target;
            // For a skill of the unit's own this is 0, which keeps an item from an earlier action
            // from sticking to it.
            turns.SetControlItemId(order.itemId);
            turns.SetControlSkillId(order.skillId);
            turns.SetControlStatus(ControlStatus::DOSOMETHING);
            turns.UseSkill(unit, *target, order.skillId);
            break;
        case Deed::Item:
            turns.targetUnitData = target;
            turns.SetControlItemId(order.itemId);
            turns.SetControlStatus(ControlStatus::DOSOMETHING);
            turns.UseItem(unit, *target, order.itemId);
            break;
        default:
            // Staying has no flow of its own to end it, so the action is completed here. The deed
            // is counted first and so enters the record before the recorder hears that the action
            // is complete.
            turns.targetUnitData = nullptr;
            co_await engine::NextFrame();
            if (unit.unitSide() == Zorvik::UnitSide::OWN)
                PlayerDeeds::CountAchievement(EnumData::AchievementCheckType::GET_MOVE);
            turns.UnitActionCompleted(unit);
    }
}
engine::Routine Orders::CarryOut(Order order) { return Turns().CarryOut(&order.unit, GoAndAct(order)); }
