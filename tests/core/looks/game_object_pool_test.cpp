/*
 * Checks that pooled objects are made from a template, handed out, taken back and reset. Idle
 * objects hang below parentTrans, so its child count shows what a pool has in stock. A pool refers
 * to its template without owning it, and it has to cope with idle objects or templates that are
 * destroyed behind its back.
 */
#include "core/looks/game_object_pool.h"

#include <gtest/gtest.h>

#include "core/scene_util.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/template.h"
#include "support/test_application.h"

using namespace engine;

class GameObjectPoolTest : public testing::Test {
protected:
    TestApplication app;
    // The fixture owns the template and the pools get a bare pointer, so a test can take it away
    // by resetting this.
    std::unique_ptr<Object> hit =
        app.templates().Read(R"(<object name="Hit" position="3,4"><SpriteRenderer/></object>)", "test");
    GameObjectPool& pools = GameObjectPool::instance();
};

TEST_F(GameObjectPoolTest, HandsOutWhatWasGivenBack) {
    pools.MakePool("hit", hit.get(), false, 1);
    pools.MakePool("hit", nullptr, false, 5);  // the pool stands already
    EXPECT_EQ(pools.parentTrans().childCount(), 1);
    EXPECT_FALSE(pools.IsExist("hit", "Unit"));
    EXPECT_FALSE(pools.GetObject("hit", "Unit"));

    Object* const first = pools.GetObject("hit");
    // The pool was filled with one object, so this second request has to make another from the
    // template.
    Object* const second = pools.GetObject("hit");
    EXPECT_EQ(first->name(), "hit");
    EXPECT_NE(first, second);
    first->SetParent(nullptr);
    first->SetName("in use");
    EXPECT_TRUE(first->IsActive());

    EXPECT_TRUE(pools.DisposeObject(first));
    EXPECT_TRUE(pools.DisposeObject(first)) << "giving back twice changes nothing";
    EXPECT_EQ(first->parent(), &pools.parentTrans());
    EXPECT_EQ(first->name(), "hit");
    EXPECT_EQ(pools.GetObject("hit"), first);
    // Had the second DisposeObject queued the object again, this request would return first as
    // well and two users would share one object.
    EXPECT_NE(pools.GetObject("hit"), first);
}

TEST_F(GameObjectPoolTest, SurvivesObjectsThatAreGone) {
    pools.MakePool("hit", hit.get(), false, 1);
    pools.parentTrans().Child(0)->DestroyNow();
    // The idle object was destroyed, so the pool has to pass over it and make a new one.
    EXPECT_TRUE(pools.GetObject("hit"));
    hit.reset();
    EXPECT_FALSE(pools.GetObject("hit")) << "without its template a pool makes nothing";

    const Ref<Object> stranger = app.stage().Create("stranger");
    // An object that comes from no pool is refused and destroyed, which shows after the next step.
    EXPECT_FALSE(pools.DisposeObject(stranger));
    app.Step();
    EXPECT_FALSE(stranger);
}

TEST_F(GameObjectPoolTest, ShowsAnEffectAfresh) {
    pools.MakePool("hit", hit.get(), true, 1);
    Object* const effect = pools.GetObject("hit");
    effect->SetParent(nullptr);
    effect->SetLocalPosition({50, 50});
    effect->SetLocalScale({2, 2});
    effect->Get<SpriteRenderer>()->color.a = 0;
    pools.DisposeObject(effect);
    // The effect is looked at without another GetObject, so the reset can't depend on being handed
    // out. Position 3,4 comes from the template.
    effect->SetParent(nullptr);
    EXPECT_EQ(effect->localPosition(), Vec3(3, 4));
    EXPECT_EQ(effect->localScale(), Vec2(1, 1));
    EXPECT_EQ(effect->Get<SpriteRenderer>()->color.a, 1);
}

TEST_F(GameObjectPoolTest, TakesBackTheChildrenOfAList) {
    pools.MakePool("row", hit.get(), false, 0);
    Object* const list = app.stage().Create("list");
    Object* const row = pools.GetObject("row");
    row->SetParent(list);
    const Ref<Object> stranger = app.stage().Create("stranger", list);
    Extensions::DisposeChild(*list);
    // Both children have left the list at once: the row is back in its pool, and the stranger is
    // gone after the step.
    EXPECT_EQ(list->childCount(), 0);
    EXPECT_EQ(pools.GetObject("row"), row);
    app.Step();
    EXPECT_FALSE(stranger);
}
