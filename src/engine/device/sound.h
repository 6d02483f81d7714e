// Sounds: clips out of files, sources that play them, and a volume for music, effects and voices.
//
//     SoundManager::PlaySE(SoundManager::Load("Sound/SE/SE_Select"));
//
// A sound that is missing is a legal answer: it is told once in the log, and playing it does nothing. Where
// there is no sound device everything takes its time as if there were one.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/objects/object.h"

namespace engine {

class Mixer;
class Resources;
struct Sound;
struct StreamedSound;

// A sound in memory.
class AudioClip {
public:
    struct Samples;

    AudioClip(std::string_view path, std::string file);
    ~AudioClip();

    const std::string& name() const { return m_name; }  // "Track17" of "Sound/BGM/Track17"
    bool IsReady() const;                               // long clips are read while the game goes on
    float length() const;                               // in seconds, once the clip is ready

private:
    friend class Mixer;
    std::string m_name;
    std::unique_ptr<Samples> m_samples;
};
using AudioClipPtr = std::shared_ptr<const AudioClip>;
bool ReadField(Object& owner, std::string_view path, AudioClipPtr& clip);

// The channel whose volume counts beside the source's own.
enum class SoundChannel { none, music, effect, voice };
bool ReadField(Object& owner, std::string_view text, SoundChannel& channel);  // reads the channel's name

// Plays one clip at a time. In a template it plays when its object is shown:
//     <AudioSource clip="Sound/SE/SE_Text" loop="true" volume="0.5"/>
class AudioSource : public Component {
public:
    static void Describe(ComponentClass& type);

    AudioClipPtr clip;
    bool loop = false;
    float pitch = 1;  // 2 is an octave up, in half the time
    bool playOnAwake = true;
    SoundChannel channel = SoundChannel::none;

    float volume() const { return m_volume; }
    void SetVolume(float volume);
    bool mute() const { return m_mute; }
    void SetMute(bool mute);

    void Play() { Play(0); }
    void Play(float delay, float position = 0);  // after so many seconds; a playing source starts anew
    void Stop();
    bool IsPlaying() const;
    float position() const;  // seconds into the clip

    void OnEnabled() final;
    void OnDisabled() final { Stop(); }

private:
    void ApplyVolume();

    float m_volume = 1;
    bool m_mute = false;
    std::shared_ptr<Sound> m_sound;  // shared with the sound device
    double m_startedAt = 0;          // when the clip's first moment was played, in real time
};

// Sound that is made while it plays, such as a film's. It falls silent with its owner.
class SoundStream {
public:
    static constexpr int rate = 44100;

    explicit SoundStream(SoundChannel channel);
    ~SoundStream();
    SoundStream(const SoundStream&) = delete;

    // Adds the samples that follow, left and right in turn. Samples that come too late are left out, so that
    // the sound keeps up with the picture.
    void Add(std::span<const std::int16_t> samples);

private:
    std::shared_ptr<StreamedSound> m_sound;
};

class SoundManager {
public:
    static constexpr std::initializer_list<std::string_view> endings = {".ogg", ".wav", ".mp3"};
    // The clip of the sound file at that path, read once.
    static AudioClipPtr Load(std::string_view path);
    static void ReleaseUnused();

    // Plays a clip on a free source and gives the source, which later clips use again: compare its clip
    // before using it later. None without a clip.
    static AudioSource* PlaySE(const AudioClipPtr& clip, bool loop = false, float delay = 0, float volume = 1,
                               float pitch = 1);
    static AudioSource* PlayVoice(const AudioClipPtr& clip, bool loop = false, float delay = 0,
                                  float volume = 1, float pitch = 1);
    static void StopSE(const AudioClipPtr& clip);  // stops the clip on all sources
    static int countOfEffects();                   // how many times PlaySE has played a clip

    static void SetVolume(SoundChannel channel, float volume);
    static void SetMute(SoundChannel channel, bool mute);

    explicit SoundManager(const Resources& resources);
    ~SoundManager();

private:
    friend class AudioSource;
    friend class SoundStream;
    AudioSource* PlayOnce(SoundChannel channel, const AudioClipPtr& clip, bool loop, float delay,
                          float volume, float pitch);

    const Resources& m_resources;
    std::unique_ptr<Mixer> m_mixer;
    std::unordered_map<std::string, AudioClipPtr> m_clips;
    Ref<Object> m_player;  // carries the sources of PlaySE and PlayVoice
    int m_countOfEffects = 0;
};

}  // namespace engine
