/*
 * Runs whole patches against a local server that plays the delivery network, from fetching the
 * list of bundles to reading the new content. Publish packs files into a store, Patch plays a new
 * start of the client, and Run waits for its end while answering popups. Serve notes requests in
 * heard and may damage the answer through spoil; Answer notes the popups' titles in told. Files in
 * the patch folder last from one start to the next, so tests patch repeatedly to see what a later
 * start fetches, keeps or deletes.
 */
#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>

#include "core/gzip.h"
#include "core/resource_manager.h"
#include "core/texts/localization.h"
#include "engine/drawing/font.h"
#include "engine/files/archive.h"
#include "engine/files/files.h"
#include "engine/files/resources.h"
#include "engine/files/settings.h"
#include "engine/web/local_server.h"
#include "net/platform.h"
#include "patch/asset_bundles.h"
#include "patch/download_processor.h"
#include "patch/patcher_util.h"
#include "server/game_server.h"
#include "support/content_folder.h"
#include "support/test_application.h"
#include "ui/popups/panel_popup_2buttons.h"

using engine::ServerResponse;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The package with the two text bundles; the third number is its serial, which counts from 0 here.
constexpr const char* texts = "1_0_2_UN_UN_UN.ab";
constexpr const char* question = "Zorvik 패치 다운로드";

struct Starter : engine::Component {
    // Each step runs when the one before has succeeded. isDone stays empty until the routine ends,
    // so an early end is false and not empty. The caller has to keep the processor and isDone
    // alive until then.
    engine::Routine Run(BasePatchProcessor* processor, std::optional<bool>& isDone) {
        co_await processor->WaitReceivingAssetBundleList();
        isDone = co_await processor->BuildAssetBundleList() &&
                 co_await processor->DownloadAssetBundles(DateTime::MaxValue) &&
                 co_await processor->PostProcess();
    }
};

// A player, and a delivery network that has bad days.
class PatchTest : public testing::Test {
protected:
    void SetUp() override {
        app.MakeUIRoot();
        Publish({{"bundles/texts/rules/Text/Rules.txt", "downloaded"},
                 {"bundles/texts/names/Text/Names.txt", "names"},
                 {"bundles/country/rules/Text/Rules.gl.csv", "for this country"},
                 {"bundles/pictures/hero/Face/Hero01.png"}});
    }

    void Publish(std::initializer_list<ContentFolder::File> files) {
        // The folder lasts for this call alone; later requests are answered from the files in the
        // store.
        const ContentFolder folder(files);
        store.emplace(engine::Resources(folder).List("bundles"), app.settings().Text("BUNDLE_KEY"),
                      network.url() + "/");
    }
    // The patch of a new start; false when it ends early.
    bool Patch() {
        // Throws away the last start's resource manager, so that the new one has to find the
        // bundles again from the files on disk.
        ResourceManager::DestroyInstance();
        app.Step();
        BasePatchProcessor& processor = ResourceManager::instance().patchProcessor();
        processor.SetAssetBundleList(store->assetBundle());
        return Run(processor);
    }
    bool Run(BasePatchProcessor& processor) {
        heard.clear();
        told.clear();
        std::optional<bool> isDone;
        auto* const starter = app.stage().Create("starter")->Add<Starter>();
        starter->StartRoutine(starter->Run(&processor, isDone));
        // Popups are answered while waiting, because a patch that asks the player something goes
        // on after a tap.
        const auto isOver = [&] {
            if (const auto* const popup = app.stage().FindComponent<PanelPopup2Buttons>()) Answer(*popup);
            return isDone.has_value();
        };
        EXPECT_TRUE(app.WaitUntil(isOver));
        return isDone.value_or(false);
    }
    void Answer(const PanelPopup2Buttons& popup) {
        told.push_back(popup.title());
        // With the pair of buttons hidden the popup is a mere notice and its single button is
        // tapped.
        const std::string_view button = !popup.Part("2btn")->IsActive() ? "1btn/btn"
                                        : allowsDownload                ? "2btn/btn_yes"
                                                                        : "2btn/btn_cancel";
        app.Tap(*popup.Part(button));
    }
    ServerResponse Serve(const std::string& name) {
        const auto file = store->files().find(name);
        // Lists differ in name from one publication to the next, so all are noted as version.
        // Noting comes before counting, so times is 1 for the first request, and files that aren't
        // in the store are noted too.
        heard.push_back(name.starts_with("version") ? "version" : name);
        if (file == store->files().end()) return {404};
        const int times = static_cast<int>(std::ranges::count(heard, heard.back()));
        return spoil ? spoil(heard.back(), times, file->second) : ServerResponse{.body = file->second};
    }

    std::optional<std::string> Read(std::string_view path) {
        return ResourceManager::instance().LoadResource<std::string>(path);
    }
    std::vector<std::string> DownloadedFiles() {
        std::vector<std::string> names;
        // Cuts out the name between the folder and the last underscore: in ru/rules_1f these are
        // at 2 and 8, which leaves 8 - 2 - 1 = 5 letters, rules. Bundles of the same name are
        // listed once for each file.
        for (const std::string& file : app.files().List("patch", true))
            names.push_back(file.substr(file.find('/') + 1, file.rfind('_') - file.find('/') - 1));
        std::ranges::sort(names);
        return names;
    }

    const ContentFolder packaged{{"Text/Rules.txt", "packaged"}, {"Text/Rules.csv", "packaged"}};
    TestApplication app{{SOURCE_FOLDER "/sample", packaged.path()}};
    std::vector<std::string> heard, told;
    bool allowsDownload = true;
    std::function<ServerResponse(const std::string& name, int times, const std::string& file)> spoil;
    std::optional<BundleStore> store;
    // Declared last and so destroyed first: its handler uses heard, spoil and store, which have to
    // outlive it.
    engine::LocalServer network{[this](const auto& request) { return Serve(request.path.substr(1)); }};
};

}  // namespace

TEST_F(PatchTest, TheFirstStartBringsContentTheSecondNothing) {
    EXPECT_EQ(Read("Text/Rules.txt"), "packaged");
    ASSERT_TRUE(Patch());
    EXPECT_THAT(heard, ElementsAre("version", "1_0_0_GL_UN_UN.ab", "1_0_1_UN_UN_UN.ab", texts));
    EXPECT_THAT(told, ElementsAre(question));
    EXPECT_EQ(Read("Text/Rules.txt"), "downloaded");
    // Names are found whatever their case, and the country's Rules.gl.csv takes the place of the
    // packaged Rules.csv.
    EXPECT_EQ(Read("text/rules.CSV"), "for this country");
    EXPECT_EQ(Read("Text/Names.txt"), "names");
    EXPECT_EQ(Read("Text/Names.csv"), std::nullopt);
    EXPECT_TRUE(ResourceManager::instance().LoadResource<engine::Texture>("Face/Hero01"));
    EXPECT_TRUE(ResourceManager::instance().IsBundleExist("Face/Hero01"));

    ASSERT_TRUE(Patch());
    // Not even the list is fetched again, as the one on disk is still current.
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_THAT(told, IsEmpty());
    EXPECT_EQ(Read("Text/Rules.txt"), "downloaded");
}

TEST_F(PatchTest, ANewListReplacesWhatHasChanged) {
    ASSERT_TRUE(Patch());
    Publish({{"bundles/pictures/hero/Face/Hero01.png"}, {"bundles/texts/rules/Text/Rules.txt", "new"}});
    ASSERT_TRUE(Patch());
    // The picture hasn't changed, so its package isn't fetched. Names and the country's rules are
    // missing from the new list and are deleted, along with the old list.
    EXPECT_THAT(heard, ElementsAre("version", "1_0_1_UN_UN_UN.ab"));
    EXPECT_THAT(DownloadedFiles(), ElementsAre("hero", "rules", "version"));
    EXPECT_EQ(Read("Text/Rules.txt"), "new");
    EXPECT_EQ(Read("Text/Names.txt"), std::nullopt);
}

TEST_F(PatchTest, TextsAreWrittenInADownloadedFont) {
    // The default font has this character and the downloaded one doesn't, which tells the two
    // apart.
    constexpr char32_t ofTheChinese = U'东';
    EXPECT_TRUE(app.fonts().Find("").Has(ofTheChinese));
    Publish({{"bundles/a/list/Fonts.txt", "default = Fonts/Own.ttf"},
             {"bundles/a/font/Fonts/Own.ttf",
              engine::ReadFile("/usr/share/fonts/truetype/nanum/NanumGothic.ttf").value()}});
    ASSERT_TRUE(Patch());
    EXPECT_TRUE(app.fonts().Find("").Has('A'));
    EXPECT_FALSE(app.fonts().Find("").Has(ofTheChinese));
}

TEST_F(PatchTest, DownloadedTextsLastUntilTheNextPatch) {
    constexpr const char* table = "KEY,Korean\n검,새 검\n";
    Publish({{"bundles/a/words/Assets/Resources/Localization.csv", table},
             {"bundles/b/rules/Text/Rules.txt", "more"}});
    Localization::Clear();
    // The words arrive whole in package 0, then package 1 fails at each try and ends the patch.
    // The texts have to be kept as they arrive and not at the end of a patch.
    spoil = [](const std::string& name, int, const std::string& file) {
        return ServerResponse{.body = name == "1_0_1_UN_UN_UN.ab" ? "nonsense" : file};
    };
    ASSERT_FALSE(Patch());
    EXPECT_EQ(AssetBundles::ReadDefaultLocalization(), table) << "the next patch won't bring the texts again";
}
TEST_F(PatchTest, DownloadedTextsOutliveAnUpdateOfTheClient) {
    constexpr const char* table = "KEY,Korean\n검,새 검\n";
    Publish({{"bundles/a/words/Assets/Resources/Localization.csv", table}});
    ASSERT_TRUE(Patch());
    app.files().Delete("patch/default_localization.bdlpak");  // as the update does
    // Nothing is fetched here, so the texts have to come from the bundle that is still on disk.
    ASSERT_TRUE(Patch());
    EXPECT_THAT(heard, IsEmpty());
    EXPECT_EQ(AssetBundles::ReadDefaultLocalization(), table);
}

TEST_F(PatchTest, AsksUntilTheServerTellsWhereTheListIs) {
    const char* const replies[] = {R"("nonsense")", R"({"success":false})",
                                   R"({"success":true,"packet":"nonsense"})",
                                   R"({"success":true,"packet":{"AssetBundle":{}}})"};
    std::atomic<std::size_t> count = 0;
    app.server().Answer("/patch/versionFilePath", [&](const JsonObject&) -> json::value {
        // Four replies are of no use, each in another way; from the fifth request on the real list
        // is given.
        const std::size_t i = count++;
        if (i < std::size(replies)) return ParseJson(replies[i]);
        return {{"success", true}, {"packet", {{"AssetBundle", store->assetBundle()}}}};
    });
    engine::LogCapture log;
    // Patch would hand the list over itself; Run leaves it to the processor to ask the server.
    EXPECT_TRUE(Run(ResourceManager::instance().patchProcessor()));
    constexpr const char* badLine = "네트워크 상태 확인";
    EXPECT_THAT(told, ElementsAre(badLine, badLine, badLine, badLine, question));
}

TEST_F(PatchTest, WhatComesDamagedIsFetchedAgain) {
    const auto damage = [](std::string file) {
        // One flipped bit leaves the size as it was, so comparing sizes wouldn't find it.
        file[file.size() / 2] ^= 1;
        return file;
    };
    const auto leadOut = [](std::string file) {
        // Both strings have six characters, so offsets in the archive stay right and just the path
        // goes wrong. The search may go on at the same place, as the replacement contains no
        // match.
        for (std::size_t at = 0; (at = file.find("rules_", at)) != file.npos;) file.replace(at, 6, "../../");
        return file;
    };
    constexpr const char* outside = "leads out of the folder";
    // The first case breaks off the full answer after 100 bytes; the second is a complete answer
    // of 100 bytes, so the connection gives no sign of the loss.
    const std::pair<const char*, std::function<ServerResponse(const std::string&)>> cases[] = {
        {"cut short", [](auto& file) { return ServerResponse{.body = file, .cutAfter = 100}; }},
        {"too short", [](auto& file) { return ServerResponse{.body = file.substr(0, 100)}; }},
        {"damaged", [&](auto& file) { return ServerResponse{.body = damage(file)}; }},
        {outside, [&](auto& file) { return ServerResponse{.body = leadOut(file)}; }},
        {"something else", [](auto&) { return ServerResponse{.body = "<html>"}; }},
        {"an error", [](auto&) { return ServerResponse{503}; }},
    };
    for (const char* spoilt : {"version", texts}) {
        for (const auto& [what, answer] : cases) {
            if (spoilt != texts && what == outside) continue;  // a list holds no files
            SCOPED_TRACE(std::string(spoilt) + ": " + what);
            engine::LogCapture log;
            // Without this the files of the case before would leave nothing to fetch.
            std::filesystem::remove_all(PatcherUtil::GetPatchPath());
            // The first answer is bad and the second good, hence two requests; the player hears
            // nothing of it but the usual question.
            spoil = [&](const std::string& name, int times, const std::string& file) {
                return name == spoilt && times == 1 ? answer(file) : ServerResponse{.body = file};
            };
            EXPECT_TRUE(Patch());
            EXPECT_EQ(std::ranges::count(heard, spoilt), 2);
            EXPECT_EQ(Read("Text/Rules.txt"), "downloaded");
            EXPECT_THAT(DownloadedFiles(), ElementsAre("hero", "names", "rules", "rules", "version"));
            EXPECT_THAT(told, ElementsAre(question));
        }
    }
}

class DamagedDownload : public PatchTest, public testing::WithParamInterface<const char*> {};
INSTANTIATE_TEST_SUITE_P(, DamagedDownload, testing::Values("version", "1_0_0_UN_UN_UN.ab"));

// Here each answer for the file is bad: after three tries the patch gives up, tells the player and
// goes to the restart scene. The new list holds the rules alone, so their package has serial 0, as
// in the second parameter.
TEST_P(DamagedDownload, EndsInARestart) {
    ASSERT_TRUE(Patch());
    Publish({{"bundles/texts/rules/Text/Rules.txt", "new"}});
    spoil = [](const std::string& name, int, const std::string& file) {
        return ServerResponse{.body = name == GetParam() ? "nonsense" : file};
    };
    EXPECT_FALSE(Patch());
    EXPECT_EQ(std::ranges::count(heard, GetParam()), 3);
    EXPECT_EQ(told.back(), "알림");
    EXPECT_TRUE(app.StepUntil([&] { return app.activeScene() == "Restart"; }));
}

TEST_F(PatchTest, AServerThatFallsSilentIsAskedAgain) {
    spoil = [](const std::string& name, int times, const std::string& file) {
        return ServerResponse{.body = file, .delay = name == texts && times == 1 ? 1000. : 0.};
    };
    EXPECT_TRUE(Patch());
    EXPECT_GE(std::ranges::count(heard, texts), 2);
}

TEST_F(PatchTest, ABadConnectionIsToldAndTriedAgain) {
    spoil = [](const std::string&, int times, const std::string& file) {
        // Each file fails six times, and three failures bring one notice: 2 notices each for the
        // list and the 3 packages make 8.
        return times < 7 ? ServerResponse{503} : ServerResponse{.body = file};
    };
    EXPECT_TRUE(Patch());
    EXPECT_EQ(std::ranges::count(told, "네트워크 상태 확인"), 8) << "the player is told twice for each file";
}

TEST_F(PatchTest, NothingIsLostBeforeThePlayerAgrees) {
    ASSERT_TRUE(Patch());
    Publish({{"bundles/texts/rules/Text/Rules.txt", "new"}});
    allowsDownload = false;
    EXPECT_FALSE(Patch());
    EXPECT_TRUE(app.IsQuitting());
    // The list alone is fetched before the player refuses. It lies beside the old one, hence two
    // versions, and the old bundles are all still there.
    EXPECT_THAT(heard, ElementsAre("version"));
    EXPECT_THAT(DownloadedFiles(), ElementsAre("hero", "names", "rules", "rules", "version", "version"));

    // With nothing to download there is no question, so the patch succeeds although allowsDownload
    // is still false.
    Publish({});
    EXPECT_TRUE(Patch()) << "an empty list leaves everything as it is";
    EXPECT_THAT(DownloadedFiles(),
                ElementsAre("hero", "names", "rules", "rules", "version", "version", "version"));
}

// Another program of the device fetches packages, and tells of it.
TEST_F(PatchTest, TheDevicesOwnServiceMayFetchPackages) {
    // Copies the files from the store into the folder it is given but leaves out one package,
    // which the client then has to fetch itself. It refers to the fixture's store, so it is taken
    // out of Platform at the end of the test, before the store goes.
    struct Service : DesktopPlatform {
        explicit Service(const BundleStore& store) : store(store) {}
        std::future<json::value> Call(std::string_view method, const json::array& arguments) override {
            if (method != "requestDownloadFile") return DesktopPlatform::Call(method, arguments);
            const std::filesystem::path folder = std::string(arguments[0].as_string());
            for (const json::value& url : arguments[1].as_array()) {
                const std::string name(PatcherUtil::GetFileName(url.as_string()));
                if (name != texts) EXPECT_TRUE(engine::WriteFile(folder / name, store.files().at(name)));
            }
            return std::async(std::launch::async, [] { return json::value{{"isStarted", true}}; });
        }
        const BundleStore& store;
    };
    Platform::SetInstance(std::make_unique<Service>(*store));
    struct Teller : engine::Component {
        void OnUpdate() override {
            // Messages that can't be read are mixed with good ones in each frame and mustn't
            // disturb the patch. From the 101st frame on an error is told too, so that waiting for
            // the package left out can end.
            for (const char* const message : {"0|0|x", "1|7|x", "1|x|x", "1", "1|0|x", "1|1|x"})
                Platform::instance().Tell("OnFinishDownload", message);
            if (++frames > 100) Platform::instance().Tell("OnError", "the line is bad");
        }
        int frames = 0;
    };
    app.stage().Create("service")->Add<Teller>();
    engine::LogCapture log;
    EXPECT_TRUE(Patch());
    EXPECT_THAT(heard, ElementsAre("version", texts))
        << "the client fetches only what the service didn't bring";
    EXPECT_EQ(Read("Text/Rules.txt"), "downloaded");
    EXPECT_THAT(app.files().List("background"), IsEmpty());
    Platform::SetInstance(nullptr);
}

TEST_F(PatchTest, ADeviceWithTooLittleRoomStaysAsItIs) {
    // Puts a package of 2 to the power of 50 bytes straight into the processor's list, more than
    // the device has room for. It goes through Run, because Patch would take the resource
    // manager's own processor.
    struct Processor : DownloadProcessor {
        Processor() {
            AssetBundlePackage& package = m_bundleListInfo.packages.emplace_back();
            package.nation = package.language = package.voiceLanguage = "UN";
            package.bundles["giant"].fileSize = 1ll << 50;
        }
    } processor;
    ASSERT_TRUE(Patch());
    EXPECT_FALSE(Run(processor));
    EXPECT_THAT(told, ElementsAre("저장 공간 부족"));
    EXPECT_THAT(DownloadedFiles(), ElementsAre("hero", "names", "rules", "rules", "version"));
    EXPECT_TRUE(app.StepUntil([&] { return app.activeScene() == "Restart"; }));
}

TEST_F(PatchTest, ADeviceThatGetsFullEndsInARestart) {
    // Writing past the file size limit raises SIGXFSZ, which ends the process by default; when it
    // is ignored, the write fails instead.
    const auto before = std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // Just the soft limit drops to 100 bytes; an ordinary process couldn't raise a lowered hard
    // limit again.
    const rlimit small{100, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    engine::LogCapture log;
    EXPECT_FALSE(Patch());
    // The limit goes back before the signal's handling does, or a large write in between could end
    // the test program.
    setrlimit(RLIMIT_FSIZE, &limit);
    std::signal(SIGXFSZ, before);
    // The question still comes first: there is room enough on the disk, and it is the writing that
    // fails.
    EXPECT_THAT(told, ElementsAre(question, "저장 공간 부족"));
    EXPECT_THAT(app.files().List("patch", true), IsEmpty());
}

TEST(StreamingAssetsDownloadProcessor, MountsWhatCameWithTheClient) {
    const std::string folder = "assets/AssetBundle/Android/";
    std::string list =
        GzipCompress(R"({"packages": [{"bundles": {"rules_1": {"assets": ["Text/Rules"]}}}]})");
    // Encrypted after compressing, with the same key that BUNDLE_KEY gets below.
    BundleCrypto::Crypt(list, "key");
    const ContentFolder packaged{{folder + "version.json", list},
                                 {folder + "rules_1", engine::PackZip({{"Text/Rules.txt", "bundled"}})},
                                 {"Text/Rules.txt", "plain"}};
    TestApplication app{{SOURCE_FOLDER "/sample", packaged.path()}};
    app.settings().Set("BUNDLE_KEY", "key");
    app.settings().Set("BUNDLE_TYPE", "StreamingAssets");
    std::optional<bool> isDone;
    auto* const starter = app.stage().Create("starter")->Add<Starter>();
    // No list is handed over, as everything comes from the packaged folder. The bundled file wins
    // over the plain one of the same path, and nothing is copied to the patch folder.
    starter->StartRoutine(starter->Run(&ResourceManager::instance().patchProcessor(), isDone));
    EXPECT_TRUE(app.WaitUntil([&] { return isDone.has_value(); }));
    EXPECT_EQ(isDone, true);
    EXPECT_EQ(ResourceManager::instance().LoadResource<std::string>("Text/Rules.txt"), "bundled");
    EXPECT_THAT(app.files().List("patch", true), IsEmpty());
}
