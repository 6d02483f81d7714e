// Counts deeds of the player's units towards missions and achievements, once the battle is over.
#pragma once

#include "core/enums/missions.h"

namespace PlayerDeeds {

void Count(EnumData::AchievementCheckType deed);
void CountAchievement(EnumData::AchievementCheckType deed);  // for deeds that missions don't know

}  // namespace PlayerDeeds
