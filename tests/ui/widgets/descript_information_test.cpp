/*
 * Checks how long a message box stays open and what lets it close, by running engine steps and
 * counting calls of the close callback. The fixture builds the box from its prefab; Show hands it
 * a message and resets the counter, and TimeToClose steps the application until the counter moves.
 * The shared runningScript steers the box, so tests change its flags or raise its skip event
 * midway. Fifty steps make one second.
 */
#include "ui/widgets/descript_information.h"

#include <gtest/gtest.h>

#include "core/back_button.h"
#include "core/battle/running_script.h"
#include "engine/objects/template.h"
#include "support/test_application.h"
#include "ui/construction.h"

namespace {

struct DescriptInformationTest : testing::Test {
    DescriptInformationTest() {
        runningScript = {};
        app.stage().Create("keys")->Add<BackButtonManager>();
        app.MakeUIRoot();
        runningScript.isAutoProcess = false;  // the stored choice of the player
        engine::Object* const made =
            Util::InstantiateOn(app.templates().Load("Prefabs/UI/DescriptInformation"), Util::GetUIRoot());
        box = made->Get<DescriptInformation>();
    }
    // The reset keeps flags set by one test from reaching the next. It runs while app still
    // exists, since members are destroyed after this body.
    ~DescriptInformationTest() override { runningScript = {}; }

    void Show(DescriptInformation::Message message) {
        closed = 0;
        box->ShowDescription(std::move(message), [this] { ++closed; });
    }
    // Seconds until the script goes on, in steps of 1/10.
    double TimeToClose() {
        // The limit of 100 rounds makes a box that never closes return 10.0, so the test fails
        // instead of hanging.
        int steps = 0;
        while (closed == 0 && steps < 100) app.Step(5), ++steps;
        return steps / 10.0;
    }
    bool IsWaitingIconShown() const { return box->object().Find("Next")->IsActive(); }

    TestApplication app;
    DescriptInformation* box;
    int closed = 0;
};

}  // namespace

TEST_F(DescriptInformationTest, StaysForAsLongAsItTakesToRead) {
    app.Step();
    EXPECT_FALSE(box->object().IsActive()) << "a box without a message is hidden";
    Show({"0123456789"});
    EXPECT_NEAR(TimeToClose(), 1 + 0.8 + 0.5, 0.11);
    EXPECT_FALSE(box->object().IsActive());
    Show({std::string(60, 'x')});
    EXPECT_NEAR(TimeToClose(), 3 + 0.8 + 0.5, 0.11);
    runningScript.isAutoProcess = true;
    Show({"short"});
    EXPECT_NEAR(TimeToClose(), 3 + 0.8 + 1.5 + 0.5, 0.11);
    EXPECT_EQ(closed, 1);
}

TEST_F(DescriptInformationTest, WaitsForThePlayerOrAScriptThatGoesOnByItself) {
    Show({.text = "요새가 함락되었습니다.", .waiting = true});
    app.Step(50);
    EXPECT_FALSE(IsWaitingIconShown());
    app.Step(250);
    EXPECT_TRUE(IsWaitingIconShown());
    app.SavePicture("descript_information");
    app.Tap(box->object());
    EXPECT_NEAR(TimeToClose(), 0.5, 0.11);

    Show({.text = "하나", .waiting = true});
    app.PressKey(engine::Key::Escape);
    EXPECT_NEAR(TimeToClose(), 0.5, 0.11) << "a tap needn't wait until all is read";

    Show({.text = "둘", .waiting = true});
    // Five seconds pass without a close, so a waiting message doesn't go away by time alone.
    app.Step(250);
    EXPECT_EQ(closed, 0);
    runningScript.isFastForwardProcess = true;
    EXPECT_NEAR(TimeToClose(), 0.5, 0.11);
}

TEST_F(DescriptInformationTest, TheNextMessageCanFollowInTheSameBox) {
    Show({.text = "하나", .ongoing = true});
    TimeToClose();
    EXPECT_TRUE(box->object().IsActive());
    const auto opacity = [&] { return box->object().Find("Text")->Get<engine::Label>()->color().a; };
    EXPECT_EQ(opacity(), 0);
    Show({"둘"});
    box->object().SetActive(false);  // the whole screen is hidden
    app.Step(200);
    EXPECT_EQ(closed, 0);
    box->object().SetActive(true);
    // Only Show resets closed, so this still counts for the message that was held while the box
    // was inactive.
    TimeToClose();
    EXPECT_EQ(closed, 1);

    runningScript.OnSkip.Raise(true);
    EXPECT_EQ(closed, 1) << "no message is open that could be skipped";
    Show({.text = "셋", .waiting = true, .ongoing = true});
    // Raise(false) leaves the message open. Raise(true) closes it at once, without a step, and
    // hides the box in spite of ongoing.
    runningScript.OnSkip.Raise(false);
    EXPECT_EQ(closed, 0);
    runningScript.OnSkip.Raise(true);
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(box->object().IsActive());
}
