/*
 * Checks how fires are lit, spread, hurt units and go out, with scripted draws that make each
 * chance certain. Terrain digits pick the ignition rates, Ignite sets a fire, and raising
 * OnTurnCycleCompleted plays a turn. Fires are map objects, read back through GeoMan, and their
 * changes go into the history, where they can be reverted and redone.
 */
#include "battle/field/ignition.h"

#include <gtest/gtest.h>

#include "battle/field/battle_map_object.h"
#include "battle/flow/control_flow.h"
#include "core/battle/random_generater.h"
#include "support/sample_battle.h"

using namespace Battle;

namespace {

// Tile 1 is dry grass, and tile 3 rock. Heroes resist fire a little.
struct FireBattle : SampleBattle {
    FireBattle()
        : SampleBattle({}, {{"Tiles", Sheet("id:int ignitionRate:int\n1 100\n2 50\n3 0")},
                            {"Jobs", Sheet("id:int move:int fireResist:int\n70 5 50")}}) {}
    // Plays one turn whose draws give these hundredths, one after the other.
    static void Turn(std::vector<int> chances) {
        // The generator works in thousandths of a percent, so a chance of 9 becomes 9000.
        for (int& chance : chances) chance *= 1000;
        RandomGenerater::SetRandomList(chances);
        ControlFlow::instance().OnTurnCycleCompleted.Raise();
        // Read before the list is cleared, to tell how many scripted numbers the turn used up.
        drawn = RandomGenerater::randomIdx();
        RandomGenerater::ClearList();
    }
    static std::string Fires() {
        std::string fires;
        for (const auto& object : GeoMan::instance().mapObjects())
            if (object->isActive()) fires += object->pivotPos().ToString();
        return fires;
    }
    static inline int drawn = 0;
};

}  // namespace

TEST(Ignition, KnowsItsChances) {
    FireBattle battle;
    battle.SetField({"123"});
    EXPECT_FLOAT_EQ(Ignition::GetIgnitionRate({0, 0}), 1);
    EXPECT_FLOAT_EQ(Ignition::GetSpreadRate({1, 0}), 0.4f);
    EXPECT_FLOAT_EQ(Ignition::GetExtinguishRate({0, 0}), 0.03f);
    EXPECT_FLOAT_EQ(Ignition::GetExtinguishRate({2, 0}), 0.33f);
    battle.Add("a", {0, 0});
    // A unit on the tile adds a drawn share to the base rate of 0.03: the lowest draw adds 0.1,
    // the highest 0.5.
    RandomGenerater::SetRandomList(std::vector{0, 99999});
    EXPECT_FLOAT_EQ(Ignition::GetExtinguishRate({0, 0}), 0.13f);
    EXPECT_FLOAT_EQ(Ignition::GetExtinguishRate({0, 0}), 0.53f);
    RandomGenerater::ClearList();
    runningBattle.weather = Zorvik::Weather::storm;
    EXPECT_FLOAT_EQ(Ignition::GetExtinguishRate({2, 0}), 1);
}

TEST(Ignition, Burns) {
    FireBattle battle;
    UnitData& unit = battle.Add("a", {0, 0});
    EXPECT_EQ(Ignition::Burn(unit), nullptr);
    Ignition::Ignite(Ignition::spreadingFire, {0, 0});
    const int most = unit.userUnit().maxRes()[EnumData::UnitResType::HP];
    RandomGenerater::SetRandomList(std::vector{0});
    EXPECT_TRUE(Ignition::Burn(unit)->isApplied());
    RandomGenerater::ClearList();
    // The lowest draw costs 15 percent of the full HP, rounded down by integer division: of 110
    // HP, 16 would be lost.
    EXPECT_EQ(unit.userUnit().res()[EnumData::UnitResType::HP], most - most * 15 / 100);
}

TEST(Ignition, DevelopersSeeItSpreadAtOnce) {
    FireBattle battle;
    battle.SetField({"333", "333"});
    Ignition::Ignite(Ignition::spreadingFire, {0, 0});
    RandomGenerater::SetRandomList(std::vector{12000});
    Ignition::TestIgnitionSpread();
    EXPECT_EQ(battle.Fires(), "(0, 0)");
    Ignition::isTested = true;
    Ignition::TestIgnitionSpread();
    // The flag is static, so left on it would carry over into tests that run later in the same
    // process.
    Ignition::isTested = false;
    RandomGenerater::ClearList();
    EXPECT_EQ(battle.Fires(), "(1, 0)(0, 1)(1, 1)") << "a tested fire spreads even on rock";
}

TEST(Ignition, SpreadsAndDies) {
    FireBattle battle;
    battle.SetField({"111", "111"});
    EXPECT_TRUE(Ignition::Ignite(Ignition::spreadingFire, {0, 0}));
    EXPECT_FALSE(Ignition::Ignite(Ignition::spreadingFire, {0, 0}));
    // The fire lives on; of the tiles to the right, below and at the corner it lights the second.
    battle.Turn({50, 50, 9, 50});
    EXPECT_EQ(battle.Fires(), "(0, 0)(0, 1)");
    // One draw decides whether the fire lives and three go to its neighbours; had the new fire
    // acted too, more would be used.
    EXPECT_EQ(battle.drawn, 4) << "a new fire waits for the next turn";
    // The first fire dies, and lights the corner even so. The second fire lights nothing.
    battle.Turn({2, 50, 50, 9, 50, 50, 50, 50});
    // Each of the two fires takes four draws. The 2 lies below the 3 percent for dry grass, so the
    // first goes out. Its lower neighbour already burns but still uses up a draw, which puts the 9
    // on the corner.
    EXPECT_EQ(battle.Fires(), "(0, 1)(1, 1)");

    {
        // Replay mode lasts as long as this object, hence the block around it.
        const BattleRecorder::Manager::Replay replay;
        battle.Turn({0});
        EXPECT_EQ(battle.drawn, 0) << "a replay redoes the fire's spread from the record";
    }
    auto& records = BattleRecorder::Manager::history.curTurn()->actions;
    OptimizedBinaryWriter writer;
    // Written out before the loop below removes the record. It is the oldest one, the lighting of
    // the first fire, so applying it later brings back that fire alone.
    writer.Write(*records.front());
    while (!records.empty()) {
        records.back()->_Revert();
        records.pop_back();
    }
    EXPECT_EQ(battle.Fires(), "");
    OptimizedBinaryReader(writer.bytes()).Read<BattleRecorder::Action>()->_Apply();
    EXPECT_EQ(battle.Fires(), "(0, 0)");
}
