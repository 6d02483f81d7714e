// Collecting the goods that wait in one of the player's towns, from the map and from within.
#pragma once

#include "core/enums/world.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"

namespace Harvest {

struct Taxes {
    int food = 0, silver = 0;
};
// Whether nothing more goes into the nation's stores, which is said on the screen.
bool TellStoresAreFull();
// None when there was nothing, or the server refuses. Of a town under attack the player is told; the callback
// hears how that stands.
engine::RoutineOf<std::optional<Taxes>> CollectTown(
    int townId, engine::Callback<void(EnumData::townStatusType)> onInvaded = {});
// The more, the larger.
engine::Routine ShowOnTopGoods(Taxes taxes);

}  // namespace Harvest
