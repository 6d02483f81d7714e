// Covers the screen while content is downloaded, and tells how much is done.
#pragma once

#include "engine/objects/callback.h"
#include "ui/ui_label_localized.h"
#include "ui/zorvik_ui_modal_popup.h"

class SimpleLoadingIndicator : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    // Calls back once the indicator is seen, so that heavy work may begin.
    static void Show(engine::Callback<void()> finishCallback = {});
    static void Hide();
    // UpdatePercentText and UpdateConditionLabel do nothing while the indicator isn't shown.
    static void UpdatePercentText(int percent);
    static void UpdateConditionLabel(LocalizedText text);  // the current work, followed by dots

    void OnTappingOutSide() override {}
    void OnUpdate() override;

private:
    engine::Ref<UILabelLocalized> m_conditionLabel, m_percentLabel;
    LocalizedText m_conditionText;
    int m_dots = 1;
    double m_lastUpdatedTime = -1;  // in real time
    bool m_isSeen = false;
    engine::Callback<void()> m_finishCallback;
};
