/*
 * Turns a reward type and id into Rewards ids, weighing the row's thresholds against the player's
 * levels where the type calls for it. Reached steps are collected from the last to the first, so
 * cutting that list to one entry leaves the last reached step.
 */
#include "data/tables/rewards.h"

namespace {

// The rewards of the steps that a level reaches, the last step first.
std::vector<int> ReachedRewards(const Ints& rewards, const Ints& thresholds, int level) {
    std::vector<int> reached;
    // With thresholds 10, 20, 30 and level 25, steps 1 and 0 are added in that order; empty
    // thresholds add nothing.
    for (int step = thresholds.size() - 1; step >= 0; --step)
        if (thresholds[step] <= level) reached.push_back(rewards[step]);
    return reached;
}

std::vector<int> FirstOnly(std::vector<int> rewards) {
    if (rewards.size() > 1) rewards.resize(1);
    return rewards;
}

}  // namespace

std::vector<int> Util::GetRewardID(EnumData::RewardType rType, int id, const RewardLevels& levels) {
    switch (rType) {
        case EnumData::RewardType::Normal:
            return {id};
        case EnumData::RewardType::UserLev:
            if (const RewardRank* row = Rows<RewardRank>()[id])
                return FirstOnly(ReachedRewards(row->reward, row->rank, levels.lord));
            break;
        case EnumData::RewardType::Vip:
            if (const RewardVip* row = Rows<RewardVip>()[id])
                return FirstOnly(ReachedRewards(row->reward, row->vipLv, levels.vip));
            break;
        case EnumData::RewardType::AvgUnitLev:
            if (const RewardLv* row = Rows<RewardLv>()[id])
                return ReachedRewards(row->reward, row->lv, levels.averageUnit);
            break;
    }
    // A missing row or a type without a case ends here, with no rewards.
    return {};
}
