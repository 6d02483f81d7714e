// What has happened to the player's towns.
#pragma once

#include "engine/log.h"

namespace PanelHistory {

inline void Show() { NOT_BUILT("the history of attacks on towns"); }
inline void Refresh() {}
inline void Close() {}

}  // namespace PanelHistory
