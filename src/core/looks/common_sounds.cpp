#include "core/looks/common_sounds.h"

COMPONENT(CommonSounds)

using engine::SoundManager;

void CommonSounds::Play(const engine::AudioClipPtr& clip) {
    m_clip = clip;
    if (m_waiting.IsRunning()) return;
    m_effectsBefore = SoundManager::countOfEffects();
    m_waiting = StartRoutine(PlayUnlessOthers());
}
engine::Routine CommonSounds::PlayUnlessOthers() {
    co_await engine::NextFrame();
    if (SoundManager::countOfEffects() == m_effectsBefore) SoundManager::PlaySE(m_clip);
}

void CommonSounds::PlayVaried(const engine::AudioClipPtr& clip) {
    constexpr float pitches[] = {1, 0.94f, 1.06f};
    static std::size_t next = 0;  // no random source, which replays count on
    SoundManager::PlaySE(clip, false, 0, 1, pitches[next++ % std::size(pitches)]);
}
