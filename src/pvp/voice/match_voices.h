// Who hears whom in matches: whoever watches a player, that player; and all who have met for a friendly
// match, each other.
#pragma once

#include "core/json.h"

namespace MatchVoices {

// Both ask first whether anybody is there.
void JoinHost();     // of the match that the player watches
void JoinFriends();  // … or has met for
void OpenFriends();  // the player is the first one there

void OnInvited(const JsonObject& data);  // a player who is watched can be heard …
void OnEnded(const JsonObject& data);    // … or not any more
void Leave();

}  // namespace MatchVoices
