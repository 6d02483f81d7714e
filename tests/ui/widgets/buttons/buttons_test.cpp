/*
 * Checks how tabs, radio buttons, switches and dimmed buttons look and whom they tell when tapped.
 * Each test describes its buttons in XML, has Show put them on a fresh stage, and works them
 * through real taps as well as direct calls. Handlers collect names, states or counts, so a call
 * too many is noticed as well as a missing one.
 */
#include <gmock/gmock.h>

#include "engine/objects/template.h"
#include "engine/widgets/sprite.h"
#include "support/test_application.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widgets/buttons/toggle_button_ui.h"
#include "ui/widgets/buttons/ui_dead_end_checker.h"
#include "ui/widgets/buttons/zorvik_radio_button.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

using engine::Button;
using testing::ElementsAre;

namespace {

class ButtonsTest : public testing::Test {
protected:
    // Puts the template under a new root and steps once before handing it out. Both names are set
    // because the tests tap by paths such as "UI Root/Shown/two".
    engine::Object& Show(std::string_view xml) {
        engine::Object* const root = app.stage().Instantiate(*app.templates().Load("Prefabs/UI/Root"));
        root->SetName("UI Root");
        engine::Object* const shown = app.stage().Instantiate(*app.templates().Read(xml, "test"), root);
        shown->SetName("Shown");
        app.Step();
        return *shown;
    }
    TestApplication app;
};

}  // namespace

TEST_F(ButtonsTest, TabsShowWhichIsSelected) {
    // The offset of 6 is how far the selected tab is raised. The third tab is inactive and is
    // never tapped or selected here.
    auto* const tabs = Show(R"(
        <object name="Tabs"><ZorvikTabButtons offset="6"/>
            <use template="Prefabs/UI/Tab" name="one" position="-200,0"/>
            <use template="Prefabs/UI/Tab" name="two" position="200,0"/>
            <use template="Prefabs/UI/Tab" name="hidden" active="false"/>
        </object>)")
                           .Get<ZorvikTabButtons>();
    std::vector<std::string> told;
    tabs->OnTabChanged.Add([&](ZorvikButton& tab) { told.push_back(tab.object().name()); });
    const auto picture = [&](const char* name) {
        return tabs->GetButton(name)->object().Get<engine::Sprite>()->sprite();
    };
    const auto height = [&](const char* name) { return tabs->GetButton(name)->object().localPosition().y; };

    // An unknown name and an index past the end are ignored: nothing gets selected and the handler
    // isn't told, as the list below starts with "one".
    tabs->SelectTab("none");
    tabs->SelectTab(7);
    EXPECT_EQ(tabs->selected(), nullptr);
    tabs->SelectTab("one");
    EXPECT_EQ(picture("one"), "tab_s_n");
    EXPECT_EQ(tabs->GetButton("one")->sprite(Button::State::pressed), "tab_s_p");
    EXPECT_EQ(height("one"), 6);

    app.Tap("UI Root/Shown/two");
    EXPECT_EQ(picture("one"), "tab_n_n");
    EXPECT_EQ(height("one"), 0);
    EXPECT_EQ(height("two"), 6);
    // The tab is selected already and CanSelectRepeatedly is not set yet, so this tap must not be
    // told a second time.
    app.Tap("UI Root/Shown/two");
    // Refuses the change: "two" stays selected and OnTabChanged isn't called.
    tabs->OnCheckTabChange = [](ZorvikButton&) { return false; };
    app.Tap("UI Root/Shown/one");
    EXPECT_EQ(tabs->selected()->object().name(), "two");
    EXPECT_THAT(told, ElementsAre("one", "two"));

    tabs->OnCheckTabChange = nullptr;
    tabs->CanSelectRepeatedly = true;
    // The tap on "one" below falls on a button that is switched off and is not told. The repeated
    // "two" therefore comes from SetActiveButtons and not from a tap.
    tabs->SetActiveButtons(false);
    EXPECT_TRUE(tabs->isInactivedAll());
    app.Tap("UI Root/Shown/one");
    tabs->SetActiveButtons(true);
    EXPECT_THAT(told, ElementsAre("one", "two", "two")) << "the selected tab can be selected again";
    // The offset must not add up when the same tab is selected again, which would give 12.
    EXPECT_EQ(height("two"), 6) << "the tab is in its place again";
}

TEST_F(ButtonsTest, OfRadioButtonsOneLooksPressed) {
    engine::Object& group = Show(R"(
        <object name="Group">
            <use template="Prefabs/UI/Button" name="a" position="-200,0"><ZorvikRadioButton/></use>
            <use template="Prefabs/UI/Button" name="b" position="200,0"><ZorvikRadioButton/></use>
        </object>)");
    int calls = 0;
    for (const char* name : {"a", "b"}) {
        auto* const button = group.Find(name)->Get<ZorvikRadioButton>();
        // Gives the pressed look a sprite and a height of its own. looksPressed asks for both, so
        // a button that changed just one of them would fail.
        button->looks().pressed.sprite = "main_n";
        button->looks().pressed.position.y = 10;
        button->OnClickCallback.Add([&calls] { ++calls; });
    }
    const auto looksPressed = [&](const char* name) {
        return group.Find(name)->Get<engine::Sprite>()->sprite() == "main_n" &&
               group.Find(name)->localPosition().y == 10;
    };
    app.Tap(*group.Find("a"));
    app.Tap(*group.Find("b"));
    // The tap on b has to release a, although the two know of each other merely by lying in the
    // same group.
    EXPECT_FALSE(looksPressed("a"));
    EXPECT_TRUE(looksPressed("b"));
    EXPECT_EQ(calls, 2);
}

TEST_F(ButtonsTest, SwitchesShowTheirState) {
    engine::Object& object = Show(R"(<use template="Prefabs/UI/Switch"/>)");
    auto* const toggle = object.Get<ToggleButtonUI>();
    std::vector<bool> told;
    // A switch begins as on, so the first tap tells false and the second true.
    toggle->OnClickHandler = [&](bool isOn) { told.push_back(isOn); };
    app.Tap(object);
    EXPECT_TRUE(object.Find("off")->IsActive());
    EXPECT_FALSE(object.Find("on")->IsActive());
    app.Tap(object);
    EXPECT_THAT(told, ElementsAre(false, true));
}

TEST_F(ButtonsTest, DimmedOnesTellWhyTheyDoNothing) {
    engine::Object& object = Show(R"(<use template="Prefabs/UI/Button"/>)");
    auto* const button = object.Get<Button>();
    int clicks = 0;
    button->clicked.Add([&clicks] { ++clicks; });
    // Added after the click handler, which stays registered throughout. While dimmed, the checker
    // has to keep taps from reaching it.
    auto* const checker = object.Add<UIDeadEndChecker>();
    app.Tap(object);
    EXPECT_EQ(clicks, 1);

    // Kept to prove that the dimming is undone completely and leaves no shade behind.
    const engine::Color before = button->color(Button::State::normal);
    checker->SetDimmed(true, "아직 열리지 않았습니다.");
    EXPECT_NE(button->color(Button::State::normal), before);
    app.Tap(object);
    // The count stays at 1: the tap opened the popup with the reason instead of calling the
    // handler.
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(app.stage().FindComponent<PanelPopupCenterText>());
    checker->SetDimmed(false);
    EXPECT_EQ(button->color(Button::State::normal), before);
    app.Tap(object);
    EXPECT_EQ(clicks, 2);
}
