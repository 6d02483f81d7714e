/*
 * Checks passives that spread damage: over enemies near the one struck, back to the striker, or
 * onto friends who share it. The tests call single hooks and then compare the results in the
 * attack with the HP that Carry changes. Carry applies the results of the other units too, not
 * just of the one it reports on, so their HP can be read afterwards. Hooks that return a number
 * are checked without carrying anything out.
 */
#include <gtest/gtest.h>

#include "battle/rules/skill_result.h"
#include "support/effects_battle.h"

using EnumData::UnitResType;
using enum EnumData::spAction;
using Zorvik::UnitSide;

namespace {

struct Spreading : testing::Test {
    EffectsBattle battle{{MESOCYCLONE_DMG_ON_ATK, METASTASIS_ATK, WAVE_DMG_0N_ATK, BREAK_FORMATION_ATTACK,
                          RUNE_WHITETIGER_SHOUT, DIFFUSION_ARTIFICE, DAMAGE_SHARE, BOND,
                          TURN_THE_TABLE_IMPUTE_DAMAGE}};
    UnitData& self = battle.Add("guard", {1, 1});
    UnitData& enemy = battle.Add("thief", {2, 1}, UnitSide::ENEMY);
    Attack attack{0};

    // Continues the row that self and enemy begin at x 1 and 2, so each new enemy stands right
    // behind the one before, nearest first.
    std::vector<UnitData*> Line(int count) {
        std::vector<UnitData*> units;
        for (int i = 0; i < count; ++i) units.push_back(&battle.Add("more", {3 + i, 1}, UnitSide::ENEMY));
        return units;
    }
    int Points(const UnitData& unit) { return unit.userUnit().res()[UnitResType::HP]; }
};

}  // namespace

TEST_F(Spreading, ScattersOverFiveEnemies) {
    SpActionBase& scatter = SampleBattle::Give(self, MESOCYCLONE_DMG_ON_ATK, 30);
    for (int x = 1; x < 4; ++x) battle.Add("more", {x, 2}, UnitSide::ENEMY);
    // With the row above this surrounds enemy with six others, so seven enemies compete for five
    // hits.
    for (int x = 1; x < 4; ++x) battle.Add("more", {x, 0}, UnitSide::ENEMY);
    scatter.OnCalculateBy2Unit2Value(self, enemy, attack, 100, false);
    EffectsBattle::Carry(attack, enemy);
    const auto units = TroopMan::instance().GetUnitsBySide(UnitSide::ENEMY);
    // The enemies are measured against self's maximum, which works only while all these units have
    // the same one.
    const int full = self.userUnit().maxRes()[UnitResType::HP];
    EXPECT_EQ(std::ranges::count(units, full - 30, [&](UnitData* unit) { return Points(*unit); }), 5);
}

TEST_F(Spreading, LeapsFromUnitToUnit) {
    const auto line = Line(3);
    SpActionBase& chain = SampleBattle::Give(self, METASTASIS_ATK, 3);
    // 3 percent of 30 is 0.9, too little for a hit; 3 percent of 1000 below is 30.
    chain.OnCalculateBy2Unit2Value(self, enemy, attack, 30, false);
    EXPECT_TRUE(attack.resultPerUnit.empty()) << "the damage is less than one point";
    chain.OnCalculateBy2Unit2Value(self, enemy, attack, 1000, false);
    // Four enemies stand in the row, but the value 3 also limits how many are hit, counting the
    // one struck first.
    EXPECT_EQ(attack.resultPerUnit.size(), 3u);
    EXPECT_EQ(EffectsBattle::Carry(attack, enemy), -30) << "the damage comes on top of the blow";
    EXPECT_EQ(Points(*line[0]), Points(enemy));
    // The far end of the row has to come off better than the first. The HP can be compared only
    // because Carry has run above.
    EXPECT_GT(Points(*line[2]), Points(enemy));
}

TEST_F(Spreading, DrivesAway) {
    const int most = enemy.userUnit().maxRes()[UnitResType::HP], atk = self.userUnit().atk();
    SpActionBase& wave = SampleBattle::Give(self, WAVE_DMG_0N_ATK, 1);
    // The value is a percentage of the enemy's maximum HP, capped at a tenth of self's attack. The
    // expectation is worked out from the units' stats, so it follows them if they change.
    EXPECT_EQ(wave.OnGetCalculatedResult(enemy), RoundToInt(std::min(most * 0.01f, atk * 0.1f)));
    wave.SetSpActionValue(90);
    // At 90 percent the cap decides.
    EXPECT_EQ(wave.OnGetCalculatedResult(enemy), RoundToInt(atk * 0.1f));
    // The count of 3 is multiplied by the value 10.
    EXPECT_EQ(SampleBattle::Give(self, BREAK_FORMATION_ATTACK, 10).OnGetCalculatedInt(3, false), 30);
    SpActionBase& push = SampleBattle::Give(self, DIFFUSION_ARTIFICE, 50);
    EXPECT_FLOAT_EQ(push.OnGetCalculatedFloatByUnitData(enemy, 80, false), 40);

    SpActionBase& shout = SampleBattle::Give(self, RUNE_WHITETIGER_SHOUT, 90);
    const int torn = shout.OnGetCalculatedResult(enemy);
    EXPECT_EQ(torn, RoundToInt(atk * 0.1f));
    ResultPerUnit& result = attack.AddResultPerUnit(self, enemy, true);
    // The post effect heals self by what was torn from enemy. At full HP it must add no result, so
    // the attack keeps the single one made by hand.
    shout.OnApplyPostEffect(result, &attack, 0);
    EXPECT_EQ(attack.resultPerUnit.size(), 1u) << "the unit has nothing to heal";
    // Makes room for the heal, so that all of it shows in the change of HP.
    self.userUnit().res().Set(UnitResType::HP, 100);
    shout.OnApplyPostEffect(result, &attack, 0);
    EXPECT_EQ(EffectsBattle::Carry(attack, self), torn);
}

TEST_F(Spreading, SharesWhatStrikesTheUnit) {
    UnitData& friendBeside = battle.Add("friend", {1, 2});
    UnitData& farFriend = battle.Add("far", {7, 7}, UnitSide::ALLY);
    // Looks the passive up on self and uses it unchecked, so it must have been given before.
    const auto suffer = [&](EnumData::spAction id, int damage) {
        return self.Get(id)->OnGetCalculatedIntBy2Unit2Value(enemy, self, attack, damage, damage, false);
    };
    SampleBattle::Give(self, DAMAGE_SHARE, 30);
    // 30 percent of 100 goes to the friend beside, and 70 stay.
    EXPECT_EQ(suffer(DAMAGE_SHARE, 100), 70);
    EXPECT_EQ(EffectsBattle::Carry(attack, friendBeside), -30);
    EXPECT_TRUE(enemy.IsAffectedBySpecificPassive({DAMAGE_SHARE}));

    SampleBattle::Give(self, BOND, 20);
    EXPECT_EQ(suffer(BOND, 300), 240) << "the unit has no friend to share with";
    for (UnitData* const unit : {&friendBeside, &farFriend}) SampleBattle::Give(*unit, BOND, 20);
    // The value first takes 20 percent off, which leaves 240, and three bonded units carry 80
    // each. The far ally counts as well, so distance doesn't matter.
    EXPECT_EQ(suffer(BOND, 300), 80);
    EXPECT_EQ(EffectsBattle::Carry(attack, farFriend), -80);

    // A skill's damage goes back to the enemy only once the skill has hit.
    SkillAttack skill(91, 0);
    skill.AddResultPerUnit(enemy, self, true);
    SpActionBase& turned = SampleBattle::Give(self, TURN_THE_TABLE_IMPUTE_DAMAGE, 25);
    // This hook only lowers what self suffers, by 25 percent; the enemy's HP must not change yet.
    // The hook called below adds the 25 points that go back.
    EXPECT_EQ(turned.OnGetCalculatedIntBy2Unit2Value(enemy, self, skill, 100, 100, false), 75);
    EXPECT_EQ(EffectsBattle::Carry(skill, enemy), 0);
    turned.OnCalculateBy2Unit2Value(enemy, self, skill, 100, false);
    EXPECT_EQ(EffectsBattle::Carry(skill, enemy), -25);
}
