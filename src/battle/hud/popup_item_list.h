// Lists what the player can use up in a battle, to choose one item for the selected unit.
#pragma once

#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupItemList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();  // opens the list at the last choice, unless it is open
    static void Close();
    static void Forget() { ms_tab = ms_itemId = 0; }

    void OnTappingOutSide() override;

private:
    void ShowPanelImpl() override;
    void UpdateUI();
    void OnTabChanged(ZorvikButton& tab);
    void OnItemClicked(ItemUI& icon);
    void UseItem();

    engine::Ref<ItemUI> m_selectedItem;
    engine::Ref<ZorvikTabButtons> m_tabs;
    // The last tab and item: the list opens with them when the item wasn't used after all.
    static inline int ms_tab = 0, ms_itemId = 0;
};
