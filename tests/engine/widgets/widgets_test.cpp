/*
 * Builds widgets from small XML templates and works them by taps, drags and keys as a player
 * would. Widgets holds the application and a UI root; Show turns a template into objects below
 * that root and takes a step, and Get finds a component by its path. Screen stands for the game's
 * own code: templates name its operations, and its counters tell whether and how they were called.
 * TypingInto adds a form with a text field for the tests of typing.
 */
#include <gmock/gmock.h>

#include "engine/drawing/camera.h"
#include "engine/objects/template.h"
#include "engine/widgets/button.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_input.h"
#include "engine/widgets/toggle.h"
#include "engine/widgets/ui_root.h"
#include "support/test_application.h"

using namespace engine;

namespace {

// Shared by all screens, so that a copy's call is counted too. A test has to set it to 0 before it
// counts.
int closed = 0;

// Something that a template's widgets can call.
class Screen : public Component {
public:
    // Under these names the templates reach the methods, as in click="Close" or change="OnChange".
    static void Describe(ComponentClass& type) {
        type.Operation("Close", &Screen::Close);
        type.Operation("OnChange", &Screen::OnChange);
    }
    // Adds 1 for a button's click and 100 for a call from elsewhere, so the sum tells which of
    // them it was.
    void Close() { closed += Button::current() ? 1 : 100; }
    void OnChange() { ++changes; }
    int changes = 0;
};
COMPONENT(Screen)

struct Widgets : testing::Test {
    Widgets() { app.stage().Create("UI Root")->Add<UIRoot>(); }
    Object& Show(std::string_view xml) {
        const auto tree = app.templates().Read(xml, "test");
        Object* const shown = app.stage().Instantiate(*tree, &app.Get("UI Root"));
        // Gives the object the template's own name, because the tests find it by paths such as
        // "Popup/yes".
        shown->SetName(tree->name());
        app.Step();
        return *shown;
    }
    template <class T>
    T& Get(std::string_view path) {
        // Path and component must exist, as the pointer is followed without a check.
        return *app.Get(path).Get<T>();
    }
    TestApplication app;
};

}  // namespace

TEST_F(Widgets, AButtonCallsWhatItsTemplateNamesAndWhatCodeAdds) {
    Show(R"(<object name="Popup"><Screen/>
        <object name="yes"><Sprite sprite="none" color="FF0000"/><Button click="Close" disabledColor="808080" disabledSprite="grey"/></object>
    </object>)");
    Button& button = Get<Button>("Popup/yes");
    int code = 0;
    button.clicked.Add([&] { ++code; });
    closed = 0;
    app.Tap("Popup/yes");
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(code, 1);
    // The current button is known just while its click is being handled.
    EXPECT_FALSE(Button::current());

    // A copy calls its own screen, without what code has added.
    Object* const copy = app.stage().Instantiate(app.Get("Popup"), &app.Get("UI Root"));
    copy->Find("yes")->Get<Button>()->Click();
    EXPECT_EQ(closed, 2);
    EXPECT_EQ(code, 1);
    // The copy lies at the same place as its model and could take the taps that follow.
    copy->DestroyNow();

    EXPECT_EQ(button.target()->color(), Color(1, 0, 0)) << "a button without a normal colour keeps its own";
    button.SetEnabled(false);
    EXPECT_EQ(button.state(), Button::State::disabled);
    // 80 is 128 of 255, which is 0.502.
    EXPECT_NEAR(button.target()->color().r, 0.5, 0.01);
    EXPECT_EQ(Get<Sprite>("Popup/yes").sprite(), "grey");
    app.Tap("Popup/yes");
    EXPECT_EQ(closed, 2);
    // Disabled while its object is hidden, the button must still show that state when it comes
    // back.
    button.SetEnabled(true);
    button.object().SetActive(false);
    button.SetEnabled(false);
    button.object().SetActive(true);
    EXPECT_EQ(button.state(), Button::State::disabled) << "a hidden button can be disabled";
    button.SetEnabled(true);
    // Clear also removes the call that the template named: the enabled button no longer reaches
    // Close.
    button.clicked.Clear();
    app.Tap("Popup/yes");
    EXPECT_EQ(closed, 2);
}

TEST_F(Widgets, OneToggleOfAGroupIsOn) {
    Show(R"(<object name="Tabs"><Panel/><Screen/>
        <object name="a" position="-200,0"><Widget/><Toggle group="tab" value="true" mark="on" change="OnChange"/><object name="on"/></object>
        <object name="b" position="200,0"><Widget/><Toggle group="tab" mark="on"/><object name="on"/></object>
    </object>)");
    Toggle &a = Get<Toggle>("Tabs/a"), &b = Get<Toggle>("Tabs/b");
    EXPECT_FALSE(app.Get("Tabs/b").Find("on")->IsActive());
    app.Tap("Tabs/b");
    EXPECT_TRUE(!a.value() && b.value());
    EXPECT_TRUE(app.Get("Tabs/b").Find("on")->IsActive());
    // A tap can't switch off the one that is on, or the group would be left without a choice.
    app.Tap("Tabs/b");
    EXPECT_TRUE(b.value()) << "one toggle of the group stays on";
    b.SetValue(false);
    EXPECT_FALSE(b.value()) << "code may switch the last toggle off";
    // Just the first toggle names a handler, and it changed once, when the other took over. Its
    // value from the template counts as no change.
    EXPECT_EQ(Get<Screen>("Tabs").changes, 1);
}

TEST_F(Widgets, ASliderTellsRealChangesOnly) {
    Show(R"(<object name="Volume"><Screen/>
        <object name="bar"><Widget size="400,40"/><Slider thumb="thumb" change="OnChange"/><object name="thumb"><Widget size="20,20"/></object></object>
    </object>)");
    Slider& slider = Get<Slider>("Volume/bar");
    Screen& screen = Get<Screen>("Volume");
    slider.SetValue(0.5f);
    slider.SetValue(0.5f);
    // Setting the same value again is not told.
    EXPECT_EQ(screen.changes, 1);
    EXPECT_EQ(app.Get("Volume/bar/thumb").localPosition().x, 0);
    app.Drag("Volume/bar", {100, 0});
    // From the middle, 100 of the bar's 400 add a quarter to 0.5.
    EXPECT_NEAR(slider.value(), 0.75, 0.001);
    slider.SetSteps(5);
    // Counted after SetSteps, which may itself move the value onto a step.
    const int before = screen.changes;
    slider.SetValue(0.8f);
    // Five steps are 0, 0.25, 0.5, 0.75 and 1, so 0.8 goes to 0.75, where the slider already
    // stands. Values beyond the range end at its edge, as the 7 below shows.
    EXPECT_EQ(slider.value(), 0.75f);
    EXPECT_EQ(screen.changes, before);
    slider.SetValue(7);
    EXPECT_EQ(slider.value(), 1);
}

TEST_F(Widgets, FadingReachesAllThatHangsInIt) {
    Object& popup = Show(R"(<object name="Popup"><Panel alpha="0.5"/>
        <object name="Bg"><Widget alpha="0.5"/><object name="text"><Widget/></object></object></object>)");
    Widget& text = Get<Widget>("Popup/Bg/text");
    // The alphas on the way up are multiplied: 0.5 of the panel, 0.5 of "Bg" and 1 of the text. No
    // step is needed for a change to show.
    EXPECT_EQ(text.shownAlpha(), 0.25f);
    popup.Get<Panel>()->alpha = 1;
    EXPECT_EQ(text.shownAlpha(), 0.5f);
    text.object().SetParent(&popup);
    EXPECT_EQ(text.shownAlpha(), 1);
}

TEST_F(Widgets, AScrollViewMovesContentAndWindow) {
    std::string rows;
    for (int i = 0; i < 10; ++i)
        rows += "<object name=\"" + std::to_string(i) + R"("><Widget size="300,100"/><Button/></object>)";
    Show(R"(<object name="List" position="0,50"><Panel clips="true" viewSize="300,400"/><ScrollView/>
        <object name="Grid" position="0,150"><Grid cellSize="300,100" perLine="1"/>)" +
         rows + "</object></object>");
    ScrollView& list = Get<ScrollView>("List");
    // The first row's middle is at 150, so the rows reach from 200 down to 200 - 10 * 100.
    EXPECT_EQ(list.bounds(), Rect(-150, -800, 300, 1000));
    int clicks = 0;
    Get<Button>("List/Grid/1").clicked.Add([&] { ++clicks; });

    app.Drag("List/Grid/1", {0, 100}, 20);
    EXPECT_GT(list.object().localPosition().y, 100);
    // The list starts at 50, and the clip offset undoes whatever it has moved since then.
    EXPECT_EQ(list.object().localPosition().y - 50, -list.panel().clipOffset.y) << "the window stands still";
    EXPECT_EQ(clicks, 0) << "a drag is no click";
    app.Step(200);
    const float rest = list.object().localPosition().y;
    app.Step(5);
    EXPECT_EQ(list.object().localPosition().y, rest) << "the list comes to rest";

    list.MoveBy({0, 5000});
    EXPECT_TRUE(list.RestrictWithinBounds(true));
    // 600 of the 1000 lie outside the window of 400, and the list began at 50.
    EXPECT_EQ(list.object().localPosition().y, 650) << "the last row stops at the lower edge";
    list.ResetPosition();
    EXPECT_EQ(list.object().localPosition().y, 50);
    app.Drag("List/Grid/1", {0, -200});
    // Pulled beyond its first row, the list follows the finger for now and returns once it is let
    // go.
    EXPECT_LT(list.object().localPosition().y, 0);
    app.Step(100);
    EXPECT_NEAR(list.object().localPosition().y, 50, 0.01) << "springs back";
    app.Tap("List/Grid/1");
    EXPECT_EQ(clicks, 1);

    // Content that fits isn't dragged, and the press stays a click.
    for (int i = 2; i < 10; ++i) app.Get("List/Grid").Find(std::to_string(i))->SetActive(false);
    // Two rows of 100 remain in a window of 400, so there is nothing to scroll.
    app.Drag("List/Grid/1", {0, 30});
    EXPECT_EQ(clicks, 2);
    EXPECT_NEAR(list.object().localPosition().y, 50, 0.01);
}

TEST_F(Widgets, TablesFollowTheSizesOfTheirCells) {
    Show(R"(<object name="Table"><Table columns="2" padding="5,5"/>
        <object name="a"><Widget size="100,20"/></object><object name="b"><Widget size="50,60" pivot="0,1"/></object>
        <object name="hidden" active="false"><Widget/></object><object name="c"><Widget size="40,40"/></object></object>)");
    // With padding on both sides the first column is 110 wide and the first row 70 high, after "a"
    // and "b". The middle of "a" is at 5 + 50 and 5 + 10 from the corner.
    EXPECT_EQ(app.Get("Table/a").localPosition(), Vec3(55, -15));
    // Its pivot is the upper left corner, so just the padding is added to the column's 110.
    EXPECT_EQ(app.Get("Table/b").localPosition(), Vec3(115, -5));
    // The hidden object takes no cell, so "c" begins the second row: 70 + 5 + 20 down.
    EXPECT_EQ(app.Get("Table/c").localPosition(), Vec3(25, -95));
}

// The members build on one another in this order: the form first, then its input, then the label's
// text. The text is held by reference and so follows what is shown.
struct TypingInto : Widgets {
    Object& form = Show(R"(<object name="Form"><Screen/><object name="name"><Widget size="300,60"/>
            <TextInput placeholder="이름" characterLimit="6" change="OnChange" submit="Close"/>
            <object name="text" position="-140,0"><Label size="280,40" pivot="0,0.5"/></object></object></object>)");
    TextInput& input = Get<TextInput>("Form/name");
    const std::string& shown = input.label()->text();
};

TEST_F(TypingInto, GoesToTheSelectedField) {
    EXPECT_EQ(shown, "이름");
    app.Type("x");
    EXPECT_EQ(input.value(), "");
    app.Tap("Form/name");
    EXPECT_TRUE(input.IsSelected());
    EXPECT_TRUE(app.input().textArea) << "the keyboard is open";
    app.Type("abc");
    // The caret goes between b and c, so Backspace takes the b and the syllables land between a
    // and c.
    app.PressKey(Key::LeftArrow);
    app.PressKey(Key::Backspace);
    app.Type("가나다라");
    // Six letters but 14 bytes in UTF-8: the limit counts letters.
    EXPECT_EQ(input.value(), "a가나다라c") << "the text is cut to six letters";
    closed = 0;
    app.PressKey(Key::Return);
    // 100 and not 1, since Return submits without a button being clicked.
    EXPECT_EQ(closed, 100);
    // A tap beside the field takes the selection away, and later typing goes nowhere.
    app.Tap(Vec2{10, 10});
    EXPECT_FALSE(app.input().textArea);
    app.Type("x");
    EXPECT_EQ(input.value(), "a가나다라c");
}

TEST_F(TypingInto, HasItsCaretWhereTheFirstLetterWillStand) {
    input.SetPlaceholder("");
    // An empty label has no letter to measure, yet its caret must not jump when the first one
    // comes.
    const Vec2 beforeTyping = input.label()->CaretAt(0);
    input.SetValue("a");
    EXPECT_EQ(input.label()->CaretAt(0), beforeTyping);
}

TEST_F(TypingInto, ShowsASyllableWhileItIsComposed) {
    input.SetSelected(true);
    app.Type("ab");
    app.PressKey(Key::LeftArrow);
    app.input().PushComposition("ㅎ", 1);
    app.Step();
    // The unfinished syllable is shown at the caret but isn't part of the value until it is
    // completed.
    EXPECT_EQ(shown, "aㅎb");
    EXPECT_EQ(input.value(), "ab");
    app.Compose({"하", "한"});
    EXPECT_EQ(input.value(), "a한b");
    EXPECT_EQ(shown, "a한b");

    // Typing has been counted already, so the tests below compare with this number.
    const int changes = Get<Screen>("Form").changes;
    input.SetValue("a한b");
    EXPECT_EQ(Get<Screen>("Form").changes, changes);
    input.SetValue("[FF0000]긴 이름");
    // The limit of six also cuts what code sets, here in the middle of a colour tag, which stays
    // plain text.
    EXPECT_EQ(input.value(), "[FF000");
    EXPECT_EQ(shown, "[FF000") << "no markup";
    EXPECT_EQ(Get<Screen>("Form").changes, changes + 1);
}

TEST_F(Widgets, AnchorsFollowTheScreenAndTheirFrame) {
    Show(R"(<object name="Hud">
        <object name="gold"><Anchor at="1,1" offset="-20,-10"/><Widget size="100,40" pivot="1,1"/></object>
        <object name="bar"><Anchor min="0,0" max="1,0" margin="8,0,8,0"/><Sprite size="10,60" pivot="0,0"/>
            <object name="text"><Anchor margin="4,2,4,2"/><Label/></object></object>
        <object name="land"><Anchor covers="1280,900"/></object></object>)");
    // The screen is 1280 x 720 around its middle: 640 - 20 and 360 - 10.
    EXPECT_EQ(app.Get("Hud/gold").position().xy(), Vec2(620, 350));
    // Stretched from edge to edge less 8 on both sides. Both anchors are at height 0, so the
    // height of 60 stays.
    EXPECT_EQ(Get<Widget>("Hud/bar").size(), Vec2(1264, 60));
    // The label follows its frame, not the screen: 1264 - 8 and 60 - 4.
    EXPECT_EQ(Get<Widget>("Hud/bar/text").size(), Vec2(1256, 56));
    app.graphics().SetResolution(1440, 720);
    app.Step();
    EXPECT_EQ(app.Get("Hud/gold").position().xy(), Vec2(700, 350)) << "the screen of a longer phone";
    EXPECT_EQ(Get<Widget>("Hud/bar/text").size(), Vec2(1416, 56));
    app.graphics().SetResolution(960, 720);
    app.Step();
    // 960 x 720 is shown as 1280 x 960, so the upper edge is at 480.
    EXPECT_EQ(app.Get("Hud/gold").position().xy(), Vec2(620, 470))
        << "a tablet's screen is as wide, and higher";
    // The width already fits 1280, the height needs 960 instead of 900; the larger of the two
    // scales counts.
    EXPECT_FLOAT_EQ(app.Get("Hud/land").localScale().y, 960 / 900.0f) << "the picture is never too small";
}

// The camera of the land doesn't draw a notice that hangs above all screens.
TEST_F(Widgets, OnlyTheCameraOfTheirRootSeesThem) {
    const Camera& land = *app.stage().Create("Main Camera")->Add<Camera>();
    Object& overlay = *app.stage().Create("Overlay");
    // The layer is set before the root is added, and the camera that comes with the root sees just
    // this one of the two.
    overlay.SetLayer("Overlay");
    const Camera& above = *overlay.Add<UIRoot>()->camera();
    EXPECT_TRUE(above.Sees("Overlay"));
    EXPECT_FALSE(above.Sees("UI"));
    EXPECT_FALSE(land.Sees("Overlay"));
    EXPECT_FALSE(land.Sees("UI"));
    EXPECT_TRUE(land.Sees("Land"));
}
