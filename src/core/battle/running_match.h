// The real-time match that the player is in or watches, for the rest of the game. The match's session keeps
// these values.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "core/enums/units.h"

struct RunningMatch {
    // The two who fight: the player, or the watched player, against the opponent.
    std::uint64_t hostUid = 0, opponentUid = 0;

    std::map<std::uint64_t, EnumData::CampLocation> camps;  // the side of the map on which each player fights
    std::map<std::uint64_t, std::string> nationNames;       // players' nation names, as they wrote them
    // Levels of research by research id, for each player of the match. From the moment in which opponents are
    // found until the end, they count in place of the players' present research.
    std::map<std::uint64_t, std::map<int, int>> techs;
    std::map<std::uint64_t, std::vector<int>> unitRelations;  // completed relations (RelationLists ids)

    bool isNormalBattle = false;    // a match against an opponent whom the server has found
    bool isFriendlyBattle = false;  // a match against an invited player; it counts for nothing
    bool isReplayBattle = false;    // an old match is shown again
    bool isWatchingBattle = false;  // a match of other players is watched
    bool willFinishWatch = false;   // the watched match is being left

    bool isPending = false;  // something is still to come from the server, or to be shown: time stands still

    bool isContinuedBattle = false;           // the player comes back into a running battle
    bool isLoadingBattleForWatching = false;  // the client catches up with a watched battle
};

inline RunningMatch runningMatch;
