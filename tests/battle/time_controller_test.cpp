/*
 * Drives the one shared TimeController through speed steps, pausing and holding, and reads the
 * result from its own time scale or from the engine's. The singletons outlive each test, so the
 * first test puts battle mode and running match back at its end.
 */
#include "battle/time_controller.h"

#include <gtest/gtest.h>

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "support/known_player.h"

TEST(TimeController, GoesAsFastAsThePlayerMay) {
    KnownPlayer player;
    TimeController& clock = TimeController::instance();
    const auto speedAt = [&](int step) {
        clock.SetSpeed(step);
        return clock.timeScale();
    };
    EXPECT_EQ(speedAt(1), 2);
    // A refused step doesn't keep the last speed: after step 1 gave 2, step 2 falls back to 1.
    EXPECT_EQ(speedAt(2), 1) << "that speed has not been researched";
    EXPECT_EQ(speedAt(-5), 1);

    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Competition_Brawl);
    EXPECT_EQ(speedAt(12), 8);
    clock.ToggleSpeed();
    EXPECT_EQ(clock.fastStep(), 0);
    runningMatch.isReplayBattle = true;
    EXPECT_EQ(speedAt(3), 4);
    EXPECT_EQ(speedAt(4), 1);
    runningMatch = {};
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Scenario);
}

TEST(TimeController, PausesAndHolds) {
    KnownPlayer player;
    TimeController& clock = TimeController::instance();
    const engine::Time& time = player.app.time();
    clock.SetTimeScale(2);
    clock.SetHoldTimeScale(true);
    // While 2 is held, the 4 is only remembered: Resume returns to 2, and releasing the hold
    // applies the 4.
    clock.SetTimeScale(4);
    EXPECT_EQ(time.scale, 2);
    clock.Pause();
    EXPECT_EQ(time.scale, 0);
    clock.Resume();
    EXPECT_EQ(time.scale, 2);
    clock.SetHoldTimeScale(false);
    EXPECT_EQ(time.scale, 4);
}
