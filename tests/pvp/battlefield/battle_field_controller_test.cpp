// The way of an attacker to a battle field: through the queue, and to the ground that is found.
#include "pvp/battlefield/battle_field_controller.h"

#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/zorvik_load_indicator.h"
#include "support/logged_in_player.h"
#include "ui/input_state.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_control_flow.h"
#include "world/recon/recon_controller.h"

using SearchType = EnumData::BattleFieldSearchType;

// Runs against prepared answers instead of a server: the player stays fourth in the queue, is
// asked about once more, and then gives up. What counts is which requests were sent and that the
// popup is gone.
TEST(BattleFieldQueue, IsLeftWhenThePlayerGivesUp) {
    LoggedInPlayer player;
    player.app.MakeUIRoot();
    // RequestAddWaitUser is told only the kind of search. The field itself stands in the shared
    // flow object, so it has to be set first.
    WorldMapControlFlow::instance().controlBattleFieldId = 3;
    const char* const place = R"({"success":true,"packet":{"waitUserIndex":4}})";
    player.replies = {{"/battleField/addWaitUser", place}, {"/battleField/checkWaitUser", place}};
    const auto asked = [&](const std::string& path) {
        // The blank after the path keeps a longer path with the same beginning from being counted.
        return std::ranges::count_if(player.heard,
                                     [&](const std::string& each) { return each.starts_with(path + ' '); });
    };
    BattleFieldController::instance().RequestAddWaitUser(SearchType::Neutral);
    const std::string button = "UI Root/Common_popup_btn2/Bg/1btn/btn";
    ASSERT_TRUE(player.app.StepUntil([&] { return player.app.stage().Find(button); }));
    ASSERT_TRUE(player.app.StepUntil([&] { return asked("/battleField/checkWaitUser") == 1; }, 1000));
    EXPECT_EQ(asked("/battleField/searchBattleField"), 0) << "others come first in the queue";

    ASSERT_TRUE(player.app.WaitUntil([] { return Util::GetInputState(); }));
    player.app.Step(20);
    player.app.Tap(button);
    ASSERT_TRUE(player.app.StepUntil([&] { return asked("/battleField/cancelWaitUser") == 1; }));
    player.app.Step(60);
    EXPECT_FALSE(player.app.stage().Find(button));
}

struct BattleFieldAttack : EnteredWorldMap {};

TEST_F(BattleFieldAttack, LooksOverOneGroundAndThenAnother) {
    Enter("lord");
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
    flow.controlBattleFieldId = 5500006;
    flow.ReconBattleField(SearchType::Occupied);
    // The scene's name can be right before its controller exists or while loading still goes on,
    // so all three are waited for.
    const auto waitForRecon = [&] {
        return app.WaitUntil([&] {
            return app.activeScene() == "Recon" && ReconController::instance() &&
                   !ZorvikLoadIndicator::instance().isLoading();
        });
    };
    ASSERT_TRUE(waitForRecon());
    app.Step(30);
    app.SavePicture("battle_field_recon");
    // A reference, so it shows the second ground as well once the search has replaced the first.
    // The first has a holder, and therefore an OwnerId of 0 further down proves that the ground
    // has changed.
    const UserBattleField& found = BattleFieldController::instance().attackFieldData;
    EXPECT_NE(found.OwnerId, 0U);
    EXPECT_EQ(ReconController::instance()->curReconState(), ReconController::ReconState::Atk);
    EXPECT_GE(TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY).size(), 5U);

    // Another ground can be asked for only when this wait has run out; an earlier tap would leave
    // the first one in place.
    ASSERT_TRUE(
        app.StepUntil([] { return BattleFieldController::instance().GetRematchingWait() <= 0; }, 1000));
    ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
    app.Tap("UI Root/Recon/BattleArrange_Attack/BtnChangeMatching");
    app.Step(20);
    ASSERT_TRUE(AnswerUntil([&] { return found.OwnerId == 0; }))
        << "the second field is the one that nobody holds";
    ASSERT_TRUE(waitForRecon());
}
