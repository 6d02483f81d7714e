// Rows of the game data that the rules speak of: kinds of tiles and classes, and single rows by name.
#pragma once

#include <algorithm>
#include <initializer_list>

#include "core/enums/units.h"

// Tables of passives name conditions by what their ids have beyond this.
inline constexpr int firstConditionId = 2100000;

// Rows that several rooms speak of. What the client's constants and the enumerations name isn't here.
namespace Ids {

// Items
inline constexpr int healingBean = 3000001, royalLetter = 3050003, passivePoint = 3100132,
                     passiveReset = 3100133, threadOfFate = 3100207, worldBossTicket = 3100224,
                     arenaTicket = 3100291;
// JobTypes
inline constexpr int catapult = 1210010, marine = 1210019, gate = 1210030;
// Teches
inline constexpr int soldierTraining = 2500021, market = 2501001;
// SaveFlags
inline constexpr int taxTutorial = 3019, chatIsOpen = 3027, guildsAreOpen = 3051;
// CommonMissions, Passives, Rankings and RuneBoxShops
inline constexpr int arenaTicketMission = 4970058, partOfSkillPower = 2200402, worldBossRanking = 7300015,
                     firstRuneBox = 13040001;

}  // namespace Ids

namespace Util {

constexpr bool IsAnyOf(int id, std::initializer_list<int> ids) {
    return std::ranges::find(ids, id) != ids.end();
}

constexpr bool IsMountTile(int tileId) { return IsAnyOf(tileId, {4200005, 4201005}); }
constexpr bool IsForestTile(int tileId) {
    return IsAnyOf(tileId, {4200003, 4200044, 4200047, 4200051, 4201003, 4201044, 4201047, 4201051});
}
constexpr bool IsGentleRiver(int tileId) { return IsAnyOf(tileId, {4200014, 4201014}); }

constexpr bool IsTower(int jobType) { return IsAnyOf(jobType, {1210042, 1210043}); }
constexpr bool IsJobTypeGroup(int jobType, EnumData::JobTypeGroup group) {
    if (group == EnumData::JobTypeGroup::Facility) return jobType == Ids::gate || IsTower(jobType);
    return IsAnyOf(
        jobType, {1210001, 1210006, 1210007, 1210008, 1210009, 1210017, 1210032, 1210069, 1210070, 1210078});
}
inline bool IsRaidJobType(int jobType) {  // the sacred beasts
    return TableOf<EnumData::JobTypes>().Find(jobType) != nullptr;
}
constexpr bool IsHealer(int jobType) { return IsAnyOf(jobType, {1210014, 1210060}); }

}  // namespace Util
