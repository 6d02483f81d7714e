// The conditions for promoting a hero to its next class and for reinforcing it. Both go by the player's own
// data, and neither is open to a hero whose level a battle dictates.
#pragma once

#include "core/client_const.h"
#include "core/enums/items.h"
#include "core/texts/localized_text.h"
#include "player/units/user_unit.h"

struct Item;
struct UnitJobLv;

namespace UnitGrowth {

// ---- Promotion

// The row with the conditions of the hero's next promotion; null after the last promotion.
const UnitJobLv* GetUnitJobLevel(const UserUnit& unit);
struct PromotionCondition {
    LocalizedText text;  // the condition's text
    int count = 0, target = 1;
    bool isMet() const { return count >= target; }
    float progress() const { return static_cast<float>(count) / static_cast<float>(target); }
};
// Throws when the game data lacks the condition's target.
PromotionCondition GetPromotionCondition(const UnitJobLv& row, std::size_t index);
bool IsVaildPromotionCondition(const UnitJobLv& row, std::size_t index);
// The obstacle beside the hero's own growth that keeps the hero from a promotion; empty when the hero only
// has to grow.
LocalizedText FindObstacle(const UserUnit& unit, const UnitJobLv& row);
int GetReinforceLevelToPromote(const UserUnit& unit, const UnitJobLv& row);
bool canPromote(const UserUnit& unit);
bool isAvailableUpgradeClass(const UserUnit& unit);  // the hero's level is enough for the next class

// ---- Reinforcement: weapon, armour and kit have to be of the next tier first

bool canReinforce(const UserUnit& unit);
bool IsMaxReinforceLevel(const UserUnit& unit);
int GetMinLevelToReinforce(const UserUnit& unit);
bool AreAllItemUpgraded(const UserUnit& unit);

// The next tier's item for a slot; null when there is none.
const Item* GetNextItem(const UserUnit& unit, EnumData::ItemSlotType slot);
bool DidUpgradeItem(const UserUnit& unit, EnumData::ItemSlotType slot);
bool IsNextItemReady(const UserUnit& unit, EnumData::ItemSlotType slot);  // the player has one to spare
int GetNextItemMinLevel(const UserUnit& unit, EnumData::ItemSlotType slot);
bool CanEquipNextItem(const UserUnit& unit, EnumData::ItemSlotType slot);
bool IsEquipMaxLevel(const UserUnit& unit, EnumData::ItemSlotType slot);

// Whether the item would be better than what the hero wears in its slot.
bool IsBetterEquip(const UserUnit& unit, const UserItem& item);

}  // namespace UnitGrowth

namespace Util {

// Whether the hero is fully trained, so that no book can teach it more.
inline bool IsMaxTraining(const UserUnit& unit) {
    return unit.currentTotalTrainCount() >= ClientConst::maxTrainingStat;
}

}  // namespace Util
