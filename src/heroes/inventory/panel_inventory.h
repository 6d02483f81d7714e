// The player's inventory: the items that ItemLockers lists, with the way to where each is found or used.
#pragma once

#include "core/enums/items.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelInventory;
class UserItem;
struct ItemLocker;

struct InventoryEntry {
    std::shared_ptr<UserItem> item;      // goods and points are represented by an item, too
    const ItemLocker* locker = nullptr;  // the row of game data that lists the item
    bool isSelected = false;
    engine::Ref<PanelInventory> panel;
};

class InventoryListItem : public UIReuseScrollViewCell<InventoryEntry> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const InventoryEntry& entry) override;

private:
    void Select();
    InventoryEntry m_entry;
};

class PanelInventory : public ZorvikUIModalPopup {
public:
    using SortType = EnumData::InvenItemSortType;

    static void Describe(engine::ComponentClass& type);
    static void Show();  // without any items the player is only told so
    void Select(const InventoryEntry& entry);

private:
    // The order chosen last comes first, the other one second. Each keeps its own direction.
    struct Order {
        std::array<SortType, 2> types{SortType::TYPE, SortType::NAME};
        std::array<bool, 2> isDescending{};  // indexed by SortType
        void Load();
        void Save() const;
        void Choose(SortType type);
    };

    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnSortButton();
    void SetSortType(SortType type);
    void UpdateUI();
    void OnGainInfoButton();
    void OnEquipmentButton();
    static engine::Routine UseSubscription(engine::Ref<PanelInventory> panel, InventoryEntry entry);

    Order m_order;
    std::vector<InventoryEntry> m_entries;
    InventoryEntry m_selected;
};
