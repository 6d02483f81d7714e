/*
 * Checks who stands where: lookups by tile, neighbours, units larger than a tile, partners for a
 * pincer attack, and free or nearest places. The units are set on a small grid, and the lists that
 * come back are compared in order. Further pieces of a large unit are separate entries that refer
 * to their owner, so the tests tell apart the piece, the owner and the count of tiles.
 */
#include "battle/rules/units_on_grid.h"

#include <gtest/gtest.h>

#include "battle/field/quick_path_finder_context.h"
#include "support/sample_battle.h"

using namespace UnitCommonFunc;
using Units = std::vector<UnitData*>;

TEST(UnitsOnGrid, FindsTheUnitOnATile) {
    SampleBattle battle;
    UnitData& a = battle.Add("a", {4, 4});
    UnitData& b = battle.Add("b", {5, 4});
    UnitData& c = battle.Add("c", {5, 5}, UnitSide::ENEMY);
    UnitData& d = battle.Add("d", {4, 3}, UnitSide::ENEMYALLY);
    battle.Add("far", {7, 4});

    EXPECT_EQ(GetUnitDataByGridPos({4, 3}), &d);
    EXPECT_EQ(GetGridUnitData({4, 3}, UnitGroup::ENEMYALLY), &d);
    // The unit's side is ENEMYALLY. The group of that name takes it in, the single side ENEMY
    // doesn't.
    EXPECT_EQ(GetGridUnitData({4, 3}, UnitSide::ENEMY), nullptr);
    EXPECT_EQ(Get9UnitOnZOC(a), (Units{&b, &c, &d}));
    EXPECT_EQ(Get9UnitOnZOC(a, true, UnitGroup::OWNALLY), (Units{&a, &b}));
    // The count includes the unit itself, unlike the list two lines above.
    EXPECT_EQ(CountUnitOn9ZOC(a), 4);
    EXPECT_EQ(Get4UnitOnZOC(a, a.gridPos()), (Units{&b, &d}));
    EXPECT_EQ(GetX4UnitOnZOC(a, a.gridPos()), (Units{&c}));

    // At 0 HP the unit stays on its tile, but the plain lookup passes over it. The third argument
    // lets the lookup find it.
    b.userUnit().res().Set(EnumData::UnitResType::HP, 0);
    EXPECT_EQ(GetUnitDataByGridPos({5, 4}), nullptr);
    EXPECT_EQ(GetUnitDataByGridPos({5, 4}, false, true), &b);
    EXPECT_EQ(GetComaUnits(), (Units{&b}));
    UnitData& e = battle.Add("e", {5, 4});
    EXPECT_EQ(GetUnitDataByGridPos({5, 4}, false, true), &e)
        << "a living unit comes before one that lies there";
}

TEST(UnitsOnGrid, LargeUnitsCountOnceForEachTile) {
    SampleBattle battle;
    UnitData& guard = battle.Add("guard", {3, 4});
    UnitData& gate = battle.Add("gate", {4, 4}, UnitSide::ENEMY);
    gate.isExUnit = true;
    gate.SetUnitSize({2, 1});
    // The pieces lie at (4, 4) and (4, 5), both next to the guard. The count is 2, so the gate
    // isn't added to its own pieces.
    for (const IntVector2 tile : {IntVector2(0, 0), IntVector2(0, 1)})
        TroopMan::instance().Add(std::make_unique<ExtremeUnitData>(gate, tile));
    EXPECT_EQ(CountUnitOn9ZOC(guard, GetOppositGroup(guard.unitSide())), 2);
}

TEST(UnitsOnGrid, LargeUnitsAreFoundOnEachTile) {
    SampleBattle battle;
    UnitData& dragon = battle.Add("dragon", {4, 4}, UnitSide::ENEMY);
    dragon.SetUnitSize({3, 3});
    // The piece lies one tile to the right of the dragon's middle, at (5, 4). With true as second
    // argument the lookup returns the dragon in its place.
    UnitData& tail = TroopMan::instance().Add(std::make_unique<ExtremeUnitData>(dragon, IntVector2(1, 0)));
    UnitData& guard = battle.Add("guard", {6, 4});
    EXPECT_EQ(GetUnitDataByGridPos({5, 4}), &tail);
    EXPECT_EQ(GetUnitDataByGridPos({5, 4}, true), &dragon);
    const IntVector2 tiles[] = {{5, 4}, {4, 4}};
    EXPECT_EQ(GetUnitDataByGridPos(tiles, true), (Units{&dragon})) << "a large unit is found once";
    // The guard is two tiles from the middle but touches the edge, as a size of 3 reaches from 3
    // to 5.
    EXPECT_EQ(Get9UnitOnZOC(dragon), (Units{&guard}));

    EXPECT_TRUE(guard.IsAvailableAttackByTargetObj(dragon)) << "the dragon's edge is near enough";
    EXPECT_FALSE(guard.IsAvailableAttackByTargetObj(tail));
}

TEST(Pincer, TakesAPartnerWhoCanStillAct) {
    SampleBattle battle({EnumData::spAction::PINCER_ATK});
    UnitData& base = battle.Add("base", {3, 4});
    UnitData& friendly = battle.Add("friend", {5, 4});
    UnitData& ally = battle.Add("ally", {4, 5}, UnitSide::ALLY);
    UnitData& thief = battle.Add("thief", {4, 4}, UnitSide::ENEMY);
    // The friend stands opposite the base with the thief in between.
    EXPECT_TRUE(CanUnitParticipatePincer(base, friendly, thief));
    EXPECT_FALSE(CanUnitParticipatePincer(base, base, thief));
    EXPECT_FALSE(CanUnitParticipatePincer(base, ally, thief));
    battle.Give(base, EnumData::spAction::PINCER_ATK);
    EXPECT_TRUE(CanUnitParticipatePincer(base, ally, thief)) << "the passive lets allies join";
    // A partner who has finished acting drops out, though the places are unchanged.
    friendly.userUnit().isCompleteAction = true;
    EXPECT_FALSE(CanUnitParticipatePincer(base, friendly, thief));
}

TEST(UnitsOnGrid, FindsRoomAndTheWayToTheEnemy) {
    SampleBattle battle;
    UnitData& unit = battle.Add("unit", {0, 0});
    battle.Add("friend", {1, 0});
    battle.SetField({"11111", "31111", "11111"});
    // (1, 0) is taken and (0, 1) is rock, which leaves the diagonal tile.
    EXPECT_EQ(SearchEmptyGrid(unit), IntVector2(1, 1)) << "rock is no place for a unit";

    QuickPathFinderContext context;
    context.Init(unit, 99);
    context.BuildFindingArea(true);
    // Without an enemy the unit's own place comes back. The enemies added below are found although
    // the area was built before they came.
    EXPECT_EQ(GetClosestEnemyPos(unit, context), unit.gridPos());
    battle.Add("far", {4, 2}, UnitSide::ENEMY);
    battle.Add("near", {2, 2}, UnitSide::ENEMYALLY);
    EXPECT_TRUE(IsAroundAtTargetPos({2, 2}, GetClosestEnemyPos(unit, context)));
}
