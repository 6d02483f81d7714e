// The equipment of a hero: weapon, armour and kit, or the treasures for these places.
#pragma once

#include "ui/widgets/goods/item_ui.h"

struct UserTreasureQuickSlot;

class EquipUI : public engine::Component {
public:
    using ItemPointer = ItemUI::ItemPointer;
    using UnitPointer = ItemUI::UnitPointer;

    // Shows a hero's equipment. If the same hero was shown before, items that were put on since then play an
    // effect.
    void SetUserUnit(UnitPointer userUnit);
    void SetUserUnitForTresureEquip(UnitPointer userUnit);
    // Shows one of the player's treasure sets in place of the hero's own treasures; null shows empty places.
    void SetUserQuickSlotForTreasureEquip(UnitPointer userUnit, const UserTreasureQuickSlot* quickSlot);
    void SetSoldierEquips(UnitPointer soldier, ItemPointer weapon, ItemPointer armor, ItemPointer kit);

    ItemUI* weaponUI() const { return IconAt(0); }
    ItemUI* armorUI() const { return IconAt(1); }
    ItemUI* kitUI() const { return IconAt(2); }
    ItemUI* GetItemUIByType(EnumData::ItemSlotType slotType) const;  // none for other slots
    const UnitPointer& userUnit() const { return m_userUnit; }

    // Each handler is set for all three icons.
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
