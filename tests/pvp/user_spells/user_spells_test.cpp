/*
 * Casts user spells from a small table in a battle of six units and checks hit points, conditions,
 * turn order and cash. SpellBattle holds the units and the table. Its Cast picks targets through a
 * SpellAim and only then hands them to CastUserSpell, so a test can tell a refused pick from an
 * unfinished aim or a finished cast. Turn order and wallets are reached through shared objects
 * instead of the battle, so the tests set them up, and put the wallet settings back, themselves.
 */
#include "pvp/user_spells/user_spells.h"

#include <gtest/gtest.h>

#include "battle/flow/unit_turn_order.h"
#include "core/battle/running_battle.h"
#include "data/tables/skills.h"
#include "pvp/user_spells/order_spells.h"
#include "pvp/user_spells/user_spell_rule.h"
#include "support/effects_battle.h"
#include "tools/cheats.h"

using EnumData::UnitResType;
using Zorvik::UnitSide;

namespace {

// In effectTarget, 1 is the caster's side and 0 the opposing one. targetAmount gives the picks
// wanted for each entry, and -1 wants none. Spell 6, with 1,0 and 1,1, thus takes one unit of each
// side.
struct SpellBattle : EffectsBattle {
    SpellBattle()
        : EffectsBattle(
              {}, 1,
              {{"UserSpells",
                Sheet(R"(id:int cost:int effectTarget:ints targetAmount:ints effectFunc:int effectValue:int
1 1 1 -1 0 15
2 1 0 1 0 -10
3 1 0 1 2 0
4 1 0 1 4 0
5 1 1,1 1,1 3 0
6 1 1,0 1,1 5 0)")}}) {
        // The units are members with initializers, so they exist before this body runs and the
        // order can point to them. The sides alternate: a has place 0, x place 1, b place 2 and so
        // on.
        runningBattle.isOrderedUnitTurn = true;
        UnitTurns().unitTurnOrder = {&a, &x, &b, &y, &c, &z};
    }
    static const UserSpell& Spell(int id) { return *Rows<UserSpell>()[id]; }
    static int Hp(const UnitData& unit) { return unit.userUnit().res()[UnitResType::HP]; }
    static void SetHp(UnitData& unit, int hp) { unit.userUnit().res().Set(UnitResType::HP, hp); }
    std::string Order() const {
        std::string names;
        for (const UnitData* const unit : UnitTurns().unitTurnOrder) names += unit->nickName;
        return names;
    }
    // Aims the spell at the picked units and casts it: "done", "refused" by a unit, or "unfinished" when
    // units are missing.
    std::string Cast(int id, std::initializer_list<UnitData*> picked, UnitSide caster = UnitSide::OWN) {
        // The aim lives for one call, so a refused or unfinished one leaves no picks behind for
        // the next.
        SpellAim aim(Spell(id), caster);
        for (UnitData* const unit : picked) {
            if (!aim.Accepts(*unit)) return "refused";
            aim.Add(*unit);
        }
        if (!aim.isComplete()) return "unfinished";
        CastUserSpell(aim.spell, aim.targets());
        return "done";
    }

    UnitData &a = Add("a", {0, 0}), &b = Add("b", {0, 2}), &c = Add("c", {0, 4}),
             &x = Add("x", {9, 0}, UnitSide::ENEMY), &y = Add("y", {9, 2}, UnitSide::ENEMY),
             &z = Add("z", {9, 4}, UnitSide::ENEMY);
};

}  // namespace

TEST(UserSpells, HealAndHurtByAPartOfAllHitPoints) {
    SpellBattle battle;
    // Full hit points are 1100, and 15 percent of them is 165. So a rises from 1 to 166, while b
    // at 1099 stops at the full 1100.
    battle.SetHp(battle.a, 1);
    battle.SetHp(battle.b, 1099);
    battle.SetHp(battle.c, 0);
    EXPECT_EQ(battle.Cast(1, {}), "done") << "the spell needs no target";
    EXPECT_EQ(battle.Hp(battle.a), 1 + 165);
    EXPECT_EQ(battle.Hp(battle.b), 1100);
    EXPECT_EQ(battle.Hp(battle.c), 0) << "fallen units aren't healed";

    // The spell takes about a tenth of 1100, far more than the 3 left, and the result stops at 0.
    battle.SetHp(battle.x, 3);
    EXPECT_EQ(battle.Cast(2, {&battle.a}), "refused");
    EXPECT_EQ(battle.Cast(2, {&battle.x}), "done");
    EXPECT_EQ(battle.Hp(battle.x), 0);
    // Sides are judged from the caster, so the spell that refused a before takes b now. Exact
    // arithmetic would take 110 hit points, not 109.
    EXPECT_EQ(battle.Cast(2, {&battle.b}, UnitSide::ENEMY), "done") << "b is an enemy of the opponent's";
    EXPECT_EQ(battle.Hp(battle.b), 1100 - 109) << "single precision counts, so that all clients agree";
}

TEST(UserSpells, RaiseConditionsOfTheLowestTier) {
    SpellBattle battle;
    using EnumData::Conditions;
    constexpr auto weak = static_cast<Conditions>(2100005), weaker = static_cast<Conditions>(2100022),
                   good = static_cast<Conditions>(2100012);
    for (const Conditions condition : {weak, good}) battle.y.AddUnitCondition(0, ToInt(condition), nullptr);
    // The first cast turns weak into weaker. The second finds the lowest tier already reached and
    // must leave it there.
    for (const int times : {1, 2}) {
        EXPECT_EQ(battle.Cast(3, {&battle.y}), "done");
        EXPECT_TRUE(battle.y.HasConditions(weaker)) << times;
        EXPECT_TRUE(battle.y.HasConditions(good));
        EXPECT_FALSE(battle.y.HasConditions(weak));
    }
}

TEST(UserSpells, ChangeTheOrderOfWaitingUnits) {
    SpellBattle battle;
    // Place 1 is x. y at place 3 is still waiting and can be picked.
    UnitTurns().SetCurrentUnitIdx(1);
    EXPECT_EQ(battle.Cast(4, {&battle.x}), "refused") << "x is acting";
    EXPECT_EQ(battle.Cast(4, {&battle.y}), "done");
    EXPECT_TRUE(OrderSpells::TakePauseOrder(battle.y));
    EXPECT_FALSE(OrderSpells::TakePauseOrder(battle.y)) << "the pause holds once";

    EXPECT_EQ(battle.Cast(5, {&battle.b}), "unfinished");
    // b and c trade places 2 and 4, which turns axbycz into axcybz.
    EXPECT_EQ(battle.Cast(5, {&battle.b, &battle.c}), "done");
    EXPECT_EQ(battle.Order(), "axcybz");
    // y at place 3 and b at place 4 are neighbours here and still refused, so standing side by
    // side isn't enough.
    EXPECT_EQ(battle.Cast(6, {&battle.b, &battle.y}), "refused") << "b and y are no pair";
    EXPECT_EQ(battle.Cast(6, {&battle.b, &battle.z}), "done");
    EXPECT_EQ(battle.Order(), "axcyzb");
    EXPECT_EQ(battle.Cast(5, {&battle.b, &battle.c}), "refused")
        << "b has changed its place in this turn already";
}

TEST(UserSpells, ArePaidWithTheCashThatTurnsBring) {
    SpellBattle battle;
    UserSpellRule& rule = UserSpellRule::instance();
    const auto cash = [&] {
        return std::pair(rule.wallet(UnitSide::OWN).Cash, rule.wallet(UnitSide::ENEMY).Cash);
    };
    for (int i = 0; i < 3; ++i) rule.PayTurnCompleted();
    // The price is more than the enemy has, and the cash stops at 0 instead of going below.
    rule.Buy(UnitSide::ENEMY, 9);
    EXPECT_EQ(cash(), std::pair(4, 0));
    EXPECT_FALSE(rule.wallet(UnitSide::OWN).CanBuy(5));
    // Twenty more turns bring both wallets, from 4 and from 0, to the same limit of 15.
    for (int i = 0; i < 20; ++i) rule.PayTurnCompleted();
    EXPECT_EQ(cash(), std::pair(15, 15));
    EXPECT_TRUE(ZorvikCheatTool::Run("InitCost=7"));
    EXPECT_FALSE(ZorvikCheatTool::Run("InitCost=many"));
    EXPECT_EQ(cash(), std::pair(7, 7));

    // 18 is above the limit of 15 met before, so the message with 20 is applied first.
    const json::value more{{"type", 0}, {"value", 20}}, fresh{{"type", 1}, {"value", 18}};
    for (const json::value& told : {more, fresh}) {
        UserSpellCheat cheat;
        cheat.Read(JsonObject(told));
        cheat.Apply();
    }
    EXPECT_EQ(cash(), std::pair(18, 18));
    EXPECT_EQ(UserSpellWallet().Cash, 18) << "the next battle begins with the same cash";
    // These settings are static and outlive the test; without this, later wallets would still
    // begin with 18.
    UserSpellWallet::first = ClientConst::UserSpellInitPayWallet;
    UserSpellWallet::most = ClientConst::UserSpellMaxPossessionWallet;
}
