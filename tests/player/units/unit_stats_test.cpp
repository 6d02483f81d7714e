/*
 * Checks how a hero's stats come about, from strength, class, level and training through passives
 * and conditions to hit points. The pure functions are tested with plain numbers, the rest through
 * a hero whose stats are computed anew when they are read after a change. Passives are mostly
 * added with the origin Cheat, so that one call takes them all off again. Effects of the
 * battlefield need a running battle and a unit on the map, which UnitOnMap supplies with
 * surroundings chosen by the test.
 */
#include "player/units/unit_stats.h"

#include <gtest/gtest.h>

#include "core/battle/running_battle.h"
#include "data/tables/jobs.h"
#include "support/sample_battle.h"

using enum EnumData::UnitResType;
using EnumData::Conditions;

namespace {

// Gives fixed answers for a unit on the map; a test fills around to decide what LookAround
// reports.
struct UnitOnMap : UnitInBattle {
    Zorvik::UnitSide unitSide() const override { return Zorvik::UnitSide::OWN; }
    UnitSurroundings LookAround() const override { return around; }
    int GetTileId() const override { return 1; }
    bool IsNoMoveUnit() const override { return false; }
    void UpdateAuraUnits(const UnitCondition&) override {}
    void RemoveCondAuraUnit(int) override {}
    UnitSurroundings around;
};

}  // namespace

TEST(UnitStats, GrowWithLevelAndClass) {
    using UnitCommonFunc::GetUnitStatConstValue;
    // The pairs stand on both sides of each bend. A further point adds 0.1 just after 50, 0.05
    // after 70 and 0.025 after 90, and from 110 on the value stays at 5.
    constexpr std::pair<int, float> constants[] = {{0, 1},       {50, 1.5f},  {51, 1.6f},
                                                   {70, 3.5f},   {71, 3.55f}, {90, 4.5f},
                                                   {91, 4.525f}, {110, 5},    {500, 5}};
    for (const auto& [stat, value] : constants) EXPECT_FLOAT_EQ(GetUnitStatConstValue(stat), value) << stat;

    const auto atk = [](int str, int grade, int level, int trained = 0) {
        JobType jobType{};
        jobType.atkLv = grade;
        return Util::GetInitTroopStat({str, 0, 0, 0, 0}, jobType, level, {trained, 0, 0, 0, 0}).atk;
    };
    // Half the strength, plus half of constant and grade for each level: 25 + (1.5 + 2) / 2 * 2 =
    // 28.5, which becomes 28. Grade 1 gives 27.5 and also ends at 28.
    EXPECT_EQ(atk(50, 2, 2), 28) << "halves go to the even number";
    EXPECT_EQ(atk(50, 1, 2), 28);
    EXPECT_EQ(atk(80, 3, 10), 75);
    // Of the 130 trained points only the 30 above 100 are added here, 75 + 30; the first 100 are
    // expected to be in the strength already.
    EXPECT_EQ(atk(80, 3, 10, 130), 105);
}

TEST(UnitStats, AddUpWhatAHeroHas) {
    Heroes player({2200108, 2200103});
    UserUnit& hero = player.Hero(1);  // 25 and half of 3.5 for its level: 27 of each
    EXPECT_EQ(hero.troopStat(), TroopStat(27, 27, 27, 27, 27, 5));
    int changes = 0;
    hero.onChangedStat.Add([&](UserUnit&) { ++changes; });

    hero.SetReinforceLevel(2);
    hero.SetTrainStatByLevelMode({150, 0, 0, 0, 0});
    EXPECT_EQ(hero.str(), 200);
    // Strength 50 with 100 trained points gives 75 + (5 + 2) / 2 = 78.5, so 78. The other 50
    // points are added as they are.
    EXPECT_EQ(hero.atk(), 78 + 50 + 11) << "the first 100 points count as strength, the rest by themselves";
    // Two setters ran before the stats were read, yet listeners are told once.
    EXPECT_EQ(changes, 1);
    // A plain field, so writing it doesn't mark the stats as outdated; the passive added next
    // does.
    hero.addPct.def = -30;
    EXPECT_EQ(hero.def(), 27) << "the bonus counts from the next change on";
    hero.AddSpAction(2200108, 10, SpActionBase::Origin::Cheat);
    EXPECT_EQ(hero.def(), 18);
    // Ten percent of 139 is 13.9, rounded to 14.
    EXPECT_EQ(hero.atk(), 139 + 14);
    EXPECT_EQ(hero.troopStatAdjust().atk, 14);
    hero.AddSpAction(2200103, 1, SpActionBase::Origin::Cheat);
    // The second passive lifts the other stats to the highest one, the attack of 153, and leaves
    // the movement at 5.
    EXPECT_EQ(hero.troopStat(), TroopStat(153, 153, 153, 153, 153, 5));
    EXPECT_EQ(hero.troopStatWithoutAdjust() + hero.troopStatAdjust(), hero.troopStat());
    hero.AddSpAction(2200107, 5000, SpActionBase::Origin::Cheat);
    EXPECT_EQ(hero.atk(), 900) << "the attack stops at the class's limit";
    hero.SetEquippedTreasure(UserUnit::EquipSlot::WeaponTreasure, 102);
    // Takes off all three passives at once, so only the 10 of the treasure remain on top of 139.
    hero.RemoveSpAction(SpActionBase::Origin::Cheat);
    EXPECT_EQ(hero.atk(), 139 + 10);
    hero.AddUnitCondition(ToInt(Conditions::DRAGON_EYE_ID), {});
    EXPECT_EQ(hero.atk(), 139) << "the treasure is shut off";
}

// Each passive on a hero with 100 of every stat, and what it adds.
TEST(UnitStats, PassivesOfBattles) {
    // Puts one friend beside the hero before the case changes anything, so "nothing" still isn't
    // the same as {}, where the hero stands alone and 2200007 gives its bonus.
    const auto around = [](auto set) {
        UnitSurroundings around;
        around.friendsBeside = 1;
        set(around);
        return around;
    };
    const UnitSurroundings nothing = around([](auto&) {});
    // Several passives grow by a count, such as 5 for each of 3 enemies beside the hero, which
    // makes 15. The growth can end early: 2 with 10 living enemies adds 15 and not 20.
    const struct {
        int id, value, hp;
        UnitSurroundings around;
        TroopStat added;
    } cases[] = {
        {2200007, 1, 1000, {}, {10, 10, 10, 10, 10, 0}},
        {2200008, 1, 1000, around([](auto& a) { a.cohesion = 9; }), {9, 9, 9, 9, 9, 0}},
        {2200690,
         1,
         1000,
         around([](auto& a) { a.hasBanner = true, a.bannerAtk = 10, a.cohesion = 9; }),
         {10, 0, 0, 0, 0, 0}},
        {2200535, 5, 1000, around([](auto& a) { a.enemiesBeside = 3; }), {15, 0, 0, 0, 0, 0}},
        {2200637,
         6,
         1000,
         around([](auto& a) { a.jobTypes = {1210003, 1210004, 7, 1210003, 1210009, 1210009}; }),
         {25, 25, 25, 25, 25, 0}},
        {2200639,
         6,
         1000,
         around([](auto& a) {
             a.jobTypes = {7, 7, 8};
         }),
         {6, 6, 6, 6, 6, 0}},
        {2200440, 5, 1000, around([](auto& a) { a.comradesBeside = 3; }), {15, 15, 15, 15, 15, 0}},
        {2200011, 1, 303, nothing, {20, 20, 20, 20, 20, 0}},
        {2200011, 1, 1, nothing, {48, 48, 48, 48, 48, 0}},
        {2200011, 1, 1010, nothing, {}},
        {2200040, 20, 353, nothing, {20, 20, 0, 0, 0, 0}},
        {2200040, 20, 354, nothing, {}},
        {2200106, 1, 1000, around([](auto& a) { a.isIntimidated = true; }), {-30, -30, -30, -30, -30, -2}},
        {2200038, 30, 303, nothing, {60, 0, 0, 0, 0, 0}},
        {2200470, 30, 303, nothing, {200, -50, 0, 0, 0, 0}},
        {2200470, 30, 304, nothing, {}},
        {2200160, 20, 1000, around([](auto& a) { a.isOwnTurn = true; }), {20, 0, 0, 0, 0, 0}},
        {2200160, 20, 1000, nothing, {0, 20, 0, 0, 0, 0}},
        {2200419, 10, 1000, nothing, {0, 0, 10, 0, 0, 0}},
        {2200455, 5, 374, nothing, {30, 30, 30, 30, 30, 0}},
        {2200442, 20, 1000, nothing, {20, 20, 20, 20, 20, 0}},
        {2200589, 2, 1000, around([](auto& a) { a.livingEnemies = 10; }), {15, 15, 0, 0, 0, 0}},
        {2200692, 5, 1000, around([](auto& a) { a.livingComrades = 3; }), {0, 15, 15, 0, 15, 0}},
    };
    std::set<int> ids;
    // The player's data must hold every passive of the table, so the ids are gathered from the
    // cases; the set drops the repeated ones.
    for (const auto& each : cases) ids.insert(each.id);
    Heroes player(ids);
    UserUnit& hero = player.Hero(1);
    // The hit points in the cases are chosen for this maximum: 303 is exactly 30 percent and still
    // counts for 2200470, 304 doesn't, and 353 and 354 lie on either side of 35 percent.
    ASSERT_EQ(hero.maxRes()[HP], 1010);
    for (const auto& [id, value, hp, around, added] : cases) {
        // Without this the passives of earlier cases would add to the present one.
        hero.RemoveSpAction(SpActionBase::Origin::Cheat);
        hero.AddSpAction(id, value, SpActionBase::Origin::Cheat);
        hero.res().Set(HP, hp);
        // A base of 100 lets each percentage be read as points, whatever the hero's own stats are.
        EXPECT_EQ(Util::AdjustStatBySpActionInBattle(hero, 100, around), added) << id << " at " << hp;
    }
}

TEST(UnitStats, FollowTheBattle) {
    Heroes player({2200008, 2200475});
    UserUnit& hero = player.Hero(1);
    UnitOnMap unit;
    unit.around.cohesion = 24;
    hero.unitData = &unit;
    // The surroundings are there, but they don't count until a battle is running.
    EXPECT_EQ(hero.def(), 27);
    runningBattle.controlStatus = ControlStatus::IDLE;
    // The hero doesn't notice a change of the global battle state, so the old stats must be
    // dropped by hand. Then 24 percent of 27 adds 6.
    hero.InvalidateStat();
    EXPECT_EQ(hero.def(), 27 + 6);
    EXPECT_GT(hero.combatPower(), hero.nonCombatPower());
    hero.AddUnitCondition(ToInt(Conditions::NOMOVE_ID), {});
    EXPECT_EQ(hero.move(), 0);
    hero.ResetStatesforBattleStart();
    // The state is global and would otherwise carry over into other tests.
    runningBattle = {};
    EXPECT_EQ(hero.move(), 5);
    EXPECT_EQ(hero.troopStatInBattle(), TroopStat());
}

// Stats are computed whenever somebody looks, and the players of a match don't look at the same time.
TEST(UnitStats, DrawNothing) {
    SampleBattle battle({}, {{"Passives", SampleBattle::Sheet("id:int divisorVal:int inheritId:int\n"
                                                              "2200108 1 0\n2200343 1 2200108")}});
    UserUnit& hero = battle.Add("unit", {2, 2}).userUnit();
    const TroopStat before = hero.troopStat();
    hero.AddSpAction(2200343, 50, SpActionBase::Origin::Cheat)->triggerRateValue = 50;
    // Lays out random numbers that must stay unused: a passive with a trigger rate changes the
    // stats without a draw, and the index stays at 0. A draw at each look would put the players'
    // sequences out of step.
    SampleBattle::Draw({99, 99, 99});
    hero.InvalidateStat();
    EXPECT_NE(hero.troopStat(), before);
    EXPECT_EQ(RandomGenerater::randomIdx(), 0);
}

TEST(UnitStats, ConditionsMultiply) {
    Heroes player({2200463});
    UserUnit& hero = player.Hero(1);
    // Adds finished condition objects, which don't cancel or replace each other as those added by
    // id do; otherwise ATK_UP and ATK_DOWN could not be held together. The base of 101 shows that
    // fractions are dropped.
    const auto with = [&](std::initializer_list<std::pair<Conditions, int>> conditions) {
        hero.RemoveAllUnitConditions();
        for (const auto& [id, skill] : conditions)
            hero.AddUnitCondition(std::make_shared<UnitCondition>(ToInt(id), ConditionCause{skill}));
        return Util::AdjustStatByCondition(hero, 101);
    };
    EXPECT_EQ(with({}), TroopStat());
    // Rises multiply, 1.2 * 1.2 = 1.44, so 44 of 101. A rise and a fall are worked out apart and
    // then added, 20 - 30.
    EXPECT_EQ(with({{Conditions::ATK_UP, 0}, {Conditions::ATK_UP_2, 0}}).atk, 44);
    EXPECT_EQ(with({{Conditions::ATK_UP, 0}, {Conditions::ATK_DOWN, 0}}).atk, 20 - 30);
    EXPECT_EQ(with({{Conditions::ATK_DOWN, 91}}).atk, -25) << "the skill's power decides the loss";
    EXPECT_EQ(with({{Conditions::BLINDNESS_ID, 0}}), TroopStat(-10, -10, 0, -10, -10, -1));
    EXPECT_EQ(with({{Conditions::ELECTRIC_SHOCK_ID, 0}}), TroopStat(0, -20, -20, 0, 0, -2));
    EXPECT_EQ(with({{Conditions::DRAGON_EYE_ID, 0}}), TroopStat());
    hero.AddSpAction(2200463, 50, SpActionBase::Origin::Cheat);
    // The passive takes away the whole loss, and it outlasts the clearing of conditions between
    // the calls.
    EXPECT_EQ(with({{Conditions::ATK_DOWN, 0}}).atk, 0);
}

TEST(UnitStats, HitPoints) {
    Heroes player({2200118, 2200119, 2200461});
    UserUnit& hero = player.Hero(1);
    const auto add = [&](int id, int value) { hero.AddSpAction(id, value, SpActionBase::Origin::Cheat); };
    EXPECT_EQ(hero.maxRes()[HP], 1010);
    add(2200118, 50);
    add(2200119, 10);
    hero.addPct.hp = 15;
    // Both percentages are taken from the 1010 and not from each other: 10 percent is 101, 15
    // percent is 151.5 and counts as 151.
    EXPECT_EQ(hero.maxRes()[HP], 1010 + 50 + 101 + 151);
    hero.AddUnitCondition(ToInt(Conditions::OVERCHARGED), {});
    // The condition adds half of everything so far, 656 of 1312, and the passive further down
    // doubles the sum including that half.
    EXPECT_EQ(hero.maxRes()[HP], 1312 + 656);
    EXPECT_EQ(hero.FindUnitCondition(Conditions::OVERCHARGED)->GetDescValue(), 656);
    add(2200461, 2);
    EXPECT_EQ(hero.maxRes()[HP], 1968 * 2);
    // Maximum hit points 70 and magic 8, with 30 hit points left; the -1 leaves the magic at its
    // maximum.
    hero.SetFixedMaxHpMp(70, 8, 30, -1);
    hero.SetStat(true);
    EXPECT_EQ(hero.res()[HP], 30);
    EXPECT_EQ(hero.res()[MP], 8);
    EXPECT_FALSE(hero.isAlive() && !hero.isExhausted());
}

TEST(UnitStats, LimitsOfTraining) {
    Heroes player;
    UserUnit& hero = player.Hero(1);
    hero.SetJobLevel(3);
    // The class sets the limit of training: 80 at level 3 and 180 at level 4.
    EXPECT_EQ(hero.maxTrainStat(), 80);
    hero.SetJobLevel(4);
    EXPECT_EQ(hero.unitConsumptionCost(), 30);
    EXPECT_EQ(hero.maxTrainStat(), 180);
    EXPECT_EQ(hero.GetUnitConsumptionCost(7), 30);
}
