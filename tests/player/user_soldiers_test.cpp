/*
 * Reads two soldier decks and checks which changes would leave a kind in a deck more than twice.
 */
#include "player/user_soldiers.h"

#include <gtest/gtest.h>

TEST(UserSoldierDecks, HoldEachKindTwiceAtMost) {
    UserSoldierDecks decks;
    decks.Deserialize(ParseJson(R"({"soldierDecks":{"upserted":[
        {"deck_id":1,"soldier1":7,"soldier2":7,"soldier3":8,"soldier4":9},
        {"deck_id":2,"soldier1":7,"soldier2":7,"soldier3":7,"soldier4":9}]}})"));
    // Places count from 1, and place 0 asks about the deck as it stands. With 7 in place 3, deck 1
    // would hold 7, 7, 7, 9.
    const struct {
        int deckId, slot, soldierId;
        bool isAllowed;
    } cases[] = {
        {1, 3, 7, false}, {1, 1, 7, true}, {1, 0, 0, true},
        {2, 0, 0, false}, {2, 4, 8, true},  // the kind that is too many was not chosen now
        {9, 1, 7, true},                    // no such deck
    };
    for (const auto& [deckId, slot, soldierId, isAllowed] : cases)
        EXPECT_EQ(decks.CheckDuplicateSoldierDeck(deckId, slot, soldierId), isAllowed)
            << "deck " << deckId << ", place " << slot << ", soldiers " << soldierId;
    EXPECT_FALSE(decks.CheckMultipleSoldierDeck());
    // Deck 2 alone breaks the rule.
    decks.Remove(2);
    EXPECT_TRUE(decks.CheckMultipleSoldierDeck());
}
