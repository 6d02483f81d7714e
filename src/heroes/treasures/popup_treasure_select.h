// Lists treasures of which the player can choose one, or which a ticket can bring.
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
    static constexpr int looks = 182;  // the box type of tickets for looks

    // Lists the treasures of a box. The popup stays open until the caller closes it.
    static PopupTreasureSelect* Show(int itemId, int tier, int boxType,
                                     engine::Callback<void(int)> onSelectItem);
    static PopupTreasureSelect* Show(int tier, int boxType, engine::Callback<void(int)> onSelectItem) {
        return Show(0, tier, boxType, std::move(onSelectItem));
    }
    // Lists the treasures of a ticket that brings one of those the player lacks. The callback is told whether
    // there are any.
    static PopupTreasureSelect* Show(ItemType ticket, int boxType,
                                     engine::Callback<void(bool)> onSelectUniqueItem);
    // Lists all items of these slots.
    static PopupTreasureSelect* Show(std::vector<ItemSlotType> include, bool showTabButtons,
                                     engine::Callback<void(int)> onSelectItem);

private:
    static PopupTreasureSelect* Create(std::vector<int> itemIds);
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& button);
    void OnSelect();

    std::vector<int> m_itemIds;
    std::vector<ItemSlotType> m_include;  // the slots of the tabs after the first
    bool m_showTabButtons = true, m_isTicket = false;
    engine::Callback<void(int)> m_onSelectItem;
    engine::Callback<void(bool)> m_onSelectUniqueItem;
};

// Presents treasures that the player has just received.
class PopupTreasureSelectDirect : public ZorvikUIModalPopup {
public:
    static void Show(const std::vector<int>& itemIds, engine::Callback<void()> onClose = {});
    static void Show(const std::vector<RewardInfo>& rewards, engine::Callback<void()> onClose = {});

private:
    void ClosePanelImpl() override { engine::TakeAndCall(m_onClose); }
    engine::Callback<void()> m_onClose;
};
