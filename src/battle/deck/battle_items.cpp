// The items that the server lets the player find in the running battle.
#include "core/battle/scene_data_pipe.h"
#include "player/goods/reward_info.h"

// Takes the first unused reward of the set and marks it used before looking for an item, so a set
// without one is used up too and gives null.
const RewardInfo* SceneDataPipe::GetBattleItem(int rewardId) {
    const auto found = std::ranges::find_if(battleRewardItems, [=](const BattleReward& reward) {
        return !reward.applyed && reward.setId == rewardId;
    });
    if (found == battleRewardItems.end()) return nullptr;
    found->applyed = true;
    const auto item = std::ranges::find(*found->rewardInfo, RewardInfo::Type::Item, &RewardInfo::type);
    return item == found->rewardInfo->end() ? nullptr : &*item;
}

// Finds the reward by the entry's address, so it needs the very reference from GetBattleItem; a
// copy would match nothing.
void SceneDataPipe::GiveBackBattleItem(int rewardId, const RewardInfo& rewardInfo) {
    const auto found = std::ranges::find_if(battleRewardItems, [&](const BattleReward& reward) {
        return reward.applyed && reward.setId == rewardId &&
               std::ranges::any_of(*reward.rewardInfo,
                                   [&](const RewardInfo& each) { return &each == &rewardInfo; });
    });
    if (found != battleRewardItems.end()) found->applyed = false;
}

// Anything but an array leaves the old rewards in place. Otherwise they are dropped, and pointers
// from GetBattleItem must not be used afterwards.
void SceneDataPipe::DeserializeBattleRewards(const json::value& rewards) {
    if (!rewards.is_array()) return;
    battleRewardItems.clear();
    for (const json::value& each : rewards.get_array()) {
        const JsonObject reward(each);
        const auto entries = std::make_shared<const std::vector<RewardInfo>>(
            RewardInfo::Deserialize(reward.Object("rewardItems")));
        constexpr int most = 1000;  // a reply can claim any count
        // A count of 3 adds three rewards sharing one list of entries; 5000 is cut to 1000.
        for (int left = std::min(reward.Get("count", 0), most); left > 0; --left)
            battleRewardItems.push_back({reward.Get("setId", 0), entries});
    }
}
