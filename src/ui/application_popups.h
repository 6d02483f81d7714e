// What the client itself has to say to the player: lost connections, updates, maintenance.
#pragma once

#include <string_view>

namespace Util {

// Whether to send the failed request again or to go back to the title.
void ShowRetryRequestPopup(std::string_view failReason);
// The session is over; without a message of the server, a general one.
void ShowDisconnectedErrorPopup(std::string_view message);
// This version is no longer served; leads to the store.
void ShowClientUpdatePopup();

}  // namespace Util
