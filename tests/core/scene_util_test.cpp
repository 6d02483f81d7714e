#include "core/scene_util.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

using engine::Object;

namespace {

struct Host : engine::Component {};

// Root with the children a, which has the child b, and c.
struct SceneUtil : testing::Test {
    TestApplication application;
    Object* root = application.stage().Create("Root");
    Object *a = root->CreateChild("a"), *b = a->CreateChild("b"), *c = root->CreateChild("c");

    std::string Active() const {
        std::string names;
        for (const Object* object : {a, b, c})
            if (object->IsActive()) names += object->name();
        return names;
    }
};

}  // namespace

TEST_F(SceneUtil, FindsByNameAndPath) {
    EXPECT_EQ(Util::GetPath(*b), "Root/a/b");
    EXPECT_EQ(MUtilEngine::Search(*root, "b"), b);
    EXPECT_EQ(MUtilEngine::Search(*root, "Root"), root);
    EXPECT_EQ(MUtilEngine::Search(*a, "c"), nullptr);
    b->Add<Host>();
    EXPECT_EQ(Util::GetSpecificComponent<Host>(root, "a/b"), b->Get<Host>());
    EXPECT_EQ(Util::GetSpecificComponent<Host>(root, "a/x"), nullptr);
    EXPECT_EQ(Util::GetSpecificComponent<Host>(nullptr), nullptr);
}

TEST_F(SceneUtil, SwitchesTreesOnAtOnceOrOneObjectAFrame) {
    MUtilEngine::DeActivate(*root);
    MUtilEngine::Activate(*root);
    EXPECT_EQ(Active(), "abc");
    MUtilEngine::DeActivateAllChildren(*root);
    EXPECT_TRUE(root->IsActive());
    Host* const host = root->Add<Host>();
    host->StartRoutine(MUtilEngine::ActivateWithCoroutine(host));
    for (const char* names : {"a", "ab", "abc", "abc"}) {
        EXPECT_EQ(Active(), names);
        application.Step();
    }
    MUtilEngine::DestroyAllChidren(*root);
    EXPECT_EQ(root->childCount(), 0);
}
