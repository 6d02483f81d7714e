/*
 * Checks how conditions come to a unit, how they leave it and what skill effects do, each on a
 * small battle built for the case. An effect is made for its units and applied, and the units are
 * then asked for their conditions or hit points. Chances are fixed with Draw before the effect
 * runs. The turn and its owner are in the global runningBattle, which the tests of wearing off set
 * by hand.
 */
#include "battle/effects/effect_condition.h"

#include <gtest/gtest.h>

#include "battle/effects/effect_condition_release.h"
#include "battle/effects/effect_integer.h"
#include "battle/effects/skill_effect.h"
#include "support/effects_battle.h"

using EnumData::Conditions;
using EnumData::Skills;
using EnumData::spAction;
using Zorvik::UnitSide;

TEST(EffectCondition, IsThrownBackOrKeptOff) {
    const struct {
        Conditions condition;
        // What the target has against the condition, and what the trigger has to get past it.
        spAction targets, triggers = spAction::NONE;
        const char* holder;  // the unit that has the condition in the end
        Skills skill = Skills::NONE;
    } cases[] = {
        {Conditions::ATK_DOWN, spAction::NONE, spAction::NONE, "target"},
        {Conditions::ATK_DOWN, spAction::CONDITION_REFLECTION, spAction::NONE, "trigger"},
        {Conditions::ATK_UP, spAction::CONDITION_REFLECTION, spAction::NONE, "target"},
        {Conditions::FREEZING, spAction::CONDITION_REFLECTION, spAction::NONE, "target"},
        {Conditions::ATK_DOWN, spAction::CONDITION_REFLECTION, spAction::NONE, "target", Skills::GOD3},
        {Conditions::ATK_DOWN, spAction::CONDITION_REFLECTION, spAction::CONDITION_REFLECTION_IGNORE,
         "target"},
        {Conditions::ATK_DOWN, spAction::CONDITION_DEF, spAction::NONE, "nobody"},
        {Conditions::ATK_DOWN, spAction::CONDITION_DEF, spAction::CONDITION_DEF_IGNORE, "target"},
        {Conditions::ATK_UP, spAction::CONDITION_DEF, spAction::NONE, "target"},
        {Conditions::ATK_UP, spAction::CASTLE, spAction::NONE, "nobody"},
        {Conditions::GUARD_WEAKNESS_ACTIVE, spAction::CASTLE, spAction::NONE, "target"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(EnumName(each.condition) + " against " + EnumName(each.targets));
        // The battle is told of the passives first; Give then hands them to the units, and NONE is
        // left out.
        EffectsBattle battle({each.targets, each.triggers});
        UnitData& trigger = battle.Add("A", {2, 2});
        UnitData& target = battle.Add("thief", {4, 2}, UnitSide::ENEMY);
        if (each.targets != spAction::NONE) battle.Give(target, each.targets);
        if (each.triggers != spAction::NONE) battle.Give(trigger, each.triggers);
        std::make_shared<EffectCondition>(trigger, target, each.condition, ToInt(each.skill))->Apply();
        // The target is asked first, so "trigger" means that the condition was thrown back and the
        // target is free of it.
        EXPECT_STREQ(target.HasConditions(each.condition)    ? "target"
                     : trigger.HasConditions(each.condition) ? "trigger"
                                                             : "nobody",
                     each.holder);
    }

    // A condition that was already thrown back once meets another reflection. It ends there with
    // neither unit, and nothing is recorded; otherwise two reflecting units could pass it to and
    // fro without end.
    EffectsBattle battle({spAction::CONDITION_REFLECTION});
    UnitData& trigger = battle.Add("A", {2, 2});
    UnitData& target = battle.Add("thief", {4, 2}, UnitSide::ENEMY);
    battle.Give(target, spAction::CONDITION_REFLECTION);
    const auto twice = std::make_shared<EffectCondition>(trigger, target, Conditions::ATK_DOWN, 0,
                                                         EffectConditionOptions{.isReflected = true});
    twice->Apply();
    EXPECT_FALSE(twice->NeedToRecord());
    EXPECT_FALSE(trigger.HasConditions(Conditions::ATK_DOWN) || target.HasConditions(Conditions::ATK_DOWN));
    // Of conditions of one family the stronger one stays.
    std::make_shared<EffectCondition>(target, trigger, Conditions::ATK_DOWN_2)->Apply();
    // The weaker condition comes second and must not be added beside the stronger one, so the
    // count stays at one.
    std::make_shared<EffectCondition>(target, trigger, Conditions::ATK_DOWN)->Apply();
    EXPECT_EQ(trigger.userUnit().conditions().size(), 1u);
}

TEST(EffectConditionRelease, ConditionsWearOffInTheirOwnWays) {
    // The conditions came in turn 4, in that of the player's side, which goes first.
    const struct {
        Conditions condition;
        int turn;
        // The side whose turn it is when the release is tried. It matters as much as the number:
        // poison from turn 4 can end in the enemy's turn 5, but not in the player's.
        UnitSide owner;
        // The condition ends if the draw is below the chance. ATK_UP in turn 4 has 70 - 25 = 45,
        // so 44 ends it and 45 doesn't; one turn later the chance is 55, and 54 ends it.
        int draw;
        bool ends;
    } cases[] = {
        // A common condition lasts a turn, and with 50 luck ends one time out of four.
        {Conditions::POISON_ID, 4, UnitSide::ENEMY, 0, false},
        {Conditions::POISON_ID, 5, UnitSide::ENEMY, 24, true},
        {Conditions::POISON_ID, 5, UnitSide::ENEMY, 25, false},
        {Conditions::POISON_ID, 5, UnitSide::OWN, 0, false},
        {Conditions::POISON_ID, 6, UnitSide::OWN, 0, true},
        // A condition that lasts two turns and then ends, and one that never does.
        {Conditions::CONFUSE_ID, 5, UnitSide::ENEMY, 0, false},
        {Conditions::CONFUSE_ID, 6, UnitSide::ENEMY, 99, true},
        {Conditions::NOMOVE_ID, 50, UnitSide::ENEMY, 0, false},
        // Better stats end with a chance of 70 less half the luck, and 10 more with each turn.
        {Conditions::ATK_UP, 4, UnitSide::OWN, 44, true},
        {Conditions::ATK_UP, 4, UnitSide::OWN, 45, false},
        {Conditions::ATK_UP, 5, UnitSide::OWN, 54, true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(EnumName(each.condition) + " in turn " + std::to_string(each.turn));
        EffectsBattle battle;
        UnitData& unit = battle.Add("A", {2, 2});
        // The turn is set to 4 before the condition is added, so that its age is counted from
        // there, and is then moved on to the turn of the case.
        runningBattle.currentTurn = 4;
        unit.AddUnitCondition(0, ToInt(each.condition), &unit);
        runningBattle.currentTurn = each.turn;
        runningBattle.currentTurnOwner = each.owner;
        // Has to come before Apply, which uses the draw.
        battle.Draw({each.draw});
        std::make_shared<EffectConditionReleaseByTurn>(unit)->Apply();
        EXPECT_EQ(unit.HasConditions(each.condition), !each.ends);
    }
}

// The passive FIRE_PUT_OUT puts out three marks of flame where others manage one, but never fewer than a cure
// takes without it.
TEST(EffectConditionRelease, PutsOutFlames) {
    EffectsBattle battle({spAction::FIRE_PUT_OUT});
    UnitData& healer = battle.Add("A", {2, 2});
    UnitData& marked = battle.Add("B", {3, 2});
    // The 3 is the strength of the passive, the number of marks it puts out.
    SampleBattle::Give(healer, spAction::FIRE_PUT_OUT, 3);
    constexpr int mark = ToInt(Conditions::MARK_OF_FLAME_ID);
    const auto left = [&](int amount) {
        while (marked.userUnit().GetConditionStack(mark) < 4) marked.AddUnitCondition(0, mark, &healer);
        std::make_shared<EffectReleaseAllConditions>(healer, marked, false, true, amount)->Apply();
        return marked.userUnit().GetConditionStack(mark);
    };
    // A cure of one mark is raised to three by the passive: 4 - 3 = 1.
    EXPECT_EQ(left(1), 1);
    // A cure of the whole stack is not cut down to three, and all four marks go.
    EXPECT_EQ(left(EffectReleaseAllConditions::wholeStack), 0);
}

TEST(EffectConditionRelease, OverchargedUnitsLoseTwiceTheExcess) {
    EffectsBattle battle;
    UnitData& unit = battle.Add("A", {2, 2});
    UserUnit& hero = unit.userUnit();
    const auto hp = [&] { return hero.res()[EnumData::UnitResType::HP]; };
    // Read before the overcharge, as the measure for both the excess and the loss.
    const int full = hp();
    unit.AddUnitCondition(0, ToInt(Conditions::OVERCHARGED), &unit);
    hero.res().Set(EnumData::UnitResType::HP, full + 200);
    std::make_shared<EffectOneConditionRelease>(unit, unit, Conditions::OVERCHARGED)->Apply();
    EXPECT_FALSE(unit.HasConditions(Conditions::OVERCHARGED));
    // The excess is 200 and twice that is lost: full + 200 - 400 = full - 200.
    EXPECT_EQ(hp(), full - 200);
}

TEST(SkillEffect, GivesWhatCountsForAClass) {
    using Name = SkillEffectBase::Name;
    const struct {
        Name name;
        int style;
        // In the order in which the effect gives them, since the lists are compared as they are.
        // An empty list means that the skill gives this class nothing.
        std::vector<Conditions> conditions;
    } cases[] = {
        {Name::Oppression,
         1,
         {Conditions::ATK_DOWN, Conditions::DEF_DOWN, Conditions::AGI_DOWN, Conditions::MOR_DOWN}},
        {Name::Oppression, 3, {}},
        {Name::Oppression, 7, {Conditions::DEF_DOWN, Conditions::AGI_DOWN, Conditions::MOR_DOWN}},
        {Name::Pressure, 0, {Conditions::ATK_DOWN, Conditions::INT_DOWN}},
        {Name::Shout, 2, {Conditions::INT_UP}},
        {Name::Shout, 3, {}},
        {Name::DefDown, 3, {Conditions::DEF_DOWN}},
        {Name::Confuse, 3, {Conditions::CONFUSE_ID}},
        {Name::Bird, 1, {}},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(EnumName(each.name) + " of class " + std::to_string(each.style));
        EffectsBattle battle({}, each.style);
        UnitData& caster = battle.Add("A", {2, 2});
        UnitData& target = battle.Add("thief", {4, 2}, UnitSide::ENEMY);
        // DEF_DOWN is passed along with each name, but it doesn't decide the result by itself:
        // Confuse still gives CONFUSE_ID, and Bird gives nothing.
        SkillEffectBase::Make(each.name, {91, caster, target}, Conditions::DEF_DOWN)->Apply();
        std::vector<Conditions> given;
        for (const auto& condition : target.userUnit().conditions())
            given.push_back(static_cast<Conditions>(condition->conditionId));
        EXPECT_EQ(given, each.conditions);
    }
}

TEST(SkillEffect, ExchangesLives) {
    EffectsBattle battle;
    UnitData& caster = battle.Add("A", {2, 2});
    UnitData& target = battle.Add("thief", {4, 2}, UnitSide::ENEMY);
    caster.userUnit().res().Set(EnumData::UnitResType::HP, 70);
    target.userUnit().res().Set(EnumData::UnitResType::HP, 500);
    // The values 70 and 500 are far apart, so a swap can't be mistaken for a loss or a cure on one
    // side.
    SkillEffectBase::Make(SkillEffectBase::Name::LifeExchange, {91, caster, target})->Apply();
    EXPECT_EQ(caster.userUnit().res()[EnumData::UnitResType::HP], 500);
    EXPECT_EQ(target.userUnit().res()[EnumData::UnitResType::HP], 70);
}

TEST(SkillEffect, SetsAPartOfTheTilesOnFire) {
    EffectsBattle battle;
    UnitData& caster = battle.Add("A", {4, 4});
    // Draws are set for the choice of tiles before the effect is made, since MakeArson already
    // picks them and Apply is not called here.
    battle.Draw({0, 99, 99, 99, 99});
    // MakeArson lights a quarter of the nine tiles around: two of them.
    const auto fires = SkillEffectBase::MakeArson({93, caster, caster}, 2)->effects();
    // A quarter of nine is 2.25, which is rounded down.
    EXPECT_EQ(fires.size(), 2u);
    // Replaces the field with eight rows of ten equal tiles, none of which can be lit, so the same
    // call gives no fire at all.
    EffectsBattle::SetField(std::vector<std::string>(8, "3333333333"));
    EXPECT_TRUE(SkillEffectBase::MakeArson({93, caster, caster}, 2)->effects().empty());
}
