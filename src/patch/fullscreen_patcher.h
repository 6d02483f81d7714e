// The view for downloads that take long: a comic to leaf through. Its pages are loaded from the delivery
// network, one ahead. After the patch the player goes on with the start button.
#pragma once

#include "engine/drawing/texture.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/sprite.h"
#include "patch/patch_processor.h"
#include "ui/ui_label_localized.h"

class PanelPopup2Buttons;

class FullscreenPatcher : public engine::Component, public IPatchView {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void OnDestroyed() override;

    void ProgressTitle(const LocalizedText& progress) override;
    void ProgressBar(float progress) override;
    void ProgressBytes(std::int64_t downloaded, std::int64_t total) override;
    void DecompressCount(int count, int totalCount) override;
    void SetActive(bool active) override;
    void Finish() override;
    bool IsClosed() const override { return m_isClosed; }

private:
    engine::Routine ShowComic();
    engine::Routine ShowPage(int index);
    // Downloads an address once, and returns the kept content afterwards.
    engine::RoutineOf<std::string> Open(std::string url);
    std::string PageUrl(int index) const;
    void Turn(int pages);
    void OnClickNext() { Turn(1); }
    void OnClickPrev() { Turn(-1); }
    void OnClose() { m_isClosed = true; }

    bool m_isClosed = false;
    int m_index = 0;
    std::vector<std::string> m_comicBookNameList;
    std::map<std::string, std::string> m_opened;  // address to content
    std::shared_ptr<engine::Texture> m_texture;
    engine::RoutineHandle m_comic, m_page;
    engine::Ref<PanelPopup2Buttons> m_retryPopup;  // tells the player about a bad connection

    engine::Ref<engine::Object> m_screen, m_loadingIndicator, m_leftButton, m_rightButton, m_progressBar,
        m_startButton;
    engine::Ref<engine::TextureView> m_image;
    engine::Ref<UILabelLocalized> m_pageLabel, m_progressBarText, m_downloadProgressCountText;
    engine::Ref<engine::ProgressBar> m_progressBarUI;
};
