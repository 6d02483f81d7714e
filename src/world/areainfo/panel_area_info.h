// What is known of a place on the world map, beside it, and what the player can do there.
#pragma once

#include "engine/log.h"

namespace PanelAreaInfo {

inline void Show(int /*townId*/) { NOT_BUILT("what is known of places on the world map"); }
inline void ShowBattleField(int /*battleFieldId*/) {}
inline void ShowInstance(int /*instanceId*/) {}
inline void RefreshUI() {}
inline void ClosePopup() {}

}  // namespace PanelAreaInfo
