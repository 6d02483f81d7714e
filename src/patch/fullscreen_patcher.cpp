/*
 * Shows the progress of a patch together with a comic that the player can leaf through meanwhile.
 * The view registers itself with the patch processor and receives titles, bytes and counts.
 * SetActive starts ShowComic, which loads the list of pages and starts ShowPage as a second
 * routine; both get their data from Open, which keeps the answers in m_opened. Finish closes the
 * view at once when no comic is visible, and otherwise offers the start button.
 */
#include "patch/fullscreen_patcher.h"

#include "core/battle/random_generater.h"
#include "core/build.h"
#include "core/resource_manager.h"
#include "engine/application.h"
#include "engine/drawing/text.h"
#include "engine/web/web.h"
#include "net/server_setting.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

COMPONENT(FullscreenPatcher)

void FullscreenPatcher::Describe(engine::ComponentClass& type) {
    type.Field("screen", &FullscreenPatcher::m_screen);
    type.Field("image", &FullscreenPatcher::m_image);
    type.Field("loadingIndicator", &FullscreenPatcher::m_loadingIndicator);
    type.Field("leftButton", &FullscreenPatcher::m_leftButton);
    type.Field("rightButton", &FullscreenPatcher::m_rightButton);
    type.Field("page", &FullscreenPatcher::m_pageLabel);
    type.Field("progressBar", &FullscreenPatcher::m_progressBar);
    type.Field("startButton", &FullscreenPatcher::m_startButton);
    type.Field("m_progressBarText", &FullscreenPatcher::m_progressBarText);
    type.Field("m_progressBarUI", &FullscreenPatcher::m_progressBarUI);
    type.Field("m_downloadProgressCountText", &FullscreenPatcher::m_downloadProgressCountText);
    type.Operation("OnClose", &FullscreenPatcher::OnClose);
    type.Operation("OnClickNext", &FullscreenPatcher::OnClickNext);
    type.Operation("OnClickPrev", &FullscreenPatcher::OnClickPrev);
}

void FullscreenPatcher::OnCreated() { ResourceManager::instance().patchProcessor().RegisterView(*this); }
void FullscreenPatcher::OnDestroyed() {
    if (ResourceManager::HasInstance()) ResourceManager::instance().patchProcessor().UnregisterView(*this);
}

// ---- Progress

void FullscreenPatcher::ProgressTitle(const LocalizedText& progress) {
    if (m_progressBarText) m_progressBarText->SetContext(progress);
}
void FullscreenPatcher::ProgressBar(float progress) {
    if (m_progressBarUI) m_progressBarUI->SetValue(progress);
}
void FullscreenPatcher::ProgressBytes(std::int64_t downloaded, std::int64_t total) {
    // More bytes than the total, say 120 of 100, are shown as 100 of 100 with a full bar. A total
    // of zero gives an empty bar instead of a division by zero.
    downloaded = std::min(downloaded, total);
    if (m_downloadProgressCountText) m_downloadProgressCountText->SetContext(BytesText(downloaded, total));
    ProgressBar(total == 0 ? 0 : static_cast<float>(downloaded) / static_cast<float>(total));
}
void FullscreenPatcher::DecompressCount(int count, int totalCount) {
    if (m_downloadProgressCountText)
        m_downloadProgressCountText->SetContext({"( {0} / {1} )", count, totalCount});
    ProgressBar(totalCount == 0 ? 0 : static_cast<float>(count) / static_cast<float>(totalCount));
}

void FullscreenPatcher::SetActive(bool active) {
    // ShowPage runs apart from ShowComic, so both have to be stopped before a new start. The
    // screen isn't shown here yet: ShowComic does that when the first picture is there.
    m_comic.Stop();
    m_page.Stop();
    if (PanelPopup2Buttons* const popup = std::exchange(m_retryPopup, nullptr)) popup->ClosePanel();
    if (active)
        m_comic = StartRoutine(ShowComic());
    else if (m_screen)
        m_screen->SetActive(false);
}

void FullscreenPatcher::Finish() {
    if (!m_screen || !m_screen->IsActive()) {
        SetActive(false);  // stops the comic, whose first page would hide the login
        m_isClosed = true;
        return;
    }
    m_progressBar->SetActive(false);
    m_startButton->SetActive(true);
}

// ---- The comic

static std::string ComicUrl() {
    return ServerSetting::instance().CDN_URL + "/comic/" + text::ToLower(EnumName(Util::GetCountryCode())) +
           '/';
}
std::string FullscreenPatcher::PageUrl(int index) const {
    return ComicUrl() + m_comicBookNameList[static_cast<std::size_t>(index)];
}

engine::Routine FullscreenPatcher::ShowComic() {
    const AssetBundleList* const list = ResourceManager::instance().patchProcessor().assetBundleList();
    if (!list || !m_screen) co_return;
    // The random number changes the address from one request to the next, so a cache doesn't
    // answer with an old list of pages.
    const std::string names =
        co_await Open(ComicUrl() + list->comicBookNameList + "?p=" + std::to_string(RandomGenerater::Next()));
    m_comicBookNameList.clear();
    for (const std::string_view line : text::Split(names, '\n'))
        if (const std::string_view name = text::Trim(line); !name.empty())
            m_comicBookNameList.emplace_back(name);
    // The list is empty when the server answers 404, which Open turns into empty text. ShowPage
    // also needs at least one page, since it divides by the count.
    if (m_comicBookNameList.empty()) co_return;
    m_page = StartRoutine(ShowPage(0));
    // Doesn't wait for the end of ShowPage, which goes on to load the second page. If that routine
    // ends without a picture, the screen stays hidden.
    co_await engine::While([this] { return m_page.IsRunning() && !m_texture; });
    m_screen->SetActive(m_texture != nullptr);
}

void FullscreenPatcher::Turn(int pages) {
    // Otherwise the old page could still put its picture over the new one.
    m_page.Stop();
    // The page that was stopped may have been loading the next one.
    if (m_loadingIndicator) m_loadingIndicator->SetActive(false);
    m_page = StartRoutine(ShowPage(m_index + pages));
}

engine::Routine FullscreenPatcher::ShowPage(int index) {
    const int count = static_cast<int>(m_comicBookNameList.size());
    // Wraps around at both ends: with 5 pages, -1 gives 4 and 5 gives 0.
    m_index = index < 0 ? count - 1 : index % count;
    const auto picture = engine::Pixels::Decode(co_await Open(PageUrl(m_index)));
    // One texture serves all pages, and its creation is the sign ShowComic waits for. When a
    // picture can't be decoded, the one before stays.
    if (picture) {
        if (!m_texture) m_texture = std::make_shared<engine::Texture>(engine::Pixels());
        m_texture->Update(std::move(*picture));
        m_image->SetTexture(m_texture);
    }
    m_pageLabel->SetContext({"( {0} / {1} )", m_index + 1, count});
    // The left button leads from the first page to the last one, once all pages are loaded.
    m_leftButton->SetActive(m_index != 0 || static_cast<int>(m_opened.size()) >= count);
    const bool isLast = m_index == count - 1;
    // The button waits for the next page to be loaded; on the last page, from where it leads to
    // the first, it is shown at once.
    m_rightButton->SetActive(isLast || m_opened.contains(PageUrl(m_index + 1)));
    if (isLast) co_return;
    co_await Open(PageUrl(m_index + 1));
    m_rightButton->SetActive(true);
}

engine::RoutineOf<std::string> FullscreenPatcher::Open(std::string url) {
    struct Call : engine::WebCall {
        ~Call() { Abort(); }
    };
    constexpr double patience = 15;  // in seconds, without a new byte
    if (const auto opened = m_opened.find(url); opened != m_opened.end()) co_return opened->second;
    if (m_loadingIndicator) m_loadingIndicator->SetActive(true);
    const engine::Time& time = engine::Application::instance().time();
    for (int failures = 1;; ++failures) {
        const Call call{engine::Application::instance().web().Send({.url = url})};
        std::uint64_t received = 0;
        for (double movedAt = time.sinceStart; !call.IsDone() && time.sinceStart - movedAt < patience;) {
            // exchange returns the count of the frame before, so movedAt is renewed when bytes
            // have come in.
            if (std::exchange(received, call.received()) != call.received()) movedAt = time.sinceStart;
            co_await engine::NextFrame();
        }
        // A 404 is a final answer and is kept as empty text, so the address isn't asked again.
        // Other failures lead to another try, without a limit.
        const bool isAnswered = call.IsDone() && (call.answer().result == engine::WebResult::ok ||
                                                  call.answer().status == 404);  // 404: there is no comic
        if (isAnswered) {
            if (m_loadingIndicator) m_loadingIndicator->SetActive(false);
            co_return m_opened[url] = call.answer().status == 404 ? "" : std::move(call.answer().body);
        }
        if (failures % 3 == 0) {
            m_retryPopup = PanelPopup1BtnConfirm::ShowUrgentPopup(
                "네트워크 상태 확인", "접속 상태가 불안정합니다.\n접속을 재시도 합니다.", nullptr);
            // The popup gets no function to call; the routine itself goes on when m_retryPopup is
            // null.
            co_await engine::While([this] { return m_retryPopup != nullptr; });
        }
        co_await engine::RealSeconds(2);
    }
}
