// Shows rewards as icons in a grid: what the player gets, or can get. A tap on an icon opens its details.
//
//     Util::AddRewardUI(grid, RewardInfo::Deserialize(reply.packet().Object("rewardSet")), {.scale = 0.8f});
#pragma once

#include <span>

#include "player/goods/reward_info.h"

namespace engine {
class Object;
}
struct BattleField;

namespace Util {

struct RewardIcons {
    float scale = 1;
    int depth = 0;      // the icons' depth among the screen's widgets
    int showLimit = 0;  // the most cells, the last of which tells how many rewards it stands for; 0: no limit
    bool showFirstOne = false;  // only the first reward that has an icon
    bool countable = true;      // icons of items tell how many there are
    bool showsRange = false;    // icons tell the range from which an amount is drawn
    bool takesTaps = true;      // otherwise a tap goes to what lies behind the icons
};
// Replaces what the grid holds. An object that is no grid keeps what it has.
void AddRewardUI(engine::Object* grid, std::span<const RewardInfo> rewards, const RewardIcons& icons = {});
inline void AddRewardUI(engine::Object* grid, const RewardInfo& reward, const RewardIcons& icons = {}) {
    AddRewardUI(grid, std::span(&reward, 1), icons);
}
// Shows what a battle field yields in an hour.
void AddRewardUI(engine::Object* grid, const BattleField& field, const RewardIcons& icons = {});

}  // namespace Util
