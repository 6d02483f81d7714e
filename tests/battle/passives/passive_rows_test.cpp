/*
 * Checks how one query gathers a passive and those that inherit its behaviour, and when a random
 * draw is spent on them. The draws are laid out beforehand, so the index into them shows how many
 * were used.
 */
#include "battle/passives/passive_rows.h"

#include <gtest/gtest.h>

#include "support/sample_battle.h"

using enum EnumData::spAction;

namespace {

// The row adds the passive's value to the number asked about, so 1 with a value of 10 gives 11.
const PassiveRows rows{{FIRST_ATK_IMMUNE, {.value = [](Asked q) { return q.x + q.t(); }}}};

}  // namespace

// 2200500 and 2200501 borrow the behaviour of 2200257; the latter only in the forest.
TEST(PassiveRows, CountAllThatShareABehaviour) {
    SampleBattle battle(
        {}, {{"Passives", Heroes::Sheet(R"(id:int divisorVal:int inheritId:int triggerTileValue:int
2200257 1 0 0
2200500 1 2200257 0
2200501 1 2200257 2)")}});
    UnitData& unit = battle.Add("guard", {2, 2});
    SampleBattle::Give(unit, FIRST_ATK_IMMUNE, 10);
    SpActionBase& borrowing = *unit.userUnit().AddSpAction(2200500, 5, SpActionBase::Origin::Cheat);
    SpActionBase& inForest = *unit.userUnit().AddSpAction(2200501, 100, SpActionBase::Origin::Cheat);
    const auto ask = [&](bool isSimulate = false) {
        return unit.OnGetCalculatedFloat(FIRST_ATK_IMMUNE, 1, isSimulate);
    };
    SampleBattle::Draw({50, 50, 50, 50, 50, 50, 50, 50});
    // A simulated query leaves out the borrowing passives, spends no draw and records nothing as
    // applied.
    EXPECT_FLOAT_EQ(ask(true), 11);
    EXPECT_EQ(RandomGenerater::randomIdx(), 0);
    EXPECT_TRUE(unit.GetAppliedPassives(FIRST_ATK_IMMUNE).empty());
    // Off the forest this is 1 + 10 + 5; the passive worth 100 stays out.
    EXPECT_FLOAT_EQ(ask(), 16);
    EXPECT_EQ(RandomGenerater::randomIdx(), 2) << "each unit that borrows draws once";
    EXPECT_EQ(unit.GetAppliedPassives(FIRST_ATK_IMMUNE).size(), 2u);

    // The next draw is 50, which a rate of 49 does not reach, so the 5 is lost.
    borrowing.triggerRateValue = 49;
    inForest.triggerRateValue = 0;
    EXPECT_FLOAT_EQ(ask(), 11);
    EXPECT_EQ(RandomGenerater::randomIdx(), 3) << "no rate, no draw";
    SampleBattle::SetField({"2222", "2222", "2222", "2222"});
    // On forest tiles 1 + 10 + 100 applies: a rate of 0 means no condition of chance, not no
    // chance.
    EXPECT_FLOAT_EQ(ask(), 111);
}
