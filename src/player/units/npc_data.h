// The data of a side that the computer plays, and of units that event scripts create. It is filled from the
// game data or from a player's data, and found like a player's.
#pragma once

#include "player/user_data.h"

class UserTechs;

class NPCData : public UserData {
public:
    explicit NPCData(std::uint64_t uid);

    // AddConsumable and CopyItem return the new serial; 0 when the item doesn't exist.
    std::uint64_t AddConsumable(int itemID, int amount);  // throws for items that aren't consumable
    std::uint64_t CopyItem(const UserData& srcUserData, std::uint64_t itemSrl);
    // Copies the hero together with the treasures that it wears.
    void CopyUnit(const UserData& srcUserData, int unitId);
    // Shares the entries of srcTechs, so their levels stay those of the owner.
    void CopyTech(const UserTechs& srcTechs);
};

// Each side's data is made when it is first asked for, and again after it was removed from the UserDataSet.
// It is null while another player has its id.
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
