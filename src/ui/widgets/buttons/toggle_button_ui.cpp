/*
 * Keeps the state and the two children in step: SetIsOn, which the template's field also goes
 * through, changes them silently, whereas a tap flips the state and then tells OnClickHandler.
 */
#include "ui/widgets/buttons/toggle_button_ui.h"

#include "core/looks/sounds_lib.h"
#include "ui/widget_util.h"

COMPONENT(ToggleButtonUI)

void ToggleButtonUI::Describe(engine::ComponentClass& type) {
    type.Field("isOn", &ToggleButtonUI::isOn, &ToggleButtonUI::SetIsOn);
    type.Operation("OnClick", &ToggleButtonUI::OnClick);
}

void ToggleButtonUI::SetIsOn(bool isOn) {
    m_isOn = isOn;
    Util::SetObjectVisible(object().Find("on"), isOn);
    Util::SetObjectVisible(object().Find("off"), !isOn);
}

void ToggleButtonUI::OnClick() {
    SetIsOn(!m_isOn);
    OnClickHandler(m_isOn);
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_btnClick());
}
