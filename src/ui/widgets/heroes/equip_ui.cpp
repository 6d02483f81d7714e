/*
 * Shows three items in the icons for weapon, armour and kit. The public setters collect the items,
 * from the hero, from a treasure set or from the caller, and hand them to Show, which tells each
 * icon its slot type and its item. Index 0, 1 and 2 mean the same place in the names, the items,
 * the slot types and the job's item types, so their order must stay in step. m_userUnit remembers
 * the hero from the call before, which decides whether items may flicker.
 */
#include "ui/widgets/heroes/equip_ui.h"

#include "core/battle/scene_data_pipe.h"
#include "data/tables/jobs.h"
#include "player/goods/user_items.h"
#include "player/goods/user_treasures.h"
#include "player/units/user_unit.h"
#include "player/user_data.h"

COMPONENT(EquipUI)

using EnumData::ItemSlotType;

static constexpr std::string_view places[] = {"weapon", "armor", "kit"};

ItemUI* EquipUI::IconAt(std::size_t place) const {
    const engine::Object* const holder = object().Find(places[place]);
    return holder ? holder->GetInChildren<ItemUI>(true) : nullptr;
}
// Maps an ordinary slot and its treasure slot to one icon. This needs the six slot types to be
// consecutive, the treasures last: a type 4 above WEAPON gives 4 % 3 = 1, the armour icon.
ItemUI* EquipUI::GetItemUIByType(ItemSlotType slotType) const {
    if (slotType < ItemSlotType::WEAPON || slotType > ItemSlotType::KIT_TREASURE) return nullptr;
    return IconAt(static_cast<std::size_t>(ToInt(slotType) - ToInt(ItemSlotType::WEAPON)) %
                  std::size(places));
}

void EquipUI::SetOnClickHandler(const engine::Callback<void(ItemUI&)>& handler) const {
    for (std::size_t i = 0; i < std::size(places); ++i)
        if (ItemUI* const icon = IconAt(i)) icon->OnClickHandler = handler;
}
void EquipUI::SetOnClickNoCheckValidHandler(const engine::Callback<void(ItemUI&)>& handler) const {
    for (std::size_t i = 0; i < std::size(places); ++i)
        if (ItemUI* const icon = IconAt(i)) icon->OnClickNoCheckValidHandler = handler;
}
void EquipUI::SetOnUpdatedItemHandler(const engine::Callback<void()>& handler) const {
    for (std::size_t i = 0; i < std::size(places); ++i)
        if (ItemUI* const icon = IconAt(i)) icon->itemUpdatedCallback = handler;
}

void EquipUI::SetUserUnit(UnitPointer userUnit) {
    const UserUnit* const hero = userUnit.get();
    Items items;
    if (hero && m_isTresureEquip)
        items = {hero->equippedWeaponTreItem(), hero->equippedArmorTreItem(), hero->equippedKitTreItem()};
    else if (hero)
        items = {hero->weaponItem(), hero->armorItem(), hero->kitItem()};
    Show(std::move(userUnit), std::move(items));
}
void EquipUI::SetUserUnitForTresureEquip(UnitPointer userUnit) {
    // Nothing here sets this back: later calls of SetUserUnit show treasures too, and
    // SetSoldierEquips uses the treasure slots.
    m_isTresureEquip = true;
    SetUserUnit(std::move(userUnit));
}
void EquipUI::SetUserQuickSlotForTreasureEquip(UnitPointer userUnit, const UserTreasureQuickSlot* quickSlot) {
    m_isTresureEquip = true;
    const UserData* const owner = userUnit ? userUnit->owner() : nullptr;
    Items items;
    // The set holds only keys, which are looked up among the items of the hero's owner.
    if (quickSlot && owner)
        items = {(*owner->items)[quickSlot->weapon], (*owner->items)[quickSlot->armor],
                 (*owner->items)[quickSlot->kit]};
    m_userUnit = nullptr;  // items of a set don't count as just put on
    Show(std::move(userUnit), std::move(items));
}
void EquipUI::SetSoldierEquips(UnitPointer soldier, ItemPointer weapon, ItemPointer armor, ItemPointer kit) {
    m_userUnit = nullptr;
    Show(std::move(soldier), {std::move(weapon), std::move(armor), std::move(kit)});
}

void EquipUI::Show(UnitPointer userUnit, Items items) {
    // Compare before m_userUnit is replaced. Two calls without a hero don't count as the same
    // hero.
    const bool isSameHero = userUnit && userUnit == m_userUnit;
    m_userUnit = std::move(userUnit);
    const int firstSlot = ToInt(m_isTresureEquip ? ItemSlotType::WEAPON_TREASURE : ItemSlotType::WEAPON);
    for (std::size_t i = 0; i < items.size(); ++i) {
        ItemUI* const icon = IconAt(i);
        if (!icon) continue;
        // Stories lend heroes who can't use all of their items, so these aren't marked.
        if (m_isTresureEquip && m_userUnit && !m_userUnit->isMyUnit() && TheBattle().isScenarioMode())
            icon->showAvailable = false;
        icon->SetSlotType(ItemSlotType{firstSlot + static_cast<int>(i)});
        // An empty place shows the kind of item that the hero's job has there, or NONE without a
        // hero.
        if (!items[i])
            icon->SetDefaultEquipWithUnit(
                m_userUnit ? EnumData::ItemType{m_userUnit->job()->itemType[i]} : EnumData::ItemType::NONE,
                m_userUnit);
        else if (isSameHero)
            icon->SetUserItemWithFlicker(std::move(items[i]), m_userUnit);
        else
            icon->SetUserItemWithUnit(std::move(items[i]), m_userUnit);
    }
}
