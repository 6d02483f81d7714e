/*
 * Checks effects that use items, change hit points or give experience, and above all when they
 * must do nothing. Each test sets up a battle, brings a unit to known points with SetHP, applies
 * an effect and compares the points through HP. Conditions, passives, the battle mode and the side
 * of the unit decide whether the change arrives.
 */
#include "battle/effects/effect_use_item.h"

#include <gtest/gtest.h>

#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_integer.h"
#include "battle/rules/attack_result.h"
#include "core/battle/scene_data_pipe.h"
#include "player/goods/user_items.h"
#include "support/effects_battle.h"

using EnumData::BattleMode;
using EnumData::spAction;
using EnumData::UnitResType;

static void SetHP(UnitData& unit, int hp) { unit.userUnit().res().Set(UnitResType::HP, hp); }
static int HP(const UnitData& unit) { return unit.userUnit().res()[UnitResType::HP]; }

TEST(EffectUseItem, NeedsTheItemAndThrowsForNonsense) {
    EffectsBattle battle;
    UnitData& unit = battle.Add("A", {2, 2});
    SetHP(unit, 50);
    std::make_shared<EffectUseItem>(unit, unit, EffectsBattle::tonic)->Apply();
    EXPECT_EQ(HP(unit), 50);
    // A potion restores 100, so two uses lift 50 to 250 and the third, with none left, changes
    // nothing.
    for (int i = 0; i < 3; ++i) std::make_shared<EffectUseItem>(unit, unit, EffectsBattle::potion)->Apply();
    EXPECT_EQ(HP(unit), 250) << "the unit had two potions";
    EXPECT_THROW(EffectUseItem(unit, unit, 12345), std::invalid_argument);

    unit.AddUnitCondition(0, ToInt(EnumData::Conditions::POISON_ID), &unit);
    std::make_shared<EffectUseItem>(unit, unit, EffectsBattle::herb)->Apply();
    EXPECT_FALSE(unit.HasConditions(EnumData::Conditions::POISON_ID));
}

TEST(EffectAutoUseItem, WastesNothing) {
    // Here before is what the unit lacks when the effect is created, and lost what it lacks when
    // the effect is applied.
    const struct {
        const char* what;
        int lost, before;
        bool isUsed;
        BattleMode mode = BattleMode::Scenario;
    } cases[] = {
        {"hurt", 150, 0, true},
        {"hurt less than it heals", 90, 0, false},
        {"hurt before", 150, 150, false},
        {"in a raid", 150, 0, false, BattleMode::Raid},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.what);
        EffectsBattle battle({spAction::AUTOUSE_ITEM});
        UnitData& unit = battle.Add("A", {2, 2});
        battle.Give(unit, spAction::AUTOUSE_ITEM, EffectsBattle::potion);
        SceneDataPipe::instance().SetBattleMode(each.mode);
        const int full = HP(unit);
        SetHP(unit, full - each.before);
        // The effect is created before the loss, and CacheHpMp is called after it. With 150
        // missing both times nothing was lost in between, so the potion is kept; with 90 missing,
        // 10 of its 100 would be wasted.
        const auto effect = std::make_shared<EffectAutoUseItem>(unit, unit);
        SetHP(unit, full - each.lost);
        effect->CacheHpMp();
        effect->Apply();
        EXPECT_EQ(HP(unit), full - each.lost + (each.isUsed ? 100 : 0));
    }
}

TEST(EffectHP, GoesByConditionsAndPassives) {
    EffectsBattle battle({spAction::NONAGGRESSION});
    UnitData& a = battle.Add("A", {2, 2});
    UnitData& b = battle.Add("thief", {4, 2}, Zorvik::UnitSide::ENEMY);
    const int full = HP(b);
    // Starts from 500 points each time, so the result is the change that arrived, whatever the
    // calls before did.
    const auto change = [&](int delta, EffectHP::Kind kind = {}) {
        SetHP(b, 500);
        const auto effect = std::make_shared<EffectHP>(nullptr, a, b, delta, kind);
        effect->Apply();
        return HP(b) - 500;
    };
    b.AddUnitCondition(0, ToInt(EnumData::Conditions::NOHEAL_ID), &a);
    EXPECT_EQ(change(50), 0);
    EXPECT_EQ(change(50, {.isHPDrain = true}), 50);
    b.RemoveAllUnitCondition();
    EXPECT_EQ(change(5000), full - 500);
    b.AddUnitCondition(0, ToInt(EnumData::Conditions::LAST_BREATH), &a);
    // LAST_BREATH leaves one point, 500 - 499, while highestDamage below keeps the full 5000.
    EXPECT_EQ(change(-5000), -499);
    EXPECT_EQ(SceneDataPipe::instance().highestDamage, 5000);
    a.AddUnitCondition(0, ToInt(EnumData::Conditions::ARBITATION), &a);
    Attack attack(0);
    attack.AddResultPerUnit(a, b, true);
    // The constructor alone turns the damage into healing; the effect is never applied here.
    const EffectHP turned(&attack, a, b, -20);
    EXPECT_EQ(turned.delta(), 20);
    EXPECT_EQ(attack.GetTargetDamage(b), 20) << "the attack counts the damage as it was meant";
    battle.Give(b, spAction::NONAGGRESSION);
    EXPECT_EQ(change(-20), 0);
}

TEST(EffectExp, IsCappedAndOnlyForThePlayersUnits) {
    EffectsBattle battle;
    UnitData& a = battle.Add("A", {2, 2});
    UnitData& b = battle.Add("thief", {4, 2}, Zorvik::UnitSide::ENEMY);
    a.userUnit().SetPiece(UserUnit::EquipSlot::Weapon, 11);
    std::make_shared<EffectWeaponExp>(a, 100000)->Apply();
    EXPECT_EQ(a.userUnit().weapon_exp(), 900) << "level 10, the weapon's highest, begins with 900";

    int asked = 0;
    // The comma operator counts the call and yields 120. The effect may ask just when it needs the
    // amount: not for an enemy, and once for the player's unit, even over undo and redo.
    const auto amount = [&asked] { return ++asked, 120; };
    std::make_shared<EffectUnitExp>(b, amount)->Apply();
    EXPECT_EQ(asked, 0);
    const auto gain = std::make_shared<EffectUnitExp>(a, amount);
    // A low value makes the refresh visible and gives undo something definite to restore.
    SetHP(a, 10);
    gain->Apply();
    EXPECT_TRUE(gain->isLevelUp());
    EXPECT_EQ(HP(a), a.userUnit().maxRes()[UnitResType::HP]) << "a new level refreshes";
    gain->_Revert();
    EXPECT_EQ(HP(a), 10);
    gain->Redo();
    EXPECT_EQ(gain->delta(), 120);
    EXPECT_EQ(asked, 1);

    const auto nothing = std::make_shared<EffectUnitExp>(a, 0);
    nothing->Apply();
    EXPECT_EQ(nothing->toValue(), a.userUnit().exp())
        << "a battle without experience leaves the gauge as it is";
}
