/*
 * A panel that both starts the patch and is one of its views. RequestPatchResourceInfo walks
 * through the processor's steps in order, and meanwhile the processor calls back into the Progress
 * methods. The widgets are optional: each is tested before use.
 */
#include "patch/patcher.h"

#include "core/resource_manager.h"
#include "core/rounding.h"
#include "net/plugin_manager.h"

COMPONENT(Patcher)

void Patcher::Describe(engine::ComponentClass& type) {
    type.Field("m_panel", &Patcher::m_panel);
    type.Field("m_progressBarText", &Patcher::m_progressBarText);
    type.Field("m_progressBarUI", &Patcher::m_progressBarUI);
    type.Field("m_downloadProgressCountText", &Patcher::m_downloadProgressCountText);
    type.Field("m_downloadPct", &Patcher::m_downloadPct);
}

void Patcher::OnCreated() {
    ms_instance = this;
    ResourceManager::instance().patchProcessor().RegisterView(*this);
}

void Patcher::OnDestroyed() {
    // The processor keeps a plain pointer to this view, so the view must be withdrawn before it
    // goes.
    if (ResourceManager::HasInstance()) ResourceManager::instance().patchProcessor().UnregisterView(*this);
}

engine::RoutineOf<bool> Patcher::RequestPatchResourceInfo() {
    // PostProcess waits for this flag, and a value left from an earlier run would end that wait at
    // once.
    m_isClosed = false;
    if (m_panel) m_panel->SetActive(true);
    BasePatchProcessor& processor = ResourceManager::instance().patchProcessor();
    co_await processor.WaitReceivingAssetBundleList();
    if (!co_await processor.BuildAssetBundleList()) co_return false;
    if (!co_await processor.DownloadAssetBundles(DateTime::MaxValue)) co_return false;
    if (!co_await processor.PostProcess()) co_return false;
    co_await PluginManager::ShowBanner(PluginManager::GetGroupCodeByNationOS);
    // SetActive of this view does nothing, so the panel is hidden here, after the banner.
    if (m_panel) m_panel->SetActive(false);
    co_return true;
}

void Patcher::ProgressTitle(const LocalizedText& progress) {
    if (m_progressBarText) m_progressBarText->SetContext(progress);
}

void Patcher::ProgressBar(float progress) {
    if (m_progressBarUI) m_progressBarUI->fillAmount = progress;
}

void Patcher::ShowShare(double share) {
    ProgressBar(static_cast<float>(share));
    // The percentage is cut, not rounded: a share of 0.996 shows 99%.
    if (m_downloadPct) m_downloadPct->SetContext({"{0}%", TruncToInt(static_cast<float>(share) * 100)});
}

void Patcher::ProgressBytes(std::int64_t downloaded, std::int64_t total) {
    // Clamping keeps the share at 1 or below when more arrives than was announced.
    downloaded = std::min(downloaded, total);
    if (m_downloadProgressCountText) m_downloadProgressCountText->SetContext(BytesText(downloaded, total));
    // A total of 0 counts as no progress, which avoids a division by zero; 150 of 200 bytes give
    // 0.75.
    ShowShare(total == 0 ? 0 : static_cast<double>(downloaded) / static_cast<double>(total));
}

void Patcher::DecompressCount(int count, int totalCount) {
    if (m_downloadProgressCountText)
        m_downloadProgressCountText->SetContext({"( {0} / {1} )", count, totalCount});
    ShowShare(totalCount == 0 ? 0 : static_cast<double>(count) / totalCount);
}
