// Which formation and which heroes a player sends into which war.
#pragma once

#include "player/records.h"

struct UserPvpDeck {
    std::uint64_t srl = 0;
    std::uint64_t formationSrl = 0, groupSrl = 0;  // UserBattleFormation, UserUnitGroup
    int warId = 0;                                 // of an annihilation war or a competition; 0: any other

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
