/*
 * Walks through the season pass on the entered world map: progress is planted in the server's
 * record, then the pass is opened, bought for money and its rewards are taken. The order matters,
 * since the store must be initialized before anything is bought, and the last check rests on both
 * the planted progress and the purchase. Between taps the test waits for a popup or a state, then
 * lets some frames run before it saves a picture.
 */
#include "commerce/season_pass/popup_season_pass.h"

#include <gtest/gtest.h>

#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/season_pass/season_pass.h"
#include "player/goods/user_season_passes.h"
#include "server/game_server.h"
#include "support/middle_of_month.h"
#include "ui/celebrations/vip_level_up_effect.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/popup_get_reward.h"
#include "world/entered_world_map.h"

struct SeasonPassScreenTest : EnteredWorldMap {};
TEST_F(SeasonPassScreenTest, LeadsFromTheMapToItsRewards) {
    const MiddleOfMonth day;  // the pass isn't sold in the last days
    app.settings().Set("STORE_ASKS", "0");
    Enter();
    ZorvikIABManager& store = ZorvikIABManager::instance();
    store.StartRoutine(store.Init());
    ASSERT_TRUE(app.WaitUntil([&] { return store.isInitialized() && Util::GetInputState(); }));
    app.server().Visit([&](World& world) {
        // The record's key isn't known to the test, so it takes the first one. The player must
        // therefore have a season pass record already, or begin() would have nothing to point at.
        ServerRecords& passes = world.Of(player.info->uid)["userSeasonPasses"];
        passes.Change(passes.begin()->first)["exp"] = 350;
    });
    ASSERT_TRUE(app.WaitUntil([&] { return app.Get("Btn_SeasonPass").IsActive(); }));
    Press("Btn_SeasonPass");
    ASSERT_FALSE(app.stage().FindComponents<PopupSeasonPass>().empty());
    app.Step(40);
    app.SavePicture("season_pass");
    Press("PopupSeasonPass/BtnPurchase");
    app.Step(40);
    app.SavePicture("season_pass_pay");
    Press("Popup_SeasonPassPay/Buy");
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<PanelPopup2Buttons>() != nullptr; }));
    app.stage().FindComponent<PanelPopup2Buttons>()->ClosePanel();
    // The purchase and the celebration are awaited separately, because closing the notice doesn't
    // mean that the client already knows of either.
    ASSERT_TRUE(app.WaitUntil([&] { return player.userSeasonPasses->cashshopItemPurchased(); }));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<VipLevelUpEffect>() != nullptr; }))
        << "the money has raised the VIP level";
    app.Step(150);
    app.SavePicture("season_pass_vip_level");
    app.Tap(engine::Vec2{640, 700});
    app.Step(60);
    app.SavePicture("season_pass_bought");
    Press("PopupSeasonPass/BtnClear");
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<PopupGetReward>() != nullptr; }));
    app.Step(60);
    app.SavePicture("season_pass_taken");
    using SeasonPassUIUtil::Track;
    // The 350 exp reach level 3, and a single press of BtnClear takes the rewards up to it on both
    // tracks.
    EXPECT_EQ(SeasonPassUIUtil::TakenLevel(Track::normal), 3);
    EXPECT_EQ(SeasonPassUIUtil::TakenLevel(Track::elite), 3);
}
