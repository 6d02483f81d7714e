/*
 * Feeds touches, mouse and keys into the input and checks what each frame shows of them. Events
 * pushed between frames wait until NextFrame, which decides how many of them one frame may take. A
 * touch has to be seen beginning and ending in separate frames, while a key can go down and up
 * within one. The tests therefore depend on the exact order of pushes and frames.
 */
#include "engine/input.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Writes each touch as its number and phase, in the order of the list. In the results below, 0
// stands for began, 2 for a finger that stays without news, 3 for ended and 4 for canceled.
std::string Phases(const Input& input) {
    std::string told;
    for (const Touch& touch : input.touches())
        told += std::to_string(touch.id) + ":" + std::to_string(static_cast<int>(touch.phase)) + " ";
    return told;
}

}  // namespace

TEST(Input, ShowsEvenTheShortestTapForAFrameEach) {
    Input input;
    input.PushTouch(700, TouchPhase::began, {10, 20});
    input.PushTouch(700, TouchPhase::moved, {11, 20});
    input.PushTouch(700, TouchPhase::ended, {12, 20});
    input.PushTouch(701, TouchPhase::began, {50, 20});
    input.NextFrame();
    // The finger has already been lifted, but that would hide its beginning, so its later events
    // wait. The second finger came after them and waits too, which keeps the order.
    EXPECT_EQ(Phases(input), "0:0 ");
    EXPECT_EQ(input.touches()[0].position, Vec2(10, 20));
    input.NextFrame();
    // The move and the end share this frame, since the end is what matters.
    EXPECT_EQ(Phases(input), "0:3 1:0 ") << "a second finger while the first is still told";
    input.NextFrame();
    EXPECT_EQ(Phases(input), "1:2 ");
    input.PushTouch(702, TouchPhase::began, {90, 20});
    input.PushTouch(701, TouchPhase::canceled, {50, 20});
    input.NextFrame();
    // Number 0 became free when the first finger left the list, while 1 is still shown as
    // canceled. The list keeps the older touch in front, whatever its number.
    EXPECT_EQ(Phases(input), "1:4 0:0 ") << "the lowest free number";
}

TEST(Input, TakesTheMouseForAFingerWhileItsLeftButtonIsHeld) {
    Input input;
    input.PushMouseMove({5, 5});
    input.NextFrame();
    EXPECT_EQ(Phases(input), "");
    EXPECT_EQ(input.pointer(), Vec2(5, 5));
    input.PushMouseButton(0, true, {6, 5});
    // The right button makes no touch of its own, so the list below holds one finger.
    input.PushMouseButton(1, true, {6, 5});
    input.NextFrame();
    EXPECT_EQ(Phases(input), "0:0 ");
    EXPECT_TRUE(input.ButtonWentDown(1));
    input.PushMouseMove({7, 5});
    input.PushMouseButton(0, false, {8, 5});
    input.NextFrame();
    EXPECT_EQ(Phases(input), "0:3 ");
    EXPECT_FALSE(input.IsButtonHeld(0));
    EXPECT_TRUE(input.IsButtonHeld(1));
}

TEST(Input, TellsKeysAndTypingInTheirOrder) {
    Input input;
    input.PushKey(Key::LeftShift, true);
    input.PushText("A");
    input.PushKey(Key::Backspace, true);
    // A second press without a release is a key that repeats. It counts again for typing, so a
    // held Backspace deletes on.
    input.PushKey(Key::Backspace, true);
    input.PushKey(Key::Backspace, false);
    input.PushComposition("ㅎ", 1);
    input.NextFrame();
    EXPECT_TRUE(input.WentDown(Key::Backspace) && input.WentUp(Key::Backspace));
    EXPECT_FALSE(input.IsHeld(Key::Backspace));
    // Shift, the letter, Backspace twice and the composition make five. Releasing a key adds no
    // entry.
    ASSERT_EQ(input.typing().size(), 5u);
    EXPECT_EQ(input.typing()[1].text, "A");
    EXPECT_TRUE(input.typing()[3].withShift);
    EXPECT_EQ(input.typing()[4].kind, Typing::Kind::composition);
    input.NextFrame();
    // Typing and the moments of going down last for one frame, while a key stays held until its
    // release is pushed.
    EXPECT_TRUE(input.typing().empty());
    EXPECT_FALSE(input.WentDown(Key::LeftShift));
    EXPECT_TRUE(input.IsHeld(Key::LeftShift));
    EXPECT_EQ(KeyNamed("LeftControl"), Key::LeftControl);
}
