/*
 * Checks when a technology is marked as new. A mark depends on two things: whether the next level
 * can be researched, judged by the tables and the player's rank, and whether the player has
 * already looked at that level, which the device remembers for each user id.
 */
#include "player/land/user_techs.h"

#include <gtest/gtest.h>

#include "data/tables/lords.h"
#include "engine/device/preferences.h"
#include "support/known_player.h"

TEST(UserTechs, AreNewUntilThePlayerHasLookedAtThem) {
    KnownPlayer player;
    player.Take(R"({"user":{"user_id":7}})");
    EXPECT_FALSE(UserTechs::IsNewTagDeactivated(5, 0));
    EXPECT_TRUE(UserTechs::SetNewTagDeactivation(5, 3));
    // Only a higher level is stored, so looking at level 2 after level 3 changes nothing and
    // returns false. A stored 3 covers each level up to 3, but not 4.
    EXPECT_FALSE(UserTechs::SetNewTagDeactivation(5, 2));
    EXPECT_TRUE(UserTechs::SetNewTagDeactivation(6, 1));
    EXPECT_TRUE(UserTechs::IsNewTagDeactivated(5, 3));
    EXPECT_FALSE(UserTechs::IsNewTagDeactivated(5, 4));
    EXPECT_EQ(player.app.preferences().GetText("UserTechLocalInfos_7"),
              R"({"m_id2LastCheckLevel":{"5":3,"6":1}})");
    player.Take(R"({"user":{"user_id":8}})");
    EXPECT_FALSE(UserTechs::IsNewTagDeactivated(5, 0)) << "another player has other marks";
}

TEST(UserTechs, CanBeResearchedFurtherOnceTheOneBeforeIsDone) {
    KnownPlayer player{{"Teches",
                        "id:int\tprevious:int\tmaxLv:int\tneedRank:ints\tcountry:int\n"
                        "1\t0\t2\t1,5\t11111\n2\t1\t3\t1,1,1\t11111\n3\t0\t1\t9\t11111"},
                       {"LevelExps", "id:int\tuserNeedEXP:int\tuserExpSum:int\n1\t-1\t0"}};
    player.Take(R"({"user":{"user_id":7},"techs":{"upserted":[{"tech_id":1,"lev":1}]}})");
    const Tech& second = *Rows<Tech>()[2];
    // Technology 2 follows technology 1, which has to reach its maxLv of 2 first and is still at
    // 1.
    EXPECT_FALSE(Util::IsTechUpgradable(second));
    // needRank has one entry for each level. Technology 1 is at level 1, so its second entry
    // counts and asks for rank 5; technology 3 asks for 9.
    EXPECT_EQ(Util::GetNeedNewTagTechCount(), 0) << "the first technology needs a higher rank";
    player.Take(R"({"techs":{"upserted":[{"tech_id":1,"lev":2}]}})");
    EXPECT_TRUE(Util::IsTechNeedNewTag(second, 0));
    EXPECT_EQ(Util::GetNeedNewTagTechCount(), 1);
    // Looking at technology 2 takes away its mark, although it can still be researched.
    UserTechs::SetNewTagDeactivation(2, 0);
    EXPECT_EQ(Util::GetNeedNewTagTechCount(), 0);
}
