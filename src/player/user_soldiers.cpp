/*
 * Checks that no soldier stands more than twice in a deck: for one deck with a proposed change,
 * tried on a copy, or for all decks as stored.
 */
#include "player/user_soldiers.h"

#include "player/user_data.h"

PLAYER_PART(UserSoldiers)
PLAYER_PART(UserSoldierDecks)

bool UserSoldierDecks::CheckDuplicateSoldierDeck(int deckId, int slot, int soldierId) const {
    const Pointer& deck = (*this)[deckId];
    if (!deck) return true;
    auto soldierIds = deck->soldierIds;
    // Slots count from 1, so slot 0 tests the deck unchanged.
    if (slot >= 1 && slot <= 4) soldierIds[static_cast<std::size_t>(slot - 1)] = soldierId;
    return std::ranges::none_of(soldierIds, [&](int id) {
        return (soldierId == 0 || id == soldierId) && std::ranges::count(soldierIds, id) > 2;
    });
}

bool UserSoldierDecks::CheckMultipleSoldierDeck() const {
    return std::ranges::all_of(
        *this, [this](const Pointer& deck) { return CheckDuplicateSoldierDeck(deck->deckId, 0, 0); });
}
