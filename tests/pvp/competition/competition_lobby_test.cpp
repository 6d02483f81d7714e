// The competition from the map's menu: a deck is stored, an opponent searched, and last week's reward paid.
#include <gtest/gtest.h>

#include "modes/played_mode.h"
#include "net/server_time.h"
#include "player/user_competition_stats.h"
#include "player/user_unit_groups.h"
#include "pvp/competition/competition_rewards.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/competition/popup_match_making.h"
#include "pvp/competition_manager.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "world/map/world_map_control_flow.h"

namespace {

struct CompetitionTest : PlayedMode {
    void EnterLobby() {
        WorldMapControlFlow::instance().StartRoutine(EnterCompetition());
        ASSERT_TRUE(app.WaitUntil([&] {
            return app.activeScene() == "Competition" && !ZorvikLoadIndicator::instance().isLoading() &&
                   MultiplayManager::instance().registered() && Util::GetInputState();
        }));
        app.Step(40);
    }
    const std::string lobby = "UI Root/PanelCompetitionLobby/";
};

}  // namespace

TEST_F(CompetitionTest, ADeckIsStoredBeforeTheSearchAndTheSearchCanBeLeft) {
    Enter("lord");
    EnterLobby();
    CompetitionManager& competition = CompetitionManager::instance();
    EXPECT_TRUE(competition.NeedToSetCompetitionDeck());
    app.SavePicture("competition_lobby");
    ASSERT_TRUE(Tap(lobby + "EditDeck"));
    const auto cards = app.Get("Battle_Deck").GetAllInChildren<HeroListItem>();
    for (int i = 0; i < competition.pickCount(); ++i)
        app.Tap(cards.at(static_cast<std::size_t>(i))->object());
    app.Step(20);
    app.SavePicture("competition_deck");
    ASSERT_TRUE(Tap("Battle_Deck/BtnConfirm"));
    ASSERT_TRUE(app.WaitUntil([&] { return !competition.NeedToSetCompetitionDeck(); }));
    const auto group = MyUserData::instance().currentUserCompetitionUnitGroup();
    EXPECT_EQ(std::ranges::count_if(group->unitList, [](const auto& unit) { return unit->holdUnit; }),
              competition.holdCount());
    ASSERT_TRUE(Tap(lobby + "Match"));
    ASSERT_TRUE(app.WaitUntil([] { return PopupMatchMaking::isAlive(); }));
    app.Step(30);
    app.SavePicture("competition_search");
    ASSERT_TRUE(Tap("UI Root/CompetitionMatch/Cancel"));
    EXPECT_TRUE(app.WaitUntil([] { return !PopupMatchMaking::isAlive(); }));
    EXPECT_EQ(MultiplayManager::instance().step(), Multiplay::Step::None);
}

TEST_F(CompetitionTest, WhoeverHasFoughtEnoughLastWeekIsPaidOnce) {
    Enter("lord");
    app.server().Visit([](World& world) {
        Holder& lord = world.Of(MyUserData::instance().info->uid);
        lord["competitionInfo"].Add({{"limit_day", "2020010600"}, {"point", 1200}, {"tier_grade", 2}});
        lord["competitionStatSeason"].Add({{"limit_day", "2020010600"}, {"win", 8}, {"lose", 4}});
    });
    EnterLobby();
    ASSERT_TRUE(app.WaitUntil([] { return PopupCompetitionReward::isAlive(); }));
    app.Step(30);
    app.SavePicture("competition_reward");
    ASSERT_TRUE(Tap("UI Root/CompetitionReward/Receive"));
    ASSERT_TRUE(app.WaitUntil([] { return !PopupCompetitionReward::isAlive(); }));
    EXPECT_TRUE(PopupCompetitionStart::isAlive()) << "this week's competition comes next";
    app.Step(30);
    app.SavePicture("competition_start");
    EXPECT_EQ(MyUserData::instance().competitionStats->getLatest()->rewardRecieved, 1);
}

TEST(Competition, ClosesBeforeItsEnd) {
    const SampleData data;
    CompetitionManager competition;
    const auto endIn = [&](double minutes) {
        competition.seasonEndTime = ServerTime::Now() + TimeSpan::FromMinutes(minutes);
    };
    endIn(60);
    EXPECT_FALSE(competition.CanEnterBattle() || competition.CanMatchBattle()) << "no season is on";
    competition.SetCompetitionId(14010001);
    EXPECT_TRUE(competition.CanEnterBattle());
    endIn(7);
    EXPECT_FALSE(competition.CanEnterBattle());
    EXPECT_TRUE(competition.CanMatchBattle());
    endIn(4.9);
    EXPECT_FALSE(competition.CanMatchBattle());
}
