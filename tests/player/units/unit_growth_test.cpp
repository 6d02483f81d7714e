/*
 * Checks what a hero needs for the next class and for the next reinforcement. Promotion builds a
 * player whose class row has a single condition, given as column names and cells, so each case can
 * try another kind of condition. The tests then ask how far that condition is met, whether growing
 * the hero alone would meet it, and which items and level a reinforcement calls for.
 */
#include "player/units/unit_growth.h"

#include <gtest/gtest.h>

#include "data/tables/units.h"
#include "player/units/user_unit_trees.h"
#include "support/heroes.h"

namespace {

// Hero 1 needs one condition for its next class; the player has recruited both heroes, along two lineages.
struct Promotion {
    // The first value in cells fills the type column, and the others follow the order of columns.
    // Hero 1 starts at reinforcement 2. Nodes 11 and 12 are purchased, in sets 1 and 2, while node
    // 13 is only unlocked and doesn't count as recruited.
    explicit Promotion(const std::string& columns, const std::string& cells)
        : player({}, {{"UnitJobLvs",
                       "id:int\tunitId:int\tjobLv:int\ttype:ints\t" + columns + "\n1\t1\t1\t" + cells},
                      {"UnitTreeNodes", "id:int\tsetId:int\tgetId:int\n11\t1\t1\n12\t2\t2\n13\t2\t3\n"}}) {
        player.Take(R"({"unitTreeNodes":{"upserted":[{"node_id":11,"status":"PURCHASED"},
            {"node_id":12,"status":"purchased"},{"node_id":13,"status":"unlocked"}]}})");
        player.TakeHero(R"("exp":1900,"reinforce_lev":2)");
    }
    std::string Count() const {
        // The lists of a row run in parallel, one entry per condition, so index 0 picks the only
        // one there is.
        const auto condition = UnitGrowth::GetPromotionCondition(Row(), 0);
        return std::to_string(condition.count) + "/" + std::to_string(condition.target);
    }
    const UnitJobLv& Row() const { return *UnitGrowth::GetUnitJobLevel(player.Hero(1)); }

    mutable Heroes player;
};

}  // namespace

TEST(UnitGrowth, PromotionNeedsOtherHeroesToo) {
    // With tree id 0 the purchased nodes of all sets count, which gives 2/2; with set 2 only node
    // 12 does, which gives 1/2. A condition on one named hero shows that hero's reinforcement,
    // 2/3, and an unknown type such as 9 gives 0/1, so it is never met.
    const struct {
        const char *columns, *cells, *count;
    } cases[] = {
        {"num5:ints", "1\t5", "1/5"},
        {"typeTree:ints\ttreeId1:ints\tnum1:ints", "2\t3\t0\t2", "2/2"},
        {"typeTree:ints\ttreeId1:ints\tnum1:ints", "2\t2\t2\t2", "1/2"},
        {"typeUp:ints\tunitId2:ints\tequipLv:ints\tnum2:ints", "3\t1\t1\t3\t0", "2/3"},
        {"typeUp:ints\tunitId2:ints\tequipLv:ints\tnum2:ints", "3\t1\t3\t0\t0", "0/1"},
        {"typeLv:ints\tunitId3:ints\tlv:ints\tnum3:ints", "4\t1\t2\t5\t0", "0/1"},
        {"typeLv:ints\tlv:ints\tnum3:ints", "4\t3\t5\t2", "1/2"},
        {"typejobLv:ints\ttreeId4:ints\tjobLv4:ints\tnum4:ints", "5\t2\t1\t0\t1", "1/1"},
        {"num5:ints", "9\t5", "0/1"},
    };
    for (const auto& [columns, cells, count] : cases) {
        const Promotion promotion(columns, cells);
        EXPECT_EQ(promotion.Count(), count) << cells;
        // Compares the digits on both sides of the slash, which works as long as both numbers have
        // one digit.
        EXPECT_EQ(UnitGrowth::canPromote(promotion.player.Hero(1)), count[0] == count[2]) << cells;
    }
    // The type needs a number from num5, and an empty list must fail loudly instead of counting as
    // zero.
    EXPECT_THROW(Promotion("num5:ints", "1\t").Count(), std::runtime_error);

    const Promotion nearly("typeUp:ints\tequipLv:ints\tnum2:ints", "3\t3\t3\t1");
    EXPECT_EQ(nearly.Count(), "0/1");
    EXPECT_FALSE(UnitGrowth::IsVaildPromotionCondition(nearly.Row(), 0));
}

// Nothing is spent on a hero whom growing alone doesn't bring to the next class.
TEST(UnitGrowth, GrowingMeetsOnlyConditionsOnTheHeroItself) {
    const std::string ofReinforcement = "typeUp:ints\tunitId2:ints\tequipLv:ints\tnum2:ints";
    // The level to reach is the one the condition asks for, but never below the hero's present 2:
    // asked for 3 it is 3, asked for 1 it stays 2. It is given even where another hero would have
    // to reach it, so it must be read together with FindObstacle.
    const struct {
        std::string columns;
        const char* cells;
        bool isEnough;
        int reinforceLevel;
    } cases[] = {
        {"num5:ints", "1\t5", false, 2},
        {ofReinforcement, "3\t1\t1\t3\t0", true, 3},
        {ofReinforcement, "3\t1\t2\t3\t0", false, 3},
        {ofReinforcement, "3\t3\t0\t3\t1", true, 3},
        {ofReinforcement, "3\t3\t0\t3\t2", false, 3},
        {ofReinforcement, "3\t3\t0\t1\t1", true, 2},
        {"typeLv:ints\tunitId3:ints\tlv:ints\tnum3:ints", "4\t1\t2\t5\t0", false, 2},
    };
    for (const auto& each : cases) {
        const Promotion promotion(each.columns, each.cells);
        const UserUnit& hero = promotion.player.Hero(1);
        EXPECT_EQ(UnitGrowth::FindObstacle(hero, promotion.Row()).IsEmpty(), each.isEnough) << each.cells;
        EXPECT_EQ(UnitGrowth::GetReinforceLevelToPromote(hero, promotion.Row()), each.reinforceLevel)
            << each.cells;
    }
}

TEST(UnitGrowth, ReinforcementAsksForBetterItems) {
    // Items 21, 22 and 23 are the tier 2 items for the three slots, and 24 is a kit of tier 1. The
    // level needed is the highest unitLv among the next items, here the 7 of item 22.
    Heroes player({}, {{"Items", Heroes::Sheet(R"(id:int slot:int itemType:int tier:int unitLv:int
21 1 1 2 5
22 2 9 2 7
23 3 12 2 6
24 3 12 1 1)")},
                       {"Jobs", Heroes::Sheet("id:int itemType:ints\n70 1,9,12")}});
    UserUnit& hero = player.Hero(1);
    player.TakeHero(R"("exp":600,"weapon":21,"armor":22,"kit":24)");
    EXPECT_EQ(UnitGrowth::GetMinLevelToReinforce(hero), 7);
    EXPECT_FALSE(UnitGrowth::canReinforce(hero));
    EXPECT_FALSE(UnitGrowth::IsNextItemReady(hero, EnumData::ItemSlotType::KIT));
    // The level was already high enough; the kit of tier 1 alone held the reinforcement back.
    player.TakeHero(R"("kit":23)");
    EXPECT_TRUE(UnitGrowth::canReinforce(hero));
    // At reinforcement 2 the next items would be of tier 3, and the table has none.
    hero.SetReinforceLevel(2);
    EXPECT_FALSE(UnitGrowth::CanEquipNextItem(hero, EnumData::ItemSlotType::KIT))
        << "the hero has no further item";
    hero.SetReinforceLevel(3);
    EXPECT_TRUE(UnitGrowth::IsMaxReinforceLevel(hero));
}
