/*
 * Plays short appearance animations by changing the alpha, position or scale of the object that
 * carries the component. OnCreated sets the first look itself and starts tweens, which call the
 * update methods with a running value. The completion callback of the tween that ends last
 * destroys the component.
 */
#include "ui/appear_effects.h"

#include "engine/objects/tween.h"
#include "engine/widgets/widget.h"

using engine::EaseType;
using engine::Tween;

COMPONENT(AppearAdviserEffect)
COMPONENT(AppearAdviserTextEffect)
COMPONENT(AppearUnitPromotionPanelEffect)

static void SetAlpha(const engine::Object& object, float alpha) {
    if (auto* const widget = object.Get<engine::Widget>()) widget->SetAlpha(alpha);
}

void AppearAdviserEffect::OnCreated() {
    // The starting look is set by hand, so the object isn't seen finished before the tween's first
    // update.
    OnAdviserAppearUpdate(0);
    Tween::ValueTo(object(), 0.0f, 1.0f,
                   {.name = "AdviserAppearAnim",
                    .time = 0.5f,
                    .easeType = EaseType::easeOutCubic,
                    .onUpdate = {this, &AppearAdviserEffect::OnAdviserAppearUpdate},
                    .onComplete = {this, &AppearAdviserEffect::Destroy}});
}
void AppearAdviserEffect::OnAdviserAppearUpdate(float shown) {
    constexpr float from = 805, to = 462;
    SetAlpha(object(), shown);
    // Moves x and keeps y: at shown = 0.5, x is 805 - 343 * 0.5 = 633.5.
    object().SetLocalPosition({from + (to - from) * shown, object().localPosition().y});
}

void AppearAdviserTextEffect::OnCreated() {
    constexpr float line = 0.04f;
    OnAdviserTextAppearUpdate(0);
    OnAdviserTextAppearUpdate2(0);
    Tween::ValueTo(object(), 0.0f, 1.0f,
                   {.name = "AdviserTextAppearAnim",
                    .time = 0.5f,
                    .onUpdate = {this, &AppearAdviserTextEffect::OnAdviserTextAppearUpdate}});
    Tween::ValueTo(object(), 0.0f, 1.0f,
                   {.name = "AdviserTextAppearAnim2",
                    .time = 0.3f,
                    .onUpdate = {this, &AppearAdviserTextEffect::OnAdviserTextAppearUpdate2}});
    // Waits 0.3 seconds until the width is full, then opens the height from the same 0.04 at which
    // the line was drawn, so nothing jumps. It ends at 0.6 seconds, after the fade's 0.5, so the
    // clean-up hangs on this tween.
    Tween::ValueTo(object(), line, 1.0f,
                   {.name = "AdviserTextAppearAnim3",
                    .time = 0.3f,
                    .delay = 0.3f,
                    .onUpdate = {this, &AppearAdviserTextEffect::OnAdviserTextAppearUpdate3},
                    .onComplete = {this, &AppearAdviserTextEffect::OnAdviserTextAppearAnimCompleted3}});
}
void AppearAdviserTextEffect::OnAdviserTextAppearUpdate(float shown) { SetAlpha(object(), shown); }
void AppearAdviserTextEffect::OnAdviserTextAppearUpdate2(float width) {
    object().SetLocalScale({width, 0.04f});
}
void AppearAdviserTextEffect::OnAdviserTextAppearUpdate3(float height) {
    object().SetLocalScale({1, height});
}
void AppearAdviserTextEffect::OnAdviserTextAppearAnimCompleted3() {
    // Full alpha and scale are set outright, so the final look doesn't depend on the tweens' last
    // values.
    SetAlpha(object(), 1);
    object().SetLocalScale({1, 1});
    Destroy();
}

void AppearUnitPromotionPanelEffect::OnCreated() {
    OnUnitPromotionPanelAppearUpdate(0);
    Tween::ValueTo(object(), 0.0f, 1.0f,
                   {.name = "UnitPromotionPanelAppearAnim",
                    .time = 0.3f,
                    .onUpdate = {this, &AppearUnitPromotionPanelEffect::OnUnitPromotionPanelAppearUpdate},
                    .onComplete = {this, &AppearUnitPromotionPanelEffect::Destroy}});
}
