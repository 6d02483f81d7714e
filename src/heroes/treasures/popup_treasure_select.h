// Treasures of which the player may choose one, or learns what a ticket can bring.
#pragma once

#include "core/enums/items.h"
#include "ui/zorvik_ui_modal_popup.h"

struct RewardInfo;
class ZorvikButton;

class PopupTreasureSelect : public ZorvikUIModalPopup {
public:
    using ItemSlotType = EnumData::ItemSlotType;
    using ItemType = EnumData::ItemType;

    static void Describe(engine::ComponentClass& type);

    // What a box has. The popup stays open until whoever asked closes it.
    static PopupTreasureSelect* Show(int itemId, int tier, int boxType,
                                     engine::Callback<void(int)> onSelectItem);
    static PopupTreasureSelect* Show(int tier, int boxType, engine::Callback<void(int)> onSelectItem) {
        return Show(0, tier, boxType, std::move(onSelectItem));
    }
    // A ticket brings one of those that the player lacks. The callback hears whether there are any.
    static PopupTreasureSelect* Show(ItemType ticket, int boxType,
                                     engine::Callback<void(bool)> onSelectUniqueItem);
    // All items of some slots.
    static PopupTreasureSelect* Show(std::vector<ItemSlotType> include, bool showTabButtons,
                                     engine::Callback<void(int)> onSelectItem);

private:
    static PopupTreasureSelect* Create(std::vector<int> itemIds);
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& button);
    void OnSelect();

    std::vector<int> m_itemIds;
    std::vector<ItemSlotType> m_include;  // the tabs after the first
    bool m_showTabButtons = true, m_isTicket = false;
    engine::Callback<void(int)> m_onSelectItem;
    engine::Callback<void(bool)> m_onSelectUniqueItem;
};

// Treasures that the player has just received.
class PopupTreasureSelectDirect : public ZorvikUIModalPopup {
public:
    static void Show(const std::vector<int>& itemIds, engine::Callback<void()> onClose = {});
    static void Show(const std::vector<RewardInfo>& rewards, engine::Callback<void()> onClose = {});

private:
    void ClosePanelImpl() override { engine::TakeAndCall(m_onClose); }
    engine::Callback<void()> m_onClose;
};
