#include "data/tables/rankings.h"

#include "core/enums/modes.h"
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
