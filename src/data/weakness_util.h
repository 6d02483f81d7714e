// The kinds of attacks that break through a guard, and which of them weapons and skills are.
#pragma once

#include <string_view>

#include "core/enums/battle.h"

namespace Util {

std::string_view GetWeaknessTypeString(EnumData::WeaknessType type);  // one letter; a key
// None for items and skills that break no guard, and for unknown ids.
EnumData::WeaknessType GetWeaponWeaknessAttackType(int itemId);
EnumData::WeaknessType GetSkillWeaknessAttackType(int skillId);

}  // namespace Util
