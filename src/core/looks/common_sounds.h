// Sounds that many parts of the game share.
#pragma once

#include "core/singleton.h"
#include "engine/device/sound.h"

// The sounds of every screen: a button's tap, a popup's opening, a payment. Of those at one time the last is
// heard, and none when another effect begins meanwhile, so that a screen with a sound of its own needs no
// care.
class CommonSounds : public Singleton<CommonSounds> {
public:
    static void Describe(engine::ComponentClass&) {}
    void Play(const engine::AudioClipPtr& clip) { Play(clip, 2); }
    // Is heard rather than the popup that shows what was paid for.
    void PlayPayment();

    // Plays what is heard many times in a row, such as steps and blows, each time at another pitch.
    static void PlayVaried(const engine::AudioClipPtr& clip);

private:
    void Play(const engine::AudioClipPtr& clip, int frames);
    engine::Routine PlayUnlessOthers();

    engine::AudioClipPtr m_clip;
    int m_framesLeft = 0;  // for others to begin in
    int m_effectsBefore = 0;
    engine::RoutineHandle m_waiting;
};
