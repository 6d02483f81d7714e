/*
 * Checks how passives shift the chance of blows and skills to succeed, mostly on a scale of 0 to
 * 100. The guard is asked on its own, against a stronger enemy or for a skill id, with table rows
 * giving passive, value, rate put in and rate expected. The last test leaves the single passives
 * behind and asks for a complete success rate, to see how several of them add up.
 */
#include "battle/rules/skill_rules.h"
#include "support/passive_cases.h"

using EnumData::spAction;
using enum EnumData::spAction;

namespace {

// The ids refer to the Skills sheet below. The first and the last skill differ there only in
// target area, so a passive that treats them differently must be looking at the area.
constexpr int fire = 1, temptation = 2, blessing = 3, everywhere = 4;

struct Rates : testing::Test {
    SampleBattle battle{
        {ATK_HIT_ASS,
         ATK_DEF_ASS,
         ART_HIT_ASS,
         TEMPTATION_HIT_ASS,
         ART_DEF_ASS,
         ALL_DEF_ASS,
         CONTINUOUS_ARTIFICE,
         ANNIHILATION_CHAIN_ATK,
         ANNIHILATION_CONTINUOUS_ARTIFICE,
         SURPRISE_ATTACK,
         BREAK_ATTACK,
         ANNIHILATION_DODGE_ALL,
         ANNIHILATION_DODGE_SKILL,
         ANNIHILATION_HIT_ALL,
         HIGH_SPIRIT,
         INSCRUTABLE_STRATAGEM,
         NARROW_ESCAPE,
         ART_IMMUNE,
         MELEE_ATK_DEF_RATE_DOWN_RUNE,
         PROJECTILE_ATK_DEF_RATE_DOWN_RUNE,
         MELEE_DEF_RATE_UP_RUNE,
         PROJECTILE_DEF_RATE_UP_RUNE,
         VERMILIONBIRD_RED_CATK,
         ATK_DEFENCT,
         ART_DEF_RATE_DOWN_RUNE,
         ART_DEF_RATE_UP_RUNE,
         ART_DEFENSE,
         COUNTER_ATTACK_SURELY,
         INDIRECT_ATK},
        {{"Skills",
          Heroes::Sheet(
              "id:int skillType:int targetType:int damageType:int targetArea:int\n1 0 0 1 1\n2 5 0 2 1\n"
              "3 11 1 0 1\n4 0 0 1 13")}}};
    UnitData& unit = battle.Add("guard", {2, 2});
    UnitData& strong = battle.Add("thief", {2, 3}, Zorvik::UnitSide::ENEMY, 2);
};

}  // namespace

TEST_F(Rates, OfBlows) {
    // Values are shares of the rate, not points: 20 percent turns 60 into 72. Raised rates stop at
    // 100. Several lowering passives stop at 30, so 90 percent off 50 gives 30 and not 5, but
    // VERMILIONBIRD_RED_CATK goes down to 0.
    ExpectPassives(unit,
                   {{ATK_HIT_ASS, 20, 50, 60},
                    {ATK_HIT_ASS, 20, 90, 100},
                    {ATK_DEF_ASS, 90, 50, 30},
                    {ALL_DEF_ASS, 20, 50, 40},
                    {ANNIHILATION_CHAIN_ATK, 20, 90, 100},
                    {ANNIHILATION_DODGE_ALL, 90, 50, 30},
                    {ANNIHILATION_HIT_ALL, 20, 60, 72},
                    {SURPRISE_ATTACK, 10, 60, 60},
                    {MELEE_ATK_DEF_RATE_DOWN_RUNE, 20, 50, 60},
                    {MELEE_ATK_DEF_RATE_DOWN_RUNE, 0, 20, 30},
                    {PROJECTILE_ATK_DEF_RATE_DOWN_RUNE, 20, 20, 20},
                    {VERMILIONBIRD_RED_CATK, 30, 20, 0},
                    {ATK_DEFENCT, 10, 80, 56},
                    {BREAK_ATTACK, 10, 20, 30}},
                   [&](spAction id, float rate) { return unit.OnGetCalculatedFloat(id, rate); });
    // Four steps at 10 percent each raise 60 by 40 percent to 84; without steps the table above
    // expects no change.
    SampleBattle::Give(unit, SURPRISE_ATTACK, 10).SetIntState("m_moveStepCnt", 4);
    EXPECT_FLOAT_EQ(unit.OnGetCalculatedFloat(SURPRISE_ATTACK, 60), 84);
    SampleBattle::Give(unit, ATK_DEFENCT, 10).SetIntState("m_hitCount", 9);
    // The hits deepen the cut: with none it was 30 percent, 80 to 56, and with nine it is 60
    // percent, 80 to 32.
    EXPECT_FLOAT_EQ(unit.OnGetCalculatedFloat(ATK_DEFENCT, 80), 32);

    const auto versus = [&](spAction id, float rate) {
        return unit.OnGetCalculatedFloatByUnitData(id, strong, rate);
    };
    // Half of 50 would be 25, but this rate stops at 30 as well.
    ExpectPassives(unit,
                   {{MELEE_DEF_RATE_UP_RUNE, 50, 80, 40},
                    {MELEE_DEF_RATE_UP_RUNE, 50, 50, 30},
                    {PROJECTILE_DEF_RATE_UP_RUNE, 50, 80, 80}},
                   versus);
    // Having INDIRECT_ATK makes the enemy count as a ranged attacker, so the two runes swap roles
    // and the same rows give opposite results.
    SampleBattle::Give(strong, INDIRECT_ATK);
    ExpectPassives(unit, {{MELEE_DEF_RATE_UP_RUNE, 50, 80, 80}, {PROJECTILE_DEF_RATE_UP_RUNE, 50, 80, 40}},
                   versus);
}

TEST_F(Rates, OfSkills) {
    // Builds a query for one skill; the id is copied because the inner lambda is used after this
    // one has returned.
    const auto of = [this](int skillId) {
        return [=, this](spAction id, float rate) {
            return unit.OnGetCalculatedFloatBySkillID(id, skillId, rate);
        };
    };
    // The lower limit is not shared by all: against this skill ALL_DEF_ASS stops at 30, while
    // ANNIHILATION_DODGE_ALL goes on to 5. CONTINUOUS_ARTIFICE replaces a rate of -1 with 100, and
    // for the temptation skill below it leaves the -1 as it is.
    ExpectPassives(unit,
                   {{TEMPTATION_HIT_ASS, 20, 50, 50},
                    {ART_DEF_ASS, 20, 50, 40},
                    {ALL_DEF_ASS, 90, 50, 30},
                    {ANNIHILATION_DODGE_ALL, 90, 50, 5},
                    {NARROW_ESCAPE, 1, 80, 40},
                    {ART_DEF_RATE_DOWN_RUNE, 20, 50, 60},
                    {ART_DEF_RATE_UP_RUNE, 100, 50, 30},
                    {ART_DEFENSE, 10, 80, 60},
                    {CONTINUOUS_ARTIFICE, 0, -1, 100}},
                   of(fire));
    ExpectPassives(unit,
                   {{TEMPTATION_HIT_ASS, 20, 50, 60},
                    {CONTINUOUS_ARTIFICE, 0, -1, -1},
                    {ANNIHILATION_CONTINUOUS_ARTIFICE, 20, 50, 50}},
                   of(temptation));
    // This skill does no damage and aims at the other target type, so the passives that defend
    // against skills let its rate pass unchanged.
    ExpectPassives(unit,
                   {{ART_DEF_ASS, 20, 50, 50},
                    {ART_DEFENSE, 10, 80, 80},
                    {ANNIHILATION_DODGE_SKILL, 20, 50, 50},
                    {NARROW_ESCAPE, 1, 80, 80},
                    {ANNIHILATION_HIT_ALL, 20, 90, 100}},
                   of(blessing));

    // The sheet has no skill 999, and the expected rate is then 0.
    ExpectPassives(unit, {{ART_DEFENSE, 10, 80, 0}}, of(999));
    SampleBattle::Give(unit, ART_DEFENSE, 10).SetIntState("m_skill_HitCount", 3);
    // Without hits 25 percent came off. Three hits at 10 percent each make it 55, and 45 percent
    // of 80 is 36.
    EXPECT_FLOAT_EQ(of(fire)(ART_DEFENSE, 80), 36);

    EXPECT_EQ(SampleBattle::Give(unit, ART_IMMUNE).OnGetStaticValue(), 0);
    // ART_IMMUNE answers 0 until its owner is confused, and 100 from then on.
    unit.userUnit().AddUnitCondition(ToInt(EnumData::Conditions::CONFUSE_ID), {});
    EXPECT_EQ(unit.Get(ART_IMMUNE)->OnGetStaticValue(), 100);
}

// The general stats of `strong` are 80 and 60, those of `unit` 50.
TEST_F(Rates, GoByTheLeadInGeneralStats) {
    SpActionBase& spirit = SampleBattle::Give(strong, HIGH_SPIRIT, 12);
    // 12 percent of 50 is 6. Set against its own holder there is no lead, so the rate stays at 50.
    EXPECT_FLOAT_EQ(spirit.OnGetCalculatedFloatByUnitData(unit, 50, false), 56);
    EXPECT_FLOAT_EQ(spirit.OnGetCalculatedFloatByUnitData(strong, 50, false), 50);
    SpActionBase& stratagem = SampleBattle::Give(strong, INSCRUTABLE_STRATAGEM, 12);
    // Only 5 is added here although the value is 12. The two skills after it get nothing, the last
    // one differing from this one by its target area alone.
    EXPECT_FLOAT_EQ(stratagem.OnGetCalculatedFloatBySkillID(unit, fire, 100, false), 105);
    EXPECT_FLOAT_EQ(stratagem.OnGetCalculatedFloatBySkillID(unit, temptation, 100, false), 100);
    EXPECT_FLOAT_EQ(stratagem.OnGetCalculatedFloatBySkillID(unit, everywhere, 100, false), 100);
}

// 2200500 borrows the behaviour of FIRE_ART_SPECIALIZE.
TEST(RatesOfSkills, ArePreviewedWithAllPassivesThatRaiseThem) {
    SampleBattle battle({}, {{"Passives", Heroes::Sheet("id:int divisorVal:int inheritId:int\n"
                                                        "2200520 1 0\n2200500 1 2200520")},
                             {"Skills", Heroes::Sheet("id:int skillType:int targetType:int damageType:int "
                                                      "accuType:int maxAccu:int\n1 0 0 1 2 50")}});
    UnitData& caster = battle.Add("guard", {2, 2});
    UnitData& target = battle.Add("thief", {2, 3}, Zorvik::UnitSide::ENEMY);
    // Works the rate out anew at each call, so passives given in between show up in the next
    // result.
    const auto preview = [&] { return UnitCommonFunc::GetSkillSuccessRate(caster, target, target, 1, true); };
    const float plain = preview();
    SampleBattle::Give(caster, FIRE_ART_SPECIALIZE, 10);
    EXPECT_FLOAT_EQ(preview(), plain * 1.1f);
    caster.userUnit().AddSpAction(2200500, 20, SpActionBase::Origin::Cheat);
    // The shares are summed before they are applied: 10 and 20 make 30 percent, whereas applying
    // them in turn would give 1.32.
    EXPECT_FLOAT_EQ(preview(), plain * 1.3f);
}
