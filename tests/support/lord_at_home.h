// A lord who has everything, logged in to the local game server, before an empty screen.
#pragma once

#include <gtest/gtest.h>

#include "net/http_request.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "server/goods.h"
#include "support/test_application.h"
#include "ui/input_state.h"

// Logs a lord in while the fixture is built, so that a test begins with a session and a fresh UI
// root. Ask and SetItems then talk to the server by request, while Press and Answer tap what is on
// the stage.
struct LordAtHome : testing::Test {
    LordAtHome() {
        ::setenv("CLIENT_BEGINNING", "lord", 1);
        HttpRequest::Send("/user/login", {{"authID", std::string("20007")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        ::unsetenv("CLIENT_BEGINNING");
        app.MakeUIRoot();
    }
    Reply Ask(const char* path, RequestArguments arguments) {
        Reply reply;
        HttpRequest::Send(path, std::move(arguments), [&](const Reply& answer) { reply = answer; });
        // The callback writes into the local reply, so the wait has to come before the return.
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        return reply;
    }
    // Gives the player exactly so many of these items.
    void SetItems(std::initializer_list<std::pair<int, int>> amounts) {
        for (const auto& [id, amount] : amounts) Ask("/test/setItems", {{"id", id}, {"amount", amount}});
    }
    void Press(const engine::Object& button) {
        EXPECT_TRUE(app.WaitUntil([] { return Util::GetInputState(); })) << "a request is on its way";
        app.Tap(button);
        app.Step(20);
    }
    void Press(const std::string& path) { Press(app.Get("UI Root/" + path)); }
    // Presses a button of the question that is open, or opens now.
    void Answer(const std::string& button) {
        const std::string path = "Common_popup_btn2/Bg/" + button;
        // When no question opens, ASSERT_TRUE leaves only this method: the tap is skipped, but the
        // calling test runs on.
        ASSERT_TRUE(app.StepUntil([&] { return app.stage().Find("UI Root/" + path); }));
        app.Step(20);
        Press(path);
    }

    const SampleData data;
    // Members are built in this order and destroyed in reverse, so the application lives within
    // the lifetime of the data.
    TestApplication app;
    MyUserData& mine = MyUserData::instance();

private:
    static inline const Serves test{{"/test/setItems", [](Call& call) {
                                         const int id = call.arguments.Get("id", 0);
                                         const int amount = call.arguments.Get("amount", 0);
                                         // All that is held is paid away first, so the amount
                                         // becomes the new total: with 5 held and 3 asked for, 5
                                         // go and 3 come.
                                         PayItems(call.player, id, CountItems(call.player, id));
                                         if (amount > 0) GiveItems(call.player, id, amount);
                                     }}};
};
