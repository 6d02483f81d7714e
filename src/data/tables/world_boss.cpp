#include "data/tables/world_boss.h"

std::vector<const WorldBossDmgReward*> PermanentDataUtil::GetWorldbossDmgRewardList(int worldbossId) {
    auto rewards = Rows<WorldBossDmgReward>().Where(
        [&](const WorldBossDmgReward& reward) { return reward.bossId == worldbossId; });
    std::ranges::stable_sort(rewards, {}, &WorldBossDmgReward::needDamage);
    return rewards;
}
