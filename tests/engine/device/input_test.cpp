/*
 * Feeds touches, mouse, keys and typing into an Input and checks what each frame then shows.
 * Pushed events wait for NextFrame, which turns them into the state of one frame: what is held
 * stays, while presses, releases and typing are told for a single frame. The last test sends SDL
 * events through the application instead, so that their translation is covered too.
 */
#include "engine/device/input.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "support/test_application.h"

using namespace engine;

namespace {

// Writes each touch as number:phase. In the expectations below, 0 is began, 2 a finger that stays
// without news, 3 ended and 4 canceled.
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
    // One frame can't tell both began and ended of a finger, so it stops after the first event of
    // 700 and keeps the rest in order. That is why 701, queued behind, appears a frame later, and
    // why the position is still 10, 20.
    input.NextFrame();
    EXPECT_EQ(Phases(input), "0:0 ");
    EXPECT_EQ(input.touches()[0].position, Vec2(10, 20));
    input.NextFrame();
    EXPECT_EQ(Phases(input), "0:3 1:0 ") << "a second finger while the first is still told";
    input.NextFrame();
    EXPECT_EQ(Phases(input), "1:2 ");
    input.PushTouch(702, TouchPhase::began, {90, 20});
    input.PushTouch(701, TouchPhase::canceled, {50, 20});
    input.NextFrame();
    EXPECT_EQ(Phases(input), "1:4 0:0 ") << "the lowest free number";
}

TEST(Input, TakesTheMouseForAFingerWhileItsLeftButtonIsHeld) {
    Input input;
    input.PushMouseMove({5, 5});
    input.NextFrame();
    EXPECT_EQ(Phases(input), "");
    EXPECT_EQ(input.pointer(), Vec2(5, 5));
    input.PushMouseButton(0, true, {6, 5});
    // The second button makes no touch of its own; it is known only by its button state.
    input.PushMouseButton(1, true, {6, 5});
    input.NextFrame();
    EXPECT_EQ(Phases(input), "0:0 ");
    EXPECT_TRUE(input.ButtonWentDown(1));
    input.PushMouseMove({7, 5});
    input.PushMouseButton(0, false, {8, 5});
    input.NextFrame();
    // A move and a release in the same frame are told as ended alone.
    EXPECT_EQ(Phases(input), "0:3 ");
    EXPECT_FALSE(input.IsButtonHeld(0));
    EXPECT_TRUE(input.IsButtonHeld(1));
}

TEST(Input, TellsKeysAndTypingInTheirOrder) {
    Input input;
    input.PushKey(Key::LeftShift, true);
    input.PushText("A");
    input.PushKey(Key::Backspace, true);
    input.PushKey(Key::Backspace, true);
    input.PushKey(Key::Backspace, false);
    input.PushComposition("ㅎ", 1);
    input.NextFrame();
    EXPECT_TRUE(input.WentDown(Key::Backspace) && input.WentUp(Key::Backspace));
    EXPECT_FALSE(input.IsHeld(Key::Backspace));
    // Six pushes give five entries: shift, the text, two Backspaces and the composition. Letting
    // go of a key isn't typing, but pressing Backspace again while it is held counts, as a
    // repeated key should erase again.
    ASSERT_EQ(input.typing().size(), 5u);
    EXPECT_EQ(input.typing()[1].text, "A");
    EXPECT_TRUE(input.typing()[3].withShift);
    EXPECT_EQ(input.typing()[4].kind, Typing::Kind::composition);
    input.NextFrame();
    EXPECT_TRUE(input.typing().empty());
    EXPECT_FALSE(input.WentDown(Key::LeftShift));
    EXPECT_TRUE(input.IsHeld(Key::LeftShift));
    EXPECT_EQ(KeyNamed("LeftControl"), Key::LeftControl);
}

TEST(Input, ComesFromTheWindow) {
    TestApplication app;
    app.graphics().Draw();                       // there is a window now
    app.input().textArea = Rect{0, 0, 100, 30};  // the field that is typed into
    app.Step();
    // SDL_PushEvent copies the event into SDL's queue, so a local one is enough; the next Step
    // reads it.
    const auto push = [](SDL_EventType type, const auto& fill) {
        SDL_Event event{};
        event.type = type;
        fill(event);
        SDL_PushEvent(&event);
    };
    push(SDL_MOUSEBUTTONDOWN, [](SDL_Event& event) {
        event.button.windowID = 1;
        event.button.button = SDL_BUTTON_LEFT;
        event.button.x = 10;
        event.button.y = 20;
    });
    push(SDL_KEYDOWN, [](SDL_Event& event) { event.key.keysym.sym = SDLK_a; });
    push(SDL_TEXTEDITING, [](SDL_Event& event) {
        std::strcpy(event.edit.text, "하");
        event.edit.start = 1;
    });
    push(SDL_TEXTINPUT, [](SDL_Event& event) { std::strcpy(event.text.text, "한"); });
    app.Step();
    const Input& input = app.input();
    EXPECT_EQ(Phases(input), "0:0 ");
    // SDL counts y from the top, so 20 in a window 720 high becomes 700.
    EXPECT_EQ(input.pointer(), Vec2(10, 700)) << "counted from below";
    EXPECT_TRUE(input.WentDown(Key::A));
    // The key, the composition and the finished text; the mouse button isn't typing.
    ASSERT_EQ(input.typing().size(), 3u);
    EXPECT_EQ(input.typing()[1].text, "하");
    EXPECT_EQ(input.typing()[1].cursor, 1);
    EXPECT_EQ(input.typing()[2].text, "한");
    push(SDL_QUIT, [](SDL_Event&) {});
    app.Step();
    EXPECT_TRUE(app.IsQuitting());
}
