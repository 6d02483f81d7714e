/*
 * Checks how a list of bundle packages becomes a plan of packages to download and files to delete,
 * and how packages and local files are named. SetUp reads one list with ordinary packages and with
 * story packages that open at set dates. Plan feeds it a set of local files and reduces the answer
 * to serials and names. A package is fetched whole when one of its bundles is missing or has the
 * wrong size.
 */
#include "patch/asset_bundle_list.h"

#include <gmock/gmock.h>

#include "net/server_time.h"
#include "patch/patcher_util.h"
#include "support/test_application.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

DateTime Date(std::string_view text) { return *DateTime::Parse(text); }

class AssetBundleListTest : public testing::Test {
protected:
    void SetUp() override {
        // At this time package 4 has been open for a minute, 5 opens at 15:30, and the date of 6
        // can't be read, which keeps it out of the plans below.
        ServerTime::Set(Date("2024-03-09 12:00:00"));
        list.Read(ParseJson(R"({"buildVersion": "1203", "packages": [
            {"resourceVersion": 7, "serial": 1, "nation": "un", "language": "UN", "voiceLanguage": "UN",
             "bundles": {"aa1": {"fileSize": 10}, "aa2": {"fileSize": 20}}},
            {"serial": 2, "nation": "JP", "language": "UN", "voiceLanguage": "UN",
             "bundles": {"jp1": {"fileSize": 30}}},
            {"serial": 3, "nation": "GL", "language": "TW", "voiceLanguage": "UN",
             "bundles": {"tw1": {"fileSize": 40}}}],
          "seriesStoryPackages": [
            {"serial": 4, "nation": "UN", "language": "UN", "voiceLanguage": "UN",
             "openDate": "2024-03-09 11:59:00", "bundles": {"st1": {"fileSize": 50}}},
            {"serial": 5, "nation": "UN", "language": "UN", "voiceLanguage": "UN",
             "openDate": "2024-03-09 15:30:00", "bundles": {"st2": {"fileSize": 60}}},
            {"serial": 6, "nation": "UN", "language": "UN", "voiceLanguage": "UN",
             "openDate": "soon", "bundles": {"st3": {"fileSize": 70}}}]})"));
    }
    // The plan for these files: serials to download, names to delete.
    std::pair<std::vector<int>, std::vector<std::string>> Plan(std::map<std::string, std::int64_t> sizes,
                                                               DateTime date = DateTime::MaxValue) {
        std::map<std::string, PatchFile> files;
        for (const auto& [name, size] : sizes) files[name] = {name, size};
        // MaxValue asks for whatever is open by now, another date for the story package of that
        // date.
        const PatchPlan plan = list.UpateFileList(files, date);
        std::pair<std::vector<int>, std::vector<std::string>> result;
        for (const AssetBundlePackage* package : plan.downloadList) result.first.push_back(package->serial);
        for (const PatchFile& file : plan.deleteList) result.second.push_back(file.path);
        return result;
    }

    TestApplication app;
    AssetBundleListInfo list;
};

}  // namespace

TEST_F(AssetBundleListTest, PlansWhatIsMissingAndWhatIsTooMuch) {
    using Sizes = std::map<std::string, std::int64_t>;
    // Packages 2 and 3 are for another market and another language and aren't downloaded. Their
    // files fare differently: jp1 is deleted like an unknown file, while tw1 stays, and so does
    // st2, whose package isn't open yet.
    const struct {
        const char* what;
        Sizes files;
        std::vector<int> download;
        std::vector<std::string> remove;
    } cases[] = {
        {"nothing there", {}, {1, 4}, {}},
        {"all there", {{"aa1", 10}, {"aa2", 20}, {"st1", 50}}, {}, {}},
        {"one missing", {{"aa1", 10}, {"st1", 50}}, {1}, {}},
        {"of the wrong size", {{"aa1", 11}, {"aa2", 21}, {"st1", 50}}, {1}, {"aa1", "aa2"}},
        {"another language's and unknown ones",
         {{"aa1", 10}, {"aa2", 20}, {"st1", 50}, {"tw1", 40}, {"jp1", 30}, {"old", 1}},
         {},
         {"jp1", "old"}},
        {"a story before its time", {{"aa1", 10}, {"aa2", 20}, {"st1", 50}, {"st2", 60}}, {}, {}},
    };
    for (const auto& [what, files, download, remove] : cases)
        EXPECT_EQ(Plan(files), std::pair(download, remove)) << what;

    const DateTime story = Date("2024-03-09 15:30:00");
    // Package 5 is planned before its time, and the unknown file stays: a plan for one story
    // doesn't tidy up.
    EXPECT_EQ(Plan({{"old", 1}}, story), std::pair(std::vector{5}, std::vector<std::string>()));
    EXPECT_TRUE(list.ExistSeriseStoryPackages(story));
    // A minute later finds nothing: the date has to be the package's own and is no upper limit.
    EXPECT_FALSE(list.ExistSeriseStoryPackages(Date("2024-03-09 15:31:00")));
}

TEST_F(AssetBundleListTest, NamesPackagesAsTheNetworkDoes) {
    EXPECT_EQ(list.GetPackageFileName(list.packages[0]), "1203_7_1_un_UN_UN.ab");
    // Without a resourceVersion the name gets a 0, and 15:30 becomes 0330.
    EXPECT_EQ(list.GetPackageFileName(list.seriesStoryPackages[1]), "1203_0_202403090330_5_UN_UN_UN.ab")
        << "hours go from 1 to 12";
}

TEST_F(AssetBundleListTest, NamesFromOutsideStayInTheirFolder) {
    EXPECT_EQ(PatcherUtil::GetLocalFilePath("a1b2"), PatcherUtil::GetPatchPath() / "a1/a1b2");
    // A file's folder is the first two letters of its name, so one letter is too little, and
    // "..evil" would end up in the folder above. A package with such a name is refused with an
    // error, not read without it.
    for (const char* name : {"", "a", "..", "..evil", "a/b", "a\\b", "c:b", "/etc"}) {
        EXPECT_EQ(PatcherUtil::GetLocalFilePath(name), "") << name;
        const json::value bundles = {{"bundles", {{name, json::object()}}}};
        EXPECT_THROW(AssetBundlePackage().Read(bundles), JsonError) << name;
    }
}
