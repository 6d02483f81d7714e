/*
 * Checks the names that keys have for the player, and that a press reaches the action bound to the
 * key once.
 */
#include "ui/key_events.h"

#include <gtest/gtest.h>

#include "support/test_application.h"

using engine::Key;

TEST(KeyCodeUtil, NamesKeysForThePlayer) {
    const std::pair<Key, std::string_view> cases[] = {{Key::RightShift, "RSHIFT"},
                                                      {Key::KeypadEnter, "Keypad Enter"},
                                                      {Key::Keypad7, "Keypad 7"},
                                                      {Key::KeypadPlus, "Keypad +"},
                                                      {Key::Alpha4, "4"},
                                                      {Key::Underscore, "_"},
                                                      {Key::F12, "F12"},
                                                      {Key::Space, "Space"},
                                                      {Key::None, ""}};
    // Goes both ways, so no two keys of the list may share a name; Key::None and the empty name
    // belong together.
    for (const auto& [key, name] : cases) {
        EXPECT_EQ(KeyCodeUtil::ToName(key), name);
        EXPECT_EQ(KeyCodeUtil::ToCode(name), key);
    }
    // The name in the enum is not the name for the player, which is just "4", so it is unknown.
    EXPECT_EQ(KeyCodeUtil::ToCode("Alpha4"), Key::None);
}

TEST(KeyEvents, CallBackOnceForEachPress) {
    TestApplication app;
    int calls = 0;
    auto* const screen = app.stage().Create("Screen")->Add<KeyEventListenerBase>();
    screen->SetKeyEvent({KeyBindId::SHOW_MAIL_POPUP, {screen, [&calls] { ++calls; }}});
    app.input().PushKey(Key::L, true);
    // The key stays down for three steps but counts as one press. It must be released before it
    // can count again.
    app.Step(3);
    EXPECT_EQ(calls, 1);
    app.input().PushKey(Key::L, false);
    app.PressKey(Key::L);
    // M isn't bound to this action, so the count goes from 1 to 2 through L alone.
    app.PressKey(Key::M);
    EXPECT_EQ(calls, 2);
    screen->object().SetActive(false);
    app.PressKey(Key::L);
    EXPECT_EQ(calls, 2) << "a hidden screen hears no keys";
}
