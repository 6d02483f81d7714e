#include "data/tables/world_boss.h"

#include "data/permanent_data.h"

std::vector<const WorldBossDmgReward*> PermanentDataUtil::GetWorldbossDmgRewardList(int worldbossId) {
    auto rewards = Tables().worldBossDmgRewards.Where(
        [&](const WorldBossDmgReward& reward) { return reward.bossId == worldbossId; });
    std::ranges::stable_sort(rewards, {}, &WorldBossDmgReward::needDamage);
    return rewards;
}
