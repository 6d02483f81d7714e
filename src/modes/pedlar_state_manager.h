// The pedlar: who rescues him in an instance may buy in his shop for a while.
#pragma once

#include <memory>

#include "core/date_time.h"
#include "engine/routine.h"

class UserInstance;

namespace PedlarStateManager {

constexpr int PEDLAR_INSTANCE_TYPE = 11;                       // Instance::type
inline DateTime packManShopLimit = DateTime::MinValue;         // his shop is open until then
std::shared_ptr<UserInstance> GetActivePackManUserInstance();  // in which he waits for help; or none

// After a battle: whether he has turned up somewhere.
inline bool newPedlarInstanceOpened = false;
inline engine::Routine CheckPedlarConditionAndProcess() {
    NOT_BUILT("pedlars who turn up after battles");
    co_return;
}
// Each ends when the player has seen it.
inline engine::Routine ShowPedlarRescued() {
    NOT_BUILT("the thanks of pedlars");
    co_return;
}
inline engine::Routine ShowPedlarInstanceFoundEffect() {
    NOT_BUILT("the sign that a pedlar was found");
    co_return;
}

}  // namespace PedlarStateManager
