// The pedlar: who rescues him in an instance may buy in his shop for a while.
#pragma once

#include <memory>

#include "core/date_time.h"
#include "engine/objects/routine.h"

class UserInstance;

namespace PedlarStateManager {

constexpr int PEDLAR_INSTANCE_TYPE = 11;                // Instance::type
inline DateTime packManShopLimit = DateTime::MinValue;  // his shop is open until then
bool IsShopOpen();
std::shared_ptr<UserInstance> GetActivePackManUserInstance();  // in which he waits for help; or none
std::shared_ptr<UserInstance> GetPedlarUserInstance();         // in which he was freed last; or none

// After a battle: whether he has turned up somewhere.
inline bool newPedlarInstanceOpened = false;
engine::Routine CheckPedlarConditionAndProcess();
engine::Routine CheckPedlarFocibly();  // whatever has happened before
// Each ends when the player has seen it, or after a while when nobody looks (InstanceRun).
engine::Routine ShowPedlarRescued();
engine::Routine ShowPedlarDespoiled();
engine::Routine ShowPedlarInstanceFoundEffect();

}  // namespace PedlarStateManager
