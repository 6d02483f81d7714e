// Talking by voice, with an engine that only notes what it is told.
#include "engine/objects/template.h"
#include "player/user_options.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/voice/match_voices.h"
#include "pvp/voice/voice_chat_controller.h"
#include "pvp/voice/voice_engine.h"
#include "server/game_server.h"
#include "support/lord_at_home.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"

using UseScene = VoiceChatController::UseScene;

// Gives each test a player at home and a server that answers the voice chat requests. The engine
// is left to the tests, since one of them needs to run without it.
struct VoiceChat : LordAtHome {
    // Join reports the socket as connected from within the call, so the controller gets its
    // connection without any network.
    struct Engine : VoiceEngine {
        void Join(const std::string& roomName, const JsonObject&) override {
            room = roomName;
            VoiceChatController::instance().OnSocketConnected();
        }
        void Leave() override { room.clear(); }
        void Mute(bool isMute) override { isMuted = isMute; }
        // Static, because SetInstance takes the engine away from the test, which still wants to
        // read what was noted.
        static inline std::string room;
        static inline bool isMuted = false;
    };
    VoiceChat() {
        for (const char* const path : {"/voicechat/getServerInfo", "/voicechat/haveARoom"})
            app.server().Answer(path, [](const JsonObject&) {
                return json::value{{"success", true},
                                   {"packet", {{"voicechatServerInfo", {{"ip", "somewhere"}}}}}};
            });
    }
    ~VoiceChat() {
        // The engine and both managers outlive a fixture. Replacing or destroying them lets the
        // next test begin without this one's room, mode or connection.
        VoiceEngine::SetInstance(std::make_unique<VoiceEngine>());
        MultiplayManager::DestroyInstance();
        VoiceChatController::DestroyInstance();
    }
    // Bound anew for each test, as the destructor has destroyed the instance that the test before
    // used.
    VoiceChatController& voices = VoiceChatController::instance();
};

TEST_F(VoiceChat, DoesntConnectWithoutAnEngine) {
    // JoinRoom only starts the attempt: the status is Connecting on return, and the failure has to
    // be waited for.
    voices.JoinRoom(UseScene::Setting, VoiceChatController::TestRoom());
    EXPECT_EQ(voices.status(), VoiceChatController::NetStatus::Connecting);
    EXPECT_TRUE(
        app.WaitUntil([&] { return voices.status() == VoiceChatController::NetStatus::Disconnected; }));
}

TEST_F(VoiceChat, ASpeakerIsToldWhenSomebodyListens) {
    VoiceEngine::SetInstance(std::make_unique<Engine>());
    const std::string own = VoiceChatController::RoomOf(MyUserData::instance().info->uid);
    Util::GetUIRoot()->AddChild(
        app.templates().Read(R"(<object name="Mike"><ButtonVoiceChatMike/></object>)", "test"));
    // Compares the number of popups before and after the event, since one from an earlier call may
    // still be on the stage. The count is read without a step between, so the popup must appear
    // while the event is raised.
    const auto isTold = [&](const std::string& room) {
        const auto count = [&] { return app.stage().FindComponents<PanelPopupCenterText>().size(); };
        const std::size_t before = count();
        voices.PlayerEnteredRoom.Raise(20009, room);
        return count() > before;
    };
    app.Step(2);
    EXPECT_FALSE(isTold(own)) << "the player doesn't talk yet";
    voices.JoinRoom(UseScene::Competition, own);
    ASSERT_TRUE(app.WaitUntil([&] { return voices.IsConnected(); }));
    // Now the player is connected, so only the room differs between this call and the next.
    EXPECT_FALSE(isTold(VoiceChatController::RoomOf(20009)));
    EXPECT_TRUE(isTold(own));
}

TEST_F(VoiceChat, AViewerHearsTheWatchedPlayer) {
    VoiceEngine::SetInstance(std::make_unique<Engine>());
    constexpr std::uint64_t host = 20009;
    MultiplayManager& match = MultiplayManager::instance();
    const json::object told{{"roomHostUid", host}};
    MatchVoices::OnInvited(JsonObject(told));
    // A join shows as Connecting at once, so the status can be checked here without waiting.
    EXPECT_EQ(voices.status(), VoiceChatController::NetStatus::Disconnected) << "the player watches nobody";
    // The mode and the host must be set before JoinHost, which takes no arguments and finds the
    // room from them.
    match.InitMode(MultiplayManager::Mode::Watch, false);
    match.watchingHostUid = host;
    MatchVoices::JoinHost();
    ASSERT_TRUE(app.WaitUntil([&] { return voices.IsConnected(); }));
    EXPECT_TRUE(Engine::room == VoiceChatController::RoomOf(host) && Engine::isMuted);
    // The end of somebody else's match must not cut the connection; only the watched host's does.
    const json::object another{{"roomHostUid", host + 1}};
    MatchVoices::OnEnded(JsonObject(another));
    EXPECT_TRUE(voices.IsConnected());
    MatchVoices::OnEnded(JsonObject(told));
    EXPECT_TRUE(!voices.IsConnected() && Engine::room.empty());

    // The mode is still Watch and the invitation names the watched host, yet enabling the option
    // doesn't bring a connection about.
    UserOptions::instance().voiceChatConfig = EnumData::VoiceChatConfig::Enabled;
    MatchVoices::OnInvited(JsonObject(told));
    EXPECT_EQ(voices.status(), VoiceChatController::NetStatus::Disconnected) << "matches have no voice chat";
}
