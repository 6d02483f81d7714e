/*
 * Drives objects and components through creation, activation, moving, copying, messages and
 * destruction, and compares the hooks that ran with an expected text. Hooks append to one string
 * shared by the whole file, and Heard returns it and empties it. Tests therefore call Heard to
 * drop output they don't compare, or it would turn up in the next comparison. Creating and
 * enabling take effect during the call itself, while starting, updating and a plain Destroy wait
 * for the next step of the application.
 */
#include "engine/objects/object.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/objects/template.h"
#include "support/content_folder.h"
#include "support/test_application.h"

using namespace engine;

namespace {

std::string heard;  // events of the probes below, in order

class Probe : public Component {
public:
    static void Describe(ComponentClass& type) {
        type.Field("text", &Probe::text);
        type.Field("friend", &Probe::other);
        type.Operation("Say", &Probe::Say);
    }
    void OnCreated() override { Tell("created"); }
    void OnEnabled() override { Tell("enabled"); }
    void OnStarted() override { Tell("started"); }
    void OnUpdate() override { Tell("update"); }
    void OnDisabled() override { Tell("disabled"); }
    // A reference made from this must still resolve here: the component counts as alive until its
    // last hook has returned.
    void OnDestroyed() override { Tell(Ref<Probe>(this) ? "destroyed" : "destroyed too early"); }
    void Say(std::string what) { Tell(what); }

    std::string text;
    Ref<Probe> other;

private:
    void Tell(std::string_view what) { heard += text + ":" + std::string(what) + " "; }
};
COMPONENT(Probe)

std::string Heard() { return std::exchange(heard, {}); }

}  // namespace

TEST(Object, RunsHooksInOrder) {
    TestApplication app;
    Object* const object = app.stage().Create("a");
    // On an inactive object Add runs no hooks, which leaves time to set the text that the created
    // hook will print.
    object->SetActive(false);
    Probe* const probe = object->Add<Probe>();
    probe->text = "a";
    app.Step();
    EXPECT_EQ(Heard(), "");
    object->SetActive(true);
    EXPECT_EQ(Heard(), "a:created a:enabled ");
    app.Step();
    EXPECT_EQ(Heard(), "a:started a:update ");
    probe->SetEnabled(false);
    app.Step();
    EXPECT_EQ(Heard(), "a:disabled ");
    // Enabling again repeats neither created nor started. The next step goes straight to update.
    probe->SetEnabled(true);
    EXPECT_EQ(Heard(), "a:enabled ");

    const Ref<Object> ref = object;
    // Destroy only marks the object. It still gets the update of the coming frame before it is
    // disabled and destroyed.
    object->Destroy();
    EXPECT_TRUE(ref) << "lives until the end of the frame";
    app.Step();
    EXPECT_EQ(Heard(), "a:update a:disabled a:destroyed ");
    EXPECT_FALSE(ref);
}

TEST(Object, StartsInTheOrderOfCreation) {
    TestApplication app;
    const auto make = [&](const char* name, bool active) {
        Object* const object = app.stage().Create(name);
        // Activity is set before the component is added, so the late probe stays uncreated until
        // its object is shown.
        object->SetActive(active);
        object->Add<Probe>()->text = name;
        return object;
    };
    Object* const late = make("late", false);
    make("first", true);
    late->SetActive(true);
    make("last", true);
    // Drops the created and enabled entries. Those of active objects came before their text was
    // set and carry no name.
    Heard();
    // The late object was made first but woke up second, and waking decides the order. All three
    // start before the first of them updates.
    app.Step();
    EXPECT_EQ(Heard(), "first:started late:started last:started first:update late:update last:update ");
    app.stage().DestroyAll();
    Heard();
}

TEST(Object, BaseClassesHaveHooksOfTheirOwn) {
    struct Base : Component {
        void OnAlive(bool alive) override { heard += alive ? "alive " : "gone "; }
        void OnAwake(bool awake) override { heard += awake ? "awake " : "asleep "; }
    };
    struct Derived : Base {
        void OnCreated() override { heard += "created "; }
        void OnEnabled() override { heard += "enabled "; }
        void OnDisabled() override { heard += "disabled "; }
        void OnDestroyed() override { heard += "destroyed "; }
    };
    TestApplication app;
    // Hooks of the base class wrap those of the derived one: alive and awake come before created
    // and enabled, asleep and gone after disabled and destroyed.
    app.stage().Create("a")->Add<Derived>()->DestroyNow();
    EXPECT_EQ(Heard(), "alive created awake enabled disabled asleep destroyed gone ");
}

TEST(Object, KeepsItsPlaceWhenItMovesToAnotherParent) {
    TestApplication app;
    Object* const parent = app.stage().Create("parent");
    parent->SetLocalPosition({10, 20});
    parent->SetLocalScale({2, 2});
    parent->SetLocalRotation(90);
    Object* const child = app.stage().Create("child");
    child->SetLocalPosition({10, 26});
    // The world position is kept and the local one derived from it: the offset (0, 6) turned back
    // by 90 degrees is (6, 0), and divided by the scale 2 it is (3, 0).
    child->SetParent(parent);
    EXPECT_NEAR(child->localPosition().x, 3, 1e-5);
    EXPECT_NEAR(child->localPosition().y, 0, 1e-5);
    EXPECT_NEAR(child->position().y, 26, 1e-5);
    // The local position stays at (3, 0), so the child follows its parent: scaled and turned it is
    // (0, 6) from the new origin.
    parent->SetLocalPosition({0, 0});
    EXPECT_NEAR(child->position().y, 6, 1e-5);
    // A parent under its own child would close a loop in the tree, so the call throws.
    EXPECT_THROW(parent->SetParent(child), std::logic_error);
}

TEST(Object, IsBuiltFromATemplateAndCopied) {
    TestApplication app;
    // Text inside an element fills the text field just as the attribute does, and a reference is
    // written as the path to an object that has the wanted component.
    auto original = app.templates().Read(R"(
        <object name="Popup" position="5,6" tag="Unit">
            <Probe friend="Bg/inner">one</Probe>
            <object name="Bg" active="false"><object name="inner"><Probe text="two"/></object></object>
        </object>)",
                                         "test");
    ASSERT_TRUE(original);
    EXPECT_EQ(Heard(), "") << "nothing runs on a template";

    // The second probe stays silent because its object lies under the inactive Bg.
    Object* const copy = app.stage().Instantiate(*original);
    EXPECT_EQ(Heard(), "one:created one:enabled ");
    EXPECT_EQ(copy->name(), "Popup(Clone)");
    EXPECT_EQ(copy->position().y, 6);
    // The template itself carries the same tag but is no part of the stage, so the copy is the one
    // match.
    EXPECT_EQ(app.stage().FindByTag("Unit"), std::vector{copy});
    Object* const inner = copy->Find("Bg/inner");
    EXPECT_EQ(copy->Get<Probe>()->other, inner->Get<Probe>()) << "references stay within the copy";
    EXPECT_FALSE(inner->IsActive());
    EXPECT_TRUE(copy->Send("Say", std::string("hello")));
    EXPECT_FALSE(copy->Send("Shout"));
    EXPECT_EQ(Heard(), "one:hello ");

    copy->SetActive(false);
    Heard();
    // A live object can serve as the original too, and its inactive state is copied with it, so no
    // hook runs.
    EXPECT_FALSE(app.stage().Instantiate(*copy)->IsActive()) << "as active as the original";
    EXPECT_EQ(Heard(), "");

    LogCapture log;
    EXPECT_FALSE(app.templates().Read("<object", "broken"));
    // An unknown element, a path that leads nowhere and an unknown attribute cost a warning
    // apiece, but the template is still built. Broken markup gives no template.
    EXPECT_TRUE(
        app.templates().Read(R"(<object><Nothing/><Probe friend="nowhere" colour="red"/></object>)", "odd"));
    EXPECT_EQ(log.Count(LogLevel::warning), 3);
    copy->DestroyNow();
    Heard();
}

TEST(Object, TemplatesThatWouldFillAllMemoryAreRefused) {
    const ContentFolder content{{"a.xml", "<object/>"},
                                {"b.xml", "<object><use template=\"a\"/><use template=\"a\"/></object>"}};
    std::string nested, wide = "<object>";
    for (int i = 0; i < 10'000; ++i) nested += "<object>";
    for (int i = 0; i < 10'000; ++i) nested += "</object>";
    // A use of b stands for three objects, so this short text would grow to 180,001 of them. A
    // limit on the length of the text would not catch that.
    for (int i = 0; i < 60'000; ++i) wide += "<use template=\"b\"/>";
    TestApplication app{content};
    // Shows that uses within uses are fine in themselves, so the refusals below come from depth
    // and size.
    EXPECT_TRUE(app.templates().Read("<use template=\"b\"/>", "small"));
    LogCapture log;
    EXPECT_FALSE(app.templates().Read(nested, "nested"));
    EXPECT_FALSE(app.templates().Read(wide + "</object>", "wide"));
    EXPECT_EQ(log.Count(LogLevel::error), 2);
}

TEST(Object, SendingReachesAllThatOfferTheOperationWhateverItDoes) {
    class Leaving : public Component {
    public:
        static void Describe(ComponentClass& type) { type.Operation("Say", &Leaving::Say); }
        // The component removes itself in the middle of the send, which must not make the loop
        // skip b or c.
        void Say(std::string) { DestroyNow(); }
    };
    TestApplication app;
    Object* const object = app.stage().Create("a");
    object->Add<Leaving>();
    for (const char* name : {"b", "c"}) object->Add<Probe>()->text = name;
    Heard();
    EXPECT_TRUE(object->Send("Say", std::string("hello")));
    EXPECT_EQ(Heard(), "b:hello c:hello ");
    app.stage().DestroyAll();
    Heard();
}

TEST(Object, IsDestroyedOnceHoweverOftenItsHooksAskForIt) {
    struct Insistent : Component {
        void OnDisabled() override { heard += "disabled "; }
        // Asks for destruction again by three routes, on the component, its object and the root,
        // while that destruction is already running. Without a guard this would recurse or run the
        // hook twice.
        void OnDestroyed() override {
            heard += "destroyed ";
            DestroyNow();
            object().DestroyNow();
            object().top()->Destroy();
        }
    };
    TestApplication app;
    Object* const parent = app.stage().Create("parent");
    const Ref<Insistent> child = app.stage().Create("child", parent)->Add<Insistent>();
    parent->DestroyNow();
    EXPECT_EQ(Heard(), "disabled destroyed ");
    EXPECT_FALSE(child);
    // The memory is still there until the step below, but a new reference to a destroyed object
    // comes out empty.
    EXPECT_FALSE(Ref<Object>(parent)) << "nobody takes up what is gone";
    app.Step();
}

// Lists of what is shown, touched or filmed go by these hooks.
TEST(Object, WhateverWakesUpInATreeThatIsDestroyedFallsAsleep) {
    // Static because the member functions of a local class cannot use the automatic variables of
    // the function around it.
    static std::set<const Component*> awake;
    struct Sleeper : Component {
        void OnAwake(bool is) override {
            if (is)
                awake.insert(this);
            else
                awake.erase(this);
        }
    };
    struct Stubborn : Sleeper {
        // Works against being switched off: it shows its hidden child and then its own object
        // again, from within the hook.
        void OnDisabled() override {
            if (Object* const hidden = object().Find("hidden")) hidden->SetActive(true);
            object().SetActive(false);
            object().SetActive(true);
        }
        // Adds a component and a child to an object that is already being destroyed. Whatever
        // wakes up through this has to fall asleep again, or the set would keep a dangling
        // pointer.
        void OnDestroyed() override {
            object().Add<Stubborn>();
            object().CreateChild("child")->Add<Sleeper>();
        }
    };
    TestApplication app;
    Object* const parent = app.stage().Create("parent");
    Object* const stubborn = app.stage().Create("stubborn", parent);
    stubborn->Add<Stubborn>();
    Object* const hidden = stubborn->CreateChild("hidden");
    hidden->SetActive(false);
    hidden->Add<Sleeper>();
    // The hook undoes this call, so both the stubborn component and the sleeper on the hidden
    // object end up awake.
    stubborn->SetActive(false);
    EXPECT_EQ(awake.size(), 2u) << "its own hook has shown it again";
    parent->DestroyNow();
    EXPECT_TRUE(awake.empty());

    // What is gone stays in memory until the end of the frame, where plain pointers still reach it.
    Object* const late = app.stage().Create("late");
    const Ref<Sleeper> lost = late->Add<Sleeper>();
    parent->SetActive(false);
    parent->SetActive(true);
    // Calls on a destroyed object are harmless but wake nothing, so the sleeper on the late object
    // stays the one entry in the set.
    parent->CreateChild("child")->Add<Sleeper>();
    EXPECT_EQ(awake, std::set<const Component*>{lost});
    late->SetParent(parent);
    EXPECT_FALSE(lost) << "goes with its new parent";
    EXPECT_TRUE(awake.empty());
    app.Step();
}

TEST(Object, AFailingHookEndsOnlyItself) {
    struct Failing : Component {
        void OnCreated() override { throw std::runtime_error("expected"); }
        void OnStarted() override { heard += "started"; }
    };
    TestApplication app;
    LogCapture log;
    app.stage().Create("a")->Add<Failing>();
    // The component starts although its created hook threw: the exception is logged and the
    // component stays in use.
    app.Step();
    EXPECT_TRUE(log.Has("expected"));
    EXPECT_EQ(Heard(), "started");
}
