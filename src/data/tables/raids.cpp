/*
 * Looks up raids by boss, use and difficulty through a map derived from the raid table. The
 * highest difficulty of a boss and the presence of raid achievements are found from the tables
 * directly.
 */
#include "data/tables/raids.h"

#include "core/enums/missions.h"
#include "core/texts/format.h"
#include "data/derived.h"
#include "data/tables/missions.h"
#include "engine/log.h"

const Raid* PermanentDataUtil::GetRaidData(int raidType, int useType, int difficulty) {
    using Key = std::tuple<int, int, int>;
    static Derived raids([] {
        std::map<Key, const Raid*> result;
        // try_emplace keeps the row that came first, so a later row with the same three values is
        // logged and not returned.
        for (const Raid& raid : Rows<Raid>())
            if (!result.try_emplace(Key(raid.raidType, raid.useType, raid.difficulty), &raid).second)
                engine::LogError(
                    Format("Duplicated difficulty. id:{0}, difficulty:{1}", raid.id, raid.difficulty));
        return result;
    });
    const auto raid = raids->find(Key(raidType, useType, difficulty));
    return raid == raids->end() ? nullptr : raid->second;
}

int PermanentDataUtil::GetRaidHighestDifficulty(int raidType, int useType) {
    // Stays 0 when no row fits.
    int highest = 0;
    for (const Raid& raid : Rows<Raid>())
        if (raid.raidType == raidType && raid.useType == useType)
            highest = std::max(highest, raid.difficulty);
    return highest;
}

int PermanentDataUtil::RaidAchievementCount() {
    using enum EnumData::AchievementCategory;
    const auto isOfRaids = [](const Achievement& achievement) {
        // Relies on the raid categories being numbered side by side between these two.
        return achievement.category >= ToInt(BlueDragon) && achievement.category <= ToInt(WhiteTiger);
    };
    return Rows<Achievement>().First(isOfRaids) ? 1 : 0;
}
