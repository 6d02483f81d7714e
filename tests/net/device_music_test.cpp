/*
 * Tells the platform handler one playback state of the device after another and checks whether the
 * game's music is muted, with the music option on and off.
 */
#include "net/device_music.h"

#include <gtest/gtest.h>

#include "core/looks/bgm_player.h"
#include "net/platform.h"
#include "player/user_options.h"
#include "support/test_application.h"

TEST(DeviceMusic, TheGamesMusicGivesWay) {
    TestApplication app;
    engine::LogCapture log;
    MusicPlayerPlaybackStateHandler::InitPlaybackStateHandler();
    BGMPlayer::instance().Play(engine::SoundManager::Load("Sound/BGM/Track01"), true);
    const struct {
        const char* state;
        bool isMusicOn;
        bool isMuted;
    } cases[] = {{"Playing", true, true}, {"Paused", true, false},  {"SeekingForward", true, true},
                 {"playing", true, true}, {"Stopped", true, false}, {"Interrupted", false, true},
                 {"Stopped", false, true}};
    // Each row starts from the mute the row before it left, so their order counts. Stopped unmutes
    // while the option is on, but in the last row the option is off and the music stays muted.
    for (const auto& [state, isMusicOn, isMuted] : cases) {
        SCOPED_TRACE(state);
        const bool before = BGMPlayer::instance().playingBgm()->mute();
        UserOptions::instance().bgm = isMusicOn;
        BGMPlayer::instance().MuteMusic(before);  // the option has just changed this
        Platform::instance().Tell("PlaybackStateChanged", state);
        EXPECT_EQ(BGMPlayer::instance().playingBgm()->mute(), isMuted);
    }
    UserOptions::instance().bgm = true;
}
