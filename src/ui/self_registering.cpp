/*
 * Registers the parts of a screen with UIComponents once each and keeps the list of open panels,
 * so that a shortcut can close them together.
 */
#include "ui/self_registering.h"

#include "engine/widgets/button.h"
#include "ui/ui_components.h"

COMPONENT(ButtonSelfRegister2UIComponentsBehaviour)  // for buttons that only need to be shown and hidden

using Panel = PanelSelfRegister2UIComponentsBehaviour;

// open panels, in the order in which they were opened
static std::vector<engine::Ref<Panel>> curVisiblePanels;

void SelfRegister2UIComponentsBehaviour::OnAwake(bool awake) {
    if (awake && !std::exchange(m_isRegistered, true)) UIComponents::instance().Register(object());
}

void SelfRegister2UIComponentsBehaviour::SetEnable(bool enable) {
    engine::Button* const button = object().Get<engine::Button>();
    if (!object().IsActiveSelf() || !button) return;
    button->SetEnabled(enable);
    constexpr engine::Color white, grey{0.5f, 0.5f, 0.5f, 1};
    button->SetColor(engine::Button::State::normal, enable ? white : grey);
}

static bool IsVisible(const Panel* panel) {
    // The null check keeps a null argument from matching a reference whose panel is gone.
    return std::ranges::any_of(curVisiblePanels, [=](const auto& open) { return panel && open == panel; });
}

void Panel::ShowPanel() {
    // An override has to call this, or shortcuts will not find the panel.
    if (!IsVisible(this)) curVisiblePanels.emplace_back(this);
}

void Panel::ClosePanel() {
    // Also drops references to panels that no longer exist.
    std::erase_if(curVisiblePanels, [this](const auto& open) { return !open || open == this; });
}

void Panel::CloseAllPanelByShortcut() {
    // Goes through a copy, since ClosePanel erases from the list. Closing one panel may close
    // others, so each is checked again.
    for (const engine::Ref<Panel>& panel : std::vector(curVisiblePanels))
        if (IsVisible(panel)) panel->ClosePanelByShortcut();
}

void ButtonSelfRegister2UIComponentsBehaviour::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &ButtonSelfRegister2UIComponentsBehaviour::OnClick);
}
