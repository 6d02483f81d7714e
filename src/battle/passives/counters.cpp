/*
 * Keeps counts as named integers inside the passives themselves, where the damage rules read them.
 * Hits add up one by one, whereas steps are overwritten by each move and zeroed by
 * ForgetMoveSteps.
 */
#include "battle/passives/counters.h"

#include "battle/rules/sides.h"
#include "battle/units/troop_man.h"
#include "core/battle/running_battle.h"

using enum EnumData::spAction;

void PassiveCounters::CountHit(UnitData& unit, EnumData::spAction id) {
    static constexpr struct {
        EnumData::spAction id;
        std::string_view name;
        bool isTaken;
    } counters[] = {{REVENGE_ATK, "m_hitCount", true},
                    {FIGHT_HARD_ATK, "m_hitCount", false},
                    {ART_DEFENSE, "m_skill_HitCount", true},
                    {OVERWHELMING_STRENGTH, "m_addHitCount", false},
                    {ATK_DEFENCT, "m_hitCount", true}};
    SpActionBase* const passive = unit.Get(id);
    const bool isEnemysTurn = UnitCommonFunc::IsHostile(unit.unitSide(), runningBattle.currentTurnOwner);
    // Both the id and the side in turn must match: REVENGE_ATK ignores hits in its own group's
    // turn, FIGHT_HARD_ATK those in the enemy's. An id outside the table changes nothing.
    for (const auto& counter : counters)
        if (passive && counter.id == id && counter.isTaken == isEnemysTurn)
            passive->SetIntState(counter.name, passive->IntState(counter.name) + 1);
}

// Each name must equal the one its passive's rule reads; REMAIN_MOVE_TO_POWER differs from the
// rest.
static constexpr std::pair<EnumData::spAction, std::string_view> moveCounters[] = {
    {DASH_ATK, "m_moveStepCnt"}, {SURPRISE_ATTACK, "m_moveStepCnt"}, {WHEELS_UP, "m_moveStepCnt"},
    {DASH_DEF, "m_moveStepCnt"}, {AIM_SHOT, "m_moveStepCnt"},        {REMAIN_MOVE_TO_POWER, "m_moveStep"}};

void PassiveCounters::SetMoveSteps(UnitData& unit, int steps) {
    for (const auto& [id, name] : moveCounters)
        if (SpActionBase* const passive = unit.Get(id)) passive->SetIntState(name, steps);
}
void PassiveCounters::ForgetMoveSteps() {
    // Goes through all units, not just the one that moved.
    for (UnitData* const unit : TroopMan::instance().allUnitData())
        for (const auto& [id, name] : moveCounters)
            // DASH_DEF lasts for the turn
            if (SpActionBase* const passive = unit->Get(id); passive && id != DASH_DEF)
                passive->SetIntState(name, 0);
}
