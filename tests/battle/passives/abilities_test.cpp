/*
 * Checks passive abilities that change numbers or grant skills, on a unit in a small battle built
 * anew for each test. The sheets define just three skills, so results can be worked out by hand.
 * Abilities are given and removed directly, and Skills() then reads the unit's current list.
 */
#include <gtest/gtest.h>

#include "support/sample_battle.h"

using enum EnumData::spAction;

namespace {

struct Abilities : testing::Test {
    SampleBattle battle{
        {MP_SAVING, ANNIHILATION_CONDITION_HEAL_RATE, ART_ACQUIRE_HEAL, ART_ACQUIRE, DEMONS_GATEWAY,
         ART_IMITATION},
        {{"Skills", Heroes::Sheet("id:int skillType:int canSkillCopy:int\n1 0 1\n2 5 0\n3 19 1")},
         {"GetSkills", "id:int\tskillId:ints\tlv:ints"}}};
    UnitData& unit = battle.Add("guard", {2, 2});
    const std::vector<int>& Skills() { return unit.userUnit().skillArr(); }
};

}  // namespace

TEST_F(Abilities, SaveAndCure) {
    SampleBattle::Give(unit, MP_SAVING, 30);
    EXPECT_EQ(unit.OnGetCalculatedInt(MP_SAVING, 15), 10) << "10.5 is rounded to the even number";
    SampleBattle::Give(unit, ANNIHILATION_CONDITION_HEAL_RATE, 30);
    EXPECT_EQ(unit.OnGetCalculatedInt(ANNIHILATION_CONDITION_HEAL_RATE, 10), 40);
    // 75 + 30 = 105 is cut to 100.
    EXPECT_EQ(unit.OnGetCalculatedInt(ANNIHILATION_CONDITION_HEAL_RATE, 75), 100);
}

TEST_F(Abilities, TeachSkillsAsLongAsTheyLast) {
    EXPECT_TRUE(Skills().empty());
    const SpActionBase& healers = SampleBattle::Give(unit, ART_ACQUIRE_HEAL);
    // Healing skills are those of types 5 and 19 here; skill 1 has type 0 and isn't taught.
    EXPECT_EQ(Skills(), (std::vector{2, 3}));
    unit.userUnit().RemoveSpAction(&healers);
    EXPECT_TRUE(Skills().empty());
    SampleBattle::Give(unit, DEMONS_GATEWAY, 3);
    SampleBattle::Give(unit, ART_ACQUIRE);
    EXPECT_EQ(Skills(), (std::vector{1, 2, 3, ToInt(EnumData::Skills::GOD1)}));
    EXPECT_EQ(unit.Get(DEMONS_GATEWAY)->OnGetStaticValue(), 3);
}

TEST_F(Abilities, CopySkillsOfTheUnitsAround) {
    UnitData& master = battle.Add("master", {3, 3}, Zorvik::UnitSide::ENEMY);
    SampleBattle::Give(master, ART_ACQUIRE);
    EXPECT_TRUE(unit.GetImitatedSkills().empty());
    SpActionBase& imitation = SampleBattle::Give(unit, ART_IMITATION, 0);
    // The master has skills 1, 2 and 3, but skill 2 has canSkillCopy 0 and is left out.
    EXPECT_EQ(unit.GetImitatedSkills(), (std::vector{1, 3}));
    imitation.SetSpActionValue(1);
    EXPECT_TRUE(unit.GetImitatedSkills().empty()) << "value 1 leaves out units at the corners";
    master.SetGridPos({2, 3});
    EXPECT_EQ(unit.GetImitatedSkills(), (std::vector{1, 3}));
}
