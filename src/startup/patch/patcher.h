// The patch panel of the scene "Login": runs the patch, shows how far it is, and then leads to the login.
//
//     <use template="Prefabs/GUIPrefabs/Patcher"/>        in the scene
//     Patcher::showLoginUI = …;                           once, by the start-up graph
//     Patcher::instance()->RequestPatchResourceInfo();
#pragma once

#include "engine/widgets/sprite.h"
#include "startup/patch/patch_processor.h"
#include "ui/ui_label_localized.h"

class Patcher : public engine::Component, public IPatchView {
public:
    static void Describe(engine::ComponentClass& type);
    static Patcher* instance() { return ms_instance; }

    // A full patch. Asked for again, it begins anew.
    void RequestPatchResourceInfo();
    // The publisher's banner, which follows the patch, has gone.
    static void BannerClosed();
    static inline engine::Callback<void()> showLoginUI;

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
    engine::Routine StartPatch(DateTime eventScriptDate);
    void ShowShare(double share);

    static inline engine::Ref<Patcher> ms_instance;
    bool m_isClosed = false;
    engine::Ref<engine::Object> m_panel;  // what is to be seen while the patch runs
    engine::Ref<UILabelLocalized> m_progressBarText, m_downloadProgressCountText, m_downloadPct;
    engine::Ref<engine::Sprite> m_progressBarUI;
};
