// A raid from the map's menu: the beast is summoned, fought by taps, and remembers its wounds.
#include <gtest/gtest.h>

#include "core/scene_data_pipe.h"
#include "modes/played_mode.h"
#include "modes/raids/raid_battle.h"
#include "modes/raids/raid_lobby.h"
#include "modes/raids/raid_manager.h"
#include "player/user_raids.h"

namespace {

struct RaidTest : PlayedMode {
    const UserRaidInfo* Info() { return MyUserData::instance().raidInfos->GetRaidInfoByType(1).get(); }
};

}  // namespace

TEST_F(RaidTest, TheBeastKeepsItsWounds) {
    Enter("lord");
    RaidLobby2::Show();
    app.Step(40);
    app.SavePicture("raid_lobby");
    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Rows/0/Buttons/Open"));
    app.SavePicture("raid_price");
    ASSERT_TRUE(Tap("2btn/btn_yes"));
    ASSERT_TRUE(app.WaitUntil([&] { return Info() && Info()->IsActive(); }));
    app.Step(60);
    app.SavePicture("raid_summoned");
    const int full = Info()->MaxHp;

    ASSERT_TRUE(Tap("UI Root/RaidLobby2/Rows/0/Buttons/Enter"));
    EXPECT_EQ(SceneDataPipe::instance().battleMode(), EnumData::BattleMode::Raid);
    app.Step(60);
    ASSERT_TRUE(March());
    BattlePlayer player(app);
    const bool isTurn = player.ReadUntil(player.IsTurn, 200);
    app.Step(30);
    app.SavePicture("raid_battle");
    ASSERT_TRUE(isTurn);
    ASSERT_TRUE(RaidBattleController::hasInstance());
    const RaidBattleController& boss = RaidBattleController::instance();
    EXPECT_EQ(boss.GetCurRes(EnumData::UnitResType::HP), full);
    ASSERT_TRUE(player.PlayUntil([&] { return boss.GetDeltaRes(EnumData::UnitResType::HP) > 0; }));
    const int damage = boss.GetDeltaRes(EnumData::UnitResType::HP);
    EXPECT_EQ(boss.GetCurRes(EnumData::UnitResType::HP), full - damage);
    EXPECT_EQ(boss.GetBattleStartRes(EnumData::UnitResType::HP), full);
}

TEST(RaidRules, TheNextEntryCostsMoreUpToTheLastPrice) {
    const SampleData data;
    using enum EnumData::RaidUseType;
    EXPECT_EQ(RaidManager::GetReentCost(PERSONAL, 0), 50);
    EXPECT_EQ(RaidManager::GetReentCost(GUILD, 1), 150);
    EXPECT_EQ(RaidManager::GetReentCost(PERSONAL, 9), 200);
    EXPECT_EQ(RaidManager::GetReentCost(ALL, 0), 99999);
}
