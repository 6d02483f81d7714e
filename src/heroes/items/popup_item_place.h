// The places where an item can be got: battles that can bring it, and the way to the chosen one.
#pragma once

#include "player/goods/drop_places.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Item;

struct ItemPlaceCellData {
    BattleMapInfo battleMapInfo;
    bool selected = false;
    engine::Callback<void(const BattleMapInfo&)> onSelected;
};

class PopupItemPlace : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // With `needCount` the popup also shows how many of these the player has.
    static void Show(const Item& item, int needCount = 0);

    void OnFocusOn() override { UpdateUI(); }

private:
    void UpdateUI();
    void OnSelected(const BattleMapInfo& place);
    void OnConfirm();
    bool CanGo() const { return m_selected && m_selected->canPlay; }

    const Item* m_item = nullptr;
    int m_needCount = 0;
    std::vector<BattleMapInfo> m_places;
    std::optional<BattleMapInfo> m_selected;
};

class ItemPlaceListItem : public UIReuseScrollViewCell<ItemPlaceCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const ItemPlaceCellData& data) override;

private:
    void Select() { m_data.onSelected(m_data.battleMapInfo); }
    ItemPlaceCellData m_data;
};
