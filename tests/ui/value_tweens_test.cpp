/*
 * Checks animations that lead a gauge, a number or a scrolled list to a new value over several
 * steps. Each test starts one through a static function, steps the application part of the way and
 * then past the end, and compares what is shown with the exact target.
 */
#include "ui/value_tweens.h"

#include <gmock/gmock.h>

#include "support/test_application.h"

using testing::ElementsAre;

namespace {

struct ValueTweens : testing::Test {
    template <class T>
    T& Make(std::string_view name) {
        return *app.stage().Create(name)->Add<T>();
    }
    TestApplication app;
    // Declared after app because Make creates the label on its stage, and members are built in the
    // order of their declaration.
    UILabelLocalized& label = Make<UILabelLocalized>("label");
};

}  // namespace

TEST_F(ValueTweens, AGaugeGoesThroughItsMovesInTurn) {
    auto& slider = Make<engine::Slider>("slider");
    // Each move is a start, an end and a whole: from 30 to 100 of 100, then from 0 to 40 of 120.
    // The last has a whole of 0 and no share to show, so the label and slider keep the state of
    // the second.
    GaugeAnimation::StartAnimation(&slider, &label, {{30, 100, 100}, {0, 40, 120}, {80, 50, 0}});
    app.Step(8);
    EXPECT_GT(slider.value(), 0.7f);
    app.Step(5);
    EXPECT_LT(slider.value(), 0.2f);
    EXPECT_TRUE(GaugeAnimation::isPlaying(slider));
    app.Step(25);
    EXPECT_FALSE(GaugeAnimation::isPlaying(slider));
    EXPECT_EQ(label.text(), "40/120") << "without a whole nothing is shown";
    EXPECT_FLOAT_EQ(slider.value(), 40 / 120.0f);
    // A missing slider has to be accepted without a crash.
    GaugeAnimation::StartAnimation(nullptr, &label, {{1, 2, 3}});
}

TEST_F(ValueTweens, NumbersEndOnTheirValue) {
    auto& bar = Make<engine::Sprite>("bar");
    GaugeScaleTween::Apply(&bar, &label, 20, 50, 200, 0.5f);
    app.Step(10);
    // Begun while the first tween still runs, and has to take its place: the bar ends at 100 / 200
    // = 0.5, not at 50 / 200.
    GaugeScaleTween::Apply(&bar, &label, 20, 100, 200, 0.5f);
    app.Step(30);
    EXPECT_FLOAT_EQ(bar.fillAmount, 0.5f);
    EXPECT_EQ(label.text(), "100");
    NumberLabelTween::Apply(&label, 0, 12345, 0.2f);
    app.Step(3);
    EXPECT_NE(label.text(), "12,345");
    app.Step(12);
    EXPECT_EQ(label.text(), "12,345");
}

TEST_F(ValueTweens, AScrolledListKeepsItsWindow) {
    auto& list = Make<engine::ScrollView>("list");
    ScrollViewMoveTween::Apply(list, {0, 120}, 0.5f);
    EXPECT_TRUE(ScrollViewMoveTween::isPlaying(list));
    app.Step(30);
    EXPECT_FALSE(ScrollViewMoveTween::isPlaying(list));
    EXPECT_FLOAT_EQ(list.object().localPosition().y, 120);
    // The clip moves against the list by the same amount, 120 - 120 = 0, so the visible window
    // stays where it was while the content moves.
    EXPECT_FLOAT_EQ(list.panel().clipOffset.y, -120);
}
