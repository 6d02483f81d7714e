// What the rest of the game asks of the real-time match that the player is in. The match's session keeps it.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/enums/units.h"

struct RunningMatch {
    // Who fight: the player, or who is watched, against whom.
    std::uint64_t hostUid = 0, opponentUid = 0;

    std::map<std::uint64_t, EnumData::CampLocation> camps;  // on which side of the map each fights
    std::map<std::uint64_t, std::string> nationNames;       // as their players call themselves
    // Research of those who take part, by player: levels by research id. From the moment in which opponents
    // are found until the end, this counts in place of what each has researched.
    std::map<std::uint64_t, std::map<int, int>> techs;
    std::map<std::uint64_t, std::vector<int>> unitRelations;  // completed ones (RelationLists ids)

    bool isNormalBattle = false;    // against whom the server has found
    bool isFriendlyBattle = false;  // against whom the player has invited; it counts for nothing
    bool isReplayBattle = false;    // what is shown was fought before …
    bool isWatchingBattle = false;  // … or is fought by others now …
    bool willFinishWatch = false;   // … and is left again

    bool isPending = false;  // something is still to come from the server, or to be shown: time stands still

    bool isContinuedBattle = false;           // the player comes back into a battle
    bool isLoadingBattleForWatching = false;  // … or into somebody else's
};

inline RunningMatch runningMatch;
