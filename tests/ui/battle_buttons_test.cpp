/*
 * Checks which battle buttons are shown for a given state of the battle. The fixture registers
 * plain objects under the button names, and the tests change the global battle, match and script
 * records before asking UIComponents to update. The answer is compared as one string of names.
 * Further tests look at the mapping from control status to UI state and at when an update is
 * skipped.
 */
#include <gtest/gtest.h>

#include "core/battle/running_match.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "support/test_application.h"
#include "ui/ui_components.h"
#include "ui/zorvik_ui_panel.h"

using EnumData::BattleMode;
using Zorvik::UnitSide;
using enum UIComponents::UIStateByCF;

namespace {

class BattleButtonsTest : public testing::Test {
protected:
    BattleButtonsTest() {
        // The expected strings list the buttons in this order, so moving a name here changes them.
        for (const char* name :
             {"BtnFast", "BtnAIFast", "BtnAICancel", "BtnEndTurn", "BtnAttack", "BtnArtifice",
              "QuickArtifice", "BtnPincer", "BtnCancel", "BtnConfirm", "UnitInfo", "BtnUnitInfo",
              "BtnRetreat", "BtnEmoticon", "MiniMapBtnPanel", "UnitOrderPanel", "BtnSomething"}) {
            engine::Object* const button = app.stage().Create(name);
            button->tag = "Button";
            components.Register(*button);
        }
        runningBattle = {.currentTurnOwner = UnitSide::OWN, .currentTurn = 0, .isBattleStart = true};
        SceneDataPipe::instance().SetBattleMode(BattleMode::Siege);
    }
    // These records are global and would carry over into the next test. The battle mode needs no
    // reset, since the constructor sets it every time.
    ~BattleButtonsTest() override {
        runningBattle = {};
        runningMatch = {};
        runningScript = {};
    }
    // The buttons that are shown when the battle comes to that status.
    std::string Shown(ControlStatus status) {
        // The status has to be written first, because UpdateButtonStates takes no argument and
        // reads it from the global record. The result is empty if no button is active.
        runningBattle.controlStatus = status;
        components.UpdateButtonStates();
        std::string names;
        for (const engine::Object* const button : components.buttons())
            if (button->IsActiveSelf()) names += (names.empty() ? "" : " ") + button->name();
        return names;
    }

    TestApplication app;
    UIComponents& components = UIComponents::instance();
};

}  // namespace

TEST_F(BattleButtonsTest, FollowWhatThePlayerDoes) {
    using enum ControlStatus;
    EXPECT_EQ(Shown(IDLE),
              "BtnFast BtnAIFast BtnAICancel BtnEndTurn BtnRetreat MiniMapBtnPanel BtnSomething");
    EXPECT_EQ(Shown(SELECT_UNIT), "BtnCancel UnitInfo") << "no unit is selected";
    // Each flag brings its own button: attack, artifice and pincer.
    runningBattle.controllingUnit = {.canAttack = true, .canUseArtifice = true, .canPincer = true};
    EXPECT_EQ(Shown(MOVED), "BtnAttack BtnArtifice BtnPincer BtnCancel BtnConfirm UnitInfo");
    // A unit that is done loses those three and BtnConfirm, although its flags are still set.
    runningBattle.controllingUnit->isDone = true;
    EXPECT_EQ(Shown(MOVED), "BtnCancel UnitInfo");
    EXPECT_EQ(Shown(ATTACK), "BtnCancel");
    // Once the battle is entrusted, even IDLE leaves just the speed and AI buttons. The flag stays
    // set for the enemy's turn below, which gives the same three.
    runningBattle.entrustBattle = true;
    EXPECT_EQ(Shown(IDLE), "BtnFast BtnAIFast BtnAICancel");
    runningBattle.currentTurnOwner = UnitSide::ENEMY;
    EXPECT_EQ(Shown(MOVED), "BtnFast BtnAIFast BtnAICancel");
}

TEST_F(BattleButtonsTest, MatchesAndTheArenaHaveTheirOwn) {
    using enum ControlStatus;
    SceneDataPipe::instance().SetBattleMode(BattleMode::Arena);
    // The arena offers no BtnEndTurn or BtnAICancel, and a turn transition also takes away
    // BtnUnitInfo and BtnRetreat.
    EXPECT_EQ(Shown(DOSOMETHING), "BtnFast BtnAIFast BtnUnitInfo BtnRetreat");
    EXPECT_EQ(Shown(TURN_TRANSITION), "BtnFast BtnAIFast");

    SceneDataPipe::instance().SetBattleMode(BattleMode::Competition_Annihilation);
    runningBattle.isOrderedUnitTurn = true;
    EXPECT_EQ(Shown(IDLE),
              "BtnAICancel BtnEndTurn BtnUnitInfo BtnRetreat BtnEmoticon MiniMapBtnPanel UnitOrderPanel "
              "BtnSomething");
    runningBattle.controllingUnit = {.canAttack = true};
    // currentTurnOwner is still OWN and the unit can attack, but the unit whose turn it is belongs
    // to the enemy, so no BtnAttack appears.
    runningBattle.unitTurnOwner = UnitSide::ENEMY;
    EXPECT_EQ(Shown(SELECT_UNIT), "BtnCancel BtnUnitInfo BtnEmoticon") << "an opponent's unit acts";

    // A spectator can look around and leave, but gets no button that acts in the battle, nor
    // BtnEmoticon.
    runningMatch.isWatchingBattle = true;
    EXPECT_EQ(Shown(IDLE), "BtnUnitInfo BtnRetreat MiniMapBtnPanel UnitOrderPanel");
    EXPECT_EQ(Shown(TURN_TRANSITION), "");
}

TEST_F(BattleButtonsTest, ChangeOnlyWhenTheirStateDoes) {
    int changes = 0;
    components.OnUIStateChanged.Add([&changes] { ++changes; });
    // ATTACK and PINCER share one UI state, so the second call changes nothing. BtnFast, switched
    // on by hand in between, shows this by staying on, and the event fires once.
    components.UpdateButtonStatesByCFStatus(ControlStatus::ATTACK);
    components.Item("BtnFast")->SetActive(true);
    components.UpdateButtonStatesByCFStatus(ControlStatus::PINCER);
    EXPECT_TRUE(components.IsActiveSelf("BtnFast"));
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(components.lastUIState(), AttackOrPincer);

    // Turning everything off must also make the next update apply in full. Otherwise PINCER would
    // be skipped as unchanged and the buttons would stay hidden.
    components.TurnOffAllButtons();
    EXPECT_FALSE(components.IsActiveSelf("BtnFast"));
    EXPECT_FALSE(components.IsActiveSelf("BtnCancel"));
    components.UpdateButtonStatesByCFStatus(ControlStatus::PINCER);
    EXPECT_TRUE(components.IsActiveSelf("BtnCancel"))
        << "the buttons come back, though the state is the same";

    // A running script wins over the control status. In a tutorial the script names the state
    // itself, so "idle" gives Idle even for MOVED, and an unknown name falls back to EventOnGoing.
    runningScript = {.isRunning = true};
    EXPECT_EQ(components.GetUIStateByCFStatus(ControlStatus::IDLE), EventOnGoing);
    runningScript = {.isRunning = true, .isTutorial = true, .uiCompStatus = "idle"};
    EXPECT_EQ(components.GetUIStateByCFStatus(ControlStatus::MOVED), Idle);
    runningScript.uiCompStatus = "nothing known";
    EXPECT_EQ(components.GetUIStateByCFStatus(ControlStatus::MOVED), EventOnGoing);
    // The script must be over here, or it would affect the last check.
    runningScript = {};

    // With this panel registered, IDLE shows nothing, where the same situation gave seven buttons
    // in the first test.
    engine::Object* const result = app.stage().Create("VictoryPanel");
    components.Register(*result);
    EXPECT_EQ(Shown(ControlStatus::IDLE), "");
}
