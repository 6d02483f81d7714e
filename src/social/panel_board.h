// Where players write about heroes and treasures.
#pragma once

#include "core/enums/shops.h"
#include "engine/log.h"

namespace PanelBoard {

inline void Show(EnumData::BoardType, int /*id*/) { NOT_BUILT("boards with comments of players"); }

}  // namespace PanelBoard
