/*
 * Keeps a single loading popup and drives its percentage and its text with moving dots. The static
 * calls work on one shared indicator, and the updating ones do nothing when none is open. OnUpdate
 * runs the finish callback and redraws the text.
 */
#include "ui/popups/simple_loading_indicator.h"

#include "core/looks/prefabs_lib.h"
#include "engine/application.h"
#include "ui/construction.h"

COMPONENT(SimpleLoadingIndicator)

static engine::Ref<SimpleLoadingIndicator> indicator;

void SimpleLoadingIndicator::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("conditionLabel", &SimpleLoadingIndicator::m_conditionLabel);
    type.Field("percentLabel", &SimpleLoadingIndicator::m_percentLabel);
}

void SimpleLoadingIndicator::Show(engine::Callback<void()> finishCallback) {
    if (!indicator) {
        indicator = Util::InstantiateOnUIRoot<SimpleLoadingIndicator>(
            PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/SimpleLoadingIndicator"));
        if (!indicator) return;
        indicator->ShowPanel();
    }
    // An open indicator is reused: clearing the flag makes the next OnUpdate run the new callback,
    // which replaces one that is still waiting.
    indicator->m_isSeen = false;
    indicator->m_finishCallback = std::move(finishCallback);
    UpdateConditionLabel({});
    UpdatePercentText(0);
}

void SimpleLoadingIndicator::Hide() {
    // The shared reference is emptied first, so a later Show makes a new popup instead of reusing
    // the closing one.
    if (SimpleLoadingIndicator* const shown = std::exchange(indicator, nullptr)) shown->ClosePanel();
}

void SimpleLoadingIndicator::UpdatePercentText(int percent) {
    if (indicator && indicator->m_percentLabel) indicator->m_percentLabel->SetContext({"{0}%", percent});
}

void SimpleLoadingIndicator::UpdateConditionLabel(LocalizedText text) {
    if (indicator) indicator->m_conditionText = std::move(text);
}

void SimpleLoadingIndicator::OnUpdate() {
    if (std::exchange(m_isSeen, true)) engine::TakeAndCall(m_finishCallback);
    const double now = engine::Application::instance().time().sinceStart;
    if (!m_conditionLabel || now - m_lastUpdatedTime < 0.5) return;
    m_lastUpdatedTime = now;
    // The count goes 1, 2, 3 and back to 1, a step each half second or slower.
    m_dots = m_dots % 3 + 1;
    m_conditionLabel->SetContext(m_conditionText);
    if (!m_conditionText.IsEmpty())
        m_conditionLabel->Append(std::string(static_cast<std::size_t>(m_dots), '.'));
}
