/*
 * Checks how objects and their components are found by path, and that a missing object gives null
 * instead of an error.
 */
#include "core/scene_util.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

using engine::Object;

TEST(SceneUtil, FindsByPath) {
    struct Host : engine::Component {};
    TestApplication app;
    Object* const root = app.stage().Create("Root");
    Object* const leaf = root->CreateChild("a")->CreateChild("b");
    Host* const host = leaf->Add<Host>();
    EXPECT_EQ(Util::GetPath(*leaf), "Root/a/b");
    // The path starts below the given object, so Root isn't part of it, unlike in GetPath.
    EXPECT_EQ(Util::GetSpecificComponent<Host>(root, "a/b"), host);
    EXPECT_EQ(Util::GetSpecificComponent<Host>(leaf), host);
    EXPECT_EQ(Util::GetSpecificComponent<Host>(root, "a/x"), nullptr);
    EXPECT_EQ(Util::GetSpecificComponent<Host>(nullptr), nullptr);
    Extensions::DeleteChild(*root);
    // The children are gone from the parent at once, without a step.
    EXPECT_EQ(root->childCount(), 0);
}
