// The items that a hero could wear in one slot, and what the selected one would change.
#pragma once

#include "core/enums/items.h"
#include "heroes/treasures/treasure_list_item.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PopupItemEquip : public ZorvikUIModalPopup {
public:
    using UnitPointer = std::shared_ptr<UserUnit>;

    // Without a hero the popup only shows the treasures of the arena. With `quickSlotDeckId` it fills that
    // treasure set of the hero's class.
    static void ShowPopup(UnitPointer userUnit, EnumData::ItemSlotType slotType, int quickSlotDeckId = 0);

    void OnCreated() override;
    void OnFocusOn() override { UpdateUI(); }

private:
    using Cell = std::shared_ptr<TreasureListItem::CellData>;
    struct TierRange {
        const char* button;
        int least, most;
    };
    static const TierRange ranges[3];

    void ShowPanelImpl() override;
    std::uint64_t wornSrl() const;
    void InitItems();
    void SortItemDatas();
    void OnTabChanged(ZorvikButton& tab);
    void UpdateGridItems();
    void UpdateUI();
    void ShowSelected();

    void OnSelectItem(const Cell& cell);
    void OnDoubleClickItem(const Cell& cell);
    void EquipSelectedItem();
    void TakeOffSelectedItem();
    void Equip(std::uint64_t itemSrl);

    UnitPointer m_userUnit;
    EnumData::ItemSlotType m_slotType{};
    int m_quickSlotDeckId = 0;  // 0: changes what the hero wears, not a treasure set
    const UserData* m_owner = nullptr;
    std::vector<Cell> m_cells;
    Cell m_selected;
    const TierRange* m_range = &ranges[0];
};
