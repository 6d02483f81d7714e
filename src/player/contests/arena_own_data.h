// The player's side in the arena: heroes and items that stand for what the run has handed out
// (player/contests/user_arena_units.h).
#pragma once

#include "player/units/npc_data.h"
#include "player/units/user_units.h"

struct UserArenaUnit;

class ArenaOwnData : public NPCData {
public:
    static constexpr std::uint64_t ARENA_UID = 5;

    ArenaOwnData();
    // Made when it is first asked for, and anew after it was taken out of the UserDataSet.
    static ArenaOwnData& instance();
    static bool hasInstance();

    std::uint64_t UpsertUserUnit(const UserArenaUnit& arenaUnit);  // the hero's serial
    std::uint64_t UpsertUserItemTreasure(int itemId);              // the new item's; 0 for an unknown id
    void RemoveUserItemTreasure(std::uint64_t itemSrl);

    UserUnits::List GetUserUnits() const;                           // those who are still with the player
    std::uint64_t GetUnitEquippedSrl(std::uint64_t itemSrl) const;  // UserArenaUnit; 0: nobody wears it
    std::vector<std::uint64_t> GetInventoryItems(EnumData::ItemSlotType slotType, const UserUnit* userUnit,
                                                 bool exceptEquipped) const override;
    void Serialize(JsonWriter& writer) const;  // the report of a battle
};
