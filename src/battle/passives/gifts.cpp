// Conditions and heals that passives give to friend and foe as their unit strikes, is struck or casts a
// skill.
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_create_object.h"
#include "battle/effects/skill_effect.h"
#include "battle/passives/reactions.h"
#include "battle/rules/attack_rules.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_result.h"
#include "battle/rules/skill_rules.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/rounding.h"
#include "data/tables/skills.h"

using EnumData::AttackType;
using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;
using Units = std::vector<UnitData*>;

namespace {

// The passives here queue conditions, heals, a poisoned strike or sacred ground on the results of
// an attack. Some work in OnApplyPostEffect and add to the result they are given; others work in
// OnCalculateBy2Unit2Value and add a result of their own to the attack. Where chance decides, the
// numbers come from RandomGenerater, so the number and order of draws are part of the behaviour: a
// draw that is moved, added or skipped shifts those after it. The classes hold no fields of their
// own. The table at the end binds them to their passives.
bool Draw(int percent) { return RandomGenerater::Next(100, false) < percent; }
// The chance is the passive's total. It is asked for after the draw, since it can draw as well.
bool Draw(const SpActionBase& passive) {
    // The draw needs its own statement. C++ doesn't fix which side of a comparison runs first, so
    // a single expression could ask for the total before drawing.
    const int drawn = RandomGenerater::Next(100, false);
    return drawn < passive.GetTotalSpActionValue();
}

// ---- Gifts to comrades

Units OtherComrades(const UnitData& unit) {
    // Works on the list that TroopMan answers and keeps its order. Units that aren't active are
    // left out along with the unit itself.
    Units comrades = TroopMan::instance().GetUnitsBySide(unit.unitSide());
    std::erase_if(comrades, [&](const UnitData* each) { return each == &unit || !each->isActive(); });
    return comrades;
}

// Encourages comrades whenever the unit has struck at a target. Each comrade has its own chance.
template <Conditions condition>
struct Encourages final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        Units comrades = OtherComrades(*unitData());
        // Sorted before the draws below, so that the position on the grid decides which comrade
        // gets which draw, whatever order the list came in.
        UnitCommonFunc::SortByGridPos(comrades);
        // Asked once, before the loop: the comrades share one percentage but are drawn for
        // separately.
        const int percent = GetTotalSpActionValue(false, std::array{unitData()});
        for (UnitData* const each : comrades)
            if (Draw(percent))
                result.triggerEffects.push_back(std::make_shared<EffectCondition>(*each, *each, condition));
    }
};
// Comrades get stronger whenever the unit was struck.
struct SpAction691 final : SpActionBase {
    // No chance is involved, so the order of the comrades needn't be fixed. Each one gets both
    // conditions: three comrades make six effects.
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        for (UnitData* const each : OtherComrades(*unitData()))
            for (const Conditions condition : {Conditions::ATK_UP, Conditions::DEF_UP})
                result.triggerEffects.push_back(
                    std::make_shared<EffectCondition>(*unitData(), *each, condition));
    }
};

// ---- Gifts to targets

template <Conditions condition>
struct Provokes final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        // A unit that can't move is sorted out before Draw, so it uses up no random number.
        if (!unitData()->IsNoMoveUnit() && Draw(*this))
            result.targetEffects.push_back(
                std::make_shared<EffectCondition>(*unitData(), result.targetUnitData, condition));
    }
};

// A poisoned strike comes along with the blow. value is the AttackType of that blow.
struct SpAction614 final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase* attack, float value) override {
        // The draw comes before the check of the skill's row, so it is used up even if that row is
        // missing.
        if (!Draw(*this)) return;
        constexpr int skillId = ToInt(EnumData::Skills::ATK16);
        if (!Rows<Skill>().Contains(skillId)) return;
        UnitData &self = *unitData(), &struck = result.targetUnitData;
        // The type of the blow arrives as a float, because post effects share one signature, and
        // is turned back here.
        const auto type = static_cast<AttackType>(TruncToInt(value));
        // The strike is critical exactly when the blow was; it doesn't draw for that itself.
        const bool isCritical = result.isCriticalOccured();
        int damage = UnitCommonFunc::GetEPSkillRawDamage({.attacker = self,
                                                          .defender = struck,
                                                          .skillId = skillId,
                                                          .castCount = attack->attackIdx,
                                                          .isCritical = isCritical});
        // Only for the two kinds of counterattack does the raw damage also pass through
        // GetAddAtkDamage.
        if (type == AttackType::counterAttack || type == AttackType::recounterAttack)
            damage = TruncToInt(UnitCommonFunc::GetAddAtkDamage(self, struck, static_cast<float>(damage)));
        // The strike gets a result apart from the blow's. Both its damage and its poison go there,
        // the damage first.
        ResultPerUnit& own = attack->AddResultPerUnit(self, struck, false);
        own.targetEffects.push_back(std::make_shared<EffectHP>(attack, self, struck, -damage,
                                                               EffectHP::Kind{.isCritical = isCritical}));
        own.targetEffects.push_back(
            SkillEffectBase::Make(SkillEffectBase::Name::DeadlyPoison, {skillId, self, struck}));
    }
};

// Blows and skills overcharge their target, unless it has GROWTH_CONTROL.
struct SpAction683 final : SpActionBase {
    void OnCalculateBy2Unit2Value(UnitData& self, UnitData& struck, AttackBase& attack, int,
                                  bool isSimulate) override {
        // The order of the tests matters: a simulation or a target with GROWTH_CONTROL leaves
        // before the passive is asked for its chance.
        if (isSimulate || struck.Has(GROWTH_CONTROL) ||
            !OnGetCalculatedBoolResult(false, std::array{&struck}))
            return;
        // The cast gives null for a blow, which then goes on with 0 as its skill id.
        const auto* const skill = dynamic_cast<const SkillAttack*>(&attack);
        const int skillId = skill ? skill->skillID : 0;
        attack.AddResultPerUnit(self, struck, 100, false, skillId)
            .targetEffects.push_back(
                std::make_shared<EffectCondition>(self, struck, Conditions::OVERCHARGED, skillId));
    }
};

// ---- Gifts to units that a skill helps

struct SpAction682 final : SpActionBase {
    void OnCalculateBy2Unit2Value(UnitData& self, UnitData& helped, AttackBase& attack, int, bool) override {
        const int skillId = static_cast<SkillAttack&>(attack).skillID;
        const Skill* const skill = Rows<Skill>()[skillId];
        // Goes by the skill's row: a skill that isn't meant for the own side, or that has no row,
        // gives nothing.
        if (!skill || skill->targetType != ToInt(EnumData::TargetType::OWN)) return;
        // The result carries the id of the skill that was cast, while the condition carries that
        // of RESTORATION_WIND.
        attack.AddResultPerUnit(self, helped, 100, false, skillId)
            .targetEffects.push_back(std::make_shared<EffectConditionSong>(
                self, helped, Conditions::RESTORATION_WIND, ToInt(EnumData::Skills::RESTORATION_WIND)));
    }
};
// Skills that heal can also protect the healed unit. The cast to SkillAttack isn't checked, so
// this relies on being called for skills.
struct SpAction707 final : SpActionBase {
    void OnCalculateBy2Unit2Value(UnitData& self, UnitData& healed, AttackBase& attack, int,
                                  bool isSimulate) override {
        const int skillId = static_cast<SkillAttack&>(attack).skillID;
        // The passive is asked last, after simulations and skills that don't heal have been sorted
        // out.
        if (isSimulate || !SkillUtil::IsHealSkill(skillId) ||
            !OnGetCalculatedBoolResult(false, std::array{&healed}))
            return;
        attack.AddResultPerUnit(self, healed, false, skillId)
            .targetEffects.push_back(
                std::make_shared<EffectCondition>(self, healed, Conditions::WHITETIGER_PROTECTION, skillId));
    }
};
// The ground becomes sacred where a skill has cured a unit.
struct SpAction711 final : SpActionBase {
    void OnApplyPostEffect(ResultPerUnit& result, AttackBase*, float) override {
        constexpr int areaType = 1;
        UnitData &self = *unitData(), &cured = result.targetUnitData;
        // Each field of the area gets its own effect, whether or not a unit stands there.
        for (const IntVector2 gridPos :
             UnitMetaData::GetEffectAreaGrid(areaType, self.gridPos(), cured.gridPos()))
            result.targetEffects.push_back(
                std::make_shared<EffectCreateObject>(self, cured, gridPos, EffectCreateObject::sacredGround));
    }
};
// A part of a skill's damage heals two wounded comrades near the target. They aren't drawn from the battle's
// random list.
struct SpAction710 final : SpActionBase {
    void OnCalculateBy2Unit2Value(UnitData& self, UnitData& struck, AttackBase& attack, int damage,
                                  bool) override {
        constexpr int areaType = 3;
        auto& skill = static_cast<SkillAttack&>(attack);
        // The amount is worked out once from the damage to the struck unit: 30 percent of 250 is
        // 75.
        const int amount = RoundToInt(static_cast<float>(damage * spActionValue()) * 0.01f);
        // Only the unit that the skill was aimed at counts, so a skill that hits a whole area
        // heals once and not once for each target. A miss or an amount below 1 ends here, before
        // anything is picked.
        if (&struck != skill.baseTargetUnitData() || !skill.IsHitted(struck) || amount < 1) return;
        const auto area = UnitMetaData::GetEffectAreaGrid(areaType, self.gridPos(), struck.gridPos());
        Units wounded = TroopMan::instance().GetUnitsBySide(self.unitSide());
        // Leaves comrades that are alive, visible, below their maximum hit points and inside the
        // area. The caster never heals itself this way.
        std::erase_if(wounded, [&](const UnitData* unit) {
            const UserUnit& hero = unit->userUnit();
            return unit == &self || unit->isDead() || unit->isHiddenByEvent() ||
                   hero.res()[UnitResType::HP] >= hero.maxRes()[UnitResType::HP] ||
                   std::ranges::find(area, unit->gridPos()) == area.end();
        });
        // Both clients of a match must pick the same units.
        const auto pick = [](int count) {
            // In a match the pick comes from a shared index instead of a draw: an index of 17 with
            // five wounded removes number 17 % 5 = 2, the third. The count shrinks with each
            // removal, so the pick stays inside the list.
            return TheBattle().isMultiplayMode() ? RandomGenerater::randomIdx() % count
                                                 : RandomGenerater::Next(count, true);
        };
        while (wounded.size() > 2) wounded.erase(wounded.begin() + pick(static_cast<int>(wounded.size())));
        // The amount isn't split: with 75, both comrades are healed by 75. One or two wounded are
        // healed without any pick, and none at all is no problem.
        for (UnitData* const unit : wounded)
            PassiveReactions::Drain(attack, self, *unit, amount, EffectHP::DamageType::heal);
    }
};

// Setting up this array runs the offers. Encourages and Provokes are offered several times with
// different conditions, so a change to either template reaches all of its passives.
const bool offeredGifts[] = {
    SpActionBase::Offer<Encourages<Conditions::INT_UP>>(ToInt(BLOW_OF_CONCENTRATION)),
    SpActionBase::Offer<Encourages<Conditions::ATK_UP>>(ToInt(BLOW_OF_SHOUTS)),
    SpActionBase::Offer<Encourages<Conditions::DEF_UP>>(ToInt(BLOW_OF_SOLIDITY)),
    SpActionBase::Offer<SpAction691>(ToInt(SOLMERANTH)),
    SpActionBase::Offer<Provokes<Conditions::EXCITEMENT>>(ToInt(MOKERY_ATK)),
    SpActionBase::Offer<Provokes<Conditions::DISTURB>>(ToInt(DISTURB_ATK)),
    SpActionBase::Offer<SpAction614>(ToInt(ATK16_ATK)),
    SpActionBase::Offer<SpAction683>(ToInt(OVERGROWTH)),
    SpActionBase::Offer<SpAction682>(ToInt(RESTORATION_WIND)),
    SpActionBase::Offer<SpAction707>(ToInt(RUNE_WHITETIGER_PROTECTION)),
    SpActionBase::Offer<SpAction711>(ToInt(AWAKENING_WIND_RUNE)),
    SpActionBase::Offer<SpAction710>(ToInt(RESTORATION_WIND_PCT_RUNE)),
};

}  // namespace
