// The data of the opponent whom the player is about to fight.
#pragma once

#include "player/user_data.h"

class OpponentUserData : public UserData {
public:
    static OpponentUserData& instance();
    // Reads the opponent from a reply. The tutorial can replace the opponent in the town that the player acts
    // on.
    void Deserialize(const JsonObject& opponentData);

private:
    void OverrideMatchPreset(const struct MatchPreset& match, int townId);
};
