// A cell for an item that is given for seals, with the number of seals that it takes.
#pragma once

#include "engine/objects/object.h"
#include "player/goods/reward_info.h"

class SealRewardGridItem : public engine::Component {
public:
    // A grade of 0 shows the item alone. Throws for a reward without an id.
    void UpdateUI(const RewardInfo& reward, int grade);
};
