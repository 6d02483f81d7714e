// The equipment of the player's heroes, hero by hero, beside the items that no hero wears.
#pragma once

#include "core/enums/items.h"
#include "heroes/treasures/treasure_list_item.h"
#include "ui/zorvik_ui_modal_popup.h"

class ItemUI;
class ZorvikButton;

class PanelMyItem : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

    void OnCreated() override;

private:
    using Cell = std::shared_ptr<TreasureListItem::CellData>;

    void ShowPanelImpl() override { UpdateUI(); }
    void SelectUnit(UserUnit& unit);
    void OnTabChanged(ZorvikButton& tab);
    void SelectItem(std::shared_ptr<UserItem> item);

    void UpdateUI();
    void UpdateUnitList();
    void UpdateUnitInfo();
    void UpdateInventory();
    void UpdateItemDetail();

    bool IsWorn(const UserItem& item) const;
    void EquipFocusedItem();  // takes the item off when the hero already wears it
    void TakeOff(EnumData::ItemSlotType slot, const std::shared_ptr<UserItem>& item);
    void PutOn(EnumData::ItemSlotType slot, std::uint64_t itemSrl);
    void OnChanged(std::shared_ptr<UserItem> item);  // the item was put on or taken off
    void AutoEquipItem();
    void ToggleStats();

    std::shared_ptr<UserUnit> m_focusedUnit;
    std::shared_ptr<UserItem> m_focusedItem;
    EnumData::ItemSlotType m_currentTab = EnumData::ItemSlotType::ALL;
    std::vector<Cell> m_cells;
    double m_changedAt = 0;  // in seconds since the client's start
};
