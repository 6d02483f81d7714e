// The equipment of a hero.

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/kinds.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "player/goods/user_items.h"
#include "player/units/user_unit.h"
#include "player/user_data.h"

using EnumData::ItemSlotType;

namespace {

// The getters return references, so "nothing" must be an object that outlives the call.
const UserUnit::ItemPointer noItem;

// Item slots are numbered from 1.
std::optional<UserUnit::EquipSlot> SlotOf(ItemSlotType type) {
    // Types outside the six slots give no slot, which the callers turn into noItem. The
    // subtraction needs both enums in the same order: WEAPON, which is 1, becomes slot 0.
    if (type < ItemSlotType::WEAPON || type > ItemSlotType::KIT_TREASURE) return std::nullopt;
    return static_cast<UserUnit::EquipSlot>(ToInt(type) - 1);
}

}  // namespace

// ---- All six pieces of equipment

const UserUnit::ItemPointer& UserUnit::GetEquippedEquipment(EquipSlot slot) const {
    // Shows what is worn, without asking whether the battle lets it count: a barred treasure is
    // still returned, and the pieces come from the real growth even under a dictated level. A lent
    // piece hides the hero's own.
    if (IsTreasure(slot)) return m_treasures[TreasureIndex(slot)].item;
    const auto index = static_cast<std::size_t>(ToInt(slot));
    return m_lent[index] ? m_lent[index] : m_real.pieces[index].item;
}
const UserUnit::ItemPointer& UserUnit::GetEquipment(EquipSlot slot) const {
    const ItemPointer& item = GetEquippedEquipment(slot);
    // Shows what counts. A barred treasure becomes noItem, and without a lent piece the item comes
    // from growth(), which is the dictated one while a custom level is in use.
    if (IsTreasure(slot)) return item && Util::CanUseTreasure(*item, *this) ? item : noItem;
    const auto index = static_cast<std::size_t>(ToInt(slot));
    return m_lent[index] ? item : growth().pieces[index].item;
}
const UserUnit::ItemPointer& UserUnit::GetEquipment(ItemSlotType slotType) const {
    const auto slot = SlotOf(slotType);
    return slot ? GetEquipment(*slot) : noItem;
}
const UserUnit::ItemPointer& UserUnit::GetEquippedEquipment(ItemSlotType slotType) const {
    const auto slot = SlotOf(slotType);
    return slot ? GetEquippedEquipment(*slot) : noItem;
}
bool UserUnit::IsEquippedItemId(int itemId) const {
    // KitTreasure must stay the last slot for this loop to reach them all. A barred treasure isn't
    // found, because GetEquipment hides it.
    for (int slot = 0; slot <= ToInt(EquipSlot::KitTreasure); ++slot)
        if (const ItemPointer& item = GetEquipment(static_cast<EquipSlot>(slot)); item && item->id == itemId)
            return true;
    return false;
}
std::string_view UserUnit::GetEquipmentName(ItemSlotType slotType) const {
    const ItemPointer& item = GetEquipment(slotType);
    return item ? item->itemInfo->name : Text();
}

void UserUnit::SetEquipment(ItemPointer item, EquipSlot slot) {
    // Weapon, armour and kit are only lent here. The hero's own piece stays untouched in its
    // growth, and passing null brings it back into use.
    ItemPointer& held = IsTreasure(slot) ? m_treasures[TreasureIndex(slot)].item
                                         : m_lent[static_cast<std::size_t>(ToInt(slot))];
    if (item == held) return;
    if (IsTreasure(slot)) {
        // The number is kept in step with the item, because SetEquippedTreasure compares numbers
        // to decide whether there is anything to do.
        m_treasures[TreasureIndex(slot)].srl = item ? item->srl : 0;
        ++s_treasureVersion;
    }
    held = std::move(item);
    // Must follow the assignment, since the passives are built from what the slot holds now.
    UpdateEquipmentPassives(slot);
}
void UserUnit::TakeBackLentEquipment() {
    for (const EquipSlot slot : {EquipSlot::Weapon, EquipSlot::Armor, EquipSlot::Kit})
        SetEquipment(nullptr, slot);
}

// ---- Weapon, armour and kit

void UserUnit::UpdateBaseItem(Growth::Piece& piece) {
    if (piece.id < 1) {
        piece.item = nullptr;
    } else if (piece.item) {
        // An existing item is changed in place, so whoever shares the pointer sees the new values,
        // and the callback tells its listeners. Only a piece without an item gets a new one, with
        // srl 0.
        piece.item->UpdateBaseEquipableItem(piece.id, piece.exp);
        piece.item->deserializeCallback.Raise();
    } else {
        piece.item = UserItem::MakeBaseEquipableItem(0, piece.id, piece.exp);
    }
}
void UserUnit::SetPiece(EquipSlot slot, int itemId) {
    Growth::Piece& piece = growth().pieces.at(static_cast<std::size_t>(ToInt(slot)));
    // The same id is not enough to stop: if the piece says 50 exp and its item 40, the item is
    // brought up to date. Slots of treasures have no piece and throw at the line above.
    if (piece.id == itemId && (!piece.item || piece.item->exp() == piece.exp)) return;
    piece.id = itemId;
    UpdateBaseItem(piece);
    UpdateEquipmentPassives(slot);
}
void UserUnit::SetPieceExp(EquipSlot slot, int exp) {
    const auto index = static_cast<std::size_t>(ToInt(slot));
    // Exp goes to the lent item alone while there is one, so the hero's own piece doesn't gain
    // from it.
    if (const ItemPointer& lent = m_lent.at(index)) return lent->SetExp(exp);
    Growth::Piece& piece = growth().pieces[index];
    // Stored even without an item, because UpdateBaseItem uses it when it makes one.
    piece.exp = exp;
    if (piece.item) piece.item->SetExp(exp);
}

// ---- Treasures

std::uint64_t UserUnit::TreasureSrl(EquipSlot slot) const {
    const Treasure& treasure = m_treasures[TreasureIndex(slot)];
    // A barred treasure reports 0. A number whose item wasn't found is still reported.
    return treasure.item && !Util::CanUseTreasure(*treasure.item, *this) ? 0 : treasure.srl;
}
void UserUnit::SetEquippedTreasure(EquipSlot slot, std::uint64_t itemSrl) {
    Treasure& treasure = m_treasures.at(TreasureIndex(slot));
    if (treasure.srl == itemSrl) return;
    treasure.srl = itemSrl;
    ++s_treasureVersion;
    const UserData* const player = owner();
    // A copy of the pointer, not a reference: treasure.item is overwritten below, and the old item
    // is still needed for its fair rule.
    const ItemPointer before = treasure.item;
    // Without a player there is no item, but the number set above remains.
    const ItemPointer now = player ? (*player->items)[itemSrl] : nullptr;
    if (now != before) {
        treasure.item = now;
        UpdateEquipmentPassives(slot);
    }
    if (before) before->UpdateFairRule();
    if (now) now->UpdateFairRule(true);
}
void UserUnit::CheckTreasurePassives(ItemSlotType slotType) {
    const auto slot = SlotOf(slotType);
    if (!slot || !IsTreasure(*slot)) return;
    // Asks for the worn treasure, not the one that counts. A treasure that has just been barred
    // must be rebuilt too, or its passives would stay.
    if (GetEquippedEquipment(*slot)) UpdateEquipmentPassives(*slot);
    InvalidateStat();
}

bool Util::CanUseTreasure(const UserItem& item, const UserUnit& unit) {
    // The battle is asked only if the hero is in filter mode and the item is a treasure. Otherwise
    // the item may be used.
    return !unit.useTreasureFilterMode() || !item.isTreasure() ||
           TheBattle().CanUseTreasure(static_cast<EnumData::TreasureType>(item.itemInfo->tresureType),
                                      unit.unitSide());
}

bool Util::IsAvailableItemWithItemId(const UserUnit& unit, int itemId) {
    // These items can be used by everybody who has the passive.
    using namespace ClientConst;
    const bool isForAll = Util::IsAnyOf(
        itemId, {SecretGemItemBD, SecretGemItemVB, SecretGemItemWT, SecretGemItemBT, SecretGemItemBD_WakeUP,
                 SecretGemItemVB_WakeUP, SecretGemItemWT_WakeUP, SecretGemItemBT_WakeUP});
    if (isForAll && unit.HasActiveSpAction(EnumData::spAction::SECRET_ARTIFICE_GEM)) return true;
    const Item* const item = Rows<Item>()[itemId];
    // Without the passive, the class decides by the type of the item. An id without a row is
    // refused.
    return item && unit.job()->itemType.Contains(item->itemType);
}
