/*
 * Checks the heroes who defend towns: how a reply moves one to another town, how a record finds
 * its hero, and how a deck is written for the server. Records are looked up by the hero's unit id
 * and not by srl, so a hero has one place at a time.
 */
#include "player/land/user_defense_decks.h"

#include <gtest/gtest.h>

#include "player/units/user_units.h"
#include "support/known_player.h"

TEST(UserDefenseDecks, LetHeroesChangeTowns) {
    KnownPlayer player;
    const UserDefenseDecks& decks = *player.mine.defenseDecks;
    player.Take(R"({"user":{"user_id":7},"townDefenseDecks":{"upserted":[
        {"srl":1,"user_id":7,"town_id":3,"unit_id":50,"bf_index":2},{"srl":2,"user_id":7,"town_id":3,"unit_id":51}]}})");
    // The reply deletes hero 50 and sets the same hero again in town 4. If the deletion were
    // applied last, it would take the new record with it.
    player.Take(R"({"townDefenseDecks":{"deleted":[{"unit_id":50}],
        "upserted":[{"srl":9,"user_id":7,"town_id":4,"unit_id":50}]}})");
    ASSERT_EQ(decks.GetUnitsIn(4).size(), 1u) << "the new record counts, not the deleted one";
    EXPECT_EQ(decks[50]->BFIndex, -1);

    const auto hero = std::make_shared<UserUnit>();
    hero->srl = 500;
    hero->id = 50;
    hero->isInjury = true;
    player.mine.units->Add(hero->srl, hero);
    EXPECT_EQ(decks[50]->unitSrl(), 500u);
    EXPECT_EQ(decks[51]->unitSrl(), 0u);
    EXPECT_TRUE(decks.HasInjuredUnits(*player.mine.units, 4));
    // Town 3 is defended by unit 51, for whom the player has no hero. Such a record has a unitSrl
    // of 0 and counts as unhurt.
    EXPECT_FALSE(decks.HasInjuredUnits(*player.mine.units, 3));
}

TEST(UserDefenseDecks, AreToldToTheServerByPlace) {
    struct Pick {
        int unitID;
    };
    JsonWriter writer;
    // The keys of the dictionary become bf_index, and the entries keep the order in which they
    // were put in.
    UserDefenseDecks::SerializeTownDefenseDeck(writer, Dictionary<int, Pick>{{7, {50}}, {3, {51}}}, 9, 4);
    EXPECT_EQ(writer.text(), R"({"townDefenseDeck":[{"user_id":9,"town_id":4,"unit_id":50,"bf_index":7},)"
                             R"({"user_id":9,"town_id":4,"unit_id":51,"bf_index":3}]})");
}
