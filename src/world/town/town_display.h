// What several screens tell of a town.
#pragma once

#include "core/enums/world.h"
#include "core/texts/localized_text.h"

namespace engine {
class Object;
}
class UserTown;

namespace TownDisplay {

// As it looks on the map, its roofs in the owner's colour. The view keeps its height.
void ShowPicture(engine::Object* view, const UserTown& town);
LocalizedText CastleSize(const UserTown& town);  // "8x8"
// What a building does at its level; both labels are green when its leader adds to that.
void ShowBuilding(const UserTown& town, EnumData::TownBuildingType building, engine::Object* caption,
                  engine::Object* value);
// Places where somebody could still join the town's defenders; none while nobody defends it.
int FreeDefenceSlots(const UserTown& town);

}  // namespace TownDisplay
