// A player's soldiers, and the decks of four that defend towns.
#pragma once

#include "player/records.h"

struct UserSoldier {
    std::uint64_t srl = 0, uid = 0;
    int soldierId = 0;  // Soldiers id
    int soldierLevel = 0;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", uid);
        json.Read("soldier_id", soldierId);
        json.Read("lev", soldierLevel);
    }
};

class UserSoldiers : public Records<UserSoldier> {
public:
    UserSoldiers() : Records("soldiers") {}

    const Pointer& GetUserSoldier(int soldierId) const { return First(&UserSoldier::soldierId, soldierId); }
    int GetUserSoldierLevel(int soldierId) const {  // 1 also without one
        const Pointer& soldier = GetUserSoldier(soldierId);
        return soldier ? soldier->soldierLevel : 1;
    }
    // One that the server knows nothing of.
    void AddSoldier(std::uint64_t uid, int soldierId, int level) {
        do ++ms_srl;
        while (byKey().ContainsKey(ms_srl));
        Add(ms_srl, std::make_shared<UserSoldier>(UserSoldier{ms_srl, uid, soldierId, level}));
    }

private:
    static inline std::uint64_t ms_srl = 0;
};

struct UserSoldierDeck {
    std::uint64_t srl = 0, uid = 0;
    int deckId = 0;
    std::array<int, 4> soldierIds{};  // Soldiers ids

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", uid);
        json.Read("deck_id", deckId);
        for (std::size_t i = 0; i < soldierIds.size(); ++i)
            json.Read("soldier" + std::to_string(i + 1), soldierIds[i]);
    }
    // What a new deck begins with.
    void SetDefaultDeck() { soldierIds = {1600208, 1600210, 1600212, 1600208}; }
};

namespace Util {

// The mercenary in that place, 1 to 4, of the defence of the town to which the map belongs: the opponent's,
// or the player's own. With one, the unit that was to stand there becomes the mercenary's and is named after
// it.
UserSoldiers::Pointer GetSoldierInfo(int& unitId, std::string& nick, int battleMapId, int slot);

}  // namespace Util

class UserSoldierDecks : public Records<UserSoldierDeck, int> {
public:
    UserSoldierDecks() : Records("soldierDecks", "deck_id") {}

    // No kind may take more than two places of a deck: whether it can stand in that place, from 1, and
    // whether all decks as they are keep to that.
    bool CheckDuplicateSoldierDeck(int deckId, int slot, int soldierId) const;
    bool CheckMultipleSoldierDeck() const;
};
