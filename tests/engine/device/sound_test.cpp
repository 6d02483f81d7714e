/*
 * Plays sounds while the application steps through time, and checks which sources are busy, where
 * they stand and when they are taken again. SoundManager loads clips by path and chooses a source
 * for each play, and a source can also come with a template's object. The last test goes further
 * down: SDL writes the device's output to a file, and Recording reads the samples back to compare
 * their places.
 */
#include "engine/device/sound.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/files/files.h"
#include "engine/objects/template.h"
#include "server/game_server.h"
#include "support/test_application.h"

using namespace engine;

TEST(Sound, PlaysOnceOnASourceThatIsTakenAgain) {
    TestApplication app;
    const AudioClipPtr clip = SoundManager::Load("Sound/SE/SE_Select");
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->name(), "SE_Select");
    EXPECT_NEAR(clip->length(), 0.3, 0.01);
    EXPECT_EQ(SoundManager::Load("Sound/SE/SE_Select"), clip);

    AudioSource* const once = SoundManager::PlaySE(clip);
    AudioSource* const late = SoundManager::PlaySE(clip, false, 0.2f);
    AudioSource* const high = SoundManager::PlayVoice(clip, false, 0, 1, 2);
    AudioSource* const looped = SoundManager::PlaySE(clip, true);
    const auto playing = [&] {
        return std::vector{once->IsPlaying(), late->IsPlaying(), high->IsPlaying(), looped->IsPlaying()};
    };
    // Ten steps are 0.2 seconds. The clip lasts 0.3, so once has 0.1 left, late is just beginning
    // after its delay of 0.2, and high, twice as fast, ended after 0.15.
    app.Step(10);
    EXPECT_EQ(playing(), (std::vector{true, true, false, true}));
    EXPECT_NEAR(once->position(), 0.2, 1e-3);
    EXPECT_NEAR(late->position(), 0, 1e-3);
    app.Step(10);
    EXPECT_EQ(playing(), (std::vector{false, true, false, true}));
    // 0.4 seconds in a loop of 0.3 are 0.1 into the second round.
    EXPECT_NEAR(looped->position(), 0.1, 0.01);
    app.Step(10);
    EXPECT_EQ(playing(), (std::vector{false, false, false, true}));

    SoundManager::StopSE(clip);
    EXPECT_FALSE(looped->IsPlaying());
    SoundManager::PlaySE(clip);
    // Four sounds were played at once above and needed four sources; the fifth play took a
    // finished one instead of adding another.
    EXPECT_EQ(once->object().components().size(), 4);
}

TEST(Sound, AMissingSoundPlaysNothingAndIsToldOnce) {
    TestApplication app;
    LogCapture log;
    EXPECT_FALSE(SoundManager::Load("Sound/SE/Nothing"));
    EXPECT_FALSE(SoundManager::PlaySE(SoundManager::Load("Sound/SE/Nothing")));
    EXPECT_EQ(log.Count(LogLevel::warning), 1);
}

// Reading takes the device's lock: a client that closed the device meanwhile could stand still for ever.
TEST(Sound, FilesAreReadBeforeTheClientEnds) {
    std::vector<AudioClipPtr> clips;
    {
        TestApplication app;
        for (const char* const track : {"Track10", "Track22", "Track32"})
            clips.push_back(SoundManager::Load(std::string("Sound/BGM/") + track));
    }
    // The application ended right after the loads, so each clip being ready shows that its reading
    // was completed first.
    for (const AudioClipPtr& clip : clips) EXPECT_TRUE(clip->IsReady());
}

TEST(Sound, SourcesOfATemplatePlayWhileTheirObjectIsShown) {
    TestApplication app;
    const auto original = app.templates().Read(
        R"(<object><AudioSource clip="Sound/BGM/Track22" loop="true" volume="0.5" channel="music"/></object>)",
        "test");
    Object* const object = app.stage().Instantiate(*original);
    AudioSource* const source = object->Get<AudioSource>();
    // Nothing calls Play here: the source starts when its object appears, and again when the
    // object is shown after being hidden.
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_EQ(source->channel, SoundChannel::music);
    object->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    object->SetActive(true);
    EXPECT_TRUE(source->IsPlaying());
}

namespace {

// Records the sound that reaches the device while this object lives.
class Recording {
public:
    // SDL reads these variables when it opens the audio device. The disk driver writes raw samples
    // to the file, and the short delay lets it run much faster than real time.
    Recording() {
        setenv("SDL_DISKAUDIOFILE", m_file.c_str(), 1);
        setenv("SDL_DISKAUDIODELAY", "1", 1);
        setenv("SDL_AUDIODRIVER", "disk", 1);
    }
    // Applications made later in this process open the dummy driver and write no file.
    ~Recording() { setenv("SDL_AUDIODRIVER", "dummy", 1); }
    // The samples of the left side, once so many of them are there.
    std::vector<std::int16_t> Take(std::size_t length) const {
        std::string bytes;
        // A left and a right sample of 16 bits make 4 bytes. The file is read again until it holds
        // enough of them, since the device goes on writing meanwhile.
        while ((bytes = ReadFile(m_file).value_or("")).size() / 4 < length)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        std::vector<std::int16_t> samples(bytes.size() / 4);
        for (std::size_t i = 0; i < samples.size(); ++i) std::memcpy(&samples[i], &bytes[i * 4], 2);
        return samples;
    }

private:
    const TemporaryFolder m_folder;
    // Built from m_folder, which has to be declared first because members are initialised in the
    // order of their declaration.
    const std::filesystem::path m_file = m_folder / "heard";
};

}  // namespace

TEST(Sound, AStreamKeepsUpWithItsTime) {
    // Comes before the application, so that the disk driver is chosen by the time audio is opened.
    const Recording recording;
    TestApplication app;
    SoundStream stream(SoundChannel::music);
    const auto add = [&](std::size_t count, std::int16_t value) {
        stream.Add(std::vector<std::int16_t>(count * 2, value));
    };
    add(1000, 100);
    const std::size_t heard = recording.Take(10'000).size();
    constexpr std::size_t ahead = 200'000;  // the device takes some thousand in a millisecond
    add(heard + ahead, 200);                // the beginning of this sound is late
    add(1000, 300);
    const auto samples = recording.Take(heard + ahead + 20'000);
    const auto placeOf = [&](std::int16_t value) {
        return std::ranges::find(samples, value) - samples.begin();
    };
    // The silence written before the second sound arrived counts as part of its time. Its late
    // beginning is skipped, not played later, so 300 starts exactly 1000 + heard + ahead samples
    // after 100.
    EXPECT_EQ(placeOf(300) - placeOf(100), static_cast<std::ptrdiff_t>(1000 + heard + ahead));
    EXPECT_EQ(samples.back(), 0);
}
