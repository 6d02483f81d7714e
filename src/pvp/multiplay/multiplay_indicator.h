// Covers a real-time match while it waits for the other side, and keeps fingers off it.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"

namespace MultiplayIndicator {

// Without an expiry it is seen at once. Otherwise only when the wait takes longer than three seconds, and it
// calls back with the seconds that have passed when time is up, or when it is turned off with a report.
void On(const LocalizedText& text, float expire = 0, engine::Callback<void(float)> onExpire = {});
void Off(bool setExpire = false);
bool isOn();

}  // namespace MultiplayIndicator

// The opponent's connection is unstable: told before a battle.
namespace MultiplayUserStatusPopup {

void On(const LocalizedText& description);
void Off();
bool activated();

}  // namespace MultiplayUserStatusPopup
