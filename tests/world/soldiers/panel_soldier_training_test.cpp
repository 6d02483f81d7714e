/*
 * Checks the panel where soldiers are hired, trained and put into decks that defend towns. One
 * test fills a deck as "lord", assigns it to a town, finds it again in the nation panel and
 * exchanges one of its soldiers; the other hires and trains a first soldier as a newcomer. Taps go
 * to the panel, while the results are read from the player's decks, soldiers and towns once the
 * server has answered. The acting town must be chosen before the panel opens.
 */
#include "world/soldiers/panel_soldier_training.h"

#include "core/texts/number_util.h"
#include "engine/widgets/label.h"
#include "player/land/user_towns.h"
#include "player/units/user_soldiers.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_control_flow.h"
#include "world/nation/panel_nation.h"

namespace {

struct SoldierTraining : EnteredWorldMap {
    void Tap(const std::string& path) {
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap("UI Root/" + path);
        app.Step(20);
    }
    std::string Text(const std::string& path) {
        return app.Get("UI Root/" + path).Get<engine::Label>()->text();
    }
    const std::string decks = "UnitForm/DeckSetManage/List/Scroll View/Grid/";
};

}  // namespace

TEST_F(SoldierTraining, DecksAreFilledAndDefendTowns) {
    Enter("lord");
    // Takes the capital or, if its id is 0, the first own castle. The same id goes to the control
    // flow and is used to check the deck's place later.
    const int townId = WorldMapControlFlow::instance().controlTownId =
        player.towns->GetCapitalTownId() != 0 ? player.towns->GetCapitalTownId()
                                              : player.towns->GetMyCastleIDs()[0];
    PanelSoldierTraining::Show();
    app.Step(30);
    app.SavePicture("soldier_decks");
    Tap(decks + "Deck1/BtnArrange");
    ASSERT_TRUE(app.WaitUntil([&] { return player.towns->GetTownSoldierDeckId(townId) == 1; }));
    app.Step(5);
    EXPECT_EQ(Text(decks + "Deck1/textAmount"), "1");
    PanelNation::ShowDetail(PanelNation::NationTab::Mercenary);  // decks are only looked at on this page
    app.Step(30);
    app.SavePicture("soldier_nation");
    const std::string nation = "PanelNation/Mercenary/",
                      row = nation + "DeckSetManage/List/Scroll View/Grid/Deck1";
    ASSERT_TRUE(app.WaitUntil([&] {  // a request that the map begins by itself can swallow a tap
        if (!app.stage().Find("UI Root/" + row)) Tap(nation + "Tabs/DeckSetManage");
        return app.stage().Find("UI Root/" + row) != nullptr;
    }));
    Tap(row + "/BtnArrangeInfo");
    Tap("ArrangeDeckSetPopup/List/Scroll View/Grid/" + std::to_string(townId));
    app.SavePicture("soldier_places");
    EXPECT_TRUE(
        app.Get("UI Root/ArrangeDeckSetPopup/Map/Marks/" + std::to_string(townId) + "/Selected").IsActive());
    // Closes the popup on top first and then the panel under it, which leaves the training panel
    // free for the next taps.
    for (const char* const screen : {"ArrangeDeckSetPopup", "PanelNation"})
        app.Get(std::string("UI Root/") + screen).Get<ZorvikUIModalPopup>()->ClosePanel();
    app.Step(20);

    // Returns a copy, so the value kept in "before" doesn't change along with the deck.
    const auto kinds = [&] { return (*player.soldierDecks)[1]->soldierIds; };
    const auto before = kinds();
    Tap(decks + "Deck1/Slot2");
    app.SavePicture("soldier_choice");
    Tap("SelectMercenaryPopup/List/Scroll View/Grid/1600208");  // a deck takes two of a kind at most
    EXPECT_EQ(kinds(), before);
    app.SavePicture("soldier_refused");
    const auto isRefused = [&] { return app.stage().Find("UI Root/Common_popup_btn2") != nullptr; };
    EXPECT_TRUE(isRefused());
    // Taps until the notice is gone, but ten times at most, so that one which stays can't hang the
    // test.
    for (int i = 0; i < 10 && isRefused(); ++i) Tap("Common_popup_btn2/Bg/1btn/btn");
    Tap("SelectMercenaryPopup/List/Scroll View/Grid/1600212");
    // The slots are counted from 1 and the ids from 0, so Slot2 is kinds()[1].
    ASSERT_TRUE(app.WaitUntil([&] { return kinds()[1] == 1600212; }));
    app.Step(20);

    Tap("UnitForm/Tabs/Mercenary");
    app.Step(30);
    app.SavePicture("soldier_kinds");
    EXPECT_EQ(Text("UnitForm/Mercenary/RightBox/Unit_Info/inst_profile/Profile/Lv/Value"), "99");
}

TEST_F(SoldierTraining, NewcomersHireAndTrainAsFarAsTheirRankAllows) {
    Enter();
    PanelSoldierTraining::Show();
    app.Step(30);
    Tap("UnitForm/Tabs/Mercenary");
    Tap("UnitForm/Mercenary/RightBox/BtnMercenary");
    app.SavePicture("soldier_hire");
    ASSERT_TRUE(AnswerUntil([&] { return player.soldiers->GetUserSoldier(1600208) != nullptr; }));
    app.Step(30);
    // The same button hires a soldier the player doesn't have and trains one he has, so the second
    // tap has to lead from level 1 to 2.
    Tap("UnitForm/Mercenary/RightBox/BtnMercenary");
    app.SavePicture("soldier_train");
    EXPECT_TRUE(AnswerUntil([&] { return player.soldiers->GetUserSoldierLevel(1600208) == 2; }));
    app.Step(30);
    // The label must show the silver that is left after both payments, which means it was renewed
    // after the last reply.
    EXPECT_EQ(Text("UnitForm/Mercenary/Owned/value"), Util::Commify(player.info->silver()));
    app.SavePicture("soldier_trained");
}
