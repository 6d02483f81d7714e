// What has happened to the player's towns.
#pragma once

#include "engine/log.h"

namespace PanelHistory {

inline void Show() { NOT_BUILT("the history of attacks on towns"); }
inline bool HasNewHistory() { return false; }  // something in it waits for the player
inline void Refresh() {}
inline void Close() {}

}  // namespace PanelHistory
