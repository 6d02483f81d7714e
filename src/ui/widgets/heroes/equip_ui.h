// What a hero wears: weapon, armour and kit, or its treasures for these places.
#pragma once

#include "ui/widgets/goods/item_ui.h"

struct UserTreasureQuickSlot;

class EquipUI : public engine::Component {
public:
    using ItemPointer = ItemUI::ItemPointer;
    using UnitPointer = ItemUI::UnitPointer;

    // What was put on since is seen to be, when it is the same hero.
    void SetUserUnit(UnitPointer userUnit);
    void SetUserUnitForTresureEquip(UnitPointer userUnit);
    // One of the player's treasure sets in place of what the hero wears; none empties it.
    void SetUserQuickSlotForTreasureEquip(UnitPointer userUnit, const UserTreasureQuickSlot* quickSlot);
    void SetSoldierEquips(UnitPointer soldier, ItemPointer weapon, ItemPointer armor, ItemPointer kit);

    ItemUI* weaponUI() const { return IconAt(0); }
    ItemUI* armorUI() const { return IconAt(1); }
    ItemUI* kitUI() const { return IconAt(2); }
    ItemUI* GetItemUIByType(EnumData::ItemSlotType slotType) const;  // none for other kinds
    const UnitPointer& userUnit() const { return m_userUnit; }

    // For all three: the same as those of an item's icon.
    void SetOnClickHandler(const engine::Callback<void(ItemUI&)>& handler) const;
    void SetOnClickNoCheckValidHandler(const engine::Callback<void(ItemUI&)>& handler) const;
    void SetOnUpdatedItemHandler(const engine::Callback<void()>& handler) const;

private:
    using Items = std::array<ItemPointer, 3>;
    ItemUI* IconAt(std::size_t place) const;
    void Show(UnitPointer userUnit, Items items);

    UnitPointer m_userUnit;
    bool m_isTresureEquip = false;
};
