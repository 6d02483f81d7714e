/*
 * Checks the easing curves and the tweens that carry values, positions, scales, rotations and
 * colours over time. A tween starts in a later step, not in the call that creates it, then reports
 * a value per step of 0.02 seconds and ends on its exact target. Tweens are counted, paused and
 * stopped by object, kind or name. Callbacks write to a string that the fixture clears.
 */
#include "engine/objects/tween.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

using namespace engine;

namespace {

std::string heard;

std::string Heard() { return std::exchange(heard, {}); }

// Tweens reach this class through what Describe registers: its field named color is what colour
// tweens change, and Show can be called by name. The other methods are given by address.
class Bar : public Component {
public:
    static void Describe(ComponentClass& type) {
        type.Field("color", &Bar::color);
        type.Operation("Show", &Bar::Show);
    }
    void Show(int value) { heard += std::to_string(value) + " "; }
    void ShowExactly(float value) { exact.push_back(value); }
    void Begin() { heard += "begin "; }
    void End() { heard += "end "; }
    void Paint(const Color& value) { color = value; }

    std::vector<float> exact;
    Color color;
};

class Panel : public Component {
public:
    static void Describe(ComponentClass& type) { type.Field("alpha", &Panel::alpha); }
    float alpha = 1;
};

class TweenTest : public testing::Test {
protected:
    TweenTest() { heard.clear(); }
    TestApplication app;
    Object& object = *app.stage().Create("object");
    Bar& bar = *object.Add<Bar>();
};

}  // namespace

TEST(Ease, BeginsAtZeroEndsAtOneAndIsFoundByName) {
    // Relies on the values of the enum running from 0 without gaps, with punch as the last.
    for (int number = 0; number <= static_cast<int>(EaseType::punch); ++number) {
        const auto type = static_cast<EaseType>(number);
        EXPECT_NEAR(Ease(type, 0), 0, 1e-3) << number;
        EXPECT_NEAR(Ease(type, 1), 1, 1e-3) << number;
    }
    // The quadratic curves are easy to check by hand: 0.25 squared is 0.0625, 1 - 0.75 squared is
    // 0.4375, and 2 * 0.0625 is 0.125. The back curve dips below zero first. Upper and lower case
    // are mixed because names are found regardless of it.
    const std::pair<const char*, float> atAQuarter[] = {
        {"easeInQuad", 0.0625f},        {"easeOutQuad", 0.4375f},        {"easeInOutQuad", 0.125f},
        {"easeOutExpo", 0.823223f},     {"easeInOutCirc", 0.0669873f},   {"EASEOUTBOUNCE", 0.472656f},
        {"easeInBack", -0.0641366f},    {"easeInOutElastic", 0.011969f}, {"linear", 0.25f},
        {"easeinoutsine", 0.14644661f},
    };
    for (const auto& [name, share] : atAQuarter) {
        ASSERT_TRUE(FindEaseType(name)) << name;
        EXPECT_NEAR(Ease(*FindEaseType(name), 0.25f), share, 1e-4) << name;
    }
    EXPECT_EQ(FindEaseType("punch"), EaseType::punch);
    EXPECT_FALSE(FindEaseType("easeIn"));
}

TEST_F(TweenTest, TellsItsStartItsValuesAndItsEnd) {
    object.Add<Bar>();  // an operation given by name reaches both bars, one given by address only its own
    // Four steps at 0, 0.02, 0.04 and 0.06 seconds give 0, 33.3, 66.7 and 100. They are cut to
    // whole numbers and heard twice because there are two bars.
    Tween::ValueTo(
        object, 0, 100,
        {.time = 0.06f, .onStart = {&bar, &Bar::Begin}, .onUpdate = "Show", .onComplete = {&bar, &Bar::End}});
    app.Step(10);
    EXPECT_EQ(Heard(), "begin 0 0 33 33 66 66 100 100 end ");

    // Even with no duration a tween reports both its first and its last value, in two steps.
    Tween::ValueTo(object, 1.f, 2.f, {.time = 0, .onUpdate = {&bar, &Bar::ShowExactly}});
    // A number cannot be carried over to a vector, so no tween is made.
    Tween::ValueTo(object, 1.f, Vec3(), {.onUpdate = {&bar, &Bar::ShowExactly}});
    EXPECT_EQ(Tween::Count(object), 1) << "a tween needs two values of one kind";
    app.Step(2);
    EXPECT_EQ(bar.exact, (std::vector<float>{1, 2}));
    EXPECT_EQ(Tween::Count(), 0);

    Tween::ValueTo(object, Color{0, 0, 0, 1}, Color{1, 0, 0, 1},
                   {.time = 0, .onUpdate = {&bar, &Bar::Paint}});
    Tween::ValueTo(
        object, Vec2{1, 2}, Vec2{3, 4},
        {.time = 0, .onUpdate = {&bar, [](Vec2 value) { heard += std::to_string(int(value.y)) + " "; }}});
    app.Step(2);
    EXPECT_EQ(bar.color.r, 1);
    EXPECT_EQ(Heard(), "2 4 ");
}

TEST_F(TweenTest, WaitsInGameTimeAndRunsInTheTimeAsked) {
    app.time().scale = 0.5f;
    // The delay of 0.1 seconds counts game time, which takes 10 steps at half speed. Once begun,
    // the tween needs 5 steps of real time and ends although the scale is then 0.
    Tween::ValueTo(object, 0, 1,
                   {.time = 0.1f, .delay = 0.1f, .ignoreTimeScale = true, .onStart = {&bar, &Bar::Begin}});
    app.Step(9);
    EXPECT_EQ(Heard(), "");
    app.Step(3);
    EXPECT_EQ(Heard(), "begin ");
    app.time().scale = 0;
    app.Step(7);
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TweenTest, LoopsThereAndBack) {
    Tween::MoveTo(object, Vec3(4, 0, 2),
                  {.time = 0.04f,
                   .easeType = EaseType::linear,
                   .loopType = LoopType::pingPong,
                   .onStart = {&bar, &Bar::Begin},
                   .onComplete = {&bar, &Bar::End}});
    std::vector<float> places;
    for (int i = 0; i < 6; ++i) {
        app.Step();
        places.push_back(object.position().x);
    }
    // A leg takes three steps: 0, 2, 4 on the way out and 4, 2, 0 on the way back. Both turning
    // points appear twice, since a new leg begins with a frame at its first value and reports its
    // own start and end.
    EXPECT_EQ(places, (std::vector<float>{0, 2, 4, 4, 2, 0}));
    EXPECT_EQ(Heard(), "begin end begin end ");
    Tween::Pause(object);
    app.Step(3);
    EXPECT_EQ(object.position().x, 0);
    EXPECT_EQ(Tween::Count({object, "MOVE"}), 1);
    Tween::Resume(object);
    // The first step after the pause begins a new leg at 0, and the second is halfway.
    app.Step(2);
    EXPECT_EQ(object.position().x, 2);
}

TEST_F(TweenTest, ScalesTurnsAndMovesAlong) {
    object.SetLocalRotation(90);
    // With the object turned by 90 degrees its own x axis points along y in the world.
    Tween::MoveBy(object, {10, 0, 0}, {.time = 0.04f});
    Tween::ScaleTo(object, {3, 2}, {.time = 0.04f});
    app.Step(5);
    EXPECT_EQ(object.localScale(), Vec2(3, 2));
    EXPECT_NEAR(object.position().y, 10, 1e-4) << "the object moves along its own axes";
    Tween::RotateTo(object, 45, {.time = 0.04f});
    app.Step(5);
    EXPECT_EQ(object.localRotation(), 45);
}

TEST_F(TweenTest, EndsSilentlyWithItsObject) {
    Object& other = *app.stage().Create("other");
    // Both callbacks go to bar, which is not destroyed, so the silence below comes from how the
    // tweens ended and not from a lost target.
    Tween::ValueTo(object, 0, 1, {.onComplete = {&bar, &Bar::End}});
    Tween::ValueTo(other, 0, 1, {.onComplete = {&bar, &Bar::End}});
    object.SetActive(false);
    other.Destroy();
    app.Step();
    EXPECT_EQ(Tween::Count(), 1);
    object.SetActive(true);
    // 60 steps are 1.2 seconds. No tween is left after them, and neither has called End.
    app.Step(60);
    EXPECT_EQ(Tween::Count(), 0);
    EXPECT_EQ(Heard(), "");
}

TEST_F(TweenTest, TakesThePlaceOfItsKind) {
    // Value tweens run side by side on one object, while a second move replaces the first, even
    // under another name.
    Tween::ValueTo(object, 0, 1, {.name = "Glow_1"});
    Tween::ValueTo(object, 0, 1, {.name = "glow_2"});
    Tween::MoveTo(object, Vec2{10, 0});
    app.Step(2);
    Tween::MoveTo(object, Vec2{0, 10}, {.name = "way"});
    EXPECT_EQ(Tween::Count({object, "move"}), 2) << "the old tween lasts until the new one starts";
    app.Step(2);
    EXPECT_EQ(Tween::Count({object, "move"}), 1);
    // Counting accepts the beginning of a name and ignores case, so glow finds Glow_1 and glow_2.
    EXPECT_EQ(Tween::CountByName(object, "glow"), 2);
    Tween::StopByName(object, "glow_2");
    // Stopping needs the whole name, so this call ends nothing. Glow_1 and way are left.
    Tween::StopByName(object, "glow");
    EXPECT_EQ(Tween::CountByName(object, ""), 2);
    // The object is not below top, so its tween of that name is out of reach and keeps running.
    Tween::StopByName(*app.stage().Create("top"), "way", true);
    EXPECT_EQ(Tween::CountByName(object, "way"), 1);
}

TEST_F(TweenTest, SurvivesChangesInItsCallbacks) {
    Object& victim = *app.stage().Create("victim");
    // The calls stop their own tween, start another, remove the object of the next one, or fail.
    Tween::ValueTo(object, 0, 1, {.onUpdate = {&bar, [&] {
                                                   Tween::Stop(object);
                                                   Tween::ValueTo(object, 7, 7,
                                                                  {.time = 0, .onUpdate = "Show"});
                                                   victim.DestroyNow();
                                                   throw std::runtime_error("expected");
                                               }}});
    // The victim is gone before this tween gets its turn, so begin is never heard.
    Tween::MoveTo(victim, Vec2{1, 1}, {.onStart = {&bar, &Bar::Begin}});
    LogCapture log;
    app.Step(5);
    EXPECT_EQ(Heard(), "7 7 ");
    EXPECT_EQ(log.Count(LogLevel::error), 1);
    EXPECT_EQ(Tween::Count(), 0);
}

TEST_F(TweenTest, PaintsWhateverHasAColourAndFadesPanelsAsAWhole) {
    Object& child = *object.CreateChild("child");
    child.Add<Bar>()->color = {0, 0, 0, 0.5f};
    child.SetActive(false);
    Tween::ColorTo(object, Color{1, 0, 0, 1}, {.time = 0.04f});
    // Halfway through, bar has gone from white to (1, 0.5, 0.5, 1). The child is painted from its
    // own colour, alpha 0.5 to 0.75, although it is inactive.
    app.Step(2);
    EXPECT_EQ(bar.color, (Color{1, 0.5f, 0.5f, 1}));
    EXPECT_EQ(child.Get<Bar>()->color, (Color{0.5f, 0, 0, 0.75f}));
    app.Step(1);
    EXPECT_EQ(child.Get<Bar>()->color, (Color{1, 0, 0, 1}));

    Object& frame = *app.stage().Create("frame");
    object.SetParent(&frame);
    Panel& panel = *object.Add<Panel>();
    // The tween goes down from the frame until it meets a panel. It fades the panel and the colour
    // on the same object but leaves the children below alone, or they would be faded twice.
    Tween::AlphaTo(frame, 0, {.time = 0});
    app.Step(2);
    EXPECT_EQ(panel.alpha, 0);
    EXPECT_EQ(bar.color.a, 0);
    EXPECT_EQ(child.Get<Bar>()->color.a, 1) << "the panel fades its children without changing their colours";
}

TEST_F(TweenTest, ShakesAroundItsPlace) {
    Object& parent = *app.stage().Create("parent");
    parent.SetLocalPosition({100, 0});
    object.SetParent(&parent, false);
    object.SetLocalPosition({5, 5, 1});
    // Distances are measured in local space: the object rests at 5 there but at 105 in the world.
    Tween::ShakePosition(object, {2, 0, 0}, {.time = 0.2f, .isLocal = true});
    float widest = 0;
    while (Tween::Count()) {
        app.Step();
        widest = std::max(widest, std::abs(object.localPosition().x - 5));
        EXPECT_EQ(object.localPosition().y, 5);
    }
    EXPECT_GT(widest, 0);
    EXPECT_LE(widest, 2);
    // Exact equality: the shake ends by restoring the old place, with no remainder from its random
    // offsets.
    EXPECT_EQ(object.localPosition(), Vec3(5, 5, 1));
}
