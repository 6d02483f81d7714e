#include "core/resource_manager.h"

#include <gtest/gtest.h>

#include <fstream>

#include "core/build.h"
#include "support/test_application.h"

namespace {

// A content folder with small text files in it.
class Content {
public:
    Content(std::initializer_list<std::pair<std::string, std::string>> files) {
        for (const auto& [path, text] : files) {
            std::filesystem::create_directories((m_folder / path).parent_path());
            std::ofstream(m_folder / path) << text;
        }
    }
    ~Content() { std::filesystem::remove_all(m_folder); }
    operator std::vector<std::filesystem::path>() const { return {m_folder}; }

private:
    std::filesystem::path m_folder =
        std::filesystem::temp_directory_path() / ("resource_manager_test." + std::to_string(getpid()));
};

}  // namespace

TEST(ResourceManager, OwnVersionsStandBeforeThePlainOne) {
    const Content content = {{"Text/Rules.txt", "plain"},
                             {"Text/Rules.jp.txt", "jp"},
                             {"Text/Rules.jp.txt.sa", "desktop"},
                             {"Prefabs/Row.xml", "<object name=\"Row\"/>"}};
    TestApplication app(content);
    const auto& manager = ResourceManager::instance();
    const auto market = std::exchange(CurrentBundleVersion::targetMarket, EnumData::CountryCode::JPN);
    EXPECT_EQ(manager.LoadResource<std::string>("text/RULES.txt"), "jp");
    const auto platform =
        std::exchange(CurrentBundleVersion::targetPlatform, EnumData::PlatformType::Standalone);
    EXPECT_EQ(manager.LoadResource<std::string>("Text/Rules.txt"), "desktop");
    CurrentBundleVersion::targetPlatform = platform;
    CurrentBundleVersion::targetMarket = market;
    EXPECT_EQ(manager.LoadResource<std::string>("Text/Rules.txt"), "plain");

    const engine::Object* const row = manager.LoadResource<engine::Object>("Prefabs/Row");
    ASSERT_TRUE(row);
    EXPECT_EQ(row, manager.LoadResource<engine::Object>("Prefabs/Row"));
    EXPECT_EQ(manager.LoadResource<engine::Object>("Prefabs/None"), nullptr);
    EXPECT_EQ(manager.LoadResource<engine::Texture>("Prefabs/None"), nullptr);
    EXPECT_EQ(manager.LoadResource<std::string>("../../etc/passwd"), std::nullopt);
}
