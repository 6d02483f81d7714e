// Leads the player to the screen where something is to be done.
#pragma once

#include "core/enums/missions.h"
#include "engine/callback.h"

struct Shortcut;

namespace CommonMissionShortCut {

// The callbacks tell whether it can be reached.
inline void ShortCut(const Shortcut&, engine::Callback<void()> = {}, engine::Callback<void()> = {}) {
    NOT_BUILT("ways to other screens");
}
inline void ShortCut(EnumData::ShortCutType) { NOT_BUILT("ways to other screens"); }

}  // namespace CommonMissionShortCut
