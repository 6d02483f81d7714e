// The achievements that each screen shows, by category.
#pragma once

#include <vector>

#include "core/enums/missions.h"
#include "core/json.h"

struct AchievementFilters {
    using Categories = std::vector<EnumData::AchievementCategory>;
    Categories normalAchievements, userStatusAchievements, raidAchievements, vipAchievements;

    static const AchievementFilters& instance();
    void Read(const JsonObject& json);
};
