// Covers a real-time match while it waits for the other side, and keeps fingers off it.
#pragma once

#include "core/localized_text.h"
#include "engine/callback.h"

namespace MultiplayIndicator {

// Calls back with the seconds that have passed when time is up, or when it is turned off with a report.
inline void On(const LocalizedText& /*text*/, float /*expire*/, engine::Callback<void(float)> /*onExpire*/) {
    NOT_BUILT("waiting for the other side of a match");
}
inline void Off(bool /*setExpire*/) {}
inline bool isOn() { return false; }

}  // namespace MultiplayIndicator
