// Whatever ends a match that can't go on, and wherever its player is by then: he is told why, and gets to the
// lobby.
#include "core/zorvik_load_indicator.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "server/game_server.h"
#include "support/logged_in_player.h"
#include "support/lord_at_home.h"
#include "ui/popups/panel_popup_2buttons.h"

using Multiplay::Step;

namespace {

constexpr int competition = 14010001;
constexpr std::uint64_t opponent = 77;

struct WaysOut : LordAtHome {
    WaysOut() {
        Competition().SetCompetitionId(competition);
        match.ConnectToMultiplayServer();
        EXPECT_TRUE(app.WaitUntil([this] { return match.registered(); }));
    }
    ~WaysOut() { Competition().SetCompetitionId(0); }

    // Both have set their order, and the client goes to the battle.
    void GoToBattle() {
        CompetitionBattle::SetBattleMapInfo(competition);
        match.InitBattlePlayData(competition);
        const json::value record{{"users", json::array{{{"uid", opponent}, {"nationName", "Qingliu"}}}}};
        match.battlePlayData->Read(JsonObject(record));
        match.GoToStep(Step::Ready);
        ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
    }
    void Hear(const std::string& event, const json::value& data) {
        Ask("/test/tell", {{"event", event}, {"data", ToJson(data)}});
    }
    bool IsIn(const char* scene) const {
        return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading();
    }

    MultiplayManager& match = MultiplayManager::instance();
};

const Serves tells{{"/test/tell", [](Call& call) {
                        const json::value data = call.arguments.Nested("data");
                        for (SocketIoServer::Peer* const peer : call.sockets.PeersOf(call.player.uid))
                            if (peer->service() == "register")
                                peer->Emit(call.arguments.Get("event", ""), data);
                    }}};

}  // namespace

TEST_F(WaysOut, LeadFromAnywhereToTheLobby) {
    const engine::LogCapture log;
    const std::uint64_t own = mine.info->uid;
    const struct {
        const char* event;
        json::value data;
        bool isOnMap;  // otherwise the map is still being loaded
    } cases[] = {{"matchmakingCanceled", {{"uid", opponent}}, false},
                 {"matchmakingCanceled", {{"uid", opponent}}, true},
                 {"checkMultiplayState", {{"state", 0}, {"uid", own}}, false},
                 {"battleDesynced", {{"noGame", true}}, false},
                 {"opponentRetreat", {{"retreat", own}, {"noGame", true}}, true}};
    for (const auto& [event, data, isOnMap] : cases) {
        SCOPED_TRACE(std::string(event) + (isOnMap ? " on the map" : " while the map is being loaded"));
        GoToBattle();
        if (isOnMap) ASSERT_TRUE(app.WaitUntil([&] { return IsIn("BattleMap"); }));
        Hear(event, data);
        ASSERT_TRUE(app.WaitUntil([&] { return match.isStepInvalid(); }));
        ASSERT_NO_FATAL_FAILURE(Answer("1btn/btn"));
        ASSERT_TRUE(app.WaitUntil([&] { return IsIn("Competition") && Util::GetInputState(); }));
        EXPECT_EQ(match.step(), Step::None);
    }
}

// The lobby waits for the match server behind its loading screen.
TEST(WayToTheMatchServer, IsTriedAgainWhenItCantBeRead) {
    LoggedInPlayer player;
    player.app.MakeUIRoot();
    const engine::LogCapture log;
    const std::string good =
        R"({"success":true,"packet":{"multiplayServerInfo":{"ip":"127.0.0.1","port":1}}})";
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
        player.app.Get(question).Get<PanelPopup2Buttons>()->ClosePanel();
        player.app.Step(10);
    }
}
