// What the player has achieved, and how far the rest is.
#pragma once

#include "core/enums/missions.h"
#include "engine/log.h"

class UserAchievements {
public:
    void OnUpdateAchievement(EnumData::AchievementCheckType, int /*checkValue*/, int /*amount*/,
                             bool /*overwrite*/ = false) {
        NOT_BUILT("achievements");
    }
};
