// The one place through which the game reaches the services of its platform.
#pragma once

namespace PluginManager {

// The publisher's question whether to leave the game.
void ShowEndingBanner();

}  // namespace PluginManager
