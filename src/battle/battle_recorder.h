// Keeps what a battle did, so that it can be undone.
#pragma once

#include <cstdint>
#include <string_view>

#include "engine/log.h"

namespace BattleRecorder::Manager {

int UndoTurnCost();  // in gold

// The battle that the account has left unfinished on this device; 0 without one. That of another account is dropped.
inline std::uint64_t ReadBattleSrl(std::string_view /*authId*/) { return NOT_BUILT("unfinished battles"); }

}  // namespace BattleRecorder::Manager
