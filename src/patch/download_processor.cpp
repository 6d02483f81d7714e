/*
 * Brings the bundles in the patch folder up to date with a bundle list, which comes from the
 * network, a local folder or the client itself. BuildAssetBundleList has to fill m_bundleListInfo
 * first, since the shared DownloadAssetBundles makes its plan from it, checks the space, asks the
 * player, deletes old files and then downloads and unpacks. Slow file work runs in the background
 * while the routines wait for it. m_reloadLocalization carries the news of fresh texts to
 * PostProcess.
 */
#include "patch/download_processor.h"

#include "core/gzip.h"
#include "core/optimize_option.h"
#include "core/resource_manager.h"
#include "core/restart.h"
#include "core/rounding.h"
#include "core/sync_streaming_assets_loader.h"
#include "core/texts/localization.h"
#include "engine/application.h"
#include "engine/background.h"
#include "engine/files/archive.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/web/web.h"
#include "net/attribution_tracking.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "patch/background_download.h"
#include "patch/patcher_util.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/popup_question.h"
#include "ui/popups/stock_messages.h"

namespace fs = std::filesystem;
using engine::InBackground;

namespace {

constexpr int mostTries = 3;  // for damaged files

engine::Application& App() { return engine::Application::instance(); }

// The files in the patch folder by name. A file in the wrong place belongs to no bundle and is listed by its
// path.
std::map<std::string, PatchFile> ListFiles(const fs::path& folder) {
    std::map<std::string, PatchFile> files;
    std::error_code error;
    for (fs::recursive_directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        if (!entry->is_regular_file(error)) continue;
        const fs::path& path = entry->path();
        const std::string name = path.filename();
        const bool isInPlace = path == PatcherUtil::GetLocalFilePath(name);
        files[isInPlace ? name : path.string()] = {path, static_cast<std::int64_t>(entry->file_size(error))};
    }
    return files;
}

// Gives the megabytes that are lacking; zero or less counts as enough room. For 10.2 MB to write
// and 5.9 MB free, needed is 11 and the free space is cut to 5, so the result is 11 - 5 - 1 = 5.
std::int64_t MissingMegabytes(std::int64_t bytesToWrite) {
    const int needed = RoundToInt(static_cast<float>(bytesToWrite) / 1024 / 1024 + 0.5f);
    return needed - static_cast<std::int64_t>(App().files().FreeSpace() >> 20) - 1;
}

enum class Unpacked { whole, damaged, deviceFull };

Unpacked Unpack(const engine::ZipReader& archive, const AssetBundlePackage& package) {
    std::size_t count = 0;
    for (const auto& entry : archive.entries()) {
        const std::string name(PatcherUtil::GetFileName(entry.name));
        const auto bundle = package.bundles.find(name);
        if (bundle == package.bundles.end()) continue;
        if (static_cast<std::int64_t>(entry.size) != bundle->second.fileSize) return Unpacked::damaged;
        engine::NewFile file(PatcherUtil::GetLocalFilePath(name));
        engine::ZipStream stream = archive.Stream(entry);
        // Reads in pieces of 1 << 18, so that a large bundle needn't be in memory as a whole. The
        // end shows as an empty piece, while no piece at all means damaged data.
        for (bool isAtEnd = false; !isAtEnd;) {
            const auto piece = stream.Read(1 << 18);
            if (!piece) return Unpacked::damaged;
            if (!file.Write(*piece)) return Unpacked::deviceFull;
            isAtEnd = piece->empty();
        }
        if (!file.Finish()) return Unpacked::deviceFull;
        ++count;
    }
    // An archive that lacks a bundle is damaged even if its entries were fine: two files for a
    // package of three bundles give 2 != 3.
    return count == package.bundles.size() ? Unpacked::whole : Unpacked::damaged;
}

// The package file is removed whatever the result, so its place is free for a later package and a
// damaged one is downloaded anew. A size that differs from the list, or can't be read, is found
// before the archive is opened.
Unpacked Unpack(const fs::path& file, const AssetBundlePackage& package) {
    std::error_code error;
    const bool isWhole = static_cast<std::int64_t>(fs::file_size(file, error)) == package.packageFileSize;
    const auto archive = isWhole ? engine::ZipReader::Open(file) : std::nullopt;
    const Unpacked result = archive ? Unpack(*archive, package) : Unpacked::damaged;
    fs::remove(file, error);
    return result;
}

AssetBundleListInfo ReadList(std::string_view text) {
    AssetBundleListInfo list;
    list.Read(ParseJson(text));
    return list;
}

std::optional<AssetBundleListInfo> ReadList(std::string_view file, std::string_view password) {
    const auto text = PatcherUtil::DecryptAndDecompress(file, password);
    if (!text) return {};
    try {
        return ReadList(*text);
    } catch (const JsonError&) {
        return {};
    }
}

constexpr const char* badLineTitle = "네트워크 상태 확인";
constexpr const char* badLineText = "접속 상태가 불안정합니다.\n접속을 재시도 합니다.";

}  // namespace

engine::RoutineOf<bool> DownloadProcessor::DownloadAssetBundles(DateTime eventScriptDate) {
    // MaxValue stands for the patch at the start of the game, where the player can't go on without
    // the files and the bundles are mounted at the end. With another date, a refusal just returns
    // false.
    const bool isStartUp = eventScriptDate == DateTime::MaxValue;
    m_mayGiveUp = !isStartUp;
    m_hasGivenUp = false;
    TellViews(&IPatchView::ProgressTitle, "변경 내역을 검사하고 있습니다.");
    auto files = co_await InBackground([] { return ListFiles(PatcherUtil::GetPatchPath()); });
    // The kept texts and the kept bundle list are taken out before the plan is made, since the
    // patch itself puts them beside the bundles.
    files.erase(PatcherUtil::GetDefaultLocalizationBundleFilePath());
    if (m_assetBundleList) files.erase(std::string(PatcherUtil::GetFileName(m_assetBundleList->url)));
    const PatchPlan plan = m_bundleListInfo.UpateFileList(std::move(files), eventScriptDate);

    // Old files are deleted before the download, so their space counts as free: 300 MB to write
    // and 100 MB to delete need 200 MB. When space is missing, nothing has been deleted yet.
    const std::int64_t missing = MissingMegabytes(plan.BytesToWrite() - plan.BytesToDelete());
    if (missing > 0) {
        co_await TellFullDeviceAndRestart(missing);
        co_return false;
    }
    const std::int64_t bytes = plan.BytesToReceive();
    if (bytes > 0 && !co_await MayDownload(bytes)) {
        if (!isStartUp) co_return false;
        co_await Tell("알림", "필요한 파일을 받지 않으면 게임을 시작할 수 없습니다.\n게임을 종료합니다.");
        Util::QuitApplication();
        co_return false;
    }
    TellViews(&IPatchView::ProgressTitle, "패치 파일을 다운로드 중입니다.");
    if (bytes >= 50 << 20) TellViews(&IPatchView::SetActive, true);
    PluginManager::SendFunnelEvent(1, 2);
    AttributionTracking::Event(AttributionTracking::EventType::DOWNLOAD_START);

    // Has to be over before the unpacking, which could otherwise lose a newly written file of the
    // same name. The list is copied, so the work in the background doesn't refer to the plan.
    co_await InBackground([files = plan.deleteList] {
        std::error_code ignored;
        for (const PatchFile& file : files) fs::remove(file.path, ignored);
    });
    if (!co_await DownloadAndUnpack(plan)) co_return false;
    if (isStartUp) Mount();
    co_return true;
}

engine::RoutineOf<bool> DownloadProcessor::MayDownload(std::int64_t bytes) {
    return WaitForYes(PanelPopupSuggestWIFISuggestion::Show(bytes));
}

engine::Routine DownloadProcessor::TellFullDeviceAndRestart(std::int64_t missingMegabytes) {
    co_await Tell("저장 공간 부족",
                  {"저장 공간이 {0} MB 부족합니다.\n앱을 종료하고 저장 공간을 확보한 뒤\n다시 "
                   "시도해 주세요.",
                   missingMegabytes});
    Util::Restart();
}

// Downloads the next package while one is unpacked, so that there are never more than two package files.
engine::RoutineOf<bool> DownloadProcessor::DownloadAndUnpack(const PatchPlan& plan) {
    const std::int64_t total = plan.BytesToReceive();
    const int count = static_cast<int>(plan.downloadList.size());
    std::int64_t received = 0, bytesToWrite = plan.BytesToWrite();
    int unpackedCount = 0;

    std::vector<BackgroundDownload::Package> packages;
    for (const AssetBundlePackage* package : plan.downloadList) {
        const std::string name = m_bundleListInfo.GetPackageFileName(*package);
        packages.push_back({GetForeignPath() + name, name, package->packageFileSize});
    }
    // Bytes that the device's service has received, also of packages whose turn is to come.
    std::int64_t ahead = 0;
    // The service may be ahead of the queue: with 20 MB received, 5 MB of the current file and 40
    // MB at the service, 40 MB are shown. The variables are captured by reference, so background
    // has to be declared after them; it is then destroyed first and takes its listeners away.
    const auto showProgress = [&](std::int64_t now) {
        TellViews(&IPatchView::ProgressBytes, std::max(received + now, ahead), total);
    };
    BackgroundDownload background(std::move(packages), GetAssetBundleVersion(), [&](std::int64_t now) {
        ahead = now;
        showProgress(0);
    });

    std::vector<const AssetBundlePackage*> queue = plan.downloadList;  // a damaged package is added again
    const AssetBundlePackage* before = nullptr;                        // the package that is being unpacked
    std::future<Unpacked> unpacking;
    // A turn downloads one package and then waits for the one before. With A and B, the first turn
    // fetches A, the second fetches B while A is unpacked, and the third has no package and waits
    // for B. If B is damaged, that turn queues it again and the loop goes on.
    for (std::size_t next = 0; next < queue.size() || before;) {
        const AssetBundlePackage* const package = next < queue.size() ? queue[next++] : nullptr;
        // next is already advanced, so the first package goes to package1 and the second to
        // package0. Neighbours in the queue don't share a file, so a download can't overwrite the
        // archive that is being unpacked.
        const fs::path file = PatcherUtil::GetPatchPath() / (next % 2 == 0 ? "package0" : "package1");
        bool isDeviceFull = false;
        if (package) {
            // Just the first round asks the service, whose indexes are those of the plan. With
            // three packages, a damaged one comes back as next == 4 and is downloaded directly,
            // because a file of the service has been moved away by then.
            const bool isThere = next <= plan.downloadList.size() && co_await background.Take(next - 1, file);
            isDeviceFull = !isThere && !co_await DownloadFile(
                                           GetForeignPath() + m_bundleListInfo.GetPackageFileName(*package),
                                           file, showProgress, package->packageFileSize);
            // Waits for the worker first, so that no bundle is still being written when the caller
            // goes on.
            if (m_hasGivenUp) {
                if (before) co_await engine::Until([&unpacking] { return engine::IsReady(unpacking); });
                co_return false;
            }
            received += package->packageFileSize;
            if (isThere) showProgress(0);
        } else {
            TellViews(&IPatchView::ProgressTitle, "압축을 푸는 중입니다.");
            TellViews(&IPatchView::DecompressCount, unpackedCount, count);
        }
        if (before) {
            co_await engine::Until([&unpacking] { return engine::IsReady(unpacking); });
            switch (unpacking.get()) {
                case Unpacked::whole:
                    ++unpackedCount;
                    bytesToWrite -= before->fileSize();
                    if (before->bundles.contains(m_localizationBundleName))
                        m_reloadLocalization = co_await KeepLocalization();
                    break;
                case Unpacked::damaged:
                    // The queue holds a package once for each try. The first two failures add it
                    // again; at the third the count is 3 and the patch stops.
                    if (std::ranges::count(queue, before) == mostTries) {
                        co_await TellErrorAndRestart();
                        co_return false;
                    }
                    queue.push_back(before);
                    // The size is added a second time after the new download, so without this the
                    // sum would pass the total.
                    received -= before->packageFileSize;
                    break;
                case Unpacked::deviceFull:
                    isDeviceFull = true;
            }
        }
        if (isDeviceFull) {
            // No unpacking is running any more at this point. The space may look sufficient though
            // writing has failed, so at least 1 MB is named.
            co_await TellFullDeviceAndRestart(std::max<std::int64_t>(1, MissingMegabytes(bytesToWrite)));
            co_return false;
        }
        before = package;
        if (package) unpacking = engine::Begin([=, package = *package] { return Unpack(file, package); });
    }
    if (count > 0) TellViews(&IPatchView::DecompressCount, count, count);
    // The texts are gone after an update of the client, while their bundle is still there.
    if (!m_localizationBundleName.empty() && fs::exists(GetLocalFilePath(m_localizationBundleName)) &&
        !fs::exists(PatcherUtil::GetDefaultLocalizationBundleFilePath()))
        m_reloadLocalization = co_await KeepLocalization();
    co_return true;
}

// Copies the new texts at once, because a patch that is interrupted now won't unpack their package again.
engine::RoutineOf<bool> DownloadProcessor::KeepLocalization() const {
    return InBackground([from = GetLocalFilePath(m_localizationBundleName),
                         to = PatcherUtil::GetDefaultLocalizationBundleFilePath()] {
        const auto bundle = engine::ReadFile(from);
        return bundle && engine::WriteFile(to, *bundle);
    });
}

engine::RoutineOf<std::optional<std::string>> DownloadProcessor::DownloadFile(std::string url, fs::path file,
                                                                              OnProgress onProgress,
                                                                              std::int64_t most) {
    struct Call : engine::WebCall {
        ~Call() { Abort(); }  // also aborts when the routine is dropped
    };
    constexpr double patience = 30;  // in seconds, without a new byte
    const engine::Time& time = App().time();
    for (int failures = 1;; ++failures) {
        const Call call{App().web().Send({.url = url,
                                          .file = file,
                                          .most = static_cast<std::uint64_t>(most),
                                          .mayBeFile = IsOnThisMachine()})};
        std::uint64_t received = 0;
        // The patience counts from the last new byte, so a slow download may take as long as it
        // needs, while a stalled one ends after 30 seconds.
        for (double movedAt = time.sinceStart; !call.IsDone() && time.sinceStart - movedAt < patience;) {
            if (call.received() != received) {
                received = call.received();
                movedAt = time.sinceStart;
                if (onProgress) onProgress(static_cast<std::int64_t>(received));
            }
            co_await engine::NextFrame();
        }
        const engine::WebResult result = call.IsDone() ? call.answer().result : engine::WebResult::timeout;
        if (result == engine::WebResult::ok) {
            if (onProgress) onProgress(static_cast<std::int64_t>(call.received()));
            co_return std::move(call.answer().body);
        }
        // Another try wouldn't help against a file that can't be written or content above the
        // limit, so these two results leave the loop at once.
        if (result == engine::WebResult::unwritable) co_return std::nullopt;
        if (result == engine::WebResult::tooLong) co_return "";
        if (onProgress) onProgress(0);
        // Speaks up at failures 3, 6, 9 and so on. At the start of the game the player is just
        // told and the tries go on; otherwise a refusal sets m_hasGivenUp, which tells this empty
        // result apart from one for too many bytes.
        if (failures % 3 == 0) {
            if (!m_mayGiveUp) {
                co_await Tell(badLineTitle, badLineText);
            } else if (!co_await PopupQuestion::Ask(
                           {.title = badLineTitle,
                            .text = "접속 상태가 불안정합니다.\n다시 시도하시겠습니까?",
                            .yes = "재시도",
                            .depth = DepthManager::Grade::Urgent5th})) {
                m_hasGivenUp = true;
                co_return "";
            }
            co_await engine::RealSeconds(2);
        }
    }
}

// ---- The content delivery network

engine::Routine CdnDownloadProcessor::WaitReceivingAssetBundleList() {
    if (!m_assetBundleList) AskForAssetBundleList();
    co_await engine::Until([this] { return m_assetBundleList.has_value(); });
}

void CdnDownloadProcessor::AskForAssetBundleList() {
    HttpRequest::Send(
        "/patch/versionFilePath",
        {{"buildTarget", PatcherUtil::GetBundleTarget()}, {"systemInfo", PatcherUtil::GetSystemInfo()}},
        {this, [this](const Reply& reply) {
             engine::Guard("/patch/versionFilePath", [&] {
                 if (!reply.success()) return;
                 SetAssetBundleList(reply.packet().Object("AssetBundle"));
                 Wendrake::OptimizeOption::SetServerDefaults(reply.body());
             });
             // Looks at the list and not at the success, so a reply that succeeded without
             // bringing a list also leads to the popup. Its button sends the request again, while
             // WaitReceivingAssetBundleList keeps waiting.
             if (m_assetBundleList || reply.wasDropped()) return;
             PanelPopup1BtnConfirm::ShowUrgentPopup(badLineTitle, badLineText,
                                                    {this, &CdnDownloadProcessor::AskForAssetBundleList});
         }});
}

engine::RoutineOf<bool> CdnDownloadProcessor::BuildAssetBundleList() {
    TellViews(&IPatchView::ProgressTitle, "패치파일을 검증하고 있습니다.");
    TellViews(&IPatchView::ProgressBar, 0.f);
    co_await engine::NextFrame();
    TellViews(&IPatchView::ProgressTitle, "서버와 동기화 중입니다.");
    const AssetBundleList source = *m_assetBundleList;
    // The inner function copies both texts, because the parameter is gone when read returns and
    // the work is still going on.
    const auto read = [password = source.password](std::string file) {
        return InBackground([=] { return ReadList(file, password); });
    };
    // The file name comes from the address, so a list under a new name isn't found here and is
    // downloaded. A missing file is read as empty text.
    const fs::path kept = GetLocalFilePath(PatcherUtil::GetFileName(source.url));
    auto list = co_await read(engine::ReadFile(kept).value_or(""));
    for (int tries = 0; !list; ++tries) {
        if (tries == mostTries) {
            co_await TellErrorAndRestart();
            co_return false;
        }
        const std::string file = (co_await DownloadFile(source.url)).value_or("");
        list = co_await read(file);
        // Keeps the file only after it could be read, so a bad download doesn't take the place of
        // the kept list. A failure to write doesn't stop the patch, which already has the list in
        // memory.
        if (list && !engine::WriteFile(kept, file)) engine::LogWarning("the bundle list can't be kept");
    }
    m_bundleListInfo = std::move(*list);
    m_localizationBundleName = m_bundleListInfo.FineBundleNameByAssetName("Assets/Resources/Localization");
    ResourceManager::instance().bundleVersion = source.url;
    TellViews(&IPatchView::ProgressBar, 1.f);
    co_await engine::NextFrame();
    co_return true;
}

engine::RoutineOf<bool> CdnDownloadProcessor::PostProcess() {
    if (!co_await BasePatchProcessor::PostProcess()) co_return false;
    if (std::exchange(m_reloadLocalization, false)) Localization::Reload();
    co_return true;
}

// ---- Local folders

std::string LocalDownloadProcessor::GetForeignPath() const {
    const fs::path folder = App().dataFolder() / "../../Bin/AssetBundle" / PatcherUtil::GetBundleTarget();
    return "file://" + fs::absolute(folder).string() + "/";
}

engine::RoutineOf<bool> LocalDownloadProcessor::BuildAssetBundleList() {
    const auto file = engine::ReadFile(GetForeignPath().substr(std::strlen("file://")) + "version.json");
    if (!file) co_return true;
    m_assetBundleList.emplace();
    m_bundleListInfo = ReadList(GzipDecompress(*file));
    co_await engine::NextFrame();
    co_return true;
}

std::string StreamingAssetsDownloadProcessor::GetForeignPath() const {
    return "AssetBundle/" + PatcherUtil::GetBundleTarget() + "/";
}

fs::path StreamingAssetsDownloadProcessor::GetLocalFilePath(std::string_view fileName) const {
    const fs::path* const file = App().resources().Find("assets/" + GetForeignPath() + std::string(fileName));
    return file ? *file : fs::path();
}

engine::RoutineOf<bool> StreamingAssetsDownloadProcessor::BuildAssetBundleList() {
    m_assetBundleList.emplace();
    auto file = SyncStreamingAssetsLoader::Load(GetForeignPath() + "version.json");
    if (!file) co_return true;
    // Crypt works in place and has to come before the decompression, because the compressed data
    // is what was encrypted.
    BundleCrypto::Crypt(*file, App().settings().Text("BUNDLE_KEY"));
    m_bundleListInfo = ReadList(GzipDecompress(*file));
    TellViews(&IPatchView::ProgressBar, 1.f);
    co_await engine::NextFrame();
    co_return true;
}

// Nothing is fetched or unpacked, so the date doesn't matter and the bundles are just mounted.
engine::RoutineOf<bool> StreamingAssetsDownloadProcessor::DownloadAssetBundles(DateTime) {
    Mount();
    co_await engine::NextFrame();
    co_return true;
}
