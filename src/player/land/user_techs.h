// What a player has researched.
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

    // Whether the player who plays here has looked at a technology since it could reach this level. The
    // device remembers it. Setting it answers false when it was known.
    static bool IsNewTagDeactivated(int techId, int checkLevel);
    static bool SetNewTagDeactivation(int techId, int currLevel);
};

struct Tech;

namespace Util {

// Of the player here: the level that a technology has reached, and whether the one before it is done.
int GetTechUserLevel(const Tech& tech);
bool HasRankForTech(const Tech& tech, int level);  // to research it further
bool IsTechUpgradable(const Tech& tech);
// The player could research it further, and hasn't looked at it since.
bool IsTechNeedNewTag(const Tech& tech, int level);
int GetNeedNewTagTechCount();

}  // namespace Util
