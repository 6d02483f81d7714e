// Fetches packages of bundles and unpacks them into the patch folder.
#pragma once

#include "patch/patch_processor.h"

class DownloadProcessor : public BasePatchProcessor {
public:
    engine::RoutineOf<bool> DownloadAssetBundles(DateTime eventScriptDate) override;

protected:
    using OnProgress = std::function<void(std::int64_t received)>;
    // The content of an address, or the same in a file. It is tried until it comes; a line that stays bad is
    // told to the player. None when the device is full, empty when there are more bytes than it may have.
    engine::RoutineOf<std::optional<std::string>> DownloadFile(std::string url,
                                                               std::filesystem::path file = {},
                                                               OnProgress onProgress = {},
                                                               std::int64_t most = 64 << 20);
    virtual bool IsOnThisMachine() const { return false; }  // what it fetches

    std::string m_localizationBundleName;
    bool m_reloadLocalization = false;  // new texts have come

private:
    engine::RoutineOf<bool> MayDownload(std::int64_t bytes);
    engine::RoutineOf<bool> DownloadAndUnpack(const PatchPlan& plan);
    engine::RoutineOf<bool> KeepLocalization() const;
    engine::Routine TellFullDeviceAndRestart(std::int64_t missingMegabytes);
};

// From the content delivery network.
class CdnDownloadProcessor final : public DownloadProcessor {
public:
    engine::Routine WaitReceivingAssetBundleList() override;
    engine::RoutineOf<bool> BuildAssetBundleList() override;
    engine::RoutineOf<bool> PostProcess() override;
    std::string GetForeignPath() const override { return m_bundleListInfo.cdnPath; }

private:
    void AskForAssetBundleList();
};

// From the build folder of a developer's machine.
class LocalDownloadProcessor final : public DownloadProcessor {
public:
    engine::RoutineOf<bool> BuildAssetBundleList() override;
    std::string GetForeignPath() const override;

private:
    bool IsOnThisMachine() const override { return true; }
};

// Bundles that were packaged with the client: there is nothing to download.
class StreamingAssetsDownloadProcessor final : public BasePatchProcessor {
public:
    engine::RoutineOf<bool> BuildAssetBundleList() override;
    engine::RoutineOf<bool> DownloadAssetBundles(DateTime eventScriptDate) override;
    std::string GetForeignPath() const override;
    std::filesystem::path GetLocalFilePath(std::string_view fileName) const override;
};
