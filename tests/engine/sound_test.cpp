/*
 * Checks how sounds are loaded, played and ended, against a clip of 0.3 seconds and steps of 0.02.
 * Playing returns a source that can be asked for its state and place, and a source that has fallen
 * silent is used again. A missing sound is a null clip, which the play calls accept.
 */
#include "engine/sound.h"

#include <gtest/gtest.h>

#include "engine/template.h"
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
    // Counts as playing while it waits out its delay of 0.2 seconds, with its position still at 0.
    AudioSource* const late = SoundManager::PlaySE(clip, false, 0.2f);
    // Plays at twice the speed, so it is over after 0.15 seconds, before the first check at 0.2.
    AudioSource* const high = SoundManager::PlayVoice(clip, false, 0, 1, 2);
    AudioSource* const looped = SoundManager::PlaySE(clip, true);
    const auto playing = [&] {
        return std::vector{once->IsPlaying(), late->IsPlaying(), high->IsPlaying(), looped->IsPlaying()};
    };
    app.Step(10);
    EXPECT_EQ(playing(), (std::vector{true, true, false, true}));
    EXPECT_NEAR(once->position(), 0.2, 1e-3);
    EXPECT_NEAR(late->position(), 0, 1e-3);
    // At 0.4 seconds the first is over, the delayed one is 0.2 into the clip, and the looped one
    // is 0.1 into its second round.
    app.Step(10);
    EXPECT_EQ(playing(), (std::vector{false, true, false, true}));
    EXPECT_NEAR(looped->position(), 0.1, 0.01);
    app.Step(10);
    EXPECT_EQ(playing(), (std::vector{false, false, false, true}));

    SoundManager::StopSE(clip);
    EXPECT_FALSE(looped->IsPlaying());
    SoundManager::PlaySE(clip);
    // Five sounds have been played, yet the object holds four components: the last one took over a
    // silent source.
    EXPECT_EQ(once->object().components().size(), 4);
}

TEST(Sound, MissingOnesAreALegalAnswer) {
    TestApplication app;
    LogCapture log;
    EXPECT_FALSE(SoundManager::Load("Sound/SE/Nothing"));
    EXPECT_FALSE(SoundManager::PlaySE(SoundManager::Load("Sound/SE/Nothing")));
    // The same name was asked for twice but is reported once.
    EXPECT_EQ(log.Count(LogLevel::warning), 1);
}

TEST(Sound, SourcesOfATemplatePlayWhileTheirObjectIsShown) {
    TestApplication app;
    const auto original = app.templates().Read(
        R"(<object><AudioSource clip="Sound/BGM/Track22" loop="true" volume="0.5" channel="music"/></object>)",
        "test");
    Object* const object = app.stage().Instantiate(*original);
    AudioSource* const source = object->Get<AudioSource>();
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_EQ(source->channel, SoundChannel::music);
    // Hiding the object stops the source, and showing it starts the source again without a call to
    // play.
    object->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
    object->SetActive(true);
    EXPECT_TRUE(source->IsPlaying());
}
