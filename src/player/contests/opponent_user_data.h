// The data of the player whom this one is about to fight.
#pragma once

#include "player/user_data.h"

class OpponentUserData : public UserData {
public:
    static OpponentUserData& instance();
    // Where the tutorial wants another opponent in the town that the world map is about, this becomes that
    // one.
    void Deserialize(const JsonObject& opponentData);

private:
    void OverrideMatchPreset(const struct MatchPreset& match, int townId);
};
