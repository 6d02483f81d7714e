/*
 * Checks how a basket gathers the chosen item icons and turns them into the text of a request.
 * Icons are the keys: adding one gives its entry, whose count can then be set, and adding it again
 * gives the same entry.
 */
#include "commerce/store/basket.h"

#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "support/lord_at_home.h"
#include "ui/construction.h"
#include "ui/widgets/goods/item_ui.h"

struct BasketTest : LordAtHome {
    ItemUI& Show(int itemId) {
        // The icon is placed on the UI root, so the stage owns it and the returned reference stays
        // usable during the test.
        auto* const icon = Util::InstantiateOnUIRoot(PrefabsLib::itemUI())->GetInChildren<ItemUI>();
        icon->SetItem(itemId);
        return *icon;
    }
};

TEST_F(BasketTest, BuysToolsByTheirNumberAndWeaponsOneByOne) {
    constexpr int potion = 3000001, sword = 3010011;
    ItemUI &tool = Show(potion), &weapon = Show(sword);
    Basket basket(EnumData::ShopMode::BUY);
    EXPECT_EQ(basket.ToText(), R"({"items":[]})");
    basket.Add(tool)->SetCount(3);
    basket.Add(weapon)->SetCount(2);
    EXPECT_EQ(basket.Add(tool), basket.Find(tool)) << "each item is in the basket once";
    EXPECT_TRUE(tool.isSelected());
    // Three potions make one entry with the amount 3, while two swords make two entries of 1. The
    // repeated Add above didn't reset the potion's count.
    EXPECT_EQ(basket.ToText(), R"({"items":[{"item_id":3000001,"amount":3},{"item_id":3010011,"amount":1},)"
                               R"({"item_id":3010011,"amount":1}]})");
    EXPECT_EQ(basket.GetTotalPrice(), 3 * tool.itemData()->price + 2 * weapon.itemData()->price);
    EXPECT_TRUE(basket.Remove(tool));
    EXPECT_FALSE(basket.Find(tool));
    // The icon was set from an item id alone and stands for nothing the player owns, so the basket
    // refuses it with null.
    EXPECT_FALSE(Basket(EnumData::ShopMode::SELL).Add(tool)) << "only the player's own items can be sold";
}
