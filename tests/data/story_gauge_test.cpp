#include "data/story_gauge.h"

#include <gtest/gtest.h>

#include "sample_data.h"

TEST(StoryGauge, SumsTheDecisionsUpToAScenario) {
    const SampleData data = {
        {"Scenarios", "id:int\tStorybookId:int\tchartRow:int\n1\t6\t1\n2\t6\t2\n3\t6\t3\n4\t7\t1\n5\t6\t1"},
        {"ScenarioFlags", "id:int\tstartGuage:int\n8\t30"},
        {"SaveFlags",
         "id:int\tuseScenarioId:int\tscenarioFlag:int\tvalue0_Ambition:int\tvalue1_Ambition:int\n"
         "11\t1\t0\t-5\t10\n12\t2\t8\t0\t7\n13\t3\t0\t0\t100\n14\t4\t0\t0\t100\n15\t5\t0\t0\t100\n"
         "16\t0\t0\t0\t100\n17\t3\t0\t0\t0\n18\t1\t8\t0\t1"}};
    const StoryGauge ambition{6}, liking{6, 8};
    const auto isReachable = [](int scenarioId) { return scenarioId != 5; };
    const auto sum = [&](const StoryGauge& gauge, std::vector<SavedFlag> records, int scenario,
                         bool include) {
        return gauge.CalculateAmbitions(
            gauge.GetSaveFlagsUntilScenario(scenario, include, records, isReachable));
    };
    EXPECT_EQ(sum(ambition, {}, 3, true), 50);
    EXPECT_EQ(sum(liking, {}, 3, true), 30);
    EXPECT_EQ(sum(ambition, {{11, 0}, {12, 1}}, 2, true), 52);
    EXPECT_EQ(sum(ambition, {{11, 0}, {12, 1}}, 2, false), 45);
    EXPECT_EQ(sum(liking, {{11, 0}, {12, 1}}, 3, true), 37);
    // Flags don't count that are of another storybook, out of reach, without a scenario or a row, or whose
    // value has no column. A flag that changes nothing doesn't end the walk, one of a later row does.
    EXPECT_EQ(sum(ambition, {{14, 1}, {15, 1}, {16, 1}, {99, 1}, {11, 4}, {11, -1}}, 3, true), 50);
    EXPECT_EQ(sum(ambition, {{17, 1}, {11, 1}, {13, 1}, {18, 1}}, 2, true), 60);
    EXPECT_EQ(sum(ambition, {{11, 1}}, 99, true), 50);
}
