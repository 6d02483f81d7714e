// The hall that covers the world map, where the player's representative heroes stand.
#pragma once

#include "engine/object.h"

namespace ZorvikLobby {

class Controller : public engine::Component {
public:
    static inline bool forcedLobby = false;  // the world map always opens with it
    bool isLobbyOn = false;
    bool isTransiting = false;  // it is opening or closing
    void UpdateLobby() { NOT_BUILT("the lobby over the world map"); }
    void CloseLobby() {}
};

}  // namespace ZorvikLobby
