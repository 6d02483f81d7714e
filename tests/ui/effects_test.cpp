/*
 * Checks that effects are reused from a pool and that a harvest picks its effect by the amount,
 * separately for food and silver.
 */
#include "ui/effects.h"

#include <gtest/gtest.h>

#include "core/looks/game_object_pool.h"
#include "engine/objects/stage.h"
#include "support/content_folder.h"
#include "support/test_application.h"
#include "ui/ui_components.h"

using EnumData::GoodsType;

TEST(Effects, ComeFromAPoolOfTheirTemplate) {
    const ContentFolder content{{"Prefabs/EffectPrefabs/Hit.xml"}};
    TestApplication app{content};
    engine::Object* const unit = app.stage().Create("unit");
    engine::Object* const hit = Util::ShowEffect("hits", "Hit", unit, {1, 2});
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->parent(), unit);
    EXPECT_EQ(hit->localPosition(), engine::Vec3(1, 2));
    GameObjectPool::instance().DisposeObject(hit);
    // Getting the same pointer back proves that the disposed object was taken again and no second
    // one was made.
    EXPECT_EQ(Util::ShowEffect("hits", "Hit", unit, {}), hit);
    EXPECT_FALSE(Util::ShowEffect("none", "None", unit, {}));
}

TEST(Effects, AHarvestShowsOnTheGoodsByItsSize) {
    TestApplication app;
    engine::Object* const bar = app.stage().Create("TopGoodsInfo");
    const auto iconOf = [&](std::string_view goods) {
        return app.stage().Create("Icon", app.stage().Create("Goods", app.stage().Create(goods, bar)));
    };
    const engine::Object &food = *iconOf("FoodsUI"), &silver = *iconOf("SilverUI");
    // Has to pass without a bar and must leave nothing behind, or the child counts below would be
    // higher.
    Util::ShowHarvestAll(100, 3000);  // no bar of goods is known yet
    UIComponents::instance().Register(*bar);
    Util::ShowHarvestAll(100, 3000);
    // An amount of 0 adds no effect, so food keeps its single child from the call before. The
    // sizes differ by goods: 100 food gives Food2, while 100 silver gives Coin1 and 3000 gives
    // Coin3.
    Util::ShowHarvestAll(0, 100);
    ASSERT_EQ(food.childCount(), 1);
    EXPECT_EQ(food.Child(0)->name(), "Fx_WorldResource_Food2(Clone)");
    ASSERT_EQ(silver.childCount(), 2);
    EXPECT_EQ(silver.Child(0)->name(), "Fx_WorldResource_Coin3(Clone)");
    EXPECT_EQ(silver.Child(1)->name(), "Fx_WorldResource_Coin1(Clone)");
    // The bar has no place for this kind of goods, so nothing is made.
    EXPECT_FALSE(Util::InstantiateOnTopGoods(bar, GoodsType::Exploit));
    app.Step(100);
    EXPECT_EQ(food.childCount() + silver.childCount(), 0) << "the effects are over";
}
