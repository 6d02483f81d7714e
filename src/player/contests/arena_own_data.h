// The player's side in the arena: heroes and items that stand for what the arena run has handed out
// (player/contests/user_arena_units.h).
#pragma once

#include "player/units/npc_data.h"
#include "player/units/user_units.h"

struct UserArenaUnit;

class ArenaOwnData : public NPCData {
public:
    static constexpr std::uint64_t ARENA_UID = 5;

    ArenaOwnData();
    // The instance is made when it is first asked for, and again after it was removed from the UserDataSet.
    static ArenaOwnData& instance();
    static bool hasInstance();

    std::uint64_t UpsertUserUnit(const UserArenaUnit& arenaUnit);  // returns the hero's serial
    std::uint64_t UpsertUserItemTreasure(int itemId);  // returns the new item's serial; 0 for an unknown id
    void RemoveUserItemTreasure(std::uint64_t itemSrl);

    UserUnits::List GetUserUnits() const;  // heroes who are still with the player
    // The srl of the UserArenaUnit that wears the item; 0: nobody does.
    std::uint64_t GetUnitEquippedSrl(std::uint64_t itemSrl) const;
    std::vector<std::uint64_t> GetInventoryItems(EnumData::ItemSlotType slotType, const UserUnit* userUnit,
                                                 bool exceptEquipped) const override;
    void Serialize(JsonWriter& writer) const;  // writes the heroes for a battle's report
};
