// What a hero's leadership is worth, by which candidates for an office are ranked.
#pragma once

class UserUnit;

namespace Util {

int SortTownMayorEffectBonusValue(int townId, const UserUnit& unit);
int SortLordEffectBonusValue(const UserUnit& unit);

}  // namespace Util
