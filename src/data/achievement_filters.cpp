/*
 * Fills four lists of achievement categories from a JSON asset and shares one loaded copy of them
 * through instance().
 */
#include "data/achievement_filters.h"

#include "core/resource_manager.h"
#include "data/derived.h"
#include "engine/log.h"

void AchievementFilters::Read(const JsonObject& json) {
    json.Read("normalAchievements", normalAchievements);
    json.Read("userStatusAchievements", userStatusAchievements);
    json.Read("raidAchievements", raidAchievements);
    json.Read("vipAchievements", vipAchievements);
}

const AchievementFilters& AchievementFilters::instance() {
    static Derived loaded([] {
        AchievementFilters filters;
        const auto asset =
            ResourceManager::instance().LoadResource<std::string>("Enumdata/AchievementFilters.asset");
        // Without the asset nothing is read, and the four lists stay empty.
        if (asset) engine::Guard("AchievementFilters", [&] { filters.Read(ParseJson(*asset)); });
        return filters;
    });
    return *loaded;
}
