// Brings the downloaded content up to date with the server's list. There is one processor for each run:
//
//     BasePatchProcessor& processor = ResourceManager::instance().patchProcessor();
//     co_await processor.WaitReceivingAssetBundleList();
//     if (!co_await processor.BuildAssetBundleList()) co_return;
//     if (!co_await processor.DownloadAssetBundles(DateTime::MaxValue)) co_return;
//     if (!co_await processor.PostProcess()) co_return;
//
// A step that answers false has told the player why the patch ends there: the client quits or starts again.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"
#include "patch/asset_bundle_list.h"

// Shows how far the patch is.
class IPatchView {
public:
    virtual void ProgressTitle(const LocalizedText& progress) = 0;
    virtual void ProgressBar(float progress) = 0;  // 0 to 1
    virtual void ProgressBytes(std::int64_t downloaded, std::int64_t total) = 0;
    virtual void DecompressCount(int count, int totalCount) = 0;  // packages unpacked
    virtual void SetActive(bool active) = 0;                      // a download that takes long
    virtual void Finish() = 0;
    virtual bool IsClosed() const = 0;  // since then: the way may go on

protected:
    static LocalizedText BytesText(std::int64_t downloaded, std::int64_t total);
    ~IPatchView() = default;
};

// By itself it leaves the client with its packaged content.
class BasePatchProcessor : public engine::Living {
public:
    virtual ~BasePatchProcessor() = default;

    // Where the list is; none until the server has told.
    const AssetBundleList* assetBundleList() const {
        return m_assetBundleList ? &*m_assetBundleList : nullptr;
    }
    void SetAssetBundleList(const JsonObject& json);
    // By it the game server knows what the client was patched with.
    std::string GetAssetBundlePassword() const {
        return m_assetBundleList ? m_assetBundleList->password : "";
    }
    const AssetBundleListInfo& GetBundleListInfo() const { return m_bundleListInfo; }
    std::string GetAssetBundleVersion() const { return std::to_string(m_bundleListInfo.buildVersion); }

    // Each once, until it is taken out.
    void RegisterView(IPatchView& view);
    void UnregisterView(IPatchView& view) { std::erase(m_views, &view); }

    virtual engine::Routine WaitReceivingAssetBundleList() { co_return; }
    virtual engine::RoutineOf<bool> BuildAssetBundleList() { co_return true; }
    // The greatest date stands for all that the device lacks; any other for the story of that date.
    virtual engine::RoutineOf<bool> DownloadAssetBundles(DateTime) { co_return true; }
    // Reads again what was read from the content before.
    virtual engine::RoutineOf<bool> PostProcess();

    virtual std::string GetForeignPath() const { return {}; }  // where packages are
    virtual std::filesystem::path GetLocalFilePath(std::string_view fileName) const;

protected:
    template <class... Parameters, class... Values>
    void TellViews(void (IPatchView::*operation)(Parameters...), const Values&... values) {
        for (IPatchView* view : std::vector(m_views)) (view->*operation)(values...);
    }
    void Mount();  // the list, whose packages are not needed afterwards
    // An urgent message; goes on when the player has closed it.
    static engine::Routine Tell(LocalizedText title, LocalizedText text);
    static engine::Routine TellErrorAndRestart();  // there is no other way on

    std::optional<AssetBundleList> m_assetBundleList;
    AssetBundleListInfo m_bundleListInfo;

private:
    std::vector<IPatchView*> m_views;
};
