// Fetches packages of bundles and unpacks them into the patch folder.
#pragma once

#include "patch/patch_processor.h"

class DownloadProcessor : public BasePatchProcessor {
public:
    engine::RoutineOf<bool> DownloadAssetBundles(DateTime eventScriptDate) override;

protected:
    using OnProgress = std::function<void(std::int64_t received)>;
    // Downloads an address and returns the content, or writes it to `file`. It tries again until that works,
    // and tells the player when the connection stays bad. The result is none when the device is full, and
    // empty when there are more than `most` bytes or the player has given up.
    engine::RoutineOf<std::optional<std::string>> DownloadFile(std::string url,
                                                               std::filesystem::path file = {},
                                                               OnProgress onProgress = {},
                                                               std::int64_t most = 64 << 20);
    virtual bool IsOnThisMachine() const { return false; }  // whether packages are local files

    std::string m_localizationBundleName;
    bool m_reloadLocalization = false;  // the patch has brought new texts
    // The game can go on without a single story, but not without what its start needs.
    bool m_mayGiveUp = false, m_hasGivenUp = false;

private:
    engine::RoutineOf<bool> MayDownload(std::int64_t bytes);
    engine::RoutineOf<bool> DownloadAndUnpack(const PatchPlan& plan);
    engine::RoutineOf<bool> KeepLocalization() const;
    engine::Routine TellFullDeviceAndRestart(std::int64_t missingMegabytes);
};

// Downloads from the content delivery network.
class CdnDownloadProcessor final : public DownloadProcessor {
public:
    engine::Routine WaitReceivingAssetBundleList() override;
    engine::RoutineOf<bool> BuildAssetBundleList() override;
    engine::RoutineOf<bool> PostProcess() override;
    std::string GetForeignPath() const override { return m_bundleListInfo.cdnPath; }

private:
    void AskForAssetBundleList();
};

// Takes packages from the build folder of a developer's machine.
class LocalDownloadProcessor final : public DownloadProcessor {
public:
    engine::RoutineOf<bool> BuildAssetBundleList() override;
    std::string GetForeignPath() const override;

private:
    bool IsOnThisMachine() const override { return true; }
};

// Uses bundles that were packaged with the client, so that nothing is downloaded.
class StreamingAssetsDownloadProcessor final : public BasePatchProcessor {
public:
    engine::RoutineOf<bool> BuildAssetBundleList() override;
    engine::RoutineOf<bool> DownloadAssetBundles(DateTime eventScriptDate) override;
    std::string GetForeignPath() const override;
    std::filesystem::path GetLocalFilePath(std::string_view fileName) const override;
};
