/*
 * Covers battle fields from four sides: what a held field yields, which ones have been attacked
 * today, who defends them and how a defence is arranged without the player's help. Fields, attack
 * groups and defence groups are separate records joined by the field's id, and the lists of units
 * arrive as text that has to be parsed. Yield, search and attacks depend on the clock, so those
 * tests set it before they ask.
 */
#include "player/land/user_battle_fields.h"

#include <gmock/gmock.h>

#include "support/known_player.h"

using testing::ElementsAre;

TEST(UserBattleFields, YieldByTheHour) {
    KnownPlayer player{{"BattleFields", "id:int\tmaxOccupation:int\n3\t7200\n4\t86400\n"}};
    player.Take(R"({"battleFields":{"upserted":[
        {"pd_id":3,"pd_index":1,"owner_id":7,"owner_change_date":"2020-03-01 10:00:00",
         "search_date":"2020-03-01 10:00:00"},
        {"pd_id":4,"owner_change_date":"2020-03-01 10:00:00"},{"pd_id":5}]}})");
    const UserBattleFields& fields = *player.mine.battleFields;
    // At 100 an hour field 3 reaches its limit after 7200 seconds, hence 200. An hour and a half
    // gives 150, or half of that as loot, though the limit shown stays 200. Field 4 may run for 24
    // hours, hence 2400. Field 5 has neither a table row nor a date and yields nothing.
    const struct {
        const char* now;
        int fieldId;
        bool isLoot;
        int value, maxValue;
    } cases[] = {{"2020-03-01 11:30:00", 3, false, 150, 200},
                 {"2020-03-01 11:30:00", 3, true, 75, 200},
                 {"2020-03-01 13:00:00", 3, false, 200, 200},
                 {"2020-03-01 13:00:00", 4, false, 300, 2400},
                 {"2020-03-01 13:00:00", 5, false, 0, 0}};
    for (const auto& each : cases) {
        player.SetTime(each.now);
        const auto value = fields[each.fieldId]->GetRewardValue(100, each.isLoot);
        EXPECT_EQ(std::pair(value.nowValue, value.maxValue), std::pair(each.value, each.maxValue))
            << each.now << ' ' << each.fieldId;
    }
    // A search lasts six minutes, and the sixth full minute no longer belongs to it.
    player.SetTime("2020-03-01 10:05:59");
    EXPECT_TRUE(fields[3]->IsSearching());
    player.SetTime("2020-03-01 10:06:00");
    EXPECT_FALSE(fields[3]->IsSearching());
    // A missing owner_id means that nobody owns the field now, but a missing pd_index keeps the
    // old one, as the text below shows.
    player.Take(R"({"battleFields":{"upserted":[{"pd_id":3}],"deleted":[{"pd_id":4},{"pd_id":5}]}})");
    EXPECT_EQ(fields[3]->OwnerId, 0u);
    EXPECT_EQ(fields.SerializeToInfo(), R"([{"fieldId":3,"index":1}])");
}

TEST(UserBattleFields, AreAttackedOnceADay) {
    KnownPlayer player;
    player.SetTime("2020-03-02 12:00:00");
    player.Take(R"({"battleFieldAttackGroups":{"upserted":[
        {"srl":1,"field_id":3,"units":"[1001,1002]","upd_date":"2020-03-01 23:59:00"},
        {"srl":2,"field_id":4,"units":"1003,,1004","upd_date":"2020-03-02 00:00:00"},
        {"srl":3,"field_id":5,"units":"[1005]","upd_date":"2020-03-01 10:00:00"},
        {"srl":4,"field_id":5,"upd_date":"2020-03-02 10:00:00"}]}})");
    const UserBattleFieldAttackGroups& groups = *player.mine.battleFieldAttackGroups;
    EXPECT_THAT(groups[1]->Units, ElementsAre(1001, 1002));
    // Only groups of the current calendar day count. Group 1 set out one minute before midnight
    // and its heroes are free again; group 2 left at midnight and is still bound. The empty place
    // in its list is skipped.
    EXPECT_THAT(groups.GetAllAttackGroupUnitId(), ElementsAre(1003, 1004));
    EXPECT_FALSE(groups.IsAttackGroup(1001));
    EXPECT_EQ(groups.GetAttackFieldId(1004), 4);
    // IsAttackField says whether a field can still be attacked. Field 5 is closed by group 4,
    // which is of today although it names no units; the older group 3 wouldn't close it.
    const std::pair<int, bool> canBeAttacked[] = {{3, true}, {4, false}, {5, false}, {6, true}};
    for (const auto& [fieldId, can] : canBeAttacked) EXPECT_EQ(groups.IsAttackField(fieldId), can) << fieldId;
}

TEST(UserBattleFields, HaveDefendersByArea) {
    KnownPlayer player;
    // The records with area_id 99 hold soldier decks in u and not heroes, so the lists of heroes
    // leave them out.
    player.Take(R"({"battleFields":{"upserted":[{"pd_id":3}]},"battleFieldDefenseGroups":{"upserted":[
        {"srl":1,"field_id":3,"area_id":0,"units":"[{\"p\":2,\"u\":1001,\"w\":50},{\"p\":3,\"u\":1002}]"},
        {"srl":2,"field_id":3,"area_id":99,"units":"[{\"u\":3}]"},
        {"srl":3,"field_id":9,"area_id":0,"units":"[{\"u\":1003,\"k\":51}]"},
        {"srl":4,"field_id":9,"area_id":99,"units":"[{\"u\":3},{\"u\":4}]"}]}})");
    const UserBattleFieldDefenseGroups& groups = *player.mine.battleFieldDefenseGroups;
    EXPECT_THAT(groups.GetAllDefenseGroupUnitId(), ElementsAre(1001, 1002)) << "field 9 isn't the player's";
    EXPECT_THAT(groups.GetDefenseGroupUnitId(9), ElementsAre(1003));
    EXPECT_EQ(groups.GetDefenseFieldId(1002), 3);
    EXPECT_FALSE(groups.IsDefenseGroup(1002, 3));
    EXPECT_EQ(std::pair(groups.GetDefenseSoldierDeckId(3), groups.GetDefenseSoldierDeckId(9)),
              std::pair(3, 0));
    EXPECT_EQ(groups.GetAssignedSoldierDeckCount(3), 1);
    EXPECT_EQ(groups.GetDefenseUnitEquippedItem(50)->unitId, 1001);
    EXPECT_EQ(groups.GetDefenseUnitEquippedItem(51), nullptr);
    // Hero 1002 wears nothing, but 0 stands for an empty place and must not find that hero.
    EXPECT_EQ(groups.GetDefenseUnitEquippedItem(0), nullptr);
    // Changing the group's own Units doesn't reach the server's view of the defence, which still
    // has item 50.
    groups[1]->Units[0].SetEquipItem(60, 0, 0);
    EXPECT_EQ(groups.GetDefenseServerUnit(1001, 0)->weaponTreasure, 50u);
}

TEST(UserBattleFields, ArrangeTheirDefence) {
    KnownPlayer player{
        {"BattleFieldNpcGroupTypes",
         "id:int\tbattleFieldId:int\tbfGroup0:int\tbfGroup1:int\tbfGroup2:int\n1\t3\t1\t0\t1\n"},
        {"BattleFieldNpcGroups",
         "id:int\tbattleFieldId:int\tbfGroup:int\tunitPosition1:int\ttype1:int\t"
         "unitPosition2:int\ttype2:int\tunitPosition3:int\ttype3:int\ttype4:int\ttype5:int\n"
         "1\t3\t0\t4\t2\t5\t3\t6\t3\t2\t2\n2\t3\t1\t7\t2\t7\t2\t7\t2\t2\t2\n"},
        {"Units", "id:int\tjobType:int\n1001\t1\n1002\t2\n1003\t1\n"},
        {"JobTypes", "id:int\tdeckType:int\n1\t1\n2\t2\n"}};
    player.Take(R"({"units":{"upserted":[{"srl":1,"unit_id":1001},{"srl":2,"unit_id":1002},
        {"srl":3,"unit_id":1003}]}})");
    EXPECT_EQ(UserBattleFields::GetAutoDefenseDeck(8), std::nullopt);
    // Each deck is the text to be sent for one area. Places 5 and 6 ask for the same type, which
    // only hero 1002 has, so 1003 takes place 6 although that hero shares its job with 1001.
    const auto deck = *UserBattleFields::GetAutoDefenseDeck(3);
    EXPECT_EQ(deck[0], R"([{"p":4,"u":1001},{"p":5,"u":1002},{"p":6,"u":1003}])")
        << "other heroes fill the places of a missing archer, and each hero stands once";
    EXPECT_EQ(deck[1], "[]") << "no hero is left for the area";
    EXPECT_EQ(deck[2], "[]") << "the area has no places for heroes";
}
