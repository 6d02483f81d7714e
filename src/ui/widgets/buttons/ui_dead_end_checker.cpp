/*
 * Swaps the button's colours for its disabled one and sets a handler for refused taps, then undoes
 * both when dimming ends.
 */
#include "ui/widgets/buttons/ui_dead_end_checker.h"

#include "ui/popups/panel_popup_center_text.h"

COMPONENT(UIDeadEndChecker)

using engine::Button;

static constexpr Button::State states[] = {Button::State::normal, Button::State::hover,
                                           Button::State::pressed};

void UIDeadEndChecker::SetDimmed(bool dimmed, LocalizedText notice) {
    // Stored before the early return, so that a button already dimmed can get a new notice.
    m_notice = std::move(notice);
    Button* const button = object().Get<Button>();
    // A second dimming in a row must stop here, or it would save the dimmed colours as the
    // button's own.
    if (!button || dimmed == std::exchange(m_dimmed, dimmed)) return;
    button->refused = dimmed ? engine::Callback<void()>(this, &UIDeadEndChecker::TellWhy) : nullptr;
    for (std::size_t i = 0; i < std::size(states); ++i) {
        if (dimmed) m_colors[i] = button->color(states[i]);
        button->SetColor(states[i], dimmed ? button->color(Button::State::disabled) : m_colors[i]);
    }
}

void UIDeadEndChecker::TellWhy() {
    if (!m_notice.IsEmpty()) PanelPopupCenterText::Show(m_notice, 2);
}
