/*
 * Checks when the memory manager decides to free memory. The heap size is made up through the
 * measure hook, and FreesAt recognises a collection by its log line, so the memory log has to be
 * switched on. The limits depend on the sizes seen before, so the order of the calls matters.
 */
#include "core/memory_manager.h"

#include <gtest/gtest.h>

#include "core/optimize_option.h"
#include "support/test_application.h"

using Wendrake::OptimizeOption;

namespace {

double usedHeap;

class MemoryManagerTest : public testing::Test {
protected:
    MemoryManagerTest() {
        OptimizeOption::memoryLog = true;
        usedHeap = 50;
        memory->measure = [] { return MemoryUse{.heapUsed = usedHeap}; };
        // The first step takes 50 as the least use, from which the first limit is counted.
        app.Step();
    }
    ~MemoryManagerTest() {
        OptimizeOption::memoryLog = false;
        OptimizeOption::useAdaptiveGCThreshold = false;
    }
    // Whether a second with so much heap in use frees memory.
    bool FreesAt(double use) {
        usedHeap = use;
        engine::LogCapture log;
        app.Step(2, 0.5);
        return log.Has("GC.collect will be called");
    }

    TestApplication app;
    MemoryManager* memory = app.stage().Create("memory")->Add<MemoryManager>();
};

}  // namespace

TEST_F(MemoryManagerTest, FreesMemoryTenMegabytesAboveTheLeast) {
    EXPECT_FALSE(FreesAt(59.9));
    // The least falls to 48 here, which moves the limit from 60 to 58.
    EXPECT_FALSE(FreesAt(48));
    EXPECT_TRUE(FreesAt(58));
    // The measured heap doesn't shrink by itself, so 58 was left and the limit is now 68.
    EXPECT_FALSE(FreesAt(67)) << "the limit is counted from the memory that was left";

    memory->pause = true;
    EXPECT_FALSE(FreesAt(100));
    // Reset counts anew from the current 100, so 109 stays below the limit of 110.
    memory->Reset();
    memory->pause = false;
    EXPECT_FALSE(FreesAt(109));

    OptimizeOption::useAdaptiveGCThreshold = true;
    EXPECT_TRUE(FreesAt(150));
    // Sets the least to 50 after a peak of 150, so the limit becomes 50 + 0.9 * 100 = 140.
    FreesAt(50);
    EXPECT_FALSE(FreesAt(139)) << "nine tenths of the way to the peak";
    EXPECT_TRUE(FreesAt(140));
}
