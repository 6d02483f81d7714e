// A row in a list of rewards: icon, name and amount.
#pragma once

#include "engine/objects/object.h"
#include "player/goods/reward_info.h"

class RewardListItem : public engine::Component {
public:
    void SetReward(const RewardInfo& reward) const;
};
