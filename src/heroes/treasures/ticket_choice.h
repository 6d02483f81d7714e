// Questions before a reward is taken: it may hold a ticket for a treasure of the player's choice, or more
// runes than there is room for.
//
//     const std::optional<int> chosen = co_await TicketChoice::Ask(rewards);
//     if (!chosen) co_return;
#pragma once

#include <optional>
#include <vector>

#include "engine/objects/routine.h"
#include "player/goods/reward_info.h"

namespace TicketChoice {

// The chosen treasure (Items id) for the request's "selectedId"; 0 when there is nothing to choose. None when
// the player cancels, or can't take the reward.
engine::RoutineOf<std::optional<int>> Ask(
    std::vector<RewardInfo> rewards,
    const char* noRoomForRunes = "보패 보유량을 초과하여\n보상을 수령할 수 없습니다.");

}  // namespace TicketChoice
