/*
 * Feeds one server reply about an opponent through OpponentUserData and checks whether a row of
 * MatchPresets replaces what the reply says. The row takes effect when its save flag has its value
 * and the attacked town is its own. A second test fills the enemy store from the player's own data
 * and checks what becomes a new object and what stays shared. Both stores are singletons, and the
 * attacked town is read from another one.
 */
#include "player/contests/opponent_user_data.h"

#include <gmock/gmock.h>

#include "player/goods/user_items.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_techs.h"
#include "player/land/user_towns.h"
#include "player/units/npc_data.h"
#include "player/units/user_soldiers.h"
#include "player/units/user_units.h"
#include "support/known_player.h"
#include "world/map/world_map_control_flow.h"

TEST(OpponentUserData, IsWhoTheTutorialWants) {
    KnownPlayer player{
        {"MatchPresets",
         "id:int\ttown:int\tsaveflagId:int\tvalue:int\tcastleLv:int\tnationName:text\tlordUnitId:int\t"
         "mayorUnitId:int\tunitId:ints\tunitLv:ints\tslot:ints\tsoldierId:ints\tsoldierLv:ints\n"
         "1\t5\t8\t1\t3\t촉\t1001\t1002\t1002,1003\t4,6\t7,9\t21,22\t2,3\n"},
        {"Towns", "id:int\n5\n6\n"},
        {"Units", "id:int\tname:text\n1001\t가\n1002\t나\n1003\t다\n1004\t라\n"}};
    // Flag 8 with value 1 is what the preset row asks for, so from here on the attacked town alone
    // decides whether the row applies.
    player.Take(R"({"saveFlags":{"upserted":[{"flag_id":8,"save_value":1}]}})");
    const json::value told = ParseJson(R"({"user":{"user_id":9},"auth":{"nation_name":"위"},
        "units":{"upserted":[{"srl":50,"unit_id":1003},{"srl":51,"unit_id":1004}]},
        "townDefenseDecks":{"upserted":[{"unit_id":1004,"town_id":5}]},
        "soldiers":{"upserted":[{"srl":1,"soldier_id":21,"lev":9}]},
        "techs":{"upserted":[{"tech_id":1,"lev":7}]}})");
    OpponentUserData& opponent = OpponentUserData::instance();
    WorldMapControlFlow::instance().controlTownId = 6;
    opponent.Deserialize(told);
    EXPECT_EQ(opponent.info->nationName, "위") << "the tutorial is about another town";

    WorldMapControlFlow::instance().controlTownId = 5;
    opponent.Deserialize(told);
    EXPECT_EQ(opponent.info->nationName, "촉");
    EXPECT_TRUE(opponent.units->HaveUnit(1001));
    // The reply already has unit 1003 under serial 50, and the preset keeps that serial.
    EXPECT_EQ(opponent.units->GetSrlFromID(1003), 50u);
    std::vector<std::pair<int, int>> defenders;
    // Unit and slot lists of the preset pair up by index: 1002 stands at 7, 1003 at 9. Unit 1004,
    // which the reply puts in town 5, is gone.
    for (const auto& each : opponent.defenseDecks->GetUnitsIn(5))
        defenders.emplace_back(each->unitID, each->BFIndex);
    EXPECT_THAT(defenders, testing::ElementsAre(std::pair(1002, 7), std::pair(1003, 9)));
    // The owner is the user id of the reply, while mayor and durability come from mayorUnitId and
    // castleLv of the preset.
    const UserTown& town = *(*opponent.towns)[5];
    EXPECT_EQ(std::tuple(town.owner(), town.mayorUnitId, town.durability), std::tuple(9u, 1002, 3));
    EXPECT_THAT((*opponent.soldierDecks)[1]->soldierIds, testing::ElementsAre(21, 22, 0, 0));
    // The preset's level 2 wins over the 9 of the reply.
    EXPECT_EQ(opponent.soldiers->GetUserSoldierLevel(21), 2);
    EXPECT_EQ(opponent.soldiers->GetUserSoldierLevel(22), 3);
    EXPECT_EQ((*opponent.techs)[1]->level, 0);
}

TEST(NPCData, TakesCopies) {
    KnownPlayer player{{"Units", "id:int\tname:text\n1001\t가\n"},
                       {"Items", "id:int\tslot:int\n501\t4\n7\t10\n"}};
    player.Take(R"({"user":{"user_id":9},"items":{"upserted":[{"srl":30,"item_id":501,"amount":1}]},
        "units":{"upserted":[{"srl":50,"unit_id":1001,"weapon_tre":30}]},
        "techs":{"upserted":[{"tech_id":1,"lev":7}]}})");
    (*player.mine.units)[50]->SetEquippedTreasure(UserUnit::EquipSlot::WeaponTreasure, 30);
    NPCData& enemy = *EnemyData::instance();
    enemy.CopyUnit(player.mine, 1001);
    // The player has no unit 1002, so this adds nothing and the size stays 1.
    enemy.CopyUnit(player.mine, 1002);
    ASSERT_EQ(enemy.units->size(), 1);
    const UserUnit& copy = **enemy.units->begin();
    EXPECT_EQ(copy.uid, 2u);
    // The weapon is copied along with its wearer and gets a serial of its own, so the copy must
    // not point at the player's item 30.
    EXPECT_NE(copy.weaponTre(), 30u);
    EXPECT_EQ((*enemy.items)[copy.weaponTre()]->id, 501);
    enemy.CopyTech(*player.mine.techs);
    (*player.mine.techs)[1]->level = 8;
    // Techs are shared, unlike units: a later change to the player's record shows up here.
    EXPECT_EQ((*enemy.techs)[1]->level, 8);
    EXPECT_EQ((*enemy.items)[enemy.AddConsumable(7, 3)]->count, 3);
    EXPECT_EQ(enemy.AddConsumable(8, 3), 0u);
    EXPECT_THROW(enemy.AddConsumable(501, 1), std::invalid_argument);
}
