/*
 * Places four units in a battle and lets a TargetInfo pick among them in six ways. The names are
 * joined in the order of GetUnits, so the order is checked too.
 */
#include "script/target_info.h"

#include <gtest/gtest.h>

#include "support/sample_battle.h"

TEST(TargetInfo, FindsTheUnitsThatItDescribes) {
    SampleBattle battle;
    using Side = Zorvik::UnitSide;
    using Range = EnumData::TargetRange;
    using Flag = Zorvik::ForceFlag;
    battle.Add("a", {1, 1});
    battle.Add("thief", {2, 2}, Side::ENEMY).bfIndex = 4;
    battle.Add("b", {3, 1}, Side::ALLY);
    battle.Add("c", {2, 1}, Side::OWN, 2).bfIndex = 5;
    const auto find = [](const std::function<void(TargetInfo&)>& describe) {
        TargetInfo target;
        target.forceFlags = Flag::OWN | Flag::ALLY | Flag::ENEMY;
        describe(target);
        std::string names;
        for (const UnitData* const unit : target.GetUnits()) names += unit->nickName + ' ';
        return names;
    };
    EXPECT_EQ(find([](TargetInfo& of) { of.nick = "b"; }), "b ");
    EXPECT_EQ(find([](TargetInfo& of) { of.targetRange = Range::GROUP; }), "a c b thief ");
    // The range holds 4, the thief, and 5, which is c.
    EXPECT_EQ(find([](TargetInfo& of) {
                  of.targetRange = Range::BF_INDEX_RANGE, of.bfIndexFrom = 4, of.bfIndexTo = 9;
              }),
              "c thief ");
    // The corners may come in any order: these span columns 2 to 3 and rows 1 to 2, which leaves
    // out only a.
    EXPECT_EQ(find([](TargetInfo& of) {
                  of.targetRange = Range::AREA, of.startPos = {3, 2}, of.endPos = {2, 1};
              }),
              "c b thief ");
    EXPECT_EQ(find([](TargetInfo& of) { of.targetRange = Range::UNIT_ID, of.unitID = 2; }), "c ");
    // All the others stand next to the thief; b is an ally and drops out.
    EXPECT_EQ(find([](TargetInfo& of) {
                  of.targetRange = Range::CHAR_ID_8ZOC, of.nick = "thief", of.targetSide = Flag::OWN;
              }),
              "a c ");
}
