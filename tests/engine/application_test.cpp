/*
 * Steps a test application frame by frame and checks when things happen: the order of callbacks
 * within a frame, how scaled and real time drive updates and waits, and the step in which one
 * scene replaces another. Components and listeners append words to one shared string, and the
 * tests compare that string with the expected sequence.
 */
#include "engine/application.h"

#include <gtest/gtest.h>

#include "engine/objects/tween.h"
#include "support/content_folder.h"
#include "support/test_application.h"

using namespace engine;

namespace {

std::string heard;
// Leaves the string empty, so a comparison covers just what was told since the last call, and a
// call whose result is dropped discards old words.
std::string Heard() { return std::exchange(heard, {}); }

class Clock : public Component {
public:
    void OnStarted() override { heard += "started "; }
    void OnFixedUpdate() override { heard += "fixed "; }
    void OnUpdate() override { heard += "update "; }
    void OnLateUpdate() override { heard += "late "; }
    // The two waits end at different points of the same frame: the first after OnUpdate, the
    // second after OnLateUpdate.
    Routine Tell() {
        co_await NextFrame();
        heard += "routine ";
        co_await EndOfFrame();
        heard += "end ";
    }
    Routine Wait(bool real) {
        if (real) {
            co_await RealSeconds(1);
        } else {
            co_await Seconds(1);
        }
        heard += real ? "real " : "scaled ";
    }
};

}  // namespace

TEST(Application, AFrameHasItsOrder) {
    TestApplication app;
    Clock* const clock = app.stage().Create("clock")->Add<Clock>();
    clock->StartRoutine(clock->Tell());
    Tween::ValueTo(clock->object(), 0, 1, {.time = 0, .onStart = {clock, [] { heard += "tween "; }}});
    app.Step();
    EXPECT_EQ(Heard(), "started fixed update routine tween late end ");
}

TEST(Application, GameTimeIsScaledAndRealTimeIsNot) {
    TestApplication app;
    Time& time = app.time();
    Clock* const clock = app.stage().Create("clock")->Add<Clock>();
    // The delta is the scaled frame, and a fixed step takes 0.02 seconds of it: 0.5 seconds give
    // 25 steps. A frame of 7 seconds at scale 2 is cut to a delta of 2 instead of 14, hence 100
    // steps, while sinceStart still moves on by the full 7.
    const struct {
        float scale;
        double frame;  // in real seconds
        float delta;
        int fixedSteps;
    } cases[] = {{1, 0.5, 0.5f, 25}, {64, 0.02, 1.28f, 64}, {2, 7, 2, 100}, {0, 0.5, 0, 0}};
    for (const auto& [scale, frame, delta, fixedSteps] : cases) {
        time.scale = scale;
        const double before = time.sinceStart;
        Heard();
        app.Step(1, frame);
        EXPECT_FLOAT_EQ(time.delta, delta) << scale;
        EXPECT_NEAR(time.sinceStart - before, frame, 1e-6) << scale;
        int steps = 0;
        // Stepping past each hit ends the search; without it find would return the same place for
        // ever.
        for (std::size_t at = 0; (at = heard.find("fixed", at)) != heard.npos; ++at) ++steps;
        EXPECT_NEAR(steps, fixedSteps, 1) << scale;
    }

    // A disabled component gets no updates that could add words, but its routines go on. The last
    // case above has left the scale at 0.
    clock->SetEnabled(false);
    Heard();
    clock->StartRoutine(clock->Wait(false));
    clock->StartRoutine(clock->Wait(true));
    app.Step(60);
    EXPECT_EQ(Heard(), "real ") << "the game stands still";
    time.scale = 4;
    app.Step(14);
    EXPECT_EQ(Heard(), "scaled ");
}

TEST(Application, AnotherSceneTakesTheLastOnesPlace) {
    const ContentFolder content{
        {"Scenes/Town.xml", R"(<scene><object name="house"/><object name="lord"/></scene>)"}};
    TestApplication app(content);
    app.stage().Create("manager")->KeepAcrossScenes();
    app.stage().Create("leftover");
    app.sceneLoaded.Add([](const std::string& name) { heard += name + " "; });
    const auto load = app.LoadScene("Town");
    EXPECT_TRUE(app.stage().Find("leftover")) << "the old scene stays until the next frame";
    EXPECT_FALSE(load->isDone);
    app.Step();
    EXPECT_TRUE(load->isDone && load->progress == 1 && !load->isMissing);
    EXPECT_EQ(app.activeScene(), "Town");
    EXPECT_EQ(Heard(), "Town ");
    EXPECT_TRUE(app.stage().Find("manager") && app.stage().Find("house") && app.stage().Find("lord"));
    EXPECT_FALSE(app.stage().Find("leftover"));

    LogCapture log;
    const auto missing = app.LoadScene("Nowhere");
    app.Step();
    EXPECT_TRUE(missing->isDone && missing->isMissing) << "code that waits for the scene goes on";
    EXPECT_EQ(log.Count(LogLevel::error), 1);
    // The string outlives the test, so what is left in it is thrown away here.
    Heard();
}
