/*
 * Plays the hit effects of six skills at once, each on a figure of its own, and follows them by
 * counting the figures' children. One child must be there after the first step and none after the
 * second, with a picture saved in between.
 */
#include "battle/show/magic_effects.h"

#include <gtest/gtest.h>

#include "core/looks/game_object_pool.h"
#include "engine/objects/stage.h"
#include "engine/objects/template.h"
#include "support/sample_battle.h"
#include "support/still_figure.h"

// Each of these templates is shown by skills of the sample game.
TEST(MagicEffects, AreSeenWhereTheyStrikeAndGoBackToTheirPool) {
    // The ids here must match the loop's list below, since each effect is looked up by skill id.
    SampleBattle battle({},
                        {{"Skills", Heroes::Sheet("id:int fxPrefab:text\n2000001 Fx_Skill_Fire_hit\n"
                                                  "2000006 Fx_Skill_Water_hit\n2000011 Fx_Skill_Wind_hit\n"
                                                  "2000016 Fx_Skill_Common_hit\n2000024 Fx_Skill_Curse_hit\n"
                                                  "2000040 Fx_Skill_Heal_hit")}});
    engine::Stage& stage = battle.app.stage();
    const auto make = [&](const std::string& xml) {
        return stage.Instantiate(*battle.app.templates().Read(xml, "test"));
    };
    make(R"(<object name="Main Camera" tag="MainCamera"><Camera size="1.5"/></object>)");
    // Steps of 2 from -5 to 5, times 0.4, spread the six figures evenly from -2 to 2, centred on
    // zero.
    int x = -5;
    std::vector<engine::Object*> figures;
    for (const int skillId : {2000001, 2000006, 2000011, 2000016, 2000024, 2000040}) {
        UnitData& unit = battle.Add("unit", {2, 2});
        engine::Object* const figure = make(
            R"(<object name="Unit"><SpriteRenderer sprite="TextureAtlas/UI/Base:white" sortingLayer="Character" color="405060FF"/></object>)");
        figure->SetLocalPosition({static_cast<float>(x) * 0.4f, 0});
        x += 2;
        // Set before the next line, which starts the routine through it.
        unit.figure = figure->Add<StillFigure>();
        unit.figure->StartRoutine(MagicEffects::ShowNormal(skillId, &unit, &unit));
        figures.push_back(figure);
    }
    battle.app.Step(18);
    // The figure's template has no children, so the one counted is the effect.
    for (const engine::Object* const figure : figures) EXPECT_EQ(figure->childCount(), 1);
    battle.app.SavePicture("magic_effects");
    battle.app.Step(150);
    for (const engine::Object* const figure : figures) EXPECT_EQ(figure->childCount(), 0);
}
