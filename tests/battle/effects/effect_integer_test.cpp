/*
 * Checks how EffectHP and EffectCoin change a unit's hit points. Each test puts a unit into a
 * sample battle, applies effects to it and reads its points again. Undo and a record read back
 * from bytes have to lead to the same values.
 */
#include "battle/effects/effect_integer.h"

#include <gtest/gtest.h>

#include "support/sample_battle.h"

TEST(EffectHP, StaysWithinThePointsOfTheUnitAndIsUndone) {
    SampleBattle battle;
    UnitData& unit = battle.Add("guard", {2, 2});
    const auto hp = [&] { return unit.userUnit().res()[EnumData::UnitResType::HP]; };
    const int full = hp();
    ASSERT_GT(full, 10);

    const auto hit = std::make_shared<EffectHP>(nullptr, unit, unit, -10);
    hit->Apply();
    hit->Apply();
    EXPECT_EQ(hp(), full - 10) << "applying twice counts once";
    std::make_shared<EffectHP>(nullptr, unit, unit, 99)->Apply();
    EXPECT_EQ(hp(), full);
    std::make_shared<EffectHP>(nullptr, unit, unit, 99)->Apply();
    const auto& done = BattleRecorder::Manager::history.curTurn()->actions;
    EXPECT_EQ(done.size(), 2u) << "effects without a change aren't recorded";
    // Newest first, so that each action is undone on the state it left behind.
    for (auto each = done.rbegin(); each != done.rend(); ++each) (*each)->_Revert();
    EXPECT_EQ(hp(), full);

    // EffectCoin takes a hit point only where there is one.
    unit.userUnit().res().Set(EnumData::UnitResType::HP, 0);
    const auto coin = std::make_shared<EffectCoin>(unit, unit, 5);
    coin->_Apply();
    EXPECT_EQ(hp(), 0);
    // With no point to take, undo must not give one back either.
    coin->_Revert();
    EXPECT_EQ(hp(), 0);
    unit.userUnit().res().Set(EnumData::UnitResType::HP, full);

    std::make_shared<EffectHP>(nullptr, unit, unit, -full - 5)->Apply();
    EXPECT_TRUE(unit.isDead());
    EXPECT_TRUE(unit.isComa());
}

TEST(EffectHP, HealsTheSameUnitWhenTheRecordIsRead) {
    SampleBattle battle;
    UnitData& unit = battle.Add("guard", {2, 2});
    auto& points = unit.userUnit().res();
    points.Set(EnumData::UnitResType::HP, 5);
    unit.AddUnitCondition(0, ToInt(EnumData::Conditions::NOHEAL_ID), &unit);
    // NOHEAL_ID stops plain healing but lets a drain pass, so 5 + 3 gives 8.
    const auto drain = std::make_shared<EffectHP>(nullptr, unit, unit, 3, EffectHP::Kind{.isHPDrain = true});
    drain->Apply();
    ASSERT_EQ(points[EnumData::UnitResType::HP], 8);
    OptimizedBinaryWriter writer;
    writer.Write(*drain);
    // Back to 5, so that the 8 below can come just from the record that was read.
    drain->_Revert();
    OptimizedBinaryReader(writer.bytes()).Read<EffectHP>()->_ApplyOnLoading();
    EXPECT_EQ(points[EnumData::UnitResType::HP], 8);
}
