#include "player/units/user_soldiers.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "player/contests/opponent_user_data.h"
#include "support/known_player.h"

TEST(UserSoldierDecks, HoldEachKindTwiceAtMost) {
    UserSoldierDecks decks;
    decks.Deserialize(ParseJson(R"({"soldierDecks":{"upserted":[
        {"deck_id":1,"soldier1":7,"soldier2":7,"soldier3":8,"soldier4":9},
        {"deck_id":2,"soldier1":7,"soldier2":7,"soldier3":7,"soldier4":9}]}})"));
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
    decks.Remove(2);
    EXPECT_TRUE(decks.CheckMultipleSoldierDeck());
}

TEST(UserSoldiers, StandInTheDefenceOfATown) {
    KnownPlayer player{{"Towns", "id:int\tbattleMap:int\n5\t50\n"},
                       {"Units", "id:int\tname:text\n77\t창병\n"},
                       {"Soldiers", "id:int\tunitId:int\n7\t77\n"}};
    const char* const defence = R"({"towns":{"upserted":[{"town_id":5,"deck_id":1}]},
        "soldierDecks":{"upserted":[{"deck_id":1,"soldier1":8,"soldier2":7}]},
        "soldiers":{"upserted":[{"srl":1,"soldier_id":7,"lev":3}]}})";
    OpponentUserData::instance().Deserialize(ParseJson(defence));
    const auto placed = [](int battleMapId, int slot) {
        int unitId = 1;
        std::string nick = "A";
        const auto soldier = Util::GetSoldierInfo(unitId, nick, battleMapId, slot);
        return std::to_string(unitId) + " " + nick +
               (soldier ? " " + std::to_string(soldier->soldierLevel) : "");
    };
    EXPECT_EQ(placed(50, 2), "77 창병(용병2:A) 3");
    EXPECT_EQ(placed(50, 1), "1 A") << "the opponent has no such soldier";
    EXPECT_EQ(placed(50, 5), "1 A");
    EXPECT_EQ(placed(51, 2), "1 A");
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::DefenseDeck);
    EXPECT_EQ(placed(50, 2), "1 A") << "the player's own town has no deck";
}
