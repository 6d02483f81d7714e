// The store room: what is in it, in which order, and what its button does.
#include "core/texts/localization.h"
#include "data/tables/items.h"
#include "engine/widgets/label.h"
#include "heroes/inventory/panel_inventory.h"
#include "player/goods/user_items.h"
#include "player/goods/user_subscriptions.h"
#include "world/entered_world_map.h"

namespace {

struct Inventory : EnteredWorldMap {
    // Waits until input is open, since a request closes it and the tap would be lost, then gives
    // the panel 12 steps to react before the next line reads it. A failed ASSERT here leaves only
    // this helper, so the calling test goes on.
    void Tap(const std::string& path) {
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap(path);
        app.Step(12);
    }
    // The names come in the order in which the stage finds the rows, so comparing two results
    // compares the sorting as well as the contents.
    std::vector<std::string> Names() {
        std::vector<std::string> names;
        for (const InventoryListItem* const row : app.stage().FindComponents<InventoryListItem>())
            names.emplace_back(row->object().Find("Name")->Get<engine::Label>()->text());
        return names;
    }
    void Choose(int row) {
        Tap("Inventory/BtnSort");
        app.SavePicture("inventory_order");
        app.Tap(*app.Get("Inventory/Categories/List/Scroll View/Grid").Child(row));
        app.Step(12);
    }
};

}  // namespace

TEST_F(Inventory, IsSortedAndItsThingsAreUsed) {
    Enter();
    PanelInventory::Show();
    app.Step(20);
    // The list's first order is the yardstick for the later ones. At least five rows must be
    // there, or a changed order would show little.
    const auto byKind = Names();
    ASSERT_GT(byKind.size(), 4u);
    app.SavePicture("inventory");
    Tap("Inventory/BtnEquipment");
    app.SavePicture("my_item");
    Tap("MyItem/Close");
    Choose(1);
    EXPECT_NE(Names(), byKind);
    Choose(0);
    EXPECT_EQ(Names(), byKind);
    Choose(0);  // choosing the same order again reverses it
    EXPECT_NE(Names().front(), byKind.front());

    constexpr int subscription = 3080001;
    constexpr auto energy = EnumData::SubScriptionType::Energy_Day_31;
    // The subscription has to be off at first, or the wait at the end would succeed without the
    // item being used.
    ASSERT_FALSE(player.subScriptions->ActiveSelf(energy));
    // The row is found by its shown name, the localized name from the item's table row. The break
    // follows the tap directly, so no row pointer is used after the list may have changed.
    for (const InventoryListItem* const row : app.stage().FindComponents<InventoryListItem>())
        if (row->object().Find("Name")->Get<engine::Label>()->text() ==
            Localization::Get(player.items->GetItem(subscription)->itemInfo->name)) {
            app.Tap(row->object());
            break;
        }
    app.Step(12);
    app.SavePicture("inventory_subscription");
    Tap("Inventory/BtnGainInfo");
    app.SavePicture("inventory_use");
    Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    // Using the item has two effects: the subscription runs, and the consumable is gone from the
    // bag.
    EXPECT_TRUE(app.WaitUntil([&] { return player.subScriptions->ActiveSelf(energy); }));
    EXPECT_FALSE(player.items->HasConsumable(subscription));
}
