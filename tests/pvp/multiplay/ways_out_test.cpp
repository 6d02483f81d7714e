// Whatever ends a match that can't go on, and wherever its player is by then: he is told why, and gets to the
// lobby.
#include "battle/hud/panel_popup_battle_retreat.h"
#include "core/zorvik_load_indicator.h"
#include "engine/widgets/label.h"
#include "net/login_steps.h"
#include "player/user_options.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/friendly_matching_room.h"
#include "pvp/competition/panel_competition_lobby.h"
#include "pvp/competition/popup_competition_friendly_await.h"
#include "pvp/competition/popup_match_making.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/interrupted_match.h"
#include "pvp/multiplay/multiplay_indicator.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "server/contests/matches.h"
#include "server/game_server.h"
#include "support/logged_in_player.h"
#include "support/lord_at_home.h"
#include "ui/popups/panel_popup_2buttons.h"

using Multiplay::Step;

namespace {

constexpr int competition = 14010001;
constexpr std::uint64_t opponent = 77;

// Each test here starts with a registered connection to the match server. The competition id is
// set before connecting, and the constructor waits for registered(), because events sent through
// Hear only reach a peer that is already there.
struct WaysOut : LordAtHome {
    WaysOut() {
        Competition().SetCompetitionId(competition);
        match.ConnectToMultiplayServer();
        EXPECT_TRUE(app.WaitUntil([this] { return match.registered(); }));
    }
    // The competition is reached through a global accessor and not owned by the fixture, so its id
    // is put back to 0 for whatever runs next.
    ~WaysOut() { Competition().SetCompetitionId(0); }

    // Puts the manager into a match without any matchmaking. The play data is initialised for the
    // competition first, then reads a record whose only user is the opponent, in the shape of a
    // server's answer.
    void Meet() {
        CompetitionBattle::SetBattleMapInfo(competition);
        match.InitBattlePlayData(competition);
        const json::value record{{"users", json::array{{{"uid", opponent}, {"nationName", "Qingliu"}}}}};
        match.battlePlayData->Read(JsonObject(record));
    }
    // Both have set their order, and the client goes to the battle.
    void GoToBattle() {
        // The step is set to Ready before the scene is loaded, and the call returns while the map
        // is still loading. A caller who needs the map has to wait for it with IsIn.
        Meet();
        match.GoToStep(Step::Ready);
        ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
    }
    // The event takes the real way: the request reaches the test server's own route below, which
    // emits it over the socket to this player. It arrives some time after this call, so callers
    // wait for its effect.
    void Hear(const std::string& event, const json::value& data) {
        Ask("/test/tell", {{"event", event}, {"data", ToJson(data)}});
    }
    // The open question or notice has these words.
    bool Says(const std::string& words) {
        // Without an open popup the answer is simply false, so this can be polled. A label only
        // has to contain the words, which lets a test give part of a sentence.
        const engine::Object* const popup = app.stage().Find("UI Root/Common_popup_btn2");
        return popup && std::ranges::any_of(popup->GetAllInChildren<engine::Label>(), [&](const auto* label) {
                   return label->text().find(words) != std::string::npos;
               });
    }
    // The scene's name alone isn't enough, since the load indicator may still be at work on it.
    bool IsIn(const char* scene) const {
        return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading();
    }

    MultiplayManager& match = MultiplayManager::instance();
};

// One player can have several sockets open. Only those of the "register" service get the event,
// and the peers are looked up by the caller's own uid, so a test can only tell things to itself.
const Serves tells{{"/test/tell", [](Call& call) {
                        const json::value data = call.arguments.Nested("data");
                        for (SocketIoServer::Peer* const peer : call.sockets.PeersOf(call.player.uid))
                            if (peer->service() == "register")
                                peer->Emit(call.arguments.Get("event", ""), data);
                    }}};

}  // namespace

// The cases run one after another on the same manager. Each must therefore end in the lobby with
// step None, or the next GoToBattle would start from the remains of the last match.
TEST_F(WaysOut, LeadFromAnywhereToTheLobby) {
    const engine::LogCapture log;
    // Two of the events name the player himself and not the opponent: the one for being away too
    // long and the retreat without a game.
    const std::uint64_t own = mine.info->uid;
    const struct {
        const char* event;
        json::value data;
        bool isOnMap;  // otherwise the map is still being loaded
        const char* why;
    } cases[] = {{"matchmakingCanceled", {{"uid", opponent}}, false, "상대방의 연결이 끊어졌습니다."},
                 {"matchmakingCanceled", {{"uid", opponent}}, true, "상대방의 연결이 끊어졌습니다."},
                 {"checkMultiplayState", {{"state", 0}, {"uid", own}}, false, "너무 오래 자리를 비웠습니다."},
                 {"battleDesynced", {{"noGame", true}}, false, "무효 처리합니다."},
                 {"opponentRetreat", {{"retreat", own}, {"noGame", true}}, true, "무효 처리된 대전입니다."}};
    for (const auto& [event, data, isOnMap, why] : cases) {
        SCOPED_TRACE(std::string(event) + (isOnMap ? " on the map" : " while the map is being loaded"));
        GoToBattle();
        // Without this wait the event is sent while the map is loading, which is what the other
        // cases want.
        if (isOnMap) ASSERT_TRUE(app.WaitUntil([&] { return IsIn("BattleMap"); }));
        Hear(event, data);
        // The match is given up first and the notice may follow later, so both are waited for, in
        // this order.
        ASSERT_TRUE(app.WaitUntil([&] { return match.isStepInvalid(); }));
        EXPECT_TRUE(app.WaitUntil([&] { return Says(why); })) << why;
        ASSERT_NO_FATAL_FAILURE(Answer("1btn/btn"));
        // Arriving isn't enough: the scene must have finished loading and input must be on again,
        // or the player would stand in a lobby he can't use.
        ASSERT_TRUE(app.WaitUntil([&] { return IsIn("Competition") && Util::GetInputState(); }));
        EXPECT_EQ(match.step(), Step::None);
    }
    // The lobby can be used again when the match has ended before its map was loaded.
    MultiplayIndicator::On("");
    // The last round left the step at None, so this routine sets out for a map whose match is
    // already over. It has to end with input switched on.
    match.StartRoutine(CompetitionBattle::GotoBattleMap());
    EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); }));
}

// Leaving is a victory once the opponent has gone for good, and a defeat when he comes back while the
// question is open.
TEST_F(WaysOut, ARetreatSaysWhatItLeadsTo) {
    Meet();
    match.GoToStep(Step::Battle);
    // Returns only when the manager has taken over the flag, so that the popup is opened or
    // answered with the new state and not the one before.
    const auto tell = [&](bool hasLeft) {
        Hear("multiplayRoomStateChanged", {{"uid", opponent}, {"state", 3}, {"hasLeft", hasLeft}});
        EXPECT_TRUE(app.WaitUntil([&] { return match.hasOpponentLeft() == hasLeft; }));
    };
    tell(true);
    PanelPopup2Buttons::CreateInstance<PanelPopupBattleRetreat>()->ShowPanel();
    EXPECT_TRUE(Says("지금 나가면 전투에서 승리합니다."));
    tell(false);
    // The question was opened while the opponent was gone, and he is back by now. Pressing yes
    // must judge the state anew: the victory promised a moment ago turns into the warning of a
    // defeat.
    ASSERT_NO_FATAL_FAILURE(Answer("2btn/btn_yes"));
    EXPECT_TRUE(Says("총 퇴각 시 전투에서 패배하게 됩니다."));
}

// The client connects anew by itself when the device has changed its network. The server has forgotten the
// search.
TEST_F(WaysOut, ASearchOutlastsTheNetwork) {
    // Counts the searches in the server's world, not in the client, and polls until the number
    // fits. The count starts from 0 on every poll.
    const auto searches = [&](std::size_t count) {
        return app.WaitUntil([&] {
            std::size_t known = 0;
            app.server().Visit([&](World& world) { known = MatchServer::RoomsIn(world).searches.size(); });
            return known == count;
        });
    };
    PopupMatchMaking::Show();
    EXPECT_TRUE(searches(1));
    match.Disconnect();
    // The old search must be seen to vanish before connecting again. Otherwise the 1 expected next
    // could still be the old one, and would not show that the client has sent its search anew.
    EXPECT_TRUE(searches(0));
    match.ConnectToMultiplayServer();
    EXPECT_TRUE(searches(1));
    EXPECT_TRUE(PopupMatchMaking::isAlive());
    // It can be left without a line, too.
    match.Disconnect();
    Press("CompetitionMatch/Cancel");
    EXPECT_TRUE(app.WaitUntil([] { return !PopupMatchMaking::isAlive(); }));
    EXPECT_EQ(match.step(), Step::None);
    // Whoever goes elsewhere while the line is being restored isn't connected afterwards.
    match.ConnectToMultiplayServer();
    match.LeaveServer();
    // The check below expects something not to happen and would pass if made too early. Three
    // round trips to the server and 60 steps give the abandoned connection time to come through if
    // it were going to.
    for (int i = 0; i < 3; ++i) Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
    app.Step(60);
    EXPECT_FALSE(match.isConnected());
}

// Whoever leaves a room while the line is lost can invite somebody into a new one.
TEST_F(WaysOut, ARoomIsLeftWithoutALine) {
    std::string before;
    for (const bool isFirst : {true, false}) {
        PopupCompetitionFriendlyAwait::InviteUser(opponent);
        ASSERT_TRUE(app.WaitUntil([] { return !Competition().friendlyMatchingRoomId().empty(); }));
        // exchange hands back the previous id and stores the new one in before, so old is compared
        // with new: empty against the first room, then the first room against the second. An id
        // left over from the first room would end the wait above at once, but fail here.
        EXPECT_NE(std::exchange(before, Competition().friendlyMatchingRoomId()), before);
        // The second round only has to show that a new room is made. Its room is left after the
        // loop, with the line still up.
        if (!isFirst) break;
        match.Disconnect();
        PopupCompetitionFriendlyAwait::LeaveRoom();
        match.ConnectToMultiplayServer();
        ASSERT_TRUE(app.WaitUntil([this] { return match.registered(); }));
    }
    PopupCompetitionFriendlyAwait::LeaveRoom();
}

TEST_F(WaysOut, WhoeverHasRefusedIsntInvitedAgainAtOnce) {
    std::uint64_t guest = 0;
    // The guest needs a nation name in the server's world, because he is invited below by typing
    // that name, while the refusal names him by uid.
    app.server().Visit([&](World& world) {
        guest = world.NextPlayer();
        world.Of(guest).Take({{"user", {{"exp", 1}}}, {"auth", {{"nation_name", "Qingliu"}}}});
    });
    PopupCompetitionFriendlyAwait::InviteUser(opponent);
    ASSERT_TRUE(app.WaitUntil([] { return !Competition().friendlyMatchingRoomId().empty(); }));
    // The room was opened by inviting the opponent, yet the refusal is told for the guest. The
    // wait that follows makes sure it has been noted before he is invited by name.
    Hear("inviteRequestFailed",
         {{"userId", guest}, {"reason", ToInt(EnumData::MultiplayInviteUnableReason::Denied)}});
    ASSERT_TRUE(app.WaitUntil([&] { return !match.CheckDeniedInvitingTime(guest); }));
    Press("CompetitionFriendly/Invite");
    app.Tap("UI Root/Popup_Input/TextField");
    app.Type("Qingliu");
    Press("Popup_Input/BtnConfirm");
    EXPECT_TRUE(app.WaitUntil([&] { return Says("초대를 거절하여"); }));
    PopupCompetitionFriendlyAwait::LeaveRoom();
}

// The lobby waits for the match server behind its loading screen.
TEST(WayToTheMatchServer, IsTriedAgainWhenItCantBeRead) {
    LoggedInPlayer player;
    player.app.MakeUIRoot();
    const engine::LogCapture log;
    const std::string good =
        R"({"success":true,"packet":{"multiplayServerInfo":{"ip":"127.0.0.1","port":1}}})";
    // Three answers that can't be used: server info that is a number instead of an object, a
    // packet without authKey, and an authKey that is an object instead of a string.
    const std::pair<std::string, const char*> cases[] = {
        {R"({"success":true,"packet":{"multiplayServerInfo":7}})", ""},
        {good, R"({"success":true,"packet":{}})"},
        {good, R"({"success":true,"packet":{"authKey":{}}})"}};
    const char* const question = "UI Root/Common_popup_btn2";
    for (const auto& [server, key] : cases) {
        SCOPED_TRACE(server + key);
        player.replies = {{"/multiplay/getServerInfo", server}, {"/multiplay/getAuthKey", key}};
        Match().ConnectToMultiplayServer();
        ASSERT_TRUE(player.app.WaitUntil([&] { return player.app.stage().Find(question) != nullptr; }));
        // The question is closed without choosing a button, and given a few steps to go, so that
        // the next round can't find the old one and pass on it.
        player.app.Get(question).Get<PanelPopup2Buttons>()->ClosePanel();
        player.app.Step(10);
    }
}

// The server that tells the address is there, and the match server isn't.
TEST(WayToTheMatchServer, LeadsBackWhenNobodyAnswersThere) {
    LoggedInPlayer player;
    const engine::LogCapture log;
    player.replies = {{"/multiplay/getServerInfo",
                       R"({"success":true,"packet":{"multiplayServerInfo":{"ip":"127.0.0.1","port":1}}})"},
                      {"/multiplay/getAuthKey", R"({"success":true,"packet":{"authKey":"1"}})"},
                      {"/competition/getCompetitionInfo", R"({"success":true,"warId":14010001})"}};
    ZorvikLoadIndicator::instance().LoadScene("Competition", false);
    ASSERT_TRUE(player.app.WaitUntil([&] {
        // The button must be active, not merely present, and loading must be over, so that the
        // player can really press it.
        const engine::Object* const cancel = player.app.stage().Find("Common_popup_btn2/Bg/2btn/btn_cancel");
        return cancel && cancel->IsActive() && !ZorvikLoadIndicator::instance().isLoading();
    }));
    EXPECT_EQ(player.app.activeScene(), "Competition");
}

// A player who couldn't get back into his match finds it again where it would end: at the competition's gate.
TEST(WayToTheMatchServer, EndsNoMatchUnasked) {
    LoggedInPlayer player;
    player.app.MakeUIRoot();
    const engine::LogCapture log;
    // Runs just the one login step that reads the interrupted match, on a made-up login reply. The
    // reply is shared with the login code, so it is emptied again afterwards.
    const auto logIn = [](const char* key) {
        const json::value told{{"success", true}, {"packet", {{"continuableCompetitionKey", key}}}};
        loginReply = Reply(std::make_shared<const json::value>(told));
        Steps<LoginStep>::Run(LoginStep::readInterruptedMatch);
        loginReply = {};
    };
    UserOptions::instance().competitionEnabled = true;
    // A key counts only with exactly four parts after "match". The first of these has one, the
    // second has five, and the key used further down has four: 14010001, 1, 77 and 20261227220000.
    for (const char* const key : {"match_14010001", "match_14010001_1_77_20261227220000_2"}) {
        logIn(key);
        EXPECT_FALSE(InterruptedMatch::IsThere()) << key << " is no match's key";
    }
    logIn("match_14010001_1_77_20261227220000");
    player.replies = {{"/multiplay/getServerInfo",
                       R"({"success":true,"packet":{"multiplayServerInfo":{"ip":"127.0.0.1","port":1}}})"},
                      {"/multiplay/getAuthKey", R"({"success":true,"packet":{"authKey":"1"}})"},
                      {"/competition/getCompetitionInfo", R"({"success":true,"warId":14010001})"}};
    // Twice, because turning away at the gate must leave the match as it was: the question has to
    // come again the next time.
    for (int i = 0; i < 2; ++i) {
        ZorvikLoadIndicator::instance().StartInScene(EnterCompetition());
        const char* const toTheMap = "UI Root/Common_popup_btn2/Bg/2btn/btn_cancel";
        ASSERT_TRUE(player.app.WaitUntil([&] { return player.app.stage().Find(toTheMap) != nullptr; }));
        player.app.Step(20);
        player.app.Tap(toTheMap);
        // Time for whatever the tap sets off, since the checks below would also hold if nothing
        // had happened yet.
        player.app.Step(60);
        EXPECT_TRUE(InterruptedMatch::IsThere());
        EXPECT_FALSE(Match().isContinuedBattle());
    }
    // Looks through the raw text of every request the player's server heard, over both rounds:
    // none may have asked to end the previous battle.
    EXPECT_TRUE(std::ranges::none_of(player.heard, [](const std::string& request) {
        return request.find(R"("willEndPreviousBattle":true)") != std::string::npos;
    }));
    logIn("");
}
