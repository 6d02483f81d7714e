// Background music: one track at a time, each fading into the next.
#pragma once

#include "core/singleton.h"
#include "engine/device/sound.h"

class BGMPlayer : public Singleton<BGMPlayer> {
public:
    static constexpr float fadeTime = 2;  // seconds of real time

    // Fades the track in while the one before fades out. Nothing happens without a clip.
    void Play(const engine::AudioClipPtr& audioClip, bool loop);
    void Stop();  // fades the track out
    void StopImmediately();

    // Volume and mute hold for the current track and later ones, not for a track that is fading out.
    void MuteMusic(bool mute);
    void SetVolume(float volume);

    // None while no music plays.
    engine::AudioSource* playingBgm() const { return m_playingBgm; }

private:
    engine::Routine FadeIn(engine::Ref<engine::AudioSource> source);
    engine::Routine FadeOut(engine::Ref<engine::AudioSource> source);

    bool m_mute = false;
    float m_volume = 1;
    engine::Ref<engine::AudioSource> m_playingBgm;
};

// Starts a track ("Sound/BGM/{bgmName}") when its object starts.
class PlayBgmOnStart : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

    std::string bgmName;
    bool loop = false;
};
