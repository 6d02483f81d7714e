/*
 * Checks which tiles a unit can reach and which way it takes there. A context is given the unit
 * and its move power by Init, then works out the area, and after that its nodes, tiles and paths
 * can be read. Most tests turn the nodes into a text picture, one character a tile and a slash
 * between rows, which is held against the field that was set.
 */
#include "battle/field/quick_path_finder_context.h"

#include <gtest/gtest.h>

#include "core/battle/scene_data_pipe.h"
#include "support/sample_battle.h"

using spAction = EnumData::spAction;
using Path = std::vector<IntVector2>;

namespace {

// The move power that is left on each tile; "." where the unit can't go.
std::string Reach(const QuickPathFinderContext& context) {
    // A slash is put in whenever x is back at 0, which needs the nodes to come row by row. A tile
    // has one character, so the move power has to stay below 10.
    std::string picture;
    for (const TileNode& node : context.nodes()) {
        if (node.gridPos.x == 0 && node.gridPos.y > 0) picture += '/';
        picture += node.movePower < 0 ? '.' : static_cast<char>('0' + node.movePower);
    }
    return picture;
}

std::string ReachOf(UnitData& unit, int movePower, bool ignoreUnitExist = false, bool ignoreZoc = false) {
    QuickPathFinderContext context;
    context.Init(unit, movePower);
    context.BuildFindingArea(ignoreUnitExist, ignoreZoc);
    return Reach(context);
}

}  // namespace

TEST(QuickPathFinder, PaysForTheTerrain) {
    SampleBattle battle({spAction::STEEP_MOVE, spAction::FLY_MOVE});
    battle.SetField({"11111", "12311", "11111"});
    UnitData& unit = battle.Add("a", {0, 1});
    EXPECT_EQ(ReachOf(unit, 3), "210../31.../210..") << "a forest costs 2, a rock lets nobody through";
    // With 1 left the forest can still be entered: the result is 0, not 1 - 2 = -1, which would
    // mean out of reach.
    EXPECT_EQ(ReachOf(unit, 1), "0..../10.../0....") << "the last step may cost more than is left";
    EXPECT_EQ(ReachOf(unit, 0), "...../0..../.....");
    battle.Give(unit, spAction::STEEP_MOVE);
    EXPECT_EQ(ReachOf(unit, 3), "210../32.../210..");
    battle.Give(unit, spAction::FLY_MOVE);
    EXPECT_EQ(ReachOf(unit, 3), "210../3210./210..");
}

TEST(QuickPathFinder, StopsBesideEnemies) {
    SampleBattle battle({spAction::CHARGE_MOVE, spAction::JUMP_MOVE, spAction::OBSTACLE,
                         spAction::NO_ZOC_CHECK, spAction::DEFENSE_CORDON});
    battle.SetField({"111111", "111111", "111111"});
    UnitData& unit = battle.Add("a", {0, 1});
    UnitData& enemy = battle.Add("b", {3, 1}, Zorvik::UnitSide::ENEMY);
    const std::string free = "43210./543210/43210.";
    // A tile straight beside the enemy is left with 0: 2, 1 would have 3 and 3, 0 would have 1.
    // The tile 2, 0 touches the enemy by a corner and keeps its 2.
    EXPECT_EQ(ReachOf(unit, 5), "4320../540.../4320..") << "the move ends beside the enemy";
    EXPECT_EQ(ReachOf(unit, 5, true), free);
    const std::string blocked = "43210./5430../43210.";
    EXPECT_EQ(ReachOf(unit, 5, false, true), blocked) << "the move can't go on behind the enemy";
    battle.Give(enemy, spAction::NO_ZOC_CHECK);
    EXPECT_EQ(ReachOf(unit, 5), blocked);
    battle.Give(enemy, spAction::OBSTACLE, 1);
    // OBSTACLE with value 1 adds 1 to the cost around the enemy, corners included: 2, 0 falls from
    // 2 to 3 - 2 = 1. That 2, 1 has 2 and not 0 shows that NO_ZOC_CHECK is still in force.
    EXPECT_EQ(ReachOf(unit, 5), "4310../5420../4310..");
    battle.Give(unit, spAction::CHARGE_MOVE);
    EXPECT_EQ(ReachOf(unit, 5), blocked);
    battle.Give(enemy, spAction::DEFENSE_CORDON, 1);
    EXPECT_EQ(ReachOf(unit, 5), "4310../5420../4310..");
    battle.Give(unit, spAction::JUMP_MOVE);
    EXPECT_EQ(ReachOf(unit, 5), free) << "a jumping unit passes all enemies";
}

TEST(QuickPathFinder, PassesFriendsButDoesNotStopThere) {
    SampleBattle battle;
    battle.SetField({"1111"});
    UnitData& unit = battle.Add("a", {0, 0});
    UnitData& fallen = battle.Add("b", {1, 0});
    battle.Add("c", {2, 0}, Zorvik::UnitSide::ALLY);
    fallen.userUnit().res().Set(EnumData::UnitResType::HP, 0);
    QuickPathFinderContext context;
    context.Init(unit, 3);
    context.BuildFindingArea();
    EXPECT_EQ(Reach(context), "3210");
    EXPECT_TRUE(context.GetTileNode({1, 0})->isMovableTile());
    EXPECT_FALSE(context.GetTileNode({2, 0})->isMovableTile());
    // A path leaves out the start and ends with the goal. It's empty where the unit can't stop,
    // where it stands already and outside the field.
    EXPECT_EQ(context.FindTileNodePath({3, 0}), (Path{{1, 0}, {2, 0}, {3, 0}}));
    EXPECT_EQ(context.FindTileNodePath({2, 0}), Path());
    EXPECT_EQ(context.FindTileNodePath({0, 0}), Path());
    EXPECT_EQ(context.FindTileNodePath({4, 0}), Path());
    EXPECT_EQ(context.GetTileNode({4, 0}), nullptr);
}

TEST(QuickPathFinder, KeepsItsDirection) {
    SampleBattle battle;
    QuickPathFinderContext context;
    context.Init(battle.Add("a", {2, 2}), 5);
    context.BuildFindingArea();
    // Three ways of equal length lead there; the expected one goes along x first and turns once.
    EXPECT_EQ(context.FindTileNodePath({4, 3}), (Path{{3, 2}, {4, 2}, {4, 3}}));
    EXPECT_EQ(context.FindTileNodePath({1, 4}), (Path{{1, 2}, {1, 3}, {1, 4}}));
}

TEST(QuickPathFinder, WallsAndEvents) {
    SampleBattle battle;
    GeoMan& map = GeoMan::instance();
    std::vector<GeoMan::Cell> cells(6, {.terrain = 1});
    // Index 4 is the unit's own tile, 1 * 3 + 1. The arena keeps to its closed north side, while
    // the first expectation goes straight up to 1, 0 with 2 - 1 = 1 left.
    cells[4].noPass = EnumData::NoPass::North;
    map.SetTiles({3, 2}, cells);
    UnitData& unit = battle.Add("a", {1, 1});
    EXPECT_EQ(ReachOf(unit, 2), "010/121");
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Arena);
    EXPECT_EQ(ReachOf(unit, 3), "101/232") << "the way leads around the wall";
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Scenario);

    map.SetEventMap({3, 2});
    map.SetEventNonMovableTiles({{0, 1}, {9, 9}});
    QuickPathFinderContext context;
    context.Init(unit, 3, true);
    context.BuildScenarioFindingArea();
    EXPECT_EQ(Reach(context), "121/.32");
}

TEST(QuickPathFinder, LargeUnitsNeedRoom) {
    SampleBattle battle;
    battle.SetField({"11111111", "11111111", "11111111", "11113111"});
    UnitData& unit = battle.Add("a", {1, 1});
    unit.SetUnitSize({3, 3});
    battle.Add("b", {5, 0});
    // The position is the middle of the 3 by 3 body. At 4, 1 it would cover b at 5, 0 and at 3, 2
    // the rock at 4, 3, so both are closed. The body may hang over the edge of the field, as 0, 0
    // shows.
    EXPECT_EQ(ReachOf(unit, 4), "2321..../3432..../232...../121.....");
}
