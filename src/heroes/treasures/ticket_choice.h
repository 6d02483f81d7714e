// Some rewards hold a ticket for a treasure, or more runes than there is room for: both are settled before
// the reward is taken.
//
//     const std::optional<int> chosen = co_await TicketChoice::Ask(rewards);
//     if (!chosen) co_return;
#pragma once

#include <optional>
#include <vector>

#include "engine/routine.h"
#include "player/reward_info.h"

namespace TicketChoice {

// The treasure (Items id) that the player wants, for "selectedId"; 0 when there is nothing to choose. None:
// the player wants no reward yet, or can't have it.
engine::RoutineOf<std::optional<int>> Ask(std::vector<RewardInfo> rewards);

}  // namespace TicketChoice
