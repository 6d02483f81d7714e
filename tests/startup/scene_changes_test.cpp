// Changes scenes again and again, and watches the use of memory. SCENE_ROUNDS makes it longer.
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <thread>

#include "core/zorvik_load_indicator.h"
#include "server/game_server.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "world/entered_world_map.h"
#include "world/map/world_map_control_flow.h"

#if __has_feature(address_sanitizer)
// The sanitizer brings its own allocator, so the count has to come from there and not from the C
// library's statistics.
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();
static std::size_t BytesInUse() { return __sanitizer_get_current_allocated_bytes(); }
#else
static std::size_t BytesInUse() { return mallinfo2().uordblks; }
#endif

namespace {

struct SceneChanges : EnteredWorldMap {
    // The name of the scene alone isn't enough: loading must be over and input free as well,
    // before the next change or measurement.
    void GoTo(const char* scene) {
        WorldMapControlFlow::ChangeScene(scene, false);
        ASSERT_TRUE(app.WaitUntil([&] {
            return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading() &&
                   Util::GetInputState();
        })) << scene;
        app.Step(30);
    }
};

}  // namespace

TEST_F(SceneChanges, LeaveNothingBehind) {
    Enter("lord");
    const char* const wanted = std::getenv("SCENE_ROUNDS");
    const int rounds = wanted ? std::atoi(wanted) : 4;
    std::vector<std::size_t> used;
    // Compares the last round with the highest of the first half, rounded up, and allows less than
    // 2 percent more. With 4 rounds the first 2 count: if their highest is 100,000,000 bytes,
    // 102,000,000 or more is growth. It needs at least that half in the list, so the loop asks
    // only after the planned rounds.
    const auto hasGrown = [&] {
        const std::size_t early = *std::max_element(used.begin(), used.begin() + (rounds + 1) / 2);
        return used.back() >= early + early / 50;
    };
    // On a busy machine some of it arrives in a later round, and goes with the next.
    for (int round = 0; round < rounds || (round < rounds + 2 && hasGrown()); ++round) {
        // WorldMap comes last, so that each round is measured in the same scene.
        for (const char* const scene : {"Arena", "ThousandBattle", "Instance", "WorldMap"}) GoTo(scene);
        std::size_t most = 0;  // music and pictures arrive a little later
        // Keeps the highest of 20 readings, spread over at least 400 ms and 200 steps.
        for (int i = 0; i < 20; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            app.Step(10);
            most = std::max(most, BytesInUse());
        }
        used.push_back(most);
    }
    EXPECT_FALSE(hasGrown()) << testing::PrintToString(used);
}

// A scene that needs an answer can only be entered once the player has answered, too.
TEST_F(SceneChanges, LetThePlayerAnswerOnTheLoadingScreen) {
    Enter("lord");
    const std::string path = "/instance/checkInstances";
    // The failing reply is in place before the change of scene asks for it. The handler outlives
    // this call, so it holds its own copy of the error's pointer.
    const auto fail = [&](const char* error) {
        app.server().Answer(path, [error](const JsonObject&) -> json::value {
            return {{"success", false}, {"errorType", error}};
        });
        WorldMapControlFlow::ChangeScene("Instance", false);
    };
    // The failing reply is taken away before the tap, because yes sends the request again. The
    // first character of the button's path names the picture: loading_2 or loading_1.
    const auto answer = [&](const char* button) {
        const auto popup = [&] { return app.stage().FindComponent<PanelPopup2Buttons>(); };
        ASSERT_TRUE(app.WaitUntil([&] { return popup() != nullptr; }));
        app.Step(60);
        app.SavePicture(std::string("loading_") + button[0]);
        app.server().Answer(path, {});
        app.Tap(*popup()->Part(button));
    };
    fail("dbError");
    answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil(
        [&] { return app.activeScene() == "Instance" && !ZorvikLoadIndicator::instance().isLoading(); }));
    // Leaves Instance first, so that the next failure meets a real change of scene.
    GoTo("WorldMap");
    fail("session expired");
    answer("1btn/btn");
    EXPECT_TRUE(app.WaitUntil([&] { return app.activeScene() == "Restart"; }));
}
