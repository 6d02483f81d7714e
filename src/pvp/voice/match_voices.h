// Voice chat in matches: people who watch a player hear that player, and all members of a friendly match's
// room hear each other.
#pragma once

#include "core/json.h"

namespace MatchVoices {

// JoinHost and JoinFriends first ask the server whether the room is open.
void JoinHost();     // the room of the player who is being watched
void JoinFriends();  // the room of the friendly match
void OpenFriends();  // opens the friendly match's room

void OnInvited(const JsonObject& data);  // the watched player can be heard from now on
void OnEnded(const JsonObject& data);    // the watched player can't be heard any more
void Leave();

}  // namespace MatchVoices
