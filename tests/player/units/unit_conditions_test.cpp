/*
 * Checks how the conditions on a hero replace, cancel and stack on each other, and which skills
 * they make ready. Each test adds conditions by id, with the skill that caused them where that
 * counts, and then looks at what the hero still holds. Held turns that into a short text, so a
 * whole outcome can be compared at once.
 */
#include "player/units/unit_conditions.h"

#include <gtest/gtest.h>

#include "core/enums/skills.h"
#include "support/heroes.h"

using EnumData::Conditions;

namespace {

// Writes every name with a space after it, and the count only above one: three stacks of
// OVERCHARGED read "OVERCHARGEDx3 ".
std::string Held(const UnitConditions& unit) {
    std::string text;
    for (const auto& condition : unit.conditions())
        text += EnumName(static_cast<Conditions>(condition->conditionId)) +
                (condition->StackCount() > 1 ? "x" + std::to_string(condition->StackCount()) : "") + " ";
    return text;
}

}  // namespace

TEST(UnitConditions, MeetEachOther) {
    // Rises and falls cancel step by step, whichever comes first: ATK_UP_2 with ATK_DOWN leaves
    // ATK_UP. An equal condition doesn't pile up unless it is of a stacking kind, and OVERCHARGED
    // stops at three.
    const struct {
        std::vector<Conditions> added;
        const char* left;
    } cases[] = {
        {{Conditions::ATK_UP, Conditions::ATK_DOWN}, ""},
        {{Conditions::ATK_UP, Conditions::ATK_UP_2}, "ATK_UP_2 "},
        {{Conditions::ATK_UP_2, Conditions::ATK_DOWN}, "ATK_UP "},
        {{Conditions::ATK_DOWN, Conditions::ATK_UP_2}, "ATK_UP "},
        {{Conditions::ATK_UP, Conditions::ATK_UP}, "ATK_UP "},
        {{Conditions::OVERCHARGED, Conditions::OVERCHARGED}, "OVERCHARGEDx2 "},
        {{Conditions::OVERCHARGED, Conditions::OVERCHARGED, Conditions::OVERCHARGED, Conditions::OVERCHARGED},
         "OVERCHARGEDx3 "},
    };
    Heroes player;
    UserUnit& hero = player.Hero(1);
    for (const auto& [added, left] : cases) {
        // The same hero serves all cases, so what the last one left must go first.
        hero.RemoveAllUnitConditions();
        UnitConditions::Change last;
        for (const Conditions id : added) last = hero.AddUnitCondition(ToInt(id), {});
        EXPECT_EQ(Held(hero), left);
        EXPECT_TRUE(last.removed) << "the new condition removes the one that it meets";
    }
}

TEST(UnitConditions, ComeFromOneAuraAtATime) {
    Heroes player;
    UserUnit& hero = player.Hero(1);
    // Both conditions name this skill as their cause, and that alone makes the second push out the
    // first.
    constexpr int song = 92;
    hero.AddUnitCondition(ToInt(Conditions::ATK_UP), {song});
    hero.AddUnitCondition(ToInt(Conditions::DRAGON_EYE_ID), {song});
    EXPECT_EQ(Held(hero), "DRAGON_EYE_ID ");

    const auto stacked = hero.AddUnitCondition(ToInt(Conditions::OVERCHARGED), {}).added;
    hero.IncreaseConditionStack(stacked, 9);
    EXPECT_EQ(stacked->StackCount(), 3);
    // Taking away more stacks than there are stops at 0 and removes the condition. The caller gets
    // the removed object back, and a further call finds nothing and returns null.
    EXPECT_EQ(hero.DecreaseConditionStack(ToInt(Conditions::OVERCHARGED), 9), stacked);
    EXPECT_EQ(stacked->StackCount(), 0);
    EXPECT_EQ(Held(hero), "DRAGON_EYE_ID ");
    EXPECT_FALSE(hero.DecreaseConditionStack(ToInt(Conditions::OVERCHARGED), 1));
}

TEST(UnitConditions, TellWhichSkillIsPrepared) {
    using EnumData::Skills;
    Heroes player;
    UserUnit& hero = player.Hero(1);
    const auto canUse = [&](Skills skill) { return hero.CheckPreparationSkill(ToInt(skill)); };
    EXPECT_TRUE(canUse(Skills::FIRE1));
    EXPECT_FALSE(canUse(Skills::BIRD_FLY));
    // The ready condition opens its own follow-up skill and shuts out even FIRE1, which needed no
    // preparation before.
    hero.AddUnitCondition(ToInt(Conditions::BIRD_FLY_READY_ID), {ToInt(Skills::BIRD_FLY_READY)});
    EXPECT_TRUE(canUse(Skills::BIRD_FLY));
    EXPECT_FALSE(canUse(Skills::BIRD_FIRE_PUSH));
    EXPECT_FALSE(canUse(Skills::FIRE1));
}
