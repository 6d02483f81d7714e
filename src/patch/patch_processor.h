// Brings the downloaded content up to date with the server's bundle list. There is one processor for each run
// of the client:
//
//     BasePatchProcessor& processor = ResourceManager::instance().patchProcessor();
//     co_await processor.WaitReceivingAssetBundleList();
//     if (!co_await processor.BuildAssetBundleList()) co_return;
//     if (!co_await processor.DownloadAssetBundles(DateTime::MaxValue)) co_return;
//     if (!co_await processor.PostProcess()) co_return;
//
// A step that returns false has told the player why the patch ends there: the client quits or restarts.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"
#include "patch/asset_bundle_list.h"

// A view shows the progress of the patch.
class IPatchView {
public:
    virtual void ProgressTitle(const LocalizedText& progress) = 0;
    virtual void ProgressBar(float progress) = 0;  // 0 to 1
    virtual void ProgressBytes(std::int64_t downloaded, std::int64_t total) = 0;
    virtual void DecompressCount(int count, int totalCount) = 0;  // the number of unpacked packages
    virtual void SetActive(bool active) = 0;                      // true when a download will take long
    virtual void Finish() = 0;
    virtual bool IsClosed() const = 0;  // after Finish: the client may go on

protected:
    static LocalizedText BytesText(std::int64_t downloaded, std::int64_t total);
    ~IPatchView() = default;
};

// The base class patches nothing and leaves the client with its packaged content.
class BasePatchProcessor : public engine::Living {
public:
    virtual ~BasePatchProcessor() = default;

    // Where the bundle list is; null until the server has told.
    const AssetBundleList* assetBundleList() const {
        return m_assetBundleList ? &*m_assetBundleList : nullptr;
    }
    void SetAssetBundleList(const JsonObject& json);
    // The game server recognises by the password which list the client was patched with.
    std::string GetAssetBundlePassword() const {
        return m_assetBundleList ? m_assetBundleList->password : "";
    }
    const AssetBundleListInfo& GetBundleListInfo() const { return m_bundleListInfo; }
    std::string GetAssetBundleVersion() const { return std::to_string(m_bundleListInfo.buildVersion); }

    // Registering a view again changes nothing.
    void RegisterView(IPatchView& view);
    void UnregisterView(IPatchView& view) { std::erase(m_views, &view); }

    virtual engine::Routine WaitReceivingAssetBundleList() { co_return; }
    virtual engine::RoutineOf<bool> BuildAssetBundleList() { co_return true; }
    // DateTime::MaxValue downloads everything that the device lacks; any other date only the story of that
    // date.
    virtual engine::RoutineOf<bool> DownloadAssetBundles(DateTime) { co_return true; }
    // Reloads the data and texts that were read from the content before the patch.
    virtual engine::RoutineOf<bool> PostProcess();

    virtual std::string GetForeignPath() const { return {}; }  // the address or folder of the packages
    virtual std::filesystem::path GetLocalFilePath(std::string_view fileName) const;

protected:
    template <class... Parameters, class... Values>
    void TellViews(void (IPatchView::*operation)(Parameters...), const Values&... values) {
        for (IPatchView* view : std::vector(m_views)) (view->*operation)(values...);
    }
    void Mount();  // makes the bundles available as content, and drops the list of packages
    // Shows an urgent message and waits until the player has closed it.
    static engine::Routine Tell(LocalizedText title, LocalizedText text);
    static engine::Routine TellErrorAndRestart();  // for errors after which the patch can't go on

    std::optional<AssetBundleList> m_assetBundleList;
    AssetBundleListInfo m_bundleListInfo;

private:
    std::vector<IPatchView*> m_views;
};
