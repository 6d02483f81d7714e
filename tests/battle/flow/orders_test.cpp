/*
 * Puts orders to Orders::WhyNot on a small field and compares the reason it gives, where null
 * means that the order is accepted. A table of cases runs first, against a unit that is free to
 * act. The checks after it change that same unit step by step, taking points, adding conditions
 * and at last completing its action. Orders refer to the live unit, so one order can get another
 * answer later, and the steps depend on their sequence.
 */
#include "battle/flow/orders.h"

#include <gtest/gtest.h>

#include "support/sample_battle.h"

using Deed = Order::Deed;
using EnumData::Conditions;
using EnumData::UnitResType;
using Zorvik::UnitSide;

// An opponent's client can send anything.
TEST(Orders, AreRefusedWhenTheUnitCantDoThat) {
    // Skills 5 and 6 have equal rows, so only what the unit has learnt tells them apart.
    const char* const skills =
        "id:int resourceType:int mp:int targetType:int targetArea:int canUseGameMode:text canSerenity:int\n"
        "5 1 10 0 1 1 1\n6 1 10 0 1 1 1\n2000093 1 0 3 0 1 1";
    SampleBattle battle({}, {{"Skills", SampleBattle::Sheet(skills)},
                             {"Items", "id:int\tskillId:int\n2\t5\n"},
                             {"GameModeRules", "id:int\tisItemOn:int\tmultipleHPBase:int\n0\t1\t10000\n"}});
    battle.SetField({"1111111111", "1111111111", "1113111111"});
    UnitData& unit = battle.Add("unit", {0, 0});
    UnitData& enemy = battle.Add("enemy", {3, 0}, UnitSide::ENEMY);
    UnitData& far = battle.Add("far", {9, 0}, UnitSide::ENEMY);
    UnitData& friendly = battle.Add("friend", {1, 1});
    unit.userUnit().AddEventSkill(5);
    // Exactly the mp of skill 5; with 9 the same order is refused further down.
    unit.userUnit().res().Set(UnitResType::MP, 10);
    using Tile = IntVector2;
    struct Case {
        const char* refusal;
        Order order;
    };
    // The enemy at (3,0) is struck from (2,0), one tile away. Of the refused places, (9,2) is on
    // the field but eleven steps from (0,0), (-1,0) is outside it, (3,2) is its only tile 3, and a
    // friend stands on the last.
    const Case cases[] = {
        {nullptr, {.deed = Deed::Go, .unit = unit, .from = Tile(1, 0)}},
        {nullptr, {.deed = Deed::Attack, .unit = unit, .target = &enemy, .from = Tile(2, 0)}},
        {nullptr, {.deed = Deed::Skill, .unit = unit, .target = &enemy, .from = Tile(2, 0), .skillId = 5}},
        {"it isn't the unit's turn", {.deed = Deed::Stay, .unit = enemy}},
        {"the unit can't go there", {.deed = Deed::Stay, .unit = unit, .from = Tile(9, 2)}},
        {"the unit can't go there", {.deed = Deed::Stay, .unit = unit, .from = Tile(-1, 0)}},
        {"the unit can't go there", {.deed = Deed::Stay, .unit = unit, .from = Tile(3, 2)}},
        {"the unit can't go there", {.deed = Deed::Stay, .unit = unit, .from = friendly.gridPos()}},
        {"nobody is there", {.deed = Deed::Attack, .unit = unit}},
        {"the attack doesn't reach it", {.deed = Deed::Attack, .unit = unit, .target = &far}},
        {"the attack doesn't reach it", {.deed = Deed::Attack, .unit = unit, .target = &friendly}},
        {"there is no such skill", {.deed = Deed::Skill, .unit = unit, .target = &enemy, .skillId = -7}},
        {"the unit doesn't know the skill", {.deed = Deed::Skill, .unit = unit, .skillId = 6}},
        {"the unit doesn't know the skill", {.deed = Deed::Skill, .unit = unit, .skillId = 5, .itemId = 1}},
        {"nobody is there", {.deed = Deed::Skill, .unit = unit, .skillId = 5}},
        {"the skill doesn't reach it", {.deed = Deed::Skill, .unit = unit, .target = &far, .skillId = 5}},
        {"the item can't be used now", {.deed = Deed::Item, .unit = unit, .target = &enemy, .itemId = 1}},
    };
    // EXPECT_STREQ takes two null pointers as equal and null as unlike any string, so accepted and
    // refused orders share one loop.
    for (const auto& [refusal, order] : cases) EXPECT_STREQ(Orders::WhyNot(order), refusal);

    constexpr int hurry = ToInt(EnumData::Skills::BUFF13);  // takes hit points
    unit.userUnit().AddEventSkill(hurry);
    const Order hurries{.deed = Deed::Skill, .unit = unit, .target = &unit, .skillId = hurry};
    EXPECT_STREQ(Orders::WhyNot(hurries), nullptr);
    // Kept so that the hit points can be put back, and the refusals further down have other
    // causes.
    const int hp = unit.userUnit().res()[UnitResType::HP];
    unit.userUnit().res().Set(UnitResType::HP, 1);
    EXPECT_STREQ(Orders::WhyNot(hurries), "the unit hasn't the points for the skill");
    unit.userUnit().res().Set(UnitResType::HP, hp);

    const Order& cast = cases[2].order;
    unit.userUnit().res().Set(UnitResType::MP, 9);
    EXPECT_STREQ(Orders::WhyNot(cast), "the unit hasn't the points for the skill");
    // MP is still 9, so the new answer shows that a ban on skills is told before a lack of points.
    unit.AddUnitCondition(0, ToInt(Conditions::NOART_ID), nullptr);
    EXPECT_STREQ(Orders::WhyNot(cast), "the unit is kept from skills");
    // Skill 5 by way of item 2, whose row names it. The order passes although the unit has 9 of
    // the 10 points.
    const Order thrown{
        .deed = Deed::Skill, .unit = unit, .target = &enemy, .from = Tile(2, 0), .skillId = 5, .itemId = 2};
    EXPECT_STREQ(Orders::WhyNot(thrown), nullptr) << "arts are forbidden, not the bag";
    unit.AddUnitCondition(0, ToInt(Conditions::NOITEM_ID), nullptr);
    EXPECT_STRNE(Orders::WhyNot(thrown), nullptr);
    // Comes last, since even the plain move that was accepted as the first case is refused from
    // here on.
    unit.SetCompleteAction(true, EnumData::UnitActionChangeReason::normal);
    EXPECT_STREQ(Orders::WhyNot(cases[0].order), "the unit has acted already");
}
