#include "battle/show/battle_scene_view.h"

#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_integer.h"
#include "battle/flow/control_flow.h"
#include "battle/hud/show_panel_animation.h"
#include "battle/hud/turn_labels.h"
#include "battle/rules/attack_result.h"
#include "battle/rules/skill_result.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/damage_numbers.h"
#include "battle/show/magic_effects.h"
#include "battle/show/passive_effects.h"
#include "battle/show/selection_display.h"
#include "battle/show/unit_cursor.h"
#include "battle/show/unit_lines.h"
#include "battle/show/unit_view.h"
#include "battle/units/unit_data.h"
#include "core/sounds_lib.h"
#include "data/permanent_data.h"
#include "data/tables/skills.h"
#include "ui/ui_components.h"

COMPONENT(BattleSceneView)

using EnumData::PassiveTriggerType;
using EnumData::SkillEffect;
using Zorvik::UnitSide;

static UnitView* ViewOf(const UnitData& unit) {
    return dynamic_cast<UnitView*>(const_cast<UnitData&>(unit).baseUnit().figure.get());
}

void BattleSceneView::OnCreated() {
    ControlFlow& turns = ControlFlow::instance();
    turns.view = this;
    turns.OnControllingUnitChanged.Add(
        {this, [] { UnitCursor::instance().Focus(ControlFlow::instance().controllingUnit()); }});
}

// ---- Turns

static LabelTurnSide* TurnBanner() {
    engine::Object* const found = UIComponents::instance().Item("TurnSide");
    return found ? found->Get<LabelTurnSide>() : nullptr;
}

engine::Routine BattleSceneView::ShowTurnSide() {
    LabelTurnSide* const banner = TurnBanner();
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

engine::Routine BattleSceneView::ShowSelection(UnitData& unit) {
    constexpr float seen = 0.35f;
    if (runningBattle.fastforward()) co_return;
    SelectionDisplay::instance().ShowMoveSelection(unit);
    co_await engine::Seconds(seen);
}

engine::Routine BattleSceneView::ShowChange(std::shared_ptr<EffectBase> effect) {
    if (!effect) co_return;
    co_await effect->Animate();
    co_await effect->ShowPostEffect();
}

// ---- Blows

using Panel = ShowPanelAnimation;

static void ShowPanels(const UnitData& left, const UnitData& right, const AttackBase& blow) {
    if (Panel* const panel = Panel::Get(Panel::Target::left)) panel->InitPanel(left, right, blow);
    if (Panel* const panel = &left == &right ? nullptr : Panel::Get(Panel::Target::right))
        panel->InitPanel(right, left, blow);
}

static void MovePanels() {
    for (const auto side : {Panel::Target::left, Panel::Target::right})
        if (Panel* const panel = Panel::Get(side); panel && panel->object().IsActive())
            panel->StartAnimation();
}

void BattleSceneView::HideExchange() {
    m_hasCalledOut = false;
    Panel::HideAll();
}

engine::Routine BattleSceneView::Strike(UnitView* attacker, engine::Vec2 towards, std::string_view state) {
    if (!attacker || !attacker->object().IsActive()) co_return;
    attacker->FaceTo(towards);
    bool hasStruck = false;
    const engine::Callback<void()> strikes{this, [&hasStruck] { hasStruck = true; }};
    attacker->onHit.Add(strikes);
    attacker->Enqueue(state);
    const engine::Ref<UnitView> shown = attacker;
    co_await engine::Until([&] { return hasStruck || !shown || !shown->object().IsActive(); });
    if (shown) shown->onHit.Remove(strikes);
}

// Everything has happened already: whoever was driven away is still seen where the blow strikes.
static void KeepInPlace(const AttackBase& blow) {
    for (const auto& [unit, reached] : blow.resultPerUnit)
        if (UnitView* const view = ViewOf(*unit)) view->StayBehind();
}

engine::Routine BattleSceneView::ShowResults(const AttackBase& blow, PassiveTriggerType trigger) {
    std::vector<engine::RoutineHandle> shows;
    std::vector<EffectBase::Pointer> gains;  // of experience: one after the other, when all else is over
    for (const auto& [unit, reached] : blow.resultPerUnit) {
        UnitView* const target = ViewOf(*unit);
        if (!target) continue;
        shows.push_back(target->StartRoutine(target->CatchUp()));
        for (const ResultPerUnit& result : reached.listResultPerUnit) {
            if (result.isDirectResult && !result.isAttackSucceeded() && result.targetEffects.empty()) {
                DamageNumbers::Show(*target, 0, EffectHP::DamageType::miss);
                target->Enqueue("Dodge");
            }
            for (const auto* const effects : {&result.targetEffects, &result.triggerEffects})
                for (const EffectBase::Pointer& effect : *effects)
                    if (dynamic_cast<EffectExp*>(effect.get()))
                        gains.push_back(effect);
                    else
                        shows.push_back(StartRoutine(ShowChange(effect)));
        }
        const float seconds = PassiveEffects::ShowApplied(*unit, blow.attackIdx, {trigger});
        if (seconds > 0) co_await engine::Seconds(seconds);
    }
    co_await engine::Until([] { return PassiveEffects::AreOver(); });
    for (const engine::RoutineHandle& show : shows) co_await show;
    for (const EffectBase::Pointer& gain : gains) co_await ShowChange(gain);
}

engine::Routine BattleSceneView::ShowBlow(const AttackProcess& process, const Attack& blow,
                                          const UnitData& orderedUnit) {
    UnitView* const attacker = ViewOf(process.trigterUnitData);
    const UnitData* const target = process.baseTargetUnitData();
    UnitView* const struck = target ? ViewOf(*target) : nullptr;
    if (!attacker || !struck) co_return;
    const engine::Vec2 from = attacker->object().position().xy(), to = struck->object().position().xy();
    if (auto* const camera = BattleCameraController::Main())
        camera->FocusFlowUnits(BattleCameraController::FlowUnitTarget::Target, from, to);
    KeepInPlace(blow);
    const bool wasOrdered = &process.trigterUnitData == &orderedUnit;
    ShowPanels(wasOrdered ? process.trigterUnitData : *target, wasOrdered ? *target : process.trigterUnitData,
               blow);
    const bool isCritical = blow.criticalOccuredCount > 0, hasHit = blow.attackSuccessCount > 0;
    if (isCritical && !std::exchange(m_hasCalledOut, true))
        co_await UnitLines::ShowCriticalMsg(&process.trigterUnitData);
    engine::SoundManager::PlaySE(isCritical ? SoundsLib::m_audioclip_critical_atk()
                                            : SoundsLib::m_audioclip_atk());
    attacker->SetCondition(Zorvik::UnitCondition::critical, isCritical);
    co_await Strike(attacker, to, blow.attackIdx > 0 ? "DoubleAttack" : "Attack");
    engine::SoundManager::PlaySE(isCritical ? SoundsLib::m_audioclip_critical_atk_success()
                                 : hasHit   ? SoundsLib::m_audioclip_normal_atk_success()
                                            : SoundsLib::m_audioclip_normal_atk_miss());
    struck->FaceTo(from);
    MovePanels();
    co_await ShowResults(blow, PassiveTriggerType::ON_ATK_HIT);
    co_await attacker->AwaitStates();
    co_await struck->AwaitStates();
    attacker->SetCondition(Zorvik::UnitCondition::critical, false);
}

// ---- Skills

// Over those whom it reaches at once, over the whole area, or leaping from one to the next.
engine::Routine BattleSceneView::ShowMagic(const SkillAttack& cast, const UnitData& caster) {
    const Skill* const skill = PermanentData::instance().skills[cast.skillID];
    const auto kind = skill ? static_cast<SkillEffect>(skill->skillEffect) : SkillEffect::HP_DOWN;
    std::vector<engine::RoutineHandle> shows;
    const UnitData* before = &caster;
    for (const auto& [unit, reached] : cast.resultPerUnit) {
        if (kind == SkillEffect::METASTASIS) {
            shows.push_back(StartRoutine(MagicEffects::ShowChain(cast.skillID, before, unit)));
            before = unit;
        }
        shows.push_back(StartRoutine(MagicEffects::ShowNormal(cast.skillID, &caster, unit)));
        if (kind == SkillEffect::METASTASIS) co_await engine::Seconds(0.3f);
        if (kind == SkillEffect::WIDE_AREA) break;
    }
    for (const engine::RoutineHandle& show : shows) co_await show;
}

engine::Routine BattleSceneView::ShowSkill(const SkillProcess& process, SkillShow show) {
    const UnitData& casting = process.triggerUnitData;
    UnitView* const caster = ViewOf(casting);
    const Skill* const skill = PermanentData::instance().skills[process.skillID];
    if (!caster || !skill) co_return;
    const UnitData* const target = process.baseTargetUnitData();
    const UnitView* const aimed = target ? ViewOf(*target) : nullptr;
    const engine::Vec2 from = caster->object().position().xy(),
                       to = aimed ? aimed->object().position().xy() : from;
    if (auto* const camera = BattleCameraController::Main(); camera && show.isFirst)
        camera->FocusFlowUnits(BattleCameraController::FlowUnitTarget::Target, from, to);
    for (const SkillAttack& cast : process.attacks) KeepInPlace(cast);
    if (show.isFirst) co_await UnitLines::ShowSkillMsg(&casting, process.skillID);

    const char* const state =
        skill->damageType == ToInt(EnumData::damageType::PHYSICAL_DAMAGE) ? "Attack" : "Cast";
    if (process.attacks.empty()) {  // it found nobody
        co_await Strike(caster, to, state);
        co_await MagicEffects::ShowSpecial(process.skillID, from);
    }
    for (const SkillAttack& cast : process.attacks) {
        ShowPanels(casting, target ? *target : casting, cast);
        co_await Strike(caster, to, state);
        co_await MagicEffects::ShowSpecial(cast.skillID, to);
        co_await ShowMagic(cast, casting);
        MovePanels();
        co_await ShowResults(cast, PassiveTriggerType::ON_ART_HIT);
        co_await caster->AwaitStates();
    }
    if (show.isLast) Panel::HideAll();
}

engine::Routine BattleSceneView::ShowCastFail(UnitData& caster) {
    UnitView* const view = ViewOf(caster);
    if (!view) co_return;
    view->Enqueue("CastFail");
    co_await view->AwaitStates();
}
