/*
 * Exercises the search that lists a unit's possible actions and picks the best one. Each case
 * places units in a ComputerBattle with a few weights, calls Choose for one unit and then asks
 * Find and ScoreAt about what that search found, so Choose has to run first, and again after a
 * change of state or orders. With cMove at 1 a tile scores its distance from the unit, which makes
 * the expected tiles easy to work out by hand. The last case runs ActionSearch directly over the
 * sample content.
 */
#include "battle/ai/action_search.h"

#include <gtest/gtest.h>

#include "battle/field/map_common_func.h"
#include "battle/field/map_loader.h"
#include "data/tables/skills.h"
#include "data/tables/units.h"
#include "support/computer_battle.h"

using EnumData::Conditions;
using Zorvik::UnitSide;
using Type = ComputerBattle::Type;
using Tiles = std::vector<IntVector2>;

static IntVector2 BestTile(const nAI::Action& action) { return action.tiles.at(0).node->gridPos; }

TEST(ActionSearch, ListsWhatAUnitCouldDo) {
    ComputerBattle battle({{"cAtk", 100}});
    UnitData& unit = battle.Add("unit", {1, 1});
    UnitData& near = battle.Add("near", {4, 1}, UnitSide::ENEMY);
    UnitData& far = battle.Add("far", {9, 7}, UnitSide::ENEMY);
    UnitData& ally = battle.Add("ally", {1, 2}, UnitSide::ALLY);
    UnitData& friendly = battle.Add("friendly", {3, 1});
    const nAI::Action* const best = battle.Choose(unit);
    ASSERT_TRUE(best);
    EXPECT_EQ(best->type, Type::Attack);
    EXPECT_EQ(best->target, &near);
    // far stands 14 tiles away (8 + 6), out of reach, so no attack on it is listed at all, rather
    // than one with a low score.
    EXPECT_EQ(battle.Find(Type::Attack, &far), nullptr);
    EXPECT_EQ(battle.Find(Type::Attack, &ally), nullptr);
    const nAI::Action& move = *battle.Find(Type::Move);
    EXPECT_NO_THROW(battle.ScoreAt(move, {1, 1})) << "the unit may stay where it is";
    EXPECT_NO_THROW(battle.ScoreAt(move, {3, 1})) << "a friend can still make room";
    EXPECT_THROW(battle.ScoreAt(move, {1, 2}), std::out_of_range) << "an ally doesn't make room";
    // Once the friend has finished its action it can't step aside any more, so its tile drops out
    // of the move at the next Choose.
    friendly.SetCompleteAction(true, EnumData::UnitActionChangeReason::turnComplete);
    battle.Choose(unit);
    EXPECT_THROW(battle.ScoreAt(*battle.Find(Type::Move), {3, 1}), std::out_of_range);

    // Without attacks only moving is left, and a confused unit has nothing to choose from, which
    // Choose reports as null.
    unit.AddUnitCondition(0, ToInt(Conditions::NOATK_ID), nullptr);
    EXPECT_EQ(battle.Choose(unit)->type, Type::Move);
    unit.AddUnitCondition(0, ToInt(Conditions::CONFUSE_ID), nullptr);
    EXPECT_EQ(battle.Choose(unit), nullptr);
}

TEST(ActionSearch, GoesOnlyWhereItMay) {
    ComputerBattle battle({{"cMove", 1}});
    UnitData& unit = battle.Add("unit", {4, 4});
    EXPECT_EQ(BestTile(*battle.Choose(unit)).ManhattanDistance({4, 4}), 5);

    using enum EnumData::aiMovableAreaType;
    AiOrders& orders = unit.aiOrders;
    // The rectangle is x, y, width and height, so it covers 4 to 5 both ways. The corner 5, 5 is 2
    // tiles away and beats its neighbours at 1; were the end included, 6, 6 would win with 4.
    orders.area = {.type = Specific, .rects = {{4, 4, 2, 2}}};
    EXPECT_EQ(BestTile(*battle.Choose(unit)), IntVector2(5, 5)) << "the other edges lie outside of the area";
    // Reach 1 around the pivot gives the pivot itself and its four neighbours.
    orders.area = {.type = AttackRange1, .pivot = {4, 4}, .attackArea = 1};
    EXPECT_EQ(battle.Choose(unit)->tiles.size(), 5u);
    // An area without rectangles allows no tile, not even the one the unit stands on.
    orders.area = {.type = Specific};
    EXPECT_EQ(battle.Choose(unit), nullptr);

    orders.area = {};
    // Bonuses of overlapping areas add up. The second rectangle covers x 2 and 3, so tile 3, 4
    // lies in both and gets 1 + 3 + 4 = 8, while 2, 4 gets 2 + 4 = 6.
    orders.bonuses = {{{.type = Specific, .rects = {{3, 4, 1, 1}}}, 3},
                      {{.type = Specific, .rects = {{2, 4, 2, 1}}}, 4}};
    battle.Choose(unit);
    EXPECT_EQ(battle.ScoreAt(*battle.Find(Type::Move), {3, 4}), 1 + 3 + 4);
    EXPECT_EQ(battle.ScoreAt(*battle.Find(Type::Move), {2, 4}), 2 + 4);
    // Unclaimed, tile 3, 4 would win by 8 to 6, so the claim passed to Choose has to weigh enough
    // to turn that round.
    EXPECT_EQ(BestTile(*battle.Choose(unit, {{3, 4}, 5})), IntVector2(2, 4))
        << "another unit wants tile 3, 4";
}

TEST(ActionSearch, FindsTheNextBestTileWhenOneIsRejected) {
    ComputerBattle battle({{"cMove", 1}});
    // A single row of four tiles: from 0, 0 the scores run from 0 to 3, and no two tiles tie.
    battle.SetField({"1111"});
    UnitData& unit = battle.Add("unit", {0, 0});
    EXPECT_EQ(BestTile(*battle.Choose(unit)), IntVector2(3, 0));
    const auto second = battle.search.GetSecondaryAction();
    ASSERT_TRUE(second);
    EXPECT_EQ(second->tile->gridPos, IntVector2(2, 0));
    // The best tile scores 3 and the second 2, which leaves 1 as the price of giving way.
    EXPECT_EQ(battle.search.yieldPoint(), 1);
    battle.search.RejectPosition({3, 0});
    EXPECT_EQ(BestTile(*battle.search.bestAction()), IntVector2(2, 0));
    // 3, 0 is rejected already, so this bars the rest of the row, the unit's own tile included.
    for (int x = 0; x < 3; ++x) battle.search.RejectPosition({x, 0});
    EXPECT_EQ(battle.search.bestAction(), nullptr);
    EXPECT_FALSE(battle.search.GetSecondaryAction());
}

TEST(ActionSearch, LeavesTheBattlesRandomListAlone) {
    ComputerBattle battle({{"cAtk", 100}, {"cDef", 50}, {"cRand", 0}});
    UnitData& unit = battle.Add("unit", {1, 1});
    battle.Add("enemy", {2, 1}, UnitSide::ENEMY);
    battle.Draw({1, 2, 3});
    battle.Choose(unit);
    // An index still at 0 shows that weighing the attack used none of the three numbers; otherwise
    // merely thinking about a move would change later draws.
    EXPECT_EQ(RandomGenerater::randomIdx(), 0);
}

// All heroes of the sample content are given all of its skills.
TEST(ActionSearch, CopesWithAllHeroesAndSkills) {
    const KnownPlayer player;
    MapLoader::instance().Load(4000001);
    const IntVector2 middle(GeoMan::instance().dimension() / 2.0f);
    for (const UnitSide side : {UnitSide::OWN, UnitSide::ENEMY})
        for (const Unit& row : Rows<Unit>()) {
            const IntVector2 at = MapCommonFunc::GetSettableGridPosAsJobType(middle, row.jobType);
            UnitData& unit = MapLoader::instance().InstantiateNewUnit(
                {.unitId = row.id, .unitSide = side, .deployPos = at, .aiType = 0});
            for (const Skill& skill : Rows<Skill>()) unit.userUnit().AddEventSkill(skill.id);
            unit.userUnit().InvalidateSkillArr();
        }
    // One search object serves all units in turn, so anything left over from the unit before could
    // come to light here.
    nAI::ActionSearch search;
    std::set<int> skills;
    for (UnitData* const unit : TroopMan::instance().allUnitData()) {
        EXPECT_NO_THROW(search.FindBestAction(*unit)) << unit->ToString();
        for (const nAI::Action& action : search.actions()) {
            // A NaN compares false with every number, so a single one could upset the choice of
            // the best action without any exception.
            EXPECT_TRUE(std::isfinite(action.score())) << unit->ToString() << action.skillID;
            skills.insert(action.skillID);
        }
    }
    // Guards against a hollow pass, as without any actions the loop above would check nothing.
    EXPECT_GT(skills.size(), 10u);
}
