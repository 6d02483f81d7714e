/*
 * Checks the soldiers that a player puts into decks: how often one kind may stand in a deck, and
 * who takes a place in the defence of a town. The defence goes from the town to its deck, from the
 * place in the deck to a kind of soldier, and from there to the player's own soldier of that kind.
 * Whose town it is depends on the battle mode.
 */
#include "player/units/user_soldiers.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "player/contests/opponent_user_data.h"
#include "player/land/user_towns.h"
#include "support/known_player.h"
#include "world/map/world_map_control_flow.h"

TEST(UserSoldierDecks, HoldEachKindTwiceAtMost) {
    UserSoldierDecks decks;
    decks.Deserialize(ParseJson(R"({"soldierDecks":{"upserted":[
        {"deck_id":1,"soldier1":7,"soldier2":7,"soldier3":8,"soldier4":9},
        {"deck_id":2,"soldier1":7,"soldier2":7,"soldier3":7,"soldier4":9}]}})"));
    // Places count from 1, and the choice is tried in place of what stands there: 7 in place 3 of
    // deck 1 would be the third one, while 7 in place 1 replaces itself. Place 0 with soldier 0
    // asks about the deck as it stands.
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
    // Looks at all decks, so the three of a kind in deck 2 are enough to fail it.
    EXPECT_FALSE(decks.CheckMultipleSoldierDeck());
    decks.Remove(2);
    EXPECT_TRUE(decks.CheckMultipleSoldierDeck());
}

TEST(UserSoldiers, StandInTheDefenceOfATown) {
    KnownPlayer player{{"Towns", "id:int\tbattleMap:int\n4\t50\n5\t50\n"},
                       {"Units", "id:int\tname:text\n77\t창병\n"},
                       {"Soldiers", "id:int\tunitId:int\n7\t77\n"}};
    // One text serves both players; only the town differs, 5 for the opponent and 4 for the
    // player.
    const std::string defence = R"({"towns":{"upserted":[{"town_id":5,"deck_id":1}]},
        "soldierDecks":{"upserted":[{"deck_id":1,"soldier1":8,"soldier2":7}]},
        "soldiers":{"upserted":[{"srl":1,"soldier_id":7,"lev":3}]}})";
    OpponentUserData::instance().Deserialize(ParseJson(defence));
    Mine().Deserialize(ParseJson(text::Replace(defence, "\"town_id\":5", "\"town_id\":4")));
    SceneDataPipe& battle = SceneDataPipe::instance();
    // The unit and the nick are passed by reference and change only if a soldier is found, so "1
    // A" means that the place has none.
    const auto placed = [](int slot) {
        int unitId = 1;
        std::string nick = "A";
        const auto soldier = Util::GetSoldierInfo(unitId, nick, slot);
        return std::to_string(unitId) + " " + nick +
               (soldier ? " " + std::to_string(soldier->soldierLevel) : "");
    };
    battle.SetBattleMode(EnumData::BattleMode::Siege);
    battle.opponentTown = (*OpponentUserData::instance().towns)[5];
    EXPECT_EQ(placed(2), "77 창병(용병2:A) 3");
    EXPECT_EQ(placed(1), "1 A") << "the opponent has no such soldier";
    EXPECT_EQ(placed(5), "1 A");
    battle.opponentTown = std::make_shared<UserTown>();
    EXPECT_EQ(placed(2), "1 A") << "the player's own soldiers defend no town of others";
    battle.SetBattleMode(EnumData::BattleMode::DefenseDeck);
    // In this mode the town is looked up among the player's own, where there is no town 5.
    ActingTownId() = 5;
    EXPECT_EQ(placed(2), "1 A") << "the player's own town has no deck";
    ActingTownId() = 4;
    EXPECT_EQ(placed(2), "77 창병(용병2:A) 3");
}
