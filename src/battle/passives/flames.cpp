// Passives that fight with fire. Their targets get marks of flame, which hurt more the more there are; the
// ground burns; and some passives raise a wall of flame around their unit.
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_create_object.h"
#include "battle/effects/effect_fire_chain.h"
#include "battle/passives/reactions.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_result.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "core/rounding.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;
using PassiveReactions::AddResult;
using Effects = std::vector<EffectBase::Pointer>;

namespace {

// The passives here turn a blow or a skill into fire: extra damage, marks of flame, burning or
// scorched ground, leaps to nearby units, and walls. Those that add damage to blows do so in
// OnGetCalculatedFloatByUnitData, and OnApplyPostEffect then queues effects on the result. Two of
// them carry a value from the first call to the second in a member, which the second call empties,
// so the calculation has to come before the effects of the same blow. The fires of skills work in
// OnApplyPostEffect alone and share the helpers for marking, burning, scorching and picking
// neighbours. The table at the end binds the classes to their passives.
void Mark(Effects& effects, UnitData& by, UnitData& unit) {
    effects.push_back(std::make_shared<EffectCondition>(by, unit, Conditions::MARK_OF_FLAME_ID));
}
// The ground is scorched, unless the passive's unit is a FIRE_RULER.
void Scorch(Effects& effects, const UnitData& self, const UnitData& by, const UnitData& at,
            IntVector2 gridPos) {
    // self just answers whether the ground may be scorched; by and at are what the effect is built
    // from. They are separate because SpAction548 tests its own unit but names the struck one as
    // by.
    if (!self.Has(FIRE_RULER))
        effects.push_back(
            std::make_shared<EffectCreateObject>(by, at, gridPos, EffectCreateObject::scorchedEarth));
}
// Expects a positive damage and turns it into a loss of hit points by negating it.
void Burn(Effects& effects, AttackBase& attack, UnitData& by, UnitData& unit, int damage) {
    effects.push_back(
        std::make_shared<EffectHP>(&attack, by, unit, -damage, EffectHP::Kind{.isArtificeAttack = true}));
}
// Looks in the group of the struck unit, not in that of the caster. The answer can be null, and on
// the struck unit's own field it can be that unit itself.
UnitData* ComradeAt(const UnitData& struck, IntVector2 gridPos) {
    return UnitCommonFunc::GetGridUnitData(gridPos, UnitCommonFunc::GetUnitGroup(struck.unitSide()));
}
// Up to two units around the one that a skill has struck, to which the fire leaps.
std::vector<UnitData*> PickOthers(const UnitData& caster, const UnitData& struck, int areaType) {
    // The candidates are comrades of the struck unit within the area, without that unit itself and
    // without units that can't move.
    std::vector<UnitData*> units;
    for (const IntVector2 gridPos :
         UnitMetaData::GetEffectAreaGrid(areaType, caster.gridPos(), struck.gridPos()))
        if (UnitData* const unit = ComradeAt(struck, gridPos);
            unit && unit != &struck && !unit->IsNoMoveUnit())
            units.push_back(unit);
    // The shuffle has to come before the cut. Of five candidates any two can then remain; without
    // it, the order of the grid would always favour the same ones.
    RandomGenerater::ShuffleList(units, false);
    if (units.size() > 2) units.resize(2);
    return units;
}

// ---- Fire of blows

struct SpAction522 final : AddsDamage {
    // The fire gets a result of its own, and the struck unit is both its source and its target.
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase* attack, float) override {
        UnitData& struck = result.targetUnitData;
        AddResult(*attack, result.triggerUnitData, struck)
            .targetEffects.push_back(std::make_shared<EffectCreateObject>(struck, struck, struck.gridPos(),
                                                                          EffectCreateObject::fire));
    }
};

struct SpAction523 final : SpActionBase {
    float OnGetCalculatedFloatByUnitData(UnitData&, float damage, bool) override {
        constexpr int burningGround = 4200058;
        // The tile is that of the passive's unit, not that of the target. The half is a
        // whole-number division: a value of 25 adds 25 + 12 = 37 on burning ground and 25
        // elsewhere.
        const int more = spActionValue(), onFire = unitData()->GetTileId() == burningGround ? more / 2 : 0;
        return damage + static_cast<float>(more + onFire);
    }
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        Mark(result.targetEffects, *unitData(), result.targetUnitData);
    }
};

// Adds damage, and marks the target if the addition was positive. The calculation notes the
// addition in m_more, and the post effect uses it up.
class SpAction542 final : public SpActionBase {
public:
    float OnGetCalculatedFloatByUnitData(UnitData& struck, float damage, bool isSimulate) override {
        const auto total = static_cast<float>(GetTotalSpActionValue(isSimulate, std::array{&struck}));
        // The total passes through the unit's THREE_HIT_SPEARMANSHIP before it is added, so that
        // passive can change both the damage and whether a mark follows.
        const float more = unitData()->OnGetCalculatedFloat(THREE_HIT_SPEARMANSHIP, total, isSimulate);
        // A simulated blow must not leave a value behind, or the next real post effect could set a
        // mark for it.
        if (!isSimulate) m_more = more;
        // The addition may be negative, but the damage doesn't fall below 0.
        return std::max(0.f, damage + more);
    }
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        // The exchange resets the note while reading it, so one calculation can't lead to two
        // marks.
        if (std::exchange(m_more, 0.f) > 0) Mark(result.targetEffects, *unitData(), result.targetUnitData);
    }

private:
    float m_more = 0;  // the extra damage of the blow that is being dealt
};

// All marks of flame of the target go up at once. They are released before the blow lands; the effect in its
// result only shows that.
class SpAction543 final : public SpActionBase {
public:
    float OnGetCalculatedFloatByUnitData(UnitData& struck, float damage, bool isSimulate) override {
        constexpr Conditions mark = Conditions::MARK_OF_FLAME_ID;
        const int total = GetTotalSpActionValue(isSimulate, std::array{&struck});
        const int marks = struck.userUnit().GetConditionStack(ToInt(mark));
        // A single mark isn't enough to burst and stays on the target. Simulations leave here as
        // well, because the code below really removes the marks; a forecast therefore doesn't
        // include the burst.
        if (total < 1 || isSimulate || marks < 2) return std::max(0.f, damage);
        // The burst is capped at a tenth of the attack for each mark: 3 marks and an attack of 400
        // allow 120.
        const float most =
            static_cast<float>(marks) * (static_cast<float>(userUnit().troopStat().atk) * 0.1f);
        // With a total of 20, 3 marks and a damage of 250, this is 60 percent, or 150. The cap of
        // 120 wins and the blow does 370.
        const float more = std::nearbyint(static_cast<float>(total * marks) / 100 * damage);
        m_burst = std::make_shared<EffectOneConditionRelease>(*unitData(), struck, mark, marks);
        m_burst->Apply();
        return std::max(0.f, damage + std::min(most, more));
    }
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        // Hands the effect over and clears the member, so a later blow without a burst doesn't
        // show this one again.
        if (m_burst) result.targetEffects.push_back(std::exchange(m_burst, nullptr));
    }

private:
    EffectBase::Pointer m_burst;  // the released marks of the blow that is being dealt
};

// ---- Fire of skills

// The ground is scorched where the skill hits, and some of these passives mark the target.
template <bool marks>
struct SetsOnFire final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        UnitData &self = *unitData(), &struck = result.targetUnitData;
        // One answer decides for both effects: the ground is never scorched without the mark being
        // tried too.
        if (!OnGetCalculatedBoolResult(false, std::array{&struck})) return;
        Scorch(result.targetEffects, self, self, struck, struck.gridPos());
        if (marks) Mark(result.targetEffects, self, struck);
    }
};

struct SpAction548 final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase* attack, float) override {
        constexpr int areaType = 1;
        UnitData &self = *unitData(), &struck = result.targetUnitData;
        const int damage = GetTotalSpActionValue(false, std::array{&struck});
        // Without damage the whole rain is called off, scorched ground included.
        if (damage <= 0) return;
        for (const IntVector2 gridPos :
             UnitMetaData::GetEffectAreaGrid(areaType, self.gridPos(), struck.gridPos())) {
            UnitData* const unit = ComradeAt(struck, gridPos);
            // A field where ComradeAt finds nobody is just scorched. This goes to the trigger's
            // effects, while fields with a unit go to the target's.
            if (!unit) {
                Scorch(result.triggerEffects, self, self, struck, gridPos);
                continue;
            }
            // Units that can't move aren't burnt, but the ground under them is still scorched
            // below.
            if (!unit->IsNoMoveUnit()) {
                // The burnt unit gets its entry in the attack, but the burn itself is queued with
                // the result of the struck unit.
                AddResult(*attack, self, *unit);
                Burn(result.targetEffects, *attack, self, *unit, damage);
            }
            Scorch(result.targetEffects, self, struck, struck, unit->gridPos());
        }
    }
};

class SpAction549 final : public SpActionBase {
public:
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase* attack, float damage) override {
        constexpr int areaType = 3;
        UnitData &self = *unitData(), &struck = result.targetUnitData;
        const auto total = static_cast<float>(GetTotalSpActionValue(false, std::array{&struck}));
        // At least 1 point is dealt, however small the share: 30 percent of 250 is 75, while 1
        // percent of 20 rounds to 0 and becomes 1.
        const int part = std::max(1, RoundToInt(total * damage / 100));
        // Burn and mark are queued on the struck unit's result, also for the units that the fire
        // leaps to.
        const auto burn = [&](UnitData& unit) {
            Burn(result.targetEffects, *attack, self, unit, part);
            Mark(result.targetEffects, self, unit);
        };
        const std::vector<UnitData*> others = PickOthers(self, struck, areaType);
        for (UnitData* const unit : others) {
            AddResult(*attack, self, *unit);
            burn(*unit);
            // The others are handed this passive, whose LeaptFrom can name the unit that the fire
            // came from. The struck unit isn't.
            unit->SetAppliedPassive(shared_from_this());
        }
        burn(struck);
        // Noted for each cast, so that casts don't overwrite each other. The pointer is a plain
        // one and doesn't own the unit.
        m_struck[attack->attackIdx] = {&struck, others.empty()};
    }
    // The fire leaps from the struck unit to the others. When there are no others, the struck unit is its own
    // source.
    const UnitData* LeaptFrom(const UnitData& unit, int cast) const override {
        const auto [struck, isAlone] = m_struck.Get(cast);
        // Null means that the fire didn't leap to this unit: it is the struck one and there were
        // others.
        return struck == &unit && !isAlone ? nullptr : struck;
    }

private:
    struct Struck {
        const UnitData* unit = nullptr;
        bool isAlone = false;
    };
    Dictionary<int, Struck> m_struck;  // by the index of the cast
};

struct SpAction587 final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase* attack, float damage) override {
        constexpr int areaType = 2;
        // The cast isn't checked, so this passive may only be offered for attacks that are skills.
        const int skillId = static_cast<SkillAttack*>(attack)->skillID;
        const Skill* const skill = Rows<Skill>()[skillId];
        if (!skill || skill->skillType != ToInt(EnumData::SkillTypes::ATK_FIRE)) return;
        UnitData &self = *unitData(), &struck = result.targetUnitData;
        // The others are picked first, because the total below is asked for with them as targets.
        const auto others = PickOthers(self, struck, areaType);
        // Each of the others takes the full part, not a half of it: 20 percent of 300 is 60 for
        // one and 60 for the other.
        const int part = RoundToInt(static_cast<float>(GetTotalSpActionValue(false, others)) * damage / 100);
        if (part < 1) return;
        for (UnitData* const unit : others) {
            AddResult(*attack, self, *unit);
            result.targetEffects.push_back(
                std::make_shared<EffectFireChain>(attack, struck, *unit, -part, skillId));
        }
    }
};

// ---- Walls of flame

template <Conditions wall>
struct RaisesWall final : SpActionBase {
    // The unit gives the wall to itself, and the passive's value is the number of stacks.
    void OnApplyPostEffect(ResultPerUnit&, AttackBase* attack, float) override {
        UnitData& self = *unitData();
        AddResult(*attack, self, self)
            .triggerEffects.push_back(std::make_shared<EffectCondition>(
                self, self, wall, 0, EffectConditionOptions{.stackCount = spActionValue()}));
    }
};

// Setting up this array is what runs the offers. The templates are offered more than once:
// FIRE_BUD_ARTIFICE marks its targets and FIRE_ARTIFICE doesn't, and the two walls differ just in
// their condition.
const bool offeredFlames[] = {
    SpActionBase::Offer<SpAction522>(ToInt(VERMILIONBIRD_FIREATTACK)),
    SpActionBase::Offer<SpAction523>(ToInt(VERMILIONBIRD_DAGGER)),
    SpActionBase::Offer<SpAction542>(ToInt(FIRE_ATTACK)),
    SpActionBase::Offer<SpAction543>(ToInt(FIRE_CUT)),
    SpActionBase::Offer<SetsOnFire<false>>(ToInt(FIRE_ARTIFICE)),
    SpActionBase::Offer<SetsOnFire<true>>(ToInt(FIRE_BUD_ARTIFICE)),
    SpActionBase::Offer<SpAction548>(ToInt(FIRE_RAIN_ARTIFICE)),
    SpActionBase::Offer<SpAction549>(ToInt(FIRE_SWORD_ARTIFICE)),
    SpActionBase::Offer<SpAction587>(ToInt(CHAIN_TACTICS)),
    SpActionBase::Offer<RaisesWall<Conditions::WALL_OF_FLAME_ID>>(ToInt(VERMILIONBIRD_FIREWALL)),
    SpActionBase::Offer<RaisesWall<Conditions::WALL_OF_FLAME_RUNE_ID>>(ToInt(FIREWALL)),
};

}  // namespace
