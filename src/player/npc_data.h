// The data of a side that the computer plays, and of units that event scripts put on the stage: filled from
// the game data, found like a player's.
#pragma once

#include "player/user_data.h"

class NPCData : public UserData {
public:
    explicit NPCData(std::uint64_t uid);
};

// Each side's is made when it is first asked for, and anew after it was taken out of the UserDataSet. None
// while somebody else has its id.
namespace OwnAllyData {
NPCData* instance();
}
namespace EnemyData {
NPCData* instance();
}
namespace EnemyAllyData {
NPCData* instance();
}
namespace EventNPCData {
NPCData* instance();
}
