// Counts deeds of the player's units in battles towards missions and achievements.
#pragma once

#include "core/enums/missions.h"

namespace PlayerDeeds {

void Count(EnumData::AchievementCheckType deed);
void CountAchievement(EnumData::AchievementCheckType deed);  // for deeds that missions don't know

}  // namespace PlayerDeeds
