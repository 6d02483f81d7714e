// Matches that were fought before, as the server has kept them: each order is carried out anew, at the moment of
// the turn at which it was given.
#pragma once

#include "core/date_time.h"
#include "core/json.h"
#include "engine/routine.h"

namespace Multiplay {

// An entry of a list of them.
struct Replay {
    std::uint64_t srl = 0;
    std::string battleKey;
    std::uint64_t uid = 0, opponentId = 0;
    int point = 0, opponentPoint = 0;
    int recommendCount = 0;
    DateTime regDate;

    void Read(const JsonObject& json);
    int battleId() const;  // CompetitionMaps id; 0 for a key that names none
};

// Seen by that player. Whoever can't see it is told why.
void ShowReplay(std::uint64_t uid, const std::string& battleKey);
void FinishReplay();  // nothing is left to be seen
void LeaveReplay();   // back to where it began

}  // namespace Multiplay
