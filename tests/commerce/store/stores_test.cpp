/*
 * Trades in the stores of the game through their screens: the market, selling, the store that
 * restocks, and those of guilds, VIPs and exchanges. The fixture opens a store by its mode, and
 * Trade chooses a row, sets the number and answers the questions until no popup or only a notice
 * is left. The tests compare the player's goods before and after, and bring changes made directly
 * on the server to the client with a request. Earlier trades change the balance that later checks
 * start from, so their order can't be changed freely.
 */
#include <gmock/gmock.h>

#include "commerce/store/panel_exchange_store.h"
#include "commerce/store/panel_store.h"
#include "commerce/store/store_lists.h"
#include "data/tables/items.h"
#include "guild/guild_manager.h"
#include "player/goods/user_items.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/widgets/quantity_slider.h"
#include "world/entered_world_map.h"

using namespace engine;
using EnumData::ShopMode;

namespace {

struct StoresTest : EnteredWorldMap {
    // The first frames let a tap or a new screen start its requests; otherwise the wait could
    // succeed before any of them had locked the input. The last frames let the result be drawn.
    void Settle() {
        app.Step(10);
        ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
        app.Step(20);
    }
    void Open(ShopMode mode) {
        PanelStore::Show(mode);
        Settle();
    }
    // Chooses the item in the store, and says yes to the questions. A notice stays.
    void Trade(std::string_view item, int count = 1) {
        for (auto* const row : app.stage().FindComponents<StoreItemUI>())
            if (row->object().Find("Name")->Get<Label>()->text().starts_with(Localization::Get(item))) {
                app.Tap(*row->object().Find("Name"));
                app.Step(5);
                break;
            }
        // A single item needs no change of the slider, which is then left as the store set it.
        if (count > 1)
            app.stage().FindComponent<QuantitySlider>()->Set({.min = 1, .max = count, .value = count});
        app.Tap("Detail/Trade");
        ASSERT_TRUE(
            app.WaitUntil([&] { return app.stage().FindComponent<PanelPopup2Buttons>() != nullptr; }));
        app.Step(10);
        // The popup is looked up anew in each round, because the last tap may have closed it or
        // led to another question. A popup with a single button is a notice and ends the loop, so
        // a caller can tell a refusal by the popup that remains.
        while (const auto* const popup = app.stage().FindComponent<PanelPopup2Buttons>()) {
            if (popup->Part("1btn/btn")->IsActive()) break;
            // Taps again while the popup stands: a running request can swallow a tap.
            const Object* const yes = popup->Part("2btn/btn_yes");
            app.Tap(yes->IsActive() ? *yes : *popup->Part("2btn/btn_purchase"));
            Settle();
        }
    }
    int Count(int itemId) const { return player.items->GetItemCount(itemId); }
};

}  // namespace

TEST_F(StoresTest, BuySellAndRestock) {
    Enter("lord");
    Open(ShopMode::MARKET);
    app.SavePicture("store_market");
    constexpr int potion = 3000397;
    const int owned = Count(potion), silver = player.info->silver();
    Trade("회복약");
    EXPECT_EQ(Count(potion), owned + 1);
    EXPECT_EQ(player.info->silver(), silver - 600);
    const auto priceColor = [&] { return app.Get("Detail/Trade/Icon/Label").Get<Label>()->color(); };
    const Color payable = priceColor();
    // With no silver the price must change its color, and with the real balance it must change
    // back. The second value also restores the balance after the purchase, which the sums below
    // rely on.
    for (const int left : {0, silver - 600}) {
        player.Deserialize(ParseJson(R"({"user":{"silver":)" + std::to_string(left) + "}}"));
        EXPECT_EQ(priceColor() == payable, left > 0);
    }
    // From here on the server reports success without any goods or a new balance. The client must
    // take error 0 as no error, so Trade must end without a notice.
    app.server().Answer("/store/purchaseItems", [](const JsonObject&) {
        return json::value{{"success", true}, {"packet", {{"error", 0}}}};
    });
    Trade("회복약");
    ASSERT_FALSE(app.stage().FindComponent<PanelPopup2Buttons>()) << "the purchase didn't fail";

    Open(ShopMode::SELL);
    app.SavePicture("store_sell");
    Trade("낡은 창");
    // The purchase cost 600 and the spear brings 50, so the balance is 550 below the start. The
    // replaced answer above took nothing.
    EXPECT_EQ(player.info->silver(), silver - 600 + 50);
    EXPECT_EQ(player.info->freeSilver, player.info->silver()) << "none of the silver was bought";
    constexpr int spear = 3010021;
    // Sells what is left of the spears, so that their row disappears and the choice has to move
    // on.
    Trade("낡은 창", Count(spear));
    EXPECT_EQ(app.Get("Detail/Name").Get<Label>()->text(), Localization::Get("낡은 갑옷"))
        << "the next entry takes the place of what was sold";

    // The filter is set just before another store opens, to show that it isn't carried over and
    // doesn't hide the goods there.
    app.Tap("Filter/KIT");
    app.Step(10);
    app.SavePicture("store_filter");
    Open(ShopMode::TRADE);
    app.SavePicture("store_trade");
    EXPECT_TRUE(app.stage().FindComponent<StoreItemUI>()) << "each store shows all its goods at first";
    const int gold = player.info->gold;
    app.Tap("Bottom/BtnRenewal");
    app.Step(20);
    app.SavePicture("store_restock");
    app.Tap(*app.stage().FindComponent<PanelPopup2Buttons>()->Part("2btn/btn_purchase"));
    Settle();
    // The price of restocking isn't fixed here; it matters only that gold was paid.
    EXPECT_LT(player.info->gold, gold);
    Open(ShopMode::VIP);
    app.SavePicture("store_vip");
}

TEST_F(StoresTest, GuildsAndEventsHaveStoresOfTheirOwn) {
    Enter("lord");
    // The guild must be known before its store opens. The lambda has no captures, since the
    // coroutine lives longer than the lambda object that starts it.
    HttpRequest::instance().StartRoutine([]() -> Routine { co_await GuildManager::RequestMyGuild(); }());
    Settle();
    Open(ShopMode::GUILD);
    app.SavePicture("store_guild");
    constexpr int potion = 3000397;
    const int owned = Count(potion);
    Trade("회복약");
    EXPECT_EQ(Count(potion), owned + 1);
    const StoreLists::List* const list = StoreLists::Find(ShopMode::GUILD);
    const auto entry =
        std::ranges::find(list->items, potion, [](const StoreItem& each) { return each.item->id; });
    ASSERT_NE(entry, list->items.end());
    // The stock is expected to start at a multiple of ten, so one purchase leaves a last digit of
    // 9, as in 10 to 9.
    EXPECT_EQ(entry->amount % 10, 9) << "the month's stock has one less";
    Open(ShopMode::MARKET);
    EXPECT_TRUE(app.Get("Tabs/tab_01").IsActive()) << "a shortcut may lead from one store to another";
    // Trade looks for rows on the whole stage, so this store is closed before the exchange opens.
    app.stage().FindComponent<PanelStore>()->ClosePanel();

    constexpr int lantern = 3100170, key = 3050001;
    app.server().Visit([](World& world) { GiveItems(world.Of(Mine().info->uid), lantern, 50); });
    HttpRequest::Send("/user/getDailyCount", {});
    app.Step(10);
    // The player may own some lanterns already, so at least 50 are awaited, not exactly 50.
    ASSERT_TRUE(app.WaitUntil([&] { return Count(lantern) >= 50 && Util::GetInputState(); }));
    const int keys = Count(key);
    PanelExchangeStore::Show();
    Settle();
    app.SavePicture("store_exchange");
    Trade("보물상자 열쇠");
    EXPECT_EQ(Count(key), keys + 1);
}
