/*
 * Watches passives that hand something to other units: boosts and healing to comrades, conditions
 * to the enemy. In the first three cases effects are collected in an attack's result and reach the
 * units only through Carry. The passives of the fallen skip that path, as OnDo returns steps whose
 * effects are applied on the spot.
 */
#include <gtest/gtest.h>

#include "battle/passives/reactions.h"
#include "battle/rules/skill_result.h"
#include "battle/skills/skill_base.h"
#include "support/effects_battle.h"

using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;
using Zorvik::UnitSide;

namespace {

struct Gifts : testing::Test {
    EffectsBattle battle{{BLOW_OF_SHOUTS, SOLMERANTH, MOKERY_ATK, OVERGROWTH, GROWTH_CONTROL,
                          RESTORATION_WIND_PCT_RUNE, LAST_BREATH_PCT_RUNE, LAST_FIGHT_RUNE, FIRE_ANGER}};
    UnitData& self = battle.Add("guard", {2, 2});
    UnitData& enemy = battle.Add("thief", {3, 2}, UnitSide::ENEMY);
    UnitData& first = battle.Add("first", {4, 1});
    UnitData& second = battle.Add("second", {4, 3});
    Attack attack{0};
    ResultPerUnit& result = PassiveReactions::AddResult(attack, self, enemy);
};

}  // namespace

TEST_F(Gifts, EncourageComrades) {
    // The value of 50 is the chance, and a draw must be below it: 50 fails for the first comrade
    // and 49 succeeds for the second.
    SampleBattle::Draw({50, 49});  // a draw for each comrade, from the top
    SampleBattle::Give(self, BLOW_OF_SHOUTS, 50).OnApplyPostEffect(result, &attack, 0);
    EffectsBattle::Carry(attack, self);
    EXPECT_FALSE(first.HasConditions(Conditions::ATK_UP));
    EXPECT_TRUE(second.HasConditions(Conditions::ATK_UP));
    // Here the enemy strikes and the guard is the target, because SOLMERANTH is tried on the side
    // that suffers the blow.
    ResultPerUnit& suffered = PassiveReactions::AddResult(attack, enemy, self);
    SampleBattle::Give(self, SOLMERANTH).OnApplyPostEffect(suffered, &attack, 0);
    EffectsBattle::Carry(attack, self);
    EXPECT_TRUE(first.HasConditions(Conditions::ATK_UP) && first.HasConditions(Conditions::DEF_UP));
    EXPECT_FALSE(self.HasConditions(Conditions::DEF_UP));
}

TEST_F(Gifts, HarmTheEnemyThatWasStruck) {
    const auto overgrow = [&] {
        self.Get(OVERGROWTH)->OnCalculateBy2Unit2Value(self, enemy, attack, 100, false);
        EffectsBattle::Carry(attack, enemy);
        return enemy.HasConditions(Conditions::OVERCHARGED);
    };
    SampleBattle::Give(self, OVERGROWTH);
    SampleBattle::Give(enemy, GROWTH_CONTROL);
    EXPECT_FALSE(overgrow());
    // Give adds passives under the Cheat origin, so this takes GROWTH_CONTROL off the enemy again.
    // Nothing else changes between the two attempts, which shows that it alone held the condition
    // back.
    enemy.userUnit().RemoveSpAction(SpActionBase::Origin::Cheat);
    EXPECT_TRUE(overgrow());
}

TEST_F(Gifts, HealTwoOfTheWoundedBySkills) {
    UnitData& third = battle.Add("third", {3, 3});
    SkillAttack skill(91, 0);
    const auto hit = std::make_shared<SkillBase>(SkillCast{91, self, enemy});
    // The skill is entered in the result as one that hit, before the healing is worked out.
    hit->SetHitted(true);
    PassiveReactions::AddResult(skill, self, enemy).targetEffects.push_back(hit);
    const auto points = [](const UnitData* unit) { return unit->userUnit().res()[UnitResType::HP]; };
    // All three start wounded at equal HP, which leaves them equal candidates.
    for (UnitData* const unit : {&first, &second, &third}) unit->userUnit().res().Set(UnitResType::HP, 100);
    SampleBattle::Give(self, RESTORATION_WIND_PCT_RUNE, 10)
        .OnCalculateBy2Unit2Value(self, enemy, skill, 200, false);
    EffectsBattle::Carry(skill, self);
    // A tenth of 200 damage heals 20, and two of three receive it: 300 + 2 * 20 = 340. The sum
    // holds whichever two are picked.
    EXPECT_EQ(points(&first) + points(&second) + points(&third), 340);
}

// The passives of a fallen unit reach all others of its side, but not the fallen.
TEST_F(Gifts, AreLeftToTheLiving) {
    // Gives the passive to the fallen guard and applies its steps at once. The condition is set
    // for all of them, though the check for ATK_UP comes only after LAST_FIGHT_RUNE.
    const auto fall = [&](EnumData::spAction id, int value = 0) {
        SpActionBase& passive = SampleBattle::Give(self, id, value);
        passive.condition1 = ToInt(Conditions::ATK_UP);
        for (const auto& step : passive.OnDo()) step.effect->Apply();
    };
    self.userUnit().res().Set(UnitResType::HP, 0);
    // Low enough to leave room for the healing, which could otherwise be cut off at maximum HP.
    first.userUnit().res().Set(UnitResType::HP, 100);
    second.AddUnitCondition(0, ToInt(Conditions::POISON_ID), &enemy);
    fall(LAST_BREATH_PCT_RUNE, 10);
    const int most = first.userUnit().maxRes()[UnitResType::HP];
    EXPECT_EQ(first.userUnit().res()[UnitResType::HP], 100 + RoundToInt(most * 0.1f));
    EXPECT_EQ(self.userUnit().res()[UnitResType::HP], 0);
    // The same passive that heals also lifts the poison.
    EXPECT_FALSE(second.HasConditions(Conditions::POISON_ID));
    fall(LAST_FIGHT_RUNE);
    EXPECT_TRUE(first.HasConditions(Conditions::ATK_UP) && !self.HasConditions(Conditions::ATK_UP));
    fall(FIRE_ANGER);
    EXPECT_TRUE(enemy.HasConditions(Conditions::NOMOVE_ID));
}
