/*
 * Checks which treasures pass the list filter and that choices are kept for each mode. A known
 * player gets four treasures, and the srls of those that pass are joined into a string, so "34"
 * means the third and the fourth. Every category is tried alone, from a fresh filter. After that
 * the last choice is stored, loaded again and finally spoilt in the preferences.
 */
#include "heroes/treasures/treasure_list_filter.h"

#include <gtest/gtest.h>

#include "engine/device/preferences.h"
#include "player/goods/user_items.h"
#include "support/known_player.h"

using Category = TreasureListFilter::Category;
using Mode = TreasureListFilter::Mode;

TEST(TreasureListFilter, NarrowsAListAndIsKept) {
    KnownPlayer player;
    player.Take(R"({"user":{"user_id":7},"items":{"upserted":[
        {"srl":1,"item_id":3020210,"amount":1,"locked":1},{"srl":2,"item_id":3020273,"amount":1},
        {"srl":3,"item_id":3020270,"amount":1},{"srl":4,"item_id":3020271,"amount":1}]},
        "treasureEnhances":{"upserted":[{"item_srl":3,"level":12,"max_level":12,"passive1":3300001,"passive2":0},
        {"item_srl":4,"level":12,"max_level":12}]}})");
    TreasureListFilter filter;
    const auto passing = [&] {
        std::string srls;
        for (const auto& item : *player.mine.items)
            if (filter.IsCheckedFilter(*item)) srls += std::to_string(item->srl);
        return srls;
    };
    // InitData drops what an earlier call chose; without it the categories would pile up and
    // narrow the list further.
    const auto only = [&](Category category, int value) {
        filter.InitData(Mode::PassiveChange);
        filter.Choose(category, TreasureListFilter::all, false);
        filter.Choose(category, value, true);
        return passing();
    };
    EXPECT_TRUE(filter.Load(Mode::PassiveChange));
    EXPECT_EQ(passing(), "1234");
    EXPECT_EQ(only(Category::Lock, 1), "1");
    EXPECT_EQ(only(Category::Enhance, 12), "34");
    EXPECT_EQ(only(Category::Slot, 6), "2");
    EXPECT_EQ(only(Category::Type, 0), "2") << "the filter treats all tools as one kind";
    // Treasure 4 has level 12 and no passives. Treasure 3 has its first passive but a zero for the
    // second, so it joins in on the next line.
    EXPECT_EQ(only(Category::PassiveEnhanceable, 1), "4") << "the treasure's first place is open and empty";
    EXPECT_EQ(only(Category::PassiveEnhanceable, 2), "34");
    EXPECT_EQ(only(Category::PassiveEnhanceable, 0), "12");

    // What is stored is the last choice made by only, the one that lets "12" pass.
    filter.Store(Mode::PassiveChange);
    EXPECT_TRUE(filter.Load(Mode::Enhance));
    EXPECT_EQ(passing(), "1234") << "each tab has its own filter";
    EXPECT_TRUE(filter.Load(Mode::PassiveChange));
    EXPECT_EQ(passing(), "12");
    // The key ends with the mode and the user's id, 7. Text that cannot be read makes Load return
    // false and leaves a filter that lets everything pass.
    player.app.preferences().SetText("TreasureFilter_PassiveChange_7", "{");
    EXPECT_FALSE(filter.Load(Mode::PassiveChange));
    EXPECT_EQ(passing(), "1234");
}
