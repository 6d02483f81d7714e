/*
 * Checks when an effect hanging on a unit goes away as the unit changes its animation clip: at any
 * change, at clips with a given name, or in the turn of a given side. The fixture builds a unit
 * with three clips, and Bears plays some of them and tells whether the effect still hangs there.
 * The turn comes from the global runningBattle, which the tests set themselves.
 */
#include "core/looks/change_anim_clip_destroy_effect.h"

#include <gtest/gtest.h>

#include "core/battle/running_battle.h"
#include "core/looks/game_object_pool.h"
#include "engine/objects/template.h"
#include "support/test_application.h"

using namespace engine;
using Zorvik::UnitSide;

namespace {

struct EffectTest : testing::Test {
    EffectTest() {
        animator.SetLibrary(&library);
        for (const char* name : {"idle", "unit_attack_02", "walk"}) {
            auto& clip = *library.clips.emplace_back(std::make_shared<kit2dSpriteAnimationClip>());
            clip.name = name;
            clip.frames.resize(2);
        }
    }
    // The battle is shared by all tests, so the turn set in one must not reach the next.
    ~EffectTest() { runningBattle = {}; }

    // Whether the effect is still there after the unit has played these clips.
    bool Bears(Object& effect, std::initializer_list<std::string_view> clips) {
        // The effect may be destroyed during the steps, and a Ref then turns false where the plain
        // reference would dangle. The parent is compared too, because a pooled effect lives on
        // elsewhere.
        const Ref<Object> ref = &effect;
        for (const std::string_view clip : clips) {
            animator.Play(clip);
            app.Step();
        }
        return ref && ref->parent() == &unit;
    }

    TestApplication app;
    Object& unit = *app.stage().Create("unit");
    // The comma operator puts the renderer on the unit before the animation.
    kit2dSpriteAnimation& library = *(unit.Add<SpriteRenderer>(), unit.Add<kit2dSpriteAnimation>());
    kit2dSpriteAnimator& animator = *unit.Add<kit2dSpriteAnimator>();
};

}  // namespace

TEST_F(EffectTest, GoesWhenTheUnitChangesItsClip) {
    Object& any = *unit.CreateChild("any");
    any.Add<ChangeAnimClipDestroyEffect>();
    Object& named = *unit.CreateChild("named");
    // Part of a name is enough: "attack" matches unit_attack_02, but not walk.
    named.Add<ChangeAnimClipDestroyEffect>()->m_changeClipNames = {"attack"};
    Object& enemys = *unit.AddChild(app.templates().Read(
        R"(<object><ChangeAnimClipDestroyEffect m_changeUnitSide="ENEMY"/></object>)", "test"));
    runningBattle.currentTurnOwner = UnitSide::OWN;

    const Ref<Object> first = &any;
    // All three effects hang on the same unit, so this change to walk also removes the first one.
    // The third stays, as it isn't the enemy's turn.
    EXPECT_TRUE(Bears(named, {"idle", "walk"}));
    EXPECT_FALSE(first);
    EXPECT_FALSE(Bears(named, {"unit_attack_02"}));
    EXPECT_TRUE(Bears(enemys, {"walk"}));
    runningBattle.currentTurnOwner = UnitSide::ENEMY;
    EXPECT_FALSE(Bears(enemys, {"unit_attack_02"}));
}

TEST_F(EffectTest, StartsAfreshFromItsPool) {
    Object prefab("effect");
    prefab.Add<ChangeAnimClipDestroyEffect>();
    GameObjectPool& pool = GameObjectPool::instance();
    pool.MakePool("effect", &prefab, true, 1);
    // The second round begins with another clip than the first ended with. The effect must survive
    // that, so a reused one may not remember the clip of its last use.
    for (const auto& clips : {std::pair{"idle", "walk"}, {"unit_attack_02", "idle"}}) {
        Object& effect = *pool.GetObject("effect");
        effect.SetParent(&unit, false);
        EXPECT_TRUE(Bears(effect, {clips.first}));
        EXPECT_FALSE(Bears(effect, {clips.second}));
        // A pooled effect goes back under the pool's parent and isn't destroyed.
        EXPECT_EQ(effect.parent(), &pool.parentTrans());
    }
}
