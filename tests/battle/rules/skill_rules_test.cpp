/*
 * Checks the rules that turn a skill, a blow or an item into rates, damage, experience and
 * healing. The battles run on a few rows of their own for skills and items, so the expected
 * numbers follow from those rows and from the stats of two units. Where chance decides, the draws
 * are laid down beforehand. Weather, conditions and stats stay as earlier lines left them, so the
 * order of the expectations within a test counts.
 */
#include "battle/rules/skill_rules.h"

#include <gtest/gtest.h>

#include "battle/rules/experience.h"
#include "battle/rules/skill_result.h"
#include "battle/skills/skill_base.h"
#include "support/sample_battle.h"

using EnumData::Conditions;
using EnumData::spAction;
using EnumData::UnitResType;
using Zorvik::UnitSide;
using namespace UnitCommonFunc;

namespace {

// The values are the ids of the first seven rows of Skills below, so the enum and the sheet must
// change together.
enum { fire = 1, surely = 2, exceptLeader = 3, strike = 4, wakeUp = 5, withdraw = 6, heal = 7 };
const SampleData::Tables tables{
    {"Skills",
     Heroes::Sheet(
         R"(id:int skillType:int targetType:int skillEffect:int damageType:int skillPower:int accuType:int maxAccu:int
1 0 0 0 1 100 2 100
2 0 0 0 1 100 6 0
3 0 0 0 1 100 3 100
4 49 0 0 6 200 7 50
5 21 1 0 0 0 1 80
6 25 0 43 1 100 2 100
7 19 1 0 0 0 6 0
2000150 0 0 0 1 100 2 20)")},
    {"Items", Heroes::Sheet(R"(id:int itemType:int itemEffect:int effectValue:int
1 40 1 50
2 39 30 20
3 40 5 1)")},
};

// The tables go to the base class, which is built before the members, so they are there when a and
// b are added.
struct Contest : SampleBattle {
    explicit Contest(std::initializer_list<spAction> passives = {}) : SampleBattle(passives, tables) {}
    UnitData& a = Add("a", {2, 2});
    UnitData& b = Add("b", {3, 2}, UnitSide::ENEMY);
    float Rate(int skillId) { return GetSkillSuccessRate(a, b, b, skillId, false); }
};

}  // namespace

// For fire a maxAccu of 100 gives 80, while strike scales the 85 of a blow by its maxAccu of 50,
// which makes 42.5.
TEST(SkillRates, GoByTheKindOfSkillAndThenByTheUnits) {
    Contest contest({spAction::ART_DEF});
    EXPECT_FLOAT_EQ(contest.Rate(fire), 80);
    EXPECT_FLOAT_EQ(contest.Rate(surely), 100);
    EXPECT_FLOAT_EQ(contest.Rate(strike), 85 * 50 / 100.0f) << "the rate is that of a blow";
    EXPECT_FLOAT_EQ(contest.Rate(wakeUp), 0) << "no unit is asleep";
    contest.b.userUnit().troopsGrade = ToInt(Zorvik::TroopsGrade::Leader);
    EXPECT_FLOAT_EQ(contest.Rate(exceptLeader), 0);

    runningBattle.weather = Zorvik::Weather::rain;
    EXPECT_FLOAT_EQ(contest.Rate(2000150), 30) << "thunder is never weak in the rain";
    // Confusion lifts fire from 80 to 100. It has to be removed before the passive is tried below,
    // where 80 is expected again.
    contest.b.AddUnitCondition(0, ToInt(Conditions::CONFUSE_ID), &contest.a);
    EXPECT_FLOAT_EQ(contest.Rate(fire), 100);
    EXPECT_FLOAT_EQ(contest.Rate(withdraw), 80);
    EXPECT_FLOAT_EQ(GetDoubleSkillRate(contest.a, contest.b, fire, false), 1);

    contest.b.RemoveAllUnitCondition();
    contest.Give(contest.b, spAction::ART_DEF, 30);
    // The passive wards off with a chance of 30: the draw of 29 lies below that and gives 0, the
    // draw of 30 doesn't and leaves 80.
    contest.Draw({29, 30});
    EXPECT_FLOAT_EQ(contest.Rate(fire), 0);
    EXPECT_FLOAT_EQ(contest.Rate(fire), 80);
}

TEST(SkillDamage, StandsOnIntelligenceOrOnAttack) {
    Contest contest({spAction::CONTINUOUS_ART_DEF});
    const UserUnit &a = contest.a.userUnit(), &b = contest.b.userUnit();
    const auto damage = [&](int skillId, int castCount = 0) {
        return GetRawSkillDamage(
            {.attacker = contest.a, .defender = contest.b, .skillId = skillId, .castCount = castCount});
    };
    // With equal intelligence this is 35, so fire does 40 in sunshine, 35 in fog and 26 when
    // castCount is 1.
    const int magic = 10 + 25 + a.inte() - b.inte();
    EXPECT_EQ(damage(strike), 2 * std::max(1, 10 + 30 + a.atk() - b.def()));
    EXPECT_EQ(damage(fire), RoundToInt(static_cast<float>(magic) * 1.15f)) << "sunshine strengthens fire";
    runningBattle.weather = Zorvik::Weather::fog;
    EXPECT_EQ(damage(fire), magic);
    EXPECT_EQ(damage(fire, 1), RoundToInt(static_cast<float>(magic) * 0.75f));
    contest.Give(contest.b, spAction::CONTINUOUS_ART_DEF);
    EXPECT_EQ(damage(fire, 1), 1);
    EXPECT_EQ(damage(withdraw), b.res()[UnitResType::HP]);

    contest.b.AddUnitCondition(0, ToInt(Conditions::FREEZING), &contest.a);
    EXPECT_EQ(damage(fire), RoundToInt(static_cast<float>(magic) * 0.3f));
    contest.b.AddUnitCondition(0, ToInt(Conditions::WALL_OF_FLAME_ID), &contest.a);
    EXPECT_EQ(damage(fire), 1);
}

TEST(SkillResult, CountsWhatSucceeded) {
    Contest contest;
    SkillProcess process(fire, contest.a, {&contest.b});
    // The first two draws fall on either side of 37.5, and the third lets the critical hit
    // succeed.
    contest.Draw({37, 38, 0});
    process.SetStreakSuccessRate(37.5f);
    EXPECT_TRUE(process.isStreakCastSucceeded());
    process.SetStreakSuccessRate(37.5f);
    EXPECT_FALSE(process.isStreakCastSucceeded());

    SkillAttack& attack = process.attacks.emplace_back(fire, 0);
    ResultPerUnit& result = attack.AddResultPerUnit(contest.a, contest.b, true, fire);
    result.SetCriticalOccurrenceRate(100);
    // One effect hits and one misses. Both count as castings but one as a hit, and the critical
    // hit counts once.
    for (const bool isHitted : {true, false}) {
        auto skill = std::make_shared<SkillBase>(SkillCast{fire, contest.a, contest.b});
        skill->SetHitted(isHitted);
        result.targetEffects.push_back(std::move(skill));
    }
    const SkillAttack::Count count = process.CountEffects();
    EXPECT_EQ(count.castings, 2);
    EXPECT_EQ(count.hits, 1);
    EXPECT_EQ(count.criticals, 1);
    EXPECT_TRUE(attack.IsHitted(contest.b));
    EXPECT_FALSE(attack.IsHitted(contest.a));
    EXPECT_EQ(CaculateUnitExpBySkill(process), 10);
}

TEST(Experience, GoesByLevelsAndOutcome) {
    Contest contest({spAction::WEAPON_EXP_ASS});
    // A new result is built at each call, so it sees the levels, HP and grade of that moment. The
    // changes below add up: the leader at level 10 still has no HP.
    const auto exp = [&] { return CaculateUnitExp(ResultPerUnit(contest.a, contest.b, 0, true)); };
    EXPECT_EQ(exp(), 7);
    contest.b.userUnit().SetLevel(20);
    EXPECT_EQ(exp(), 17);
    contest.b.userUnit().res().Set(UnitResType::HP, 0);
    EXPECT_EQ(exp(), 70);
    contest.b.userUnit().troopsGrade = ToInt(Zorvik::TroopsGrade::Leader);
    contest.b.userUnit().SetLevel(10);
    EXPECT_EQ(exp(), 60);
    contest.a.userUnit().SetExp(999);
    EXPECT_EQ(exp(), 59) << "experience beyond the next level is lost";
    EXPECT_EQ(CaculateUnitExp(ResultPerUnit(contest.b, contest.a, 0, true)), 0) << "the enemy learns nothing";

    contest.Draw({0});
    ResultPerUnit result(contest.a, contest.b, 0, true);
    EXPECT_EQ(CaculateWeaponExp(result), 1);
    // A rate of 100 turns the result into a hit, which raises the weapon's gain from 1 to 3.
    result.SetAttackSuccessRate(100);
    EXPECT_EQ(CaculateWeaponExp(result), 3);
}

TEST(Healing, GivesNoMoreThanIsMissing) {
    Contest contest;
    UserUnit& hero = contest.a.userUnit();
    const int most = hero.maxRes()[UnitResType::HP], magic = hero.maxRes()[UnitResType::MP];
    // The item is worth 50, but with 30 missing it gives 30. With HP at 1 below, the whole 50
    // fits.
    hero.res().Set(UnitResType::HP, most - 30);
    hero.res().Set(UnitResType::MP, 0);
    EXPECT_EQ(GetHealHpValueByItem(contest.a, 1), 30);
    hero.res().Set(UnitResType::HP, 1);
    EXPECT_EQ(GetHealHpValueByItem(contest.a, 1), 50);
    EXPECT_EQ(GetHealHpValueByItem(contest.a, 2), most * 20 / 100);
    EXPECT_EQ(GetHealMpValueByItem(contest.a, 2), magic * 10 / 100)
        << "magic points get half of the percentage";
    EXPECT_THROW(GetHealHpValueByItem(contest.a, 3), std::invalid_argument);
    // The condition stops the healing of HP alone; magic points come back as before.
    contest.a.AddUnitCondition(0, ToInt(Conditions::NOHEAL_ID), &contest.a);
    EXPECT_EQ(GetHealHpValueByItem(contest.a, 1), 0);
    EXPECT_EQ(GetHealMpValueByItem(contest.a, 2), magic * 10 / 100);
}
