/*
 * Checks that the client's picture of its stories follows what the server replies. Two requests
 * that exist only here first take something away from the player's records on the server. The
 * tests then buy, win or roll back by the usual requests and look at the client's data after each
 * reply. The last one needs no such preparation: it runs a script that names a battle and looks at
 * which scene comes.
 */
#include "core/battle/scene_data_pipe.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/units.h"
#include "player/missions/user_interactives.h"
#include "player/missions/user_scenarios.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "support/lord_at_home.h"

using EnumData::ScenarioModeLevel;
using EnumData::ScenarioModeUI;

namespace {

constexpr int riverside = 6100003, night = 4110021, ending = 4110022;

constexpr int hunter = 1100019, hunterIsGone = 3001, pursuit = 4110004;

// The stages must go with the book. If they stayed, the purchase couldn't show that it brings the
// first one.
void LoseStorybook(Call& call) {
    call.player["storybooks"].Remove(riverside);
    for (const int stage : {night, ending}) call.player["scenarios"].Remove(stage);
}
void SendHunterHome(Call& call) {
    ServerRecords& units = call.player["units"];
    // Records are removed by their key, not by the unit's number, so the hunter is looked up
    // first. If he isn't there, nothing needs to be done.
    if (const json::object* const known = units.First("unit_id", hunter)) units.Remove(units.KeyOf(*known));
    const UnitTreeNode& node = *Rows<UnitTreeNode>().First(&UnitTreeNode::getId, hunter);
    // The node goes back to "unlocked", from which it can be purchased again. Change expects that
    // the player has a record of this node.
    call.player["unitTreeNodes"].Change(static_cast<std::uint64_t>(node.id))["status"] = "unlocked";
    call.player["saveFlags"].ChangeOrAdd(hunterIsGone)["save_value"] = 1;
}
// Registers the paths when the program starts, before the first test runs.
const Serves test({{"/test/loseStorybook", LoseStorybook}, {"/test/sendHunterHome", SendHunterHome}});

}  // namespace

TEST_F(LordAtHome, GoesOnWithAHeroWhoJoinsAfterAll) {
    const auto isOpen = [] { return Util::IsAvailableScenario(pursuit, ScenarioModeLevel::Normal); };
    Ask("/test/sendHunterHome", {});
    EXPECT_FALSE(isOpen());
    const UnitTreeNode& node = *Rows<UnitTreeNode>().First(&UnitTreeNode::getId, hunter);
    EXPECT_TRUE(Ask("/UnitTreeNode/purchase", {{"nodeID", node.id}}).success());
    EXPECT_TRUE(isOpen());
}

TEST_F(LordAtHome, FollowsABoughtStorybookAndLeadsItBack) {
    TheBattle().storybookId = riverside;
    const auto stateOf = [this](int stage) {
        return mine.scenarios->GetUIState(ScenarioModeLevel::Normal, stage);
    };
    const auto win = [this] {
        EXPECT_TRUE(Ask("/battle/scenarioBattleStart", {{"scenarioId", night}, {"modeLevel", 0}}).success());
        EXPECT_TRUE(Ask("/battle/scenarioBattleEnd",
                        {{"scenarioId", night}, {"modeLevel", 0}, {"isWin", true}, {"victoryGrade", 1}})
                        .success());
    };
    Ask("/test/loseStorybook", {});
    EXPECT_NE(stateOf(night), ScenarioModeUI::Playable);
    EXPECT_TRUE(Ask("/storybook/purchaseStorybook", {{"storybookId", riverside}}).success());
    EXPECT_EQ(stateOf(night), ScenarioModeUI::Playable) << "a storybook comes with its first stage";
    // The second round shows that a rollback leaves nothing behind: night can be won once more and
    // opens the ending again, which the rollback then locks.
    for (int times = 0; times < 2; ++times) {
        win();
        EXPECT_EQ(stateOf(ending), ScenarioModeUI::Playable);
        EXPECT_EQ(mine.interactives->GetCurScenarioId(riverside, ScenarioModeLevel::Normal), ending);
        Ask("/interactive/rollback", {{"storybookId", riverside}, {"modeLevel", 0}, {"scenarioId", night}});
        EXPECT_EQ(stateOf(ending), ScenarioModeUI::Lock);
    }
}

TEST_F(LordAtHome, FollowsAScriptToABattleOutsideTheStory) {
    TheBattle().scenarioId = night;
    constexpr int nowhere = 1, bridge = 4000002;
    // The order matters: the indicator stays on once the bridge is loading, so the number without
    // a battle must come first.
    for (const int id : {nowhere, bridge}) {
        EventScenario& script = EventScenario::instance();
        script.main.scenes = XmlImporter::Read("<Event><Cmd ID='1'><Cmd ID='209'><ScenarioID>" +
                                               std::to_string(id) + "</ScenarioID></Cmd></Cmd></Event>");
        script.Run();
        // The script has to end in both cases, also when the battle it names doesn't exist.
        EXPECT_TRUE(app.WaitUntil([] { return !runningScript.isRunningMain; })) << id;
        EXPECT_EQ(ZorvikLoadIndicator::instance().isLoading(), id == bridge);
    }
    EXPECT_TRUE(app.WaitUntil([this] { return app.activeScene() == "BattleMap"; }));
    EXPECT_EQ(TheBattle().battlemapID, bridge);
}
