// Who fights against the player: fetching an opponent's data, finding whose units a side's are, and arming
// heroes whom the computer leads.
#pragma once

#include "core/enums/battle.h"
#include "core/enums/sides.h"
#include "engine/objects/routine.h"
#include "player/goods/user_items.h"
#include "player/units/user_units.h"

struct AutoEquip;
struct MatchPreset;

namespace UserDataUtil {

// Makes the answer the OpponentUserData, in place of the last. Where the server has nobody, the world map
// looks for another opponent, and neither callback runs.
void RequestOpponentUserData(std::uint64_t opponentId, engine::Callback<void()> onLoaded,
                             engine::Callback<void()> onFailed = {});
engine::RoutineOf<bool> WaitForOpponentUserData(std::uint64_t opponentId);  // whether somebody has come
// The same for a war, of a player and of one whom the server plays. They tell whether somebody has come.
engine::RoutineOf<bool> RequestOpponentUserDataWithBattleMode(std::uint64_t opponentId,
                                                              EnumData::BattleMode mode, int warId);
engine::RoutineOf<bool> RequestPVPNPCOpponentUserData(std::uint64_t opponentId, int warId);

// Whose data (UserData::Of) the units of a side belong to in the battle that is shown. Outside of battles all
// belong to events.
std::uint64_t Side2UId(Zorvik::UnitSide side);

// How the tutorial wants the town to be defended, if it does.
const MatchPreset* CheckTutorialMatchPreset(int townId);

// ---- What heroes of a level wear when nobody chooses

int GetAutoEquipItemByLevel(const AutoEquip* row, int unitLevel);  // Items id, 0 for none
int GetItemLvByUnitLv(int unitLevel, int itemId);
// Weapon, armour and accessory.
std::array<std::shared_ptr<UserItem>, 3> MakeAutoEquipItem(int unitId, int unitLevel);
// Adds a hero that the server knows nothing of, equipped like that. Its serial.
std::uint64_t AddNewUserUnit(UserUnits& units, std::uint64_t uid, int unitId, const std::string& nickName,
                             int jobLevel, int unitLevel, int skinItemId);
// Adds an item that the server knows nothing of. Its serial, 0 for an unknown id; what can't be worn throws.
std::uint64_t MakeNewEquipable(UserItems& items, int itemId, int level, int enhanceLevel = 0);

}  // namespace UserDataUtil
