/*
 * Animates changes of a unit's points: a number rises over the figure, the gauge follows, and a
 * struck unit plays its reaction. The Animate routines of the effects choose the kind of number
 * and go through ShowNumber or straight to DamageNumbers::Show. Hits then pass through ShowStruck,
 * which hands the details of the blow to the figure's event handler and waits for its states. The
 * routines read values that the effects already hold, so they show a change and don't compute it.
 */
#include "battle/show/damage_numbers.h"

#include "battle/effects/effect_charge_atk.h"
#include "battle/record/unit_records.h"
#include "battle/show/unit_animation_event_handler.h"
#include "battle/show/unit_gauge.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/drawing/text_mesh.h"
#include "engine/objects/stage.h"
#include "engine/objects/tween.h"

using DamageType = EffectHP::DamageType;

namespace {

// A number that is rising.
class DamageNumber : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    // Lets Show count the numbers that are still over the same figure.
    engine::Ref<const UnitFigure> over;
};
COMPONENT(DamageNumber)

PrefabsLib::Template FontOf(DamageType type) {
    using namespace PrefabsLib;
    // Indexed by the value of DamageType, so the order here must follow that enum.
    static constexpr Prefab fonts[] = {
        m_unitDamageFont,  m_unitGoldFont, m_unitPoisonFont, m_unitManaDamageFont, m_unitManaRecoverFont,
        m_unitRecoverFont, m_unitMissFont, m_unitBurnFont,   m_unitEpDamageFont,   m_unitEpRecoverFont};
    return fonts[ToInt(type)]();
}

}  // namespace

engine::Ref<engine::Object> DamageNumbers::Show(const UnitFigure& figure, int value, DamageType type) {
    if (!figure.object().IsActive()) return nullptr;
    const engine::Object* const font = FontOf(value == 0 ? DamageType::miss : type);
    if (!font) return nullptr;
    engine::Stage& stage = engine::Stage::Current();
    // Counted before the new number exists, so it doesn't count itself. Two numbers still over the
    // figure lift a third by 0.6; a miss isn't lifted.
    int below = 0;
    for (const DamageNumber* const other : stage.FindComponents<DamageNumber>())
        below += value != 0 && other->over.get() == &figure;

    engine::Object* const number = stage.Instantiate(*font);
    number->Add<DamageNumber>()->over = &figure;
    auto* const text = number->GetInChildren<engine::TextMesh>();
    // The sign is dropped, as the font tells loss from gain. A miss keeps the text of its
    // template.
    if (text && value != 0) text->SetText(std::to_string(std::abs(value)));
    const engine::Vec2 start = figure.object().position().xy() + font->localPosition().xy() +
                               engine::Vec2{0, 0.3f * static_cast<float>(below)};
    number->SetPosition(start);
    engine::Tween::MoveTo(*number, start + engine::Vec2{0, 0.35f}, {.time = 1});
    number->SetLocalScale({1.5f, 1.5f});  // the number appears large and shrinks
    engine::Tween::ScaleTo(*number, {1, 1}, {.time = 0.25f});
    // The fade starts after 0.2 seconds and takes 0.8, so it ends together with the rise of one
    // second. Its end destroys the number, which empties the references that callers hold.
    if (text)
        engine::Tween::ValueTo(*number, 1.0f, 0.0f,
                               {.time = 0.8f,
                                .delay = 0.2f,
                                .easeType = engine::EaseType::easeInQuart,
                                .onUpdate = {text, [text](float alpha) { text->tint.a = alpha; }},
                                .onComplete = {text, [number] { number->Destroy(); }}});
    return number;
}

// ---- Effects on points

static engine::Ref<engine::Object> ShowNumber(const EffectPointsBase& effect, DamageType ofLoss,
                                              DamageType ofGain) {
    // Callers must have made sure that the target has a figure, as it is dereferenced unchecked.
    const UnitFigure& figure = *UnitFigure::Of(effect.targetUnitData());
    if (auto* const gauge = figure.object().GetInChildren<UnitGauge>(true)) gauge->ShowChange(effect);
    const int change = effect.toValue() - effect.fromValue();
    return DamageNumbers::Show(figure, change, change < 0 ? ofLoss : ofGain);
}

engine::Routine EffectPointsBase::Animate() {
    // Without a figure nothing is shown, but the base routine still runs.
    if (UnitFigure::Of(targetUnitData())) {
        if (resType() == EnumData::UnitResType::MP)
            ShowNumber(*this, DamageType::mpDamage, DamageType::mpRecover);
        else
            ShowNumber(*this, DamageType::epDamage, DamageType::epRecover);
    }
    co_await EffectBase::Animate();
}

// A struck unit looks at its attacker. Magic leaves no trace of a weapon.
static engine::Routine ShowStruck(UnitFigure* figure, const UnitData* attacker, EffectHP::Kind kind,
                                  std::string_view state) {
    // Set before the state is enqueued, so that the handler has the details when the animation's
    // events come. Without an attacker an empty look stands in.
    if (auto* const clips = figure->object().Get<UnitAnimationEventHandler>())
        clips->show = {.blow = {.attacker = attacker ? LookOf(attacker->userUnit()) : UnitLook(),
                                .isCritical = kind.isCritical},
                       .effectPostfix = kind.effectPostfix,
                       .isByMagic = kind.isArtificeAttack};
    figure->Enqueue(state);
    co_await figure->AwaitStates();
}

// Shows the change that was really made. A unit that had nothing left to lose isn't hurt again.
engine::Routine EffectHP::Animate() {
    UnitFigure* const figure = UnitFigure::Of(targetUnitData());
    const UnitData* const attacker = triggerUnitData();
    if (!figure) co_return;
    const int change = m_toValue - m_fromValue;
    // Healing a unit that is already full comes here as well: with a change of 0 and a delta of 20
    // it shows a miss rather than a struck unit.
    if (change > 0 || m_delta > 0) {
        figure->Enqueue("FsmStart");
        const auto number = ShowNumber(*this, DamageType::heal, DamageType::heal);
        // Waits until the number has destroyed itself. If none was shown, the wait ends at once.
        co_await engine::Until([number] { return !number; });
        co_return;
    }
    ShowNumber(*this, m_kind.damageType, m_kind.damageType);
    // From 10 points to 0 plays Damage. A change of 0 with a delta of 0 plays Block. A change of 0
    // with a delta of -30 ends here, after the number.
    if (!attacker || (change == 0 && m_delta != 0)) co_return;
    // The turn is recorded before the reaction plays, so that it precedes it.
    BattleRecorder::Manager::RecordTurnTowards(targetUnitData()->baseUnit(), *attacker);
    co_await ShowStruck(figure, attacker, m_kind, change < 0 ? "Damage" : "Block");
}

engine::Routine EffectHPByImpute::Animate() {
    if (apply()) co_await EffectHP::Animate();
}

// A unit that is only driven away hasn't been missed.
engine::Routine EffectChargeAtk::Animate() {
    if (fromValue() != toValue()) co_await EffectHP::Animate();
}

engine::Routine EffectCoin::Animate() {
    // The number is left to rise by itself; the routine doesn't wait for it.
    if (const UnitFigure* const figure = UnitFigure::Of(targetUnitData()))
        DamageNumbers::Show(*figure, m_delta, DamageType::gold);
    co_return;
}

engine::Routine EffectNoDamageHit::Animate() {
    if (UnitFigure* const figure = UnitFigure::Of(targetUnitData()))
        co_await ShowStruck(figure, triggerUnitData(), kind, "Damage");
}
