// The data of a side that the computer plays, and of units that event scripts put on the stage: filled from
// the game data, found like a player's.
#pragma once

#include "player/user_data.h"

class UserTechs;

class NPCData : public UserData {
public:
    explicit NPCData(std::uint64_t uid);

    // Each answers the new serial, and 0 for what isn't there to be taken.
    std::uint64_t AddConsumable(int itemID, int amount);  // throws for other items
    std::uint64_t CopyItem(const UserData& srcUserData, std::uint64_t itemSrl);
    // With the treasures that the hero wears.
    void CopyUnit(const UserData& srcUserData, int unitId);
    // The same research, whose levels stay those of its owner.
    void CopyTech(const UserTechs& srcTechs);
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
