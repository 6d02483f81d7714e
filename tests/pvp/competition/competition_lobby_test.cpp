// The competition from the map's menu: a deck is stored, an opponent searched, and last week's reward paid.
#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/text_input.h"
#include "modes/played_mode.h"
#include "net/server_time.h"
#include "net/socket_io_client.h"
#include "player/contests/user_competition_stats.h"
#include "player/goods/user_time_boxes.h"
#include "player/units/user_unit_groups.h"
#include "player/user_options.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/competition_rewards.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/competition/popup_competition_friendly_await.h"
#include "pvp/competition/popup_draft.h"
#include "pvp/competition/popup_match_making.h"
#include "pvp/competition/popup_watch_replay_list.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "server/contests/matches.h"
#include "server/game_server.h"
#include "support/second_client.h"
#include "ui/construction.h"
#include "ui/navigation/go_to_scenario.h"
#include "ui/profile/popup_user_info.h"
#include "ui/ui_components.h"
#include "world/map/world_map_control_flow.h"

namespace {

// Helpers that use ASSERT have to return void. A failed ASSERT leaves the helper but not the test
// that called it, so the test runs on and fails again further down.
struct CompetitionTest : PlayedMode {
    void EnterLobby() {
        // The routine runs on while the application steps. The scene's name alone isn't enough to
        // go by: the loading indicator must be gone, the match server must know the player, and
        // input must be open, or the first tap would be lost.
        WorldMapControlFlow::instance().StartRoutine(EnterCompetition());
        ASSERT_TRUE(app.WaitUntil([&] {
            return app.activeScene() == "Competition" && !ZorvikLoadIndicator::instance().isLoading() &&
                   MultiplayManager::instance().registered() && Util::GetInputState();
        }));
        app.Step(40);
    }
    // Stores a deck of the best heroes, whom the list shows first. Those who can command a brawl come last.
    void StoreDeck() {
        ASSERT_TRUE(Tap(lobby + "EditDeck"));
        auto cards = app.Get("Battle_Deck").GetAllInChildren<HeroListItem>();
        // Needs a list of at least eight cards: with fewer, resize would add null pointers, which
        // the partition below dereferences.
        cards.resize(8);
        // The partition is stable, so within both groups the best heroes still come first.
        std::ranges::stable_partition(cards, [](const HeroListItem* card) {
            return !CompetitionManager::instance().IsInBrawlRotationJobType(card->userUnit()->id);
        });
        // The count depends on the competition. It may not exceed the eight cards kept above,
        // since at() throws beyond them.
        for (int i = 0; i < CompetitionManager::instance().pickCount(); ++i)
            app.Tap(cards.at(static_cast<std::size_t>(i))->object());
        app.Step(20);
        app.SavePicture("competition_deck");
        ASSERT_TRUE(Tap("Battle_Deck/BtnConfirm"));
        // The tap merely sends the deck off. A search needs it stored, so wait until the manager
        // no longer asks for one.
        ASSERT_TRUE(
            app.WaitUntil([&] { return !CompetitionManager::instance().NeedToSetCompetitionDeck(); }));
    }
    const std::string lobby = "UI Root/PanelCompetitionLobby/";
};

}  // namespace

// Walks through the lobby's popups with a deck stored on the way, then leaves a search in two
// ways: with the Escape key and by a visit to a story.
TEST_F(CompetitionTest, ADeckIsStoredBeforeTheSearchAndTheSearchCanBeLeft) {
    Enter("lord");
    EnterLobby();
    CompetitionManager& competition = CompetitionManager::instance();
    EXPECT_TRUE(competition.NeedToSetCompetitionDeck());
    app.SavePicture("competition_lobby");
    const std::string rules = "UI Root/CompetitionBattleInfo/";
    ASSERT_TRUE(Tap(lobby + "Map/BattleInfo"));
    app.SavePicture("competition_info");
    ASSERT_TRUE(Tap(rules + "Tabs/Btn_Rule"));
    app.SavePicture("competition_rules");
    EXPECT_EQ(app.Get(rules + "Rule/Scroll View/Grid").childCount(), 10)
        << "rules: damage, healing, HP, cost, no items, pauses, experience and steps back, the turns, and a "
           "barred passive";
    ASSERT_TRUE(Tap(rules + "Close"));
    StoreDeck();
    const std::string info = "UI Root/CompetitionRewardInfo/";
    ASSERT_TRUE(Tap(lobby + "Side/Rewards"));
    app.SavePicture("competition_rewards");
    EXPECT_EQ(app.Get(info + "List/Scroll View/Grid").childCount(), 5)
        << "rewards: two places and three tiers";
    ASSERT_TRUE(Tap(info + "Tabs/Btn_Rule"));
    app.SavePicture("competition_fair_rules");
    // Both tabs fill the same grid, so the count also shows that the five rewards have made way
    // for the three rules.
    EXPECT_EQ(app.Get(info + "List/Scroll View/Grid").childCount(), 3);
    ASSERT_TRUE(Tap(info + "Close"));
    ASSERT_TRUE(Tap(lobby + "Map/Statistics"));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/Popup_PVPInfo") != nullptr; }));
    app.Step(20);
    app.SavePicture("competition_statistics");
    ASSERT_TRUE(Tap("UI Root/Popup_PVPInfo/Close"));
    const auto group = MyUserData::instance().currentUserCompetitionUnitGroup();
    // Heroes that can't be banned are marked in the stored deck itself, and their number has to be
    // the one the competition asks for.
    EXPECT_EQ(std::ranges::count_if(group->unitList, [](const auto& unit) { return unit->holdUnit; }),
              competition.holdCount());
    ASSERT_TRUE(Tap(lobby + "Match"));
    ASSERT_TRUE(app.WaitUntil([] { return PopupMatchMaking::isAlive(); }));
    app.Step(30);
    app.SavePicture("competition_search");
    // Closing the popup must also take back the search. The step is checked apart from the popup,
    // as it belongs to the manager.
    app.PressKey(engine::Key::Escape);
    EXPECT_TRUE(app.WaitUntil([] { return !PopupMatchMaking::isAlive(); }));
    EXPECT_EQ(MultiplayManager::instance().step(), Multiplay::Step::None);

    // Treasures in the deck lead to stories, too: the search ends with the visit, whichever way leads out.
    MultiplayManager::instance().GoToStep(Multiplay::Step::Match);
    // Nothing is awaited here: by the time GoToScenario returns, the step is reset and the player
    // is signed off.
    Util::GoToScenario(4110001, EnumData::ScenarioModeLevel::Normal);
    EXPECT_EQ(MultiplayManager::instance().step(), Multiplay::Step::None);
    EXPECT_FALSE(MultiplayManager::instance().registered()) << "nobody waits for a player who has gone";
}

// The opponent is MatchTwin, who plays without screens.
TEST_F(CompetitionTest, PlayersBanPlaceAndOrderTheirHeroesAndFight) {
    Enter("lord");
    EnterLobby();
    StoreDeck();
    ::setenv("CLIENT_BEGINNING", "lord", 1);  // MatchTwin is a lord, too
    // Start the other client after the variable is set, because it inherits the environment at its
    // start. The variable can go once the ban popup is up, for by then the twin has joined the
    // match.
    SecondClient twin(app, "MatchTwin.*");
    MultiplayManager& match = MultiplayManager::instance();
    // The best don't see whom they meet: those who are ten victories ahead in a week.
    UserCompetitionStats& stats = *MyUserData::instance().competitionStats;
    // The tier is written straight into this client's stats and before the search, so that the ban
    // popup further down shows "Opponent" in place of a name. at(0) requires that the week's entry
    // has been loaded.
    EXPECT_FALSE(stats.isPublicTier());
    stats.competitionInfos.at(0).tierGrade =
        Util::GetTierByPoint(EnumData::TierType::Competition, 1200)->tier;
    ASSERT_TRUE(Tap(lobby + "Match"));
    const std::string ban = "UI Root/CompetitionBan/", order = "UI Root/CompetitionOrderSelect/";
    const auto comes = [&](const std::string& popup) {
        return twin.WaitFor([&] { return app.stage().Find(popup + "Confirm") != nullptr; });
    };
    // The line breaks in each step: a match that was found outlasts it.
    const auto breakLine = [&] {
        // Without a uid the request cuts this player's own line. The wait makes sure that the
        // client has noticed, or a later wait could be met by the state from before the break.
        HttpRequest::Send("/test/breakLine", {});
        EXPECT_TRUE(twin.WaitFor([&] { return !match.registered(); }));
    };
    ASSERT_TRUE(twin.WaitFor([&] { return match.IsStep(Multiplay::Step::Pick); }));
    breakLine();
    ASSERT_TRUE(comes(ban));
    ::unsetenv("CLIENT_BEGINNING");
    app.Step(20);
    // The grid is read anew at each call, so a tap doesn't rely on widgets from before the last
    // change.
    const auto heroes = [&](const std::string& grid) { return app.Get(grid).GetAllInChildren<DraftUnit>(); };
    const auto tap = [&](const std::string& grid, std::size_t place) {
        app.Tap(heroes(grid).at(place)->object());
        app.Step(5);
    };
    // The opponent's first hero can't be banned.
    EXPECT_EQ(app.Get(ban + "Opponent/Name").Get<engine::Label>()->text(), "Opponent");
    // Of these taps the one on place 0 is refused. Those on 4 and 5 use up the two bans, so the
    // one on 6 changes nothing.
    for (const std::size_t place : {0, 4, 5, 6}) tap(ban + "Opponents", place);
    app.SavePicture("competition_ban");
    EXPECT_TRUE(heroes(ban + "Opponents")[5]->isBanned());
    EXPECT_FALSE(heroes(ban + "Opponents")[0]->isBanned() || heroes(ban + "Opponents")[6]->isBanned());
    // The opponent has decided before, and nothing comes back from the server.
    BattlePlay::BattleUser& host = *match.battlePlayData->host();
    // Picks 6 and 7 are named as the opponent's bans, which needs a deck of eight. Six heroes
    // remain, hence the places 0 to 5 in the order below and the 12 turns of both players
    // together.
    host.bannedUnitIds = {host.pickedUnits[6].unitId, host.pickedUnits[7].unitId};
    // The empty handler swallows the event. The step has to go on from the bans that the play data
    // already holds.
    match.object().Get<SocketIoClient>()->On("banSelected", {&match, [](const JsonObject&) {}});
    ASSERT_TRUE(Tap(ban + "Confirm"));

    ASSERT_TRUE(twin.WaitFor([&] { return app.stage().Find("Battle_Deck") != nullptr; }));
    app.Step(40);
    app.SavePicture("competition_formation");
    // The line breaks right before the formation is confirmed, so the places have to reach the
    // server although the client has just lost it.
    breakLine();
    ASSERT_TRUE(Tap("Battle_Deck/BtnConfirm"));
    ASSERT_TRUE(comes(order));
    app.Step(20);
    // A line breaks just as the places come, or both lines do: they are told again.
    BattlePlay::BattleUser& opponent = *match.battlePlayData->opponent();
    // Compares with the number of heroes who fight, so a formation told in part doesn't count.
    const auto isPlaced = [&] { return opponent.formation.Count() == match.battleUnitCount; };
    ASSERT_TRUE(twin.WaitFor(isPlaced));
    const auto breakOther = [&] { HttpRequest::Send("/test/breakLine", {{"uid", opponent.uid}}); };
    const auto hearOfOther = [&] { match.RequestRoomInfo(opponent.uid); };
    // The player's own line breaks, the room is asked about the opponent, or the opponent's line
    // breaks: after any of the three the places must come again.
    const std::function<void()> gaps[] = {breakLine, hearOfOther, breakOther};
    for (const auto& gap : gaps) {
        // Without clearing, isPlaced would hold at once and the gap would prove nothing. A failure
        // prints the index of the gap, 0 to 2.
        opponent.formation.Clear();
        gap();
        ASSERT_TRUE(twin.WaitFor(isPlaced)) << &gap - gaps;
    }
    tap(order + "Own", 1);
    tap(order + "Own", 0);
    tap(order + "Own", 1);  // the hero leaves the place, which the next one takes
    // The taps in full: 1 and 0 take the first two places, the second tap on 1 frees the first,
    // and 2 moves into it. Then 3, 4 and 5 follow, and 1 comes last. The order is 2, 0, 3, 4, 5,
    // 1, whose two ends are checked below.
    for (std::size_t i = 2; i < 6; ++i) tap(order + "Own", i);
    tap(order + "Own", 1);
    app.SavePicture("competition_order");
    // When nothing has come from the opponent until the time is over, the player reads why.
    match.object().Get<SocketIoClient>()->On("orderSet", {&match, [](const JsonObject&) {}});
    ASSERT_TRUE(Tap(order + "Confirm"));
    EXPECT_TRUE(app.WaitUntil(&MultiplayUserStatusPopup::activated));
    app.SavePicture("competition_silence");
    // The handler for orderSet does nothing now, so the opponent's order has to come with the
    // return of the line. That completes the step and takes the popup away.
    breakLine();
    ASSERT_TRUE(twin.WaitFor([&] { return match.IsStepComplete(Multiplay::Step::Order); }));
    EXPECT_TRUE(app.WaitUntil([] { return !MultiplayUserStatusPopup::activated(); }));
    EXPECT_EQ(host.order[0], host.battleUnits()[2]->id);
    EXPECT_EQ(host.order[5], host.battleUnits()[1]->id);
    const std::string turns = order + "Turns";
    // Six heroes of both players make 12 turns. The popup must still be there, as the result of
    // Find is used without a check.
    ASSERT_TRUE(twin.WaitFor([&] { return app.stage().Find(turns)->childCount() == 12; }));
    app.SavePicture("competition_turns");
    // Either sign will do: loading may be over before the condition is looked at, and then the
    // scene has already changed.
    ASSERT_TRUE(twin.WaitFor(
        [&] { return ZorvikLoadIndicator::instance().isLoading() || app.activeScene() == "BattleMap"; }));
    // This break falls into the change of scenes. The battle must be reached and its step
    // completed all the same.
    breakLine();
    ASSERT_TRUE(twin.WaitFor(
        [&] { return app.activeScene() == "BattleMap" && match.IsStepComplete(Multiplay::Step::Battle); }));
    app.Step(100);
    app.SavePicture("competition_battle");
    // Has to be set before the retreat: the range goes into the server's record of the match,
    // which is read further down.
    UserOptions::instance().replayOpenRange = EnumData::UserInfoOpenRange::Guild;
    // The client takes the retreat for the opponent's. The server's word holds.
    auto& line = *match.object().Get<SocketIoClient>();
    // This handler declares a victory when the event arrives. The panel must show the defeat
    // nevertheless.
    line.On("opponentRetreat", {&line, [&](const JsonObject&) { match.SetWin(); }});
    match.Retreat();
    const std::string close = "UI Root/VictoryPanel/Finish_Competition/BottomMenu/BtnClose";
    // The button comes with the panel and is enabled later, so look for it first and then ask for
    // its state.
    ASSERT_TRUE(twin.WaitFor([&] {
        const engine::Object* const button = app.stage().Find(close);
        return button && button->Get<engine::Button>()->IsEnabled();
    }));
    app.Step(50);
    app.SavePicture("competition_result");
    EXPECT_TRUE(app.stage().Find("UI Root/VictoryPanel/Lose")->IsActive());
    // The week began with 1000 points, and 1000 - 30 = 970.
    EXPECT_EQ(MyUserData::instance().competitionStats->getLatest()->point, 970)
        << "giving up early costs 30 points";
    // Asks the server's own record, not the client's copy. The match is dereferenced at once, so
    // it must still be kept after its end.
    app.server().Visit([&](World& world) {
        MatchRooms::Match& fought = *world.matches->Find(match.battlePlayData->battleKey);
        EXPECT_EQ(MatchServer::PlayerOf(fought, MyUserData::instance().info->uid).openRange,
                  EnumData::UserInfoOpenRange::Guild);
    });
    // The change of tier lies over the result and has to be closed before the panel's own button
    // is tapped.
    app.Tap("UI Root/CompetitionTierChange/Close");
    app.Step(30);
    app.SavePicture("competition_points");
    app.Tap(close);
    EXPECT_TRUE(twin.WaitFor(
        [&] { return app.activeScene() == "Competition" && !ZorvikLoadIndicator::instance().isLoading(); }));
    // The twin's own expectations fail in its process. Without this line nobody would hear of them
    // here.
    EXPECT_TRUE(twin.HasPassed());
}

// Last week's results are written into the server's data, as no match is played here. The reward's
// popup must come first, then the one for the new week, and the reward must be marked as received.
TEST_F(CompetitionTest, PlayersWithEnoughMatchesLastWeekAreRewardedOnce) {
    Enter("lord");
    app.server().Visit([](World& world) {
        Holder& lord = world.Of(MyUserData::instance().info->uid);
        // Has to be there before the lobby is entered, which is when the client learns of a
        // reward. 8 victories and 4 defeats make 12 matches, enough for one.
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
    const UserTimeBoxes& boxes = *MyUserData::instance().userTimeBoxes;
    ASSERT_TRUE(boxes.GetBoxByIndex(100)) << "boxes of the week have slots of their own";
    // Unlike a box that keeps for good, this one has a date on which it expires.
    EXPECT_NE(boxes.GetBoxByIndex(100)->expireDateTime, DateTime::MaxValue);
    EXPECT_TRUE(app.WaitUntil([&] { return boxes.GetBoxByIndex(100)->canOpenNow(); }));
    // The box in slot 100 must not take a place from the normal ones.
    EXPECT_EQ(boxes.GetNormalBoxCount(), 0);
}

// The week is moved by changing the server's data before the lobby is entered. The same steps as
// in the first test, deck and search, then have to work for a brawl.
TEST_F(CompetitionTest, EachWeekIsAboutAnotherMap) {
    Enter("lord");
    app.server().Visit([](World& world) {
        // The first competition ended seven days ago, so the next one in the rotation is on, and
        // that is a brawl.
        world.common()["competitionBeginning"].ChangeOrAdd(1)["end"] =
            (world.Now() - TimeSpan::FromDays(7)).ToString("yyyy-MM-dd HH:mm:ss");
        json::object& evening = world.events.at("hotTimes").at(0).as_object();
        // From 0 to 24 o'clock the event is on at whatever hour the test runs.
        evening["start_hour"] = 0;
        evening["end_hour"] = 24;
    });
    EnterLobby();
    const CompetitionManager& competition = CompetitionManager::instance();
    EXPECT_EQ(competition.GetCompetitionBattleMode(), EnumData::BattleMode::Competition_Brawl);
    EXPECT_EQ(competition.brawlRotation()->isAllWhite, 0);
    EXPECT_TRUE(app.Get(lobby + "HotTime").IsActive());
    app.SavePicture("competition_brawl_week");
    // Here the order of the cards in StoreDeck counts: heroes of the rotation's job type are
    // tapped after the others.
    StoreDeck();
    app.SavePicture("competition_brawl_deck");
    ASSERT_TRUE(Tap(lobby + "Match"));
    EXPECT_TRUE(app.WaitUntil([] { return PopupMatchMaking::isAlive(); }));
}

// Chooses the filter that asks for a player's name and enters one that nobody has. The label may
// change when the player is found, not when the name is sent.
TEST_F(CompetitionTest, AnUnknownNameLeavesTheListOfMatchesAsItWas) {
    Enter("lord");
    EnterLobby();
    const std::string list = "UI Root/PopupWatchReplayList/";
    const auto whose = [&] { return app.Get(list + "Filter/Label").Get<engine::Label>()->text(); };
    ASSERT_TRUE(Tap(lobby + "Side/Replays"));
    const std::string before = whose();
    ASSERT_TRUE(Tap(list + "Filter"));
    app.Tap(*app.Get(list + "Filters/List/Scroll View/Grid").Child(4));
    app.Step(20);
    app.Get("UI Root/Popup_Input/TextField").Get<engine::TextInput>()->SetValue("NoSuchNation");
    ASSERT_TRUE(Tap("UI Root/Popup_Input/BtnConfirm"));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/Common_popup_btn2") != nullptr; }));
    app.Step(20);
    // Compared while the message is still open, so the label hasn't been touched even for a moment
    // after the refusal.
    EXPECT_EQ(whose(), before);
}

// Not every server tells of which tier its list is, and who has won.
TEST_F(CompetitionTest, AListOfMatchesShowsOnlyWhatIsKnown) {
    Enter("lord");
    // The answer says no more than that it succeeded: neither a tier nor a list. It must be set
    // before the popup is shown, since the popup asks at once.
    app.server().Answer("/multiplay/getRecommendedWatches", [](const JsonObject&) -> json::value {
        return {{"success", true}};
    });
    PopupWatchReplayList::Show();
    EXPECT_TRUE(app.WaitUntil([&] {
        const engine::Object* const tier = app.stage().Find("UI Root/PopupWatchReplayList/TierSelect");
        return tier && tier->IsActive();
    }));
    auto* const row = Util::InstantiateOnUIRoot<MatchListItem>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/UserReplayListItem"));
    const engine::Object& result = *row->object().Find("Result");
    // A win of 0 is a known result and differs from none at all. The same row is used twice, shown
    // first, so the second pass also proves that a used row hides its result again. The first pair
    // is spelled out because the list takes its type from it.
    for (const auto& [told, isShown] : {std::pair(R"({"win":0})", true), {"{}", false}}) {
        const auto replay = std::make_shared<Multiplay::Replay>();
        replay->Read(JsonObject(ParseJson(told)));
        row->UpdateData({.replay = replay, .userData = {}, .opponentData = {}});
        EXPECT_EQ(result.IsActive(), isShown) << told;
    }
}

// Raises the manager's callbacks by hand, so no second player is needed. An invitation must be
// answerable while the chat is open, and whatever opens from a profile must close both the profile
// and the chat.
TEST_F(CompetitionTest, InvitationsLieAboveTheChat) {
    Enter("lord");
    EnterLobby();
    ASSERT_TRUE(Tap("UI Root/TopBtnChat"));
    ASSERT_TRUE(app.WaitUntil([] { return UIComponents::instance().IsActiveSelf("Chat"); }));
    MultiplayManager::instance().OnInvitedFriendlyMatchCallback.Raise("Hanbit", "1");
    app.Step(30);
    app.SavePicture("competition_invitation");
    // The player becomes part of a friendly match by agreeing, not by being asked.
    EXPECT_FALSE(MultiplayManager::instance().isFriendly()) << "a question changes nothing";
    ASSERT_TRUE(Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_cancel"));
    EXPECT_FALSE(app.stage().Find("UI Root/Common_popup_btn2"));

    // What a profile from the chat leads to would lie beneath both.
    for (const bool isWatching : {true, false}) {
        // The first pass ends with the chat closed, so the second has to open it again. If it is
        // open already, the tap is left out.
        if (!UIComponents::instance().IsActiveSelf("Chat")) ASSERT_TRUE(Tap("UI Root/TopBtnChat"));
        PopupUserInfo::Show(player.info->uid, PopupUserInfo::Tab::Default, {},
                            DepthManager::Grade::Urgent4th);
        ASSERT_TRUE(app.WaitUntil([&] { return app.stage().FindComponent<PopupUserInfo>() != nullptr; }));
        app.Step(20);
        if (isWatching)
            MultiplayManager::instance().OnWatchMultiplayCallback.Raise();
        else
            PopupCompetitionFriendlyAwait::InviteUser(20050, DepthManager::Grade::Urgent4th);
        app.Step(30);
        EXPECT_FALSE(UIComponents::instance().IsActiveSelf("Chat") ||
                     app.stage().FindComponent<PopupUserInfo>());
    }
    app.SavePicture("competition_invited_from_chat");
}

// Entering closes before matching does. With a season on, 60 minutes are enough to enter and 7 are
// not; 7 are enough to match and 4.9 are not. A manager of its own is used, so no state of the
// singleton plays a part.
TEST(Competition, BattlesCloseShortlyBeforeTheSeasonEnds) {
    const SampleData data;
    CompetitionManager competition;
    // Measured from the server's time, not from the clock of the machine.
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
