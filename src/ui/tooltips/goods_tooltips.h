// The tooltips of the player's goods, beside the touched widget, and of what a hero wears. The next tap
// closes a tooltip and also acts on what lies under it, so that a tap on other goods opens their tooltip.
#pragma once

#include "core/enums/items.h"
#include "core/texts/localized_text.h"
#include "engine/math.h"
#include "ui/zorvik_ui_modal_popup.h"

class UserItem;
class UserUnit;
struct Item;
struct ItemLocker;
struct RewardInfo;
struct Shortcut;

class GoodsTooltip : public ZorvikUIModalPopup {
public:
    void OnTappingOutSide() override;
};

// The tooltip of food and silver, with the income from the towns.
class PanelTooltipMoney : public GoodsTooltip {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(EnumData::GoodsType goods, engine::Vec3 touched);  // does nothing for other goods

private:
    struct Store;
    static const Store stores[2];

    void UpdateDetailInfo() const;  // called when the player's goods change
    void OnUpgradeButtonClicked();

    const Store* m_store = nullptr;
};

class PopupTooltipGoods : public GoodsTooltip {
public:
    static constexpr int stamps = 6220027, honor = 6220029;  // ItemLockers ids
    static void Describe(engine::ComponentClass& type);
    // Shows the tooltip for an ItemLockers id. The callback runs when the player takes one of its shortcuts.
    static void Show(int itemLockerId, engine::Vec3 touched, engine::Callback<void()> onShortCut = {});

private:
    bool UpdateUI(const ItemLocker& locker);
    void OnGainButton();
    void OnUseButton();
    void TakeShortCut(int shortcutId);

    const ItemLocker* m_locker = nullptr;
    engine::Callback<void()> m_onShortCut;
};

// The short tooltip of an item: what a hero wears in one slot, or a reward.
class PanelTooltipItem : public GoodsTooltip {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(const UserUnit& hero, EnumData::ItemSlotType slot);
    static void Show(const RewardInfo& reward);

private:
    static PanelTooltipItem* Open(const Item& item, const UserItem* owned);
    void UpdateInfo(const Item& item, const UserItem* owned) const;
    void ShowLevel(int level, LocalizedText exp) const;  // 0: the item has no level
};
