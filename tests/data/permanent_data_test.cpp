/*
 * Checks how the game's tables are reloaded through a reader function that gets a path and returns
 * the text or nothing.
 */
#include "data/permanent_data.h"

#include <gtest/gtest.h>

#include "data/tables/skills.h"
#include "engine/log.h"
#include "sample_data.h"

TEST(PermanentData, LoadsEveryTableInOrder) {
    std::vector<std::string> paths;
    PermanentData& data = PermanentData::instance();
    engine::LogCapture log;
    data.Reload([&](const std::string& path) -> std::optional<std::string> {
        paths.push_back(path);
        if (path == "PermanentData/Skills.asset") return "id:int\tmp:int\n7\t20";
        return std::nullopt;
    });
    // This has to stop the test on a mismatch, since front() and back() need a list that isn't
    // empty.
    ASSERT_EQ(paths.size(), 228u);
    EXPECT_EQ(paths.front(), "PermanentData/Mails.asset");
    EXPECT_EQ(paths.back(), "PermanentData/EventRewards.asset");
    // One error for each of the 228 tables but Skills. A table without text still counts as
    // loaded, just empty.
    EXPECT_EQ(log.Count(engine::LogLevel::error), 227);
    EXPECT_EQ(data.skills[7]->mp, 20);
    EXPECT_TRUE(data.aISets && data.aISets.empty());

    EXPECT_THROW(data.Reload([&](const std::string& path) {
        return path == "PermanentData/Skills.asset" ? "id:int\n?" : "id:int\n3";
    }),
                 AssetError);
    EXPECT_EQ(data.skills[7]->mp, 20) << "what can't be read changes nothing";
    // A reload isn't all or nothing: this table took its new row although the call threw over
    // Skills.
    EXPECT_TRUE(data.aISets.Contains(3));
}

// Construction is the whole check: an exception from it fails the test.
TEST(PermanentData, SampleContentLoads) { const SampleData data; }
