/*
 * Checks which zoom a battle starts with: the one the player chose, within limits, or the default
 * of 3.4. The cases build on one another, since the zoom, the battle mode and the running script
 * are global states.
 */
#include "core/battle/battle_zoom.h"

#include <gtest/gtest.h>

#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "engine/application.h"
#include "support/content_folder.h"
#include "support/test_application.h"

using EnumData::BattleMode;

TEST(BattleZoom, BeginsWhereThePlayerLeftIt) {
    const ContentFolder content{{"Scenes/BattleMap.xml", "<scene/>"}};
    TestApplication app{content};
    SceneDataPipe& battle = SceneDataPipe::instance();
    battle.SetBattleMode(BattleMode::Siege);
    Util::SetZoomSize(2);
    EXPECT_FLOAT_EQ(Util::GetZoomInit(), 3.4f) << "no battle is shown";
    app.LoadScene("BattleMap");
    app.Step(2);
    // The zoom of 2 was set before the battle was shown, so it isn't taken over when the scene
    // loads.
    EXPECT_FLOAT_EQ(Util::GetZoomInit(), 3.4f);
    Util::SetZoomSize(2.5f);
    EXPECT_FLOAT_EQ(Util::GetZoomInit(), 2.5f);
    Util::SetZoomSize(10);
    EXPECT_FLOAT_EQ(Util::GetZoomInit(), 5) << "the zoom starts within its limits";
    runningScript.isRunning = true;
    EXPECT_FLOAT_EQ(Util::GetZoomInit(), 3.4f);
    // With the script reset, the stored zoom would count again, so the 3.4 below is due to the
    // mode alone.
    runningScript = {};
    battle.SetBattleMode(BattleMode::DefenseDeck);
    EXPECT_FLOAT_EQ(Util::GetZoomInit(), 3.4f);
}
