// Passives that move a condition as their unit's turn begins: a good one from an enemy nearby to a comrade,
// or a bad one from a comrade to an enemy.
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "data/condition_util.h"

using EnumData::Conditions;
using EnumData::ConditionType;
using Units = std::vector<UnitData*>;

namespace {

UnitData& DrawOne(const Units& units) {
    return *units[static_cast<std::size_t>(RandomGenerater::Next(static_cast<int>(units.size()), false))];
}

// Draws until a condition is a wanted one. 0: the unit has none.
int DrawCondition(const UnitData& unit, bool (*isWanted)(int conditionId)) {
    auto conditions = unit.userUnit().conditions();
    while (!conditions.empty()) {
        const auto drawn =
            conditions.begin() + RandomGenerater::Next(static_cast<int>(conditions.size()), false);
        const int conditionId = (*drawn)->conditionId;
        if (isWanted(conditionId)) return conditionId;
        conditions.erase(drawn);
    }
    return 0;
}

template <bool isGood>
struct TransfersCondition final : SpActionBase {
    std::vector<Step> OnDo() override {
        constexpr int areaType = 3;
        UnitData& self = *unitData();
        Units comrades, enemies;
        for (const IntVector2 gridPos :
             UnitMetaData::GetEffectAreaGrid(areaType, self.gridPos(), self.gridPos())) {
            UnitData* const unit = UnitCommonFunc::GetUnitDataByGridPos(gridPos);
            if (!unit || unit == &self || unit->Has(EnumData::spAction::FACILITY)) continue;
            const bool isEnemy = UnitCommonFunc::IsHostile(unit->unitSide(), self.unitSide());
            const bool gives = isEnemy == isGood;
            if (!gives || unit->HasAnyConditionByType(isGood ? ConditionType::Buff : ConditionType::Debuff))
                (isEnemy ? enemies : comrades).push_back(unit);
        }
        if (comrades.empty() || enemies.empty()) return {};
        UnitData& comrade = DrawOne(comrades);
        UnitData& enemy = DrawOne(enemies);
        UnitData &giver = isGood ? enemy : comrade, &receiver = isGood ? comrade : enemy;

        const int taken = DrawCondition(
            giver, isGood ? &ConditionUtil::IsBuffCondition : &ConditionUtil::IsDebuffCondition);
        if (taken == 0) return {};
        // A comrade who has the condition already gets the stronger one, if there is any.
        const int stronger = isGood && comrade.userUnit().HasConditions(taken)
                                 ? ConditionUtil::GetHighHierarchyConditionId(taken)
                                 : 0;
        const auto given = static_cast<Conditions>(stronger != 0 ? stronger : taken);
        return {{std::make_shared<EffectOneConditionRelease>(self, giver, taken)},
                {std::make_shared<EffectCondition>(self, receiver, given)}};
    }
};

const bool offeredTransfers[] = {
    SpActionBase::Offer<TransfersCondition<true>>(ToInt(EnumData::spAction::BUFF_TRANSFER)),
    SpActionBase::Offer<TransfersCondition<false>>(ToInt(EnumData::spAction::DEBUFF_TRANSFER)),
};

}  // namespace
