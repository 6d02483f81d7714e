/*
 * The steps of a patch that need no download: views are registered and told about progress, the
 * server's bundle list is kept, and PostProcess reloads what was read from the old content.
 * PostProcess comes last and holds the caller until the views have closed.
 */
#include "patch/patch_processor.h"

#include "core/looks/filter_manager.h"
#include "core/resource_manager.h"
#include "core/restart.h"
#include "core/texts/localization.h"
#include "data/permanent_data.h"
#include "engine/drawing/font.h"
#include "patch/patcher_util.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

// A megabyte is 1048576 bytes here, and at most one decimal is shown: 1572864 bytes give 1.5 MB.
LocalizedText IPatchView::BytesText(std::int64_t downloaded, std::int64_t total) {
    constexpr float megabyte = 1 << 20;
    return {"( {0:0.#} MB / {1:0.#} MB )", static_cast<float>(downloaded) / megabyte,
            static_cast<float>(total) / megabyte};
}

void BasePatchProcessor::SetAssetBundleList(const JsonObject& json) {
    // Reading into a local list first means that an exception from Read leaves the earlier list in
    // place.
    AssetBundleList list;
    list.Read(json);
    m_assetBundleList = std::move(list);
}

void BasePatchProcessor::RegisterView(IPatchView& view) {
    if (std::ranges::find(m_views, &view) == m_views.end()) m_views.push_back(&view);
}

std::filesystem::path BasePatchProcessor::GetLocalFilePath(std::string_view fileName) const {
    return PatcherUtil::GetLocalFilePath(fileName);
}

engine::RoutineOf<bool> BasePatchProcessor::PostProcess() {
    TellViews(&IPatchView::ProgressTitle, "메타정보를 읽어오고 있습니다.");
    // The reload below runs without a pause, so the views get a frame in which to show the new
    // title.
    co_await engine::NextFrame();
    const bool isRead = engine::Guard("Patcher.PostProcess Exception", [] {
        engine::Fonts::Current().Reload();
        PermanentData::instance().Reload();
        FilterManager::LoadFilters();
        Localization::LoadExtraLocalizationCSVData();
    });
    if (!isRead) {
        co_await TellErrorAndRestart();
        co_return false;
    }
    TellViews(&IPatchView::Finish);
    // With no view registered this holds at once, so the patch doesn't wait.
    co_await engine::Until([this] { return std::ranges::all_of(m_views, &IPatchView::IsClosed); });
    TellViews(&IPatchView::SetActive, false);
    co_return true;
}

void BasePatchProcessor::Mount() {
    ResourceManager::instance().MountPatchList(m_bundleListInfo);
    m_bundleListInfo.Clear();
}

engine::Routine BasePatchProcessor::Tell(LocalizedText title, LocalizedText text) {
    co_await WaitForAnswer(PanelPopup1BtnConfirm::ShowUrgentPopup(title, text, nullptr));
}

engine::Routine BasePatchProcessor::TellErrorAndRestart() {
    co_await Tell("알림", "데이터를 로딩하는 중에 에러가 발생했습니다.\n재시작 하겠습니다.");
    Util::Restart();
}
