/*
 * Stands between a button and its actions: they are moved to m_storedActions, and OnButtonClick
 * raises them, or shows the notice while the button is dimmed.
 */
#include "ui/widgets/ui_dead_end_checker.h"

#include "engine/widgets/widget.h"
#include "ui/popups/panel_popup_center_text.h"

COMPONENT(UIDeadEndChecker)

using engine::Button;

static constexpr Button::State states[] = {Button::State::normal, Button::State::hover,
                                           Button::State::pressed};

void UIDeadEndChecker::OnEnabled() {
    Button* const button = object().Get<Button>();
    // Done just once: a second time would store OnButtonClick itself, which would then raise
    // itself without end.
    if (m_storedActions || !button) return;
    m_storedActions = std::exchange(button->clicked, {});
    button->clicked.Add({this, &UIDeadEndChecker::OnButtonClick});
}

void UIDeadEndChecker::SetDimmed(bool dimmed, LocalizedText notice) {
    m_notice = std::move(notice);
    Button* const button = object().Get<Button>();
    // A new notice counts even if the dimming stays. The colours are saved only on a change, or a
    // second dimming would save the dimmed ones.
    if (!button || dimmed == std::exchange(m_dimmed, dimmed)) return;
    for (std::size_t i = 0; i < std::size(states); ++i) {
        if (dimmed) m_colors[i] = button->color(states[i]);
        button->SetColor(states[i], dimmed ? button->color(Button::State::disabled) : m_colors[i]);
    }
}

void UIDeadEndChecker::OnButtonClick() {
    if (!m_dimmed) return m_storedActions->Raise();
    if (!m_notice.IsEmpty()) PanelPopupCenterText::Show(m_notice, 2);
}
