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
    int GetUserSoldierLevel(int soldierId) const {  // 1 also for a soldier that the player hasn't
        const Pointer& soldier = GetUserSoldier(soldierId);
        return soldier ? soldier->soldierLevel : 1;
    }
    // Adds a soldier that the server doesn't know.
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
    static constexpr std::array firstSoldiers{1600208, 1600210, 1600212, 1600208};  // of a new deck
    std::array<int, firstSoldiers.size()> soldierIds{};                             // Soldiers ids

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", uid);
        json.Read("deck_id", deckId);
        for (std::size_t i = 0; i < soldierIds.size(); ++i)
            json.Read("soldier" + std::to_string(i + 1), soldierIds[i]);
    }
    void SetDefaultDeck() { soldierIds = firstSoldiers; }
};

namespace Util {

// The mercenary in a slot, 1 to 4, of the defended town's deck. If there is one, unitId and nick become the
// mercenary's.
UserSoldiers::Pointer GetSoldierInfo(int& unitId, std::string& nick, int slot);

}  // namespace Util

class UserSoldierDecks : public Records<UserSoldierDeck, int> {
public:
    UserSoldierDecks() : Records("soldierDecks", "deck_id") {}

    // A deck may have no more than two soldiers of a kind. The checks tell whether a soldier can stand in a
    // slot, from 1, and whether all decks keep to the rule.
    bool CheckDuplicateSoldierDeck(int deckId, int slot, int soldierId) const;
    bool CheckMultipleSoldierDeck() const;
};
