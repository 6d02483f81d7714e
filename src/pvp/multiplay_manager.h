// The session of a real-time match with its server.
#pragma once

#include "core/enums/modes.h"
#include "core/singleton.h"
#include "engine/callback.h"
#include "engine/log.h"

class MultiplayManager : public Singleton<MultiplayManager> {
public:
    static inline engine::Event<> OnMultiplayModeChanged;  // another kind of match, or against a friend
    bool isConnected() const { return NOT_BUILT("real-time matches"); }
    void DisconnectByQuit() { NOT_BUILT("real-time matches"); }  // tells that the player has given up
    void Disconnect() { NOT_BUILT("real-time matches"); }

    // Somebody of the match has come or gone.
    engine::Event<std::uint64_t, EnumData::MultiplayUserState> OnMultiplayUserStateChanged;
    // Where the last thing that a player has done left the battle's random list.
    int GetLastRandomIndex() const { return NOT_BUILT("real-time matches"); }
};
