/*
 * Raises onPassiveGiven by hand and counts the children that RelationEffects hangs on the unit's
 * figure. Of passives that come together one effect is shown, and a kind that has come once does
 * not show again. An effect for an inactive unit waits until the unit is active.
 */
#include "battle/show/relation_effects.h"

#include <gtest/gtest.h>

#include "engine/drawing/particle_system.h"
#include "engine/objects/stage.h"
#include "engine/objects/template.h"
#include "support/sample_battle.h"
#include "support/still_figure.h"

TEST(RelationEffects, ShowsTheBestOfWhatComesAtOnceAndEachKindOnce) {
    SampleBattle battle;
    UnitData& unit = battle.Add("unit", {2, 2});
    engine::Stage& stage = battle.app.stage();
    const auto make = [&](const char* xml) {
        return stage.Instantiate(*battle.app.templates().Read(xml, "test"));
    };
    make(R"(<object name="Main Camera" tag="MainCamera"><Camera size="1"/></object>)");
    make(R"(<object name="Effects"><RelationEffects/></object>)");
    engine::Object* const figure = make(
        R"(<object name="Unit"><SpriteRenderer sprite="TextureAtlas/UI/Base:white" sortingLayer="Character" color="405060FF"/></object>)");
    unit.figure = figure->Add<StillFigure>();
    battle.app.Step();

    using Trigger = UnitRelationMan::Trigger;
    const auto give = [&](Trigger trigger, bool isBuff) {
        UnitRelationMan::instance().onPassiveGiven.Raise(unit, trigger, isBuff);
    };
    give(Trigger::Adjacent, false);
    give(Trigger::GoToBattle, true);
    battle.app.Step(30);
    // Only the buff is shown, although the other event was raised before it.
    ASSERT_EQ(figure->childCount(), 1);
    EXPECT_TRUE(figure->Child(0)->name().starts_with("Effect_Relation_Buff"));
    battle.app.SavePicture("relation_effects");
    battle.app.Step(150);
    EXPECT_EQ(figure->childCount(), 0) << "the effect is over";
    // This kind was never seen, as the buff was preferred, yet it is spent too.
    give(Trigger::Adjacent, false);
    give(Trigger::GoToBattle, true);
    battle.app.Step(30);
    EXPECT_EQ(figure->childCount(), 0) << "each effect shows only once";
    unit.SetActive(false);
    // This trigger has not been used before, so only the inactive unit can hold it back.
    give(Trigger::Retreat, false);
    battle.app.Step(30);
    EXPECT_EQ(figure->childCount(), 0) << "nobody would see it yet";
    unit.SetActive(true);
    battle.app.Step(30);
    EXPECT_EQ(figure->childCount(), 1);
}
