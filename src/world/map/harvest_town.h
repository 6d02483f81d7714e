// Collecting the goods that wait in one of the player's towns, from the map and from within.
#pragma once

#include "core/enums/world.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"

namespace Harvest {

struct Taxes {
    int food = 0, silver = 0;
};
// Whether the stores are full, so that no more taxes can come in; then the player is told so.
bool TellStoresAreFull();
// The taxes are none when there was nothing to collect, or the server refuses. For a town under attack the
// player is told so, and the callback gets the town's status.
engine::RoutineOf<std::optional<Taxes>> CollectTown(
    int townId, engine::Callback<void(EnumData::townStatusType)> onInvaded = {});
// The effect is larger for more goods.
void ShowOnTopGoods(Taxes taxes);

}  // namespace Harvest
