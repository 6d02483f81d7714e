/*
 * Checks the popup stack: depths, focus, taps outside, the back key, and what popups do to input
 * and battle time. The test popups and panels append their callbacks to one shared string, so a
 * test compares a whole sequence of events at once. The fixture opens popups under a UI root, and
 * the tests then close or destroy them. Depths, input state and battle time are kept in singletons
 * or global functions, so the fixture resets the log and the input state before each test.
 */
#include <gtest/gtest.h>

#include "battle/time_controller.h"
#include "core/back_button.h"
#include "engine/device/collider.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/ui_root.h"
#include "support/test_application.h"
#include "ui/input_state.h"
#include "ui/ui_components.h"
#include "ui/zorvik_ui_modal_popup.h"
#include "ui/zorvik_ui_panel.h"

using Grade = DepthManager::Grade;

namespace {

std::string heard;  // events of the popups, in order

class TestPopup : public ZorvikUIModalPopup {
public:
    void OnFocusOn() override { Hear("on"); }
    void OnFocusOut() override { Hear("out"); }
    // Closes itself when tapped outside. The back key arrives here too, which is why the tests
    // expect "outside" before "close" after Escape.
    void OnTappingOutSide() override {
        Hear("outside");
        ClosePanel();
    }

private:
    void ShowPanelImpl() override { Hear("show"); }
    void ClosePanelImpl() override { Hear("close"); }
    void Hear(std::string_view what) { heard += object().name() + ":" + std::string(what) + " "; }
};

class TestPanel : public ZorvikUIPanel {
    void ShowPanelImpl() override { heard += object().name() + ":show "; }
    void ClosePanelImpl() override { heard += object().name() + ":close "; }
};

// root is created on app's stage, so app has to stay declared before it: members are initialised
// in order of declaration.
class PopupStackTest : public testing::Test {
protected:
    void SetUp() override {
        // The log is a global that outlives the fixture, so events of the preceding test would
        // otherwise be compared in this one.
        heard.clear();
        Util::ClearInputState();
        app.stage().Create("Keys")->Add<BackButtonManager>();
        root->Add<engine::UIRoot>();
        app.Step();
    }

    TestPopup& Open(std::string_view name, Grade grade = Grade::Normal5th) {
        engine::Object* const object = app.stage().Create(name, root);
        object->Add<engine::Panel>();
        auto* const popup = object->Add<TestPopup>();
        // The grade has to be set before ShowPanel, because showing is what places the popup at a
        // depth of its grade.
        popup->DepthGrade = grade;
        popup->ShowPanel();
        return *popup;
    }
    static int DepthOf(const engine::Object& object) { return object.Get<engine::Panel>()->depth(); }

    TestApplication app;
    engine::Object* root = app.stage().Create("UI Root");
};

}  // namespace

TEST_F(PopupStackTest, StacksPopupsOfAGradeAndMovesTheFocus) {
    TestPopup& first = Open("first", Grade::Normal3rd);
    EXPECT_EQ(DepthOf(first.object()), 702);
    EXPECT_EQ(DepthOf(*first.object().Find("popupBG")), 701);
    // A panel inside the popup raises the top of this grade to 705. The next popup must clear it,
    // and with room for a veil below itself, as 701 lies below 702, it lands at 707.
    first.object().CreateChild("inner")->Add<engine::Panel>()->SetDepth(705);

    TestPopup& second = Open("second", Grade::Normal3rd);
    EXPECT_EQ(DepthOf(second.object()), 707);
    TestPopup& other = Open("other", Grade::Normal2nd);
    EXPECT_EQ(DepthOf(other.object()), 802);
    other.ClosePanel();
    second.ClosePanel();
    // "other" is of another grade, so opening it takes no focus from "second". Focus moves within
    // a grade: "first" loses it to "second" and gets it back when "second" closes.
    EXPECT_EQ(heard, "first:show first:out second:show other:show other:close second:close first:on ");
    // Closing destroys the object with a delay: it can still be referred to here, and the Ref
    // turns empty after the next step.
    const engine::Ref<engine::Object> gone = &second.object();
    app.Step();
    EXPECT_FALSE(gone);
}

TEST_F(PopupStackTest, HandlesPopupsThatChangeTheirGradeOrAreDestroyed) {
    TestPopup& moved = Open("moved");
    moved.DepthGrade = Grade::Normal1st;
    // Showing an open popup again moves it to its new grade. Its veil is reused, so it still has
    // one child, and no second "show" is expected to matter since the log is cleared below.
    moved.ShowPanel();
    EXPECT_EQ(DepthOf(moved.object()), 902);
    EXPECT_EQ(moved.object().childCount(), 1) << "the popup has one veil";
    // The grade now differs from the one the popup was placed in. Closing must still take it out
    // of the right stack, or opening "last" in this grade could send it a focus event.
    moved.DepthGrade = Grade::Normal5th;

    engine::Object* const hidden = app.stage().Create("hidden", root);
    hidden->SetActive(false);
    hidden->AddChild(std::make_unique<engine::Object>("asleep"))->Add<TestPopup>()->ShowPanel();
    // The popup vanishes without ClosePanel, under a parent that was inactive from the start. An
    // entry left behind would refer to a destroyed object.
    hidden->DestroyNow();
    heard.clear();
    moved.ClosePanel();
    Open("last");
    EXPECT_EQ(heard, "moved:close last:show ");
}

TEST_F(PopupStackTest, AnswersTapsBesideItAndTheBackKey) {
    Open("first");
    Open("stubborn").IgnoreTappingOutSide = true;
    heard.clear();
    app.Step();
    app.Tap(engine::Vec2{5, 5});
    // The upper popup ignores the tap but also shields the one below, so "first" hears nothing.
    // IgnoreTappingOutSide doesn't hold for the back key, which closes "stubborn" next.
    EXPECT_EQ(heard, "");
    app.PressKey(engine::Key::Escape);
    EXPECT_EQ(heard, "stubborn:outside stubborn:close first:on ");
    heard.clear();
    app.Tap(engine::Vec2{5, 5});
    EXPECT_EQ(heard, "first:outside first:close ");
}

TEST_F(PopupStackTest, ADoubleTapDoesNotCloseWhatItHasOpened) {
    engine::Object* const button = app.stage().Create("button", root);
    button->Add<engine::Widget>()->SetSize({100, 50});
    button->Add<engine::BoxCollider>();
    button->Add<engine::Button>()->clicked.Add([this] { Open("popup"); });
    app.Step();
    // Both taps hit the middle of the screen, where the button lies. The second comes too soon
    // after the popup opened to count as a tap outside, and it doesn't reach the button again
    // either.
    for (int i = 0; i < 2; ++i) app.Tap(engine::Vec2{640, 360});
    EXPECT_EQ(heard, "popup:show ");
    // After these steps the same tap counts. The popup has no collider of its own, so even the
    // middle of the screen is outside it.
    app.Step(25);
    app.Tap(engine::Vec2{640, 360});
    EXPECT_EQ(heard, "popup:show popup:outside popup:close ");
}

TEST_F(PopupStackTest, TheBackKeyPressesTheButtonThatStandsForIt) {
    engine::Object* const question = app.stage().Create("question", root);
    question->Add<engine::Panel>();
    engine::Object* const leave = app.stage().Create("leave", question);
    leave->Add<engine::Button>()->clicked.Add([] { heard += "left "; });
    leave->Add<BackButton>();
    question->Add<TestPopup>()->ShowPanel();
    heard.clear();
    app.Step();
    app.PressKey(engine::Key::Escape);
    EXPECT_EQ(heard, "left ") << "the back key presses the marked button, not the one for taps outside";
}

TEST_F(PopupStackTest, UrgentPopupsKeepTheInputUntilTheLastIsGone) {
    // A loading process blocks the input at first. Urgent popups override that while at least one
    // is open, so the input stays on after "first" closes and is blocked again once "second" is
    // gone.
    Util::AddInputQueue(Util::InputPriority::LoadingProcess, false);
    TestPopup& first = Open("first", Grade::Urgent5th);
    TestPopup& second = Open("second", Grade::Urgent1st);
    first.ClosePanel();
    EXPECT_TRUE(Util::GetInputState());
    second.object().DestroyNow();
    EXPECT_FALSE(Util::GetInputState()) << "a destroyed popup lets go of the input";
}

TEST_F(PopupStackTest, TheBattleGoesOnWhenTheLastPopupIsDestroyed) {
    TimeController::instance().Pause();
    TestPopup& popup = Open("popup");
    // DestroyNow bypasses ClosePanel, so the battle has to be resumed by the popup's removal
    // itself.
    popup.object().DestroyNow();
    EXPECT_FALSE(TimeController::instance().paused());
}

TEST_F(PopupStackTest, ClosesAllThatAreNotUrgent) {
    Open("a");
    Open("b");
    Open("c", Grade::Normal3rd);
    Open("urgent", Grade::Urgent5th);
    heard.clear();
    DepthManager::instance().PopAllNormalPopups();
    // The stack of "a" and "b" is emptied from the top, so "a" briefly gets the focus before it
    // closes too. The urgent popup stays.
    EXPECT_EQ(heard, "b:close a:on a:close c:close ");
}

TEST_F(PopupStackTest, PanelsCloseByShortcutAndAreFoundByName) {
    const auto make = [&](std::string_view name) {
        engine::Object* const object = app.stage().Create(name, root);
        TestPanel* const panel = object->Add<TestPanel>();
        // ShowPanel has to activate the hidden object, and its second call must do nothing: the
        // log below has one "show" for each panel.
        object->SetActive(false);
        panel->ShowPanel();
        panel->ShowPanel();
        return panel;
    };
    make("map");
    make("bag");
    UIComponents& components = UIComponents::instance();
    EXPECT_TRUE(components.IsActiveSelf("bag"));
    PanelSelfRegister2UIComponentsBehaviour::CloseAllPanelByShortcut();
    EXPECT_EQ(heard, "map:show bag:show map:close bag:close ");
    EXPECT_FALSE(components.IsActiveSelf("bag"));

    TestPanel* const first = make("twin");
    TestPanel* const second = make("twin");
    EXPECT_EQ(components.Item("twin"), &first->object());
    first->object().DestroyNow();
    EXPECT_EQ(components.Item("twin"), &second->object()) << "the living panel takes the name";
}

TEST_F(PopupStackTest, ADestroyedObjectNoLongerStopsTheInput) {
    using enum Util::InputPriority;
    engine::Object* const one = app.stage().Create("one");
    engine::Object* const other = app.stage().Create("other");
    Util::AddInputQueue(NetworkIndicator, false, *one);
    Util::AddInputQueue(NetworkIndicator, false, *other);
    // The entries are kept per object, so removing the one of "one" leaves the input blocked by
    // "other", although both have the same priority.
    Util::RemoveInputQueue(NetworkIndicator, *one);
    EXPECT_FALSE(Util::GetInputState());
    other->DestroyNow();
    // The entry of the destroyed object is dropped by the time the state is applied anew.
    Util::ApplyInputState();
    EXPECT_TRUE(Util::GetInputState());
}
