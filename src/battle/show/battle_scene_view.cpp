#include "battle/show/battle_scene_view.h"

#include "battle/effects/effect_integer.h"
#include "battle/flow/control_flow.h"
#include "battle/rules/attack_result.h"
#include "battle/rules/skill_result.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/damage_numbers.h"
#include "battle/show/magic_effects.h"
#include "battle/show/unit_view.h"
#include "battle/units/unit_data.h"
#include "ui/popups/panel_popup_center_text.h"

COMPONENT(BattleSceneView)

using Zorvik::UnitSide;

static UnitView* ViewOf(const UnitData& unit) {
    return dynamic_cast<UnitView*>(const_cast<UnitData&>(unit).baseUnit().figure.get());
}

void BattleSceneView::OnCreated() { ControlFlow::instance().view = this; }

// ---- Turns

engine::Routine BattleSceneView::ShowTurnSide() {
    constexpr std::array texts{"아군의 차례", "우군의 차례", "적군의 차례", "적 원군의 차례"};
    const auto side = static_cast<std::size_t>(runningBattle.currentTurnOwner);
    if (runningBattle.fastforward() || side >= texts.size()) co_return;
    PanelPopupCenterText::Show(texts[side], 0.8f);
    co_await engine::Seconds(1);
}

void BattleSceneView::MoveCamera(UnitData& unit) {
    auto* const camera = BattleCameraController::Main();
    const UnitView* const view = ViewOf(unit);
    if (camera && view) camera->MoveCamera(view->object().position().xy());
}

engine::Routine BattleSceneView::ShowChange(std::shared_ptr<EffectBase> effect) {
    if (!effect) co_return;
    co_await effect->Animate();
    co_await effect->ShowPostEffect();
}

// ---- Blows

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

engine::Routine BattleSceneView::ShowResults(const AttackBase& blow) {
    std::vector<engine::RoutineHandle> shows;
    for (const auto& [unit, reached] : blow.resultPerUnit) {
        UnitView* const target = ViewOf(*unit);
        if (!target) continue;
        for (const ResultPerUnit& result : reached.listResultPerUnit) {
            if (result.isDirectResult && !result.isAttackSucceeded() && result.targetEffects.empty()) {
                DamageNumbers::Show(*target, 0, EffectHP::DamageType::miss);
                target->Enqueue("Dodge");
            }
            for (const auto* const effects : {&result.targetEffects, &result.triggerEffects})
                for (const EffectBase::Pointer& effect : *effects)
                    shows.push_back(StartRoutine(ShowChange(effect)));
        }
    }
    for (const engine::RoutineHandle& show : shows) co_await show;
}

engine::Routine BattleSceneView::ShowBlow(const AttackProcess& process, const Attack& blow, const UnitData&) {
    UnitView* const attacker = ViewOf(process.trigterUnitData);
    const UnitData* const target = process.baseTargetUnitData();
    UnitView* const struck = target ? ViewOf(*target) : nullptr;
    if (!attacker || !struck) co_return;
    const engine::Vec2 from = attacker->object().position().xy(), to = struck->object().position().xy();
    if (auto* const camera = BattleCameraController::Main())
        camera->FocusFlowUnits(BattleCameraController::FlowUnitTarget::Target, from, to);
    const bool isCritical = blow.criticalOccuredCount > 0;
    if (isCritical) attacker->SetCondition(Zorvik::UnitCondition::critical, true);
    co_await Strike(attacker, to, "Attack");
    struck->FaceTo(from);
    co_await ShowResults(blow);
    co_await attacker->AwaitStates();
    co_await struck->AwaitStates();
    attacker->SetCondition(Zorvik::UnitCondition::critical, false);
}

// ---- Skills

engine::Routine BattleSceneView::ShowSkill(const SkillProcess& process, SkillShow show) {
    const UnitData* const target = process.baseTargetUnitData();
    UnitView *const caster = ViewOf(process.triggerUnitData), *const aimed =
                                                                  target ? ViewOf(*target) : nullptr;
    if (!caster || !aimed) co_return;
    const engine::Vec2 to = aimed->object().position().xy();
    if (auto* const camera = BattleCameraController::Main(); camera && show.isFirst)
        camera->FocusFlowUnits(BattleCameraController::FlowUnitTarget::Target,
                               caster->object().position().xy(), to);
    for (const SkillAttack& cast : process.attacks) {
        co_await Strike(caster, to, "Cast");
        for (const auto& [unit, reached] : cast.resultPerUnit)
            co_await MagicEffects::ShowNormal(cast.skillID, &process.triggerUnitData, unit);
        co_await ShowResults(cast);
        co_await caster->AwaitStates();
    }
}

engine::Routine BattleSceneView::ShowCastFail(UnitData& caster) {
    UnitView* const view = ViewOf(caster);
    if (!view) co_return;
    view->Enqueue("CastFail");
    co_await view->AwaitStates();
}
