// Plays a sound whenever its object is shown. Unlike that of an AudioSource it goes on when the object is
// gone, such as a blow's that the struck one doesn't survive.
//     <PlaySoundBridge clip="Sound/SE/SE_Fire" delay="0.2"/>
// With playOnAwake="false" the clip is the sound of a tap on the object (CommonSounds), unless that is a
// disabled button.
#pragma once

#include "engine/device/sound.h"

class PlaySoundBridge : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    engine::AudioClipPtr clip;
    bool playOnAwake = true;
    bool loop = false;  // until the clip is stopped
    float delay = 0, volume = 1, pitch = 1;
    engine::SoundChannel channel = engine::SoundChannel::effect;  // or voice

    void Play() const;
    void OnEnabled() override {
        if (playOnAwake) Play();
    }

private:
    void OnClick();
};
