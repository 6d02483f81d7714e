/*
 * Checks who hears the back button: the newest listener that still lives, a button while it is
 * shown, or a state machine through an event. Listeners register with one manager, and a press of
 * Escape is delivered during the next frame. The test screens write their names into one shared
 * text, so a press tells by its result which of them was reached.
 */
#include "core/back_button.h"

#include <gtest/gtest.h>

#include "engine/objects/template.h"
#include "engine/objects/template_machine.h"
#include "engine/widgets/button.h"
#include "support/test_application.h"

namespace {

// Registers itself when it is made and never removes itself. Deriving from Living is what lets the
// manager notice that a listener has been destroyed.
struct Screen : engine::Living {
    explicit Screen(std::string name) : name(std::move(name)) {
        BackButtonManager::instance()->AddBackButtonListener({this, &Screen::Close});
    }
    void Close() { closed += name; }
    std::string name;
    static inline std::string closed;
};

}  // namespace

class BackButtonTest : public testing::Test {
protected:
    std::string Press() {
        app.input().PushKey(engine::Key::Escape, true);
        app.input().PushKey(engine::Key::Escape, false);
        app.Step();
        // Hands over the names and empties the shared text, so a result holds only what this one
        // press has closed.
        return std::exchange(Screen::closed, {});
    }
    TestApplication app;
    // Must stay below app, because members are initialized in their order of declaration and this
    // one is created on the app's stage.
    BackButtonManager* keys = app.stage().Create("keys")->Add<BackButtonManager>();
};

TEST_F(BackButtonTest, ReachesTheNewestLivingListener) {
    Screen map("map"), panel("panel");
    // Held by a pointer so that it can be destroyed in the middle of the test, while the older
    // screens live on.
    auto popup = std::make_unique<Screen>("popup");
    EXPECT_EQ(Press(), "popup");
    // The second press gives the same result, as being called doesn't remove a listener.
    EXPECT_EQ(Press(), "popup");
    popup.reset();
    EXPECT_EQ(Press(), "panel");
    keys->RemoveBackButtonListener({&panel, &Screen::Close});
    EXPECT_EQ(Press(), "map");

    // The map is still registered, so the empty result shows that the lock holds the press back.
    keys->showLockMessage = true;
    EXPECT_EQ(Press(), "");
    keys->useBackButton = false;
    keys->Clear();
    EXPECT_EQ(Press(), "") << "no listener is left";
}

TEST_F(BackButtonTest, PressesAButtonWhileItIsShown) {
    const auto screen = app.templates().Read("<object><Button/><BackButton/></object>", "test");
    engine::Object* const close = app.stage().Instantiate(*screen);
    Screen popup("popup");
    // The constructor has registered the popup directly. That is undone here, so its name can only
    // come through the button's click.
    keys->RemoveBackButtonListener({&popup, &Screen::Close});
    close->Get<engine::Button>()->clicked.Add({&popup, &Screen::Close});
    EXPECT_EQ(Press(), "popup");
    close->SetActive(false);
    EXPECT_EQ(Press(), "");
    // Showing the button again must register it again, without a new instance.
    close->SetActive(true);
    EXPECT_EQ(Press(), "popup");
}

TEST_F(BackButtonTest, ReachesAStateMachine) {
    const auto screen = app.templates().Read(R"(<object>
        <TemplateMachine>
            bool closed
            on event "ON BACK BUTTON"
                set closed = true
        </TemplateMachine>
        <BackButtonStateMachineEvent/></object>)",
                                             "test");
    engine::Object* const shown = app.stage().Instantiate(*screen);
    Press();
    // Press runs a single frame; one more gives the machine time to handle the event.
    app.Step();
    EXPECT_TRUE(shown->Get<engine::TemplateMachine>()->Get<bool>("closed"));
}
