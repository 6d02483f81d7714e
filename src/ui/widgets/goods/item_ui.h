// The icon of an item, as every screen shows it: its picture in a frame that tells its worth, and around that
// its level or number, stars, who wears it, and whether it is new, locked or selected.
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

    // ---- What it shows. Each of these takes the place of the one before.

    void SetItem(int itemID, int amount = 0);  // of the game data; 0: none
    void SetUserItem(ItemPointer item);        // follows its changes
    // The hero who wears it, or could.
    void SetUserItemWithUnit(ItemPointer item, UnitPointer userUnit);
    void SetUserItemWithFlicker(ItemPointer item, UnitPointer userUnit);  // seen to be put on when it is new
    // An empty place for equipment.
    void SetDefaultEquip(EnumData::ItemType itemType);
    void SetDefaultEquipWithUnit(EnumData::ItemType itemType, UnitPointer userUnit);
    void SetReward(const RewardInfo& rewardInfo);  // an item or a time box

    const ItemPointer& userItem() const { return m_content.userItem; }
    const Item* itemData() const { return m_content.item; }
    const std::optional<RewardInfo>& rewardInfo() const { return m_content.reward; }
    const UnitPointer& equippedUserUnit() const { return m_equippedUserUnit; }
    // Follows the item, so it needs to be told for empty places only.
    EnumData::ItemSlotType slotType() const { return m_slotType; }
    void SetSlotType(EnumData::ItemSlotType slotType);
    bool isTreasure() const;

    // ---- How it shows that. Call UpdateItem after a change.

    bool showDesc = true;      // level, number, lock
    bool IsCountable = false;  // the number also of what doesn't come in piles
    bool countEnabled = true;
    bool showAvailable = true;    // that the hero can't use it
    bool isOwned = false;         // that it is bound to somebody
    bool checkIsOwned = false;    // dark unless it is an item of the player
    bool checkIsDisable = false;  // dark
    bool arenaItem = false;       // of the player's side in the arena
    void UpdateItem();
    void UpdateAvailable() { UpdateItem(); }
    engine::Callback<void()> itemUpdatedCallback;  // after the item has changed, and the icon with it

    bool isSelected() const { return m_isSelected; }
    void SetIsSelected(bool isSelected);
    void SetSelectedColor(engine::Color color);  // selects it
    void SetSelectedCount(int count);            // how many of them; 0 for none
    void SetColor(engine::Color color);          // tints the picture and the number
    UILabelLocalized* centerDesc() const;

    // ---- Who wears it

    // Marks what is worn, with the wearer's place in the deck that is being arranged.
    void SetShowEquippedInfo(UnitPointer userUnit, bool showEquippedInfo, bool showDeckNumber);
    void HideEquippedInfo();
    void ShowEquippedDeckNumber() const;
    // The numbers of the player's treasure sets that hold it, of those for the hero's class.
    void ShowQuickSlotInfo(UnitPointer userUnit);
    void HideQuickSlotInfo();
    bool isEquippedQuickSlot() const { return m_isEquippedQuickSlot; }
    // "{field} 방어", for what a defender of one of the player's battle fields carries; else empty.
    static LocalizedText GetBattleFiledNameEquippedItem(std::uint64_t itemSrl);

    // ---- Touches

    engine::Callback<void(ItemUI&)> OnClickNoCheckValidHandler;  // also told of empty places
    bool IsValid() const override { return itemData() != nullptr; }
    void OnClick() override;
    void OnSelect(bool selected) override;

    void OnDisabled() override;

private:
    struct Content {
        ItemPointer userItem = nullptr;
        const Item* item = nullptr;
        int itemId = 0;  // when it was put there: what heroes wear turns into something else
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
    bool IsMine() const;  // in the player's inventory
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

    bool IsWornByIt() const;         // by the hero that is looked at
    const UserUnit* Wearer() const;  // of the player's heroes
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

// Shows some items in turn.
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

// Stands at the end of a list that was cut short: "..3개".
class ItemOverUI : public engine::Component {
public:
    void SetCount(int overCount) const;
};
