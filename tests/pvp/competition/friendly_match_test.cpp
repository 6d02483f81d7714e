// A friendly match from its invitation to its beginning. Both players are clients of their own, each a
// process; they meet in a room on the match server of the first.
#include "core/back_button.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "heroes/lists/hero_list_item.h"
#include "net/server_setting.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/friendly_matching_room.h"
#include "pvp/competition/popup_competition_friendly_await.h"
#include "pvp/competition/popup_match_making.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "server/contests/matches.h"
#include "server/game_server.h"
#include "server/people/accounts.h"
#include "support/lord_at_home.h"
#include "support/second_client.h"

using Multiplay::Step;
using Member = FriendlyMatchingRoomMember;
using Slot = Member::MemberSlot;
using PlayerState = Member::PlayerState;

namespace {

// Brings one client from login to the lobby, for the first process as well as the second. Make it
// before the SecondClient: its constructor sets the variable that the other process inherits.
struct Lobby {
    ~Lobby() { ::unsetenv("CLIENT_BEGINNING"); }  // the other client inherits the variable
    explicit Lobby(TestApplication& app, const std::string& account) : app(app) {
        Localization::Load();
        Localization::SetLanguage(EnumData::Locale::EN_US);
        Localization::Reload();
        app.stage().Create("BackButtonManager")->Add<BackButtonManager>();
        ::setenv("CLIENT_BEGINNING", "lord", 1);
        // The session has to exist before the scene is loaded, since the lobby signs the player in
        // to the match server.
        HttpRequest::Send("/user/login", {{"authID", account}});
        EXPECT_TRUE(Wait([] { return HttpRequest::instance().HasSession(); }));
        // Names the first account alone. The second gets its name from the test that invites it,
        // on the server which both share.
        if (account == "20007")
            app.server().Visit([](World& world) {
                FindAccount(world, "20007")->Take({{"auth", {{"nation_name", "Hanbit"}}}});
            });
        app.LoadScene("Competition");
        EXPECT_TRUE(Wait([this] {
            return match.registered() && !ZorvikLoadIndicator::instance().isLoading() &&
                   Util::GetInputState();
        }));
        app.Step(40);
    }
    // Waits until the button can be used, then taps it. A failure is reported with the path, and
    // the result lets the caller stop with ASSERT. The steps before and after give popups time to
    // move.
    bool Tap(const std::string& path) {
        const bool isThere = Wait([&] {
            const engine::Object* const button = app.stage().Find(path);
            return button && button->IsActive() && Util::GetInputState();
        });
        EXPECT_TRUE(isThere) << path;
        if (!isThere) return false;
        app.Step(20);
        app.Tap(path);
        app.Step(20);
        return true;
    }
    bool Wait(const std::function<bool()>& condition) { return SecondClient::WaitLong(app, condition); }
    // Null while the player is in no room. Ask again after each change instead of keeping the
    // pointer, for the room can go when the server closes it.
    const FriendlyMatchingRoom* room() const { return competition.friendlyMatchingRoom.get(); }

    TestApplication& app;
    MultiplayManager& match = MultiplayManager::instance();
    CompetitionManager& competition = CompetitionManager::instance();
    const std::string waitingRoom = "UI Root/CompetitionFriendly/";
};

}  // namespace

// The guest's half, run in a process of its own by the test below. In an ordinary run there is no
// server to join, and it is skipped.
TEST(FriendOfMatch, AcceptsAndPlays) {
    if (!SecondClient::server()) GTEST_SKIP() << "somebody else's part in the test below";
    const SampleData data;
    TestApplication app;
    // Must come before the lobby, whose constructor logs in. Without it this client would speak to
    // its own server and not meet the host.
    app.settings().Set("GAME_SERVER_HOST_URL", SecondClient::server());
    ServerSetting::Reset();
    Lobby lobby(app, "20008");
    ASSERT_TRUE(lobby.Tap("UI Root/Common_popup_btn2/Bg/2btn/btn_yes"));
    ASSERT_TRUE(lobby.Wait([&] { return lobby.room() && lobby.room()->members.size() == 2; }));
    std::vector<std::uint64_t> srls;
    // Takes the first heroes up to the number needed and hands them over directly. The deck's
    // screen is left to the host's test.
    for (const auto& hero : *MyUserData::instance().units)
        if (std::ssize(srls) < lobby.competition.pickCount()) srls.push_back(hero->srl);
    lobby.competition.SetFriendlyMatchPickUnits(srls);
    bool isMatched = false;  // the match can be over before this client has looked at it
    lobby.match.OnMatchedCallback.Add([&] { isMatched = true; });
    ASSERT_TRUE(lobby.Tap(lobby.waitingRoom + "Ready"));
    ASSERT_TRUE(lobby.Wait([&] { return isMatched; }));
    // The host cancels after the match is found. This client must fall back to no step at all and
    // see the waiting room again.
    EXPECT_TRUE(lobby.Wait([&] { return lobby.match.step() == Step::None; })) << "the host leaves the room";
    EXPECT_TRUE(lobby.Wait([] { return PopupCompetitionFriendlyAwait::isAlive(); }));
}

// The host's half: opens a room, sets deck, map and rules, invites the friend by name, starts the
// match and cancels it.
TEST(FriendlyMatch, BeginsWhenBothAreReady) {
    const SampleData data;
    TestApplication app;
    Lobby lobby(app, "20007");
    SecondClient twin(app, "FriendOfMatch.*");

    app.SavePicture("friendly_lobby");
    ASSERT_TRUE(lobby.Tap("UI Root/PanelCompetitionLobby/Friendly"));
    ASSERT_TRUE(lobby.Wait([&] { return app.stage().Find("btn_2") != nullptr; }));
    app.Step(30);
    app.SavePicture("friendly_menu");
    ASSERT_TRUE(lobby.Tap("btn_2"));
    ASSERT_TRUE(lobby.Wait([&] { return lobby.room() != nullptr; }));
    app.Step(30);

    // The deck is asked for before the player is ready. It closes what was opened while the server was asked.
    ASSERT_TRUE(lobby.Tap(lobby.waitingRoom + "Setting/EditFairRule"));
    // The click goes straight to the button, whatever the popup opened a moment ago may cover. The
    // test wants both to be under way at once.
    app.Get(lobby.waitingRoom + "Ready").Send("OnClick");
    ASSERT_TRUE(lobby.Wait([&] { return app.stage().Find("Battle_Deck") != nullptr; }));
    EXPECT_FALSE(app.stage().Find("UI Root/CompetitionFriendlyRule"));
    app.Step(40);
    const auto cards = app.Get("Battle_Deck").GetAllInChildren<HeroListItem>();
    for (int i = 0; i < lobby.competition.pickCount(); ++i)
        app.Tap(cards.at(static_cast<std::size_t>(i))->object());
    // The first two heroes are taken out and put in again, so they are the last ones tapped. In
    // the deck they must still stand first.
    for (const std::size_t changed : {0, 1, 0, 1}) app.Tap(cards.at(changed)->object());
    const auto safest = SceneDataPipe::instance().GetPickedUnitID(0);
    ASSERT_TRUE(lobby.Tap("Battle_Deck/BtnConfirm"));
    // Refers to the deck of the present map. After the maps have changed below, the list is read
    // again through the manager.
    const auto& chosen = lobby.competition.friendlyMatchUnitGroup->unitList;
    ASSERT_EQ(std::ssize(chosen), lobby.competition.pickCount());
    EXPECT_EQ(chosen[0]->unitId, safest) << "heroes keep the deck's order, not that of the taps";

    // The host chooses the map, or leaves it to chance, and the terms. Each map has a deck of its own.
    const int mapId = lobby.room()->battleId;
    // The server has to hear that the deck is closed before the map can be changed.
    ASSERT_TRUE(lobby.Wait([&] { return !lobby.room()->IsAnyPlayerEditingDeck(); }));
    const std::string popup = "UI Root/CompetitionFriendlyMap";
    const auto openMaps = [&] {
        return lobby.Tap(lobby.waitingRoom + "Setting/ChangeMap") &&
               lobby.Wait([&] { return app.stage().Find(popup) != nullptr; });
    };
    for (const int place : {0, 1}) {  // a map by chance, and then the first
        ASSERT_TRUE(openMaps());
        app.Step(30);
        app.SavePicture("friendly_maps");
        app.Tap(*app.Get(popup + "/Maps/Scroll View/Grid").Child(place));
        ASSERT_TRUE(lobby.Tap(popup + "/Confirm"));
        // Both ends are awaited: the popup is gone, and the server has released the choice.
        // Otherwise the next round could open the maps too early.
        ASSERT_TRUE(lobby.Wait([&] { return !app.stage().Find(popup) && !lobby.room()->isChangingMap; }));
    }
    ASSERT_TRUE(openMaps());
    // Resets the mark on the server alone, while the popup is open here. Cancel then takes back
    // something the server no longer knows of.
    app.server().Visit(
        [](World& world) { MatchServer::RoomsIn(world).friendlyRooms.front().isChangingMap = false; });
    ASSERT_TRUE(lobby.Tap(popup + "/Cancel"));
    EXPECT_TRUE(lobby.Wait([&] { return !app.stage().Find(popup); }))
        << "a choice that the server has forgotten can be left";
    // The second round chose the first map in the list, which is the one the room began with. Its
    // deck must have outlasted the visit to another map.
    EXPECT_EQ(lobby.competition.competitionId(), mapId);
    EXPECT_EQ(std::ssize(lobby.competition.friendlyMatchUnitGroup->unitList), lobby.competition.pickCount());
    ASSERT_TRUE(lobby.Tap(lobby.waitingRoom + "Setting/EditFairRule"));
    app.Step(20);
    app.Tap("UI Root/CompetitionFriendlyRule/TreasureEnhance/2");
    app.Tap("UI Root/CompetitionFriendlyRule/Rune/1");
    app.Step(20);
    app.SavePicture("friendly_rules");
    ASSERT_TRUE(lobby.Tap("UI Root/CompetitionFriendlyRule/Apply"));
    // The change of the rune shows that the new rules have come back from the server, so the other
    // values can be read at once.
    ASSERT_TRUE(lobby.Wait([&] { return !lobby.room()->fairRule->rune; }));
    // The option for passives wasn't tapped. It was brought to 6 by that for treasures.
    EXPECT_EQ(lobby.room()->fairRule->treasureEnhancePassive, 6)
        << "the limit of passives follows that of treasures";
    EXPECT_EQ(FairRuleManager::instance().GetFairRule().treasureEnhance, 6);

    const std::string friendName = "Qingliu";
    bool isThere = false;
    ASSERT_TRUE(lobby.Wait([&] {
        app.server().Visit([&](World& world) {
            Holder* const other = FindAccount(world, "20008");
            // An account can exist before its player is in the lobby. An entry among the states
            // means that the match server knows the player, who can then be invited. The new name
            // is given in the same visit, just before the wait ends.
            isThere = other && world.matches->states.contains(other->uid);
            if (isThere) other->Take({{"auth", {{"nation_name", friendName}}}});
        });
        return isThere;
    }));
    ASSERT_TRUE(lobby.Tap(lobby.waitingRoom + "Invite"));
    app.Tap("UI Root/Popup_Input/TextField");
    app.Type(friendName);
    ASSERT_TRUE(lobby.Tap("UI Root/Popup_Input/BtnConfirm"));
    // The second player appears when the other process has answered yes. Its readiness is awaited
    // separately, by CanStartBattle.
    ASSERT_TRUE(lobby.Wait([&] { return lobby.room()->player2() != nullptr; }));
    ASSERT_TRUE(lobby.Tap(lobby.waitingRoom + "Ready"));
    app.Step(30);
    app.SavePicture("friendly_room");
    ASSERT_TRUE(lobby.Wait([&] { return lobby.room()->CanStartBattle(); }));
    ASSERT_TRUE(lobby.Tap(lobby.waitingRoom + "Start"));
    // Asks for this step or a later one, as the match may have moved on between two looks.
    ASSERT_TRUE(lobby.Wait([&] { return lobby.match.IsStepGTE(Step::Match); }));
    EXPECT_TRUE(PopupMatchMaking::isAlive());
    EXPECT_FALSE(PopupCompetitionFriendlyAwait::isAlive());
    app.Step(10);
    app.SavePicture("friendly_matched");
    // A player who cancels before the battle finds the room as it was.
    lobby.match.SendCancelMatchmaking(false, false);
    ASSERT_TRUE(lobby.Wait([] { return PopupCompetitionFriendlyAwait::isAlive(); }));
    // The player was ready before the start. Coming back must undo that, or the room could start
    // again at once.
    EXPECT_TRUE(lobby.Wait(
        [&] { return lobby.room()->player1() && lobby.room()->player1()->state == PlayerState::Standby; }));
    EXPECT_EQ(lobby.room()->state, EnumData::FriendlyMatchingRoomState::Lobby);
    EXPECT_TRUE(twin.HasPassed());
}

// The friend's room is made by hand in the server's data. The player enters it, watches, becomes
// its host and leaves it, while the line is lost at awkward moments.
TEST(FriendlyMatch, IsJoinedByItsNumber) {
    const SampleData data;
    TestApplication app;
    Lobby lobby(app, "20007");
    const std::uint64_t mine = MyUserData::instance().info->uid;
    // Changes the first room on the server, so the room must have been added before. The client
    // isn't told of it: where the test needs the news, it requests the room's info afterwards.
    const auto changeRoom = [&](const std::function<void(World&, MatchRooms::FriendlyRoom&)>& change) {
        app.server().Visit([&](World& world) { change(world, world.matches->friendlyRooms.front()); });
    };
    app.server().Visit([](World& world) { world.matches->friendlyRooms.emplace_back().roomId = "123456"; });
    changeRoom([&](World& world, MatchRooms::FriendlyRoom& room) {
        room.battleId = 14010001;
        room.fairRule.emplace();
        room.members.push_back({.uid = 1,
                                .nationName = "Qingliu",
                                .faceUnitId = 1100003,
                                .isHost = true,
                                .slot = Slot::Player1});
        // No slot is given, so this member just watches, and the second player's place stays free
        // for whoever joins.
        room.members.push_back({.uid = 2, .nationName = "Mistral", .faceUnitId = 1100004});
        // One minute is longer than the test needs to be turned away. The ban is lifted by hand
        // below.
        room.bannedUntil[mine] = world.Now() + TimeSpan::FromMinutes(1);
    });
    const std::string dialog = "UI Root/CompetitionFriendlyJoin/";
    ASSERT_TRUE(lobby.Tap("UI Root/PanelCompetitionLobby/Friendly"));
    ASSERT_TRUE(lobby.Tap("btn_3"));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find(dialog + "Code"); }));
    app.Step(20);
    // Typed without a tap, as the dialog opens with its field ready for input. After the message
    // the field has to be tapped again.
    app.Type("123457");  // no such room
    app.Step(10);
    app.SavePicture("friendly_join");
    ASSERT_TRUE(lobby.Tap(dialog + "Confirm"));
    ASSERT_TRUE(lobby.Tap("UI Root/Common_popup_btn2/Bg/1btn/btn"));
    app.Tap(dialog + "Code");  // the number stays, to be corrected
    app.PressKey(engine::Key::End);
    // End puts the cursor behind the last digit, Backspace removes the 7, and the 6 makes 123456.
    app.PressKey(engine::Key::Backspace);
    app.Type("6");
    ASSERT_TRUE(lobby.Tap(dialog + "Confirm"));
    ASSERT_TRUE(lobby.Tap("UI Root/Common_popup_btn2/Bg/1btn/btn"));  // the room has sent the player away
    changeRoom([&](World&, MatchRooms::FriendlyRoom& room) { room.bannedUntil.clear(); });
    lobby.match.Disconnect();  // the player gets in as soon as the line is back
    // Asks for a wrong room while the line is down, and then the dialog asks for the right one. If
    // the first request were still sent on return, its refusal would open a message.
    lobby.match.JoinFriendlyMatchingRoom("123457", false);
    ASSERT_TRUE(lobby.Tap(dialog + "Confirm"));
    ASSERT_TRUE(app.WaitUntil([&] { return lobby.room() && lobby.room()->Find(mine); }));
    lobby.match.JoinFriendlyMatchingRoom("123456", false);  // a second tap
    app.Step(30);
    EXPECT_FALSE(app.stage().Find("UI Root/Common_popup_btn2")) << "only the last number counts";
    EXPECT_EQ(lobby.room()->player2()->uid, mine);
    EXPECT_TRUE(lobby.match.isFriendly());
    EXPECT_TRUE(lobby.match.isBusy()) << "who waits for friends neither watches others nor sees replays";
    // The host changes the map while this client's line is broken.
    constexpr int otherMap = 14010002;
    changeRoom([](World&, MatchRooms::FriendlyRoom& room) { room.battleId = otherMap; });
    lobby.match.RequestFriendlyMatchingRoomInfo("123456");
    EXPECT_TRUE(app.WaitUntil([&] { return lobby.competition.competitionId() == otherMap; }));
    ASSERT_TRUE(lobby.Tap(lobby.waitingRoom + "MoveToWatch"));
    ASSERT_TRUE(app.WaitUntil([&] { return !lobby.room()->player2(); }));
    app.Step(20);
    app.SavePicture("friendly_guest");

    // Whoever waits sees others go who have lost the line for long, without doing anything.
    changeRoom([](World&, MatchRooms::FriendlyRoom& room) { room.members.push_back({.uid = 3}); });
    lobby.match.RequestFriendlyMatchingRoomInfo("123456");
    // The client must have seen the third member first, otherwise the wait for the departure would
    // be met at once.
    ASSERT_TRUE(app.WaitUntil([&] { return lobby.room()->Find(3) != nullptr; }));
    // No info is requested this time: the waiting client has to find out by itself.
    changeRoom(
        [](World&, MatchRooms::FriendlyRoom& room) { room.ChangeState(3, PlayerState::Disconnected); });
    EXPECT_TRUE(app.WaitUntil([&] { return !lobby.room()->Find(3); }));

    // Two others fight, and the player watches them.
    changeRoom([&](World& world, MatchRooms::FriendlyRoom& room) {
        // Both places are taken, both players are ready, and the match server counts them as
        // waiting. Entrusting the room makes this watcher its host, who may tap Start.
        room.MoveToPlayer(2, Slot::Player2);
        for (const std::uint64_t player : {1, 2}) {
            room.ChangeState(player, PlayerState::Ready);
            world.matches->states[player] = EnumData::MultiplayUserState::FriendlyWaiting;
        }
        room.Entrust(mine);
    });
    lobby.match.RequestFriendlyMatchingRoomInfo("123456");
    ASSERT_TRUE(app.WaitUntil([&] { return lobby.room()->CanStartBattle(); }));
    ASSERT_TRUE(lobby.Tap(lobby.waitingRoom + "Start"));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/WatchPreBattle"); }));
    EXPECT_FALSE(PopupCompetitionFriendlyAwait::isAlive());
    EXPECT_EQ(lobby.room()->Find(mine)->state, PlayerState::Watching);
    // The server ends the watching, but the match goes on: the room leads back to it.
    lobby.match.LeaveWatch();
    ASSERT_TRUE(lobby.Tap("UI Root/Common_popup_btn2/Bg/1btn/btn"));
    ASSERT_TRUE(lobby.Tap("UI Root/WatchPreBattle/Leave"));
    EXPECT_TRUE(app.WaitUntil([&] { return !app.stage().Find("UI Root/WatchPreBattle"); }));
    EXPECT_FALSE(PopupCompetitionFriendlyAwait::isAlive()) << "the player has left the room";
    EXPECT_TRUE(lobby.match.isMyActiveBattle());
    EXPECT_TRUE(app.WaitUntil([&] { return !lobby.room(); }));
    EXPECT_FALSE(lobby.match.isFriendly());

    // While the line is lost, the player gives up a friend's room and opens one.
    lobby.match.Disconnect();
    // This request can't be sent yet. Opening a room of one's own has to replace it, or the player
    // would land in 123456 as a guest.
    lobby.match.JoinFriendlyMatchingRoom("123456", false);
    lobby.competition.BeginFriendlyMatch();
    PopupCompetitionFriendlyAwait::Show();
    ASSERT_TRUE(app.WaitUntil([&] { return lobby.room() != nullptr; }));
    // Gives a late answer to the abandoned request time to show itself before the checks.
    app.Step(60);
    EXPECT_TRUE(lobby.room()->Find(mine)->isHost);
    EXPECT_FALSE(app.stage().Find("UI Root/Common_popup_btn2"));

    // A room that the server closes leaves neither itself nor its deck and rules to the lobby.
    const json::object closed{{"type", "Cancel"}};
    // The room and the friendly state are gone as soon as the callback returns. The popup is
    // looked for after one more step.
    lobby.match.OnFriendlyMatchingCallback.Raise(closed);
    EXPECT_FALSE(lobby.room());
    EXPECT_FALSE(lobby.match.isFriendly());
    app.Step();
    EXPECT_FALSE(PopupCompetitionFriendlyAwait::isAlive());
}

// Checks the rules of a room on its own, without client or server. The steps build on each other:
// who is host, who plays and who is ready carries over from line to line.
TEST(FriendlyMatchingRoom, RefusesImpossibleChanges) {
    FriendlyMatchingRoom room;
    // Numbers come as numbers or as strings, and slots by name or by number. Read has to take both
    // kinds.
    const json::value told = ParseJson(R"({"roomId": "123456", "members": [
        {"uid": 3, "enterDate": "3", "slot": "Player2", "state": 2}, {"uid": 4, "enterDate": "4"},
        {"uid": "2", "enterDate": "2"}, {"uid": 1, "enterDate": "9", "isHost": true, "slot": 0}]})");
    room.Read(JsonObject(told));
    EXPECT_EQ(room.members[0].uid, 1u) << "the host comes first";
    EXPECT_EQ(room.members[1].uid, 2u) << "others follow in the order of their coming";
    // Members 2 and 4 have no slot. The first of them is given player 1 to watch, the second
    // player 3, and an unknown uid falls back to player 1.
    EXPECT_EQ(room.GetWatchHost(2)->uid, 1u);
    EXPECT_EQ(room.GetWatchHost(4)->uid, 3u);
    EXPECT_EQ(room.GetWatchHost(99)->uid, 1u);
    EXPECT_FALSE(room.CanStartBattle());
    // Returns whether anything changed, so repeating the same state gives false. Player 3 came
    // ready, and this one change is enough to start.
    EXPECT_TRUE(room.ChangeState(1, PlayerState::Ready));
    EXPECT_FALSE(room.ChangeState(1, PlayerState::Ready));
    EXPECT_TRUE(room.CanStartBattle());

    EXPECT_TRUE(room.MoveToPlayer(4, Slot::Player2));
    EXPECT_EQ(room.player2()->uid, 4u);
    EXPECT_EQ(room.Find(3)->state, PlayerState::Standby) << "the player who had the place only watches";
    // 1 is the host, who can't be sent away, entrusted with the room again or moved to the other
    // place. 99 isn't in the room.
    for (const std::uint64_t uid : {1, 99}) {
        EXPECT_FALSE(room.Kickout(uid));
        EXPECT_FALSE(room.Entrust(uid));
        EXPECT_FALSE(room.MoveToPlayer(uid, Slot::Player2));
    }
    EXPECT_TRUE(room.Entrust(3));
    EXPECT_EQ(room.host()->uid, 3u);
    // Player 1 has been ready since the change above, so there is something to release. The second
    // call finds nobody ready.
    EXPECT_TRUE(room.ReleaseReady());
    EXPECT_FALSE(room.ReleaseReady());
    // The same call was refused while 1 was the host. Now that 3 has the room it succeeds, and the
    // place is left empty.
    EXPECT_TRUE(room.Kickout(1));
    EXPECT_FALSE(room.player1());
}
