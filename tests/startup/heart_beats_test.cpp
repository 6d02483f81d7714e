/*
 * Checks what the client does with the answers to its heart beats: a notice is shown once, and
 * again after an empty one has come between, while a refused beat leads through a popup to the
 * Restart scene. The server's handler reads the variable reply when it is asked, so the test
 * changes the answer between beats, and heard counts the answers that have reached the client.
 */
#include "startup/heart_beats.h"

#include <gtest/gtest.h>

#include "core/resource_manager.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "support/test_application.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"

using namespace engine;

TEST(HeartBeats, TellWhatTheServerAnnounces) {
    const SampleData data;
    TestApplication app;
    ResourceManager::instance();
    app.MakeUIRoot();
    std::string reply;
    int heard = 0;
    app.server().Answer("/user/heartBeats", [&](const JsonObject&) { return ParseJson(reply); });
    HttpRequest::instance().AddResponseHandler("/user/heartBeats", [&](const Reply&) { ++heard; });
    const auto beat = [&](std::string_view notice) {
        reply = ToJson({{"success", true}, {"packet", {{"serverNoticeMsg", notice}}}});
        // The other requests of the login are answered first.
        bool isFree = false;
        // An answered request of its own shows that the earlier ones are done. Then the count
        // starts from 0, and one long step makes the next beat due.
        HttpRequest::Send("/user/check_time_diff", {}, [&](const Reply&) { isFree = true; });
        EXPECT_TRUE(app.WaitUntil([&] { return isFree; }));
        heard = 0;
        app.Step(1, 60);
        EXPECT_TRUE(app.WaitUntil([&] { return heard == 1; }));
    };
    const auto countNotices = [&] { return app.stage().FindComponents<PanelPopupCenterText>().size(); };

    HttpRequest::Send("/user/login", {{"authID", "1"}});
    ASSERT_TRUE(app.WaitUntil([] { return MyUserData::instance().online; }));
    HeartBeats::instance();
    app.Step();
    beat("The servers rest at noon.");
    EXPECT_EQ(countNotices(), 1u);
    // Lets the first notice vanish, so that a count of 0 after the next beat means that no new one
    // was opened.
    app.Step(200);
    beat("The servers rest at noon.");
    EXPECT_EQ(countNotices(), 0u) << "the player knows the notice already";
    // An empty notice makes the client forget the last one, so the same words count as news again.
    beat("");
    beat("The servers rest at noon.");
    EXPECT_EQ(countNotices(), 1u);

    reply = R"({"success":false,"errorType":"invalid asset bundle"})";
    app.Step(1, 60);
    const auto findPopup = [&] { return app.stage().FindComponent<PanelPopup2Buttons>(); };
    ASSERT_TRUE(app.WaitUntil([&] { return findPopup() != nullptr; }));
    app.Step(10);
    app.Tap(*findPopup()->Part("1btn/btn"));
    EXPECT_TRUE(app.WaitUntil([&] { return app.activeScene() == "Restart"; }));
}
