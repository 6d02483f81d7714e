// The thousand battle from its lobby: who has fought rests, and a gate that has fallen stays down.
#include <gtest/gtest.h>

#include "core/scene_data_pipe.h"
#include "heroes/lists/hero_list_item.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "player/user_units.h"
#include "support/battle_player.h"
#include "world/entered_world_map.h"

struct ThousandBattleTest : EnteredWorldMap {
    ThousandBattleManager& ride = ThousandBattleManager::instance();
    bool Tap(const char* path) {
        app.WaitUntil([&] { return Util::GetInputState() && app.stage().Find(path); });
        app.Step(20);
        if (!app.stage().Find(path)) return false;
        app.Tap(path);
        app.Step(30);
        return true;
    }
};

TEST_F(ThousandBattleTest, AGateFallsAndItsVictorsRest) {
    Enter("lord");
    ZorvikLoadIndicator::instance().LoadScene("ThousandBattle", false);
    ASSERT_TRUE(app.WaitUntil([&] { return ride.currentInfo.infoId > 0 && Util::GetInputState(); }));
    app.Step(40);
    app.SavePicture("thousand_lobby");
    EXPECT_EQ(app.Get("PanelThousandBattleLobby/Enemies/Scroll View/Grid").childCount(), 5) << "who holds it";
    ASSERT_TRUE(Tap("PanelThousandBattleLobby/Buttons/Battle"));
    const auto cards = app.Get("Battle_Deck").GetAllInChildren<HeroListItem>();
    for (std::size_t i = 0; i < 4; ++i) app.Tap(cards.at(i)->object());
    ASSERT_TRUE(Tap("Battle_Deck/BtnGoBattle"));
    ASSERT_TRUE(app.WaitUntil([&] {
        if (Util::GetInputState() && app.stage().Find("2btn/btn_yes")) app.Tap("2btn/btn_yes");  // the price
        return app.activeScene() == "BattleMap" && !ZorvikLoadIndicator::instance().isLoading();
    }));
    BattlePlayer battle(app);
    ASSERT_TRUE(battle.ReadUntil(battle.IsTurn, 200));
    app.SavePicture("thousand_battle");
    ASSERT_TRUE(battle.PlayUntil([] { return runningBattle.isEndBattle; }, 300));
    ASSERT_TRUE(app.WaitUntil([&] { return ride.currentInfo.currentId == 1; })) << "the old lord wins it";
    app.Step(120);
    app.SavePicture("thousand_result");
    EXPECT_EQ(ride.currentInfo.usedUnits.size(), 4u);
    ASSERT_TRUE(Tap("BottomMenu/BtnClose"));
    ASSERT_TRUE(
        app.WaitUntil([&] { return app.activeScene() == "ThousandBattle" && Util::GetInputState(); }));
    app.Step(90);
    app.SavePicture("thousand_fallen");
    EXPECT_TRUE(SceneDataPipe::instance().IsUsedInMode(*(*player.units)[ride.currentInfo.usedUnits[0]]));
}
