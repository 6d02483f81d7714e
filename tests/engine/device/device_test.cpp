/*
 * Checks that OpenPage takes a web address and turns down files, scripts, a leading space and an
 * empty text, leaving the last opened page as it was.
 */
#include "engine/device/device.h"

#include <gtest/gtest.h>

#include "engine/log.h"

TEST(Device, OpensPagesOnly) {
    engine::LogCapture log;
    EXPECT_TRUE(engine::OpenPage("https://example.org/?a=b"));
    for (const char* address : {"file:///bin/sh", "/bin/sh", "javascript:1", " https://a", ""})
        EXPECT_FALSE(engine::OpenPage(address)) << address;
    EXPECT_EQ(engine::LastOpenedPage(), "https://example.org/?a=b");
}
