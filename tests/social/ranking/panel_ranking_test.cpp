/*
 * Checks the ranking's rows and rewards on small hand-made data, then drives the ranking panel in
 * the running application. The first three tests build RankRow objects or a tiny reward table and
 * compare texts, order and rewards. The screen test enters the world map as a lord and opens the
 * panel in three ways: plainly, for one given ranking, and for the guilds in competition. It waits
 * until input is allowed before it touches a freshly opened list, and saves pictures on the way.
 */
#include <gtest/gtest.h>

#include "core/client_const.h"
#include "data/tables/rankings.h"
#include "engine/widgets/label.h"
#include "engine/widgets/scroll_view.h"
#include "social/ranking/panel_ranking.h"
#include "support/known_player.h"
#include "world/entered_world_map.h"

// A smaller place is a better one, so the change is last week's place minus this week's: from 8 to
// 5 gives ▲3, from 5 to 8 gives ▼3, and 4 to 4 gives a dash. The fall from 11 to 101 shows neither
// a change nor last week's place.
TEST(RankRow, TellsPlacesAndHowTheyHaveChanged) {
    Ranking ranking{};
    ranking.id = 1;
    ranking.rankingType = 1;  // annihilation
    ranking.usePrevRank = 1;
    struct Case {
        int rank, lastWeek;
        const char* change;
        bool showsLastWeek;
    };
    for (const auto& [rank, lastWeek, change, showsLastWeek] : {Case{5, 8, "[FF0000FF]▲3[-]", true},
                                                                {8, 5, "[2789FFFF]▼3[-]", true},
                                                                {4, 4, "[FFFFFFFF]-[-]", true},
                                                                {101, 11, "", false}}) {
        RankRow row;
        row.ranking = &ranking;
        row.rank = rank;
        row.lastWeekRank = lastWeek;
        EXPECT_EQ(row.FluctuationText(), change);
        EXPECT_EQ(row.showsLastWeek(), showsLastWeek);
    }
}

// More points come first, and among equal points the guild whose best member has the smaller
// place. With 7 points each, best 2 stands before best 4, and the guild without members to compare
// comes after both. The guild with 5 points is last although its best member is first.
TEST(RankRow, SortsGuildsByTheirBestMembers) {
    std::vector<RankRow::Pointer> rows;
    for (const auto& [point, best] : {std::pair(5, 1), {7, 4}, {7, 0}, {7, 2}}) {
        rows.push_back(std::make_shared<RankRow>());
        rows.back()->point = point;
        // A best of 0 leaves topRankers empty, so the sort also has to cope with a guild that has
        // no best member.
        if (best > 0) rows.back()->topRankers = {{"", best}};
    }
    const auto order = rows;
    SortGuildRankers(rows);
    EXPECT_EQ(rows, (std::vector{order[3], order[1], order[2], order[0]}));
    // The sort also writes the places into the rows, counted from 1.
    EXPECT_EQ(rows[3]->rank, 4);
}

TEST(RankRow, KnowsWhatPlacesBring) {
    // Rows with rankRangeType 0 compare the place with minVal and maxVal, the row with type 1
    // compares the share. Place 3 with share 0 fits rows 1 and 3 and gets row 1. Place 101 lies
    // beyond both place ranges, so share 12.5 finds row 3, while 80 exceeds its 50 and finds
    // nothing.
    const KnownPlayer player{{"RankingRewards",
                              "id:int\trankingsID:int\trankRangeType:int\tminVal:int\tmaxVal:int\n"
                              "1\t7\t0\t1\t3\n2\t7\t0\t4\t100\n3\t7\t1\t0\t50\n"}};
    EXPECT_EQ(GetRankReward(7, 3, 0)->id, 1);
    EXPECT_EQ(GetRankReward(7, 101, 12.5f)->id, 3) << "the share of players above decides";
    EXPECT_EQ(GetRankReward(7, 101, 80), nullptr);
    // Place 0 lies below both place ranges, so the share of 0 decides.
    EXPECT_EQ(GetRankReward(7, 0, 0)->id, 3);
    std::vector<RankRow::Pointer> rows(5);
    for (auto& row : rows) row = std::make_shared<RankRow>();
    // Place 50 has the reward that begins at place 4, and the row expected is the one just before
    // that range: place 3, at index 2. Place 1 has the first reward, with nobody above it, so the
    // result is null.
    EXPECT_EQ(GetHighRank(rows, 50, *GetRankReward(7, 50, 0)), rows[2])
        << "the third place is the last with this reward";
    EXPECT_EQ(GetHighRank(rows, 1, *GetRankReward(7, 1, 0)), nullptr);
}

struct RankingScreen : EnteredWorldMap {};
TEST_F(RankingScreen, ListsPlayersAndGuilds) {
    Enter("lord");
    PanelRanking::Show();
    app.Step(5);
    ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
    app.Step(30);
    app.SavePicture("ranking");
    EXPECT_TRUE(app.Get("Ranking/League").IsActive()) << "each league has its own places";
    const auto league = [&] { return app.Get("Ranking/League/Name").Get<engine::Label>()->text(); };
    const std::string mine = league();
    // Players who are tapped offer their profile.
    const engine::Object& second = *app.Get("Ranking/List/Scroll View/Grid").Get<UIReuseGrid>()->CellOf(1);
    Press(second);
    app.SavePicture("ranking_lord_info");
    Press(*second.Find("BtnLordInfo"));
    EXPECT_FALSE(second.Find("BtnLordInfo")->IsActive());
    app.SavePicture("ranking_profile");
    app.PressKey(engine::Key::Escape);
    app.Step(20);
    Press("Ranking/League/Prev");
    EXPECT_TRUE(app.WaitUntil([&] { return !app.stage().FindComponents<RankListItem>().empty(); }));
    Press("Ranking/Tabs/BtnPast");
    app.SavePicture("ranking_past");
    Press("Ranking/Close");

    PanelRanking::Show(ClientConst::AnnihilationWarRankingRewardsID);
    // The panel was turned to the previous league before it was closed, so an equal name shows
    // that opening it anew starts from the player's own league.
    EXPECT_EQ(league(), mine) << "the player's league comes first, whoever asks for the ranking";
    app.Step(40);
    Press("Ranking/Close");

    PanelRanking::Show(RankRow::guildsInCompetition);
    app.Step(5);
    ASSERT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
    app.Step(30);
    app.SavePicture("ranking_guilds");
    const engine::Object& menu = app.Get("Ranking/Menu/Scroll View");
    const engine::Object& entries = *menu.Find("Grid");
    const engine::Rect window = menu.Get<engine::ScrollView>()->panel().View();
    for (int i = 0; i < entries.childCount(); ++i)
        if (const auto* const mark = entries.Child(i)->Find("Select"); mark && mark->IsActiveSelf()) {
            // An entry's position is relative to the grid, which itself moves as the menu scrolls.
            // Their sum can be compared with the window of the scroll view.
            const float place = entries.localPosition().y + entries.Child(i)->localPosition().y;
            EXPECT_GT(place, window.y) << "the chosen ranking is seen in the menu";
        }
    // One guild whose member list can be opened is enough, so the test ends after the first.
    for (const auto* const row : app.stage().FindComponents<RankListItem>())
        if (const engine::Object* const list = row->object().Find("BtnList"); list->IsActive()) {
            Press(*list);
            app.SavePicture("ranking_guild_members");
            return;
        }
}
