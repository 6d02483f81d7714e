/*
 * Plays touches into the application and checks which events GameInput makes of them. Each handler
 * adds its name and a number to one text: the x of a point for a drag, the distance of the fingers
 * for a pinch. Frame steps the application, updates the input and returns that text, so an
 * expectation also fixes the order of events within a frame. Two fingers count as a drag of the
 * point midway between them and as a pinch at once.
 */
#include "core/game_input.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

using engine::TouchPhase;
using engine::Vec2;
using Wendrake::GameInput;

class GameInputTest : public testing::Test {
protected:
    GameInputTest() {
        const auto tell = [this](std::string name) {
            return
                [this, name](Vec2 p) { told += name + " " + std::to_string(static_cast<int>(p.x)) + ", "; };
        };
        const auto tellDistance = [this](std::string name) {
            return [this, name](float d) { told += name + " " + std::to_string(static_cast<int>(d)) + ", "; };
        };
        input.OnBegan.Add(tell("began"));
        input.OnMove.Add(tell("move"));
        input.OnEnded.Add(tell("ended"));
        input.OnPinchBegan.Add(tellDistance("pinch began"));
        input.OnPinchMove.Add(tellDistance("pinch move"));
        input.OnPinchEnded.Add(tellDistance("pinch ended"));
        // The switch is static, so a test can't rely on how the one before left it.
        GameInput::SetEnabled(true);
    }

    void Touch(int finger, TouchPhase phase, float x) { app.input().PushTouch(finger, phase, {x, 0}); }
    std::string Frame() {
        app.Step();
        input.Update();
        // Handing the text out empties it, so each frame shows only its own events.
        return std::exchange(told, {});
    }

    TestApplication app;
    GameInput input;
    std::string told;
};

TEST_F(GameInputTest, TellsADragOfOneFinger) {
    Touch(1, TouchPhase::began, 10);
    EXPECT_EQ(Frame(), "began 10, ");
    EXPECT_EQ(Frame(), "");
    Touch(1, TouchPhase::moved, 15);
    EXPECT_EQ(Frame(), "move 15, ");
    Touch(1, TouchPhase::ended, 15);
    EXPECT_EQ(Frame(), "ended 15, ");
    EXPECT_EQ(input.touchCount(), 0);
}

TEST_F(GameInputTest, TellsAPinchAndGoesOnWithTheFingerThatStays) {
    Touch(1, TouchPhase::began, 0);
    Frame();
    Touch(1, TouchPhase::moved, 10);
    Touch(2, TouchPhase::began, 30);
    // The fingers are at 10 and 30: the middle is 20, and so is the distance.
    EXPECT_EQ(Frame(), "began 20, pinch began 20, ")
        << "the second finger's begin hides the first one's move";
    EXPECT_EQ(Frame(), "");
    Touch(2, TouchPhase::moved, 50);
    Touch(3, TouchPhase::began, 500);
    EXPECT_EQ(Frame(), "move 30, pinch move 40, ") << "a third finger counts for nothing";
    Touch(3, TouchPhase::ended, 500);
    Touch(1, TouchPhase::ended, 10);
    Touch(2, TouchPhase::moved, 60);
    // The distance was 60 - 10 at the end. The drag then begins anew at 60, so that it doesn't
    // jump there from the middle.
    EXPECT_EQ(Frame(), "pinch ended 50, began 60, ");
}

TEST_F(GameInputTest, EndsAPinchWhenNoFingerGoesOn) {
    Touch(1, TouchPhase::began, 0);
    Touch(2, TouchPhase::began, 20);
    Frame();
    Touch(1, TouchPhase::ended, 0);
    // A canceled touch ends like a lifted one, and the drag ends at the middle, 10.
    Touch(2, TouchPhase::canceled, 20);
    EXPECT_EQ(Frame(), "pinch ended 20, ended 10, ");

    Touch(1, TouchPhase::began, 0);
    Frame();
    Touch(1, TouchPhase::ended, 0);
    Touch(2, TouchPhase::began, 20);
    // The pinch ends here without ever having begun, so a handler of OnPinchEnded can't count on
    // an earlier OnPinchBegan.
    EXPECT_EQ(Frame(), "pinch ended 20, ended 10, ") << "one finger is lifted while the other comes down";
    EXPECT_EQ(Frame(), "") << "the second finger began too early to be followed";
    EXPECT_EQ(input.touchCount(), 1);
}

TEST_F(GameInputTest, ForgetsItsFingersWhenTurnedOff) {
    Touch(1, TouchPhase::began, 10);
    Frame();
    GameInput::SetEnabled(false);
    // Turning the input off empties the list at once, before any update.
    EXPECT_EQ(input.touchCount(), 0);
    Touch(1, TouchPhase::moved, 20);
    EXPECT_EQ(Frame(), "");
    GameInput::SetEnabled(true);
    Touch(1, TouchPhase::moved, 30);
    // The finger is still down and is taken up again in the middle of its drag, so a move can come
    // without a begin.
    EXPECT_EQ(Frame(), "move 30, ");
}
