// The pedlar: who rescues him in an instance may buy in his shop for a while.
#pragma once

#include <memory>

#include "core/date_time.h"

class UserInstance;

namespace PedlarStateManager {

inline DateTime packManShopLimit = DateTime::MinValue;         // his shop is open until then
std::shared_ptr<UserInstance> GetActivePackManUserInstance();  // in which he waits for help; or none

}  // namespace PedlarStateManager
