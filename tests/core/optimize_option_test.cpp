/*
 * Checks that options sent by the server replace the defaults, while an answer without options or
 * an option left out changes nothing.
 */
#include "core/optimize_option.h"

#include <gtest/gtest.h>

using Wendrake::OptimizeOption;

TEST(OptimizeOption, TakesWhatTheServerSends) {
    OptimizeOption::SetServerDefaults(ParseJson(R"({"success":true})"));
    EXPECT_FALSE(OptimizeOption::memoryLog);
    OptimizeOption::SetServerDefaults(
        ParseJson(R"({"packet":{"optimizeOptions":{"memoryLog":true,"usePool":false}}})"));
    // The options are static, so the exchange puts the default back while reading the value.
    EXPECT_TRUE(std::exchange(OptimizeOption::memoryLog, false));
    EXPECT_FALSE(std::exchange(OptimizeOption::usePool, true));
    EXPECT_TRUE(OptimizeOption::useMemoryManager);
}
