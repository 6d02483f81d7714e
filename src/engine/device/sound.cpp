/*
 * Decodes sound files into 16-bit stereo frames and adds up what is playing for the sound device.
 * An AudioSource or SoundStream shares a small record with the Mixer; the device's thread calls
 * Fill, which walks the records under m_lock, while volumes and stop marks cross over as atomics.
 * SoundManager keeps the clips by path, opens the device before the first is decoded, and plays
 * one-shot sounds on sources that it uses again.
 */
#include "engine/device/sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <atomic>
#include <mutex>

#include "engine/application.h"
#include "engine/background.h"
#include "engine/files/resources.h"
#include "engine/log.h"

namespace engine {
namespace {

constexpr int rate = SoundStream::rate;
constexpr std::size_t longFile = 50'000;  // in bytes: reading longer files at once would hold up the picture

struct Frame {
    std::int16_t left, right;
};
using Frames = std::vector<Frame>;

Frames Decode(const std::string& name, const std::string& file) {
    // SDL_mixer converts the file to the format of the open device, which Open fixes at 16-bit
    // stereo, so the bytes can be read as Frames. A file that can't be decoded gives no frames,
    // and its sound ends as soon as it plays.
    Mix_Chunk* const chunk =
        Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
    if (!chunk) {
        LogWarning("sound " + name + " can't be read: " + Mix_GetError());
        return {};
    }
    Frames frames(chunk->alen / sizeof(Frame));
    if (!frames.empty()) std::memcpy(frames.data(), chunk->abuf, frames.size() * sizeof(Frame));
    Mix_FreeChunk(chunk);
    return frames;
}

}  // namespace

struct AudioClip::Samples {
    std::shared_future<Frames> frames;
};

// One playing of a clip. The sound device's thread reads it; what the game changes meanwhile is atomic.
struct Sound {
    AudioClipPtr clip;
    SoundChannel channel;
    bool loop;
    double step;      // frames of the clip for each frame of the device
    double position;  // in frames; before zero while it is delayed
    std::atomic<float> volume = 1;
    std::atomic<bool> isStopped = false, isOver = false;
    float shownVolume = -1;  // the volume that was played last
};

// A sound that is made while it plays; guarded by the mixer's lock.
struct StreamedSound {
    SoundChannel channel;
    Frames frames;
    std::size_t next = 0;  // the chunk that is due; it may not have come yet
};

// The mixer adds up all playing sounds. SDL_mixer reads the files and drives the device; its own channels
// know neither pitch nor position, and its music plays one piece at a time.
class Mixer {
public:
    ~Mixer() {
        if (!m_isOpen) return;
        // Unhooked first, so that the device's thread can't call Fill on a mixer that is being
        // destroyed.
        Mix_HookMusic(nullptr, nullptr);
        Mix_CloseAudio();
        Mix_Quit();
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }

    // Files can only be read for a device that is open.
    void EnsureOpen() {
        if (m_isOpen) return;
        // Set before trying, so that a failure isn't repeated for each clip.
        m_isOpen = true;
        if (!Open()) {
            LogInfo(std::string("no sound: ") + Mix_GetError());
            // The dummy driver takes sound and drops it, so that files can still be decoded and
            // sounds run to their end.
            SDL_SetHint(SDL_HINT_AUDIODRIVER, "dummy");
            if (!Open()) LogWarning(std::string("no sound at all: ") + Mix_GetError());
        }
        Mix_Init(MIX_INIT_OGG | MIX_INIT_MP3);
        Mix_HookMusic(&Mixer::Fill, this);
    }

    void Add(std::shared_ptr<Sound> sound) {
        // Called before the lock is taken, since it locks the same mutex, which one thread must
        // not lock twice.
        ForgetEnded();
        const std::lock_guard lock(m_lock);
        m_sounds.push_back(std::move(sound));
    }
    void Add(std::shared_ptr<StreamedSound> stream) {
        const std::lock_guard lock(m_lock);
        m_streams.push_back(std::move(stream));
    }
    void Remove(const std::shared_ptr<StreamedSound>& stream) {
        const std::lock_guard lock(m_lock);
        std::erase(m_streams, stream);
    }
    void Continue(StreamedSound& stream, std::span<const std::int16_t> samples) {
        const std::lock_guard lock(m_lock);
        // The due frame may lie past the stored ones. With 800 frames and next at 1000, all 800 go
        // and next becomes 200, so the first 200 new frames are skipped as too late. With next at
        // 300, the other 500 stay and next becomes 0.
        const std::size_t heard = std::min(stream.next, stream.frames.size());
        stream.frames.erase(stream.frames.begin(),
                            stream.frames.begin() + static_cast<std::ptrdiff_t>(heard));
        stream.next -= heard;
        for (std::size_t i = 0; i + 1 < samples.size(); i += 2)
            stream.frames.push_back({samples[i], samples[i + 1]});
    }
    // Ended sounds are freed here, not in the device's thread, which must not wait for memory.
    void ForgetEnded() {
        const std::lock_guard lock(m_lock);
        std::erase_if(m_sounds, [](const auto& sound) { return sound->isOver.load(); });
    }

    struct Channel {
        std::atomic<float> volume = 1;
        std::atomic<bool> isMuted = false;
    };
    Channel channels[4];

private:
    static bool Open() {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
        // The last 0 allows no other format, so SDL converts for the device and Frame fits
        // whatever it uses. A buffer of 1024 frames lasts about 23 ms.
        if (Mix_OpenAudioDevice(rate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0) return true;
        SDL_QuitSubSystem(SDL_INIT_AUDIO);  // else the next try would use the same driver
        return false;
    }

    static void Fill(void* self, Uint8* stream, int length) {
        static_cast<Mixer*>(self)->Mix({reinterpret_cast<Frame*>(stream), length / sizeof(Frame)});
    }

    void Mix(std::span<Frame> out) {
        const std::lock_guard lock(m_lock);
        // Added up as floats and cut to 16 bits only at the end: 30000 + 10000 becomes 32767
        // instead of wrapping round to a negative number.
        m_sum.assign(out.size() * 2, 0);
        for (const auto& sound : m_sounds)
            if (!sound->isOver) Mix(*sound);
        for (const auto& stream : m_streams) Mix(*stream);
        const auto limited = [](float sample) {
            return static_cast<std::int16_t>(std::clamp(sample, -32768.f, 32767.f));
        };
        for (std::size_t i = 0; i < out.size(); ++i)
            out[i] = {limited(m_sum[i * 2]), limited(m_sum[i * 2 + 1])};
    }

    void Mix(Sound& sound) {
        // A sound whose clip is still being decoded keeps its place, delay included; the device's
        // thread must not wait for it.
        if (!sound.clip->IsReady()) return;
        const Frames& frames = sound.clip->m_samples->frames.get();
        const Channel& channel = channels[static_cast<int>(sound.channel)];
        const bool isEnding = sound.isStopped;
        const float volume = isEnding || channel.isMuted ? 0 : sound.volume * channel.volume;
        // A volume that jumps can be heard as a click.
        float now = sound.shownVolume < 0 ? volume : sound.shownVolume;
        const std::size_t count = m_sum.size() / 2;
        // From 0.2 to 1 over 1024 frames the volume grows by about 0.0008 a frame. A new sound
        // begins directly at its set volume; a stopped one glides to 0 within this buffer and is
        // over after it.
        const float change = (volume - now) / static_cast<float>(count);
        const auto end = static_cast<double>(frames.size());
        for (std::size_t i = 0; i < count; ++i, now += change, sound.position += sound.step) {
            if (sound.position < 0) continue;
            if (sound.position >= end) {
                if (!sound.loop || frames.empty()) {
                    sound.isOver = true;
                    return;
                }
                // Keeps the fraction, so that the loop closes evenly: with 1000 frames, 1000.5
                // becomes 0.5.
                sound.position = std::fmod(sound.position, end);
            }
            const auto place = static_cast<std::size_t>(sound.position);
            const Frame& a = frames[place];
            // At position 10.25 the result is three quarters of frame 10 and one quarter of frame
            // 11. After the last frame comes the first one in a loop, else the last again.
            const Frame& b = frames[place + 1 < frames.size() ? place + 1 : sound.loop ? 0 : place];
            const auto rest = static_cast<float>(sound.position - static_cast<double>(place));
            m_sum[i * 2] += Lerp<float>(a.left, b.left, rest) * now;
            m_sum[i * 2 + 1] += Lerp<float>(a.right, b.right, rest) * now;
        }
        sound.shownVolume = volume;
        if (isEnding) sound.isOver = true;
    }

    void Mix(StreamedSound& stream) {
        if (stream.frames.empty()) return;  // the stream hasn't begun
        const Channel& channel = channels[static_cast<int>(stream.channel)];
        const float volume = channel.isMuted ? 0 : channel.volume.load();
        // The count moves on even when no frames are left; Continue learns from it how many of the
        // next samples come too late.
        for (std::size_t i = 0; i < m_sum.size(); i += 2, ++stream.next) {
            if (stream.next >= stream.frames.size()) continue;
            m_sum[i] += stream.frames[stream.next].left * volume;
            m_sum[i + 1] += stream.frames[stream.next].right * volume;
        }
    }

    bool m_isOpen = false;
    std::mutex m_lock;
    std::vector<std::shared_ptr<Sound>> m_sounds;
    std::vector<std::shared_ptr<StreamedSound>> m_streams;
    std::vector<float> m_sum;
};

// ---- Clips

AudioClip::AudioClip(std::string_view path, std::string file)
    : m_name(path.substr(path.rfind('/') + 1)), m_samples(std::make_unique<Samples>()) {
    const bool isLong = file.size() > longFile;
    auto decode = [name = m_name, file = std::move(file)] { return Decode(name, file); };
    m_samples->frames =
        isLong ? Begin(std::move(decode)) : std::async(std::launch::deferred, std::move(decode));
    // A deferred task runs inside this wait, on the calling thread. Without it IsReady would stay
    // false, since asking with a time limit doesn't start such a task.
    if (!isLong) m_samples->frames.wait();
}
AudioClip::~AudioClip() = default;

bool AudioClip::IsReady() const {
    return m_samples->frames.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}
float AudioClip::length() const { return static_cast<float>(m_samples->frames.get().size()) / rate; }

bool ReadField(Object&, std::string_view path, AudioClipPtr& clip) {
    clip = SoundManager::Load(path);
    return true;  // the missing file was logged before
}

// ---- Sources

bool ReadField(Object&, std::string_view text, SoundChannel& channel) {
    return ReadNamed(text, {"none", "music", "effect", "voice"}, channel);
}

void AudioSource::Describe(ComponentClass& type) {
    type.Field("clip", &AudioSource::clip);
    type.Field("loop", &AudioSource::loop);
    type.Field("pitch", &AudioSource::pitch);
    type.Field("playOnAwake", &AudioSource::playOnAwake);
    type.Field("channel", &AudioSource::channel);
    type.Field("volume", &AudioSource::volume, &AudioSource::SetVolume);
    type.Field("mute", &AudioSource::mute, &AudioSource::SetMute);
    type.Operation("Play", static_cast<void (AudioSource::*)()>(&AudioSource::Play));
    type.Operation("Stop", &AudioSource::Stop);
}
COMPONENT(AudioSource)

void AudioSource::OnEnabled() {
    if (playOnAwake) Play();
}

void AudioSource::Play(float delay, float position) {
    // The old Sound fades out by itself while a new one starts. Loop, pitch and channel are copied
    // into the new one, so changing these fields has no effect before the next Play.
    Stop();
    if (!clip) return;
    m_sound = std::make_shared<Sound>();
    m_sound->clip = clip;
    m_sound->channel = channel;
    m_sound->loop = loop;
    // With a pitch of 0 or less the sound would never reach its end, and the division below needs
    // a step above zero.
    m_sound->step = std::max(pitch, 0.01f);
    // Counted in frames of the clip: a delay of half a second at pitch 2 is -44100, passed at 2
    // for each device frame, which takes 22050 of them.
    m_sound->position = delay > 0 ? -delay * rate * m_sound->step : position * rate;
    // Set back so that position() comes out right: starting 3 seconds in, with pitch 2 at time 10,
    // gives 8.5, and (10 - 8.5) * 2 = 3.
    m_startedAt = Application::instance().time().sinceStart + delay - position / m_sound->step;
    // Must come before Add, since from then on the device's thread reads the volume and begins
    // with it at once.
    ApplyVolume();
    Application::instance().sounds().m_mixer->Add(m_sound);
}

void AudioSource::Stop() {
    if (m_sound) m_sound->isStopped = true;
    m_sound = nullptr;
}

// The application's clock tells the time, so that a test that steps frames hears sounds end in time.
bool AudioSource::IsPlaying() const {
    if (!m_sound) return false;
    // Asked first, since length() would hold up the game until a long clip is decoded.
    if (m_sound->loop || !m_sound->clip->IsReady()) return true;
    return position() < m_sound->clip->length();
}

float AudioSource::position() const {
    if (!m_sound) return 0;
    const double passed = Application::instance().time().sinceStart - m_startedAt;
    // The time passed is negative while the delay runs, hence the 0. Without a loop the position
    // goes on counting beyond the clip's length, which is how IsPlaying sees the end.
    const auto position = static_cast<float>(std::max(0.0, passed * m_sound->step));
    const float length = m_sound->loop ? m_sound->clip->length() : 0;
    return length > 0 ? std::fmod(position, length) : position;
}

void AudioSource::SetVolume(float volume) {
    m_volume = std::clamp(volume, 0.f, 1.f);
    ApplyVolume();
}
void AudioSource::SetMute(bool mute) {
    m_mute = mute;
    ApplyVolume();
}
void AudioSource::ApplyVolume() {
    if (m_sound) m_sound->volume = m_mute ? 0 : m_volume;
}

// ---- Streams

SoundStream::SoundStream(SoundChannel channel) : m_sound(std::make_shared<StreamedSound>()) {
    m_sound->channel = channel;
    Mixer& mixer = *Application::instance().sounds().m_mixer;
    mixer.EnsureOpen();
    mixer.Add(m_sound);
}
SoundStream::~SoundStream() { Application::instance().sounds().m_mixer->Remove(m_sound); }
void SoundStream::Add(std::span<const std::int16_t> samples) {
    if (!samples.empty()) Application::instance().sounds().m_mixer->Continue(*m_sound, samples);
}

// ---- The application's sounds

SoundManager::SoundManager(const Resources& resources)
    : m_resources(resources), m_mixer(std::make_unique<Mixer>()) {}
// A thread that reads a file takes the device's lock in the end. It would stand still for ever if the device
// were closed meanwhile, and so would the game, which waits for the file.
SoundManager::~SoundManager() {
    for (const auto& [path, clip] : m_clips)
        if (clip) static_cast<void>(clip->length());  // waits
}

AudioClipPtr SoundManager::Load(std::string_view path) {
    SoundManager& self = Application::instance().sounds();
    // A missing file leaves a null entry, so that later calls return it without reading or logging
    // again.
    const auto [place, isNew] = self.m_clips.try_emplace(std::string(path));
    if (!isNew) return place->second;
    auto file = self.m_resources.Read(path, endings);
    if (!file) {
        LogWarning("no sound " + std::string(path));
        return nullptr;
    }
    // The device must be open before the clip is made, since a short clip is decoded in its
    // constructor.
    self.m_mixer->EnsureOpen();
    return place->second = std::make_shared<AudioClip>(path, std::move(*file));
}

void SoundManager::ReleaseUnused() {
    SoundManager& self = Application::instance().sounds();
    // Ended sounds still hold their clips and would make them look used below.
    self.m_mixer->ForgetEnded();
    // A count of 1 means that only this map holds the clip. Null entries count 0 and stay, and a
    // silent source that still names a clip keeps it.
    std::erase_if(self.m_clips, [](const auto& entry) { return entry.second.use_count() == 1; });
}

AudioSource* SoundManager::PlaySE(const AudioClipPtr& clip, bool loop, float delay, float volume,
                                  float pitch) {
    return Application::instance().sounds().PlayOnce(SoundChannel::effect, clip, loop, delay, volume, pitch);
}
AudioSource* SoundManager::PlayVoice(const AudioClipPtr& clip, bool loop, float delay, float volume,
                                     float pitch) {
    return Application::instance().sounds().PlayOnce(SoundChannel::voice, clip, loop, delay, volume, pitch);
}

int SoundManager::countOfEffects() { return Application::instance().sounds().m_countOfEffects; }

AudioSource* SoundManager::PlayOnce(SoundChannel channel, const AudioClipPtr& clip, bool loop, float delay,
                                    float volume, float pitch) {
    if (!clip) return nullptr;
    m_countOfEffects += channel == SoundChannel::effect;
    if (!m_player) {
        m_player = Stage::Current().Create("One shot audio");
        m_player->KeepAcrossScenes();
    }
    AudioSource* source = nullptr;
    for (const auto& component : m_player->components()) {
        // The cast holds only while nothing but AudioSource is added to the player.
        auto* const candidate = static_cast<AudioSource*>(component.get());
        if (!candidate->IsPlaying()) source = candidate;
    }
    if (!source) source = m_player->Add<AudioSource>();
    source->clip = clip;
    source->channel = channel;
    source->loop = loop;
    source->pitch = pitch;
    // The source may come from an earlier call, so what its last user set is overwritten before
    // Play.
    source->SetMute(false);
    source->SetVolume(volume);
    source->Play(delay);
    return source;
}

void SoundManager::SetVolume(SoundChannel channel, float volume) {
    // Takes effect with the next buffer, also for sounds that already play.
    Application::instance().sounds().m_mixer->channels[static_cast<int>(channel)].volume = volume;
}
void SoundManager::SetMute(SoundChannel channel, bool mute) {
    Application::instance().sounds().m_mixer->channels[static_cast<int>(channel)].isMuted = mute;
}

void SoundManager::StopSE(const AudioClipPtr& clip) {
    SoundManager& self = Application::instance().sounds();
    if (!self.m_player) return;
    for (const auto& component : self.m_player->components()) {
        auto* const source = static_cast<AudioSource*>(component.get());
        if (source->channel == SoundChannel::effect && source->clip == clip) source->Stop();
    }
}

}  // namespace engine
