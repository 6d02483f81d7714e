/*
 * Works out a use of a skill from its cost to the experience, changing the units as it goes.
 * CaculateSkillProcess finds the skill's row and hands it to a Use, which gathers the targets,
 * pays and then casts once or twice. A cast consists of hits, and a hit strikes its living targets
 * one by one, gathering effects in the SkillAttack before they are applied together. Each strike
 * settles rate, critical hit and damage, and passes them on as a SkillStroke to
 * GenerateSkillDamageEffect and then to GenerateSkillDamagePostEffect. The finished SkillProcess
 * goes to the caller.
 */
#include "battle/rules/skill_process.h"

#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_integer.h"
#include "battle/effects/effect_use_item.h"
#include "battle/flow/control_flow.h"
#include "battle/passives/counters.h"
#include "battle/rules/attack_rules.h"
#include "battle/rules/experience.h"
#include "battle/rules/hit_consequences.h"
#include "battle/rules/skill_rules.h"
#include "battle/rules/skill_targets.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/random_generater.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::Skills;
using EnumData::UnitResType;
using UnitCommonFunc::SkillStroke;
using enum EnumData::spAction;
using Units = std::vector<UnitData*>;

// Orders units so that those near each other follow each other.
static Units Cluster(const Units& units) {
    Units ordered;
    // The order also settles who is struck first, and with it which random numbers fall to which
    // target.
    for (const Units& group : UnitCommonFunc::GroupNeighbours(units))
        ordered.insert(ordered.end(), group.begin(), group.end());
    return ordered;
}

namespace {

class Use {
public:
    // m_process is built from m_targets, so m_targets must stay declared ahead of it: members are
    // initialised in the order of their declaration.
    Use(UnitData& caster, UnitData& baseTarget, const Skill& skill)
        : m_caster(caster),
          m_baseTarget(baseTarget),
          m_skill(skill),
          m_targets(Cluster(UnitCommonFunc::GetSkillTargets(caster, baseTarget, skill.id, false))),
          m_process(std::make_unique<SkillProcess>(skill.id, caster, m_targets)) {}

    std::unique_ptr<SkillProcess> CarryOut() {
        // The rate has to be set before isStreakCastSucceeded is asked below. It is reckoned
        // before the cost is paid.
        if (CanBeCastAgain())
            m_process->SetStreakSuccessRate(
                UnitCommonFunc::GetDoubleSkillRate(m_caster, m_baseTarget, m_skill.id, false));
        const EffectBase::Pointer cost = PayCost();

        // Skills that strike several times draw the target of each hit.
        int hits = SkillUtil::GetSkillIterAtkCount(m_skill.id);
        if (hits > 1) {
            // A filled pool tells Hit to draw one target at a time; with a single hit it stays
            // empty and all targets are struck. DEMONS_GATEWAY changes the number of hits only for
            // skills that already have several.
            m_pool = m_targets;
            if (SpActionBase* const gateway = m_caster.Get(DEMONS_GATEWAY))
                hits = gateway->OnGetStaticValue();
        }
        m_castCount = m_process->isStreakCastSucceeded() ? 2 : 1;
        // The first cast is applied before the second begins, so damage thrown back may have
        // killed the caster by then.
        for (int i = 0; i < m_castCount; ++i)
            if (m_caster.isAlive()) Cast(i, hits);

        auto& effects = m_process->triggerResultByCast.triggerEffects;
        // The function captures the process itself and not m_process, which is empty once the
        // process has been moved out.
        effects.push_back(std::make_shared<EffectUnitExpBySkill>(
            m_caster, [&process = *m_process] { return UnitCommonFunc::CaculateUnitExpBySkill(process); }));
        if (cost) effects.push_back(cost);
        for (const EffectBase::Pointer& effect : effects) effect->Apply();
        // A member is not moved by a plain return, and a unique_ptr can't be copied.
        return std::move(m_process);
    }

private:
    bool isGod() const { return m_skill.id == ToInt(Skills::GOD1); }
    bool CanBeCastAgain() const {
        return m_skill.canStreakCast == 1 ||
               (m_skill.obstructiveSkill == 1 && m_caster.Has(CONTINUOUS_DISTURB_ASS)) ||
               (isGod() && m_caster.Has(DEMONS_GATEWAY));
    }

    // Gives null for a cost in anything but MP or EP, and then nothing is paid here.
    EffectBase::Pointer PayCost() {
        const UserUnit::SkillCost cost = m_caster.GetSkillCost(m_skill.id);
        EffectBase::Pointer effect;
        if (cost.type == UnitResType::MP)
            effect = std::make_shared<EffectMP>(m_caster, m_caster, -cost.amount);
        if (cost.type == UnitResType::EP)
            effect = std::make_shared<EffectEP>(m_caster, m_caster, -cost.amount);
        if (effect) effect->Apply();
        return effect;
    }

    void Cast(int castIdx, int hits) {
        // The first cast may have changed who can be reached, so the second looks for its targets
        // afresh.
        if (castIdx == 1 && m_skill.skillEffect == ToInt(EnumData::SkillEffect::METASTASIS))
            m_targets = UnitCommonFunc::GetSkillTargets(m_caster, m_baseTarget, m_skill.id, false);
        SkillAttack& attack = m_process->attacks.emplace_back(m_skill.id, castIdx);
        bool isAnybody = false;
        // Each hit is applied before the next, so a condition that the caster has caught can stop
        // the rest. The |= runs Hit even when an earlier one has found somebody.
        for (int i = 0; i < hits; ++i)
            if (CanGoOn()) isAnybody |= Hit(attack, i);
        // A cast that reached nobody leaves no attack behind. The reference to it ends here and
        // must not be used afterwards.
        if (!isAnybody) m_process->attacks.pop_back();
    }
    bool CanGoOn() const {
        return !m_caster.HasAnyConditions({Conditions::CONFUSE_ID, ControlFlow::isSkillByItem()
                                                                       ? Conditions::NOITEM_ID
                                                                       : Conditions::NOART_ID});
    }

    bool Hit(SkillAttack& attack, int hitIdx) {
        if (!m_pool.empty()) {
            // The whole pool is shuffled anew for each hit and its first living unit taken, so a
            // unit can be drawn more than once. If none lives, the list becomes empty and the hit
            // reaches nobody.
            RandomGenerater::ShuffleList(m_pool, false);
            const auto living = std::ranges::find_if(m_pool, &UnitData::isAlive);
            m_targets.assign(living, living == m_pool.end() ? living : living + 1);
        }
        bool isAnybody = false;
        float thrownBack = 0;
        for (UnitData* const target : m_targets) {
            if (target->isDead()) continue;
            isAnybody = true;
            thrownBack += Strike(attack, *target, hitIdx);
        }
        // What all targets throw back becomes one effect, rounded once: 12.3 and 8.4 make 20.7, so
        // -21.
        if (thrownBack > 0)
            attack.AddResultPerUnit(m_baseTarget, m_caster, false, m_skill.id)
                .triggerEffects.push_back(std::make_shared<EffectHPByImpute>(attack, m_baseTarget, m_caster,
                                                                             -RoundToInt(thrownBack), false));
        if (attack.attackIdx == 0 && hitIdx == 0) RaiseWalls(attack);
        UnitCommonFunc::ApplyResults(attack, m_caster);
        // Must follow ApplyResults. The sums tell whether a unit falls to the present hit, and old
        // damage would count a second time against HP that it has already reduced.
        attack.ClearTargetsDamage(m_targets);
        return isAnybody;
    }

    // Answers the damage that passives throw back at the caster.
    float Strike(SkillAttack& attack, UnitData& target, int hitIdx) {
        const int skillId = m_skill.id;
        // Working out the rate and the critical hit can each draw a random number, so their order
        // is fixed.
        const float rate =
            UnitCommonFunc::GetSkillSuccessRate(m_caster, target, m_baseTarget, skillId, false);
        const float amends =
            UnitCommonFunc::GetUndoActionAttackSuccessRate(rate, m_caster.unitSide(), skillId);
        const bool isCritical = DrawCritical(target);
        const int raw = UnitCommonFunc::GetRawSkillDamage({.attacker = m_caster,
                                                           .defender = target,
                                                           .skillId = skillId,
                                                           .castCount = attack.attackIdx,
                                                           .attackIdx = hitIdx,
                                                           .isCritical = isCritical,
                                                           .isAimedAt = target.IsSameUnit(m_baseTarget)});
        const auto [one, all, back] = FindSharers(target);
        int damage = raw;
        // Each passive starts from what the one before has left, and gets the full raw damage
        // besides. The stroke then carries only the rest as its rawDamage.
        for (SpActionBase* const passive : {one, all, back})
            if (passive)
                damage =
                    passive->OnGetCalculatedIntBy2Unit2Value(m_caster, target, attack, damage, raw, false);

        const SkillStroke stroke{.caster = m_caster,
                                 .target = target,
                                 .baseTarget = m_baseTarget,
                                 .attack = attack,
                                 .successRate = RoundToInt(rate + amends),
                                 .rawDamage = damage,
                                 .isCritical = isCritical,
                                 .hitIdx = hitIdx,
                                 .castCount = m_castCount};
        ResultPerUnit& result = GenerateSkillDamageEffect(stroke);
        GenerateSkillDamagePostEffect(stroke, result);

        float thrownBack = 0;
        // Sharers take their part, and reflections answer, only when the strike has done damage.
        // Sharers get the raw damage, reflections what was left of it.
        if (attack.IsHitted(target) && attack.GetTargetDamage(target) > 0) {
            for (SpActionBase* const passive : {back, one, all})
                if (passive) passive->OnCalculateBy2Unit2Value(m_caster, target, attack, raw, false);
            if (!m_caster.IsNoMoveUnit())
                for (const auto id : {ART_REFLECTION, ART_DMG_REFLECTION_RUNE})
                    if (SpActionBase* const passive = target.Get(id))
                        thrownBack += passive->OnGetCalculatedFloatBySkillID(
                            skillId, static_cast<float>(damage), false);
            PassiveCounters::CountHit(target, ART_DEFENSE);
        }
        // Counts a strike that has missed as well, unlike ART_DEFENSE above.
        PassiveCounters::CountHit(target, ATK_DEFENCT);
        GiveExperience(target, result);
        return thrownBack;
    }
    bool DrawCritical(const UnitData& target) {
        // Skills that can't be critical return before the draw, so they use up no random number.
        if (m_skill.canStreakCast != 1 && !isGod()) return false;
        const int drawn = RandomGenerater::Next(100, false);
        // With a rate of 30, a drawn 29 is critical and a drawn 30 is not.
        return drawn < RoundToInt(UnitCommonFunc::GetCriticalSuccessRate(m_caster, target));
    }

    // Passives of the target by which others take a part of the damage: a unit beside it (one), all units
    // that are bound to it (all), or the caster (back). They tell first how much damage is left, and hand on
    // what they took once the target is struck.
    struct Sharers {
        SpActionBase *one, *all, *back;
    };
    static Sharers FindSharers(UnitData& target) {
        UnitData* const self[] = {&target};
        SpActionBase* one = target.Get(DAMAGE_SHARE);
        // The call comes first and the list of applied passives is read after it; the passive
        // counts only if both agree.
        if (one &&
            (!one->OnGetCalculatedBoolResult(false, self) || target.GetAppliedPassives(DAMAGE_SHARE).empty()))
            one = nullptr;
        return {one, target.Get(BOND), target.Get(TURN_THE_TABLE_IMPUTE_DAMAGE)};
    }

    void GiveExperience(UnitData& target, ResultPerUnit& result) {
        // The functions keep a reference to result, which has to stay at its address until these
        // effects have used it.
        result.targetEffects.push_back(std::make_shared<EffectArmorExpBySkill>(
            target, [&result] { return UnitCommonFunc::CaculateArmorExpBySkill(result); }));
        result.triggerEffects.push_back(std::make_shared<EffectWeaponExp>(
            m_caster, [&result] { return UnitCommonFunc::CaculateWeaponExp(result); }));
        result.autoUseitemEffect = std::make_shared<EffectAutoUseItem>(target, target);
    }

    // Walls of flame rise around a caster with a passive for them. VERMILIONBIRD_FIREWALL leaves out skills
    // that need preparation.
    void RaiseWalls(SkillAttack& attack) {
        UnitData* const self[] = {&m_caster};
        const auto raise = [&](EnumData::spAction id) {
            SpActionBase* const wall = m_caster.Get(id);
            if (!wall || !wall->OnGetCalculatedBoolResult(false, self)) return;
            ResultPerUnit own(m_caster, m_caster, 0, false);
            wall->OnApplyPostEffect(own, &attack, 0);
        };
        if (SkillUtil::GetReadySkillId(m_skill.id) == 0) raise(VERMILIONBIRD_FIREWALL);
        raise(FIREWALL);
    }

    UnitData& m_caster;
    UnitData& m_baseTarget;
    const Skill& m_skill;
    Units m_targets;
    Units m_pool;  // the units from which each hit draws its target
    std::unique_ptr<SkillProcess> m_process;
    int m_castCount = 1;
};

}  // namespace

std::unique_ptr<SkillProcess> UnitCommonFunc::CaculateSkillProcess(UnitData& caster, UnitData& baseTarget,
                                                                   int skillId) {
    const Skill* const skill = Rows<Skill>()[skillId];
    // Thrown before anything is paid or changed. Later lookups of the same row rely on this check.
    if (!skill) throw std::invalid_argument("CaculateSkillProcess 스킬을 찾을 수가 없습니다.");
    return Use(caster, baseTarget, *skill).CarryOut();
}
