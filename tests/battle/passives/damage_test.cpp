/*
 * Checks how passives turn one damage number into another. A guard at (2, 2) faces an enemy on the
 * next tile, and the number is asked for in three ways: on its own, against that enemy, or for a
 * skill id. Table rows read as passive, its value, the damage put in and the damage expected.
 * Passives that depend on steps, hits or misses are given directly, and their state is set before
 * they are asked.
 */
#include "support/passive_cases.h"

using EnumData::spAction;
using EnumData::UnitResType;
using enum EnumData::spAction;

namespace {

// Skills ids: of each kind one.
constexpr int fire = 1, riddle = 2, envoy = 3, heal = 4, gust = 5;

struct Damage : testing::Test {
    SampleBattle battle{
        {PHYS_DMG_RED_PCT,
         PHYS_DMG_RED,
         RANGE_DMG_RED_PCT,
         GUARD,
         MAX_DEF_PCT,
         DEATHBLOW,
         MAJESTIC,
         AUTHORITY,
         CASTLE,
         DASH_ATK,
         FIGHT_HARD_ATK,
         DEF_IGNORE,
         DEF_STAT_CONVERT,
         MP_ATK,
         FIRE_ASS,
         ART_POWER_ASS,
         SUPPLY_ASS,
         ART_DMG_RED,
         ART_DMG_RED_ON_DEF2,
         FIRE_DMG_RED_PCT,
         MULTI_ART_DMG_DOWN_PCT,
         ANNIHILATION_DEFENSE_SKILL_DAMAGE,
         ANNIHILATION_DEFENSE_NORMAL_SKILL_DAMAGE,
         ANNIHILATION_DEFENSE_ENVOY_SKILL_DAMAGE,
         ART_REFLECTION,
         INDIRECT_ATK,
         PHYSICAL_ATK_UP,
         MIN_DAMAGE_UP,
         MAIN_ATK_UP,
         NEAR_ATK_UP,
         APPROACH_SHOT,
         HARD_ATK,
         WHEELS_UP,
         AIM_SHOT,
         REMAIN_MOVE_TO_POWER,
         DESPERATE_MEASURE,
         MP_ATK_PCT,
         FINAL_BLOW,
         WEAKPOINT_ATK,
         MATTERS_WORSE,
         MELEE_DMG_RED_RUNE,
         PROJECTILE_DMG_RED_RUNE,
         MELEE_DMG_UP_RUNE,
         PROJECTILE_DMG_UP_RUNE,
         SPECIAL_ATK_DEF_PCT,
         CRI_DMG_RED_PCT,
         DMG_UP_ALL,
         FACILITY,
         FIRE_ART_SPECIALIZE,
         ART_DMG_DECREASE_PCT,
         ART_POWER_ASS_NOT_CONTINUOUS_ART,
         ATK_ART_DMG_UP_RUNE,
         ART_DMG_REFLECTION_RUNE,
         PLAY_IT_BY_EAR,
         TURN_HEAL_TO_ATK,
         VERMILIONBIRD_FLY_POWER,
         CHANGE_TACTICS,
         SURPRISE_ATK},
        {{"Skills",
          Heroes::Sheet("id:int skillType:int damageType:int skillPower:int effectArea:int\n1 0 1 150 0\n"
                        "2 24 1 100 2\n3 25 1 100 2\n4 19 0 50 0\n5 3 1 100 2")}}};
    // Both units are references to what battle hands out, so battle has to stay declared above
    // them: members are built in the order of declaration.
    UnitData& unit = battle.Add("guard", {2, 2});
    UnitData& other = battle.Add("thief", {2, 3}, Zorvik::UnitSide::ENEMY, 2);

    // Returns a query bound to one skill, in the form that ExpectPassives calls. The id is
    // captured by copy because the lambda outlives this call.
    auto BySkill(int skillId) {
        return [=, this](spAction id, float damage) {
            return unit.OnGetCalculatedFloatBySkillID(id, skillId, damage);
        };
    }
    float Versus(spAction id, float damage) { return unit.OnGetCalculatedFloatByUnitData(id, other, damage); }
};

}  // namespace

TEST_F(Damage, OfAttacks) {
    // Serves as the yardstick for the two passives that go by a share of maximum HP, MAX_DEF_PCT
    // and DEF_IGNORE.
    const int most = unit.userUnit().maxRes()[UnitResType::HP];
    // Reductions stop at 0 instead of turning into healing: 150 percent off 200 and 250 points off
    // 200 both leave 0. MAX_DEF_PCT limits damage to a share of maximum HP, so 9000 falls to a
    // tenth of it, while a value of 0 sets no limit. MAIN_ATK_UP returns just the share, 20 of
    // 100, not the sum, and WHEELS_UP halves 101 to 50.5 without rounding.
    ExpectPassives(unit,
                   {{PHYSICAL_ATK_UP, 20, 200, 240},
                    {PHYS_DMG_RED_PCT, 20, 200, 160},
                    {PHYS_DMG_RED_PCT, 150, 200, 0},
                    {PHYS_DMG_RED, 250, 200, 0},
                    {GUARD, 30, 200, 140},
                    {DEATHBLOW, 50, 200, 300},
                    {MAX_DEF_PCT, 0, 200, 200},
                    {MIN_DAMAGE_UP, 50, 30, 50},
                    {MAIN_ATK_UP, 20, 100, 20},
                    {WHEELS_UP, 20, 101, 50.5f},
                    {MELEE_DMG_UP_RUNE, 30, 100, 130},
                    {PROJECTILE_DMG_UP_RUNE, 30, 100, 100},
                    {CRI_DMG_RED_PCT, 20, 200, 160},
                    {SPECIAL_ATK_DEF_PCT, 100, 200, 0},
                    {SPECIAL_ATK_DEF_PCT, 0, 200, 200},
                    {DMG_UP_ALL, 20, 200, 240},
                    {MAX_DEF_PCT, 10, 9000, static_cast<float>(most) / 10}},
                   [&](spAction id, float damage) { return unit.OnGetCalculatedFloat(id, damage); });
    // Three counted hits at 10 percent each take 30 off 100.
    SampleBattle::Give(unit, FIGHT_HARD_ATK, 10).SetIntState("m_hitCount", 3);
    EXPECT_FLOAT_EQ(unit.OnGetCalculatedFloat(FIGHT_HARD_ATK, 100), 70);
    SampleBattle::Give(unit, DASH_ATK, 5).SetIntState("m_moveStepCnt", 4);
    EXPECT_EQ(unit.OnGetCalculatedInt(DASH_ATK, 3), 32);
    // The enemy holds this passive but the guard is passed in, so the result is a tenth of the
    // guard's maximum HP, cut to a whole number.
    EXPECT_EQ(SampleBattle::Give(other, DEF_IGNORE, 10).OnGetCalculatedResult(unit), most / 10);
    const UserUnit& hero = unit.userUnit();
    EXPECT_EQ(SampleBattle::Give(unit, DEF_STAT_CONVERT, 50).OnGetCalculatedResult(unit),
              RoundToInt(static_cast<float>((hero.inte() + hero.def()) * 50) / 100));
}

TEST_F(Damage, OfAttacksByTheEnemy) {
    const auto versus = [&](spAction id, float damage) { return Versus(id, damage); };
    // Neither passive reacts to an enemy without INDIRECT_ATK. The same rows run again once the
    // enemy has it, and then 20 percent comes off, so the order of these calls matters.
    ExpectPassives(unit, {{RANGE_DMG_RED_PCT, 20, 100, 100}, {CASTLE, 20, 100, 100}}, versus);
    SampleBattle::Give(other, INDIRECT_ATK);
    ExpectPassives(unit, {{RANGE_DMG_RED_PCT, 20, 100, 80}, {CASTLE, 20, 100, 80}}, versus);

    // MAJESTIC adds at most half of what the unit's morale leads by, rounded up.
    const int high = other.userUnit().mor(), low = unit.userUnit().mor();
    // With no lead in morale the limit below would be zero or less, and the expected gains could
    // not appear.
    ASSERT_GT(high, low);
    // For example, morale of 80 against 50 leads by 60 percent; half of that is 30, so 100 damage
    // could grow to 130 at most.
    const int lead = CeilToInt(static_cast<float>(high - low) / static_cast<float>(low) * 50);
    const auto majestic = [&](int value) {
        SampleBattle::Give(other, MAJESTIC, value);
        return other.OnGetCalculatedFloatByUnitData(MAJESTIC, unit, 100);
    };
    // A value of 1 stays under the limit and counts in full, whereas 90 is cut down to it.
    EXPECT_FLOAT_EQ(majestic(1), 101);
    EXPECT_FLOAT_EQ(majestic(90), static_cast<float>(100 + lead));
    // Asked the other way round, the guard has the lower morale and gains nothing from either
    // passive.
    ExpectPassives(unit, {{MAJESTIC, 90, 100, 100}, {AUTHORITY, 90, 100, 100}}, versus);
    const auto mp = static_cast<float>(unit.userUnit().res()[UnitResType::MP]);
    ExpectPassives(unit, {{MP_ATK, 0, 100, 100 + mp}}, versus);
    // In this mode only half of the MP is added, rounded to a whole number; nearbyint takes ties
    // to the even side by default, so 5 MP would add 2 and 7 MP would add 4. The mode is set on a
    // shared instance, which is why the check with full MP comes first.
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::ThousandBattle);
    ExpectPassives(unit, {{MP_ATK, 0, 100, 100 + std::nearbyint(mp / 2)}}, versus);
}

TEST_F(Damage, ByDistanceAndTheWayThere) {
    const auto versus = [&](spAction id, float damage) { return Versus(id, damage); };
    ExpectPassives(
        unit, {{NEAR_ATK_UP, 1000, 100, 100}, {APPROACH_SHOT, 0, 100, 120}, {HARD_ATK, 5, 100, 105}}, versus);
    // Two tiles along x and one along y make a distance of 3. HARD_ATK now adds 3 times 5, and
    // with a value of 50 it stops at 30 instead of adding 150. NEAR_ATK_UP takes off 20 here, so
    // 15 damage ends at 0 rather than below it.
    other.SetGridPos({4, 3});
    ExpectPassives(unit,
                   {{NEAR_ATK_UP, 1000, 100, 80},
                    {NEAR_ATK_UP, 1000, 15, 0},
                    {APPROACH_SHOT, 0, 100, 110},
                    {HARD_ATK, 5, 100, 115},
                    {HARD_ATK, 50, 100, 130}},
                   versus);

    const int move = unit.userUnit().move();
    SampleBattle::Give(unit, WHEELS_UP, 10).SetIntState("m_moveStepCnt", 2);
    EXPECT_EQ(unit.OnGetCalculatedInt(WHEELS_UP, 0), 20);
    SampleBattle::Give(unit, AIM_SHOT, 5).SetIntState("m_moveStepCnt", 2);
    // AIM_SHOT pays for the steps left unused, 5 for each: a unit with 5 moves that walked 2 gets
    // 10 + 3 * 5 = 25.
    EXPECT_EQ(unit.OnGetCalculatedInt(AIM_SHOT, 10), 10 + (move - 2) * 5);
    // At 50 a step, one unused step would already make 60, but the result stops at 50.
    unit.Get(AIM_SHOT)->SetSpActionValue(50);
    EXPECT_EQ(unit.OnGetCalculatedInt(AIM_SHOT, 10), 50);
    // This passive keeps its steps under m_moveStep, not m_moveStepCnt.
    SampleBattle::Give(unit, REMAIN_MOVE_TO_POWER, 10).SetIntState("m_moveStep", 1);
    // Whole-number arithmetic that multiplies before it divides: with 5 moves, 101 * 4 * 10 / 100
    // gives 40, so the result is 141.
    EXPECT_EQ(unit.OnGetCalculatedInt(REMAIN_MOVE_TO_POWER, 101), 101 + 101 * (move - 1) * 10 / 100);
}

TEST_F(Damage, ByTheStateOfBoth) {
    const auto versus = [&](spAction id, float damage) { return Versus(id, damage); };
    UserUnit &hero = unit.userUnit(), &enemy = other.userUnit();
    const auto mp = static_cast<float>(hero.res()[UnitResType::MP]);
    // A tenth of 155 HP is 15.5, and DESPERATE_MEASURE is expected to add 16. The passives that
    // wait for a weakened or afflicted enemy leave the damage alone at this stage, so this table
    // has to run before the HP and conditions change below.
    hero.res().Set(UnitResType::HP, 155);
    ExpectPassives(unit,
                   {{DESPERATE_MEASURE, 10, 100, 116},
                    {MP_ATK_PCT, 50, 100, 100 + mp / 2},
                    {FINAL_BLOW, 40, 100, 100},
                    {WEAKPOINT_ATK, 20, 100, 100},
                    {MATTERS_WORSE, 20, 100, 100},
                    {MELEE_DMG_RED_RUNE, 30, 20, 0},
                    {PROJECTILE_DMG_RED_RUNE, 30, 20, 20}},
                   versus);
    SampleBattle::Give(unit, TURN_HEAL_TO_ATK, 10);
    EXPECT_EQ(unit.OnGetCalculatedInt(TURN_HEAL_TO_ATK, 100), 116);
    ExpectPassives(unit, {{PLAY_IT_BY_EAR, 20, 100, 100}},
                   [&](spAction id, float damage) { return unit.OnGetCalculatedFloat(id, damage); });

    hero.res().Set(UnitResType::HP, 9);
    enemy.res().Set(UnitResType::HP, 9);
    ExpectPassives(unit, {{DESPERATE_MEASURE, 10, 100, 100}, {FINAL_BLOW, 40, 100, 140}}, versus);
    // WEAKPOINT_ATK looks for the condition named in condition1. Both halves are needed for the 20
    // percent: the passive must name poison and the enemy must carry it.
    SampleBattle::Give(unit, WEAKPOINT_ATK, 20).condition1 = ToInt(EnumData::Conditions::POISON_ID);
    enemy.AddUnitCondition(ToInt(EnumData::Conditions::POISON_ID), {});
    EXPECT_FLOAT_EQ(Versus(WEAKPOINT_ATK, 100), 120);

    const auto most = static_cast<float>(enemy.maxRes()[UnitResType::HP]);
    SpActionBase& flight = SampleBattle::Give(unit, VERMILIONBIRD_FLY_POWER, 10);
    // The damage passed in is 0, so the result comes from the target's maximum HP alone: with 900
    // HP the flight does 1 + 90 = 91, and one fire moment does 1 + 90 / 9 = 11. The ninth applies
    // to the share, not to the added 1.
    EXPECT_FLOAT_EQ(flight.OnGetCalculatedFloatBySkillID(other, ToInt(EnumData::Skills::BIRD_FLY), 0, false),
                    1 + most * 0.1f);
    EXPECT_FLOAT_EQ(
        flight.OnGetCalculatedFloatBySkillID(other, ToInt(EnumData::Skills::BIRD_FIRE_MOMENT), 0, false),
        1 + most * 0.1f / 9);
}

TEST_F(Damage, AfterMisses) {
    SpActionBase& tactics = SampleBattle::Give(unit, CHANGE_TACTICS, 10);
    // The second argument tells whether the blow landed. After four misses 50 damage grows
    // fourfold, but the percentage passive adds only 30 percent to 60, three times its value of
    // 10. One landed blow ends the build-up.
    for (int i = 0; i < 4; ++i) tactics.OnBlow(other, false);
    EXPECT_FLOAT_EQ(tactics.OnGetCalculatedAttackDamage(50, false), 200);
    EXPECT_FLOAT_EQ(tactics.OnGetCalculatedFloat(60, false), 78);
    tactics.OnBlow(other, true);
    EXPECT_FLOAT_EQ(tactics.OnGetCalculatedAttackDamage(50, false), 50);

    SpActionBase& feint = SampleBattle::Give(unit, SURPRISE_ATK, 30);
    EXPECT_FLOAT_EQ(Versus(SURPRISE_ATK, 100), 100);
    // A single miss is enough to lower the result by 30 percent, and it stays lowered until the
    // state is reset.
    feint.OnBlow(other, false);
    EXPECT_FLOAT_EQ(Versus(SURPRISE_ATK, 100), 70);
    feint.ResetIntState();
    EXPECT_FLOAT_EQ(Versus(SURPRISE_ATK, 100), 100);
}

TEST_F(Damage, OfSkills) {
    // ART_DMG_RED may go below zero here, 200 - 250 = -50, unlike PHYS_DMG_RED above. The two
    // reflecting passives return the part thrown back, not the damage left: 30 percent of 201 is
    // 60.3 and becomes 60.
    ExpectPassives(unit,
                   {{FIRE_ASS, 20, 200, 240},
                    {FIRE_ART_SPECIALIZE, 20, 200, 240},
                    {ART_POWER_ASS_NOT_CONTINUOUS_ART, 20, 200, 240},
                    {ATK_ART_DMG_UP_RUNE, 20, 200, 230},
                    {ART_DMG_DECREASE_PCT, 20, 200, 160},
                    {ART_DMG_REFLECTION_RUNE, 30, 201, 60},
                    {ART_POWER_ASS, 20, 200, 240},
                    {SUPPLY_ASS, 20, 200, 200},
                    {ART_DMG_RED, 250, 200, -50},
                    {ART_DMG_RED_ON_DEF2, 10, 200, 185},
                    {FIRE_DMG_RED_PCT, 30, 200, 140},
                    {MULTI_ART_DMG_DOWN_PCT, 30, 200, 200},
                    {ART_REFLECTION, 30, 201, 60}},
                   BySkill(fire));
    ExpectPassives(unit, {{FIRE_ASS, 20, 200, 200}, {FIRE_DMG_RED_PCT, 30, 200, 200}}, BySkill(gust));
    // The ANNIHILATION values are negative and simply added, 200 - 9 = 191. The general one
    // answers both this skill and the envoy, while the normal and envoy ones each answer just
    // their own kind.
    ExpectPassives(unit,
                   {{ART_DMG_RED, 250, 200, 200},
                    {MULTI_ART_DMG_DOWN_PCT, 30, 200, 140},
                    {ANNIHILATION_DEFENSE_SKILL_DAMAGE, -9, 200, 191},
                    {ANNIHILATION_DEFENSE_NORMAL_SKILL_DAMAGE, -9, 200, 191},
                    {ANNIHILATION_DEFENSE_ENVOY_SKILL_DAMAGE, -9, 200, 200}},
                   BySkill(riddle));
    ExpectPassives(unit,
                   {{ART_POWER_ASS, 20, 200, 240},
                    {MULTI_ART_DMG_DOWN_PCT, 30, 200, 200},
                    {ANNIHILATION_DEFENSE_SKILL_DAMAGE, -9, 200, 191},
                    {ANNIHILATION_DEFENSE_NORMAL_SKILL_DAMAGE, -9, 200, 200},
                    {ANNIHILATION_DEFENSE_ENVOY_SKILL_DAMAGE, -9, 200, 191},
                    {ART_REFLECTION, 30, 200, 0}},
                   BySkill(envoy));
    // The limit of MAX_DEF_PCT must not touch healing, so 9000 passes through even at 1 percent.
    ExpectPassives(unit, {{SUPPLY_ASS, 20, 200, 240}, {MAX_DEF_PCT, 1, 9000, 9000}}, BySkill(heal));
}
