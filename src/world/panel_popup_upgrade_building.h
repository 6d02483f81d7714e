// Raises the level of a town's building, or of the nation's stores.
#pragma once

#include "core/enums/world.h"
#include "engine/log.h"

namespace PanelPopupUpgradeBuilding {

inline void Show(EnumData::TownBuildingType) { NOT_BUILT("buildings with a higher level"); }

}  // namespace PanelPopupUpgradeBuilding
