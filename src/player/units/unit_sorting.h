// The ways to sort a list of heroes: the label, the order, and the value that a hero's entry shows.
#pragma once

#include <functional>
#include <string>

#include "core/enums/items.h"
#include "core/enums/screens.h"

class UserUnit;

namespace Util {

using EnumData::SortType;

std::string_view GetSortingLabel(SortType type);  // a key
// The value is a number or a key, such as the name of a worn item. In guild wars troops have stats of their
// own.
std::string GetSortingValue(const UserUnit& unit, SortType type);
std::string GetGuildWarSortingValue(const UserUnit& unit, SortType type);

// Empty for most filters.
std::string GetSortingValue(const UserUnit& unit, EnumData::ChangeMayorSortFilter type);

// A comparison is below 0 when the first hero stands before the second. It sorts from the least to the
// greatest, except for names; lists reverse it themselves. Both functions throw for types that heroes can't
// be sorted by.
using UnitComparison = std::function<int(const UserUnit&, const UserUnit&)>;
const UnitComparison& GetSortingFunc(SortType type);
const UnitComparison& GetGuildWarSortingFunc(SortType type);

// The order for the coming battle, from the greatest to the least, or the other way round for reverse. Among
// equal heroes those whom the ground favours come first, in modes whose ground is known beforehand.
UnitComparison GetSortingTileJobDefensePositive(SortType type, bool reverse, int tileId = 0);
// Sorts by level, then by the ground, then by the type.
UnitComparison GetSortingLevelAndTileJobDefensePositive(SortType type, bool reverse, int tileId);
UnitComparison GetSortingCompetitionPickUnits();  // in the order of the picks; other heroes last

// The equipment slot that a list is sorted by.
constexpr EnumData::ItemSlotType ItemSortTypeToSlotType(SortType type) {
    return EnumData::ItemSlotType{ToInt(type) - ToInt(SortType::WEAPON) + 1};
}

}  // namespace Util
