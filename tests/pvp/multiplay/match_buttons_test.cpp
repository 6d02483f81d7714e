// Viewers of a recorded match can follow its player, and say that it was good.
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "player/user_follow_users.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "server/contests/matches.h"
#include "server/game_server.h"
#include "support/lord_at_home.h"
#include "ui/construction.h"

// Watch shows the viewer's buttons for a replay hosted by a given uid, Tap presses one of them,
// and IsMarked reads whether its "OK" child is active. The battle mode and the MultiplayManager
// are shared singletons, so the destructor puts both back for the tests that follow.
struct MatchButtons : LordAtHome {
    MatchButtons() {
        SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Competition_Annihilation);
    }
    ~MatchButtons() {
        MultiplayManager::DestroyInstance();
        SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Scenario);
    }
    void Watch(std::uint64_t host, const std::string& key) {
        const auto player = [](std::uint64_t uid) { return json::value{{"uid", uid}, {"nationName", "P"}}; };
        MultiplayManager& match = MultiplayManager::instance();
        match.battlePlayData = std::make_shared<BattlePlay::BattlePlayData>(
            host,
            JsonObject(json::object{{"id", 14010001}, {"key", key}, {"users", {player(host), player(99)}}}));
        match.InitMode(MultiplayManager::Mode::Replay, false);
        // Tap looks a button up by its path below "ViewerButtons", so the set from an earlier
        // Watch must be gone before a new one is put up.
        if (buttons) buttons->DestroyNow();
        buttons = Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/Battle/ViewerButtons"));
        app.Step(30);
    }
    void Tap(const char* button) {
        Press(std::string("ViewerButtons/") + button);
        app.WaitUntil([] { return Util::GetInputState(); });
        app.Step(30);
    }
    bool IsMarked(const char* button) { return buttons->Find(std::string(button) + "/OK")->IsActiveSelf(); }
    engine::Ref<engine::Object> buttons;
};

TEST_F(MatchButtons, TellWhatViewersThink) {
    const std::uint64_t me = mine.info->uid;
    std::uint64_t other = 0;
    app.server().Visit([&](World& world) {
        // Takes the last uid from World::firstPlayer upwards that isn't the player's own. If there
        // were none, `other` would stay 0.
        for (auto& [uid, holder] : world.holders())
            if (uid != me && uid >= World::firstPlayer) other = uid;
        MatchRooms::Match& match = MatchServer::RoomsIn(world).finished.emplace_back();
        match.key = "match";
        match.players[0].uid = other;
    });
    Watch(other, "match");
    EXPECT_FALSE(IsMarked("ClickFollowUser"));
    Tap("ClickFollowUser");
    EXPECT_TRUE(mine.followUsers->size() == 1 && IsMarked("ClickFollowUser"));
    // The same button takes the follow back, so the list goes from 1 entry to 0.
    Tap("ClickFollowUser");
    EXPECT_TRUE(mine.followUsers->size() == 0 && !IsMarked("ClickFollowUser"));

    Tap("ClickRecommendReplay");
    EXPECT_TRUE(IsMarked("ClickRecommendReplay"));
    // Watch builds new play data and new buttons, so the mark can't be left over from the tap. It
    // may come late, hence the wait.
    Watch(other, "match");
    EXPECT_TRUE(app.WaitUntil([this] { return IsMarked("ClickRecommendReplay"); }))
        << "the server remembers the recommendation";
    Watch(me, "own match");
    for (const char* const button : {"ClickFollowUser", "ClickRecommendReplay"}) {
        Tap(button);
        EXPECT_FALSE(IsMarked(button)) << "players can't follow or recommend themselves";
    }
}
