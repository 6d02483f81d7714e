/*
 * Writes the remaining time into the label at each UpdateTime, and starts the flicker and the
 * alarm at their thresholds. It keeps no clock of its own.
 */
#include "ui/widgets/remain_timer_effect.h"

#include "engine/device/sound.h"
#include "engine/objects/tween.h"
#include "ui/ui_label_localized.h"

COMPONENT(RemainTimerEffect)

void RemainTimerEffect::UpdateTime(int remainSec) {
    auto* const label = object().Get<UILabelLocalized>();
    auto* const alarm = object().Get<engine::AudioSource>();
    // The exchange keeps later calls from starting a second tween.
    if (remainSec <= 59 && !std::exchange(m_flickerStarted, true)) Flicker();
    if (remainSec <= 19 && alarm) alarm->Play();

    const int shown = std::max(0, remainSec);
    if (label) label->SetContext({"{0:00}:{1:00}", shown / 60 % 60, shown % 60});
    // 0 still shows 00:00; the time is up at the first negative value.
    if (remainSec >= 0) return;
    if (alarm) alarm->loop = false;
    engine::TakeAndCall(OnTimeUp);
}

void RemainTimerEffect::Flicker() {
    auto* const label = object().Get<UILabelLocalized>();
    if (!label) return;
    engine::Tween::ValueTo(object(), label->color(), engine::Color{1, 0, 0},
                           {.name = "RemainTimer",
                            .loopType = engine::LoopType::pingPong,
                            .onUpdate = {label, &UILabelLocalized::SetColor}});
}
