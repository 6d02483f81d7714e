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
         PHYSICAL_ATK_UP},
        {{"Skills",
          Heroes::Sheet("id:int skillType:int damageType:int skillPower:int effectArea:int\n1 0 1 150 0\n"
                        "2 24 1 100 2\n3 25 1 100 2\n4 19 0 50 0\n5 3 1 100 2")}}};
    UnitData& unit = battle.Add("guard", {2, 2});
    UnitData& other = battle.Add("thief", {2, 3}, Zorvik::UnitSide::ENEMY, 2);

    auto BySkill(int skillId) {
        return [=, this](spAction id, float damage) {
            return unit.OnGetCalculatedFloatBySkillID(id, skillId, damage);
        };
    }
    float Versus(spAction id, float damage) { return unit.OnGetCalculatedFloatByUnitData(id, other, damage); }
};

}  // namespace

TEST_F(Damage, OfAttacks) {
    const int most = unit.userUnit().maxRes()[UnitResType::HP];
    ExpectPassives(unit,
                   {{PHYSICAL_ATK_UP, 20, 200, 240},
                    {PHYS_DMG_RED_PCT, 20, 200, 160},
                    {PHYS_DMG_RED_PCT, 150, 200, 0},
                    {PHYS_DMG_RED, 250, 200, 0},
                    {GUARD, 30, 200, 140},
                    {DEATHBLOW, 50, 200, 300},
                    {MAX_DEF_PCT, 0, 200, 200},
                    {MAX_DEF_PCT, 10, 9000, static_cast<float>(most) / 10}},
                   [&](spAction id, float damage) { return unit.OnGetCalculatedFloat(id, damage); });
    SampleBattle::Give(unit, FIGHT_HARD_ATK, 10).SetIntState("m_hitCount", 3);
    EXPECT_FLOAT_EQ(unit.OnGetCalculatedFloat(FIGHT_HARD_ATK, 100), 70);
    SampleBattle::Give(unit, DASH_ATK, 5).SetIntState("m_moveStepCnt", 4);
    EXPECT_EQ(unit.OnGetCalculatedInt(DASH_ATK, 3), 32);
    EXPECT_EQ(SampleBattle::Give(other, DEF_IGNORE, 10).OnGetCalculatedResult(unit), most / 10);
    const UserUnit& hero = unit.userUnit();
    EXPECT_EQ(SampleBattle::Give(unit, DEF_STAT_CONVERT, 50).OnGetCalculatedResult(unit),
              RoundToInt(static_cast<float>((hero.inte() + hero.def()) * 50) / 100));
}

TEST_F(Damage, OfAttacksByTheEnemy) {
    const auto versus = [&](spAction id, float damage) { return Versus(id, damage); };
    ExpectPassives(unit, {{RANGE_DMG_RED_PCT, 20, 100, 100}, {CASTLE, 20, 100, 100}}, versus);
    SampleBattle::Give(other, INDIRECT_ATK);
    ExpectPassives(unit, {{RANGE_DMG_RED_PCT, 20, 100, 80}, {CASTLE, 20, 100, 80}}, versus);

    // Half of what its morale leads by, rounded up.
    const int high = other.userUnit().mor(), low = unit.userUnit().mor();
    ASSERT_GT(high, low);
    const int lead = CeilToInt(static_cast<float>(high - low) / static_cast<float>(low) * 50);
    const auto majestic = [&](int value) {
        SampleBattle::Give(other, MAJESTIC, value);
        return other.OnGetCalculatedFloatByUnitData(MAJESTIC, unit, 100);
    };
    EXPECT_FLOAT_EQ(majestic(1), 101);
    EXPECT_FLOAT_EQ(majestic(90), static_cast<float>(100 + lead));
    ExpectPassives(unit, {{MAJESTIC, 90, 100, 100}, {AUTHORITY, 90, 100, 100}}, versus);
    const auto mp = static_cast<float>(unit.userUnit().res()[UnitResType::MP]);
    ExpectPassives(unit, {{MP_ATK, 0, 100, 100 + mp}}, versus);
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::ThousandBattle);
    ExpectPassives(unit, {{MP_ATK, 0, 100, 100 + std::nearbyint(mp / 2)}}, versus);
}

TEST_F(Damage, OfSkills) {
    ExpectPassives(unit,
                   {{FIRE_ASS, 20, 200, 240},
                    {ART_POWER_ASS, 20, 200, 240},
                    {SUPPLY_ASS, 20, 200, 200},
                    {ART_DMG_RED, 250, 200, -50},
                    {ART_DMG_RED_ON_DEF2, 10, 200, 185},
                    {FIRE_DMG_RED_PCT, 30, 200, 140},
                    {MULTI_ART_DMG_DOWN_PCT, 30, 200, 200},
                    {ART_REFLECTION, 30, 201, 60}},
                   BySkill(fire));
    ExpectPassives(unit, {{FIRE_ASS, 20, 200, 200}, {FIRE_DMG_RED_PCT, 30, 200, 200}}, BySkill(gust));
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
    ExpectPassives(unit, {{SUPPLY_ASS, 20, 200, 240}, {MAX_DEF_PCT, 1, 9000, 9000}}, BySkill(heal));
}
