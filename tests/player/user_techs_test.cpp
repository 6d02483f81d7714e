/*
 * Checks that the highest level looked at is remembered for each tech, stored under a key that
 * ends in the player's id.
 */
#include "player/user_techs.h"

#include <gtest/gtest.h>

#include "engine/preferences.h"
#include "support/known_player.h"

TEST(UserTechs, AreNewUntilThePlayerHasLookedAtThem) {
    KnownPlayer player;
    player.Take(R"({"user":{"user_id":7}})");
    EXPECT_FALSE(UserTechs::IsNewTagDeactivated(5, 0));
    EXPECT_TRUE(UserTechs::SetNewTagDeactivation(5, 3));
    // Level 2 is below the stored 3, so nothing changes: levels up to 3 count as seen, and 4 is
    // new.
    EXPECT_FALSE(UserTechs::SetNewTagDeactivation(5, 2));
    EXPECT_TRUE(UserTechs::SetNewTagDeactivation(6, 1));
    EXPECT_TRUE(UserTechs::IsNewTagDeactivated(5, 3));
    EXPECT_FALSE(UserTechs::IsNewTagDeactivated(5, 4));
    EXPECT_EQ(player.app.preferences().GetText("UserTechLocalInfos_7"),
              R"({"m_id2LastCheckLevel":{"5":3,"6":1}})");
    player.Take(R"({"user":{"user_id":8}})");
    EXPECT_FALSE(UserTechs::IsNewTagDeactivated(5, 0)) << "another player";
}
