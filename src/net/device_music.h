// The game's music falls silent while the device plays music of the player's own.
#pragma once

namespace MusicPlayerPlaybackStateHandler {

void InitPlaybackStateHandler();

}
