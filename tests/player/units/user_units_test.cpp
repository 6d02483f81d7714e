/*
 * Checks the player's collection of heroes: its sorted list, the search for a treasure's wearer,
 * injuries after battle, town defence and the level of heroes that arrive during an arena fight.
 * The collection changes through replies, and the tests ask it again after each one to see that
 * its answers follow.
 */
#include "player/units/user_units.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "player/land/user_defense_decks.h"
#include "support/heroes.h"

TEST(UserUnits, AreListedByFavourite) {
    Heroes player;
    UserUnits& units = *player.mine.units;
    player.Take(
        R"({"units":{"upserted":[{"srl":1,"is_favorite":"O","exp":900},{"srl":2,"is_favorite":"N","exp":100},
        {"srl":3,"unit_id":1,"is_favorite":"N","exp":500},{"srl":4,"unit_id":2,"is_favorite":"Y"}]}})");
    // Added directly and not by a reply, so this hero is missing from the sorted list.
    units.Add(5, std::make_shared<UserUnit>(UserUnit::Description{.uid = 7, .srl = 5, .id = 2, .exp = 800}));
    const auto order = [&](bool descend) {
        units.SetSorting(EnumData::SortType::LEV, descend);
        std::string srls;
        for (const auto& unit : units.unitList()) srls += std::to_string(unit->srl);
        return srls;
    };
    // The favourite mark comes before the level: "Y" leads, "N" follows and "O" is last, although
    // hero 1 has the highest level of the four.
    EXPECT_EQ(order(true), "4321") << "the server doesn't know the fifth hero";
    // Only the order inside a mark turns round. Heroes 2 and 3 swap places, while 4 stays first
    // and 1 last.
    EXPECT_EQ(order(false), "4231");
    EXPECT_THROW(units.SetSorting(EnumData::SortType::DIFFICULTY, true), std::invalid_argument);
    EXPECT_EQ(units.totalCombatPower(),
              units.GetTotalCombatPower(std::vector<std::uint64_t>{1, 2, 3, 4, 5, 6}));
}

TEST(UserUnits, KnowWhoWearsATreasure) {
    Heroes player;
    const UserUnits& units = *player.mine.units;
    EXPECT_EQ(units.WearerOf(101), nullptr);
    player.TakeHero(R"("weapon_tr":101)");
    EXPECT_EQ(units.WearerOf(101), &player.Hero(1));
    // One reply takes the treasure from hero 1 and gives it to hero 2, and the answer must follow
    // both changes.
    player.Take(R"({"units":{"upserted":[{"srl":1,"weapon_tr":0},{"srl":2,"weapon_tr":101}]}})");
    EXPECT_EQ(units.WearerOf(101), &player.Hero(2));
    player.Take(R"({"units":{"deleted":[{"srl":2}]}})");
    EXPECT_FALSE(units.IsEquippedItem(101));
    // Zero means that no treasure is worn. Hero 1 has it in its slot, yet it must not count as an
    // item.
    EXPECT_FALSE(units.IsEquippedItem(0));
}

TEST(UserUnits, FallInBattleAndDefendTowns) {
    Heroes player;
    player.Take(
        R"({"townDefenseDecks":{"upserted":[{"srl":1,"town_id":4500001,"unit_id":2,"bf_index":0}]}})");
    player.Hero(1).res().Set(EnumData::UnitResType::HP, 0);
    UserUnits& units = *player.mine.units;
    // Only hero 1 has no health points left, so only it gets injured; hero 2 is unhurt and 99
    // doesn't exist.
    units.InjuryUnits(std::vector<std::uint64_t>{1, 2, 99});
    EXPECT_TRUE(player.Hero(1).canHeal());
    EXPECT_EQ(player.Hero(1).unitHealCost(), 2 * 20);
    EXPECT_FALSE(player.Hero(2).canHeal());
    units.UpdateDefenseInfo(*player.mine.defenseDecks);
    EXPECT_TRUE(player.Hero(2).m_isMayorCached);
    EXPECT_FALSE(player.Hero(1).m_isMayorCached);
    player.Take(R"({"towns":{"upserted":[{"town_id":4500002,"user_id":7,"owner":7,"mayor_unit":1}]}})");
    // The flag is cached, so it is worked out again after the reply that makes hero 1 a mayor.
    units.UpdateDefenseInfo(*player.mine.defenseDecks);
    EXPECT_TRUE(player.Hero(1).m_isMayorCached) << "a mayor needs no place in the town's deck";
}

TEST(UserUnits, JoinAnArenaFightAtItsLevel) {
    Heroes player;
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Arena);
    SceneDataPipe::instance().defaultUnitCustomLevel = 30;
    // The battle mode is set before the hero arrives, so the reply itself must apply level 30 to
    // it.
    player.Take(R"({"units":{"upserted":[{"srl":3,"user_id":7,"unit_id":1}]}})");
    EXPECT_EQ(player.Hero(3).level(), 30);
    EXPECT_EQ(player.Hero(3).realLevel(), 1);
}
