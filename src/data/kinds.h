// Kinds of tiles and classes that the rules speak of, by Tiles and JobTypes ids.
#pragma once

#include <algorithm>
#include <initializer_list>

#include "core/enums/units.h"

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
    return IsAnyOf(jobType, {1210001, 1210006, 1210007, 1210008, 1210009, 1210017, 1210032, 1210069, 1210070,
                             1210078});
}
constexpr bool IsRaidJobType(int jobType) {
    return IsAnyOf(jobType, {1210061, 1210065, 1210072, 1210074, 1210080, 1210082});
}

}  // namespace Util
