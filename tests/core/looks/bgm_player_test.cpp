/*
 * Steps the application through fades of background music and reads the volumes of the audio
 * sources under the player's object. A fade takes 100 steps, so the tests step 101 to be past its
 * end.
 */
#include "core/looks/bgm_player.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

using namespace engine;

namespace {

struct BgmPlayerTest : testing::Test {
    // Rounded to two decimals, since fading leaves small float errors. Within the tests this name
    // hides the alias, hence ::Volumes there.
    std::vector<float> Volumes() {
        std::vector<float> all;
        for (const AudioSource* source : player.object().GetAllInChildren<AudioSource>())
            all.push_back(std::round(source->volume() * 100) / 100);
        return all;
    }
    // Must stay first: members are built in this order, and the ones below use the running
    // application.
    TestApplication app;
    BGMPlayer& player = BGMPlayer::instance();
    AudioClipPtr a = SoundManager::Load("Sound/BGM/Track01"), b = SoundManager::Load("Sound/BGM/Track16");
};

using Volumes = std::vector<float>;

}  // namespace

TEST_F(BgmPlayerTest, FadesFromOneTrackIntoTheNext) {
    app.time().scale = 0;  // music goes on while the game stands still
    player.SetVolume(0.8f);
    player.Play(a, true);
    EXPECT_EQ(player.playingBgm()->clip->name(), "Track01");
    app.Step(101);
    EXPECT_EQ(Volumes(), ::Volumes{0.8f});

    player.Play(b, true);
    // A null clip changes nothing: halfway through, both tracks are at half of 0.8.
    player.Play(nullptr, true);
    app.Step(50);
    EXPECT_EQ(Volumes(), (::Volumes{0.4f, 0.4f}));
    player.SetVolume(1);
    player.MuteMusic(true);
    player.Play(a, false);  // both other tracks go on fading from where they are
    app.Step(25);
    // The first track has faded for 75 steps and stands at a quarter of 0.8, untouched by the new
    // volume; the newest stands at a quarter of 1.
    EXPECT_EQ(Volumes(), (::Volumes{0.2f, 0.75f, 0.25f}));
    EXPECT_TRUE(player.playingBgm()->mute());
    app.Step(26);
    EXPECT_EQ(Volumes().size(), 2);
    app.Step(51);
    EXPECT_EQ(Volumes(), ::Volumes{1});

    player.Stop();
    // The player lets go of the track at once, though its source still fades out.
    EXPECT_FALSE(player.playingBgm());
    player.Play(b, true);
    player.StopImmediately();
    EXPECT_EQ(Volumes().size(), 1);
    app.Step(101);
    EXPECT_EQ(Volumes().size(), 0);
}

TEST_F(BgmPlayerTest, StartsTheTrackOfAScene) {
    auto* const start = app.stage().Create("music")->Add<PlayBgmOnStart>();
    start->bgmName = "Track24";
    // An unknown track must not silence the one that was found.
    app.stage().Create("silence")->Add<PlayBgmOnStart>()->bgmName = "NoTrack";
    app.Step();
    ASSERT_TRUE(player.playingBgm());
    EXPECT_EQ(player.playingBgm()->clip->name(), "Track24");
}
