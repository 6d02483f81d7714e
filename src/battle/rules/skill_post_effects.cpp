// Further effects of a skill, besides its main one. Nothing of the hit is applied yet: whether a unit dies of
// it is told by the damage that the attack has summed up.
#include "battle/effects/effect_charge_atk.h"
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_condition_release.h"
#include "battle/effects/sp_action_attack.h"
#include "battle/rules/hit_consequences.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/skill_process.h"
#include "battle/units/unit_data.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::Skills;
using EnumData::UnitResType;
using UnitCommonFunc::SkillStroke;
using enum EnumData::spAction;
using spAction = EnumData::spAction;

namespace {

// Lives for a single call of GenerateSkillDamagePostEffect. Inheriting the stroke lets the methods
// use caster, target and damage as their own, and m_result is the one that
// GenerateSkillDamageEffect has filled.
class SkillPostEffects : SkillStroke {
public:
    SkillPostEffects(const SkillStroke& stroke, ResultPerUnit& result)
        : SkillStroke(stroke),
          m_result(result),
          m_skill(*Rows<Skill>()[attack.skillID]),
          m_isMain(&target == &baseTarget) {}

    // Order matters: what pushing and the artifices add comes first, then survival is judged, then
    // protection heals, and only the last cast goes on to theft and retaliation.
    void Generate() {
        UnitCommonFunc::BreakPreparation(caster, target, m_result.targetEffects);
        // The attack's summed damage must already hold the skill's own share, so this works only
        // after GenerateSkillDamageEffect.
        const bool isDamaged = m_skill.damageType != ToInt(EnumData::damageType::NO_DAMAGE) &&
                               attack.IsHitted(target) && attack.GetTargetDamage(target) > 0;
        const bool isStruckFirst = isDamaged && hitIdx == 0;
        if (isStruckFirst) Drive();
        if (isStruckFirst && (m_isMain || IsSkill(Skills::GOD1)))
            for (const auto id : {FIRE_ARTIFICE, FIRE_BUD_ARTIFICE, FIRE_RAIN_ARTIFICE, FIRE_SWORD_ARTIFICE})
                Apply(id);
        if (isDamaged && m_skill.effectArea == 0) Apply(CHAIN_TACTICS);

        // The caster is looked at too, since Drive can hand damage back to it.
        for (UnitData* const unit : {&caster, &target})
            if (const auto survival = UnitCommonFunc::Survive(attack, caster, *unit))
                survival->CountApplied();
        if (isLastCast() && m_isMain) Calculate(RUNE_WHITETIGER_PROTECTION);
        for (UnitData* const unit : {&caster, &target})
            UnitCommonFunc::HealByProtection(attack, caster, *unit);

        // Of two casts, the one with attackIdx 0 stops here (0 + 1 is not 2), and the one with 1
        // goes on, with each of its hits.
        if (!isLastCast()) return;
        Steal();
        // HP is still that from before the hit, so it is set against the summed damage: 80 HP and
        // 80 damage count as a fall.
        if (target.userUnit().res()[UnitResType::HP] <= attack.GetTargetDamage(target)) Retaliate();
        if (!m_isMain) return;
        Calculate(RESTORATION_WIND);
        Calculate(OVERGROWTH);
    }

private:
    bool IsSkill(Skills skill) const { return m_skill.id == ToInt(skill); }
    void Apply(spAction id) {
        if (SpActionBase* const passive = caster.Get(id))
            passive->OnApplyPostEffect(m_result, &attack, static_cast<float>(rawDamage));
    }
    void Calculate(spAction id) {
        if (SpActionBase* const passive = caster.Get(id))
            passive->OnCalculateBy2Unit2Value(caster, target, attack, rawDamage, false);
    }

    // ---- Units pushed away and pulled closer. A unit that isn't moved is hurt instead.

    void Drive() {
        SpActionBase* const push =
            m_isMain || IsSkill(Skills::GOD1) ? caster.Get(DIFFUSION_ARTIFICE) : nullptr;
        SpActionBase* const pull = IsSkill(Skills::WIND5) ? nullptr : caster.Get(RAKE_ARTIFICE);
        if (!push && !pull) return;
        // Moving waits for the last cast, so that the target still stands in its place when the
        // second one strikes.
        const bool canMove = isLastCast() && !target.Has(FIRE_REVENGE) && !target.Has(IMPREGNABLE_FORTRESS);
        IntVector2 to{-1, -1};
        int damage = 0;
        for (SpActionBase* const passive : {push, pull}) {
            if (!passive) continue;
            const IntVector2 grid = UnitMetaData::GetPushAndPullDestGridPos(caster, target, passive == pull);
            // A square equal to the target's own means there is nowhere to go. Units are not moved
            // yet, so pulledTo remembers the squares given away in this attack and keeps two units
            // from being pulled onto one. If both passives can move the target, the pull's square
            // replaces the push's.
            const bool isMoved =
                canMove && grid != target.gridPos() &&
                (passive == push || std::ranges::find(attack.pulledTo, grid) == attack.pulledTo.end());
            if (isMoved) to = grid;
            if (isMoved && passive == pull) attack.pulledTo.push_back(grid);
            // A moved target is reckoned with 0 damage, an unmoved one with the raw damage. Each
            // amount is cut to a whole number before adding: 10.6 and 10.6 make 20.
            damage += TruncToInt(passive->OnGetCalculatedFloatByUnitData(
                target, isMoved ? 0 : static_cast<float>(rawDamage), false));
        }
        if (target.Has(FACILITY)) {
            to = {-1, -1};
            damage = std::min(damage, 1);
        }
        if (target.Has(MOVING_ATTACK_IMMUNE)) return;

        // the damage that the target hands back
        int back = 0;
        const bool handsAllBack = target.Has(FIRE_REVENGE);
        if (!caster.IsNoMoveUnit() && (handsAllBack || target.Has(IMPREGNABLE_FORTRESS))) {
            // The fortress returns at most a fifth of the target's attack. With 200 attack and 50
            // damage, 40 goes back and the target is left with 40 - 50 = -10. With FIRE_REVENGE
            // all 50 goes back and the target gets no effect.
            const float most = static_cast<float>(target.userUnit().atk()) * 0.2f;
            back = handsAllBack ? damage : TruncToInt(std::min(static_cast<float>(damage), most));
            attack.AddResultPerUnit(target, caster, false)
                .targetEffects.push_back(
                    std::make_shared<EffectHPByImpute>(attack, target, caster, -back, true));
            if (handsAllBack) return;
        }
        m_result.targetEffects.push_back(
            std::make_shared<EffectChargeAtk>(&attack, target, target, to, back - damage, true));
    }

    void Steal() {
        const SpActionBase* const thief = caster.Get(COIN_STEAL);
        if (!thief || target.Has(COIN_STEAL_DEF)) return;
        // Both the passive's value and the damage cap the theft: a value of 100 with 60 damage
        // yields 60. Zero creates no effect.
        if (const int silver = std::min(thief->spActionValue(), rawDamage); silver > 0)
            m_result.targetEffects.push_back(std::make_shared<EffectCoin>(caster, caster, silver));
    }

    // A target that falls retaliates against a caster beside it.
    void Retaliate() {
        // A squared distance of 2 still takes in the diagonal neighbours (1 + 1), while two
        // squares in a line make 4.
        if ((caster.gridPos() - target.gridPos()).SqrMagnitude() > 2) return;
        if (SpActionBase* const passive = target.Get(RETRIBUTION))
            passive->OnCalculateBy2Unit2Value(caster, target, attack, rawDamage, false);
        // Here the roles turn round: the target acts on the caster. The effect may come back null
        // and is then left out.
        if (const SpActionBase* const passive = target.Get(RETRIBUTION_CONDITION))
            if (auto effect = GetSpActionAttackEffect(
                    *passive, attack, target, caster,
                    UnitCommonFunc::GetMultiTargetSuccessRateCorrection(caster, m_isMain)))
                m_result.targetEffects.push_back(std::move(effect));
    }

    ResultPerUnit& m_result;
    const Skill& m_skill;
    const bool m_isMain;
};

}  // namespace

void UnitCommonFunc::GenerateSkillDamagePostEffect(const SkillStroke& stroke, ResultPerUnit& result) {
    SkillPostEffects(stroke, result).Generate();
}
