/*
 * Checks how a switch's value is read: --ztapp=ztl=more gives ztl, and a switch without a value
 * gives nullopt, just like an absent one.
 */
#include "startup/command_line_reader.h"

#include <gtest/gtest.h>

TEST(CommandLineReader, FindsTheLaunchersSwitches) {
    CommandLineReader::arguments = {"--data", "x", "--ztapp=ztl=more", "--ztapplet=late", "--plain"};
    EXPECT_EQ(CommandLineReader::GetLauncherArg("--ztapp"), "ztl");
    EXPECT_EQ(CommandLineReader::GetLauncherArg("--plain"), std::nullopt);
    EXPECT_EQ(CommandLineReader::GetLauncherArg("--other"), std::nullopt);
    // The arguments are static and would otherwise reach later tests.
    CommandLineReader::arguments.clear();
}
