#include "data/tables/rankings.h"

#include "data/permanent_data.h"

std::vector<const Tier*> PermanentDataUtil::GetCompetitionTiers() {
    return PermanentData::instance().tiers.Where(
        [](const Tier& tier) { return tier.type == ToInt(EnumData::TierType::Competition); });
}

Text PermanentDataUtil::GetCompetitionTierIconByTierGrade(int tierGrade) {
    const Tier* const tier = PermanentData::instance().tiers.First([&](const Tier& row) {
        return row.type == ToInt(EnumData::TierType::Competition) && row.tier == tierGrade;
    });
    return tier ? tier->icon : Text();
}

const League* Util::GetDefaultLeague(EnumData::LeagueType type) {
    return PermanentData::instance().leagues.First(&League::leagueType, ToInt(type));
}
const Tier* Util::GetDefaultTier(EnumData::TierType type) {
    return PermanentData::instance().tiers.First(
        [&](const Tier& row) { return row.type == ToInt(type) && row.minPoint <= 0 && row.maxPoint >= 0; });
}
const Tier* Util::GetLeagueTierByPoint(int leagueId, EnumData::TierType type, int point) {
    return PermanentData::instance().tiers.First([&](const Tier& row) {
        return row.type == ToInt(type) && row.leagueId == leagueId && row.minPoint <= point &&
               row.maxPoint >= point;
    });
}
