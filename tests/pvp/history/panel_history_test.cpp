/*
 * Plays the history panel through taps in a running application and compares what the stage shows
 * with the player's data. The fixture waits until input is accepted before it taps, then steps the
 * application so that the next check meets the new state. Each test enters the map, opens the
 * panel and follows one branch of it: battles, stories or events. The steps build on each other,
 * because a later path exists only once the earlier taps have opened its page.
 */
#include "pvp/history/panel_history.h"

#include "core/zorvik_load_indicator.h"
#include "player/land/user_histories.h"
#include "player/missions/user_instances.h"
#include "pvp/history/event_list.h"
#include "pvp/history/history_rows.h"
#include "world/entered_world_map.h"

namespace {

struct PanelHistoryTest : EnteredWorldMap {
    template <class Place>
    void Press(const Place& place) {
        // The assertion leaves only this method when input stays blocked; the test itself goes on
        // without the tap.
        ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
        app.Tap(place);
        app.Step(20);
    }
    void Picture(const char* name) {
        app.Step(40);
        app.SavePicture(name);
    }
    // An object that is missing and one that is inactive both count as unseen, so a mistyped path
    // would also satisfy an EXPECT_FALSE.
    bool IsSeen(const std::string& name) {
        const engine::Object* const found = app.stage().Find(name);
        return found && found->IsActive();
    }
    // Judges a row by the first of its battles alone and skips rows without data. Returns null if
    // no row on the stage matches, so check the result before use.
    const engine::Object* RowOf(BattleResultType result) {
        for (const auto* const row : app.stage().FindComponents<BattleListItem>())
            if (row->battles() && row->battles()->battles[0].battleResult == result) return &row->object();
        return nullptr;
    }
};

}  // namespace

TEST_F(PanelHistoryTest, TellsALordOfLostAndWonTownsAndLeadsToThem) {
    Enter("lord");
    Press("Btn_History");
    Picture("history_all");
    EXPECT_FALSE(IsSeen("Profile_01"));
    Press("PanelHistory/All/Battles/Go");
    Picture("history_battles");

    // Read before the tap, since the wait below needs a gain of exactly 8: from 20, for instance,
    // only 28 ends it.
    const int honor = player.info->stamp();
    app.Get("PanelHistory/Battle/List/Scroll View/Grid").Get<UIReuseGrid>()->SetPostion(100);
    app.Step(2);
    const engine::Object* const lost = RowOf(BattleResultType::DefenceFailed);
    ASSERT_TRUE(lost);
    EXPECT_TRUE(IsSeen("PanelHistory/Tabs/BtnBattle/newtag"))
        << "the town that was held before still has honour to give";
    Press(*lost->Find("Row"));
    ASSERT_TRUE(app.WaitUntil([&] { return player.info->stamp() == honor + 8; }));
    app.Step(2);
    EXPECT_FALSE(IsSeen("PanelHistory/Tabs/BtnBattle/newtag"));
    Picture("history_lost_town");

    Press("PanelHistory/Battle/Detail/Reclaim");
    ASSERT_TRUE(app.WaitUntil([&] { return IsSeen("Common_popup_history"); }));
    Picture("history_reclaim");
    Press("Common_popup_history/BtnGo");
    EXPECT_FALSE(IsSeen("PanelHistory"));
    // Either outcome will do: the scene "Recon" or an open "Battle_Deck".
    EXPECT_TRUE(app.WaitUntil(
        [&] { return ZorvikLoadIndicator::ActiveSceneName == "Recon" || IsSeen("Battle_Deck"); }));
}

TEST_F(PanelHistoryTest, ListsStoriesThatGoOn) {
    Enter();
    Press("Btn_History");
    Press("PanelHistory/Tabs/BtnEvent");
    Picture("history_stories");
    EXPECT_EQ(app.Get("PanelHistory/Event/Scenario/List/Scroll View/Grid").Get<UIReuseGrid>()->MaxCellData(),
              1)
        << "the second book waits until the first one is finished";
    Press(*app.stage().FindComponents<HistoryEventStorybookInfoListItem>()[0]->object().Find("Levels/1"));
    EXPECT_TRUE(app.WaitUntil([&] { return app.activeScene() == "StageSelect"; }));
}

TEST_F(PanelHistoryTest, ListsWhatHasOpenedOnTheMap) {
    Enter("lord");
    Press("Btn_History");
    Press("PanelHistory/All/Events/Go");
    Picture("history_events");
    // Asks the grid anew at each call, so it serves both before and after filtering.
    const auto listed = [this] {
        return app.Get("PanelHistory/Event/Event/List/Scroll View/Grid").Get<UIReuseGrid>()->MaxCellData();
    };
    const auto open = player.instances->GetWorldmapActiveUserInstances();
    // Without an open instance the counts could agree at zero, and open[0] below would not exist.
    ASSERT_FALSE(open.empty());
    ASSERT_EQ(listed(), std::ssize(open));
    Press("PanelHistory/Event/Event/Filter");
    Picture("history_event_filter");
    Press("PopupHistoryEventListFilter/ScrollView/Scroll View/Contents/EnemyLevel/Grid/FilterBtnAll");
    Press("PopupHistoryEventListFilter/Confirm");
    EXPECT_EQ(listed(), 0) << "the filter leaves out all levels";
    EventListFilter filter;
    ASSERT_TRUE(filter.Load({}));
    using enum EnumData::EventFilterType;
    const Instance& row = *open[0]->instData;  // this instance's enemies begin with level 1
    // Level 2 alone keeps the row out; level 1 chosen in addition lets it in, so choices add up.
    filter.Choose(EnemyLevel, 2, true);
    EXPECT_FALSE(filter.IsPassedBy(row));
    filter.Choose(EnemyLevel, 1, true);
    EXPECT_TRUE(filter.IsPassedBy(row));
    // Stored before the page is left and entered again, so that the list, empty until now, has an
    // item to tap.
    filter.Store({});
    Press("PanelHistory/Event/Kinds/Scenario");
    Press("PanelHistory/Event/Kinds/Event");
    Press(app.stage().FindComponents<EventListItem>().at(0)->object());
    EXPECT_FALSE(IsSeen("PanelHistory"));
    Picture("history_event_place");
}
