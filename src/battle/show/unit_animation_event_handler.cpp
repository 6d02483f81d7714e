#include "battle/show/unit_animation_event_handler.h"

#include "battle/time_controller.h"
#include "core/battle_zoom.h"
#include "core/client_const.h"
#include "core/running_script.h"
#include "core/sounds_lib.h"
#include "engine/camera.h"
#include "engine/log.h"
#include "engine/sound.h"
#include "engine/tween.h"
#include "ui/effects.h"

COMPONENT(UnitAnimationEventHandler)

void UnitAnimationEventHandler::OnEnabled() {
    auto* const animator = object().Get<kit2dSpriteAnimator>();
    if (!animator) return;
    animator->AnimationEventTriggered.Add({this, &UnitAnimationEventHandler::OnAnimationEventTriggered});
    animator->AnimationCompleted.Add({this, &UnitAnimationEventHandler::OnAnimationCompleted});
}
void UnitAnimationEventHandler::OnDisabled() {
    auto* const animator = object().Get<kit2dSpriteAnimator>();
    if (!animator) return;
    animator->AnimationEventTriggered.Remove({this, &UnitAnimationEventHandler::OnAnimationEventTriggered});
    animator->AnimationCompleted.Remove({this, &UnitAnimationEventHandler::OnAnimationCompleted});
    EndTime();
}
void UnitAnimationEventHandler::OnDestroyed() {
    EndZoom();
    EndTime();
}

void UnitAnimationEventHandler::OnAnimationEventTriggered(kit2dSpriteAnimator&, const ClipPtr& clip,
                                                          int frame) {
    const kit2dCustomTrigger& trigger = clip->GetFrame(frame).customTrigger;
    if (!trigger.commonTriggerID.empty()) NOT_BUILT("what clips of several units set off alike");
    ShowEffects(trigger);
    if (auto* const sprite = object().Get<engine::SpriteRenderer>(); sprite && trigger.SpriteColor.IsUse)
        sprite->color = trigger.SpriteColor.SpriteColor;
    LeadCamera(trigger, clip->name.find("Burning") == std::string::npos);
    if (trigger.TimeControl.IsUse && !runningScript.isFastForwardProcess) LeadTime(trigger.TimeControl.Speed);
    for (const auto* const sounds : {&trigger.AudioIDs, &trigger.AudioIDsAdded})
        for (const int id : *sounds) {
            bool isVoice = false;
            const auto sound = SoundsLib::GetResource(id, isVoice);
            if (sound) isVoice ? engine::SoundManager::PlayVoice(sound) : engine::SoundManager::PlaySE(sound);
        }
}

void UnitAnimationEventHandler::ShowEffects(const kit2dCustomTrigger& trigger) {
    const auto* const sprite = object().Get<engine::SpriteRenderer>();
    const float side = sprite && sprite->flipX ? -1.0f : 1.0f;
    for (const kit2dEffect& effect : trigger.EffectList) {
        if (effect.Name.empty()) continue;
        const engine::Vec2 place{side * effect.Position.x,
                                 effect.Position.y + ClientConst::UNIT_SPRITE_OFFSET.y};
        engine::Object* const shown = Util::ShowEffect(effect.Name, effect.Name, &object(), place);
        if (shown) shown->SetLocalScale({side, 1});
    }
}

void UnitAnimationEventHandler::LeadCamera(const kit2dCustomTrigger& trigger, bool givesBack) {
    engine::Camera* const camera = engine::Camera::Main();
    if (!camera) return;
    engine::Object& eye = camera->object();
    if (const kit2dCameraShake& shake = trigger.CameraShake;
        shake.IsUse && shake.Intensity > 0 && shake.Duration > 0)
        engine::Tween::ShakePosition(eye, {shake.Intensity, shake.Intensity}, {.time = shake.Duration});
    if (const kit2dCameraMove& move = trigger.CameraMove; move.IsUse && move.Amount != engine::Vec2())
        engine::Tween::MoveTo(eye, eye.position().xy() + move.Amount,
                              {.time = std::max(move.Duration, 0.0f)});

    const kit2dCameraZoom& zoom = trigger.CameraZoom;
    if (!zoom.IsUse || zoom.Ratio == 0) return;
    if (!std::exchange(m_zooms, true) && s_zoom.count++ == 0) s_zoom.before = camera->size();
    const float size =
        std::clamp(s_zoom.before / zoom.Ratio, Util::GetForceZoomInMax(), Util::GetZoomOutMax());
    if (zoom.Duration <= 0) {  // holds until another one ends
        camera->SetSize(size);
        return;
    }
    const auto finish = [this, givesBack] {
        if (givesBack) EndZoom();
    };
    engine::Tween::ValueTo(object(), camera->size(), size,
                           {.name = "zoom",
                            .time = zoom.Duration,
                            .easeType = engine::EaseType::easeOutExpo,
                            .onUpdate = {camera, &engine::Camera::SetSize},
                            .onComplete = {this, finish}});
}

void UnitAnimationEventHandler::LeadTime(float speed) {
    TimeController& clock = TimeController::instance();
    if (speed == clock.timeScale()) return;
    if (!std::exchange(m_leadsTime, true) && s_time.count++ == 0)
        s_time.before = std::max(clock.timeScale(), 1.0f);
    clock.SetTimeScale(speed);
}

void UnitAnimationEventHandler::OnAnimationCompleted(kit2dSpriteAnimator&, const ClipPtr&) { EndTime(); }

void UnitAnimationEventHandler::EndZoom() {
    if (!std::exchange(m_zooms, false) || --s_zoom.count > 0) return;
    if (engine::Camera* const camera = engine::Camera::Main()) camera->SetSize(s_zoom.before);
}
void UnitAnimationEventHandler::EndTime() {
    if (!std::exchange(m_leadsTime, false) || --s_time.count > 0) return;
    if (TimeController::hasInstance()) TimeController::instance().SetTimeScale(s_time.before);
}
