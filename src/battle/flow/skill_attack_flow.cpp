/*
 * Carries a skill order from the choice of who is struck to the completed action. The constructor
 * settles the target, Run has Attack split the order into its skills, and Cast works out each of
 * them, shows it and hands the result to Finish. Since the result is there before it is shown,
 * fast forward can leave the showing out.
 */
#include "battle/flow/skill_attack_flow.h"

#include "battle/effects/effect_condition_release.h"
#include "battle/effects/skill_effect.h"
#include "battle/field/battle_missions.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/player_deeds.h"
#include "battle/passives/reactions.h"
#include "battle/record/unit_records.h"
#include "battle/rules/skill_process.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_figure.h"
#include "data/tables/skills.h"

using EnumData::Conditions;
using EnumData::Skills;
using EnumData::spAction;

// An unknown id throws instead of giving null, so the constructor already fails for it, before any
// routine runs.
static const Skill& RowOf(int skillId) {
    if (const Skill* const skill = Rows<Skill>()[skillId]) return *skill;
    throw std::invalid_argument("SkillAttackFlow::Attack - skillID, 유효한 파라메터가 아닙니다.");
}

SkillAttackFlow::SkillAttackFlow(UnitData& caster, UnitData& target, int skillId)
    : m_caster(&caster), m_target(&target), m_skillId(skillId) {
    // The guard is drawn whatever the skill is. Drawing only for skills that can be guarded
    // against would shift the random numbers that follow.
    UnitData* const guard = PassiveReactions::GetGuardUnitData(target);
    const Skill& skill = RowOf(skillId);
    // A guard steps in only for a damaging skill that is aimed at an enemy and has no effect area.
    // The exchange makes the guard the target and keeps the former target in m_protected, which
    // otherwise stays null.
    if (guard && skill.effectArea == 0 && skill.targetType == ToInt(EnumData::TargetType::ENEMY) &&
        skill.damageType != ToInt(EnumData::damageType::NO_DAMAGE))
        m_protected = std::exchange(m_target, guard);
}

engine::Routine SkillAttackFlow::Run() {
    ControlFlow& turns = Turns();
    if (RowOf(m_skillId).skillType == ToInt(EnumData::SkillTypes::CASTFAIL)) {
        if (turns.view) co_await turns.view->ShowCastFail(*m_caster);
        // the bird is already where this skill brings it
    } else if (m_skillId != ToInt(Skills::BIRD_FIRE_RETURN)) {
        co_await Attack();
        const auto& figure = m_caster->figure;
        // Brings back the figure that TakeOff has hidden: WarpEnd answers its WarpStart.
        if (figure && m_skillId == ToInt(Skills::BIRD_FLY)) {
            figure->Enqueue("MoveCompleted");
            figure->Enqueue("WarpEnd");
            figure->ShowConditions(true);
        }
        // The fallen wait with their last deeds until all skills of the order have been cast.
        for (UnitData* const fallen : UnitCommonFunc::GetComaUnits()) co_await turns.DoLastDeeds(fallen);
        if (figure) co_await figure->AwaitStates();
    }
    m_caster->userUnit().inProgressingFlow = false;
    // The turn goes on from this call, so a failed cast has to get here as well.
    turns.UnitActionCompleted(*m_caster);
}

engine::Routine SkillAttackFlow::Attack() {
    ControlFlow& turns = Turns();
    // Comes before the stats are invalidated, so that the casts don't go by values from before the
    // buff.
    if (SpActionBase* const prepares = m_caster->Get(spAction::BUFF_ON_ART)) co_await turns.Do(prepares);

    turns.targetUnitData = m_target;
    turns.SetControlStatus(ControlStatus::DOSOMETHING);
    for (UnitData* const unit : {m_caster, m_target}) unit->userUnit().InvalidateStat();
    SpActionBase* const guard = m_protected ? m_target->Get(spAction::GUARD) : nullptr;
    if (guard) guard->isAtWork = true;
    const bool isFlight = m_skillId == ToInt(Skills::BIRD_FLY);
    if (isFlight && turns.view) turns.view->ShowFlight(true);
    const std::vector<int> skillIds = SkillUtil::CheckMultiSkill(m_skillId);
    // Addresses are compared, not ids, as an id could stand in the list twice: of {7, 7} only the
    // second is the last. The loop variable must therefore stay a reference. A single skill is
    // both first and last.
    for (const int& skillId : skillIds)
        co_await Cast(skillId, &skillId == &skillIds.front(), &skillId == &skillIds.back());
    if (guard) guard->isAtWork = false;
    if (isFlight && turns.view) turns.view->ShowFlight(false);
}

engine::Routine SkillAttackFlow::Cast(int skillId, bool isFirst, bool isLast) {
    ControlFlow& turns = Turns();
    // This changes only what ControlFlow holds as the target; the skill is still worked out
    // against m_target.
    if (isFirst && skillId == ToInt(Skills::GOD1)) turns.targetUnitData = turns.controllingUnit();
    BattleRecorder::Manager::RecordTurnTowards(*m_caster, *m_target);
    const auto process = UnitCommonFunc::CaculateSkillProcess(*m_caster, *m_target, skillId);
    if (turns.view && !runningBattle.fastforward())
        co_await turns.view->ShowSkill(*process,
                                       {.isFirst = isFirst, .isLast = isLast, .protectedUnit = m_protected});
    // The process belongs to this routine, which waits for Finish, so the bare pointer stays
    // valid.
    co_await Finish(process.get());
}

static void CountSkill(const SkillProcess& process, const Skill& skill) {
    using enum EnumData::AchievementCheckType;
    if (process.triggerUnitData.unitSide() != Zorvik::UnitSide::OWN) return;
    PlayerDeeds::Count(DO_SKILL);
    // One cast can count several times: a skill that both strikes and heals adds three deeds. The
    // number of effects doesn't matter, so three criticals are still one deed.
    if (skill.damageType > 0) PlayerDeeds::Count(DO_SKILL_ATTACK);
    if (skill.healType > 0) PlayerDeeds::Count(DO_SKILL_CURE);
    const SkillAttack::Count count = process.CountEffects();
    if (count.hits > 0) PlayerDeeds::CountAchievement(DO_SKILL_DOUBLE);
    if (count.criticals > 0) PlayerDeeds::CountAchievement(DO_SKILL_CRITICAL);
}

// Ends the use of a skill, whether it was shown or not.
engine::Routine SkillAttackFlow::Finish(const SkillProcess* process) {
    ControlFlow& turns = Turns();
    const int skillId = process->skillID;
    const Skill& skill = RowOf(skillId);
    if (skill.skillEffect == ToInt(EnumData::SkillEffect::ARSON))
        co_await turns.Carry(SkillEffectBase::MakeArson({skillId, *m_caster, *m_caster},
                                                        UserUnit::GetSkillEffectRangeType(skillId)));
    if (const Conditions readiness = SkillUtil::GetReadyConditionId(skillId); readiness != Conditions::NONE)
        co_await turns.Carry(std::make_shared<EffectOneConditionRelease>(*m_caster, *m_caster, readiness));
    // Cleared after each skill, so the next one of the same order starts without them.
    m_caster->ClearAppliedPassives();
    for (UnitData* const unit : process->targetUnitDatas) unit->ClearAppliedPassives();
    for (const SkillAttack& cast : process->attacks)
        for (const auto& [unit, reached] : cast.resultPerUnit)
            for (const ResultPerUnit& result : reached.listResultPerUnit)
                co_await turns.Carry(result.autoUseitemEffect);
    // Follows the items that are used automatically, so the missions see the units as those leave
    // them.
    BattleMissions::instance().UpdateKillMissions(process->targetUnitDatas, m_caster);
    CountSkill(*process, skill);
}
