#include "core/looks/play_sound_bridge.h"

COMPONENT(PlaySoundBridge)

void PlaySoundBridge::Describe(engine::ComponentClass& type) {
    type.Field("clip", &PlaySoundBridge::clip);
    type.Field("playOnAwake", &PlaySoundBridge::playOnAwake);
    type.Field("loop", &PlaySoundBridge::loop);
    type.Field("delay", &PlaySoundBridge::delay);
    type.Field("volume", &PlaySoundBridge::volume);
    type.Field("pitch", &PlaySoundBridge::pitch);
    type.Field("channel", &PlaySoundBridge::channel);
}

void PlaySoundBridge::Play() const {
    using engine::SoundManager;
    if (channel == engine::SoundChannel::voice)
        SoundManager::PlayVoice(clip, loop, delay, volume, pitch);
    else
        SoundManager::PlaySE(clip, loop, delay, volume, pitch);
}
