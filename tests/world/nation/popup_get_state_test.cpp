/*
 * Checks that a player who returns to the map is told once of a state he has conquered and once of
 * its loss. A request served only for these tests changes the owners of the state's towns on the
 * server, and loading the map again brings up the report. The order matters: change the owners,
 * come back, read the headline, then tap the report away.
 */
#include "world/nation/popup_get_state.h"

#include <gmock/gmock.h>

#include "data/tables/towns.h"
#include "engine/widgets/label.h"
#include "player/land/user_states.h"
#include "server/land/towns.h"
#include "world/entered_world_map.h"

namespace {

// Gives all towns of a state to the player, or takes one of them away.
void ChangeOwners(Call& call) {
    const bool isOwn = call.arguments.Get("isOwn", false);
    for (const Town& town : Rows<Town>())
        if (town.state == call.arguments.Get("state", 0)) {
            call.player["towns"].ChangeOrAdd(static_cast<std::uint64_t>(town.id))["owner"] =
                isOwn ? call.player.uid : 0;
            // One lost town is enough to break up the state. This leaves before NoteConquests,
            // which runs only when towns are given.
            if (!isOwn) return;
        }
    NoteConquests(call.player);
}
const Serves test({{"/test/changeOwners", ChangeOwners}});

struct ConqueredStates : EnteredWorldMap {
    static constexpr int stateId = 4600001;

    void ChangeOwners(bool isOwn) {
        bool isDone = false;
        HttpRequest::Send("/test/changeOwners", {{"state", stateId}, {"isOwn", isOwn}},
                          [&](const Reply&) { isDone = true; });
        // The reply shows that the server has made the change, so a map loaded afterwards can't
        // miss it.
        ASSERT_TRUE(app.WaitUntil([&] { return isDone; }));
    }
    void ComeBack() {
        // A player who comes from a town sees the map, not the lobby.
        LoadedSceneCheckUtil::lastLoadedScene = "Town";
        app.LoadScene("WorldMap");
        app.Step(10);
        // There may be no map while the scene loads, so Map() is tested before its step is read.
        ASSERT_TRUE(app.WaitUntil(
            [] { return Map() && Map()->worldMapStep() == WorldMapController::WorldMapStep::StandBy; }));
        app.Step(120);
    }
    bool IsTold() { return app.stage().Find("UI Root/GetState") != nullptr; }
    std::string Headline() { return app.Get("UI Root/GetState/UpText").Get<engine::Label>()->text(); }
    void TapAway() {
        // The report can have several pages. The limit of ten keeps a popup that won't close from
        // hanging the test.
        for (int i = 0; i < 10 && IsTold(); ++i) {
            app.Tap(engine::Vec2{20, 700});
            app.Step(60);
        }
    }
};

}  // namespace

TEST_F(ConqueredStates, AreToldOnceWithTheirRewardAndOnceWhenTheyAreLost) {
    Enter("lord");
    ChangeOwners(true);
    // Read before the map is loaded, so the increase checked below comes from the return.
    const int silver = player.info->silver();
    ComeBack();
    ASSERT_TRUE(IsTold());
    EXPECT_THAT(Headline(), testing::HasSubstr("Danha"));
    EXPECT_GT(player.info->silver(), silver);
    app.SavePicture("state_rewards");
    app.Tap(engine::Vec2{20, 700});
    app.Step(60);
    app.SavePicture("state_conquered");
    TapAway();
    EXPECT_FALSE(IsTold());

    ChangeOwners(false);
    ComeBack();
    ASSERT_TRUE(IsTold());
    EXPECT_THAT(Headline(), testing::HasSubstr("lost"));
    app.SavePicture("state_lost");
    TapAway();
    // Nothing has changed since the last report, so this return must stay silent.
    ComeBack();
    EXPECT_FALSE(IsTold());
}
