// The thousand battle from its lobby: heroes who have fought rest, and a gate that has fallen stays down.
#include <gtest/gtest.h>

#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "modes/played_mode.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "player/units/user_units.h"

// Plays one round of the thousand battle: from the lobby through the deck into a battle, back to
// the lobby, and to the deck again to let the heroes recover. The state of the mode lives in the
// shared manager's currentInfo, where currentId tells of the victory and usedUnits of the heroes
// who must rest. The order of the steps matters, because the checks of rest and recovery need the
// four heroes whom March() sent into the won battle.
struct ThousandBattleTest : PlayedMode {
    ThousandBattleManager& ride = ThousandBattleManager::instance();
};

TEST_F(ThousandBattleTest, AGateFallsAndItsVictorsRest) {
    Enter("lord");
    ZorvikLoadIndicator::instance().LoadScene("ThousandBattle", false);
    ASSERT_TRUE(app.WaitUntil([&] { return ride.currentInfo.infoId > 0 && Util::GetInputState(); }));
    app.Step(40);
    app.SavePicture("thousand_lobby");
    EXPECT_EQ(app.Get("PanelThousandBattleLobby/Enemies/Scroll View/Grid").childCount(), 5)
        << "the gate has five defenders";
    ASSERT_TRUE(Tap("PanelThousandBattleLobby/Buttons/Battle"));
    ASSERT_TRUE(March());
    BattlePlayer battle(app);
    ASSERT_TRUE(battle.ReadUntil(battle.IsTurn, 200));
    app.SavePicture("thousand_battle");
    EXPECT_TRUE(std::ranges::any_of(TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::ENEMY),
                                    [](const UnitData* unit) { return unit->userUnit().armorTre() != 0; }))
        << "the defenders wear the treasures that the server has told";
    ASSERT_TRUE(battle.PlayUntil([] { return runningBattle.isEndBattle; }, 300));
    ASSERT_TRUE(app.WaitUntil([&] { return ride.currentInfo.currentId == 1; }))
        << "the old lord wins the battle";
    app.Step(120);
    app.SavePicture("thousand_result");
    EXPECT_EQ(ride.currentInfo.usedUnits.size(), 4u);
    ASSERT_TRUE(Tap("BottomMenu/BtnClose"));
    ASSERT_TRUE(
        app.WaitUntil([&] { return app.activeScene() == "ThousandBattle" && Util::GetInputState(); }));
    const auto hasFallen = [&] {
        return app.stage().Find("PanelThousandBattleLobby/Gates/1/Fallen") != nullptr;
    };
    // Has to be checked as soon as the lobby takes input again, because the gate falls a little
    // later by itself.
    EXPECT_FALSE(hasFallen()) << "the gate falls while the player looks on";
    ASSERT_TRUE(app.WaitUntil(hasFallen));
    app.Step(30);
    app.SavePicture("thousand_fallen");
    const UserUnit& victor = *(*player.units)[ride.currentInfo.usedUnits[0]];
    EXPECT_TRUE(SceneDataPipe::instance().IsUsedInMode(victor));
    // Three ways to say that no hero is used. Each starts from a copy that still holds four, so an
    // empty list proves that they were removed. The empty unitInfo, in contrast, must leave the
    // elites as they were.
    for (const char* const none : {"null", "{}", R"("")"}) {
        ThousandBattleInfo season = ride.currentInfo;
        season.Deserialize(ParseJson(std::string(R"({"unitInfo":"","used_unit":)") + none + "}"));
        EXPECT_TRUE(season.usedUnits.empty() && !season.unitInfo.elites.empty()) << none;
    }

    ASSERT_TRUE(Tap("PanelThousandBattleLobby/Buttons/Battle"));
    app.SavePicture("thousand_deck");
    ASSERT_TRUE(Tap("Battle_Deck/BottomButtons/BtnRecover"));
    ASSERT_TRUE(Tap("2btn/btn_yes"));
    ASSERT_TRUE(app.WaitUntil([&] { return ride.currentInfo.usedUnits.empty(); }));
    EXPECT_FALSE(SceneDataPipe::instance().IsUsedInMode(victor));
}
