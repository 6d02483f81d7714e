// What the player's units do in battles counts towards missions and achievements.
#pragma once

#include "core/enums/missions.h"

namespace PlayerDeeds {

void Count(EnumData::AchievementCheckType deed);
void CountAchievement(EnumData::AchievementCheckType deed);  // for deeds that missions don't know

}  // namespace PlayerDeeds
