/*
 * Checks when singletons are made, found again and destroyed. Clerk asks for itself while it is
 * being made, Porter outlives its scene, and Herald ends with it. Each lives on a tagged object
 * named after its type, and HasInstance looks without making one.
 */
#include "core/singleton.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

using namespace engine;

namespace {

struct Clerk : Singleton<Clerk> {
    void OnCreated() override { instance(); }
};
struct Herald : SceneSingleton<Herald> {};
struct Porter : Singleton<Porter> {};

}  // namespace

TEST(Singleton, IsMadeOnFirstAccessAndOnceOnly) {
    TestApplication app;
    // The name has to match the type's full name, namespace included, or the object isn't taken
    // for a leftover of Porter.
    Object* const leftover = app.stage().Create("(singleton) (anonymous namespace)::Porter");
    leftover->tag = singletonTag;
    Object* const other = app.stage().Create("(singleton) Other");
    other->tag = singletonTag;
    EXPECT_FALSE(Porter::HasInstance());

    Porter& porter = Porter::instance();
    EXPECT_EQ(&porter, &Porter::instance());
    EXPECT_EQ(porter.object().name(), "(singleton) (anonymous namespace)::Porter");
    // The leftover is gone and the object of another singleton stays, although both bear the tag.
    EXPECT_EQ(app.stage().FindByTag(singletonTag), (std::vector{other, &porter.object()}));

    // Destroying the object behind the singleton's back has to clear the stored instance as well,
    // or the next access would reach a dead one.
    porter.object().DestroyNow();
    EXPECT_FALSE(Porter::HasInstance());
    EXPECT_TRUE(Ref<Porter>(&Porter::instance())) << "a singleton that is gone is made anew";
    Porter::DestroyInstance();
    EXPECT_FALSE(Porter::HasInstance())
        << "the instance is gone at once, and its object at the end of the frame";
    // Destroying again without an instance has to do nothing.
    Porter::DestroyInstance();
}

TEST(Singleton, OutlivesItsSceneUnlessItBelongsToIt) {
    TestApplication app;
    const Ref<Porter> porter = &Porter::instance();
    Herald::instance();
    app.stage().Clear();
    EXPECT_TRUE(porter);
    EXPECT_FALSE(Herald::hasInstance());
}

TEST(Singleton, CannotBeReachedWhileItIsBeingMade) {
    TestApplication app;
    LogCapture log;
    // The first access logs the error from OnCreated, but the instance is kept, so the second
    // returns the same one.
    EXPECT_EQ(&Clerk::instance(), &Clerk::instance());
    EXPECT_TRUE(log.Has("recurive creating singleton")) << "the error ends the created hook only";
}
