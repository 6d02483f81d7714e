/*
 * Takes conditions off a unit, whole or by stacks, and can put them back. The constructors of the
 * derived effects only fill m_historyList with what is to go. Release, run by both _Apply and
 * Redo, does the removal and notes in each entry how much really went, and _Revert gives back just
 * that amount, so it relies on an earlier Release. Write and the reading constructor carry the
 * list through a record.
 */
#include "battle/effects/effect_condition_release.h"

#include "battle/effects/effect_integer.h"
#include "battle/flow/battle_match.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "data/condition_util.h"
#include "data/tables/conditions.h"
#include "data/tables/tiles.h"

using enum EnumData::Conditions;
using EnumData::cancelType;
using EnumData::spAction;
using EnumData::UnitResType;

// ---- Releasing

void EffectConditionReleaseBase::AddToRemoveList(const UnitConditions::Pointer& condition, int amount) {
    // wholeStack is replaced by the present count here, so lists and records hold a real number: 3
    // stacks give a releaseAmount of 3, even if the condition grows before the effect is applied.
    m_historyList.push_back({condition, amount == wholeStack ? condition->StackCount() : amount});
}

// Redo calls this directly instead of _Apply, so redoing doesn't add the loss of hit points again.
void EffectConditionReleaseBase::Release() {
    UserUnit& hero = m_targetUnit->userUnit();
    for (History& each : m_historyList) {
        // The unit's present condition counts, since the one in the list may have been read from a record.
        const UnitConditions::Pointer held = hero.FindUnitCondition(each.unitCondition->conditionId);
        // The count has to be read before the decrease, since held shows the lowered count
        // afterwards. With 5 stacks of which 2 go, released becomes 5 - 3 = 2.
        const int before = held ? held->StackCount() : 0;
        // Cleared before the check below, or a redo on a unit without the condition would keep the
        // amount of the last run, and _Revert would give it back.
        each.released = 0;
        if (!held) continue;
        hero.DecreaseConditionStack(held->conditionId, each.releaseAmount);
        // From here on the entry holds the unit's own condition, so _Revert returns that one and
        // not the one built from a record.
        each.unitCondition = held;
        each.released = before - held->StackCount();
    }
    if (UnitFigure* const figure = UnitFigure::Of(targetUnitData())) figure->ShowConditions(true);
}

void EffectConditionReleaseBase::_Apply() {
    if (m_historyList.empty()) return;
    Release();
    UnitData& target = *m_targetUnit;
    // Measured after Release, with the hit points and the maximum as they are once the conditions
    // are gone.
    const int excess = target.userUnit().res()[UnitResType::HP] - target.userUnit().maxRes()[UnitResType::HP];
    // Being in the list isn't enough: the unit must really have lost OVERCHARGED.
    const bool wasOvercharged = std::ranges::any_of(m_historyList, [](const History& each) {
        return each.released > 0 && each.unitCondition->conditionId == ToInt(OVERCHARGED);
    });
    // The unit ends as far below its maximum as it was above it: at 130 of 100 the excess is 30,
    // the loss asked for is 60, and 70 remain. No attack is passed, so none counts this loss as
    // its damage.
    if (wasOvercharged && excess >= 1)
        AddEffect(std::make_shared<EffectHP>(nullptr, target, target, -2 * excess));
}

void EffectConditionReleaseBase::_Revert() {
    if (m_historyList.empty()) return;
    // Entries are undone last first. Those that released nothing are skipped, or the unit would
    // get a condition that it didn't have.
    for (const History& each : m_historyList | std::views::reverse)
        if (each.released > 0)
            m_targetUnit->userUnit().IncreaseConditionStack(each.unitCondition, each.released);
    if (UnitFigure* const figure = UnitFigure::Of(targetUnitData())) figure->ShowConditions(true);
}

// ---- Writing and reading

void EffectConditionReleaseBase::Write(OptimizedBinaryWriter& writer) const {
    // The size goes first because the reading constructor needs it to know when to stop. Order and
    // types here must match what is read there.
    writer.WriteAll(m_triggerUnit, m_targetUnit, static_cast<std::int32_t>(m_historyList.size()));
    for (const History& each : m_historyList) {
        const UnitCondition& condition = *each.unitCondition;
        // What is written is the amount asked for, not the amount released, which Release works
        // out anew from the unit's state.
        writer.WriteAll(condition.conditionId, condition.occuredTurn, condition.occuredTurnOwner,
                        condition.triggerSkillId, each.releaseAmount);
    }
}
EffectConditionReleaseBase::EffectConditionReleaseBase(OptimizedBinaryReader& reader) {
    int count = 0;
    // The loop's first part reads both units and the count. A count of 0 leaves the list empty,
    // and _Apply then does nothing.
    for (reader.ReadAll(m_triggerUnit, m_targetUnit, count); count > 0; --count) {
        int conditionId = 0, amount = 0;
        ConditionCause cause;
        reader.ReadAll(conditionId, cause.occuredTurn, cause.occuredTurnOwner, cause.triggerSkillId, amount);
        m_historyList.push_back({std::make_shared<UnitCondition>(conditionId, cause), amount});
    }
}

// ---- The released conditions

EffectOneConditionRelease::EffectOneConditionRelease(const UnitData& trigger, const UnitData& target,
                                                     int conditionId, int amount)
    : EffectConditionReleaseBase(trigger, target) {
    // If the unit doesn't have the condition the list stays empty, so the effect is neither
    // recorded nor has anything to apply.
    for (const UnitConditions::Pointer& condition : target.userUnit().conditions())
        if (condition->conditionId == conditionId) AddToRemoveList(condition, amount);
}

EffectReleaseAllConditions::EffectReleaseAllConditions(const UnitData& trigger, const UnitData& target,
                                                       bool buff, bool debuff, int amount)
    : EffectConditionReleaseBase(trigger, target) {
    // FIRE_PUT_OUT can raise the number of flame marks that go, but not lower it: with a value of
    // 3, an amount of 1 becomes 3 and 5 stays 5. wholeStack is left out because max(-1, 3) would
    // turn "all" into 3.
    SpActionBase* const flamePutter = trigger.Get(spAction::FIRE_PUT_OUT);
    const int marks =
        flamePutter && amount != wholeStack ? std::max(amount, flamePutter->OnGetStaticValue()) : amount;
    for (const UnitConditions::Pointer& condition : target.userUnit().conditions()) {
        const int id = condition->conditionId;
        // These two stay whichever flags are set, while DEADLY_WOUND is held back only from the
        // release of bad conditions.
        if (id == ToInt(FREEZING) || id == ToInt(LAST_STAND_SUBSIDE)) continue;
        if (debuff && id != ToInt(DEADLY_WOUND) && ConditionUtil::IsDebuffCondition(id))
            AddToRemoveList(condition, id == ToInt(MARK_OF_FLAME_ID) ? marks : amount);
        if (buff && ConditionUtil::IsBuffCondition(id)) AddToRemoveList(condition, amount);
    }
}

// ---- Release as a turn begins

// When sides take turns, a condition that came before its carrier's side had moved in that turn stays a turn
// longer.
static int LongerStay(const UnitCondition& condition, bool isDebuff) {
    const auto now = runningBattle.currentTurnOwner, then = condition.occuredTurnOwner;
    // Units that move in an order of their own have no turn of a side to wait for.
    if (runningBattle.isOrderedUnitTurn) return 0;
    // The comparison goes by the order of the side values and is turned round when the other side
    // moves first. If both sides are the same, a bad condition gets 1 more turn and a good one 0.
    if (runningBattle.isOwnGroupFirst) return isDebuff ? now <= then : now > then;
    return isDebuff ? now >= then : now < then;
}

// The chance in percent that a condition ends, once its turns are over.
static int ChanceOfRelease(const UnitData& unit, const Condition& row, int remainedTurn) {
    const float luck = static_cast<float>(unit.userUnit().luck());
    // Half the luck plus the extra, at most 75: a luck of 40 gives 20, or 30 with the extra 10.
    const auto basic = [luck](float more) { return std::min(75.0f, luck * 0.5f + more); };
    switch (static_cast<cancelType>(row.cancelType)) {
        case cancelType::BASIC:
            return FloorToInt(basic(0));
        case cancelType::MAXIMUM:
            return FloorToInt(basic(10));
        case cancelType::PARAMETER:
            // For good conditions luck lowers the chance, and every turn overdue adds 10. With a
            // luck of 40 it is 50 at remainedTurn 0 and 60 at -1, kept within 20 to 80.
            return FloorToInt(
                row.buffType == 0
                    ? basic(0)
                    : std::clamp(70 - 0.5f * (20 * static_cast<float>(remainedTurn) + luck), 20.0f, 80.0f));
        case cancelType::FIXED:
            return 100;
        case cancelType::NOTINFIRE: {
            // The condition holds while its carrier stands on a burning tile. A tile without a row
            // counts as not burning.
            const Tile* const tile = Rows<Tile>()[unit.GetTileId()];
            return tile && tile->isIgnited == 1 ? 0 : 100;
        }
        case cancelType::TROOP_TURN:
            return (runningBattle.isOrderedUnitTurn && runningBattle.unitInTurn == unit.unitIndex) ||
                           runningBattle.currentTurnOwner == unit.unitSide()
                       ? 100
                       : 0;
        default:
            return 0;
    }
}

// The draws are made here and not in _Apply, so the outcome is settled once the effect exists, and
// records carry the result instead of the chance.
EffectConditionReleaseByTurn::EffectConditionReleaseByTurn(const UnitData& unit)
    : EffectConditionReleaseBase(unit, unit) {
    // With ordered units the unit's own count of turns is the clock, otherwise the turn of the
    // battle.
    const int now = runningBattle.isOrderedUnitTurn ? unit.actionTurn() : runningBattle.currentTurn;
    for (const UnitConditions::Pointer& condition : unit.userUnit().conditions()) {
        const Condition* const row = Rows<Condition>()[condition->conditionId];
        if (!row) continue;
        const bool isDebuff = row->buffType == 0;
        // A condition from turn 3 with a minEffect of 2 has 1 turn left in turn 4 and stays. In
        // turn 5 it has 0 left and may end, unless LongerStay adds one.
        int remainedTurn = condition->occuredTurn - now + row->minEffect;
        if (row->cancelType != ToInt(cancelType::TROOP_TURN))
            remainedTurn += LongerStay(*condition, isDebuff);
        if (remainedTurn > 0) continue;
        int chance = ChanceOfRelease(unit, *row, remainedTurn);
        if (isDebuff && row->id != ToInt(DEADLY_WOUND))
            chance = unit.OnGetCalculatedInt(spAction::ANNIHILATION_CONDITION_HEAL_RATE, chance);
        // Leaving before the draw means that a condition that can't end uses up no random number.
        if (chance < 1) continue;
        if (BattleMatch* const match = BattleMatch::Current()) match->ResetRandomIndex();
        // A success takes one stack, so a condition with 3 stacks keeps 2.
        if (RandomGenerater::Next(100, false) < chance) AddToRemoveList(condition, 1);
    }
}
