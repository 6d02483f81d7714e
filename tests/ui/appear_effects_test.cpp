/*
 * Runs three appear effects over parts that each hold a sprite, and checks them halfway and at the
 * end. The lambda places a part at (10, 20) and adds the effect last, so the sprite and the
 * position are there when the effect starts. All parts live under one root and move on together
 * with each step.
 */
#include "ui/appear_effects.h"

#include <gtest/gtest.h>

#include "engine/widgets/sprite.h"
#include "support/test_application.h"

TEST(AppearEffects, EndWithThePartInItsFinalState) {
    TestApplication app;
    engine::Object& root = app.MakeUIRoot();
    const auto make = [&](const engine::ComponentClass& effect) {
        engine::Object* const part = root.CreateChild("Part");
        part->Add<engine::Sprite>();
        part->SetLocalPosition({10, 20});
        part->Add(effect);
        return part;
    };
    const engine::Object *const portrait = make(engine::ComponentClass::Of<AppearAdviserEffect>()),
                                *const text = make(engine::ComponentClass::Of<AppearAdviserTextEffect>()),
                                *const panel =
                                    make(engine::ComponentClass::Of<AppearUnitPromotionPanelEffect>());
    app.Step(20);  // 0.4 seconds
    EXPECT_EQ(text->localScale().x, 1);
    EXPECT_LT(text->localScale().y, 0.5f) << "the text unfolds from a line";
    EXPECT_LT(portrait->Get<engine::Sprite>()->alpha(), 1);
    app.Step(20);
    // The portrait ends at x 462 instead of its starting 10, while y stays 20.
    EXPECT_EQ(portrait->localPosition(), (engine::Vec3{462, 20, 0}));
    for (const engine::Object* const part : {portrait, text, panel}) {
        EXPECT_EQ(part->localScale(), (engine::Vec2{1, 1}));
        EXPECT_EQ(part->Get<engine::Sprite>()->alpha(), 1);
        // Sprite and effect make two components, so a size of 1 means that just the sprite is
        // left.
        EXPECT_EQ(part->components().size(), 1u) << "the effect has removed itself";
    }
}
