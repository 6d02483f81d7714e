/*
 * Fills the row of three buttons in a template that it shares with the four-button popup, and
 * shows that row when the popup opens. Each of the two choices switches between a layout with a
 * price and one without. The slider then rewrites both prices as the quantity changes, so the
 * buttons should have been given prices first.
 */
#include "ui/popups/panel_popup_3buttons.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(PanelPopup3Buttons)

void PanelPopup3Buttons::Describe(engine::ComponentClass& type) {
    PanelPopupBase::Describe(type);
    type.Operation("ClickBtn1", &PanelPopup3Buttons::ClickBtn1);
    type.Operation("ClickBtn2", &PanelPopup3Buttons::ClickBtn2);
    type.Operation("ClickBtn3", &PanelPopup3Buttons::ClickBtn3);
}

PanelPopup3Buttons* PanelPopup3Buttons::CreateInstance() {
    engine::Object* const object = Util::InstantiateOnUIRoot(PrefabsLib::m_common_popupBtn4());
    return object ? object->Add<PanelPopup3Buttons>() : nullptr;
}

void PanelPopup3Buttons::ShowPanelImpl() {
    // The shared template holds several rows, so this one must be chosen. It comes before the base
    // call, which runs onSetContext on a popup whose row is then already in place.
    ShowRow("3btn");
    PanelPopupBase::ShowPanelImpl();
}

void PanelPopup3Buttons::SetButton(std::string_view name, LocalizedText text, const Price* price) {
    const engine::Object* const button = Part("3btn/" + std::string(name));
    if (!button) return;
    engine::Object* const icon = button->Find("Icon");
    // A null price means a plain button: the icon and its label give way to LabelOnly. The text
    // goes to whichever label is visible, so a button can change between the two forms at any
    // time.
    for (engine::Object* const part : {icon, button->Find("Label")}) Util::SetObjectVisible(part, price);
    Util::SetObjectVisible(button->Find("LabelOnly"), !price);
    Util::SetUILabel(button->Find(price ? "Label" : "LabelOnly"), std::move(text));
    if (price) price->Show(icon);
}

void PanelPopup3Buttons::SetEnableBtn2(bool enable) const {
    Util::SetButtonEnable(Part("3btn/btn_2"), enable);
}
void PanelPopup3Buttons::SetEnableBtn3(bool enable) const {
    Util::SetButtonEnable(Part("3btn/btn_3"), enable);
}

void PanelPopup3Buttons::SetCenterItemResource(int itemId, int amount) {
    const engine::Object* const goods = ShowCenter("Center_1/Goods");
    const Item* const item = Rows<Item>()[itemId];
    // An unknown item leaves the icon and the text as they were, though the frame is already
    // visible.
    if (!goods || !item) return;
    if (auto* const icon = goods->GetInChildren<ItemUI>(true)) icon->SetItem(itemId);
    Util::SetUILabel(goods->Find("Value"), {"{0} x {1}", item->name, amount});
}

void PanelPopup3Buttons::SetSlider(QuantitySlider::Range range, UnitPrice second, UnitPrice third,
                                   LocalizedText text) {
    SetLabel1(std::move(text));
    ShowSlider(range, {this, [=, this](int quantity) {
                           const auto show = [&](std::string_view label, UnitPrice price) {
                               // Each button has its own price and limit. For 5 pieces, a price of
                               // 200 with a limit of 900 gives 1000, which is above it, while a
                               // price of 3 with a limit of 20 gives 15, which is within. The
                               // product is in 64 bits, so it can't overflow.
                               const std::int64_t cost = std::int64_t{quantity} * price.each;
                               Util::SetAmount(Part(label), cost, cost <= price.limit);
                           };
                           show("3btn/btn_2/Icon/Label", second);
                           show("3btn/btn_3/Icon/Label", third);
                       }});
}
