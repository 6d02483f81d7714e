// Lineages, as players meet them from the world map's menu.
#include "engine/widgets/label.h"
#include "heroes/lineage/unit_tree_ui.h"
#include "player/goods/user_items.h"
#include "player/missions/user_save_flags.h"
#include "player/units/user_unit_trees.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "server/game_server.h"
#include "world/entered_world_map.h"

namespace {

struct Lineages : EnteredWorldMap {
    // Input is closed while a request runs, so the tap waits for it to open. The 30 steps
    // afterwards let panels open or close before they are looked at.
    void Tap(const std::string& path) {
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap(path);
        app.Step(30);
    }
    // Taps until the button has gone: a request that the game begins by itself can swallow a tap.
    void Leave(const std::string& path) {
        // Gives up silently after ten taps. A button that stays is noticed by what the test checks
        // next.
        for (int i = 0; i < 10 && IsSeen(path); ++i) Tap(path);
    }
    void Picture(const char* name) {
        app.Step(30);
        app.SavePicture(name);
    }
    // An object that doesn't exist and one that is switched off both count as unseen, so callers
    // needn't know how a panel hides its parts.
    bool IsSeen(const std::string& path) {
        const engine::Object* const found = app.stage().Find(path);
        return found && found->IsActive();
    }
    std::string Text(const std::string& path) { return app.Get(path).Get<engine::Label>()->text(); }
    void OpenFromMenu() {
        Tap("Btn_Management");
        Tap("BtnUnitTree");
    }
    std::string Node(int id) { return "UnitTree8Base/Board/Scroll View/Content/Nodes/" + std::to_string(id); }
    // Makes one payment: taps the first way until the question appears, says yes until it has
    // gone, and waits for the request to end so that the player's goods are current afterwards. A
    // hero with two prices needs two calls.
    void Pay() {
        const char* const yes = "Common_popup_btn2/Bg/2btn/btn_yes";
        for (int i = 0; i < 10 && !IsSeen(yes); ++i) Tap(description + "Ways/First");
        Leave(yes);
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Step(10);
    }
    const std::string description = "UnitTree8Base/Board/Description/";
};

}  // namespace

TEST_F(Lineages, ANewcomerRecruitsWithATicket) {
    constexpr int node = 1520009, hero = 1100025, next = 1520004;
    Enter();
    OpenFromMenu();
    Picture("lineage_board");
    EXPECT_FALSE(IsSeen("Btn_Battle"));
    // This lock is the state before recruiting; the same node must be open once the hero has
    // joined.
    EXPECT_TRUE(IsSeen(Node(next) + "/lock"));
    Tap(Node(node));
    Picture("lineage_hero");
    // This way asks no question, unlike those that go through Pay, so the hero is awaited right
    // after the tap.
    Tap(description + "Ways/First");
    ASSERT_TRUE(app.WaitUntil([&] { return player.units->HaveUnit(hero); }));
    Picture("lineage_joined");
    // Escape must leave this popup open, and only its own button closes it. Later in the test
    // Escape does close the list.
    app.PressKey(engine::Key::Escape);
    app.Step(10);
    EXPECT_TRUE(IsSeen("Fx_UnitGet/BtnConfirm")) << "a new hero isn't dismissed by accident";
    Leave("Fx_UnitGet/BtnConfirm");
    EXPECT_EQ(player.items->GetItemCount(3100010), 0);
    EXPECT_FALSE(IsSeen(description + "Ways/First"));
    EXPECT_FALSE(IsSeen(Node(next) + "/lock")) << "the new hero opens the way to the next one";
    Picture("lineage_board_later");
    // The way out has two stages: Back goes from the board to the list, and Escape from there to
    // the world map, where the battle button is seen again.
    Tap("UnitTree8Base/Head/Back");
    Picture("lineage_list");
    app.PressKey(engine::Key::Escape);
    app.Step(5);
    EXPECT_TRUE(IsSeen("Btn_Battle"));
}

// A player who has come further pays with seals and silver, with gold, or with what raids bring.
TEST_F(Lineages, HeroesArePaidForInStepsOrAtOnce) {
    constexpr int adviser = 1520004, rider = 1520011;
    Enter();
    // Equips the player in the server's own world, past the rules of the game. Goods, materials,
    // unlocked nodes and the conquered state have to be in place before the requests below,
    // because the server decides on them.
    app.server().Visit([&](World& world) {
        Holder& mine = world.Of(player.info->uid);
        for (const char* const good : {"stamp", "silver", "free_silver", "gold", "free_gold"})
            mine.ChangeUser()[good] = 50000;
        for (const int item : {3100042, 3100043})
            mine["items"].Add({{"item_id", item}, {"exp", 0}, {"amount", 100}, {"locked", 0}});
        for (const int node : {1520009, 1520010})
            mine["unitTreeNodes"].ChangeOrAdd(static_cast<std::uint64_t>(node))["status"] = "unlocked";
        mine["states"].ChangeOrAdd(4600001)["everConquered"] = true;
    });
    // Only one tree is asked for, and the other one must still be missing after the answer.
    HttpRequest::Send("/UnitTree/unlock", {{"treeId", 1510002}});
    ASSERT_TRUE(app.WaitUntil([&] { return (*player.unitTrees)[1510002] != nullptr; }));
    EXPECT_EQ((*player.unitTrees)[1510003], nullptr);

    ASSERT_TRUE(UnitTreeUI::instance()->ShowUnitTreeNode(adviser));
    Picture("lineage_two_ways");
    // The amounts are read after the unlocking and just before paying, so the differences are due
    // to the payments alone.
    const int stamps = player.info->stamp(), silver = player.info->silver();
    Pay();
    // The adviser is paid for in two steps. The first takes 400 stamps and leaves the silver
    // untouched; the second takes 16000 silver and brings the hero.
    EXPECT_EQ(player.info->stamp(), stamps - 400);
    EXPECT_EQ(player.info->silver(), silver);
    Pay();
    EXPECT_TRUE(player.units->HaveUnit(1100020));
    EXPECT_EQ(player.info->silver(), silver - 16000);
    Leave("Fx_UnitGet/BtnConfirm");

    ASSERT_TRUE(UnitTreeUI::instance()->ShowUnitTreeNode(rider));
    Picture("lineage_stele");
    // The rider takes two kinds of items, 10 steles and 20 souls. Both are compared after the
    // second payment, so their order doesn't matter here.
    const int steles = player.items->GetItemCount(3100043), souls = player.items->GetItemCount(3100042);
    Pay();
    Pay();
    EXPECT_TRUE(player.units->HaveUnit(1100014));
    EXPECT_EQ(player.items->GetItemCount(3100043), steles - 10);
    EXPECT_EQ(player.items->GetItemCount(3100042), souls - 20);
    Leave("Fx_UnitGet/BtnConfirm");

    UnitTreeUI::instance()->FocusUnitTreeNode(adviser);  // the adviser is on another board
    EXPECT_TRUE(IsSeen(Node(rider) + "/selected"));
    // Visiting the hero's page and coming back clears the selection that the focus call left in
    // place.
    Tap(description + "Ways/BtnGoInfo");
    Tap("HeroInfo/Close");
    EXPECT_FALSE(IsSeen(Node(rider) + "/selected"));
}

TEST_F(Lineages, AHeroIsFoundByNameAndTwoFingersZoom) {
    Enter();
    UnitTreeUI::instance()->ShowUnitTreeList(0);
    Tap("UnitTree8Base/List/BtnSearch");
    Tap("Popup_Input/TextField");
    app.Type("Suryeon");
    Picture("lineage_search");
    Tap("Popup_Input/BtnConfirm");
    Picture("lineage_found");
    Tap("Popup_UnitSearchOverlap/BtnYes");
    // The answer to a search opens the board of the tree that holds the hero, and the description
    // shows that hero at once.
    EXPECT_EQ(UnitTreeUI::instance()->id(), 1510002);
    EXPECT_EQ(Text(description + "Name"), "Suryeon");
    Picture("lineage_found_board");

    const engine::Object& board = app.Get("UnitTree8Base/Board/Scroll View/Content");
    // Puts two fingers at the same height, evenly around x = 400. A distance of 100 gives 350 and
    // 450, one of 300 gives 250 and 550. The two steps let the game see each phase before the next
    // one is pushed.
    const auto spread = [&](engine::TouchPhase phase, float distance) {
        app.input().PushTouch(1, phase, {400 - distance / 2, 400});
        app.input().PushTouch(2, phase, {400 + distance / 2, 400});
        app.Step(2);
    };
    spread(engine::TouchPhase::began, 100);
    spread(engine::TouchPhase::moved, 300);
    // The fingers end three times as far apart as they began, yet the scale stops at 1.8. Once
    // they are lifted, the board settles back to 1.5 within 60 steps.
    EXPECT_FLOAT_EQ(board.localScale().x, 1.8f) << "two fingers can zoom beyond the limit";
    spread(engine::TouchPhase::ended, 300);
    app.Step(60);
    EXPECT_FLOAT_EQ(board.localScale().x, 1.5f);
    Picture("lineage_near");
}

// A story's script gives its hero only once.
TEST_F(Lineages, AStoryBringsSomebodyNew) {
    // Must be the same number as the SaveFlag in the script below, as that is the flag which
    // records the gift.
    constexpr int flag = 3022;
    Enter();
    const int heroes = player.units->size();
    // Runs the same script twice. The first time the player has to confirm the newcomer; the
    // second time nothing is tapped and the script must end by itself, with one hero gained in
    // all.
    for (int i = 0; i < 2; ++i) {
        EventScenario::instance().main.scenes = XmlImporter::Read(
            "<Event><Cmd ID=\"1\"><Cmd ID=\"532\"><SaveFlag>3022</SaveFlag></Cmd></Cmd></Event>");
        EventScenario::instance().Run();
        if (i == 0) {
            ASSERT_TRUE(app.WaitUntil([&] { return IsSeen("PanelPopupAddUnitOne/Confirm"); }));
            Tap("PanelPopupAddUnitOne/Confirm");
            EXPECT_TRUE(runningScript.isRunningMain) << "the script waits until the player has seen the hero";
            Leave("Fx_UnitGet/BtnConfirm");
        }
        ASSERT_TRUE(app.StepUntil([] { return !runningScript.isRunningMain; }));
    }
    EXPECT_EQ(player.units->size(), heroes + 1);
    EXPECT_EQ(player.saveflags->GetSaveFlagValue(flag), 1);
}
