/*
 * Plays the clip when the object is enabled or when it is tapped, as playOnAwake decides. The
 * first way passes all sound settings to SoundManager, the second hands only the clip to
 * CommonSounds.
 */
#include "core/looks/play_sound_bridge.h"

#include "core/looks/common_sounds.h"
#include "engine/widgets/button.h"

COMPONENT(PlaySoundBridge)

void PlaySoundBridge::Describe(engine::ComponentClass& type) {
    type.Field("clip", &PlaySoundBridge::clip);
    type.Field("playOnAwake", &PlaySoundBridge::playOnAwake);
    type.Field("loop", &PlaySoundBridge::loop);
    type.Field("delay", &PlaySoundBridge::delay);
    type.Field("volume", &PlaySoundBridge::volume);
    type.Field("pitch", &PlaySoundBridge::pitch);
    type.Field("channel", &PlaySoundBridge::channel);
    type.Operation("OnClick", &PlaySoundBridge::OnClick);
}

void PlaySoundBridge::Play() const {
    using engine::SoundManager;
    // Any channel other than voice is played as an effect.
    if (channel == engine::SoundChannel::voice)
        SoundManager::PlayVoice(clip, loop, delay, volume, pitch);
    else
        SoundManager::PlaySE(clip, loop, delay, volume, pitch);
}

void PlaySoundBridge::OnClick() {
    const auto* const button = object().Get<engine::Button>();
    // An object without a button sounds at each tap.
    if (!playOnAwake && (!button || button->IsActive())) CommonSounds::instance().Play(clip);
}
