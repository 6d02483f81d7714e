// Some rewards hold a ticket for a treasure, or more runes than there is room for: both are settled before
// the reward is taken.
//
//     const std::optional<int> chosen = co_await TicketChoice::Ask(rewards);
//     if (!chosen) co_return;
#pragma once

#include <optional>
#include <vector>

#include "engine/objects/routine.h"
#include "player/goods/reward_info.h"

namespace TicketChoice {

// The treasure (Items id) that the player wants, for "selectedId"; 0 when there is nothing to choose. None:
// the player wants no reward yet, or can't have it.
engine::RoutineOf<std::optional<int>> Ask(
    std::vector<RewardInfo> rewards,
    const char* noRoomForRunes = "보패 보유량을 초과하여\n보상을 수령할 수 없습니다.");

}  // namespace TicketChoice
