// What lists of heroes can be sorted by: what that is called, the order, and what a hero's entry says of it.
#pragma once

#include <functional>
#include <string>

#include "core/enums/items.h"
#include "core/enums/screens.h"

class UserUnit;

namespace Util {

using EnumData::SortType;

std::string_view GetSortingLabel(SortType type);  // a key
// A number, or a key such as the name of what the hero wears. In guild wars troops have stats of their own.
std::string GetSortingValue(const UserUnit& unit, SortType type);
std::string GetGuildWarSortingValue(const UserUnit& unit, SortType type);

std::string GetSortingValue(const UserUnit& unit, EnumData::ChangeMayorSortFilter type);  // empty for most

// Below 0 when the first stands before the second. From the least to the greatest, but for names; lists turn
// it round themselves. These throw for what heroes can't be sorted by.
using UnitComparison = std::function<int(const UserUnit&, const UserUnit&)>;
const UnitComparison& GetSortingFunc(SortType type);
const UnitComparison& GetGuildWarSortingFunc(SortType type);

// For the coming battle, from the greatest to the least, or else the other way round: among equal heroes
// those come first whom the ground favours, where the mode has a ground that is known before.
UnitComparison GetSortingTileJobDefensePositive(SortType type, bool reverse, int tileId = 0);
// The same by level, and only then by what is asked for.
UnitComparison GetSortingLevelAndTileJobDefensePositive(SortType type, bool reverse, int tileId);
UnitComparison GetSortingCompetitionPickUnits();  // as they were picked; the others last

// The place of a hero's equipment that a list is sorted by.
constexpr EnumData::ItemSlotType ItemSortTypeToSlotType(SortType type) {
    return EnumData::ItemSlotType{ToInt(type) - ToInt(SortType::WEAPON) + 1};
}

}  // namespace Util
