// A battle on the sample's first map, as somebody plays it.
#include <gtest/gtest.h>

#include "battle/field/map_loader.h"
#include "battle/flow/control_flow.h"
#include "battle/show/battle_input.h"
#include "battle/show/selection_display.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/coordinate_system.h"
#include "core/scene_data_pipe.h"
#include "engine/camera.h"
#include "support/known_player.h"

using Zorvik::UnitSide;

namespace {

struct BattleScene : KnownPlayer {
    BattleScene() {
        SceneDataPipe::instance().battlemapID = 4000001;
        app.LoadScene("BattleMap");
    }
    bool WaitFor(ControlStatus status, int frames = 1500) {
        return app.StepUntil(
            [&] { return runningBattle.controlStatus == status && runningBattle.isUserMode(); }, frames);
    }
    void TapTile(IntVector2 gridPos) {
        app.Tap(engine::Camera::Main()->WorldToScreen(CoordinateSystem::convertGridPosToWorldPos(gridPos)));
    }
    static UnitData& Find(int unitId) { return *TroopMan::instance().GetUnitID2Units(unitId).at(0); }
};

}  // namespace

TEST(BattleScene, IsPlayedByTaps) {
    BattleScene scene;
    ASSERT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    scene.app.Step(10);
    scene.app.SavePicture("battle_idle");

    UnitData& guard = scene.Find(1100004);
    const IntVector2 home = guard.gridPos();
    scene.TapTile(home);
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::SELECT_UNIT);
    scene.app.Step(20);
    scene.app.SavePicture("battle_selected");

    scene.TapTile(home + IntVector2(0, -2));
    EXPECT_TRUE(scene.WaitFor(ControlStatus::MOVED));
    EXPECT_EQ(guard.gridPos(), home + IntVector2(0, -2));
    scene.app.Step(5);
    scene.app.SavePicture("battle_moved");

    scene.TapTile(home + IntVector2(-3, 0));  // back
    EXPECT_EQ(runningBattle.controlStatus, ControlStatus::SELECT_UNIT);
    EXPECT_EQ(guard.gridPos(), home);

    const UnitData& bandit = scene.Find(1100201);
    const auto hp = [&bandit] { return bandit.userUnit().GetResPercentage(EnumData::UnitResType::HP); };
    ASSERT_EQ(SelectionDisplay::instance().marks().StatusOf(bandit.gridPos()),
              EnumData::TileStatus::AvailableToAttack);
    scene.TapTile(bandit.gridPos());
    EXPECT_TRUE(scene.app.StepUntil([&] { return hp() < 1; }, 200));
    scene.app.Step(30);
    scene.app.SavePicture("battle_strike");
    EXPECT_TRUE(scene.WaitFor(ControlStatus::IDLE));
    EXPECT_TRUE(guard.isCompleteAction());
    scene.app.SavePicture("battle_struck");
}
