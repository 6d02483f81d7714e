/*
 * Gives each track an AudioSource of its own, so that two can sound together while one fades into
 * the other. m_playingBgm marks the current source; Play and Stop change it, and the fade routines
 * run beside them frame by frame. A source that is no longer current belongs to its FadeOut, which
 * destroys it at the end.
 */
#include "core/looks/bgm_player.h"

#include "core/looks/sounds_lib.h"
#include "engine/application.h"

using namespace engine;

void BGMPlayer::Play(const AudioClipPtr& audioClip, bool loop) {
    if (!audioClip) return;
    // Must come before m_playingBgm is set below, or the new track would be the one to fade out.
    Stop();
    AudioSource* const source = object().Add<AudioSource>();
    source->clip = audioClip;
    source->loop = loop;
    source->SetMute(m_mute);
    source->SetVolume(0);
    source->Play();
    m_playingBgm = source;
    StartRoutine(FadeIn(source));
}

void BGMPlayer::Stop() {
    // Clearing the member at once also ends a FadeIn still running on this source, so the two
    // fades never both set its volume.
    if (m_playingBgm) StartRoutine(FadeOut(std::exchange(m_playingBgm, nullptr)));
}

void BGMPlayer::StopImmediately() {
    if (AudioSource* const source = std::exchange(m_playingBgm, nullptr)) source->DestroyNow();
}

void BGMPlayer::MuteMusic(bool mute) {
    m_mute = mute;
    if (m_playingBgm) m_playingBgm->SetMute(mute);
}

void BGMPlayer::SetVolume(float volume) {
    m_volume = volume;
    if (m_playingBgm) m_playingBgm->SetVolume(volume);
}

Routine BGMPlayer::FadeIn(Ref<AudioSource> source) {
    for (float t = 0; t < fadeTime && source && source == m_playingBgm;) {
        co_await NextFrame();
        t = std::min(t + Application::instance().time().unscaledDelta, fadeTime);
        // Checked again because the track may have been stopped or destroyed during the wait. With
        // m_volume 0.8, half a second of the 2 gives 0.8 * 0.5 / 2 = 0.2.
        if (source && source == m_playingBgm) source->SetVolume(m_volume * t / fadeTime);
    }
}

Routine BGMPlayer::FadeOut(Ref<AudioSource> source) {
    // Starts from the volume reached so far, so a track stopped in the middle of its fade-in does
    // not jump louder.
    const float volume = source->volume();
    for (float t = 0; t < fadeTime;) {
        co_await NextFrame();
        t = std::min(t + Application::instance().time().unscaledDelta, fadeTime);
        if (source) source->SetVolume(volume * (1 - t / fadeTime));
    }
    if (source) source->DestroyNow();
}

void PlayBgmOnStart::Describe(ComponentClass& type) {
    type.Field("bgmName", &PlayBgmOnStart::bgmName);
    type.Field("loop", &PlayBgmOnStart::loop);
}
COMPONENT(PlayBgmOnStart)

void PlayBgmOnStart::OnStarted() {
    BGMPlayer::instance().Play(SoundsLib::GetAudioClip("BGM/" + bgmName), loop);
}
