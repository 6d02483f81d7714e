// How heroes can be dressed.
#pragma once

#include "engine/log.h"

namespace PopupSkinItemInfo {
inline void ShowChangeUnitSkin(int /*skinId*/) { NOT_BUILT("how a hero looks in other clothes"); }
}  // namespace PopupSkinItemInfo
