// The pedlar: players who rescue him in an instance may buy in his shop for a while.
#pragma once

#include <memory>

#include "core/date_time.h"
#include "core/of_player.h"
#include "data/tables/instances.h"
#include "engine/objects/routine.h"

class UserInstance;

namespace PedlarStateManager {

constexpr int PEDLAR_INSTANCE_TYPE = Instance::pedlar;
inline DateTime packManShopLimit = DateTime::MinValue;  // when the pedlar's shop closes
bool IsShopOpen();
// the instance in which the pedlar waits for help; or none
std::shared_ptr<UserInstance> GetActivePackManUserInstance();
// the instance in which the pedlar was freed last; or none
std::shared_ptr<UserInstance> GetPedlarUserInstance();

// Set after a battle when the pedlar has appeared in an instance.
inline bool newPedlarInstanceOpened = false;
// The player reads a battle's result before hearing of the pedlar who has appeared, and may fight again
// first.
inline OfPlayer<bool> isPedlarUntold;
bool TakePedlarToTell();  // whether the player is to hear of him now, if he is still there
engine::Routine CheckPedlarConditionAndProcess();
engine::Routine CheckPedlarFocibly();  // asks the server again, whatever it has told before
// Each effect ends when the player has seen it; during a run of instances it ends by itself.
engine::Routine ShowPedlarRescued();
engine::Routine ShowPedlarDespoiled();
engine::Routine ShowPedlarInstanceFoundEffect();

}  // namespace PedlarStateManager
