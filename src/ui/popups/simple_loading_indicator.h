// Covers the screen while content is downloaded, and tells how far it is.
#pragma once

#include "engine/objects/callback.h"
#include "ui/ui_label_localized.h"
#include "ui/zorvik_ui_modal_popup.h"

class SimpleLoadingIndicator : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    // Calls back once it is seen, so that heavy work may begin.
    static void Show(engine::Callback<void()> finishCallback = {});
    static void Hide();
    // Nothing happens while it isn't shown.
    static void UpdatePercentText(int percent);
    static void UpdateConditionLabel(LocalizedText text);  // what is going on; dots follow it

    void OnTappingOutSide() override {}
    void OnUpdate() override;

private:
    engine::Ref<UILabelLocalized> m_conditionLabel, m_percentLabel;
    LocalizedText m_conditionText;
    int m_dots = 1;
    double m_lastUpdatedTime = -1;  // real time
    bool m_isSeen = false;
    engine::Callback<void()> m_finishCallback;
};
