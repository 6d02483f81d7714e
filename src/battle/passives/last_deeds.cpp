// Deeds of passives as their unit falls. The flow of an attack runs OnDo once the blow has been shown.
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_create_object.h"
#include "battle/effects/effect_integer.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/rounding.h"

using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;

namespace {

// Fire breaks out on the tile of the fallen unit.
struct SpAction521 final : SpActionBase {
    // The fallen unit is both source and target of the effect, so a single step with one effect on
    // its own tile is enough.
    std::vector<Step> OnDo() override {
        const UnitData& self = *unitData();
        return {{std::make_shared<EffectCreateObject>(self, self, self.gridPos(), EffectCreateObject::fire)}};
    }
};
// The ground around the fallen unit is scorched, and enemies beside it can't move.
struct SpAction540 final : SpActionBase {
    std::vector<Step> OnDo() override {
        constexpr int areaType = 2;
        UnitData& self = *unitData();
        std::vector<Step> steps;
        // A unit with FIRE_RULER leaves the ground as it is. The test covers the tiles alone:
        // enemies beside the unit are still held in place below.
        if (!self.Has(FIRE_RULER))
            for (const IntVector2 gridPos :
                 UnitMetaData::GetEffectAreaGrid(areaType, self.gridPos(), self.gridPos()))
                steps.push_back({std::make_shared<EffectCreateObject>(self, self, gridPos,
                                                                      EffectCreateObject::scorchedEarth)});
        for (UnitData* const enemy : UnitCommonFunc::EnemiesAround(self))
            steps.push_back({std::make_shared<EffectCondition>(self, *enemy, Conditions::NOMOVE_ID)});
        return steps;
    }
};

// All living units of the fallen one's side are cured, and blessed besides.
class LastBlessing : public SpActionBase {
public:
    // Builds the steps unit by unit: first the cure, if there is a debuff, then whatever Bless
    // adds. That order puts conditions given by Bless after the release of the old ones. Units
    // with nothing to cure are blessed all the same.
    std::vector<Step> OnDo() final {
        UnitData& self = *unitData();
        std::vector<Step> steps;
        for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(self.unitSide())) {
            if (unit->isDead() || unit->isExtraTile()) continue;
            if (unit->HasAnyDebuffCondition())
                steps.push_back({std::make_shared<EffectReleaseAllConditions>(
                    self, *unit, false, true, EffectReleaseAllConditions::wholeStack)});
            Bless(*unit, steps);
        }
        // Runs even if no step was added. shared_from_this needs the passive to be owned by a
        // shared_ptr, so it must not be called on one that lives on the stack.
        self.SetAppliedPassive(shared_from_this());
        return steps;
    }

private:
    // May append no step or several. It is asked only about living units that aren't extra tiles.
    virtual void Bless(UnitData& unit, std::vector<Step>& steps) = 0;
};
class SpAction712 final : public LastBlessing {
    void Bless(UnitData& unit, std::vector<Step>& steps) override {
        const int most = unit.userUnit().maxRes()[UnitResType::HP];
        // Units at or above their maximum get no step, not even one that heals nothing.
        if (unit.userUnit().res()[UnitResType::HP] >= most) return;
        // The value is a percentage of the maximum, not of what is missing: with a maximum of 1200
        // and a value of 15, the effect is made for 180, even if the unit lacks only 50.
        const auto part = static_cast<float>(most) * static_cast<float>(spActionValue());
        steps.push_back({std::make_shared<EffectHP>(nullptr, *unitData(), unit, RoundToInt(part * 0.01f))});
    }
};
class SpAction713 final : public LastBlessing {
    void Bless(UnitData& unit, std::vector<Step>& steps) override {
        for (const int condition : {condition1, condition2})
            for (EffectBase::Pointer& effect :
                 EffectCondition::GetEffectCondition(*unitData(), unit, static_cast<Conditions>(condition)))
                steps.push_back({std::move(effect)});
    }
};

// Initialising the array makes the calls. LastBlessing has no entry because it is abstract; only
// the classes that define Bless can be created.
const bool offeredLastDeeds[] = {
    SpActionBase::Offer<SpAction521>(ToInt(CREATE_FIRE_ON_RETREAT)),
    SpActionBase::Offer<SpAction540>(ToInt(FIRE_ANGER)),
    SpActionBase::Offer<SpAction712>(ToInt(LAST_BREATH_PCT_RUNE)),
    SpActionBase::Offer<SpAction713>(ToInt(LAST_FIGHT_RUNE)),
};

}  // namespace
