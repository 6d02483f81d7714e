/*
 * Checks small, independent widgets, each in its own application: a button that repeats, a
 * quantity slider, a timer, a button cover, a text field limit, picture animations and a localized
 * label. Most tests drive a widget frame by frame with Step or by taps and typing, and then read
 * the value, text, sprite or pixels that result. The numbers of steps are part of what is tested,
 * since holding, flickering and animating depend on the time that has passed. The slider is taken
 * from the store's prefab, so it is tested together with the text field and the trade button next
 * to it.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/graphics.h"
#include "engine/objects/template.h"
#include "engine/widgets/sprite.h"
#include "engine/widgets/text_input.h"
#include "support/test_application.h"
#include "ui/construction.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/buttons/pressable_button.h"
#include "ui/widgets/quantity_slider.h"
#include "ui/widgets/remain_timer_effect.h"

TEST(PressableButton, RepeatsFasterTheLongerItIsHeld) {
    TestApplication app;
    PressableButton* const button = app.stage().Create("plus")->Add<PressableButton>();
    std::vector<int> steps;
    button->OnPressedLogic = [&](int step) { steps.push_back(step); };
    // The button is pressed once and never let go; the steps that follow are one long hold, so
    // their numbers add up: 20, 50, 100 and 160.
    button->OnPress(true);
    app.Step(20);
    EXPECT_THAT(steps, testing::IsEmpty()) << "a tap is no hold";
    app.Step(30);
    // Within 30 further steps the logic runs six or seven times, each time by 1. The range allows
    // for a call that falls on either side of the last frame.
    EXPECT_THAT(steps, testing::AllOf(testing::SizeIs(testing::AllOf(testing::Ge(6), testing::Le(7))),
                                      testing::Each(1)));
    app.Step(50);
    // Only the latest call is looked at, since the step size grows with the time held. The sizes
    // checked are powers of two: 1, 4, 8 and, after a very long hold, 1 << 20, which is 1,048,576.
    EXPECT_EQ(steps.back(), 4);
    app.Step(60);
    EXPECT_EQ(steps.back(), 8);
    app.Step(60, 1);
    EXPECT_EQ(steps.back(), 1 << 20);
    // Switching the object off ends the press too, although OnPress(false) is never called.
    // Otherwise the button would go on repeating when it is shown again.
    button->object().SetActive(false);
    EXPECT_FALSE(button->pressing());
}

TEST(QuantitySlider, TakesATypedNumberWhenTheFieldIsLeft) {
    TestApplication app;
    app.MakeUIRoot();
    auto* const slider = Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/StoreDetail"))
                             ->GetInChildren<QuantitySlider>();
    slider->Set({.min = 1, .max = 99, .value = 1});
    const std::string detail = "UI Root/Detail/";
    app.Tap(detail + "Slider/Number");
    app.Type("37");
    int traded = 0;
    // The handler reads the slider at the moment of the click. Getting 37 means that the tap takes
    // the focus from the field, and its number is accepted, before the click is handled.
    Util::ReplaceButtonClick(&app.Get(detail + "Trade"), [&] { traded = slider->value(); });
    app.Tap(detail + "Trade");
    EXPECT_EQ(traded, 37);
    app.Tap(detail + "Slider/Number");
    // Typing replaces the old number rather than adding to it, and leaving the field comes before
    // the plus: 5 is taken over first, then raised to 6.
    app.Type("5");
    app.Tap(detail + "Slider/BtnControl/Btn_plus");
    EXPECT_EQ(slider->value(), 6);
    app.Tap(detail + "Slider/Number");
    app.Tap(detail + "Trade");
    EXPECT_EQ(traded, 6) << "a field that was only tapped keeps its number";

    // With dragMax the thumb's track ends at 50 although max is 99, so a drag far to the right
    // stops there. The plus button goes by max and can pass it.
    slider->Set({.min = 1, .max = 99, .value = 1, .dragMax = 50});
    app.Drag(detail + "Slider/SliderControl/Thumb", {400, 0});
    EXPECT_EQ(slider->value(), 50);
    app.Tap(detail + "Slider/BtnControl/Btn_plus");
    EXPECT_EQ(slider->value(), 51) << "what lies beyond is reached by steps";
}

TEST(RemainTimerEffect, TellsOnceThatTheTimeIsUp) {
    TestApplication app;
    engine::Object* const object = app.stage().Create("timer");
    // The label stands on the same object as the timer, which writes its text and colour there.
    auto* const label = object->Add<UILabelLocalized>();
    auto* const timer = object->Add<RemainTimerEffect>();
    int told = 0;
    timer->OnTimeUp = [&] { ++told; };
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds. The label shows only minutes and seconds,
    // and the hour is dropped, not turned into 62 minutes.
    timer->UpdateTime(3725);
    EXPECT_EQ(label->text(), "02:05");
    app.Step(10);
    EXPECT_EQ(label->color(), engine::Color());
    timer->UpdateTime(59);
    app.Step(10);
    EXPECT_LT(label->color().g, 1) << "the last minute flickers";
    // Time below zero is shown as 00:00. The second call is still past the end and must not tell
    // again.
    timer->UpdateTime(-1);
    timer->UpdateTime(-1);
    EXPECT_EQ(label->text(), "00:00");
    EXPECT_EQ(told, 1);
}

TEST(ButtonDim, CoversAButtonOnce) {
    TestApplication app;
    engine::Object* const button = app.stage().Create("button");
    // Taking away a cover that isn't there must do no harm, and adding a second one must leave a
    // single child.
    ButtonDim::RemoveFrom(button);
    ButtonDim::AddTo(button);
    ButtonDim::AddTo(button);
    EXPECT_EQ(button->childCount(), 1);
    // Toggling hides the cover but keeps it as a child, so Child(0) is still there to be asked.
    ButtonDim::Toggle(button, false);
    EXPECT_FALSE(button->Child(0)->IsActive());
}

TEST(InputMaxLine, CutsWhatIsPasted) {
    TestApplication app;
    engine::Object* const field = app.stage().Adopt(app.templates().Read(
        R"(<object name="field"><TextInput isMultiLine="true" change="OnTextChanged"/><InputMaxLine/></object>)",
        "test"));
    auto* const input = field->Get<engine::TextInput>();
    // Without a limit in the template the field keeps three lines. The break after the third line
    // is cut as well, while "1\n2\n" stays whole, because its last line is merely empty.
    for (const auto& [typed, kept] :
         {std::pair("1\n2\n3\n4\n5", "1\n2\n3"), std::pair("1\n2\n", "1\n2\n"), std::pair("one", "one")}) {
        input->SetValue(typed);
        EXPECT_EQ(input->value(), kept);
    }
}

TEST(ImageMasking, ShowsFramesInTurn) {
    TestApplication app;
    engine::Object* const picture = app.stage().Adopt(app.templates().Read(
        R"(<object><Sprite sprite="a"/><ImageMasking FPS="10" loop="false" frames="a|b|c"/></object>)",
        "test"));
    std::string shown;
    // At 10 pictures a second each one lasts six steps, or three looks. The first look comes after
    // two steps, so "a" is seen only twice, and "c" stays because the animation doesn't loop.
    for (int i = 0; i < 12; ++i) {
        app.Step(2);
        shown += picture->Get<engine::Sprite>()->sprite();
    }
    EXPECT_EQ(shown, "aabbbccccccc");
}

TEST(AnimateTiledTexture, ShowsItsGridOnceFromTheUpperLeft) {
    TestApplication app;
    engine::Object* const picture = app.stage().Adopt(app.templates().Read(
        R"(<object><TextureView/><AnimateTiledTexture Columns="2" Rows="2" FramesPerSecond="10"/></object>)",
        "test"));
    const auto* const view = picture->Get<engine::TextureView>();
    std::vector<engine::Vec2> shown;
    // Notes a place only when it differs from the last one, until the view switches itself off
    // after the final cell. The limit of nine ends the loop if the animation starts over, and the
    // list would then be too long.
    for (; view->IsEnabled() && shown.size() < 9; app.Step())
        if (const engine::Vec2 place{view->part.x, view->part.y}; shown.empty() || shown.back() != place)
            shown.push_back(place);
    // Places are measured from the lower left, so the upper row has y = 0.5 and comes first.
    EXPECT_THAT(shown, testing::ElementsAre(engine::Vec2{0, 0.5f}, engine::Vec2{0.5f, 0.5f},
                                            engine::Vec2{0, 0}, engine::Vec2{0.5f, 0}));
}

TEST(UITextureMaterialAnimation, APictureAppearsByAndBy) {
    TestApplication app;
    app.stage().Create("Camera")->Add<engine::Camera>()->designSize = {1280, 720};
    engine::Object* const picture = app.stage().Adopt(app.templates().Read(
        R"(<object><UITextureMaterialAnimation size="1280,720" mask="TextureAtlas/UI/Ink" Rows="3" FPS="12" loop="false"/></object>)",
        "test"));
    // A single white pixel is stretched over the whole screen, so each white pixel in the taken
    // picture is one that the mask has already uncovered.
    picture->Get<engine::TextureView>()->SetTexture(
        std::make_shared<engine::Texture>(engine::Pixels(1, 1, {255, 255, 255})));
    const auto seen = [&app] {
        return std::ranges::count(app.graphics().TakePicture().data, engine::Rgba());
    };
    EXPECT_EQ(seen(), 0);
    app.Step(25);
    // Partway through, more than a tenth of the 921,600 pixels must show, but not all of them.
    const auto half = seen();
    EXPECT_GT(half, 1280 * 720 / 10);
    EXPECT_LT(half, 1280 * 720);
    app.Step(30);
    EXPECT_EQ(seen(), 1280 * 720);
    picture->SetActive(false);
    picture->SetActive(true);
    EXPECT_EQ(seen(), 0) << "the picture appears anew whenever it is shown";
}

TEST(UILabelLocalized, CopiesShowTheSameText) {
    TestApplication app;
    auto* const label = app.stage().Create("label")->Add<UILabelLocalized>();
    // The copy has to carry over both the filled-in pattern, "7. 검", and the text appended to it.
    label->SetContext({"{0}. {1}", 7, "검"});
    label->Append("!");
    EXPECT_EQ(app.stage().Instantiate(label->object())->Get<UILabelLocalized>()->text(), "7. 검!");
}
