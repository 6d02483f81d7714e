// The buttons over the world map that lead to everything else. Where there is no such panel, nothing happens.
#pragma once

#include "engine/log.h"

namespace PanelWorldMapMain {

inline bool GetActive() { return true; }  // the map's first step ends once it is there
inline void SetActive(bool /*active*/) {}
inline void Toggle(bool /*active*/) {}
inline void ToggleWorldmapUI(bool /*active*/) { NOT_BUILT("the buttons over the world map"); }
inline void UpdateTitleLabel(bool /*isLobbyOn*/) {}
inline void CheckInstanceButtonLimitTag() {}

}  // namespace PanelWorldMapMain
