// Kinds of tiles and classes that the rules speak of, by Tiles and JobTypes ids.
#pragma once

#include <algorithm>
#include <initializer_list>

#include "core/enums/units.h"

// Tables of passives name conditions by what their ids have beyond this.
inline constexpr int firstConditionId = 2100000;

namespace Util {

constexpr bool IsAnyOf(int id, std::initializer_list<int> ids) {
    return std::ranges::find(ids, id) != ids.end();
}

constexpr bool IsMountTile(int tileId) { return IsAnyOf(tileId, {4200005, 4201005}); }
constexpr bool IsForestTile(int tileId) {
    return IsAnyOf(tileId, {4200003, 4200044, 4200047, 4200051, 4201003, 4201044, 4201047, 4201051});
}
constexpr bool IsGentleRiver(int tileId) { return IsAnyOf(tileId, {4200014, 4201014}); }

constexpr bool IsJobTypeGroup(int jobType, EnumData::JobTypeGroup group) {
    if (group == EnumData::JobTypeGroup::Facility) return IsAnyOf(jobType, {1210030, 1210042, 1210043});
    return IsAnyOf(
        jobType, {1210001, 1210006, 1210007, 1210008, 1210009, 1210017, 1210032, 1210069, 1210070, 1210078});
}
inline bool IsRaidJobType(int jobType) {  // the sacred beasts
    return TableOf<EnumData::JobTypes>().Find(jobType) != nullptr;
}
constexpr bool IsHealer(int jobType) { return IsAnyOf(jobType, {1210014, 1210060}); }

}  // namespace Util
