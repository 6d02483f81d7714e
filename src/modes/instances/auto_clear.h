// Clearing instances at once, without a battle: for free clears of the day, and for tickets after those.
#pragma once

#include <memory>
#include <vector>

#include "engine/objects/callback.h"

class UserInstance;
struct Instance;

namespace AutoClear {

using List = std::vector<std::shared_ptr<UserInstance>>;
// Hears of those that were cleared, before the player sees what they have brought.
using OnCleared = engine::Callback<void(const List&)>;

// Asks first; tells why when it can't be done.
void Clear(std::shared_ptr<UserInstance> instance, OnCleared onCleared);
// All that are left beside it: in its state, or among the silver mines of the day.
void ClearAllLike(const Instance& instance, OnCleared onCleared);
bool CanClearAllLike(const Instance& instance);

}  // namespace AutoClear
