/*
 * Checks that an event calls its handlers with their targets, removes a handler by comparing
 * target and operation, and passes over handlers whose target is gone. A raise works on the
 * handlers present when it began, and an exception from one goes to the log without stopping the
 * rest.
 */
#include "engine/objects/callback.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

struct Counter : Living {
    int sum = 0;
    void Add(int n) { sum += n; }
};

}  // namespace

TEST(Callback, EqualsAnotherOfTheSameOperationAndEndsWithItsTarget) {
    auto counter = std::make_unique<Counter>();
    Event<int> event;
    event.Add({counter.get(), &Counter::Add});
    event.Add({counter.get(), [c = counter.get()](int n) { c->sum += 10 * n; }});
    event.Raise(1);
    EXPECT_EQ(counter->sum, 11);

    EXPECT_TRUE(event.Remove({counter.get(), &Counter::Add}));
    EXPECT_FALSE(event.Remove({counter.get(), &Counter::Add}));
    // With Add removed, the lambda alone adds 10 to the 11 from before.
    event.Raise(1);
    EXPECT_EQ(counter->sum, 21);

    const Ref<Counter> ref = counter.get();
    Counter other;
    event.Add({&other, &Counter::Add});
    counter.reset();
    EXPECT_FALSE(ref);
    EXPECT_THROW(ref->Add(1), GoneError);
    // The lambda still holds a plain pointer to the deleted counter, so calling it here would
    // touch freed memory.
    event.Raise(1);
    EXPECT_EQ(other.sum, 1);
    EXPECT_TRUE(event.Remove({&other, &Counter::Add}));
    event.Raise(1);
    EXPECT_EQ(other.sum, 1);
}

TEST(Event, RaisesOnASnapshotAndSurvivesAFailingHandler) {
    std::string order;
    Event<> event;
    Event<>::Handler second = [&] { order += '2'; };
    event.Add([&] {
        order += '1';
        event.Remove(second);
        event.Add([&] { order += '3'; });
        throw std::runtime_error("expected");
    });
    event.Add(second);
    LogCapture log;
    event.Raise();
    EXPECT_EQ(order, "12");
    EXPECT_TRUE(log.Has("expected"));
    // The handler for 3 came too late for the first raise. Now it runs, while 2 has left the list.
    event.Raise();
    EXPECT_EQ(order, "1213");
}
