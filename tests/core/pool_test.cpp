/*
 * Checks that a list takes over the memory of one that has ended, by comparing addresses and
 * capacities. The pool is static, so the fixture empties it before each test and switches pooling
 * on again afterwards.
 */
#include "core/pool.h"

#include <gtest/gtest.h>

using Wendrake::OptimizeOption;
using Wendrake::PoolMgr;

class PoolTest : public testing::Test {
protected:
    struct Element {};
    using List = Wendrake::PooledList<const Element*>;

    // The memory of a list that has just ended.
    static const void* Fill() {
        List list;
        list.assign(100, nullptr);
        // The address is just compared later, not read through, since the list gives its memory
        // back on return.
        return list.data();
    }
    PoolTest() { PoolMgr::Clear(); }
    ~PoolTest() override { OptimizeOption::usePool = true; }
};

TEST_F(PoolTest, ListsUseTheMemoryOfEarlierOnes) {
    const void* const memory = Fill();
    List next, other;
    EXPECT_EQ(next.data(), memory);
    EXPECT_TRUE(next.empty());
    // One block was given back and next has it, so other starts without memory.
    EXPECT_EQ(other.capacity(), 0u);

    List taken = std::move(next);  // only one of them gives the memory back
    taken.push_back(nullptr);
    other = std::move(taken);
    EXPECT_EQ(other.size(), 1u);
    // Moving into a plain vector takes the memory out of the pool's reach, so the list made below
    // finds none.
    const std::vector<const Element*> kept = std::move(other);
    EXPECT_EQ(kept.data(), memory);
    EXPECT_EQ(List().capacity(), 0u);
}

TEST_F(PoolTest, KeepsNothingOverAClearOrWhileSwitchedOff) {
    Fill();
    PoolMgr::Clear();
    EXPECT_EQ(List().capacity(), 0u);

    const void* const memory = Fill();
    OptimizeOption::usePool = false;
    EXPECT_EQ(List().capacity(), 0u);
    Fill();
    // While pooling is off, Clear leaves the stored block alone and Fill adds none. So first finds
    // the old memory and second finds nothing.
    PoolMgr::Clear();
    OptimizeOption::usePool = true;
    const List first, second;
    EXPECT_EQ(first.data(), memory) << "what was there before";
    EXPECT_EQ(second.capacity(), 0u);
}
