// The icon of an item on every screen: a picture in a frame that tells the item's worth. Around it stand the
// level or number, stars, the wearer, and marks for new, locked and selected items.
#pragma once

#include <optional>

#include "core/enums/items.h"
#include "player/goods/reward_info.h"
#include "player/goods/user_item.h"
#include "ui/ui_label_localized.h"
#include "ui/widgets/goods/icon.h"

struct TimeBox;
class UserUnit;

class ItemUI : public Icon<ItemUI> {
public:
    static void Describe(engine::ComponentClass& type);
    using ItemPointer = std::shared_ptr<UserItem>;
    using UnitPointer = std::shared_ptr<UserUnit>;

    // ---- Contents. Each of these functions replaces what the icon has shown before.

    void SetItem(int itemID, int amount = 0);  // an item of the game data; 0: none
    void SetUserItem(ItemPointer item);        // the icon follows the item's changes
    // Shows an item together with the hero who wears it, or could.
    void SetUserItemWithUnit(ItemPointer item, UnitPointer userUnit);
    // plays an effect when the hero has just put the item on
    void SetUserItemWithFlicker(ItemPointer item, UnitPointer userUnit);
    // Shows an empty place for equipment.
    void SetDefaultEquip(EnumData::ItemType itemType);
    void SetDefaultEquipWithUnit(EnumData::ItemType itemType, UnitPointer userUnit);
    void SetReward(const RewardInfo& rewardInfo);  // throws for anything but items and time boxes

    const ItemPointer& userItem() const { return m_content.userItem; }
    const Item* itemData() const { return m_content.item; }
    const std::optional<RewardInfo>& rewardInfo() const { return m_content.reward; }
    const UnitPointer& equippedUserUnit() const { return m_equippedUserUnit; }
    // The slot follows from the item, so it has to be set for empty places only.
    EnumData::ItemSlotType slotType() const { return m_slotType; }
    void SetSlotType(EnumData::ItemSlotType slotType);
    bool isTreasure() const;

    // ---- Looks. Call UpdateItem after a change.

    bool showDesc = true;      // shows the level, number and lock
    bool IsCountable = false;  // shows the number also for items that don't come in piles
    bool countEnabled = true;
    bool showAvailable = true;    // marks items that the hero can't use
    bool isOwned = false;         // marks items that are bound to a hero
    bool checkIsOwned = false;    // darkens items that the player doesn't have
    bool checkIsDisable = false;  // darkens the icon
    bool arenaItem = false;       // looks for the wearer on the player's side in the arena
    void UpdateItem();
    void UpdateAvailable() { UpdateItem(); }
    engine::Callback<void()> itemUpdatedCallback;  // called after the item and the icon have changed

    bool isSelected() const { return m_isSelected; }
    void SetIsSelected(bool isSelected);
    void SetSelectedColor(engine::Color color);  // also selects the icon
    void SetSelectedCount(int count);            // the number of selected pieces; 0: not selected
    void SetColor(engine::Color color);          // tints the picture and the number
    UILabelLocalized* centerDesc() const;

    // ---- Wearers

    // Marks the item if it is worn, and shows the wearer's place in the deck that is being arranged.
    void SetShowEquippedInfo(UnitPointer userUnit, bool showEquippedInfo, bool showDeckNumber);
    void HideEquippedInfo();
    void ShowEquippedDeckNumber() const;
    // Shows the numbers of the player's treasure sets that hold the item, of the sets for the hero's class.
    void ShowQuickSlotInfo(UnitPointer userUnit);
    void HideQuickSlotInfo();
    bool isEquippedQuickSlot() const { return m_isEquippedQuickSlot; }
    // Gives "{field} 방어" for an item that defends one of the player's battle fields; else an empty text.
    static LocalizedText GetBattleFiledNameEquippedItem(std::uint64_t itemSrl);

    // ---- Touches

    engine::Callback<void(ItemUI&)> OnClickNoCheckValidHandler;  // also called for empty places
    bool IsValid() const override { return itemData() != nullptr; }
    void OnClick() override;
    void OnSelect(bool selected) override;

    void OnDisabled() override;

private:
    struct Content {
        ItemPointer userItem = nullptr;
        const Item* item = nullptr;
        int itemId = 0;  // the item's id when it was set, since worn items can turn into others
        const TimeBox* timeBox = nullptr;
        std::optional<RewardInfo> reward = {};
        EnumData::ItemType emptyType = EnumData::ItemType::NONE;
        int level = 0, amount = 0;
    };
    struct Mark {
        const char* sprite;
        LocalizedText text;
    };

    void Show(Content content);
    void SetEquippedUserUnit(UnitPointer userUnit);
    void OnItemUpdated();
    bool IsMine() const;  // the item is in the player's inventory
    void ClearIsAdded() const;

    void ShowPicture() const;
    void ShowFrame() const;
    std::string_view FrameName() const;
    void ShowText() const;
    LocalizedText Text() const;
    bool ShowsLevel() const;
    void ShowStars() const;
    void ShowMark() const;
    void ShowPocket() const;

    bool IsWornByIt() const;         // the shown hero wears the item
    const UserUnit* Wearer() const;  // the player's hero who wears the item
    void FindWearer();
    void ShowDeckNumber(const UserUnit& wearer) const;
    engine::Routine PlayEquipEffect();
    void ClearEquipEffect() const;

    Content m_content;
    EnumData::ItemSlotType m_slotType{};
    UnitPointer m_equippedUserUnit;
    std::optional<Mark> m_worn;
    engine::Color m_color;
    bool m_showEquippedInfo = false, m_showDeckNumber = false, m_isEquippedQuickSlot = false;
    bool m_isSelected = false;
};

// Shows several items in turn.
class ItemUIRotator : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    float interval = 10;  // seconds
    void SetItemIds(std::span<const int> ids);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void SetNextItem();

    std::vector<int> m_itemIds;
    std::size_t m_next = 0;
};

// Stands at the end of a list that was cut short, and tells how many are left: "+3".
class ItemOverUI : public engine::Component {
public:
    void SetCount(int overCount) const;
};
