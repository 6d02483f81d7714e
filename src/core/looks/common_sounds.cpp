/*
 * Holds a shared sound back for some frames and plays it only if no other effect has begun by
 * then. One routine does the waiting, and Play may change its clip and its frames through the
 * members while it runs.
 */
#include "core/looks/common_sounds.h"

#include "core/looks/sounds_lib.h"

COMPONENT(CommonSounds)

using engine::SoundManager;

void CommonSounds::PlayPayment() {
    constexpr int frames = 6;  // whoever has waited for the server's reply goes on within these
    Play(SoundsLib::m_audioclip_cash_buy14(), frames);
}
void CommonSounds::Play(const engine::AudioClipPtr& clip, int frames) {
    const bool isWaiting = m_waiting.IsRunning();
    // A payment with 5 frames left is not displaced by a popup's 2.
    if (isWaiting && frames <= m_framesLeft) return;
    m_clip = clip;
    m_framesLeft = frames;
    // The running routine reads the new clip and frames itself; m_effectsBefore stays as it was
    // when the wait began.
    if (isWaiting) return;
    m_effectsBefore = SoundManager::countOfEffects();
    m_waiting = StartRoutine(PlayUnlessOthers());
}
engine::Routine CommonSounds::PlayUnlessOthers() {
    while (m_framesLeft-- > 0) co_await engine::NextFrame();
    if (SoundManager::countOfEffects() == m_effectsBefore) SoundManager::PlaySE(m_clip);
}

void CommonSounds::PlayVaried(const engine::AudioClipPtr& clip) {
    constexpr float pitches[] = {1, 0.94f, 1.06f};
    // One counter for all clips, so the pitches take turns across different sounds too.
    static std::size_t next = 0;  // no random source, which replays count on
    SoundManager::PlaySE(clip, false, 0, 1, pitches[next++ % std::size(pitches)]);
}
