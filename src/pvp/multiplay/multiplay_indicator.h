// Covers a real-time match while it waits for the opponent or the server, and blocks input. Urgent popups can
// be answered meanwhile: the wait may depend on them, as when a request asks whether to try again.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"

namespace MultiplayIndicator {

// Without expire the indicator is shown at once. With it, the indicator is shown when the wait takes longer
// than three seconds, and onExpire gets the seconds that have passed: after expire seconds, or earlier by
// Off(true).
void On(const LocalizedText& text, float expire = 0, engine::Callback<void(float)> onExpire = {});
void Off(bool setExpire = false);
bool isOn();

}  // namespace MultiplayIndicator

// MultiplayUserStatusPopup warns of a shaky line to the opponent while the match hasn't begun.
namespace MultiplayUserStatusPopup {

void On(const LocalizedText& description);
void Off();
bool activated();

}  // namespace MultiplayUserStatusPopup
