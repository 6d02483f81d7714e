// The one place through which the game reaches the services of its platform.
#pragma once

#include <string_view>

namespace PluginManager {

// The publisher's question whether to leave the game.
void ShowEndingBanner();

// What the player owns before a reply changes it, and what has come and gone with it, for the statistics.
void BackUpUserData();
void TrackEventByUserData(std::string_view url);

}  // namespace PluginManager
