// Clearing instances at once, without a battle: for free clears of the day, and for tickets after those.
#pragma once

#include <memory>
#include <vector>

#include "engine/objects/callback.h"

class UserInstance;
struct Instance;

namespace AutoClear {

using List = std::vector<std::shared_ptr<UserInstance>>;
// Called with the cleared instances, before the player sees their rewards.
using OnCleared = engine::Callback<void(const List&)>;

// Asks the player first, or tells why the instance can't be cleared.
void Clear(std::shared_ptr<UserInstance> instance, OnCleared onCleared);
// Clears all instances that are left in the same state, or among the day's silver mines.
void ClearAllLike(const Instance& instance, OnCleared onCleared);
bool CanClearAllLike(const Instance& instance);

}  // namespace AutoClear
