/*
 * Plays the town scene with taps and keys against a game server whose data the tests can also
 * change directly. The scene tests enter a town, act, and wait until the client's objects or the
 * open windows show the outcome before comparing. Amounts are read before an action, because the
 * checks are on differences. The last test taps nothing and asks the upgrade plan directly.
 */
#include <gmock/gmock.h>

#include "core/zorvik_load_indicator.h"
#include "engine/widgets/label.h"
#include "player/land/user_towns.h"
#include "server/game_server.h"
#include "ui/ui_components.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_control_flow.h"
#include "world/menu/panel_town_list.h"
#include "world/nation/popularity.h"
#include "world/town/building_upgrades.h"
#include "world/town/panel_popup_upgrade_building.h"
#include "world/town/popup_town_info_list.h"
#include "world/town/town_main_controller.h"

namespace {

using EnumData::TownBuildingType;
constexpr int capital = 4500001;

// The waiting steps shared by the tests. An ASSERT inside a helper ends only that helper, so after
// a failed arrival the test itself still runs on.
struct TownSceneTest : EnteredWorldMap {
    void Arrive(const char* scene) {
        // The scene's name alone is not enough: loading must have ended and input must be
        // accepted, or the next tap could be lost.
        ASSERT_TRUE(app.WaitUntil([&] {
            return LoadedSceneCheckUtil::currentScene() == scene &&
                   !ZorvikLoadIndicator::instance().isLoading() && Util::GetInputState();
        })) << scene;
        app.Step(30);
    }
    // Goes straight to the town through the control flow, without the map taps that the first test
    // covers.
    void EnterTown(const char* beginning, int townId = capital) {
        Enter(beginning);
        WorldMapControlFlow::instance().ManageTown(townId);
        Arrive("Town");
    }
    void Picture(const char* name) {
        // Gives a window opened by the tap just before time to settle, so callers need no steps of
        // their own.
        app.Step(40);
        app.SavePicture(name);
    }
    std::string Text(std::string_view path) { return app.stage().Find(path)->Get<engine::Label>()->text(); }
};

}  // namespace

TEST_F(TownSceneTest, IsBuiltUpByTaps) {
    Enter("lord");
    app.WaitUntil([] { return Util::GetInputState(); });
    Map()->ClickTown(Marker(capital), capital);
    app.Step(40);
    app.Tap("Tooltip_AreaInfo/BottomBtn/BtnManageTown");
    Arrive("Town");
    Picture("town_capital");
    // This reference is kept across the upgrade, so the wait below relies on the client updating
    // this same object.
    const auto& town = *(*player.towns)[capital];
    ASSERT_EQ(town.farm, 5);

    app.Tap("TownButtons/BtnManagement");
    app.Step(20);
    // One tap on each plus plans one level more, which takes the farm from 5 to 6.
    app.Tap("Buildings/FOOD_PLANT/Slider/Plus");
    app.Tap("Buildings/SILVER_PLANT/Slider/Plus");
    Picture("town_management");
    const int food = player.info->food(), silver = player.info->silver();
    app.Tap("PanelUpgradeBuildingAll/Upgrade");
    app.Step(20);
    app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return town.farm == 6 && town.market == 6; }));
    app.Step(5);
    // With a tenth saved, 10080 is what remains of 11200, and 24300 of 27000.
    EXPECT_EQ(player.info->food(), food - 10080) << "the lord's rank saves a tenth";
    EXPECT_EQ(player.info->silver(), silver - 24300);
    Picture("town_managed");
    app.Tap("PanelUpgradeBuildingAll/Close");
    app.Step(60);
    ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));

    app.Tap("TownButtons/BtnTowns");
    Picture("town_cities");
    app.Tap("Towncitylist/3Btn/Btn_info");
    Picture("town_list");
    // The town list was opened from the cities window, so Escape is pressed once for each.
    app.PressKey(engine::Key::Escape);
    app.Step(20);
    app.PressKey(engine::Key::Escape);
    app.Step(20);
    app.Tap("TownButtons/BtnDefense");
    Picture("town_deck");
    EXPECT_TRUE(UIComponents::instance().IsActiveSelf("Battle_Deck"));
    app.PressKey(engine::Key::Escape);
    app.Step(20);
    app.Tap("TownButtons/BtnBack");
    Arrive("WorldMap");
}

// With full stores the tax button asks a question instead. Yes leads from another town to the
// capital, and in the capital to the upgrade window.
TEST_F(TownSceneTest, FullStoresLeadToWhereTheyAreEnlarged) {
    EnterTown("", 4500002);
    app.server().Visit([&](World& world) {
        SetAll(world.Of(player.info->uid).ChangeUser(), {"food", "silver"}, 100'000);
    });
    // Visit changes the server's data only, so a request is sent and the wait confirms that the
    // new amount has reached the client.
    HttpRequest::Send("/user/getDailyCount", {});
    ASSERT_TRUE(app.WaitUntil([&] { return player.info->food() == 100'000; }));
    app.Tap("TownInfo/BtnTax");
    Picture("town_stores_full");
    app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    // The scene is already "Town", so without these steps Arrive could succeed before the change
    // of town has begun.
    app.Step(5);
    Arrive("Town");
    EXPECT_EQ(WorldMapControlFlow::instance().controlTownId, capital);
    app.Tap("TownInfo/BtnTax");
    app.Step(40);
    app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    app.Step(5);
    EXPECT_TRUE(app.stage().FindComponent<PanelPopupUpgradeBuilding>());
}

TEST_F(TownSceneTest, ListsLeadToOtherTowns) {
    EnterTown("lord");
    // A reference, so the later checks read the current town and not the one at the start.
    int& shown = WorldMapControlFlow::instance().controlTownId;
    const auto isOpen = [](const char* list) { return UIComponents::instance().IsActiveSelf(list); };
    app.Tap("TownButtons/BtnTowns");
    app.Step(40);
    auto* const list = app.stage().FindComponent<PanelTownList>();
    const auto other =
        player.towns->First([](const UserTown& town) { return town.IsOwnCastle() && town.id != capital; });
    ASSERT_TRUE(list && other);
    list->ClickTownListItem(other->id);
    app.Tap("Towncitylist/3Btn/Btn_popularity");
    Picture("town_popularity");
    EXPECT_TRUE(app.stage().FindComponent<PanelPopupPopularityTown>());
    EXPECT_EQ(shown, capital) << "the scene goes on with its own town";
    app.PressKey(engine::Key::Escape);
    app.Step(20);

    app.Tap("Towncitylist/3Btn/Btn_info");
    app.Step(40);
    // Selecting a row does not move the scene yet; the Go button does, and it closes both lists.
    app.stage().FindComponent<PopupTownInfoList>()->Select(other->id);
    app.Tap("TownInfoList/Buttons/Go");
    app.Step(40);
    EXPECT_EQ(shown, other->id);
    EXPECT_FALSE(isOpen("Towncitylist") || isOpen("TownInfoList"));
}

TEST_F(TownSceneTest, TaxesOneTownAfterTheOther) {
    EnterTown("");
    // Starts in the capital: the first pass moves right to 4500002, the second moves right again
    // and comes back round to the capital.
    for (const int next : {4500002, capital}) {
        const int food = player.info->food();
        app.Tap("TownInfo/BtnTax");
        ASSERT_TRUE(app.WaitUntil([&] { return player.info->food() > food; }));
        app.WaitUntil([] { return Util::GetInputState(); });
        app.Tap("TownButtons/BtnRight");
        app.Step(20);
        EXPECT_EQ(WorldMapControlFlow::instance().controlTownId, next);
    }

    // Leaders add to what grows.
    const auto& town = *(*player.towns)[capital];
    const int bonus = town.GetLeaderEffectBonus(TownBuildingType::FOOD_PLANT);
    ASSERT_GE(bonus, 5);
    app.server().Visit([&](World& world) {
        world.Of(player.info->uid).ChangeUser()["max_food_lev"] = 10;  // room for the whole harvest
        world.PassTime(TimeSpan::FromHours(5));
    });
    int food = 0;
    HttpRequest::Send("/town/harvestTown", {{"townid", capital}},
                      [&](const Reply& reply) { food = reply.body().Get("addFood", 0); });
    ASSERT_TRUE(app.WaitUntil([&] { return food > 0; }));
    // Five hours at a percentage of 100 + bonus is value * 5 * (100 + bonus) / 100, hence the
    // division by 20. A value of 1000 with a bonus of 5 gives 5250.
    EXPECT_NEAR(food, town.GetFunctionValue(TownBuildingType::FOOD_PLANT) * (100 + bonus) / 20, 5);
}

TEST_F(TownSceneTest, RaisesABuildingAndTheNationsStores) {
    EnterTown("lord");
    const auto& town = *(*player.towns)[capital];
    // Client and server are both set to level 3, so the label must read LV.4 after one upgrade.
    const int level = player.info->maxFoodLev = 3;
    app.server().Visit(
        [&](World& world) { world.Of(player.info->uid).ChangeUser()["max_food_lev"] = level; });
    app.Tap("TownButtons/BtnTotalFood");
    Picture("town_store");
    app.Tap("PanelUpgradeBuilding/BtnGoods");
    app.Step(20);
    app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return player.info->maxFoodLev > level; }));
    app.Step(20);
    EXPECT_EQ(player.info->maxFoodLev, level + 1);
    EXPECT_EQ(Text("TownButtons/BtnTotalFood/LV"), "LV.4");

    // The castle's level is held in the town's durability.
    const int castle = town.durability, gold = player.info->gold;
    PanelPopupUpgradeBuilding::Show(TownBuildingType::CASTLE);
    Picture("town_castle");
    app.Tap("PanelUpgradeBuilding/BtnGold");
    app.Step(20);
    app.Tap("Common_popup_btn2/Bg/2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return town.durability > castle; }));
    app.Step(110);
    app.SavePicture("town_grown");
    EXPECT_LT(player.info->gold, gold);
}

// The other buildings can be planned at most one level above the castle, whose own plan rises by one level
// for them.
TEST_F(TownSceneTest, PlansReachableLevels) {
    using enum TownBuildingType;
    Enter("lord");
    auto& town = *(*player.towns)[capital];
    town.durability = 5;
    town.farm = town.market = 3;
    TownUpgradePlan plan(town, {});
    // The castle stands at 5, so its plan rises to 6 and the plant stops at 7 instead of 8. Zero
    // means that no lord level is missing.
    EXPECT_EQ(plan.SetTarget(FOOD_PLANT, 8), 0);
    EXPECT_EQ(plan.target(CASTLE), 6);
    EXPECT_EQ(plan.target(FOOD_PLANT), 7);
    EXPECT_EQ(plan.SetTarget(CASTLE, 5), 0);
    EXPECT_EQ(plan.target(FOOD_PLANT), 6) << "the plant's level falls with the castle's";
    plan.SetTarget(CASTLE, 9);
    // The castle's plan of 9 is already more than one above its real level, so it stays there and
    // caps the plant at 10.
    plan.SetTarget(SILVER_PLANT, 11);
    EXPECT_EQ(plan.target(CASTLE), 9);
    EXPECT_EQ(plan.target(SILVER_PLANT), 10);
    plan.SetTarget(SILVER_PLANT, 1);
    EXPECT_EQ(plan.GetCost(SILVER_PLANT).silver, 0) << "lowering a building costs nothing";

    player.info->SetLevel(5);
    EXPECT_EQ(plan.SetTarget(SILVER_PLANT, 4), 14) << "the plan tells which lord level is missing";
    // The refused level 4 leaves the target at the level the building already has.
    EXPECT_EQ(plan.target(SILVER_PLANT), 3);

    player.info->SetLevel(1);
    town.durability = 1;
    // A new plan is made because the castle's level has just been changed.
    EXPECT_EQ(TownUpgradePlan(town, {}).SetTarget(CASTLE, 2), 0)
        << "the first missions ask newcomers for that";
}
