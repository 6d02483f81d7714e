// Where heroes get their equipment, and what becomes of it.
#pragma once

#include "core/enums/items.h"
#include "engine/log.h"

class UserUnit;
struct Item;

namespace PopupItemEquip {
inline void ShowPopup(const UserUnit&, EnumData::ItemSlotType) { NOT_BUILT("choosing equipment"); }
}  // namespace PopupItemEquip

namespace PopupItemCraft {
inline void Show(const Item&) { NOT_BUILT("crafting items"); }
}  // namespace PopupItemCraft

namespace PopupItemPlace {
inline void Show(const Item&) { NOT_BUILT("where an item can be had"); }
}  // namespace PopupItemPlace

namespace PopupSkinItemInfo {
inline void ShowChangeUnitSkin(int /*skinId*/) { NOT_BUILT("how a hero looks in other clothes"); }
}  // namespace PopupSkinItemInfo
