/*
 * Reads the arena records of a player from server replies and checks the answers drawn from them:
 * the current run, its level and unit group, the shop offers, and the heroes with their treasures
 * and passives. Records are updated in place, so references and pointers taken before a reply show
 * its effect afterwards. Treasures are mirrored as ordinary items with serials of their own in
 * ArenaOwnData, and the tests translate between the two kinds of serial.
 */
#include "player/contests/user_arenas.h"

#include <gmock/gmock.h>

#include "data/tables/arena.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/goods/user_items.h"
#include "support/known_player.h"

using testing::ElementsAre;

TEST(UserArenas, KnowTheCurrentRun) {
    KnownPlayer player{{"ArenaLevels", "id:int\tlevel:int\tisLast:int\n1\t1\t0\n2\t10\t1\n3\t20\t1\n"}};
    player.Take(R"({"userArenas":{"upserted":[{"srl":1,"cur_level":5,"scenario":3,"open_shop_level":5},
            {"srl":2,"cur_level":5,"state":3},{"srl":3,"received_reward":1}]},
        "userArenaLevels":{"upserted":[{"level":5,"mission1":1,"mission3":1,"supply_list":"[[{\"u\":4}]]",
            "npc_group":"[{\"u\":7,\"p\":[1,2]},{\"u\":\"8\",\"w\":9}]"},{"level":0}]},
        "userArenaUnitGroups":{"upserted":[{"srl":1,"unit_list":"[11,12]"}]}})");
    const UserArenas& runs = *player.mine.userArenas;
    // Run 3 has its reward already, so the latest run still open is 2.
    EXPECT_EQ(runs.GetCurrentArenaInfo()->srl, 2u);
    // The level a run stands on counts as cleared once its state is 3: both runs are on 5, but run
    // 1 has cleared just 4.
    EXPECT_EQ(std::pair(runs[1]->clearLevel(), runs[2]->clearLevel()), std::pair(4, 5));
    EXPECT_TRUE(runs[1]->IsOpenShop());
    EXPECT_THAT(runs.GetCurrentUnitGroup()->unitList, ElementsAre(11, 12));
    const auto level = runs.GetCurrentArenaLevel();
    // Two of the missions are done, the first and the third.
    EXPECT_EQ(level->stamp(), 2);
    // The group arrives as JSON text inside the JSON, and its unit numbers may be strings.
    EXPECT_EQ(level->npcGroup[1].weaponId, 9);
    EXPECT_FALSE(level->supplyList.is_null());
    // Level 0 has no row in the table and falls back to the row of level 1.
    EXPECT_EQ((*player.mine.userArenaLevels)[0]->GetPd()->id, 1);
    // Two rows are marked as last, and the lower level, 10, is the maximum.
    EXPECT_EQ(UserArenaLevels::maxLevel(), 10);

    // A field left out of a repeated record is treated field by field: scenario and supply list
    // are reset, while the unit list stays.
    player.Take(R"({"userArenas":{"upserted":[{"srl":1},{"srl":2,"received_reward":1}]},
        "userArenaLevels":{"upserted":[{"level":5,"npc_group":""}]},
        "userArenaUnitGroups":{"upserted":[{"srl":1}]}})");
    EXPECT_EQ(runs[1]->scenario, 0) << "a run without a scenario has none";
    EXPECT_EQ(level->npcGroup.size(), 2u);
    EXPECT_TRUE(level->supplyList.is_null());
    // Run 2 has now received its reward, so run 1 becomes the current one.
    EXPECT_EQ(runs.GetCurrentArenaInfo(), runs[1]);
    EXPECT_THAT(runs.GetCurrentUnitGroup()->unitList, ElementsAre(11, 12));
}

TEST(UserArenas, OfferHeroesInTheShop) {
    KnownPlayer player;
    player.Take(R"({"userArenaShopItems":{"upserted":[
        {"shop_index":0,"sale_type":1,"sale_detail":"{\"u\":7,\"k\":3}"},{"shop_index":1,"sale_type":2,
         "sale_detail":"{\"u\":7}"}]}})");
    // This reply leaves the sale detail out, and the kit read earlier must survive it.
    player.Take(R"({"userArenaShopItems":{"upserted":[{"shop_index":0,"purchased":1}]}})");
    const UserArenaShopItems& offers = *player.mine.userArenaShopItems;
    EXPECT_EQ(offers[0]->saleDetail.kitId, 3);
    EXPECT_TRUE(offers[0]->purchased);
    // With sale type 2 the detail isn't read as a hero, though the text names unit 7.
    EXPECT_EQ(offers[1]->saleDetail.unitId, 0);
}

namespace {

// The player is declared before the references into its data because members are initialized in
// that order. The constructor body runs last, when the tables are loaded and the references are
// bound.
struct UserArenaUnitsTest : testing::Test {
    UserArenaUnitsTest() {
        player.Take(R"({"user":{"user_id":7},"userArenaTreasures":{"upserted":[{"srl":1,"treasure_id":501}]},
            "userArenaPassives":{"upserted":[{"srl":1,"passive_id":70},
                {"srl":2,"passive_id":70,"is_lock":2,"owner_unit":1001},
                {"srl":3,"passive_id":70,"is_lock":1,"owner_unit":1001}]},
            "userArenaUnits":{"upserted":[
                {"srl":21,"unit_id":1001,"preset_id":4,"weapon":1,"kit":99,"passive1":1,"passive5":2},
                {"srl":22,"unit_id":1002,"passive1":3}]}})");
    }
    KnownPlayer player{{"Units", "id:int\tname:text\n1001\t가\n1002\t나\n"},
                       {"Items", "id:int\tslot:int\n501\t4\n502\t4\n"},
                       {"ArenaPassiveLists", "id:int\tpassive:int\tvalue:int\n"}};
    UserArenaUnits& units = *player.mine.userArenaUnits;
    UserArenaTreasures& treasures = *player.mine.userArenaTreasures;
    ArenaOwnData& arena = ArenaOwnData::instance();
};

}  // namespace

TEST_F(UserArenaUnitsTest, HaveHeroesThatWearTheirTreasures) {
    const auto hero = arena.units->GetUserUnitFromID(1001);
    const std::uint64_t itemSrl = treasures.Srl2ItemSrl(1);
    EXPECT_EQ(hero->weaponTre(), itemSrl);
    EXPECT_EQ(arena.GetUnitEquippedSrl(itemSrl), 21u);
    EXPECT_EQ(units.GetArenaUnit(hero.get()), units[21]);
    EXPECT_THAT(arena.GetInventoryItems(EnumData::ItemSlotType::ALL, nullptr, false), ElementsAre(itemSrl));
    // The last argument leaves out what a hero wears, and the one treasure is worn by unit 21.
    EXPECT_TRUE(arena.GetInventoryItems(EnumData::ItemSlotType::ALL, nullptr, true).empty());

    // The same treasure again changes nothing; another takes its place.
    player.Take(R"({"userArenaTreasures":{"upserted":[{"srl":1}]}})");
    EXPECT_EQ(treasures.Srl2ItemSrl(1), itemSrl);
    player.Take(R"({"userArenaTreasures":{"upserted":[{"srl":1,"treasure_id":502}]},
        "userArenaUnits":{"upserted":[{"srl":21},{"srl":23,"unit_id":1001,"deleted":1}]}})");
    // A changed treasure id makes a new item under a new serial, so the old serial leads nowhere
    // in either direction.
    EXPECT_EQ((*arena.items)[itemSrl], nullptr);
    EXPECT_EQ((*arena.items)[treasures.Srl2ItemSrl(1)]->id, 502);
    EXPECT_EQ(treasures.ItemSrl2Srl(itemSrl), 0u);
    EXPECT_EQ(units.GetArenaUnit(hero.get()), units[23]) << "the last record for the hero counts";
    EXPECT_THAT(units.GetUnitIds(), ElementsAre(1001, 1002));
    EXPECT_EQ(arena.GetUserUnits().size(), 2u);
}

TEST_F(UserArenaUnitsTest, HavePassivesThatCanBeBoundToAHero) {
    // Passive 3 sits on unit 22, hero 1002, while its record is locked to hero 1001: the wearer is
    // found, but it doesn't count as equipped. Passive 9 doesn't exist.
    const std::tuple<int, bool, int> cases[] = {{1, true, 21}, {2, true, 21}, {3, false, 22}, {9, false, 0}};
    for (const auto& [srl, isEquipped, wearer] : cases) {
        const auto passiveSrl = static_cast<std::uint64_t>(srl);
        EXPECT_EQ(units.IsEquippedPassive(passiveSrl), isEquipped) << srl;
        EXPECT_EQ(units.GetEquippedUnitPassive(passiveSrl), static_cast<std::uint64_t>(wearer)) << srl;
    }
    JsonWriter writer;
    writer.Write(*units[21]);
    // Serials are written as the ids behind them: weapon 1 becomes 501 and passives 1 and 2 both
    // become 70. Kit 99 matches no treasure and becomes 0.
    EXPECT_EQ(writer.text(), R"({"unit_id":1001,"preset_id":4,"weapon":501,"armor":0,"kit":0,"passive1":70,)"
                             R"("passive2":0,"passive3":0,"passive4":0,"passive5":70})");
}
