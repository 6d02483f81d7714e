// What the player's goods are for and where they come from, beside the widget that was touched, and what a
// hero wears. The next tap closes them, and does what it does: on other goods it tells of those.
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

// Food and silver, with what the towns yield.
class PanelTooltipMoney : public GoodsTooltip {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(EnumData::GoodsType goods, engine::Vec3 touched);  // of other goods it tells nothing

private:
    struct Store;
    static const Store stores[2];

    void UpdateDetailInfo() const;  // follows the player's goods
    void OnUpgradeButtonClicked();

    const Store* m_store = nullptr;
};

class PopupTooltipGoods : public GoodsTooltip {
public:
    static constexpr int stamps = 6220027, honor = 6220029;  // ItemLockers ids
    static void Describe(engine::ComponentClass& type);
    // By an ItemLockers id. The callback runs when the player follows one of its ways to other screens.
    static void Show(int itemLockerId, engine::Vec3 touched, engine::Callback<void()> onShortCut = {});

private:
    bool UpdateUI(const ItemLocker& locker);
    void OnGainButton();
    void OnUseButton();
    void TakeShortCut(int shortcutId);

    const ItemLocker* m_locker = nullptr;
    engine::Callback<void()> m_onShortCut;
};

// An item in a few lines: what a hero wears in one place, or a reward.
class PanelTooltipItem : public GoodsTooltip {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(const UserUnit& hero, EnumData::ItemSlotType slot);
    static void Show(const RewardInfo& reward);

private:
    static PanelTooltipItem* Open(const Item& item, const UserItem* owned);
    void UpdateInfo(const Item& item, const UserItem* owned) const;
    void ShowLevel(int level, LocalizedText exp) const;  // 0: it has none
};
