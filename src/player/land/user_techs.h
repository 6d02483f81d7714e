// The technologies of a player.
#pragma once

#include "player/records.h"

struct UserTech {
    std::uint64_t srl = 0, uid = 0;
    int techId = 0;  // Teches id
    int level = 0;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", uid);
        json.Read("tech_id", techId);
        json.Read("lev", level);
    }
};

class UserTechs : public Records<UserTech, int> {
public:
    UserTechs() : Records("techs", "tech_id") {}

    // Whether the player has looked at a technology since it could reach this level, which the device
    // remembers. SetNewTagDeactivation returns false when the player had already looked.
    static bool IsNewTagDeactivated(int techId, int checkLevel);
    static bool SetNewTagDeactivation(int techId, int currLevel);
};

struct Tech;

namespace Util {

// The level that the player has reached in a technology, and whether the technology before it is complete.
int GetTechUserLevel(const Tech& tech);
bool HasRankForTech(const Tech& tech, int level);  // the player's rank is enough to research the next level
bool IsTechUpgradable(const Tech& tech);
// Whether the player could research the next level and hasn't looked at the technology since.
bool IsTechNeedNewTag(const Tech& tech, int level);
int GetNeedNewTagTechCount();

}  // namespace Util
