/*
 * Shows the row of four buttons in the template it shares with the three-button popup. Callers set
 * up each button by its number and add handlers, then show the popup; a click reaches the handlers
 * through Press.
 */
#include "ui/popups/panel_popup_4buttons.h"

#include "core/looks/prefabs_lib.h"
#include "engine/widgets/button.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PanelPopup4Buttons)

void PanelPopup4Buttons::Describe(engine::ComponentClass& type) {
    PanelPopupBase::Describe(type);
    type.Operation("ClickBtn1", &PanelPopup4Buttons::ClickBtn1);
    type.Operation("ClickBtn2", &PanelPopup4Buttons::ClickBtn2);
    type.Operation("ClickBtn3", &PanelPopup4Buttons::ClickBtn3);
    type.Operation("ClickBtn4", &PanelPopup4Buttons::ClickBtn4);
}

PanelPopup4Buttons* PanelPopup4Buttons::CreateInstance() {
    engine::Object* const object = Util::InstantiateOnUIRoot(PrefabsLib::m_common_popupBtn4());
    return object ? object->Add<PanelPopup4Buttons>() : nullptr;
}

void PanelPopup4Buttons::ShowPanelImpl() {
    ShowRow("4btn");
    // Judged by the text in the label, so a title set before the popup is shown is kept, and just
    // an empty one gets this default.
    if (title().empty()) SetTitle("확인");
    PanelPopupBase::ShowPanelImpl();
}

void PanelPopup4Buttons::SetButton(int number, LocalizedText text, engine::Color color,
                                   bool isEnabled) const {
    // The number becomes part of the button's name, so one without a matching button changes
    // nothing.
    engine::Object* const object = Part("4btn/btn_" + std::to_string(number));
    auto* const button = object ? object->Get<engine::Button>() : nullptr;
    if (!button) return;
    // A state other than these three keeps the template's colour.
    for (const auto state :
         {engine::Button::State::normal, engine::Button::State::hover, engine::Button::State::pressed})
        button->SetColor(state, color);
    button->SetEnabled(isEnabled);
    Util::SetUILabel(object->Find("Label"), std::move(text));
}
