/*
 * Collects the ZorvikButtons below it, listens to their clicks and keeps one of them selected.
 * Taps and both SelectTab variants meet in Select, which asks OnCheckTabChange, moves the old tab
 * back and the new one out, updates the looks and finally raises OnTabChanged. The list is
 * gathered on first use and then kept; while it is empty, each call of buttons() looks again.
 */
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

#include "core/enum_field.h"

COMPONENT(ZorvikTabButtons)

void ZorvikTabButtons::Describe(engine::ComponentClass& type) {
    type.Field("tabSide", &ZorvikTabButtons::tabSide);
    type.Field("offset", &ZorvikTabButtons::offset);
    type.Field("includeInactive", &ZorvikTabButtons::includeInactive);
}

const std::vector<engine::Ref<ZorvikButton>>& ZorvikTabButtons::buttons() {
    if (m_buttons.empty()) Collect(includeInactive);
    return m_buttons;
}

void ZorvikTabButtons::ForceInitializeButtons() { Collect(true); }

void ZorvikTabButtons::Collect(bool withInactive) {
    const engine::Event<ZorvikButton&>::Handler select{this, &ZorvikTabButtons::Select};
    // The old handlers go first, so that a button found again isn't listened to twice.
    for (ZorvikButton* const button : m_buttons)
        if (button) button->OnButtonClicked.Remove(select);
    m_buttons.clear();
    for (ZorvikButton* const button : object().GetAllInChildren<ZorvikButton>(withInactive)) {
        m_buttons.emplace_back(button);
        button->OnButtonClicked.Add(select);
    }
}

ZorvikButton* ZorvikTabButtons::GetButton(std::string_view buttonName) {
    for (ZorvikButton* const button : buttons())
        if (button && button->object().name() == buttonName) return button;
    return nullptr;
}

void ZorvikTabButtons::SelectTab(std::string_view buttonName) {
    if (ZorvikButton* const button = GetButton(buttonName)) Select(*button);
}

void ZorvikTabButtons::SelectTab(int index) {
    // A negative index becomes a huge unsigned number and so fails the size check as well.
    const auto at = static_cast<std::size_t>(index);
    if (at < buttons().size() && m_buttons[at]) Select(*m_buttons[at]);
}

void ZorvikTabButtons::Select(ZorvikButton& button) {
    if (OnCheckTabChange && !OnCheckTabChange(button)) return;
    if (m_selected == &button && !CanSelectRepeatedly) return;
    // The old tab goes back before the new one moves out, so selecting the same tab again leaves
    // it in place: -offset, then +offset.
    if (m_selected) Move(*m_selected, -offset);
    Move(button, offset);
    m_selected = &button;
    for (ZorvikButton* const each : m_buttons)
        if (each) each->UpdateButtonUI(each == &button);
    OnTabChanged.Raise(button);
}

void ZorvikTabButtons::Move(ZorvikButton& button, float distance) const {
    // In the order of Side: UP, DOWN, LEFT, RIGHT.
    constexpr engine::Vec2 ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
    engine::Object& tab = button.object();
    tab.SetLocalPosition(tab.localPosition() + ways[ToInt(tabSide)] * distance);
}

void ZorvikTabButtons::SetActiveButtons(bool active) {
    for (ZorvikButton* const button : buttons())
        if (button) button->SetEnabled(active);
    // This raises OnTabChanged only with CanSelectRepeatedly; otherwise Select returns early for
    // the tab already selected.
    if (active && m_selected) Select(*m_selected);
}

void ZorvikTabButtons::SetActiveButton(std::string_view buttonName, bool active) {
    for (ZorvikButton* const button : buttons())
        if (button && button->object().name() == buttonName) button->SetEnabled(active);
    if (active && m_selected) Select(*m_selected);
}

bool ZorvikTabButtons::isInactivedAll() {
    // Also true when there are no buttons.
    return std::ranges::none_of(buttons(),
                                [](ZorvikButton* button) { return button && button->IsEnabled(); });
}
