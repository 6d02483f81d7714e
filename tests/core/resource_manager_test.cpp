/*
 * Checks which file is loaded when several versions of a resource exist, and what comes back when
 * none does. The market and platform are static settings that choose the version: with both
 * matching, Rules.jp.txt.sa goes before Rules.jp.txt, and that before Rules.txt.
 */
#include "core/resource_manager.h"

#include <gtest/gtest.h>

#include "core/build.h"
#include "support/content_folder.h"
#include "support/test_application.h"

TEST(ResourceManager, VersionsOfAMarketOrPlatformGoBeforeThePlainOne) {
    const ContentFolder content = {{"Text/Rules.txt", "plain"},
                                   {"Text/Rules.jp.txt", "jp"},
                                   {"Text/Rules.jp.txt.sa", "desktop"},
                                   {"Prefabs/Row.xml", "<object name=\"Row\"/>"}};
    TestApplication app(content);
    const auto& manager = ResourceManager::instance();
    const auto market = std::exchange(CurrentBundleVersion::targetMarket, EnumData::CountryCode::JPN);
    // The path is written in other letters than the file, so case must not matter.
    EXPECT_EQ(manager.LoadResource<std::string>("text/RULES.txt"), "jp");
    const auto platform =
        std::exchange(CurrentBundleVersion::targetPlatform, EnumData::PlatformType::Standalone);
    EXPECT_EQ(manager.LoadResource<std::string>("Text/Rules.txt"), "desktop");
    CurrentBundleVersion::targetPlatform = platform;
    // Both settings are put back before the ASSERT below, which would leave the test early and
    // skip them.
    CurrentBundleVersion::targetMarket = market;
    EXPECT_EQ(manager.LoadResource<std::string>("Text/Rules.txt"), "plain");

    const engine::Object* const row = manager.LoadResource<engine::Object>("Prefabs/Row");
    ASSERT_TRUE(row);
    // The same pointer comes back, so a template is loaded once and shared. The caller doesn't own
    // it.
    EXPECT_EQ(row, manager.LoadResource<engine::Object>("Prefabs/Row"));
    EXPECT_EQ(manager.LoadResource<engine::Object>("Prefabs/None"), nullptr);
    EXPECT_EQ(manager.LoadResource<engine::Texture>("Prefabs/None"), nullptr);
    // A path that leads out of the content folder is answered like a missing file.
    EXPECT_EQ(manager.LoadResource<std::string>("../../etc/passwd"), std::nullopt);
}
