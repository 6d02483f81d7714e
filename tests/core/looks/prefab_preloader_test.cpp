/*
 * Checks that the preload step of a scene reports how much is left to load, so the scene can wait
 * until it returns 0.
 */
#include "core/looks/prefab_preloader.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/zorvik_load_indicator.h"
#include "engine/objects/template.h"
#include "support/test_application.h"

TEST(PrefabPreloader, LetsTheSceneWaitForWhatItNeedsAtOnce) {
    TestApplication app;
    const auto preload = [] { return Steps<SceneStep>::Run(SceneStep::preload); };
    EXPECT_EQ(preload(), 0) << "the scene has nothing to load";
    app.stage().Adopt(
        app.templates().Read(
            R"(<object name="Preloader"><PrefabPreloader atOnce="Prefabs/UI/Text|Prefabs/UI/Row|Nothing"/></object>)",
            "test"),
        nullptr);
    std::vector<int> left;
    do left.push_back(preload());
    while (left.back() > 0 && left.size() < 9);
    EXPECT_THAT(left, testing::ElementsAre(2, 1, 0));
}
