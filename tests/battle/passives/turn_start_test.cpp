/*
 * Checks the passives that work when a unit's turn starts: healing, moving or giving conditions,
 * and keeping enemies from acting. OnDo only prepares steps, which hold an effect and the units
 * concerned, and the helper Do applies the effects before handing the steps back. The fixture has
 * a friend and an enemy within reach and one enemy far off, so each range can be checked from both
 * sides. Some tests call TurnStartPassives instead, which gathers the work of several passives of
 * one unit.
 */
#include "battle/passives/turn_start.h"

#include <gtest/gtest.h>

#include "support/effects_battle.h"

using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;
using Zorvik::UnitSide;

namespace {

struct TurnStart : testing::Test {
    EffectsBattle battle{{TURN_HP_HEAL, TURN_HP_HEAL_PCT, TURN_RANGE_MP_HEAL_PCT, TURN_RANGE_MP_HEAL,
                          TURN_RANGE_HP_HEAL, TURN_ATK_UP, TURN_RANGE_ALL_UP, TURN_RANGE_ATK_DOWN,
                          ALL_STAT_UP, ADAPTATION_TO_WEATHER, CHECK_ACTION, ACTION_BLOCK, DRAGON_SHOUT,
                          TURN_HP_HEAL_RUNE, AURA_HP_RESTORE, BUFF_TRANSFER, DEBUFF_TRANSFER, FACILITY}};
    UnitData& unit = battle.Add("guard", {2, 2});
    UnitData& friendBeside = battle.Add("friend", {3, 2});
    UnitData& enemyBeside = battle.Add("thief", {3, 3}, UnitSide::ENEMY);
    UnitData& farEnemy = battle.Add("robber", {7, 7}, UnitSide::ENEMY);

    // Carries out all steps of the passive.
    static std::vector<SpActionBase::Step> Do(SpActionBase& passive) {
        auto steps = passive.OnDo();
        // A step can come without an effect. It stays in the result all the same, as tests count
        // the steps and read their units.
        for (const auto& step : steps)
            if (step.effect) step.effect->Apply();
        return steps;
    }
    // Counts down from the maximum and not from the present value, so repeated calls don't add up.
    // What is left is returned as the base for measuring a gain.
    static int Lose(UnitData& of, UnitResType type, int amount) {
        const int left = of.userUnit().maxRes()[type] - amount;
        of.userUnit().res().Set(type, left);
        return left;
    }
};

}  // namespace

TEST_F(TurnStart, HealsTheUnitOrItsFriends) {
    struct Case {
        EnumData::spAction id;
        int value, lost, gained;
    };
    const int most = unit.userUnit().maxRes()[UnitResType::HP];
    const auto tenth = static_cast<int>(std::nearbyint(static_cast<float>(most) / 10));
    // A value of 0 falls back to a default, 20 points or a tenth of the maximum. The rune stops at
    // 100 even when given 250, and no heal exceeds what was lost: 20 points for a loss of 5 give
    // 5.
    for (const auto& [id, value, lost, gained] :
         {Case{TURN_HP_HEAL, 0, 500, 20}, Case{TURN_HP_HEAL, 70, 500, 70}, Case{TURN_HP_HEAL, 0, 5, 5},
          Case{TURN_HP_HEAL_RUNE, 0, 500, 20}, Case{TURN_HP_HEAL_RUNE, 250, 500, 100},
          Case{TURN_HP_HEAL_PCT, 0, 500, tenth}, Case{TURN_HP_HEAL_PCT, 250, 500, 500}}) {
        const int left = Lose(unit, UnitResType::HP, lost);
        Do(SampleBattle::Give(unit, id, value));
        EXPECT_EQ(unit.userUnit().res()[UnitResType::HP] - left, gained) << EnumName(id) << " of " << value;
        // Takes away the passive just given, so that the next case starts without it.
        unit.userUnit().RemoveSpAction(SpActionBase::Origin::Cheat);
    }
    Lose(unit, UnitResType::MP, 50);
    Lose(enemyBeside, UnitResType::MP, 50);
    SpActionBase& meditation = SampleBattle::Give(unit, TURN_RANGE_MP_HEAL);
    // The unit and an enemy both lack MP, yet there is nothing to do: the passive serves friends
    // in range, not its owner.
    EXPECT_TRUE(Do(meditation).empty());
    Lose(friendBeside, UnitResType::MP, 3);
    // Now that the friend lacks 3 points there is one step, and it fills the MP exactly to the
    // maximum.
    EXPECT_EQ(Do(meditation).size(), 1u);
    EXPECT_EQ(friendBeside.userUnit().res()[UnitResType::MP],
              friendBeside.userUnit().maxRes()[UnitResType::MP]);

    // The passive gives 2 percent to a unit of level 10.
    const int mp = friendBeside.userUnit().maxRes()[UnitResType::MP],
              left = Lose(friendBeside, UnitResType::MP, 50);
    Do(SampleBattle::Give(unit, TURN_RANGE_MP_HEAL_PCT));
    EXPECT_EQ(friendBeside.userUnit().res()[UnitResType::MP] - left,
              std::nearbyint(static_cast<float>(mp) * 2 / 100));

    std::vector<int> order;
    SampleBattle::Give(unit, TURN_HP_HEAL);
    // The three passives given since the loop come in ascending order of id. The whole sequence is
    // compared, so a wrong order fails just like a missing passive.
    for (const SpActionBase* const passive : TurnStartPassives::GetConditionBonus(unit))
        order.push_back(passive->id());
    EXPECT_EQ(order, (std::vector{2200125, 2200142, 2200143}));
}

TEST_F(TurnStart, HealsByTheBestSong) {
    Lose(unit, UnitResType::HP, 500);
    // The song is an aura lying on the listener, while auraTriggerUnit names the singer whose
    // stats set its strength.
    const auto sing = [&](UnitData& singer, int value) -> SpActionBase& {
        auto& song = *unit.userUnit().AddSpAction(ToInt(AURA_HP_RESTORE), value, SpActionBase::Origin::Aura);
        song.auraTriggerUnit = &singer;
        return song;
    };
    UnitData& scholar = battle.Add("scholar", {2, 3}, UnitSide::OWN, 2);
    sing(friendBeside, 20);
    SpActionBase& song = sing(scholar, 20);
    const int before = unit.userUnit().res()[UnitResType::HP];
    Do(song);
    // The heal is 20 percent of the scholar's inte, rounded up: an inte of 101 would give 20.2 and
    // so 21. The friend's song must add nothing to it.
    EXPECT_EQ(unit.userUnit().res()[UnitResType::HP] - before,
              CeilToInt(static_cast<float>(scholar.userUnit().inte() * 20) / 100));
}

TEST_F(TurnStart, MovesConditionsBetweenFriendAndEnemy) {
    SpActionBase& thief = SampleBattle::Give(unit, BUFF_TRANSFER);
    EXPECT_TRUE(thief.OnDo().empty());
    enemyBeside.AddUnitCondition(0, ToInt(Conditions::ATK_UP), &enemyBeside);
    // A harmful condition that has to stay where it is when the helpful one is taken.
    enemyBeside.AddUnitCondition(0, ToInt(Conditions::POISON_ID), &unit);
    SampleBattle::Give(enemyBeside, FACILITY);
    // FACILITY on the enemy prevents the transfer altogether, although there is something to take.
    EXPECT_TRUE(thief.OnDo().empty());
    enemyBeside.userUnit().RemoveSpAction(SpActionBase::Origin::Cheat);
    Do(thief);
    // What is taken goes to the friend beside the unit.
    EXPECT_TRUE(friendBeside.HasConditions(Conditions::ATK_UP));
    EXPECT_FALSE(enemyBeside.HasConditions(Conditions::ATK_UP));
    EXPECT_TRUE(enemyBeside.HasConditions(Conditions::POISON_ID));

    friendBeside.AddUnitCondition(0, ToInt(Conditions::DEF_DOWN), &enemyBeside);
    // The other way round: only the harmful condition leaves the friend, who keeps the ATK_UP won
    // above.
    Do(SampleBattle::Give(unit, DEBUFF_TRANSFER));
    EXPECT_TRUE(enemyBeside.HasConditions(Conditions::DEF_DOWN));
    EXPECT_TRUE(friendBeside.HasConditions(Conditions::ATK_UP));
    EXPECT_FALSE(friendBeside.HasConditions(Conditions::DEF_DOWN));
}

TEST_F(TurnStart, GivesConditions) {
    SampleBattle::Give(unit, TURN_ATK_UP);
    SampleBattle::Give(unit, TURN_RANGE_ALL_UP);
    SampleBattle::Give(unit, TURN_RANGE_ATK_DOWN);
    // Returns one group of effects for each passive, in the order they were given, and changes
    // nothing until they are applied.
    const auto groups = TurnStartPassives::ConditionApply(unit);
    std::vector<std::size_t> sizes;
    for (const auto& group : groups) {
        sizes.push_back(group.size());
        for (const EffectBase::Pointer& effect : group) effect->Apply();
    }
    // One effect for the unit itself, six for the friend, one for the enemy beside. The unit ends
    // with a single condition, so the range passive leaves its owner out.
    EXPECT_EQ(sizes, (std::vector<std::size_t>{1, 6, 1}));
    EXPECT_EQ(unit.userUnit().conditions().size(), 1u);
    EXPECT_TRUE(unit.HasConditions(Conditions::ATK_UP));
    EXPECT_EQ(friendBeside.userUnit().conditions().size(), 6u);
    EXPECT_TRUE(enemyBeside.HasConditions(Conditions::ATK_DOWN));
    EXPECT_TRUE(farEnemy.userUnit().conditions().empty());
}

TEST_F(TurnStart, KeepsEnemiesFromActing) {
    const auto done = Do(SampleBattle::Give(unit, CHECK_ACTION));
    ASSERT_EQ(done.size(), 1u);
    EXPECT_EQ(done[0].done, std::vector{&enemyBeside});

    // So little HP that the price of the passive would use it up; it has to leave 1 point. The
    // price in MP is a fifth of the maximum, from the value 20.
    unit.userUnit().res().Set(UnitResType::HP, 10);
    const int mp = unit.userUnit().res()[UnitResType::MP];
    EXPECT_EQ(Do(SampleBattle::Give(unit, ACTION_BLOCK, 20))[0].done, std::vector{&enemyBeside});
    EXPECT_EQ(unit.userUnit().res()[UnitResType::HP], 1);
    EXPECT_EQ(unit.userUnit().res()[UnitResType::MP], mp - unit.userUnit().maxRes()[UnitResType::MP] / 5);
}

TEST_F(TurnStart, FreezesHalfOfTheEnemiesButNobodyThreeTimes) {
    // Makes five enemies with the two of the fixture. Half of them is rounded down, so two freeze.
    for (int x = 0; x < 3; ++x) battle.Add("more", {x, 6}, UnitSide::ENEMY);
    SpActionBase& shout = SampleBattle::Give(unit, DRAGON_SHOUT);
    SampleBattle::Draw({0});  // draws the enemies in the same order each time
    std::vector<std::vector<UnitData*>> runs;
    // The passive goes by the turn of the running battle, so the global counter itself is the loop
    // variable. The second step holds the frozen enemies, and at least two steps must come back
    // each time.
    for (runningBattle.currentTurn = 0; runningBattle.currentTurn < 6; ++runningBattle.currentTurn)
        runs.push_back(Do(shout)[1].done);
    EXPECT_EQ(runs[0].size(), 2u) << "two of five enemies freeze";
    EXPECT_EQ(runs[1], runs[0]);
    // Whoever was drawn first has been frozen for two turns in a row and must be passed over now.
    // One turn later the first pair can be drawn again.
    EXPECT_NE(runs[2][0], runs[0][0]);
    EXPECT_EQ(runs[2].size(), 2u);
    EXPECT_EQ(runs[3], runs[0]);
    EXPECT_TRUE(runs[0][0]->HasConditions(Conditions::FREEZING));
    // Clears what the passive remembers of earlier turns. Without this the first turn of a new
    // battle could still pass over units frozen in the last one.
    shout.ResetIntState();  // the next battle begins
    runningBattle.currentTurn = 0;
    EXPECT_EQ(Do(shout)[1].done, runs[0]);
    // Leaves one living enemy, and half of one rounds down to none.
    for (UnitData* const enemy : TroopMan::instance().GetUnitsBySide(UnitSide::ENEMY))
        if (enemy != &farEnemy) enemy->userUnit().res().Set(UnitResType::HP, 0);
    EXPECT_TRUE(Do(shout).empty()) << "only one enemy is left";
}
