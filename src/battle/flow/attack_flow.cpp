/*
 * Plays one attack from the first blow to everything that follows from it. Run goes through the
 * blow, the counter and the recounter, then the post attacks, the supporters and the pincer
 * partners. Each further attack is an AttackFlow of its own, started through Follow with this flow
 * as its parent, and has its own exchange. Only the flow without a parent deals with the fallen
 * and completes the ordered unit's action. The current attacker and target change places during
 * the exchange, while the real pair keeps who opened it.
 */
#include "battle/flow/attack_flow.h"

#include "battle/field/battle_missions.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/fast_forward.h"
#include "battle/flow/player_deeds.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/passives/chain_attack.h"
#include "battle/passives/counters.h"
#include "battle/passives/reactions.h"
#include "battle/record/unit_records.h"
#include "battle/rules/attack_process.h"
#include "battle/rules/attack_targets.h"
#include "battle/rules/tech_effects.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"

using EnumData::AttackType;
using EnumData::spAction;
using enum EnumData::spAction;
using enum EnumData::AttackType;
using Zorvik::UnitSide;

AttackFlow::AttackFlow(UnitData& attacker, UnitData& target, AttackType type, bool isPincer,
                       AttackFlow* parent)
    : m_orderedUnit(&attacker),
      m_attacker(&attacker),
      m_target(&target),
      m_startType(type),
      m_isPincer(isPincer),
      m_parent(parent) {
    // A guard steps in only against a normal attack whose effect range type is 0. From here on the
    // guard is the target, and m_protected remembers the unit that was meant.
    UnitData* const guard = PassiveReactions::GetGuardUnitData(target);
    if (guard && type == normalAttack && attacker.userUnit().normalAttackEffectRangeType() == 0) {
        m_protected = std::exchange(m_target, guard);
        m_isGuarded = true;
    }
    m_realAttacker = m_attacker;
    m_realTarget = m_target;
}

// Asks the guard, not the unit behind it, when one has stepped in. The target must also be able to
// reach the attacker from where it stands.
bool AttackFlow::StrikesFirst() const {
    return m_startType == normalAttack && m_target->Has(FIRST_ATK) && !m_attacker->Has(FIRST_ATK_IMMUNE) &&
           !m_attacker->Has(DRAGON_GRACE) && !TechEffectJudgment::GetValue_2500031(*m_attacker) &&
           !m_attacker->HasConditions(EnumData::Conditions::EXCITEMENT) &&
           m_target->IsAvailableAttackByTargetObj(*m_attacker);
}

engine::Routine AttackFlow::Run() {
    ControlFlow& turns = Turns();
    const bool isMatch = TheBattle().isMultiplayMode();
    turns.targetUnitData = m_attacker;
    turns.SetControlStatus(ControlStatus::DOSOMETHING);
    turns.atkType = normalAttack;
    turns.flowAtkType = m_startType;
    if (isMatch && (m_startType == pincerAttack || m_startType == supportAttack))
        ++m_orderedUnit->specificCounts[ToInt(UnitData::SpecificCount::Pincer)];

    // The target now counts as the one who opened the attack. The ordered unit is then no longer
    // the real attacker, so neither supporters nor pincer partners join in.
    if (StrikesFirst()) {
        ExchangeSides();
        m_realAttacker = m_attacker;
        m_realTarget = m_target;
        m_startType = preemptiveAttack;
    }
    const bool isAsOrdered = m_realAttacker == m_orderedUnit;
    // Partners are chosen by the state before the first blow. Support and Pincer check them again
    // when their moment comes, since the blows between may have changed it.
    Units pincers = m_isPincer && isAsOrdered ? GetPincerUnits() : Units();
    Units supporters = GetSupportAtkUnits();
    if (isMatch)
        for (Units* const partners : {&pincers, &supporters}) UnitTurnOrder::SortUnitByAgi(*partners);
    if (SpActionBase* const surprise = m_attacker->Get(SURPRISE_ATK)) surprise->ResetIntState();

    co_await StrikeAndGoOn(m_startType);
    m_attacker->ConsumeSpActionCount();

    turns.atkType = counterAttack;
    // Asked after the first blow, so its outcome counts.
    const bool isCountered = m_target->IsAvailableAttackByTargetObj(*m_attacker, true);
    if (isCountered) {
        ExchangeSides();
        // The sides have changed, so m_target is now the unit that struck first, and it has to be
        // alive to take the counter.
        if (m_target->isAlive()) co_await StrikeAndGoOn(counterAttack);
    }
    turns.atkType = recounterAttack;
    // m_target is still the unit that struck first and now answers the counter. It needs
    // COUNTER_ATK for this, and THREE_HIT_SPEARMANSHIP rules it out. The answer is a single
    // Strike, without the further targets of StrikeAndGoOn.
    if (isCountered && !m_target->Has(THREE_HIT_SPEARMANSHIP) && m_target->Has(COUNTER_ATK) &&
        m_target->IsAvailableAttackByTargetObj(*m_attacker, true)) {
        ExchangeSides();
        co_await Strike(m_attacker, m_target, recounterAttack);
    }

    turns.atkType = postAttack;
    // Flows started by Follow are never of these two types, so a post attack can't set off post
    // attacks of its own and the nesting ends.
    const bool isFirstFlow = m_startType == normalAttack || m_startType == preemptiveAttack;
    if (isFirstFlow) co_await PostAttack();
    if (isFirstFlow || m_startType == pincerAttack) co_await Support(std::move(supporters), pincers);
    if (turns.view) turns.view->HideExchange();
    if (m_isPincer && isAsOrdered) {
        turns.atkType = pincerAttack;
        co_await Pincer(std::move(pincers));
    }
    // A nested flow stops here, so last deeds and the end of the action come once, after all
    // further attacks.
    if (m_parent) co_return;

    for (UnitData* const fallen : UnitCommonFunc::GetComaUnits()) co_await turns.DoLastDeeds(fallen);
    co_await turns.Pause(0.3f);
    m_orderedUnit->userUnit().inProgressingFlow = false;
    turns.UnitActionCompleted(*m_orderedUnit);
}

// ---- Blows

// Some attackers strike others after their target.
engine::Routine AttackFlow::StrikeAndGoOn(AttackType type) {
    auto* const chain = m_attacker->Get<SpAction585>();
    if (chain) chain->isMainTargetAttack = true;
    co_await Strike(m_attacker, m_target, type);
    if (!chain) co_return;
    chain->isMainTargetAttack = false;
    const bool wasGuarded = m_isGuarded;
    // Each pass uses up one try even when no target is found. If addTargetCount were 2, left would
    // be 1 and then 0.
    for (int left = SpAction585::addTargetCount - 1; left >= 0; --left) {
        UnitData* const next = SpAction585::AddTargetUnitData(*m_attacker, *m_target);
        if (!next) continue;
        // The guard stood in for the main target only. The flag is restored below because
        // StrikeAllOthers still needs to know about the guard.
        if (type != counterAttack) m_isGuarded = false;
        chain->remainAttackCnt = left;
        co_await Strike(m_attacker, next, type);
    }
    m_isGuarded = wasGuarded;
}

// The deeds go by the type of the process: blows of the player's side as counters, post attacks or
// support add nothing to the attack counts.
static void CountTowardsMissions(const AttackProcess& process, const UnitData& target) {
    using enum EnumData::AchievementCheckType;
    const UnitSide side = process.trigterUnitData.unitSide();
    if (side == UnitSide::OWN && process.attackType == normalAttack) {
        PlayerDeeds::Count(DO_ATTACK);
        if (process.isSecondAtkSucceeded()) PlayerDeeds::CountAchievement(DO_ATTACK_DOUBLE);
        if (process.criticalOccuredCount() > 0) PlayerDeeds::CountAchievement(DO_ATTACK_CRITICAL);
    }
    if (side == UnitSide::OWN && process.attackType == pincerAttack) PlayerDeeds::Count(DO_ATTACK_PINCER);
    if (target.unitSide() == UnitSide::OWN && UnitCommonFunc::IsHostile(side, UnitSide::OWN))
        PlayerDeeds::Count(GET_MISSED);
}

engine::Routine AttackFlow::Strike(UnitData* attacker, UnitData* target, AttackType type) {
    ControlFlow& turns = Turns();
    // Both units start with a clean slate, so that the process is worked out from current stats
    // and not from those cached before an earlier blow.
    for (UnitData* const unit : {attacker, target}) {
        unit->causeOfDamage.clear();
        unit->userUnit().InvalidateStat();
    }
    if (SpActionBase* const prepares = attacker->Get(BUFF_DEBUFF_ON_ATK)) co_await turns.Do(prepares);
    // The guard passive is marked only for the length of this strike: set before the process is
    // worked out, and taken back after the last blow.
    SpActionBase* const guard = m_isGuarded ? target->Get(GUARD) : nullptr;
    if (guard) guard->isAtWork = true;

    BattleRecorder::Manager::RecordTurnTowards(*attacker, *target);
    // Works out all blows at once. The view only shows them one by one, so a battle without a view
    // takes the same course.
    const auto process = UnitCommonFunc::CaculateAttackProcess(*attacker, *target, type, m_startType,
                                                               m_target->IsSameUnit(*target));
    if (AttackProcess::isLogged) engine::Log(engine::LogLevel::debug, process->ToString());
    const auto* const chain = attacker->Get<SpAction585>();
    // False for the further targets of SpAction585. They don't count for FIGHT_HARD_ATK and aren't
    // noted in Struck, so StrikeAllOthers doesn't take them for units that had their blow.
    const bool isAimed = !chain || chain->isMainTargetAttack;
    if (!target->Has(NONE_COUNTER_ATK) || type != counterAttack)
        PassiveCounters::CountHit(*target, REVENGE_ATK);
    if ((type == normalAttack || type == postAttack) && isAimed)
        PassiveCounters::CountHit(*attacker, FIGHT_HARD_ATK);
    if (isAimed) Struck().push_back(target);

    for (Attack& blow : process->attackResults) {
        if (turns.view && !FastForward::skipAnimate())
            co_await turns.view->ShowBlow(
                *process, blow,
                {.orderedUnit = *m_orderedUnit, .protectedUnit = m_isGuarded ? m_protected : nullptr});
        // Stands outside the test for the view, because these effects have to happen whether or
        // not anyone watches.
        for (const auto& [unit, reached] : blow.resultPerUnit)
            for (const ResultPerUnit& result : reached.listResultPerUnit)
                co_await turns.Carry(result.autoUseitemEffect);
        BattleMissions::instance().UpdateKillMissions(process->targetUnitDatas, attacker);
        CountTowardsMissions(*process, *target);
    }
    attacker->ClearAppliedPassives();
    for (UnitData* const each : process->targetUnitDatas) each->ClearAppliedPassives();
    if (guard) guard->isAtWork = false;
    co_await turns.Pause(0.2f);
}

// ---- Further attacks after the exchange

static engine::Routine PauseUnlessHurried(float seconds) {
    if (!runningBattle.fastforward()) co_await Turns().Pause(seconds);
}

// The new flow lives in this routine and points back to its parent, so the parent has to wait for
// it to end. Its attacker is its own ordered unit.
engine::Routine AttackFlow::Follow(UnitData* attacker, UnitData* target, AttackType type, float delay) {
    co_await PauseUnlessHurried(delay);
    AttackFlow flow(*attacker, *target, type, false, this);
    co_await flow.Run();
}

// An attacker that has killed goes on to others, once or as long as they fall.
engine::Routine AttackFlow::PostAttack() {
    UnitData* const attacker = m_realAttacker;
    UnitData* target = m_realTarget;
    // Holds target by reference, so each call strikes the target chosen last.
    const auto follow = [&](float delay) { return Follow(attacker, target, postAttack, delay); };

    // REQUEST_ATK allows one more attack, INFINITE_REQUEST_ATK one after each kill. A unit with
    // both stops after one.
    bool goesOn = attacker->Has(REQUEST_ATK) || attacker->Has(INFINITE_REQUEST_ATK);
    while (goesOn && target->isDead()) {
        Units near = attacker->GetAttackable(attacker->gridPos());
        if (near.empty()) break;
        target = RandomGenerater::ShuffleList(near, false).front();
        co_await follow(0.65f);
        goesOn = !attacker->Has(REQUEST_ATK);
    }
    // Goes on from the last target above, so that one must have fallen, too. Here the unit moves
    // before it strikes, and with both passives the infinite one decides.
    goesOn = attacker->Has(SCATTER_ATK) || attacker->Has(INFINITE_SCATTER_ATK);
    while (goesOn && target->isDead() && attacker->isAlive()) {
        const auto next = UnitCommonFunc::GetMoveAndAttackable(*attacker, attacker->GetMovableGrid());
        if (!next) break;
        target = next->target;
        co_await PauseUnlessHurried(0.5f);
        co_await Turns().Move(attacker, next->from);
        co_await follow(0.15f);
        goesOn = attacker->Has(INFINITE_SCATTER_ATK);
    }
    // Left out when the parent's attacker is the same unit, which would otherwise go round all
    // targets again.
    if (attacker->Has(FIGHT_HARD_ATK) && !(m_parent && m_parent->m_realAttacker == attacker))
        co_await StrikeAllOthers();
}

engine::Routine AttackFlow::StrikeAllOthers() {
    float before = 1;  // seconds of pause, before the first of the others only
    for (UnitData* const unit : m_realAttacker->GetAttackable(m_realAttacker->gridPos())) {
        // Behind a guard the rule turns round: the guard took a blow meant for another, so it can
        // still get its own, while the tile of the protected unit is passed over.
        const bool hadItsBlow = unit == m_realTarget || std::ranges::count(Struck(), unit) > 0;
        if ((hadItsBlow && !m_isGuarded) || (m_protected && unit->gridPos() == m_protected->gridPos()) ||
            !m_realAttacker->IsAvailableAttackByTargetObj(*unit))
            continue;
        co_await Follow(m_realAttacker, unit, postAttack, std::exchange(before, 0.0f));
    }
}

// In matches and in the annihilation war an attack goes on only while at least two units live.
bool AttackFlow::IsAnybodyLeft() const {
    const SceneDataPipe& battle = TheBattle();
    const TroopMan& troops = TroopMan::instance();
    return !(battle.isMultiplayMode() || battle.isAnnihilationWarMode()) ||
           troops.GetAliveUnitCnt(m_realTarget->unitSide()) +
                   troops.GetAliveUnitCnt(m_realAttacker->unitSide()) >=
               2;
}

// Only the outermost flow has supporters, and only if the ordered unit struck first. They must be
// able to reach the target from where they stand and still have their turn.
AttackFlow::Units AttackFlow::GetSupportAtkUnits() const {
    if (m_parent || m_realAttacker != m_orderedUnit) return {};
    Units units = TroopMan::instance().GetUnitsBySide(m_realAttacker->unitSide());
    std::erase_if(units, [this](const UnitData* unit) {
        return unit == m_realAttacker || !unit->Has(SUPPORT_ATK) || unit->isCompleteAction() ||
               !unit->IsAvailableAttackByTargetObj(*m_realTarget) || !UnitTurns().StillHasItsTurn(*unit);
    });
    return units;
}
engine::Routine AttackFlow::Support(Units supporters, Units pincers) {
    if (!IsAnybodyLeft() || m_parent || m_realAttacker != m_orderedUnit) co_return;
    for (UnitData* const unit : supporters) {
        // Attacks since the choice may have killed a supporter or ended its action. Pincer
        // partners are left out here, because they attack in Pincer.
        if (unit->isDead() || unit->isCompleteAction() || std::ranges::count(pincers, unit) > 0 ||
            !unit->IsAvailableAttackByTargetObj(*m_realTarget))
            continue;
        Turns().atkType = supportAttack;
        co_await Follow(unit, m_realTarget, supportAttack, 0);
    }
}

// Looks around the target, not the attacker, and each partner has to fit this very pair.
AttackFlow::Units AttackFlow::GetPincerUnits() const {
    if (m_realTarget->Has(VERMILIONBIRD_PINCER_IMMUNE)) return {};
    Units partners = UnitCommonFunc::Get9UnitOnZOC(*m_realTarget);
    std::erase_if(partners, [this](const UnitData* unit) {
        return !UnitTurns().StillHasItsTurn(*unit) ||
               !UnitCommonFunc::CanUnitParticipatePincer(*m_realAttacker, *unit, *m_realTarget);
    });
    return partners;
}
engine::Routine AttackFlow::Pincer(Units partners) {
    if (!IsAnybodyLeft()) co_return;
    // Partners attack one after the other, and each is asked again whether it can still attack,
    // since the one before may have changed that.
    for (UnitData* const unit : partners)
        if (unit->IsAvailableAttackByTargetObj(*m_realTarget))
            co_await Follow(unit, m_realTarget, pincerAttack, 0.15f);
}
