/*
 * Checks skills by what they change in units, on the map and in the record of the battle. Stage
 * replaces the skill and tile tables and holds one attack between two units; Make builds a skill
 * from it, and Cast also applies the skill and carries out what it added to the attack. Where
 * chance matters the draws are set beforehand, since a skill draws while it is being made. The
 * attack keeps its results from one cast to the next, so a test that needs a fresh one empties it.
 */
#include <gtest/gtest.h>

#include "battle/rules/skill_result.h"
#include "battle/skills/dragon_skills.h"
#include "battle/skills/skill_base.h"
#include "battle/units/troop_man.h"
#include "data/tables/jobs.h"
#include "support/effects_battle.h"
#include "support/field_battle.h"

using EnumData::Conditions;
using EnumData::Skills;
using EnumData::spAction;
using EnumData::UnitResType;
using UnitSide = Zorvik::UnitSide;

namespace {

// The ids from 2000001 to 2000184 share the same values, so differences between these skills do
// not come from the table.
std::string AllSkills() {
    std::string rows =
        "id:int\tskillPower:int\tdamageType:int\thealType:int\ttargetArea:int\teffectArea:int\tmp:int\n";
    for (int id = 2000001; id <= 2000184; ++id) rows += std::to_string(id) + "\t3\t1\t2\t2\t1\t20\n";
    return rows + "2000999\t0\t0\t0\t0\t0\t0\n";
}

// The base is built first, so the tables are in place before a and b are added. The caster a
// stands directly left of b, so its pushes go towards larger x.
struct Stage : EffectsBattle {
    explicit Stage(std::initializer_list<spAction> passives = {})
        : EffectsBattle(passives, 1,
                        {{"Skills", AllSkills()},
                         {"Tiles", Sheet("id:int ignitionRate:int isIgnited:int\n1 50 0\n4 0 1")}}) {
        runningBattle.weather = Zorvik::Weather::cloud;
    }

    std::shared_ptr<SkillBase> Make(Skills id, int successRate = 100, bool isCritical = false) {
        // Adds another result for b on every call, even when the skill is only made.
        attack.AddResultPerUnit(a, b, true);
        return UnitCommonFunc::GenerateSkill({.skillId = ToInt(id),
                                              .caster = a,
                                              .target = b,
                                              .attack = &attack,
                                              .skillDamage = -15,
                                              .isCritical = isCritical,
                                              .successRate = successRate});
    }
    // Casts the skill, with all that it adds to the attack.
    std::shared_ptr<SkillBase> Cast(Skills id, int successRate = 100) {
        auto skill = Make(id, successRate);
        skill->Apply();
        Carry(attack, a);
        return skill;
    }
    static int Hp(const UnitData& unit) { return unit.userUnit().res()[UnitResType::HP]; }
    static int Mp(const UnitData& unit) { return unit.userUnit().res()[UnitResType::MP]; }

    SkillAttack attack{0, 0};
    UnitData& a = Add("a", {2, 2});
    UnitData& b = Add("b", {3, 2}, UnitSide::ENEMY);
};

}  // namespace

TEST(SkillCatalogue, KnowsEverySkillThatCanBeCast) {
    Stage stage;
    std::vector<int> unknown;
    // An id without a skill is known by invalid_argument. Only the part above 2000000 is kept, so
    // 2000106 is listed as 106.
    for (int id = 2000001; id <= 2000184; ++id) try {
            stage.Make(static_cast<Skills>(id));
        } catch (const std::invalid_argument&) {
            unknown.push_back(id - 2000000);
        }
    EXPECT_EQ(unknown, (std::vector{106, 148, 149, 155, 159, 160, 161, 167, 168, 173, 179}));
}

// How many numbers a skill draws is part of the record of a battle.
TEST(SkillCatalogue, DrawsWhetherASkillWorks) {
    Stage stage;
    // A draw below the chance succeeds: against 50, 49 hits and 50 misses. FIRE1 has a child
    // either way, while BUFF8 has its post effect only on a hit. FIRE6 misses when its first draw
    // fails, whatever the second, but DEBUFF16 counts as a hit when either succeeds.
    const struct {
        Skills skill;
        int first, second;  // draws out of a hundred, against a chance of 50
        bool isHitted;
        int draws, children, postEffects;
    } cases[] = {
        {Skills::FIRE1, 49, 0, true, 1, 1, 0},     {Skills::FIRE1, 50, 0, false, 1, 1, 0},
        {Skills::BUFF8, 49, 0, true, 1, 0, 1},     {Skills::BUFF8, 50, 0, false, 1, 0, 0},
        {Skills::FIRE6, 50, 49, false, 2, 2, 0},   {Skills::WATER7, 49, 50, true, 2, 1, 0},
        {Skills::DEBUFF16, 49, 50, true, 2, 1, 0}, {Skills::DEBUFF16, 50, 49, true, 2, 0, 1},
        {Skills::BUFF27, 0, 0, false, 0, 0, 0},    {Skills::BIRD_FLY_READY, 99, 99, false, 0, 1, 0},
        {Skills::BIRD_FLY, 50, 0, false, 1, 0, 0}, {Skills::WIND_GUIDE_READY, 99, 99, true, 0, 1, 0},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(EnumName(each.skill) + " " + std::to_string(each.first));
        // Spare draws follow the expected ones, so a skill that draws too often shows up in the
        // count.
        stage.Draw({each.first, each.second, 99, 99});
        const auto skill = stage.Make(each.skill, 50);
        EXPECT_EQ(skill->isHitted(), each.isHitted);
        EXPECT_EQ(RandomGenerater::randomIdx(), each.draws);
        EXPECT_EQ(skill->effects().size(), static_cast<std::size_t>(each.children));
        EXPECT_EQ(skill->postEffects().size(), static_cast<std::size_t>(each.postEffects));
    }
}

TEST(SkillCatalogue, TakesPointsAndGivesConditions) {
    Stage stage;
    const int full = stage.Hp(stage.b);
    stage.a.userUnit().res().Set(UnitResType::HP, 500);
    stage.a.userUnit().res().Set(UnitResType::MP, 10);
    stage.Draw({0});
    // The drain moves the 15 points set in Make from b to a, and Revert has to restore both sides.
    const auto drain = stage.Cast(Skills::DEBUFF1);
    EXPECT_EQ(stage.Hp(stage.b), full - 15);
    EXPECT_EQ(stage.Hp(stage.a), 515);
    drain->Revert();
    EXPECT_EQ(stage.Hp(stage.b), full);
    EXPECT_EQ(stage.Hp(stage.a), 500);

    const int magic = stage.Mp(stage.b);
    stage.Cast(Skills::DEBUFF3);
    EXPECT_EQ(stage.Mp(stage.b), magic - 15);
    // The 10 points plus the 15 taken make 25, so Cast does not charge the 20 in the mp column.
    EXPECT_EQ(stage.Mp(stage.a), 25);

    stage.Cast(Skills::DEBUFF14);
    EXPECT_TRUE(stage.b.HasConditions(Conditions::POISON_ID));
    stage.Cast(Skills::HEAL8);
    EXPECT_FALSE(stage.b.HasConditions(Conditions::POISON_ID));

    stage.Cast(Skills::BERSERK);
    EXPECT_TRUE(stage.a.HasConditions(Conditions::ATK_UP))
        << "the condition is for the caster, whatever the target";
    stage.b.SetCompleteAction(true, {});
    stage.Cast(Skills::BUFF10);
    EXPECT_FALSE(stage.b.isCompleteAction());

    stage.b.userUnit().res().Set(UnitResType::HP, 100);
    stage.Cast(Skills::SHOUT_WHITETIGER);
    // Three percent of the maximum, rounded to the nearest: 1050 would give (3150 + 50) / 100 =
    // 32.
    const int part = (stage.b.userUnit().maxRes()[UnitResType::HP] * 3 + 50) / 100;
    EXPECT_EQ(stage.Hp(stage.b), 100 - part);
}

TEST(SkillCatalogue, ReportsTheSkillThatWasPicked) {
    Stage stage;
    // Eight equal shares of a hundred are 12.5 each, so 13 falls just inside the second.
    stage.Draw({0, 13});  // the skill hits, and picks the second of eight
    const auto riddle = stage.Cast(Skills::DEBUFF19);
    EXPECT_EQ(riddle->realAdoptedSkillID(), ToInt(Skills::DEBUFF12));
    EXPECT_TRUE(stage.b.HasConditions(Conditions::CONFUSE_ID));
    EXPECT_EQ(stage.Make(Skills::FIRE1)->realAdoptedSkillID(), ToInt(Skills::FIRE1));
    EXPECT_EQ(stage.Make(Skills::BIRD_FLY_PUSH)->skillID(), ToInt(Skills::BIRD_FIRE_PUSH));
}

TEST(DrivingSkills, PushUntilSomethingStopsIt) {
    // Naming the passive here does not give it to b, which is pushed until Give hands it over
    // further down.
    Stage stage({spAction::MOVING_ATTACK_IMMUNE});
    const int tenth = stage.b.userUnit().maxRes()[UnitResType::HP] / 10;
    const int full = stage.Hp(stage.b);
    stage.Draw({0});
    stage.Cast(Skills::DRAGON_WAVE2);
    EXPECT_EQ(stage.b.gridPos(), IntVector2(3, 2)) << "no obstacle lies within three tiles";

    stage.b.SetGridPos({7, 2});
    // From (7, 2) b slides to the last column, and the impact costs a tenth of its maximum HP.
    stage.Cast(Skills::DRAGON_WAVE1);
    EXPECT_EQ(stage.b.gridPos(), IntVector2(9, 2)) << "the map ends there";
    EXPECT_EQ(stage.Hp(stage.b), full - tenth);

    // A unit in between is thrown into `b`, two tiles on.
    UnitData& between = stage.Add("between", {5, 2}, UnitSide::ENEMY);
    stage.b.SetGridPos({7, 2});
    // Make adds a result for b alone, so the unit in between needs one of its own.
    stage.attack.AddResultPerUnit(stage.a, between, true);
    stage.Cast(Skills::DRAGON_WAVE1);
    EXPECT_EQ(stage.b.gridPos(), IntVector2(7, 2));
    // One tenth was lost at the edge of the map, the other to the unit thrown into b.
    EXPECT_EQ(stage.Hp(stage.b), full - 2 * tenth);

    stage.Give(stage.b, spAction::MOVING_ATTACK_IMMUNE);
    for (const Skills skill : {Skills::DRAGON_WAVE1, Skills::BIRD_FIRE_PUSH, Skills::WIND_GUIDE})
        stage.Cast(skill);
    EXPECT_EQ(stage.b.gridPos(), IntVector2(7, 2));
    EXPECT_EQ(stage.Hp(stage.b), full - 2 * tenth);
}

TEST(DrivingSkills, MoveByATileOrAsFarAsTheWindBlows) {
    Stage stage;
    stage.Draw({0});
    stage.Cast(Skills::BIRD_FIRE_PUSH);
    EXPECT_EQ(stage.b.gridPos(), IntVector2(4, 2));
    stage.attack.resultPerUnit = {};
    stage.Cast(Skills::BIRD_FIRE_PULL);
    EXPECT_EQ(stage.b.gridPos(), IntVector2(3, 2));

    stage.attack.resultPerUnit = {};
    UnitData& other = stage.Add("other", {4, 2}, UnitSide::ENEMY);
    // Added before Cast adds b, so other comes first in the attack. From 4 to its reserved 8 is
    // four tiles, and b also goes four, from 3 to 7.
    stage.attack.AddResultPerUnit(stage.a, other, true);
    other.reservedPos = {8, 2};
    stage.Cast(Skills::WIND_GUIDE);
    EXPECT_EQ(stage.b.gridPos(), IntVector2(7, 2)) << "the second unit goes no further than the first";
}

TEST(FireBird, ReturnsToAFireWithinItsReach) {
    Stage stage;
    EXPECT_FALSE(SkillBirdFireReturn::GetTeleportGridPos(stage.a));
    stage.SetField({"1111111111", "1111111111", "1114111111", "1111111111"});
    // The only burning tile is (3, 2), and b standing on it does not rule it out.
    EXPECT_EQ(SkillBirdFireReturn::GetTeleportGridPos(stage.a), IntVector2(3, 2));
    const auto isOwn = [](const UnitData& unit) { return unit.unitSide() == UnitSide::OWN; };
    stage.a.SetGridPos({9, 3});
    EXPECT_FALSE(SkillBirdFireReturn::GetTeleportGridPos(stage.a, isOwn));
}

TEST(Spawner, BringsUnitsOutBesideIt) {
    Stage stage;
    stage.b.spawnInfo = {.pos = {3, 2},
                         .creatureId = 1,
                         .creatureLevel = 5,
                         .spawnAmount = 2,
                         .spawnDirection = Zorvik::UnitDirection::front};
    const auto& units = TroopMan::instance().GetUnitsBySide(UnitSide::ENEMY);
    // The units come out while the skill is being made; it is never applied.
    UnitCommonFunc::GenerateSkill({ToInt(Skills::SPAWN), stage.b, stage.b});
    ASSERT_EQ(units.size(), 3u);
    EXPECT_EQ(units[1]->gridPos(), IntVector2(3, 3));
    EXPECT_EQ(units[1]->userUnit().level(), 5);
    EXPECT_NE(units[2]->gridPos(), units[1]->gridPos());
    // Undo leaves the new units, and a battle that goes on has them again.
    const auto actions = BattleRecorder::Manager::history.curTurn()->actions;
    ASSERT_EQ(std::ranges::count_if(actions, &BattleRecorder::Action::OutlastsUndo), 3)
        << "two units, and the ground, outlast the undo";
    // The list is a copy, so the loops do not depend on what reverting and loading do to the
    // record.
    for (const auto& action : actions | std::views::reverse) action->_Revert();
    EXPECT_EQ(units.size(), 3u);
    for (const auto& action : actions)
        if (action->OutlastsUndo()) action->_ApplyOnLoading();
    // The undo left both spawned units standing, so loading brings two more on top of the three.
    EXPECT_EQ(units.size(), 5u);
    stage.b.spawnInfo.creatureId = 99;
    UnitCommonFunc::GenerateSkill({ToInt(Skills::SPAWN), stage.b, stage.b});
    EXPECT_EQ(units.size(), 5u);
}

TEST(SkillCatalogue, EveryLearnableSkillHasAnEffect) {
    FieldBattle battle;
    UnitData& lord = *TroopMan::instance().GetLeaderUnit(UnitSide::OWN);
    for (const GetSkill& learnt : Rows<GetSkill>())
        for (const int skillId : learnt.skillId) {
            // Each skill gets a new attack, so no results pile up, and the lord is both caster and
            // target.
            SkillAttack attack(skillId, 0);
            const auto skill = UnitCommonFunc::GenerateSkill({skillId, lord, lord, &attack, -1});
            EXPECT_FALSE(skill->effects().empty() && skill->postEffects().empty()) << skillId;
        }
}
