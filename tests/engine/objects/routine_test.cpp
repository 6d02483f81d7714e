/*
 * Runs coroutines on components and checks when they go on, what ends them and where their
 * exceptions go. A routine belongs to the component that started it, whichever object its method
 * was called on. Awaiting an inner routine holds up the outer one until the inner has finished or
 * its object is gone. Progress is written to a shared string that SetUp clears.
 */
#include "engine/objects/routine.h"

#include <gtest/gtest.h>

#include "engine/objects/object.h"
#include "support/test_application.h"

using namespace engine;

namespace {

std::string heard;

struct Guest : Component {
    Routine Visit() {
        heard += "in ";
        co_await Seconds(1);
        heard += "out ";
    }
    RoutineOf<int> Count(int n) {
        for (int i = 0; i < n; ++i) co_await NextFrame();
        if (n == 3) throw std::runtime_error("expected");
        co_return n;
    }
};

struct Host : Component {
    Ref<Guest> guest;

    Routine Wait() {
        // Its destructor writes when the coroutine frame is freed, which shows that a cancelled
        // routine still cleans up its locals.
        const struct Farewell {
            ~Farewell() { heard += "freed "; }
        } farewell;
        co_await guest->Visit();
        heard += "alone ";
        co_await Until([] { return false; });
    }
    Routine Add() {
        heard += std::to_string(co_await guest->Count(2)) + " ";
        co_await guest->Count(3);
    }
    Routine EndOfItself() {
        object().DestroyNow();
        heard += "still here ";
        co_await NextFrame();
        heard += "never ";
    }
    Routine WaitFor(RoutineHandle other) {
        co_await other;
        heard += "released ";
    }
};

class RoutineTest : public testing::Test {
protected:
    void SetUp() override {
        heard.clear();
        host->guest = guest;
    }
    TestApplication app;
    Host* host = app.stage().Create("host")->Add<Host>();
    Guest* guest = app.stage().Create("guest")->Add<Guest>();
};

}  // namespace

TEST_F(RoutineTest, RunsAtOnceToItsFirstWaitAndAnswersItsCaller) {
    const RoutineHandle routine = host->StartRoutine(host->Add());
    EXPECT_TRUE(routine.IsRunning());
    LogCapture log;
    // Two frames are enough for Count(2), and the routine is then already waiting in Count(3),
    // which throws three frames later.
    app.Step(3);
    EXPECT_EQ(heard, "2 ");
    app.Step(3);
    EXPECT_TRUE(log.Has("expected")) << "an exception goes through the caller to the log";
    EXPECT_FALSE(routine.IsRunning());
}

TEST_F(RoutineTest, GoesOnWhenTheObjectOfAnInnerRoutineIsGone) {
    host->StartRoutine(host->Wait());
    EXPECT_EQ(heard, "in ");
    guest->object().Destroy();
    app.Step(2);
    // Visit never got to its second half, yet the host went on after it.
    EXPECT_EQ(heard, "in alone ");
}

TEST_F(RoutineTest, EndsWithItsHost) {
    const RoutineHandle routine = host->StartRoutine(host->Wait());
    // The guest owns this waiter, so it survives the host being switched off. It is released in
    // the next step, while the locals of the ended routine are freed at once.
    guest->StartRoutine(host->WaitFor(routine));
    host->object().SetActive(false);
    EXPECT_EQ(heard, "in freed ");
    app.Step();
    EXPECT_EQ(heard, "in freed released ");

    LogCapture log;
    EXPECT_FALSE(host->StartRoutine(host->Wait()).IsRunning()) << "an inactive host runs nothing";
    EXPECT_EQ(log.Count(LogLevel::warning), 1);
}

TEST_F(RoutineTest, MayDestroyItsOwnObject) {
    // Code up to the next wait still runs after the object is destroyed. The routine is dropped at
    // that wait.
    host->StartRoutine(host->EndOfItself());
    app.Step(3);
    EXPECT_EQ(heard, "still here ");
}

TEST_F(RoutineTest, WaitsOnGameTimeOrRealTime) {
    app.time().scale = 0.5f;
    host->StartRoutine(guest->Visit());
    // A step lasts 0.02 seconds, so 60 steps at half speed are 0.6 seconds of game time. After 101
    // steps it is 1.01, just past the wait of one second.
    app.Step(60);
    EXPECT_EQ(heard, "in ");
    app.Step(41);
    EXPECT_EQ(heard, "in out ");
}
