// Displaying a town on several screens.
#pragma once

#include "core/enums/world.h"
#include "core/texts/localized_text.h"

namespace engine {
class Object;
}
class UserTown;

namespace TownDisplay {

// The town's picture from the map, with roofs in the owner's colour. The view keeps its height.
void ShowPicture(engine::Object* view, const UserTown& town);
LocalizedText CastleSize(const UserTown& town);  // such as "8x8"
// Shows a building's effect; both labels are green when its leader adds to it.
void ShowBuilding(const UserTown& town, EnumData::TownBuildingType building, engine::Object* caption,
                  engine::Object* value);
// The free places in the town's defence; 0 when nobody defends the town.
int FreeDefenceSlots(const UserTown& town);

}  // namespace TownDisplay
