/*
 * Follows flames from the passive that starts them to the units they reach. A passive first puts
 * its effects into the result of an attack, and Carry then brings them to the units, so marks and
 * lost HP are read after Carry while fires are counted in the result itself. Some passives are
 * armed by a damage query and spent by the post effect that follows, which makes the order of the
 * two calls matter.
 */
#include <gtest/gtest.h>

#include "battle/effects/effect_create_object.h"
#include "battle/passives/reactions.h"
#include "battle/rules/skill_result.h"
#include "support/effects_battle.h"

using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;
using Zorvik::UnitSide;

namespace {

struct Flames : testing::Test {
    EffectsBattle battle{{FIRE_ATTACK, FIRE_CUT, FIRE_BUD_ARTIFICE, FIRE_RAIN_ARTIFICE, FIRE_SWORD_ARTIFICE,
                          CHAIN_TACTICS, VERMILIONBIRD_FIREWALL, FIRE_RULER}};
    UnitData& self = battle.Add("guard", {2, 2});
    UnitData& enemy = battle.Add("thief", {5, 2}, UnitSide::ENEMY);
    // Stands next to the struck enemy and within reach of spreading fire, while the bandit is
    // placed well outside it.
    UnitData& beside = battle.Add("robber", {5, 3}, UnitSide::ENEMY);
    UnitData& far = battle.Add("bandit", {9, 7}, UnitSide::ENEMY);
    SkillAttack attack{91, 0};
    ResultPerUnit& result = PassiveReactions::AddResult(attack, self, enemy);

    static int Marks(const UnitData& unit) {
        return unit.userUnit().GetConditionStack(ToInt(Conditions::MARK_OF_FLAME_ID));
    }
    // Counts in both lists, since a fire may be queued among the target effects or the trigger
    // effects; the cast gives null for any other kind.
    int Fires() const {
        const auto isFire = [](const auto& effect) {
            return dynamic_cast<const EffectCreateObject*>(effect.get()) != nullptr;
        };
        return static_cast<int>(std::ranges::count_if(result.targetEffects, isFire) +
                                std::ranges::count_if(result.triggerEffects, isFire));
    }
};

}  // namespace

TEST_F(Flames, MarkStruckEnemiesAndUseUpTheMarks) {
    SpActionBase& attacking = SampleBattle::Give(self, FIRE_ATTACK, 40);
    // Each damage query arms one mark and the first post effect spends it. The repeated call finds
    // nothing armed, so three rounds leave 3 marks, not 6.
    for (int i = 0; i < 3; ++i) {
        EXPECT_FLOAT_EQ(self.OnGetCalculatedFloatByUnitData(FIRE_ATTACK, enemy, 100), 140);
        attacking.OnApplyPostEffect(result, &attack, 0);
        attacking.OnApplyPostEffect(result, &attack, 0);  // the bonus is used up
    }
    EffectsBattle::Carry(attack, enemy);
    EXPECT_EQ(Marks(enemy), 3);

    SampleBattle::Give(self, FIRE_CUT, 100);
    // Each mark adds at most a tenth of the troop's attack, so an attack of 100 would make this
    // 30.
    const float most = 3 * (static_cast<float>(self.userUnit().troopStat().atk) * 0.1f);
    EXPECT_FLOAT_EQ(self.OnGetCalculatedFloatByUnitData(FIRE_CUT, enemy, 1000, true), 1000);
    EXPECT_EQ(Marks(enemy), 3) << "asking for the damage uses up no marks";
    // At 100 percent, each of the 3 marks adds the damage itself, 1 + 3 * 1 = 4, which is below
    // the limit per mark. With 1000 damage the limit applies instead, as the last check shows.
    EXPECT_FLOAT_EQ(self.OnGetCalculatedFloatByUnitData(FIRE_CUT, enemy, 1), 4);
    EXPECT_EQ(Marks(enemy), 0);
    ResultPerUnit& burst = PassiveReactions::AddResult(attack, self, enemy);
    for (int i = 0; i < 2; ++i) self.Get(FIRE_CUT)->OnApplyPostEffect(burst, &attack, 0);
    EXPECT_EQ(burst.targetEffects.size(), 1u) << "the burst is shown once";
    EXPECT_FLOAT_EQ(self.OnGetCalculatedFloatByUnitData(FIRE_CUT, enemy, 1000), 1000);
    // The earlier query used up the marks, so new ones are laid to reach the limit.
    for (int i = 0; i < 3; ++i) enemy.AddUnitCondition(0, ToInt(Conditions::MARK_OF_FLAME_ID), &self);
    EXPECT_FLOAT_EQ(self.OnGetCalculatedFloatByUnitData(FIRE_CUT, enemy, 1000), 1000 + most);
}

TEST_F(Flames, SpreadWhereSkillsHit) {
    SampleBattle::Give(self, FIRE_BUD_ARTIFICE).OnApplyPostEffect(result, &attack, 0);
    EXPECT_EQ(Fires(), 1);
    SpActionBase& rain = SampleBattle::Give(self, FIRE_RAIN_ARTIFICE, 50);
    rain.OnApplyPostEffect(result, &attack, 0);
    const int fires = Fires();
    EXPECT_GT(fires, 4);
    EXPECT_EQ(EffectsBattle::Carry(attack, beside), -50);
    EXPECT_EQ(far.userUnit().res()[UnitResType::HP], far.userUnit().maxRes()[UnitResType::HP]);
    EXPECT_EQ(Marks(enemy), 1);

    SampleBattle::Give(self, FIRE_RULER);
    // With FIRE_RULER held, the same rain lights no further fires, so the count must stand still.
    rain.OnApplyPostEffect(result, &attack, 0);
    EXPECT_EQ(Fires(), fires);
}

TEST_F(Flames, LeapToTwoMoreAtMost) {
    // These three and the robber all stand around the struck enemy, giving four candidates for two
    // leaps.
    for (int x = 4; x < 7; ++x) battle.Add("more", {x, 1}, UnitSide::ENEMY);
    SampleBattle::Give(self, FIRE_SWORD_ARTIFICE, 10).OnApplyPostEffect(result, &attack, 205);
    // A tenth of 205 is 20.5, and 20 HP are lost.
    EXPECT_EQ(EffectsBattle::Carry(attack, enemy), -20);
    int marked = 0;
    for (const UnitData* const unit : TroopMan::instance().GetUnitsBySide(UnitSide::ENEMY))
        marked += Marks(*unit);
    // The struck enemy and two others, summed over the whole side so that it does not matter which
    // two were chosen.
    EXPECT_EQ(marked, 3);

    SkillAttack chain{92, 0};
    ResultPerUnit& hit = PassiveReactions::AddResult(chain, self, enemy);
    SpActionBase& tactics = SampleBattle::Give(self, CHAIN_TACTICS, 10);
    tactics.OnApplyPostEffect(hit, &chain, 200);
    EXPECT_TRUE(hit.targetEffects.empty()) << "the skill has no fire";
    SkillAttack fire{91, 0};
    ResultPerUnit& burnt = PassiveReactions::AddResult(fire, self, enemy);
    tactics.OnApplyPostEffect(burnt, &fire, 200);
    EXPECT_EQ(burnt.targetEffects.size(), 2u);
    // The two effects go to others; the enemy that was struck loses nothing more.
    EXPECT_EQ(EffectsBattle::Carry(fire, enemy), 0);
}

TEST_F(Flames, GuardTheirOwner) {
    SampleBattle::Give(self, VERMILIONBIRD_FIREWALL, 3).OnApplyPostEffect(result, &attack, 0);
    EffectsBattle::Carry(attack, self);
    EXPECT_EQ(self.userUnit().GetConditionStack(ToInt(Conditions::WALL_OF_FLAME_ID)), 3);
}
