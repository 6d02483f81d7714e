/*
 * Checks which items the ItemRatios rows of some box types can yield, either by item id or by a
 * class of tier and slot.
 */
#include "data/tables/items.h"

#include <gtest/gtest.h>

#include "sample_data.h"

TEST(Items, ListsWhatBoxesCanYield) {
    const SampleData data = {
        {"Items",
         "id:int\ttier:int\tslot:int\ttresureType:int\tcountry:int\n"
         "1\t3\t4\t1\t11111\n2\t3\t4\t0\t11111\n3\t3\t5\t1\t11111\n4\t3\t4\t1\t0\n5\t1\t4\t1\t11111"},
        {"ItemRatios",
         "id:int\tboxType:int\titemId:int\ttier:int\tslot:int\titemCount:int\titemRatio:int\tcountry:int\n"
         "1\t7\t5\t0\t0\t1\t1\t11111\n"    // one item
         "2\t7\t0\t3\t4\t1\t1\t11111\n"    // a class: items 1 and 2, since 4 is closed here
         "3\t7\t2\t0\t0\t1\t1\t11111\n"    // listed already
         "4\t7\t3\t0\t0\t0\t1\t11111\n"    // none of the item
         "5\t7\t3\t0\t0\t1\t0\t11111\n"    // never drawn
         "6\t7\t3\t0\t0\t1\t1\t0\n"        // closed here
         "7\t8\t3\t0\t0\t1\t1\t11111\n"    // another box
         "8\t8\t99\t0\t0\t1\t1\t11111"}};  // no item
    // Reads the id through each returned pointer, so a row naming an absent item, such as 99, has
    // to be skipped and not returned as null.
    const auto ids = [](std::initializer_list<int> boxTypes, BoxClassZero zero = BoxClassZero::any) {
        std::vector<int> result;
        for (const Item* item : PermanentDataUtil::GetBoxItems(boxTypes, zero)) result.push_back(item->id);
        return result;
    };
    EXPECT_EQ(ids({7}), (std::vector{5, 1, 2}));
    // The result follows the order of the ratio rows, not that of the box types asked for: box 8
    // is named first, yet its item 3 comes last.
    EXPECT_EQ(ids({8, 7}), (std::vector{5, 1, 2, 3}));
    // Item 1 differs from item 2 just in its tresureType of 1, and the class row no longer covers
    // it. Item 5 has the same value but stays, being named by its id.
    EXPECT_EQ(ids({7}, BoxClassZero::none), (std::vector{5, 2}));
}
