// The formation and the heroes that a player sends into each war.
#pragma once

#include "player/records.h"

struct UserPvpDeck {
    std::uint64_t srl = 0;
    std::uint64_t formationSrl = 0, groupSrl = 0;  // srl of the UserBattleFormation and of the UserUnitGroup
    int warId = 0;  // the id of an annihilation war or a competition; 0: any other war

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("formation_srl", formationSrl);
        json.Read("group_srl", groupSrl);
        json.Read("war_id", warId);
    }
};

class UserPvpDecks : public Records<UserPvpDeck> {
public:
    UserPvpDecks() : Records("pvpDecks") {}

    const Pointer& GetUserPvpDeckByWarId(int warId) const { return First(&UserPvpDeck::warId, warId); }
};
