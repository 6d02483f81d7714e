// The patch panel of the scene "Login" runs the patch and shows its progress.
//
//     <use template="Prefabs/GUIPrefabs/Patcher"/>        in the scene
//     if (!co_await Patcher::instance()->RequestPatchResourceInfo()) co_return;
#pragma once

#include "engine/widgets/sprite.h"
#include "patch/patch_processor.h"
#include "ui/ui_label_localized.h"

class Patcher : public engine::Component, public IPatchView {
public:
    static void Describe(engine::ComponentClass& type);
    static Patcher* instance() { return ms_instance; }

    // Runs a full patch and then shows the publisher's banner. Returns false when the client can't go on,
    // which the player has been told.
    engine::RoutineOf<bool> RequestPatchResourceInfo();

    void OnCreated() override;
    void OnDestroyed() override;

    void ProgressTitle(const LocalizedText& progress) override;
    void ProgressBar(float progress) override;
    void ProgressBytes(std::int64_t downloaded, std::int64_t total) override;
    void DecompressCount(int count, int totalCount) override;
    void SetActive(bool) override {}
    void Finish() override { m_isClosed = true; }
    bool IsClosed() const override { return m_isClosed; }

private:
    void ShowShare(double share);

    static inline engine::Ref<Patcher> ms_instance;
    bool m_isClosed = false;
    engine::Ref<engine::Object> m_panel;  // visible while the patch runs
    engine::Ref<UILabelLocalized> m_progressBarText, m_downloadProgressCountText, m_downloadPct;
    engine::Ref<engine::Sprite> m_progressBarUI;
};
