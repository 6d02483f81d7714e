/*
 * Steps a test application in half seconds and lets a Bell write down when the shared CentralTimer
 * calls it. A timer is found by its callback, that is by target and method together, so equal
 * callbacks can stand for several timers. The fixture lets ten seconds pass first, which is why
 * the expected times start above 10.
 */
#include "core/central_timer.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

namespace {

// Notes in which seconds it was called.
struct Bell : engine::Living {
    std::string rings;
    void Ring() {
        rings += std::to_string(static_cast<int>(engine::Application::instance().time().sinceStart)) + " ";
    }
    void RingOnceMore() {
        Ring();
        // Without the removal this timer would ring again a second later; the new one rings once,
        // two seconds from now.
        CentralTimer::instance().RemoveTimer({this, &Bell::RingOnceMore});
        CentralTimer::instance().AddTimer(2, {this, &Bell::Ring}, 1);
    }
};

class CentralTimerTest : public testing::Test {
protected:
    CentralTimerTest() { app.Step(20, 0.5); }
    TestApplication app;
    Bell bell;
    CentralTimer& timers = CentralTimer::instance();
};

}  // namespace

TEST_F(CentralTimerTest, RepeatsOnRealTimeFromTheMomentOfAdding) {
    // The game's time stands still from here on, yet the timer rings.
    app.time().scale = 0;
    timers.AddTimer(2, {&bell, &Bell::Ring}, 2);
    app.Step(18, 0.5);
    EXPECT_EQ(bell.rings, "12 14 ");
    EXPECT_FALSE(timers.HasTimer({&bell, &Bell::Ring}));

    timers.AddTimer(1, {&bell, &Bell::Ring}, 0);
    app.Step(6, 0.5);
    EXPECT_EQ(bell.rings, "12 14 ");
    EXPECT_TRUE(timers.HasTimer({&bell, &Bell::Ring}))
        << "a timer that never rings stays until it is removed";
}

TEST_F(CentralTimerTest, FindsTheNewestOfEqualTimers) {
    timers.AddTimer(1, {&bell, &Bell::Ring});
    timers.AddTimer(5, {&bell, &Bell::Ring});
    // This holds the timer of 5 seconds, which would have rung at 15; the older one goes on each
    // second.
    timers.HoldTimer({&bell, &Bell::Ring}, true);
    app.Step(14, 0.5);
    EXPECT_EQ(bell.rings, "11 12 13 14 15 16 17 ");
    // The held timer goes first. The refresh then finds the older one and counts 3 seconds from
    // 17, hence 20.
    timers.RemoveTimer({&bell, &Bell::Ring});
    timers.RefreshTimer(3, {&bell, &Bell::Ring});
    app.Step(8, 0.5);
    EXPECT_EQ(bell.rings, "11 12 13 14 15 16 17 20 ");
    timers.RemoveTimer({&bell, &Bell::Ring});
    EXPECT_FALSE(timers.HasTimer({&bell, &Bell::Ring}));
}

TEST_F(CentralTimerTest, ACallbackMayChangeTheList) {
    timers.AddTimer(1, {&bell, &Bell::RingOnceMore});
    app.Step(10, 0.5);
    EXPECT_EQ(bell.rings, "11 13 ");
}

TEST_F(CentralTimerTest, EndsWithItsTarget) {
    auto other = std::make_unique<Bell>();
    const CentralTimer::Callback ring{other.get(), &Bell::Ring};
    timers.AddTimer(1, ring);
    // The timer was due at 11, after its target is gone; it has to vanish without a call.
    other.reset();
    app.Step(4, 0.5);
    EXPECT_FALSE(timers.HasTimer(ring));
}
