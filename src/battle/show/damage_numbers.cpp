#include "battle/show/damage_numbers.h"

#include "battle/show/unit_animation_event_handler.h"
#include "battle/show/unit_gauge.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/stage.h"
#include "engine/text_mesh.h"
#include "engine/tween.h"

using DamageType = EffectHP::DamageType;

namespace {

// One that is on its way up.
class DamageNumber : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    engine::Ref<const UnitFigure> over;
};
COMPONENT(DamageNumber)

PrefabsLib::Template FontOf(DamageType type) {
    using namespace PrefabsLib;
    static constexpr Prefab fonts[] = {
        m_unitDamageFont,  m_unitGoldFont, m_unitPoisonFont, m_unitManaDamageFont, m_unitManaRecoverFont,
        m_unitRecoverFont, m_unitMissFont, m_unitBurnFont,   m_unitEpDamageFont,   m_unitEpRecoverFont};
    return fonts[ToInt(type)]();
}

}  // namespace

void DamageNumbers::Show(const UnitFigure& figure, int value, DamageType type) {
    if (!figure.object().IsActive()) return;
    const engine::Object* const font = FontOf(value == 0 ? DamageType::miss : type);
    if (!font) return;
    int below = 0;
    engine::Stage& stage = engine::Stage::Current();
    for (const DamageNumber* const other : stage.FindComponents<DamageNumber>())
        below += other->over.get() == &figure;

    engine::Object* const number = stage.Instantiate(*font);
    number->Add<DamageNumber>()->over = &figure;
    auto* const text = number->GetInChildren<engine::TextMesh>();
    if (text && value != 0) text->SetText(std::to_string(std::abs(value)));
    const engine::Vec2 start = figure.object().position().xy() + font->localPosition().xy() +
                               engine::Vec2{0, 0.3f * static_cast<float>(below)};
    number->SetPosition(start);
    engine::Tween::MoveTo(*number, start + engine::Vec2{0, 0.35f}, {.time = 1});
    if (text)
        engine::Tween::ValueTo(*number, 1.0f, 0.0f,
                               {.time = 0.8f,
                                .delay = 0.2f,
                                .easeType = engine::EaseType::easeInQuart,
                                .onUpdate = {text, [text](float alpha) { text->tint.a = alpha; }},
                                .onComplete = {text, [number] { number->Destroy(); }}});
}

// ---- Effects on points

engine::Routine EffectPointsBase::Animate() {
    const UnitData* const target = targetUnitData();
    if (target && target->figure) {
        if (auto* const gauge = target->figure->object().GetInChildren<UnitGauge>(true))
            gauge->ShowChange(*this);
        ShowNumber(*target->figure);
        co_await target->figure->AwaitStates();
    }
    co_await EffectBase::Animate();
}

void EffectPointsBase::ShowNumber(UnitFigure& figure) const {
    const int change = m_toValue - m_fromValue;
    const bool isMP = resType() == UnitResType::MP;
    if (change != 0)
        DamageNumbers::Show(figure, change,
                            change < 0 ? (isMP ? DamageType::mpDamage : DamageType::epDamage)
                                       : (isMP ? DamageType::mpRecover : DamageType::epRecover));
}

// What it really came to. Somebody who had nothing left to lose isn't hurt again.
void EffectHP::ShowNumber(UnitFigure& figure) const {
    const int change = m_toValue - m_fromValue;
    const bool isHealed = change > 0 || m_delta > 0;
    DamageNumbers::Show(figure, change, isHealed ? DamageType::heal : m_kind.damageType);
    const UnitData* const attacker = triggerUnitData();
    if (auto* const clips = figure.object().Get<UnitAnimationEventHandler>())
        clips->show = {
            .blow = {.attacker =
                         attacker && !m_kind.isArtificeAttack ? LookOf(attacker->userUnit()) : UnitLook(),
                     .isCritical = m_kind.isCritical},
            .effectPostfix = m_kind.effectPostfix};
    if (change < 0)
        figure.Enqueue("Damage");
    else if (m_delta == 0)
        figure.Enqueue("Block");
}

engine::Routine EffectHPByImpute::Animate() {
    if (apply()) co_await EffectHP::Animate();
}

engine::Routine EffectCoin::Animate() {
    const UnitData* const target = targetUnitData();
    if (target && target->figure) DamageNumbers::Show(*target->figure, m_delta, DamageType::gold);
    co_return;
}

engine::Routine EffectNoDamageHit::Animate() {
    const UnitData* const target = targetUnitData();
    if (!target || !target->figure) co_return;
    target->figure->Enqueue("Damage");
    co_await target->figure->AwaitStates();
}
