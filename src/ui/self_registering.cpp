#include "ui/self_registering.h"

#include "engine/widgets/button.h"
#include "ui/ui_components.h"

namespace {

std::vector<PanelSelfRegister2UIComponentsBehaviour*> visiblePanels;

}  // namespace

void SelfRegister2UIComponentsBehaviour::OnCreated() { UIComponents::instance().Register(object()); }

void SelfRegister2UIComponentsBehaviour::OnDestroyed() {
    if (UIComponents::hasInstance()) UIComponents::instance().Unregister(object());
}

void SelfRegister2UIComponentsBehaviour::SetEnable(bool enable) {
    engine::Button* const button = object().Get<engine::Button>();
    if (!object().IsActiveSelf() || !button) return;
    button->SetEnabled(enable);
    constexpr engine::Color white, grey{0.5f, 0.5f, 0.5f, 1};
    button->SetColor(engine::Button::State::normal, enable ? white : grey);
}

void PanelSelfRegister2UIComponentsBehaviour::OnDestroyed() {
    SelfRegister2UIComponentsBehaviour::OnDestroyed();
    std::erase(visiblePanels, this);
}

void PanelSelfRegister2UIComponentsBehaviour::ShowPanel() {
    if (std::ranges::find(visiblePanels, this) == visiblePanels.end()) visiblePanels.push_back(this);
}

void PanelSelfRegister2UIComponentsBehaviour::ClosePanel() { std::erase(visiblePanels, this); }

const std::vector<PanelSelfRegister2UIComponentsBehaviour*>&
PanelSelfRegister2UIComponentsBehaviour::curVisiblePanels() {
    return visiblePanels;
}

void PanelSelfRegister2UIComponentsBehaviour::CloseAllPanelByShortcut() {
    for (std::size_t left = visiblePanels.size(); left > 0 && !visiblePanels.empty(); --left)
        visiblePanels.front()->ClosePanelByShortcut();
}

void ButtonSelfRegister2UIComponentsBehaviour::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &ButtonSelfRegister2UIComponentsBehaviour::OnClick);
}
