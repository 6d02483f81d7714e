/*
 * Checks which skills the computer is willing to cast and how much it likes them. CanUseSkillOnAi
 * goes by the likings alone, GetPreference turns likings and the state of both units into points,
 * and WillAllowUseSkill tells whether the cast is worth it at that moment. GetCures weighs the
 * conditions that a healer could remove. The likings are filled in by hand, so a field that isn't
 * set counts as 0.
 */
#include "battle/ai/skill_choice.h"

#include <gtest/gtest.h>

#include "data/tables/ai.h"
#include "support/computer_battle.h"

using enum EnumData::Skills;
using C = EnumData::Conditions;
using EnumData::Skills;
using EnumData::UnitResType;

TEST(SkillChoice, NeverCastsWhatTheAiBars) {
    AISkill likings{};
    // The bar is at -255, as -254 still lets fire be cast. WIND5 passes although spStorm is
    // barred, because it goes by spElement, while BUFF1 falls with spMovUp.
    likings.spElement = -254;
    likings.spStorm = likings.spMovUp = -255;
    EXPECT_TRUE(nAI::CanUseSkillOnAi(likings, ToInt(FIRE1)));
    EXPECT_TRUE(nAI::CanUseSkillOnAi(likings, ToInt(WIND5))) << "wind is allowed like the other elements";
    EXPECT_FALSE(nAI::CanUseSkillOnAi(likings, ToInt(BUFF1)));
    EXPECT_TRUE(nAI::CanUseSkillOnAi(likings, ToInt(HEAL3)));
    for (const Skills unknown : {HUGE_SHOT, DRUM_SUPPLY, DRAGON_ANGER, SPAWN})
        EXPECT_FALSE(nAI::CanUseSkillOnAi(likings, ToInt(unknown))) << EnumName(unknown);
}

// The choice of a skill goes by the actor's level, by the points that both have left, and by the target's
// conditions.
TEST(SkillChoice, GoesByTheStateOfActorAndTarget) {
    // Preference and worth are separate answers: DEBUFF1 keeps its 30 points with the actor at 81
    // percent, yet isn't worth casting. The rows are positional, so one that sets a late member
    // has to spell out those before it.
    struct Case {
        Skills skill;
        int preference;  // each liking is 30, and the bonus 7
        bool isWorth;
        int actorLevel = 10, actorHp = 100, targetHp = 100, targetMp = 100;  // points in percent
        std::vector<C> conditions = {};
    };
    // WATER5 shows how the level counts: at 20 the liking of 30 gains the bonus and makes 37, at
    // 15 the cast is still worth it without the bonus, and at 14 it isn't. For a poisoned target
    // HEAL8 turns between 61 and 60 percent. ATK17 meets two conditions and gets the bonus twice,
    // 30 + 2 * 7 = 44.
    const Case cases[] = {
        {WATER5, 37, true, 20},
        {WATER5, 30, true, 15},
        {WATER5, 30, false, 14},
        {DEBUFF1, 37, true, 10, 50},
        {DEBUFF1, 30, false, 10, 81},
        {DEBUFF4, 37, true},
        {DEBUFF4, 30, true, 10, 100, 79},
        {DEBUFF4, 37, false, 10, 100, 100, 100, {C::AGI_DOWN_2}},
        {DEBUFF14, 37, false, 10, 100, 100, 100, {C::POISON_ID}},
        {HEAL8, 0, false},
        {HEAL8, 0, true, 10, 100, 61, 100, {C::POISON_ID}},
        {HEAL8, 0, false, 10, 100, 60, 100, {C::POISON_ID}},
        {BUFF1, 7, false, 5},  // there is no enemy to hurry to
        {BUFF1, 30, false, 6},
        {ATK17, 44, true, 10, 100, 100, 100, {C::BLEEDING, C::DEADLY_POISON_ID}},
        {BIRD_FIRE_THUNDER1, 30 + 7 * 2, true},
        {BIRD_FIRE_CUT, 0, false},
        {PENETRATION_STRIKE, 0, false},
        {SCARECROW, 0, true},
    };
    // Just the eight likings listed below become 30. The others stay 0, which is why HEAL8 has a
    // preference of 0 even where it is worth casting.
    AISkill likings{};
    for (int AISkill::*const liking :
         {&AISkill::spOneShot, &AISkill::spDrainHP, &AISkill::spAgiDn, &AISkill::spPoison, &AISkill::spMovUp2,
          &AISkill::spPhysic, &AISkill::cRVBlooming, &AISkill::cRVSlash})
        likings.*liking = 30;
    likings.spAdd = 7;
    for (const Case& c : cases) {
        // A new battle for each row keeps conditions and points from leaking into the next one.
        ComputerBattle battle({});
        UnitData& actor = battle.Add("actor", {1, 1});
        UnitData& target = battle.Add("target", {2, 2});
        const auto set = [](UnitData& unit, UnitResType type, int percent) {
            // Multiplying first matters with whole numbers, since percent / 100 on its own would
            // be 0 for anything below 100.
            unit.userUnit().res().Set(type, unit.userUnit().maxRes()[type] * percent / 100);
        };
        // Level and stats come before the points, because set() takes its percentages from
        // maxRes(), which has to be final by then.
        actor.userUnit().SetLevel(c.actorLevel);
        actor.userUnit().SetStat(true);
        set(actor, UnitResType::HP, c.actorHp);
        set(target, UnitResType::HP, c.targetHp);
        set(target, UnitResType::MP, c.targetMp);
        for (const C id : c.conditions) target.AddUnitCondition(0, ToInt(id), nullptr);
        const std::string name = EnumName(c.skill) + " at " + std::to_string(c.targetHp);
        EXPECT_EQ(nAI::GetPreference({actor, target, ToInt(c.skill)}, likings), c.preference) << name;
        EXPECT_EQ(nAI::Score::WillAllowUseSkill(actor, target, ToInt(c.skill)), c.isWorth) << name;
    }
}

TEST(SkillChoice, KnowsWhatACureIsWorth) {
    ComputerBattle battle({});
    UnitData& healer = battle.Add("healer", {1, 1});
    UnitData& sick = battle.Add("sick", {2, 2});
    AISkill likings{};
    likings.cRecover1 = 40, likings.cRecover3 = 20, likings.cRecover4 = 10, likings.cRecover = 5;
    for (const C id : {C::CONFUSE_ID, C::NOMOVE_ID, C::POISON_ID})
        sick.AddUnitCondition(0, ToInt(id), nullptr);
    // At the healer's first level the best cure is worth the bare 40 of cRecover1, that for
    // confusion, without the 5 of cRecover.
    EXPECT_EQ(nAI::GetCures(healer, sick, likings).best(), 40);
    healer.userUnit().SetLevel(7);
    // At level 7 the 5 of cRecover is added to each cure that is needed: 40, 20 and 10 become 45,
    // 25 and 15. Silence isn't among the conditions, so it stays at 0 and gets no bonus either.
    const nAI::Cures cures = nAI::GetCures(healer, sick, likings);
    EXPECT_EQ(cures.confusion, 45);
    EXPECT_EQ(cures.immobility, 25);
    EXPECT_EQ(cures.poison, 15);
    EXPECT_EQ(cures.silence, 0);
}
