/*
 * Carries out the triggers that an animator reports from the frames of a unit's clips. Each
 * trigger is first completed from the common triggers and the current show, then its effects,
 * colour, camera changes, clock speed and sounds are applied in that order. Zoom and clock are
 * shared by all handlers through static counters: the first handler to change one stores the old
 * value, and the last to let go restores it. The clock is let go when a clip completes, but a zoom
 * when its own tween ends or the handler is destroyed.
 */
#include "battle/show/unit_animation_event_handler.h"

#include "battle/time_controller.h"
#include "core/battle/battle_zoom.h"
#include "core/battle/running_script.h"
#include "core/client_const.h"
#include "core/looks/sounds_lib.h"
#include "engine/device/sound.h"
#include "engine/drawing/camera.h"
#include "engine/log.h"
#include "engine/objects/tween.h"
#include "player/user_options.h"
#include "ui/effects.h"
#include "ui/widgets/heroes/hero_figure.h"

COMPONENT(UnitAnimationEventHandler)

namespace {

// An effect that stays as it is drawn, whichever way its unit faces.
class NonflipEffect : public engine::Component {
public:
    // A mere tag without data: ShowEffects asks whether an effect's object has it, and then leaves
    // the scale alone.
    static void Describe(engine::ComponentClass&) {}
};
COMPONENT(NonflipEffect)

}  // namespace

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
    // With the listeners gone, no completed clip can end the changed speed any more, so it has to
    // end here. A zoom isn't ended until its tween completes or OnDestroyed runs.
    EndTime();
}
void UnitAnimationEventHandler::OnDestroyed() {
    EndZoom();
    EndTime();
}

// "HandsUp" is the clip of several states.
kit2dCustomTrigger UnitAnimationEventHandler::TriggerAt(const kit2dSpriteAnimationClip& clip,
                                                        int frame) const {
    // This is a copy, so what is overridden below holds for this one show and doesn't alter the
    // clip.
    kit2dCustomTrigger trigger = clip.GetFrame(frame).customTrigger;
    if (trigger.commonTriggerID.empty()) return trigger;
    const std::string id(clip.name.starts_with("HandsUp") ? state : trigger.commonTriggerID);
    const auto* const figure = object().Get<HeroFigure>();
    trigger.OverrideValue(
        CommonTriggers::instance().GetCommonTriggers(figure ? figure->look() : UnitLook(), id, show.blow));
    // The caller compares this ID with "Burning_End", so it must be the one that was looked up.
    // For a "HandsUp" clip that is the state's name.
    trigger.commonTriggerID = id;
    for (kit2dEffect& effect : trigger.EffectList)
        effect.Name = kit2dCustomTrigger::GetOverridenDamageEffect(effect.Name, show.effectPostfix, id);
    // For a magic hit or block the trigger loses its effects and sounds, while its camera and
    // clock parts still apply. Frames without a common trigger have returned above and keep
    // everything.
    if (!show.isByMagic || (state != "Damage" && state != "Block")) return trigger;
    trigger.IgnoreEffectList();
    trigger.IgnoreSound();
    return trigger;
}

void UnitAnimationEventHandler::OnAnimationEventTriggered(kit2dSpriteAnimator&, const ClipPtr& clip,
                                                          int frame) {
    const kit2dCustomTrigger trigger = TriggerAt(*clip, frame);
    ShowEffects(trigger);
    if (auto* const sprite = object().Get<engine::SpriteRenderer>(); sprite && trigger.SpriteColor.IsUse)
        sprite->color = trigger.SpriteColor.SpriteColor;
    // A zoom from a clip with "Burning" in its name is not given back when its tween ends, so it
    // lasts into the clips that follow.
    LeadCamera(trigger, clip->name.find("Burning") == std::string::npos);
    // At the end of a critical blow the clock keeps its pace if the player has chosen the critical
    // speed.
    const bool keepsItsSpeed = show.blow.isCritical && trigger.commonTriggerID == "Burning_End" &&
                               UserOptions::instance().applyCriticalSpeed;
    if (trigger.TimeControl.IsUse && !runningScript.isFastForwardProcess && !keepsItsSpeed)
        LeadTime(trigger.TimeControl.Speed);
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
        // A unit that faces the other way mirrors the offset: an x of 0.5 becomes -0.5.
        const engine::Vec2 place{side * effect.Position.x,
                                 effect.Position.y + ClientConst::UNIT_SPRITE_OFFSET.y};
        // On a screen or a stage the effect lies over the figure, wherever that is shown.
        const bool isElsewhere = sprite && sprite->sortingLayer() != engine::Name("Character");
        // Effects shown on another layer get a pool name of their own, because the layer and order
        // set on their parts below would be wrong for a reuse on "Character".
        const std::string pool =
            isElsewhere ? effect.Name + " on " + sprite->sortingLayer().text() : effect.Name;
        engine::Object* const shown = Util::ShowEffect(pool, effect.Name, &object(), place);
        if (!shown) continue;
        // Set for both sides, not just for -1, since a reused effect may still have the scale of a
        // unit that faced the other way.
        if (!shown->Get<NonflipEffect>()) shown->SetLocalScale({side, 1});
        if (isElsewhere)
            for (auto* const part : shown->GetAllInChildren<engine::Drawable>(true)) {
                part->SetSortingLayer(sprite->sortingLayer());
                part->SetOrder(sprite->order() + 1);
            }
    }
}

void UnitAnimationEventHandler::LeadCamera(const kit2dCustomTrigger& trigger, bool givesBack) {
    engine::Camera* const camera = engine::Camera::Main();
    if (!camera) return;
    engine::Object& eye = camera->object();
    if (const kit2dCameraShake& shake = trigger.CameraShake;
        shake.IsUse && shake.Intensity > 0 && shake.Duration > 0)
        engine::Tween::ShakePosition(eye, {shake.Intensity, shake.Intensity},
                                     {.name = m_cameraTween, .time = shake.Duration});
    if (const kit2dCameraMove& move = trigger.CameraMove; move.IsUse && move.Amount != engine::Vec2())
        engine::Tween::MoveTo(eye, eye.position().xy() + move.Amount,
                              {.name = m_cameraTween, .time = std::max(move.Duration, 0.0f)});

    const kit2dCameraZoom& zoom = trigger.CameraZoom;
    if (!zoom.IsUse || zoom.Ratio == 0) return;
    // A handler counts once, however many zooms it starts. Only the first of all handlers stores
    // the size, as later ones would store one that is already zoomed.
    if (!std::exchange(m_zooms, true) && s_zoom.count++ == 0) s_zoom.before = camera->size();
    // Ratios refer to the stored size, not the current one, so zooms don't multiply: from a size
    // of 6, a ratio of 1.5 gives 4, and a ratio of 2 after it gives 3. The limits apply
    // afterwards.
    const float size =
        std::clamp(s_zoom.before / zoom.Ratio, Util::GetForceZoomInMax(), Util::GetZoomOutMax());
    if (zoom.Duration <= 0) {  // this zoom holds until another one ends
        camera->SetSize(size);
        return;
    }
    const auto finish = [this, givesBack] {
        if (givesBack) EndZoom();
    };
    // The tween belongs to the unit's object, not to the camera's, so ReleaseCamera doesn't stop
    // it when the clip completes.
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
    // At least 1 is stored, so a clock that was already slowed to 0.5 comes back at normal speed.
    if (!std::exchange(m_leadsTime, true) && s_time.count++ == 0)
        s_time.before = std::max(clock.timeScale(), 1.0f);
    clock.SetTimeScale(speed);
}

void UnitAnimationEventHandler::OnAnimationCompleted(kit2dSpriteAnimator&, const ClipPtr&) {
    ReleaseCamera();
    EndTime();
}
// The camera stays where it has come to.
void UnitAnimationEventHandler::ReleaseCamera() const {
    if (engine::Camera* const camera = engine::Camera::Main())
        engine::Tween::StopByName(camera->object(), m_cameraTween);
}

void UnitAnimationEventHandler::EndZoom() {
    // The order matters: a handler that doesn't zoom returns before the count is touched, so
    // repeated calls do no harm. With two zooming, the first call lowers the count to 1 and leaves
    // the camera alone; the second restores it.
    if (!std::exchange(m_zooms, false) || --s_zoom.count > 0) return;
    if (engine::Camera* const camera = engine::Camera::Main()) camera->SetSize(s_zoom.before);
}
void UnitAnimationEventHandler::EndTime() {
    if (!std::exchange(m_leadsTime, false) || --s_time.count > 0) return;
    if (TimeController::hasInstance()) TimeController::instance().SetTimeScale(s_time.before);
}
