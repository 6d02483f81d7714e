/*
 * Shows a grid with one icon for each means of payment and reports the selected one when the
 * player confirms. Show builds the cells and stores the callback, a tap on an icon moves the
 * selection mark and the stored choice together, and OnChange hands that choice over before it
 * closes the popup.
 */
#include "heroes/growth/popup_level_plus_method.h"

#include "core/looks/prefabs_lib.h"
#include "engine/widgets/grid.h"
#include "player/goods/goods.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(PopupLevelPlusMethod)

void PopupLevelPlusMethod::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnChange", &PopupLevelPlusMethod::OnChange);
}

PopupLevelPlusMethod* PopupLevelPlusMethod::Show(LocalizedText title, const std::vector<ItemData>& choices,
                                                 const ItemData& current,
                                                 engine::Callback<void(const ItemData&)> onChange) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupLevelPlusMethod>(PrefabsLib::popupLevelPlusMethod());
    engine::Object* const grid = popup ? popup->object().Find("List/Scroll View/Grid") : nullptr;
    // Neither the callback nor the selection is touched in this case, and the caller gets null.
    if (!grid) return nullptr;
    Util::SetUILabel(popup->object().Find("Title/Label"), std::move(title));
    popup->IgnoreTappingOutSide = true;
    // Confirming without touching an icon therefore reports the current means again.
    popup->m_selected = current;
    popup->m_onChange = std::move(onChange);
    for (const ItemData& choice : choices) {
        engine::Object* const cell =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/instance/inst_item"), grid);
        auto* const icon = cell ? cell->GetInChildren<ItemUI>(true) : nullptr;
        if (!icon) continue;
        icon->IsCountable = true;
        // The icon shows items, so goods are first translated to the item that stands for them.
        icon->SetItem(
            choice.type == IdType::Item ? choice.id : Util::GoodTypeToItemID(EnumData::GoodsType{choice.id}),
            choice.count);
        icon->SetIsScrollable(true);
        // Both fields are compared because a goods type and an item can have the same number. The
        // count is left out, as it may have changed.
        icon->SetIsSelected(choice.type == current.type && choice.id == current.id);
        // The choice is captured by value, since the caller's vector may be gone when the icon is
        // tapped.
        icon->OnClickHandler = {popup, [popup, choice, grid](ItemUI& touched) {
                                    for (ItemUI* const each : grid->GetAllInChildren<ItemUI>(true))
                                        each->SetIsSelected(each == &touched);
                                    popup->m_selected = choice;
                                }};
    }
    // The cells are arranged once, after all of them have been added.
    grid->Get<engine::Grid>()->Reposition();
    popup->ShowPanel();
    return popup;
}

void PopupLevelPlusMethod::OnChange() {
    m_onChange(m_selected);
    ClosePanel();
}
