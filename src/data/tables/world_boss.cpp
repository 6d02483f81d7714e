/*
 * Orders a boss's damage rewards and picks a player's tier in a season, by place or by percentage.
 */
#include "data/tables/world_boss.h"

std::vector<const WorldBossDmgReward*> PermanentDataUtil::GetWorldbossDmgRewardList(int worldbossId) {
    auto rewards = Rows<WorldBossDmgReward>().Where(
        [&](const WorldBossDmgReward& reward) { return reward.bossId == worldbossId; });
    std::ranges::stable_sort(rewards, {}, &WorldBossDmgReward::needDamage);
    return rewards;
}

const WorldBossTier* Worldboss::WorldBossUtil::getMyTier(int seasonId, int rank, float percentage) {
    enum RankType { Place, Percentage };
    const WorldBossTier* lowest = nullptr;
    const WorldBossTier* byPercentage = nullptr;
    for (const WorldBossTier& tier : Rows<WorldBossTier>()) {
        if (tier.seasonId != seasonId) continue;
        // The highest grade number is the worst tier, the one given without a place.
        if (!lowest || tier.grade > lowest->grade) lowest = &tier;
        if (rank < 1) continue;
        // Returning at once lets a place tier win over a percentage tier met earlier.
        if (tier.rankType == Place && tier.rankMin <= rank && rank <= tier.rankMax) return &tier;
        // With ranges 0-10 and 10-30, exactly 10 percent falls in the first alone.
        if (!byPercentage && tier.rankType == Percentage && static_cast<float>(tier.rankMin) < percentage &&
            percentage <= static_cast<float>(tier.rankMax))
            byPercentage = &tier;
    }
    return rank < 1 ? lowest : byPercentage;
}
