/*
 * Plays out on screen what the battle rules have already worked out: turn banners, camera moves,
 * blows, skills, and points gained or lost. OnCreated hands the view to the turn flow, whose
 * orders come in through routines that can be waited for. ShowBlow shows a single blow; ShowSkill
 * frames a skill and runs ShowCast for each of its attacks, which goes on to ShowHitByHit or
 * ShowReached. Both start with KeepInPlace, and units catch up with their real tiles near the end.
 * Both also hold a HeldChanges, which has to be let go before results are shown.
 */
#include "battle/show/battle_scene_view.h"

#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_integer.h"
#include "battle/flow/control_flow.h"
#include "battle/hud/show_panel_animation.h"
#include "battle/hud/turn_labels.h"
#include "battle/rules/attack_result.h"
#include "battle/rules/skill_result.h"
#include "battle/rules/skill_util.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/damage_numbers.h"
#include "battle/show/held_changes.h"
#include "battle/show/magic_effects.h"
#include "battle/show/passive_effects.h"
#include "battle/show/selection_display.h"
#include "battle/show/unit_animation_event_handler.h"
#include "battle/show/unit_cursor.h"
#include "battle/show/unit_gauge.h"
#include "battle/show/unit_lines.h"
#include "battle/show/unit_view.h"
#include "battle/time_controller.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_data.h"
#include "core/battle/coordinate_system.h"
#include "core/client_const.h"
#include "core/looks/common_sounds.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "data/tables/skills.h"
#include "engine/device/sound.h"
#include "ui/effects.h"
#include "ui/show_info_msg.h"
#include "ui/ui_components.h"

COMPONENT(BattleSceneView)

using EnumData::PassiveTriggerType;
using EnumData::SkillEffect;
using EnumData::Skills;
using EnumData::UnitResType;
using Zorvik::UnitSide;
using Panel = ShowPanelAnimation;

// Null when the unit has no figure or its figure is of another type, so callers check the result
// before they use it.
static UnitView* ViewOf(const UnitData& unit) { return dynamic_cast<UnitView*>(UnitFigure::Of(&unit)); }

void BattleSceneView::OnCreated() {
    ControlFlow& turns = Turns();
    turns.view = this;
    // The cursor asks for the controlling unit when the event comes, so it gets the current one
    // and not the one known at registration.
    turns.OnControllingUnitChanged.Add(
        {this, [] { UnitCursor::instance().Focus(Turns().controllingUnit()); }});
    TroopMan::instance().onActionChanged.Add(
        {this, [](UnitData& unit, EnumData::UnitActionChangeReason reason) {
             // A revert flashes just on a unit that can act again. One whose action is still
             // complete after the revert gets no sign.
             if (reason == EnumData::UnitActionChangeReason::revert && !unit.isCompleteAction())
                 MagicEffects::Flash(unit, "UndoEffect", PrefabsLib::undoEffect());
         }});
}

// ---- Turns

static LabelTurnSide* TurnBanner() {
    engine::Object* const found = UIComponents::instance().Item("TurnSide");
    return found ? found->Get<LabelTurnSide>() : nullptr;
}

engine::Routine BattleSceneView::ShowTurnSide() {
    LabelTurnSide* const banner = TurnBanner();
    // Without a banner, or while the battle is hurried, this ends at once and the turn flow goes
    // on without a pause.
    if (banner && !runningBattle.fastforward()) co_await banner->Animate();
}

void BattleSceneView::SkipTurnSide(int turn) {
    if (LabelTurnSide* const banner = TurnBanner()) banner->SkipTurn(turn);
}

void BattleSceneView::MoveCamera(UnitData& unit) {
    auto* const camera = BattleCameraController::Main();
    const UnitView* const view = ViewOf(unit);
    if (camera && view) camera->MoveCamera(view->object().position().xy());
}

engine::Routine BattleSceneView::FollowUnit(const UnitData& unit, float seconds) {
    auto* const camera = BattleCameraController::Main();
    // Taken from the tile that the rules have given the unit, not from its figure, which may still
    // be on the way there.
    const engine::Vec2 place = CoordinateSystem::convertGridPosToWorldPos(unit.gridPos());
    // Waits just when FollowMove reports true and there is time to fill; otherwise the caller
    // continues in the same step.
    if (camera && camera->FollowMove(place, seconds) && seconds > 0) co_await engine::Seconds(seconds);
}

engine::Routine BattleSceneView::ShowArrival(const UnitData& unit, Passives ofAuras) {
    // The signs are started together and waited for once, so several auras don't make the arrival
    // several times as long.
    for (const auto& passive : ofAuras) PassiveEffects::Show(*passive);
    PassiveEffects::ShowOnTile(unit);
    co_await engine::Until([] { return PassiveEffects::AreOver(); });
}

engine::Routine BattleSceneView::ShowSelection(UnitData& unit) {
    constexpr float seen = 0.35f;
    if (runningBattle.fastforward()) co_return;
    SelectionDisplay::instance().ShowMoveSelection(unit);
    co_await engine::Seconds(seen);
}

// ---- Effects of a turn on its unit

static engine::Routine ShowEffect(EffectBase::Pointer effect) {
    // The effect comes in by value: this routine keeps its own pointer while it is suspended, even
    // if the caller's list goes away. The second part starts when the first is over.
    co_await effect->Animate();
    co_await effect->ShowPostEffect();
}

// Shows points that a unit gains or loses on a panel, with the camera over the unit.
engine::Routine BattleSceneView::ShowChange(std::shared_ptr<EffectBase> effect) {
    if (!effect) co_return;
    // Stays empty when no panel is started, and is awaited at the end all the same.
    engine::RoutineHandle panel;
    // Null for effects that aren't about points, such as conditions. Those skip the panel and get
    // the camera further down.
    const auto* const points = dynamic_cast<const EffectPointsBase*>(effect.get());
    UnitData* const unit = points ? points->targetUnitData() : nullptr;
    // A change from 40 to 40 gets neither camera nor panel, but its effect is still run below.
    if (unit && points->fromValue() != points->toValue()) {
        const bool isGain = points->toValue() > points->fromValue();
        MoveCamera(*unit);
        // Gained EP has no shine. Of the other kinds, HP gets the one for health, and whatever
        // remains gets the one for MP.
        if (isGain && points->resType() != UnitResType::EP) {
            using enum EnumData::ConditionAniType;
            const auto kind = points->resType() == UnitResType::HP ? BONUS_HP : BONUS_MP;
            const auto shine =
                MagicEffects::ShowOn(*unit, EnumName(kind), PrefabsLib::GetHealingTileEffectPrefab(kind));
            // The pool runs this routine and nobody here waits for it, so the shine may outlast
            // the number and the panel.
            if (shine) GameObjectPool::instance().StartRoutine(Util::AwaitEffect(shine));
        }
        // The side tells gain from loss: from 30 to 50 is shown on the left, from 50 to 30 on the
        // right. It runs beside the effect and is awaited after it.
        panel = StartRoutine(
            Panel::ShowAlone(isGain ? Panel::Target::left : Panel::Target::right, unit, {effect}));
    }
    if (dynamic_cast<EffectCondition*>(effect.get()) && effect->targetUnitData())
        MoveCamera(*effect->targetUnitData());
    co_await ShowEffect(effect);
    co_await panel;
}

// ---- Blows

static void ShowPanels(const UnitData& left, const UnitData& right, const Panel::Effects& effects) {
    // Each panel gets its own unit first and the opponent second. A unit that acts on itself would
    // be shown twice, so then the right panel is left out.
    if (Panel* const panel = Panel::Get(Panel::Target::left)) panel->InitPanel(left, right, effects);
    if (Panel* const panel = &left == &right ? nullptr : Panel::Get(Panel::Target::right))
        panel->InitPanel(right, left, effects);
}

// Looks at attacker and target. When both can't be seen, the preferred one is.
static void FocusFlow(BattleCameraController::FlowUnitTarget rather, engine::Vec2 attacker,
                      engine::Vec2 target) {
    if (auto* const camera = BattleCameraController::Main()) camera->FocusFlowUnits(rather, attacker, target);
}

static void MovePanels() {
    // A panel that is missing or was not put up for this exchange is passed over.
    for (const auto side : {Panel::Target::left, Panel::Target::right})
        if (Panel* const panel = Panel::Get(side); panel && panel->object().IsActive())
            panel->StartAnimation();
}

engine::Routine BattleSceneView::Strike(UnitView* attacker, engine::Vec2 towards, std::string_view state,
                                        bool isCritical) {
    // A figure that is gone or hidden can't play a state, so the show goes on without the strike.
    if (!attacker || !attacker->object().IsActive()) co_return;
    attacker->FaceTo(towards);
    if (state != "Cast") attacker->LeanTowards(towards);
    // The condition outlasts the strike: ShowBlow and ShowCast clear it themselves once the
    // attacker's states are over.
    attacker->SetCondition(Zorvik::UnitCondition::critical, isCritical);
    // Filled in before the state starts, since the events of the clip read from it whose blow it
    // is, and whether it is a double or a critical one.
    if (auto* const clips = attacker->object().Get<UnitAnimationEventHandler>())
        clips->show = {.blow = {.attacker = attacker->unit()->look(),
                                .isDouble = state == "DoubleAttack",
                                .isCritical = isCritical}};
    co_await attacker->Strike(state);
}

// The rules have moved all units already. Whoever is driven away or steps back is still shown at the old
// place until the blow has landed.
static void KeepInPlace() {
    // Covers all units, not just those in the blow, because a push or a step back can move others
    // as well. Each call needs a CatchUp later, or the figures stay on their old tiles.
    for (const UnitData* const unit : TroopMan::instance().allUnitData())
        if (UnitView* const view = ViewOf(*unit)) view->StayBehind();
}
static void LetAllFollow() {
    // Each figure runs its own routine and none is awaited, so they move at the same time and the
    // caller goes on at once.
    for (const UnitData* const unit : TroopMan::instance().allUnitData())
        if (UnitView* const view = ViewOf(*unit); view && view->object().IsActive())
            view->StartRoutine(view->CatchUp());
}

void BattleSceneView::HideExchange() {
    LetAllFollow();  // the last blow isn't shown when the player has begun to hurry the battle
    Panel::HideAll();
}

// Shows the signs of passives that have a part in the blow.
static engine::Routine ShowSigns(UnitData* attacker, std::vector<UnitData*> targets, int blow,
                                 PassiveTriggerType ofAttacker, std::vector<PassiveTriggerType> ofTargets,
                                 float strikesAfter = 0) {
    // The attacker's signs come without delay; those of the targets can be put off by
    // strikesAfter. An attacker who is also among the targets isn't shown a second time.
    PassiveEffects::ShowApplied(*attacker, blow, std::array{ofAttacker});
    for (UnitData* const target : targets)
        if (target != attacker) PassiveEffects::ShowApplied(*target, blow, ofTargets, strikesAfter);
    co_await engine::Until([] { return PassiveEffects::AreOver(); });
}

// A guard steps in only for units of the own group: a guard who is struck back protects nobody.
static void ShowGuard(const UnitData* guard, const UnitData* protectedUnit) {
    const bool hasSteppedIn = guard && protectedUnit && !guard->IsEnemySide(protectedUnit->unitSide());
    const SpActionBase* const passive = hasSteppedIn ? guard->Get(EnumData::spAction::GUARD) : nullptr;
    if (passive) PassiveEffects::Show(*passive, protectedUnit);
}

static std::vector<UnitData*> AllReached(const AttackBase& blow) {
    std::vector<UnitData*> units;
    // Keeps the order of resultPerUnit, on which the pauses between struck units in ShowResults
    // depend.
    for (const auto& [unit, reached] : blow.resultPerUnit) units.push_back(unit);
    return units;
}

engine::Routine BattleSceneView::ShowResults(const AttackBase& blow, Units units, PassiveTriggerType trigger,
                                             bool isLast) {
    std::vector<engine::RoutineHandle> shows;
    // experience that was gained: shown one after the other, when all else is over
    std::vector<EffectBase::Pointer> gains;
    // Each unit must have an entry in blow.resultPerUnit, as what Find returns is used unchecked.
    for (UnitData* const unit : units) {
        UnitView* const target = ViewOf(*unit);
        if (!target) continue;
        // With the last blow the struck units may go to their real tiles, while their numbers are
        // still running.
        if (isLast) shows.push_back(target->StartRoutine(target->CatchUp()));
        for (const ResultPerUnit& result : blow.resultPerUnit.Find(unit)->listResultPerUnit) {
            // A direct result that failed and left no effects is a miss: a 0 in the style of a
            // miss, and a dodge. A failed one that still has effects is told by those instead.
            if (result.isDirectResult && !result.isAttackSucceeded() && result.targetEffects.empty()) {
                DamageNumbers::Show(*target, 0, EffectHP::DamageType::miss);
                target->Enqueue("Dodge");
            }
            // Experience is set aside for the end; all other effects start now and run side by
            // side.
            for (const auto* const effects : {&result.targetEffects, &result.triggerEffects})
                for (const EffectBase::Pointer& effect : *effects)
                    if (dynamic_cast<EffectExp*>(effect.get()))
                        gains.push_back(effect);
                    else if (effect)
                        shows.push_back(StartRoutine(ShowEffect(effect)));
        }
        // The return value is how long the next unit has to wait for these signs, and 0 means no
        // wait.
        const float seconds = PassiveEffects::ShowApplied(*unit, blow.attackIdx, std::array{trigger});
        if (seconds > 0) co_await engine::Seconds(seconds);
        // Units that one blow strikes reel one after the other.
        if (trigger == PassiveTriggerType::ON_ATK_HIT && unit != units.back()) co_await engine::Seconds(0.1f);
    }
    // The order matters: signs first, then the effects started above, and then the gains one by
    // one.
    co_await engine::Until([] { return PassiveEffects::AreOver(); });
    for (const engine::RoutineHandle& show : shows) co_await show;
    for (const EffectBase::Pointer& gain : gains) co_await ShowEffect(gain);
}

static void PlaySoundOfHit(bool isCritical, bool isHit) {
    CommonSounds::PlayVaried(isCritical ? SoundsLib::m_audioclip_critical_atk_success()
                             : isHit    ? SoundsLib::m_audioclip_normal_atk_success()
                                        : SoundsLib::m_audioclip_normal_atk_miss());
}
// The show of a further hit of the same clip. The numbers have told the whole blow with the first hit, so the
// struck units only reel again.
static auto ReelingOf(const Attack& blow) {
    // The closure is called later, during the clip, so it holds copies and no reference to the
    // blow. The views are kept as Refs and tested again, since a figure may be gone by then.
    std::vector<std::pair<engine::Ref<UnitView>, const char*>> reactions;
    for (const auto& [unit, reached] : blow.resultPerUnit)
        reactions.emplace_back(ViewOf(*unit), reached.rawDamage > 0 ? "Damage" : "Block");
    return [reactions, isCritical = blow.criticalOccuredCount > 0, isHit = blow.attackSuccessCount > 0] {
        PlaySoundOfHit(isCritical, isHit);
        for (const auto& [view, state] : reactions)
            if (view) view->Enqueue(state);
    };
}

engine::Routine BattleSceneView::ShowBlow(const AttackProcess& process, const Attack& blow, BlowShow show) {
    UnitView* const attacker = ViewOf(process.trigterUnitData);
    const UnitData* const target = process.baseTargetUnitData();
    UnitView* const struck = target ? ViewOf(*target) : nullptr;
    if (!attacker || !struck) co_return;
    // In an optional so that it can end halfway through the routine, when the strike has landed,
    // and not at the closing brace.
    std::optional<HeldChanges> held(std::in_place);
    KeepInPlace();
    // Read after KeepInPlace, so these are the places where the two are seen, not the tiles that
    // the rules have moved them to.
    const engine::Vec2 from = attacker->object().position().xy(), to = struck->object().position().xy();
    FocusFlow(BattleCameraController::FlowUnitTarget::Attacker, from, to);
    const bool isCritical = blow.criticalOccuredCount > 0, hasHit = blow.attackSuccessCount > 0;
    // One call-out serves a whole attack. If blows 0 and 1 are both critical, just blow 0 calls
    // out; if 0 is plain and 1 is critical, blow 1 does. Starting again at index 0 makes the next
    // attack call out anew.
    if (blow.attackIdx == 0) m_hasCalledOut = false;
    if (isCritical && !std::exchange(m_hasCalledOut, true)) {
        // The panels go before the message appears; ShowPanels below puts them up again for this
        // blow.
        Panel::HideAll();
        co_await UnitLines::ShowCriticalMsg(&process.trigterUnitData);
    }
    co_await ShowSigns(&process.trigterUnitData, process.targetUnitDatas, blow.attackIdx,
                       PassiveTriggerType::ON_ATK_HIT, {PassiveTriggerType::ON_DEF});
    // The ordered unit keeps the left panel whoever strikes. When A is ordered to attack B, A is
    // on the left, and when B strikes back, A stays there and B strikes from the right.
    const bool wasOrdered = &process.trigterUnitData == &show.orderedUnit;
    ShowPanels(wasOrdered ? process.trigterUnitData : *target, wasOrdered ? *target : process.trigterUnitData,
               Panel::EffectsOf(blow));
    // The same side as chosen above for the striking unit, so the critical mark lands on the panel
    // of the one who deals it.
    if (Panel* const panel = Panel::Get(wasOrdered ? Panel::Target::left : Panel::Target::right);
        panel && panel->object().IsActive() && isCritical)
        panel->ShowCriticalAttack();
    CommonSounds::PlayVaried(isCritical ? SoundsLib::m_audioclip_critical_atk()
                                        : SoundsLib::m_audioclip_atk());
    const bool isHurt = blow.GetTargetDamage(*process.baseTargetUnitData()) > 0;
    // Called from within the attacker's clip. It takes the look and the outcome by value, and
    // hands the struck figure the attacker's look before queuing the state that uses it.
    const auto react = [struck, isHurt, by = process.trigterUnitData.look()] {
        if (auto* const clips = struck->object().Get<UnitAnimationEventHandler>())
            clips->show = {.blow = {.attacker = by}};
        struck->Enqueue(isHurt ? "DDamage" : "DBlock");
    };
    // Kept in a variable because Remove has to be given the same callback that was added.
    const engine::Callback<void()> reacts{struck, react};
    attacker->onDirectionHit.Add(reacts);
    const engine::Callback<void()> strikesAgain{attacker, ReelingOf(blow)};
    attacker->onFurtherHit.Add(strikesAgain);
    // Both callbacks must be in place before this, as the hits of the clip are reported while it
    // plays.
    co_await Strike(attacker, to, blow.attackIdx > 0 ? "DoubleAttack" : "Attack", isCritical);
    // Taken off as soon as the strike returns, so that this reaction can't answer the next blow.
    // The one for further hits stays on until the attacker's states are over, because the clip may
    // still bring some.
    attacker->onDirectionHit.Remove(reacts);
    PlaySoundOfHit(isCritical, hasHit);
    // Let go before the panels move and the numbers rise, since both show the changes that were
    // held.
    held.reset();
    FocusFlow(BattleCameraController::FlowUnitTarget::Target, from, to);
    MovePanels();
    ShowGuard(target, show.protectedUnit);
    // Compares addresses, so blow has to be the element inside process.attackResults; a copy would
    // not be taken for the last one.
    const bool isLast = &blow == &process.attackResults.back();
    co_await ShowResults(blow, AllReached(blow), PassiveTriggerType::ON_ATK_HIT, isLast);
    // ShowResults has let just the struck units catch up; this also reaches the attacker and any
    // others that were moved.
    if (isLast) LetAllFollow();
    // The attacker is waited for first, because a late hit of its clip can still queue a reaction
    // on the struck unit.
    co_await attacker->AwaitStates();
    attacker->onFurtherHit.Remove(strikesAgain);
    co_await struck->AwaitStates();
    attacker->SetCondition(Zorvik::UnitCondition::critical, false);
}

void BattleSceneView::ShowLastDeeds(UnitData& unit) {
    PassiveEffects::ShowApplied(unit, UnitCommonFunc::currentAttackCount,
                                std::array{PassiveTriggerType::ON_RETREAT});
}

void BattleSceneView::ShowRefusal(const LocalizedText& reason, bool isMistake) {
    // In other modes the refusal passes without message or sound.
    if (!runningBattle.isUserMode()) return;  // only the player who leads the unit is told
    ShowInfoMsg::On(object(), reason, isMistake ? 0.8f : 1);
    if (isMistake) engine::SoundManager::PlaySE(SoundsLib::m_audioclip_fail());
}

// ---- Skills

// A skill that turns into another one looks like that one. A skill that only comes along can have no look.
static int SkillSeenOver(const AttackBase::TargetResult& reached) {
    // The first direct result decides, and without one the first of the list, so the list must not
    // be empty.
    const auto& results = reached.listResultPerUnit;
    const auto struck = std::ranges::find(results, true, &ResultPerUnit::isDirectResult);
    return (struck == results.end() ? results.front() : *struck).skillID;
}

// Magic is shown over those whom it reaches at once, over the whole area, or leaping from one to the next.
engine::Routine BattleSceneView::ShowMagic(const SkillAttack& cast, const UnitData& caster) {
    const Skill* const skill = Rows<Skill>()[cast.skillID];
    // A skill without a row is treated like plain damage: shown over each target, with neither
    // chain nor early end.
    const auto kind = skill ? static_cast<SkillEffect>(skill->skillEffect) : SkillEffect::HP_DOWN;
    std::vector<engine::RoutineHandle> shows;
    const UnitData* before = &caster;
    for (const auto& [unit, reached] : cast.resultPerUnit) {
        const int skillId = SkillSeenOver(reached);
        // Each leap starts where the last one ended. With caster A and targets B and C, the chain
        // runs from A to B and, 0.3 seconds later, from B to C.
        if (kind == SkillEffect::METASTASIS) {
            shows.push_back(StartRoutine(MagicEffects::ShowChain(cast.skillID, before, unit)));
            before = unit;
        }
        shows.push_back(StartRoutine(MagicEffects::ShowNormal(skillId, &caster, unit)));
        if (kind == SkillEffect::METASTASIS) co_await engine::Seconds(0.3f);
        // One show covers the whole area, so it is played over the first unit and the rest are
        // skipped.
        if (kind == SkillEffect::WIDE_AREA) break;
    }
    for (const engine::RoutineHandle& show : shows) co_await show;
}

// Seconds after which repeated fire strikes the unit that it has leapt to.
static constexpr float repeatedStrike = 1;

// Shows each hit of a skill with its own magic and its number.
engine::Routine BattleSceneView::ShowHitByHit(const SkillAttack& cast, const UnitData& caster) {
    const UnitView* const from = ViewOf(caster);
    // A god's wrath comes out of a cloud over the caster, and strikes here and there.
    const bool isWrath = cast.skillID == ToInt(Skills::GOD1);
    const bool isMoment = cast.skillID == ToInt(Skills::BIRD_FIRE_MOMENT);
    engine::Ref<engine::Object> cloud;
    // The cloud hangs over the caster, so the camera goes there once and the loop below doesn't
    // turn it to each target.
    if (isWrath) {
        MoveCamera(const_cast<UnitData&>(caster));
        cloud = MagicEffects::ShowOn(caster, "God1Cloud", PrefabsLib::god1Cloud());
    }
    co_await engine::Seconds(0.2f);
    for (const auto& [unit, reached] : cast.resultPerUnit)
        for (const ResultPerUnit& result : reached.listResultPerUnit) {
            const UnitView* const target = ViewOf(*unit);
            if (from && target && !isWrath)
                FocusFlow(BattleCameraController::FlowUnitTarget::Target, from->object().position().xy(),
                          target->object().position().xy());
            // Awaited, unlike in ShowMagic: the next hit begins when the magic and the numbers of
            // this one are done.
            co_await MagicEffects::ShowNormal(result.skillID, &caster, unit);
            PassiveEffects::ShowApplied(*unit, cast.attackIdx,
                                        std::array{PassiveTriggerType::ON_ART_HIT_TARGET}, repeatedStrike);
            // Trigger effects come before target effects here, and each is awaited in turn.
            // Experience is passed over.
            for (const auto* const effects : {&result.triggerEffects, &result.targetEffects})
                for (const EffectBase::Pointer& effect : *effects) {
                    if (!effect || dynamic_cast<EffectExp*>(effect.get())) continue;
                    // The next hit doesn't wait for the mark that this hit has left.
                    if (const auto mark = isMoment ? effect->PopEffectCondition() : nullptr)
                        StartRoutine(ShowEffect(mark));
                    co_await ShowEffect(effect);
                }
        }
    if (cloud) GameObjectPool::instance().DisposeObject(cloud);
}

// Targets that stand far apart are seen one group after the other.
engine::Routine BattleSceneView::ShowReached(const SkillAttack& cast, UnitData* caster, bool isSeenAtOnce) {
    Units units = AllReached(cast);
    // The caster is taken out before the grouping, so that its own place neither joins two groups
    // nor forms one. It comes back in the first group.
    const bool isCasterReached = std::erase(units, caster) > 0;
    std::vector<Units> groups;
    if (isSeenAtOnce)
        groups = {units};
    else
        groups = UnitCommonFunc::GroupNeighbours(units);
    // Needed when the skill reaches nobody but the caster, or nobody at all: the loop then still
    // runs once and the panels still move.
    if (groups.empty()) groups.emplace_back();
    if (isCasterReached) groups.front().push_back(caster);
    const engine::Vec2 from = CoordinateSystem::convertGridPosToWorldPos(caster->gridPos());
    for (const Units& group : groups) {
        // ShowCast has already set up camera and panels for the first group. Later groups hold no
        // caster, so their front unit is a target with an entry of its own in the cast.
        if (&group != &groups.front()) {
            FocusFlow(BattleCameraController::FlowUnitTarget::Target, from,
                      CoordinateSystem::convertGridPosToWorldPos(group.front()->gridPos()));
            ShowPanels(*caster, *group.front(), Panel::EffectsOf(*cast.resultPerUnit.Find(group.front())));
        }
        MovePanels();
        co_await ShowResults(cast, group, PassiveTriggerType::ON_ART_HIT_TARGET);
    }
}

engine::Routine BattleSceneView::ShowCast(const SkillProcess& process, const SkillAttack& cast,
                                          bool isFirst) {
    UnitData& casting = process.triggerUnitData;
    UnitView* const caster = ViewOf(casting);
    const UnitData* const target = process.baseTargetUnitData();
    const UnitView* const aimed = target ? ViewOf(*target) : nullptr;
    // ShowSkill has returned already if there is no figure for the caster or no row for the skill,
    // so both are used unchecked from here on. Without a visible target the caster aims at its own
    // place.
    const engine::Vec2 to = (aimed ? aimed : caster)->object().position().xy();
    const Skill& skill = *Rows<Skill>()[process.skillID];
    // Decides between the two ways of showing: hit by hit for more than one strike, otherwise one
    // magic with all its results.
    const bool isRepeated = SkillUtil::GetSkillIterAtkCount(cast.skillID) > 1;
    std::optional<HeldChanges> held(std::in_place);
    co_await ShowSigns(&casting, process.targetUnitDatas, cast.attackIdx, PassiveTriggerType::ON_ART_HIT,
                       {PassiveTriggerType::ON_ART_HIT, PassiveTriggerType::ON_DEF},
                       isRepeated ? repeatedStrike : 0);
    // The effects of the cast fill the panels; for the first cast the cost goes in front, so that
    // a skill with several casts doesn't show it as paid each time.
    Panel::Effects effects = Panel::EffectsOf(cast);
    if (isFirst)  // the cost of the skill
        effects.insert(effects.begin(), process.triggerResultByCast.triggerEffects.begin(),
                       process.triggerResultByCast.triggerEffects.end());
    ShowPanels(casting, target ? *target : casting, effects);
    const bool isBlow = skill.damageType == ToInt(EnumData::damageType::PHYSICAL_DAMAGE);
    // A physical skill sets the critical condition even without a critical hit; a spell sets it
    // just when the process counts one.
    co_await Strike(caster, to, isBlow ? "Attack" : "Cast", isBlow || process.CountEffects().criticals > 0);
    const bool isAroundCaster =
        cast.skillID == ToInt(Skills::GOD1) || cast.skillID == ToInt(Skills::BIRD_FIRE_MOMENT);
    co_await MagicEffects::ShowSpecial(cast.skillID, isAroundCaster ? caster->object().position().xy() : to);
    if (isRepeated) {
        held.reset();
        MovePanels();
        co_await ShowHitByHit(cast, casting);
    } else {
        // Runs beside the results, which start 0.2 seconds later, and is awaited after them so
        // that the cast doesn't end while its magic is still seen.
        const engine::RoutineHandle magic = StartRoutine(ShowMagic(cast, casting));
        co_await engine::Seconds(0.2f);
        held.reset();
        co_await ShowReached(cast, &casting, skill.skillEffect == ToInt(SkillEffect::WIDE_AREA));
        co_await magic;
    }
    for (const EffectBase::Pointer& effect : process.triggerResultByCast.triggerEffects)
        if (dynamic_cast<EffectUnitExpBase*>(effect.get())) co_await ShowEffect(effect);
    co_await caster->AwaitStates();
    caster->SetCondition(Zorvik::UnitCondition::critical, false);
}

// Shows the cost of a skill on the caster's own bars. Birds in the air have none.
static void ShowCost(const SkillProcess& process, const UnitView& caster) {
    // These skills are listed by id, and the search leaves the gauge untouched for them.
    constexpr int ofFlyingBirds[] = {ToInt(Skills::BIRD_FLY_PUSH), ToInt(Skills::BIRD_FLY_PULL),
                                     ToInt(Skills::BIRD_FLY), ToInt(Skills::BIRD_FIRE_RETURN)};
    auto* const gauge = caster.object().GetInChildren<UnitGauge>(true);
    if (!gauge || std::ranges::find(ofFlyingBirds, process.skillID) != std::end(ofFlyingBirds)) return;
    // Effects that aren't about points, or that change nothing, don't move a bar.
    for (const EffectBase::Pointer& effect : process.triggerResultByCast.triggerEffects)
        if (const auto* const cost = dynamic_cast<const EffectPointsBase*>(effect.get());
            cost && cost->fromValue() != cost->toValue())
            gauge->ShowChange(*cost);
}

// Shows a skill that was meant for an enemy and has found nobody.
engine::Routine BattleSceneView::ShowInVain(UnitView& caster, const UnitData& casting, const Skill& skill) {
    // Applies just to a skill aimed at an enemy with a target area of 0. Others that have no
    // attacks pass without this show.
    if (skill.targetType != ToInt(EnumData::TargetType::ENEMY) || skill.targetArea != 0) co_return;
    const engine::Vec2 place = caster.object().position().xy();
    const bool isBlow = skill.damageType == ToInt(EnumData::damageType::PHYSICAL_DAMAGE);
    const int skillId = skill.id;
    co_await Strike(&caster, place, isBlow ? "Attack" : "Cast", isBlow);
    co_await MagicEffects::ShowSpecial(skillId, place);
    // These skills have no magic over a target to fall back on here; the rest play theirs over the
    // caster, who stands in for the target.
    constexpr Skills ofBirds[] = {Skills::BIRD_FIRE_PUSH, Skills::BIRD_FIRE_PULL, Skills::BIRD_FLY_PUSH,
                                  Skills::BIRD_FLY_PULL, Skills::BIRD_FLY};
    if (std::ranges::find(ofBirds, static_cast<Skills>(skillId)) == std::end(ofBirds))
        co_await MagicEffects::ShowNormal(skillId, &casting, &casting);
}

void BattleSceneView::ShowFlight(bool begins) {
    auto* const camera = BattleCameraController::Main();
    const engine::Camera* const lens = engine::Camera::Main();
    if (!camera || !lens) return;
    // Remembered at the start because the zoom overwrites it. The call that ends the flight needs
    // it, so it has to follow one that began it.
    if (begins) m_sizeBeforeFlight = lens->size();
    camera->ZoomAndMoveCamera(lens->object().position().xy(),
                              begins ? ClientConst::Raid_BirdFly_Zoom : m_sizeBeforeFlight,
                              ClientConst::Raid_BirdFly_ZoomTime);
}

engine::Routine BattleSceneView::ShowSkill(const SkillProcess& process, SkillShow show) {
    const UnitData& casting = process.triggerUnitData;
    UnitView* const caster = ViewOf(casting);
    const Skill* const skill = Rows<Skill>()[process.skillID];
    if (!caster || !skill) co_return;
    // Held through the message and the change of zoom, then let go before the cost is shown.
    // ShowCast makes its own for each cast.
    std::optional<HeldChanges> held(std::in_place);
    KeepInPlace();
    const UnitData* const target = process.baseTargetUnitData();
    const UnitView* const aimed = target ? ViewOf(*target) : nullptr;
    const engine::Vec2 from = caster->object().position().xy(),
                       to = aimed ? aimed->object().position().xy() : from;
    auto* const camera = BattleCameraController::Main();
    // Comes before the flag below, which would otherwise keep the camera from turning to the pair
    // at all.
    if (show.isFirst) FocusFlow(BattleCameraController::FlowUnitTarget::Attacker, from, to);
    if (camera) camera->ignoreFocusFlowUnits = !show.isLast;  // skills in a row are seen from one place
    // Switched on for this one skill and off again near the end; an early return in between would
    // leave the time scale held.
    const bool holdsTime = process.skillID == ToInt(Skills::BIRD_FIRE_MOMENT);
    if (holdsTime) TimeController::instance().SetHoldTimeScale(true);
    if (show.isFirst) co_await UnitLines::ShowSkillMsg(&casting, process.skillID);
    if (process.attacks.empty()) co_await ShowInVain(*caster, casting, *skill);
    // A skill that reaches far is seen from further away.
    constexpr float zooming = 0.3f;
    const bool isWide = camera && skill->skillEffect == ToInt(SkillEffect::WIDE_AREA);
    // Read before zooming out, so that the view can return to the step it had. At the widest step
    // both are the same.
    const int zoomBefore = camera ? camera->zoomStep() : 0;
    if (isWide)
        camera->ZoomAndMoveCamera(from, camera->GetOrhographicSize(BattleCameraController::ZOOM_MAX_STEP),
                                  zooming);
    held.reset();
    if (show.isFirst) ShowCost(process, *caster);
    // The reference must point into process.attacks, since the first cast is recognised by its
    // address.
    for (const SkillAttack& cast : process.attacks)
        co_await ShowCast(process, cast, &cast == &process.attacks.front());
    // Comes after all casts, so that units pushed by the skill are seen on their old tiles until
    // the last one has been shown.
    LetAllFollow();
    ShowGuard(target, show.protectedUnit);
    if (isWide) camera->ZoomAndMoveCamera(from, camera->GetOrhographicSize(zoomBefore), zooming);
    if (camera) camera->ignoreFocusFlowUnits = false;
    if (holdsTime) TimeController::instance().SetHoldTimeScale(false);
    // With several skills in a row the panels stay up until the last of them is over.
    if (show.isLast) Panel::HideAll();
}

engine::Routine BattleSceneView::ShowSkillName(const UnitData& caster, int skillId) {
    return UnitLines::ShowSkillMsg(&caster, skillId);
}
engine::Routine BattleSceneView::ShowCastFail(UnitData& caster) {
    UnitView* const view = ViewOf(caster);
    if (!view) co_return;
    // Enqueue just adds the state; the wait after it keeps the turn flow from going on before the
    // failed cast has been seen.
    view->Enqueue("CastFail");
    co_await view->AwaitStates();
}
