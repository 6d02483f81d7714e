// Fetches opponents' data, finds the owner of a side's units, and equips heroes whom the computer leads.
#pragma once

#include "core/enums/battle.h"
#include "core/enums/sides.h"
#include "engine/objects/routine.h"
#include "player/goods/user_items.h"
#include "player/units/user_units.h"

struct AutoEquip;
struct MatchPreset;

namespace UserDataUtil {

// Replaces the OpponentUserData with the server's answer. False when there is no such player: then the world
// map looks for another opponent.
engine::RoutineOf<bool> RequestOpponentUserData(std::uint64_t opponentId);
// Fetch an opponent for a war: a player, or one whom the server plays. They return false when there is no
// such opponent.
engine::RoutineOf<bool> RequestOpponentUserDataWithBattleMode(std::uint64_t opponentId,
                                                              EnumData::BattleMode mode, int warId);
engine::RoutineOf<bool> RequestPVPNPCOpponentUserData(std::uint64_t opponentId, int warId);

// The uid (for UserData::Of) of the player to whom a side's units belong in the current battle. Outside of
// battles all units belong to event scripts.
std::uint64_t Side2UId(Zorvik::UnitSide side);

// The town's defence in the tutorial; null when the tutorial doesn't dictate it.
const MatchPreset* CheckTutorialMatchPreset(int townId);

// ---- Automatic equipment for heroes of a level

int GetAutoEquipItemByLevel(const AutoEquip* row, int unitLevel);  // Items id; 0 for none
int GetItemLvByUnitLv(int unitLevel, int itemId);
// Returns weapon, armour and kit.
std::array<std::shared_ptr<UserItem>, 3> MakeAutoEquipItem(int unitId, int unitLevel);
// Adds a hero that the server doesn't know, with automatic equipment, and returns its serial.
std::uint64_t AddNewUserUnit(UserUnits& units, std::uint64_t uid, int unitId, const std::string& nickName,
                             int jobLevel, int unitLevel, int skinItemId);
// Adds an item that the server doesn't know, and returns its serial; 0 for an unknown id. Throws for
// consumable items.
std::uint64_t MakeNewEquipable(UserItems& items, int itemId, int level, int enhanceLevel = 0);

}  // namespace UserDataUtil
