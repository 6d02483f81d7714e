/*
 * Checks passives that answer a blow by healing, throwing damage back, passing it on, giving
 * conditions or finding a guard. The fixture puts self next to two enemies, and the tests call the
 * hooks of a passive directly, so no whole attack is fought. Many hooks leave their outcome in the
 * shared attack, and HP and conditions move only once Change carries that attack out. Where a hook
 * returns steps or hangs effects on a heal, the test applies or counts them itself.
 */
#include "battle/passives/reactions.h"

#include <gtest/gtest.h>

#include "support/effects_battle.h"

using EnumData::Conditions;
using EnumData::UnitResType;
using enum EnumData::spAction;
using Zorvik::UnitSide;

namespace {

struct Reactions : testing::Test {
    // Has to stay the first member: the units below are added to it by their own initialisers,
    // which run in order of declaration. A passive that a test gives to a unit is listed here.
    EffectsBattle battle{{BLOODSUCK_ATK, ABSORB_ON_ART, PHYSICAL_REFLECTION, IMPUTE_DAMAGE, DEBUF_DMG_ON_ATK,
                          BUFF_DEBUFF_ON_ATK, DEBUF_ON_DEF, BLINDNESS_ON_ATK, GUARD, LAST_STAND, DRAGON_ANGER,
                          MASSACRE, INDIRECT_ATK}};
    UnitData& self = battle.Add("guard", {2, 2});
    UnitData& enemy = battle.Add("thief", {3, 2}, UnitSide::ENEMY);
    UnitData& other = battle.Add("robber", {2, 3}, UnitSide::ENEMY);
    Attack attack{0};

    int Change(const UnitData& unit) { return EffectsBattle::Carry(attack, unit); }
};

}  // namespace

TEST_F(Reactions, DrainStruckEnemies) {
    SpActionBase& vampire = SampleBattle::Give(self, BLOODSUCK_ATK, 30);
    vampire.OnCalculateBy2Unit2Value(enemy, self, attack, 50, false);
    EXPECT_TRUE(attack.resultPerUnit.empty()) << "the enemy has lost nothing";
    self.userUnit().res().Set(UnitResType::HP, 100);
    // Only self's HP differs from the call above, which added no result: there has to be something
    // to heal before the drain counts.
    vampire.OnCalculateBy2Unit2Value(enemy, self, attack, 50, false);
    SampleBattle::Give(self, ABSORB_ON_ART, 10).OnCalculateBy2Unit2Value(self, enemy, attack, 50, false);
    // 30 percent of 50 is 15 and 10 percent of 50 is 5. Both heals wait in the same attack and are
    // carried out together.
    EXPECT_EQ(Change(self), 15 + 5);
}

TEST_F(Reactions, HealAmongEnemies) {
    SpActionBase& massacre = SampleBattle::Give(self, MASSACRE, 10);
    const int full = self.userUnit().maxRes()[UnitResType::HP];
    // The second case asks for 200 points above the maximum, where nothing may be healed. Each
    // case has an attack of its own, so that the first heal can't be counted in the second.
    for (const auto& [points, healed] : {std::pair(100, 10), std::pair(full + 200, 0)}) {
        Attack blow(0);
        self.userUnit().res().Set(UnitResType::HP, points);
        massacre.OnCalculateBy2Unit2Value(enemy, self, blow, 50, false);
        EXPECT_EQ(EffectsBattle::Carry(blow, self), healed) << "with " << points << " points";
    }
}

TEST_F(Reactions, ThrowDamageBack) {
    SpActionBase& mirror = SampleBattle::Give(self, PHYSICAL_REFLECTION, 50);
    mirror.OnCalculateBy2Unit2Value(enemy, self, attack, 41, false);
    // Half of 41 is 20.5, and the half point is dropped.
    EXPECT_EQ(Change(enemy), -20);
    EXPECT_TRUE(enemy.IsAffectedBySpecificPassive({PHYSICAL_REFLECTION}));
}

TEST_F(Reactions, LetTheWeakestEnemyTakeAPartOfTheDamage) {
    SpActionBase& curse = SampleBattle::Give(self, IMPUTE_DAMAGE);
    // The lowered HP makes other, and not the striking enemy, the one to take the share.
    other.userUnit().res().Set(UnitResType::HP, 500);
    // Of the 90 points 60 stay with self and 30 go to other, so the sum is kept.
    EXPECT_EQ(curse.OnGetCalculatedIntBy2Unit2Value(enemy, self, attack, 90, 100, false), 60);
    EXPECT_EQ(Change(other), -30);
    other.userUnit().res().Set(UnitResType::HP, 0);
    // The mark is set by hand to show that the call takes it away when nobody is left to share
    // with; the full 90 come back then.
    self.SetAppliedPassive(curse.shared_from_this());
    EXPECT_EQ(curse.OnGetCalculatedIntBy2Unit2Value(enemy, self, attack, 90, 100, false), 90);
    EXPECT_TRUE(self.GetAppliedPassives(IMPUTE_DAMAGE).empty());
}

TEST_F(Reactions, GiveConditions) {
    const auto give = [&](EnumData::spAction id, Conditions condition, int value = 10) -> SpActionBase& {
        SpActionBase& passive = SampleBattle::Give(self, id, value);
        passive.condition1 = ToInt(condition);
        return passive;
    };
    SpActionBase& poisoner = give(DEBUF_DMG_ON_ATK, Conditions::POISON_ID);
    // The value 10 is added as points, since ten percent would give 55. Asking for the damage also
    // marks the passive as applied on enemy.
    EXPECT_FLOAT_EQ(self.OnGetCalculatedFloatByUnitData(DEBUF_DMG_ON_ATK, enemy, 50), 60);
    EXPECT_EQ(enemy.GetAppliedPassives(DEBUF_DMG_ON_ATK).size(), 1u);
    ResultPerUnit& result = PassiveReactions::AddResult(attack, self, enemy);
    poisoner.OnApplyPostEffect(result, &attack, 0);
    SampleBattle::Draw({50});
    SpActionBase& blinding = SampleBattle::Give(self, BLINDNESS_ON_ATK, 50);
    blinding.OnApplyPostEffect(result, &attack, 0);
    // Called for its side effect: the conditions reach enemy only when the attack is carried out.
    Change(enemy);
    EXPECT_TRUE(enemy.HasConditions(Conditions::POISON_ID));
    EXPECT_FALSE(enemy.HasConditions(Conditions::BLINDNESS_ID)) << "a draw of 50 fails a rate of 50";
    blinding.SetSpActionValue(51);
    blinding.OnApplyPostEffect(result, &attack, 0);
    Change(enemy);
    EXPECT_TRUE(enemy.HasConditions(Conditions::BLINDNESS_ID));

    // Now self is the one struck, and its passive puts the condition on the striker.
    ResultPerUnit& struck = PassiveReactions::AddResult(attack, other, self);
    give(DEBUF_ON_DEF, Conditions::DEF_DOWN).OnApplyPostEffect(struck, &attack, 0);
    Change(self);
    EXPECT_TRUE(other.HasConditions(Conditions::DEF_DOWN));

    SpActionBase& prepared = give(BUFF_DEBUFF_ON_ATK, Conditions::ATK_UP);
    prepared.condition2 = ToInt(Conditions::DEF_DOWN);
    // Both conditions come from the steps of OnDo and need no attack. Each step must have an
    // effect here, as it is used unchecked.
    for (const auto& step : prepared.OnDo()) step.effect->Apply();
    EXPECT_TRUE(self.HasConditions(Conditions::ATK_UP) && self.HasConditions(Conditions::DEF_DOWN));
}

TEST_F(Reactions, GuardNeighbours) {
    EXPECT_EQ(PassiveReactions::GetGuardUnitData(self), nullptr);
    UnitData& first = battle.Add("first", {1, 2});
    UnitData& second = battle.Add("second", {1, 1});
    UnitData& far = battle.Add("far", {7, 7});
    // far and enemy get the passive too, so that distance and side have to rule them out.
    for (UnitData* const unit : {&first, &second, &far, &enemy}) SampleBattle::Give(*unit, GUARD, 30);
    SampleBattle::Draw({10, 60});
    EXPECT_EQ(PassiveReactions::GetGuardUnitData(self), &first);
    EXPECT_EQ(PassiveReactions::GetGuardUnitData(self), &second);
}

TEST_F(Reactions, ShockTheNeighboursOfAFallenUnit) {
    SpActionBase& anger = SampleBattle::Give(self, DRAGON_ANGER);
    self.userUnit().res().Set(UnitResType::HP, 0);
    self.lastHitter = &enemy;
    EXPECT_EQ(anger.OnDo().size(), 3u) << "the anger itself, and two enemies with a shock";
    // Marking the last hitter takes the shock from other as well: of the three steps only the
    // first is left.
    SampleBattle::Give(enemy, INDIRECT_ATK);
    EXPECT_EQ(anger.OnDo().size(), 1u) << "an enemy that shot gets no shock";
}

TEST_F(Reactions, WeakenHealedUnitsForAWhile) {
    const int usual = self.userUnit().atk();
    SpActionBase& stand = SampleBattle::Give(self, LAST_STAND, 20);
    EXPECT_GT(self.userUnit().atk(), usual);
    EffectBase heal(self, self);
    // OnHeal only hangs its effects on the heal; the loop below applies them. The attack then has
    // to fall below the usual value, not just back to it.
    stand.OnHeal(heal);
    for (const EffectBase::Pointer& effect : heal.effects()) effect->Apply();
    EXPECT_LT(self.userUnit().atk(), usual);
}
