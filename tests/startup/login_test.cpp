/*
 * Plays the start of the client as a player sees it, up to the world map, a failure told or the
 * end of the client. The tests put their own replies on the test application's server, path by
 * path, before the tap that sends the request, and then read the popup, the scene or the label
 * that follows. Settings, preferences and static values are likewise put in place before the
 * restart or request that shall meet them. Handlers refer to locals of their test, so what they
 * read and count is shared with the test's own steps.
 */
#include "startup/login_ui.h"

#include <gmock/gmock.h>

#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/build.h"
#include "core/restart.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "engine/device/preferences.h"
#include "engine/files/settings.h"
#include "engine/widgets/button.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "net/server_setting.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "startup/command_line_reader.h"
#include "startup/game_flow_controller.h"
#include "support/test_application.h"
#include "ui/network_indicator.h"
#include "ui/popups/panel_popup_2buttons.h"

using namespace engine;
using testing::HasSubstr, testing::StartsWith;

namespace {

// Members are destroyed in reverse order, so the application is gone before the sample data is put
// back. Keep the sample data declared ahead of the application.
struct LoginTest : testing::Test {
    LoginTest() {
        // The members are built before this body runs, so the texts load with the sample's tables
        // in place. The expected texts below are English, hence the language.
        Localization::Load();
        Localization::SetLanguage(EnumData::Locale::EN_US);
    }

    bool IsAt(std::string_view scene) { return app.activeScene() == scene; }
    // Restarts the client, which leaves nothing of what was before, and waits for the login.
    void GoToLogin() {
        Util::Restart();
        app.Step();
        // This condition also acts: each time it finds a popup it taps yes, then looks for the
        // button. So the wait ends whether or not the question about the download comes up.
        const auto isThere = [&] {
            if (Popup()) app.Tap(*Popup()->Part("2btn/btn_yes"));  // agrees to the download
            return app.stage().Find(loginButton) != nullptr;
        };
        // A failed ASSERT leaves only this helper, and the test goes on with its next line.
        ASSERT_TRUE(app.WaitUntil(isThere));
        app.Step(30);
    }
    PanelPopup2Buttons* Popup() { return app.stage().FindComponent<PanelPopup2Buttons>(); }
    // The title and the text of the popup that opens.
    std::string WaitForPopup() {
        // Without a popup this gives a plain text instead of following a null pointer, so the
        // matcher's message tells what went wrong. Title and text are joined: the title
        // Disconnected with the text "until 3 pm" gives "Disconnected: until 3 pm", so one
        // HasSubstr can check both.
        if (!app.WaitUntil([&] { return Popup() != nullptr; })) return "no popup";
        app.Step(10);
        return Popup()->title() + ": " + Popup()->Part("Center text_2line")->Get<Label>()->text();
    }
    // Needs an open popup with a single button; it doesn't check for null, so wait for the popup
    // first.
    void Confirm() {
        app.Tap(*Popup()->Part("1btn/btn"));
        app.Step(10);
    }

    static constexpr const char* loginButton = "Title_KR/LoginUI/BtnLogin";
    const SampleData before;  // loads the sample's tables before the test, and again after it
    TestApplication app;
};

}  // namespace

TEST_F(LoginTest, LeadsANewPlayerToTheWorldMapAndAKnownOneWithoutATap) {
    // Set ahead of the restart in GoToLogin, so that the client finds it when it starts again.
    app.preferences().SetBool("skipTutorialBattle", true);
    GoToLogin();
    app.SavePicture("login");
    app.Tap(loginButton);
    EXPECT_THAT(WaitForPopup(), StartsWith("Nation Name"));
    Confirm();
    // Nothing has been typed yet, so the popup must refuse and stay. ASSERT ends the test here
    // because the next line uses the popup's parts.
    ASSERT_NE(Popup(), nullptr) << "the player must have a name";
    app.Tap(*Popup()->Part("NationName/TextBox/text"));
    app.Type("River7");
    app.Step(100);
    app.SavePicture("nation_name");
    Confirm();
    ASSERT_TRUE(app.WaitUntil([&] { return IsAt("WorldMap"); }));
    EXPECT_EQ(MyUserData::instance().info->nationName, "River7");
    EXPECT_EQ(MyUserData::instance().info->gold, 300);
    EXPECT_GT(MyUserData::instance().units->totalCombatPower(), 0);
    EXPECT_EQ(GameFlowController::instance().lastGameFlow, GameFlow::NodeType::GFShowNotice);

    ASSERT_TRUE(app.WaitUntil([&] { return !ZorvikLoadIndicator::instance().isLoading(); }));
    Util::Restart();
    // Nothing is tapped from here on. The wait for Login comes first, as the world map from before
    // the restart might otherwise satisfy the wait for WorldMap.
    ASSERT_TRUE(app.WaitUntil([&] { return IsAt("Login"); }));
    ASSERT_TRUE(app.WaitUntil([&] { return IsAt("WorldMap"); }));
    EXPECT_EQ(MyUserData::instance().info->nationName, "River7");
}

// Each row breaks one request and names what the player is told and what confirming it leads to.
// With both error flags set the code is -2, with the validation flag alone -3. The cause "{0}"
// must appear just as it is sent, and a ban until 2100 reads as never.
TEST_F(LoginTest, TellsWhyItFailsAndWhatComesNext) {
    // The popup tells the end of the ban in the device's own time, so the expected text is
    // converted too and doesn't depend on the zone the test runs in.
    const std::string end =
        DateTime::Make(2030, 1, 2, 3, 4, 5)->ToLocalTime().ToString("yyyy/MM/dd HH:mm:ss");
    // The last field must be one of the three texts compared at the end of the loop; with another
    // one, nothing is checked after Confirm.
    const struct {
        const char* path;
        const char* reply;
        std::string told;
        std::string_view leadsTo;
    } cases[] = {
        {"/user/brxLogin",
         R"({"success":true,"packet":{"kivSvrErrOccured":true,"kivValidationFailed":true}})", "code : -2",
         "another try"},
        {"/user/brxLogin", R"({"success":true,"packet":{"kivValidationFailed":true}})", "code : -3",
         "another try"},
        {"/user/brxLogin", R"({"success":false,"packet":{}})", "code : -1", "another try"},
        {"/user/brxLogin", R"("nonsense")", "code : -1", "another try"},
        {"/user/brxLogin", R"({"success":true,"packet":"nonsense"})", "code : -1", "another try"},
        {"/user/login",
         R"({"success":false,"errorType":"banUser","cause":"{0}","banDate":"2030-01-02 03:04:05"})",
         "Reason : {0}\nEnds : " + end, "the login"},
        {"/user/login", R"({"success":false,"errorType":"banUser","banDate":"2100-01-01 00:00:01"})",
         "Ends : never", "the login"},
        {"/user/login", R"({"success":false,"errorType":"invalid asset bundle"})", "New Content",
         "a restart"},
        {"/user/login", R"({"success":false,"errorType":"server mainternance","correspond":"until 3 pm"})",
         "Disconnected: until 3 pm", "a restart"},
        {"/user/login", R"({"success":false,"result":"session expired"})", "Disconnected", "a restart"},
    };
    const LogCapture log;
    // Atomic, because the handler counts on a thread of the server while the test reads.
    std::atomic<int> requests;
    for (const auto& failure : cases) {
        SCOPED_TRACE(failure.reply);
        GoToLogin();
        requests = 0;
        app.server().Answer(failure.path,
                            [&](const JsonObject&) { return ++requests, ParseJson(failure.reply); });
        app.Tap(loginButton);
        EXPECT_THAT(WaitForPopup(), HasSubstr(failure.told));
        // One tap sends one request, and the client doesn't repeat it by itself while the popup is
        // open. Confirming then raises the count to 2 in the rows that lead to another try.
        EXPECT_EQ(requests, 1);
        Confirm();
        if (failure.leadsTo == "a restart") EXPECT_TRUE(app.WaitUntil([&] { return IsAt("Entrance"); }));
        if (failure.leadsTo == "another try") EXPECT_TRUE(app.WaitUntil([&] { return requests == 2; }));
        if (failure.leadsTo == "the login") EXPECT_TRUE(app.Get(loginButton).Get<Button>()->IsEnabled());
        // Puts a good reply back. A failing one would otherwise stay for the later rows, which
        // expect the failure of /user/login instead.
        app.server().Answer("/user/brxLogin", [](const JsonObject&) {
            return json::value{{"success", true}, {"packet", json::object()}};
        });
    }
}

TEST_F(LoginTest, WaitsForASlowServerAndTriesADeadOneAgain) {
    GoToLogin();
    const std::string url = app.settings().Text("GAME_SERVER_HOST_URL");
    // Nothing normally listens on port 1 of this machine, so the client can't connect and tells
    // code -6.
    app.settings().Set("GAME_SERVER_HOST_URL", "http://127.0.0.1:1");
    ServerSetting::Reset();
    app.Tap(loginButton);
    EXPECT_THAT(WaitForPopup(), HasSubstr("code : -6"));

    // The right address must be back before Confirm, since confirming sends the request again.
    app.settings().Set("GAME_SERVER_HOST_URL", url);
    ServerSetting::Reset();
    // Holds the handler back until the test has seen the client wait. The checks before the
    // release are EXPECTs, as an ASSERT would leave the test with the handler still waiting.
    std::atomic<bool> mayAnswer = false;
    app.server().Answer("/user/brxLogin", [&](const JsonObject&) {
        mayAnswer.wait(false);
        return json::value{{"success", true}, {"packet", json::object()}};
    });
    Confirm();
    EXPECT_TRUE(app.WaitUntil(NetworkIndicator::activated));
    EXPECT_FALSE(app.Get(loginButton).Get<Button>()->IsEnabled());
    // The value changes before the notification: a handler that wakes and still reads false would
    // go on waiting, while a request that comes later passes straight through.
    mayAnswer = true;
    mayAnswer.notify_all();
    EXPECT_THAT(WaitForPopup(), StartsWith("Nation Name"));
}

TEST_F(LoginTest, EndsWhenThePlayerDeclinesTheDownload) {
    // GoToLogin would agree to the download, so this test restarts the client itself.
    Util::Restart();
    EXPECT_THAT(WaitForPopup(), HasSubstr("Start the download?"));
    app.Tap(*Popup()->Part("2btn/btn_cancel"));
    EXPECT_THAT(WaitForPopup(), HasSubstr("can't start without these files"));
    app.Tap(*Popup()->Part("1btn/btn"));
    EXPECT_TRUE(app.WaitUntil([&] { return app.IsQuitting(); }));
    EXPECT_EQ(app.stage().Find(loginButton), nullptr);
}

TEST_F(LoginTest, ChecksWhatTheLauncherTells) {
    // Stands in for the launcher: only the request for the token is answered here, from another
    // thread, and all other calls go on to DesktopPlatform.
    struct Launcher : DesktopPlatform {
        std::future<json::value> Call(std::string_view method, const json::array& arguments) override {
            if (method != "Arena_GetToken") return DesktopPlatform::Call(method, arguments);
            return std::async(std::launch::async, [] { return json::value{{"result", "token"}}; });
        }
    };
    Platform::SetInstance(std::make_unique<Launcher>());
    CommandLineReader::arguments = {"--ztapp=ztl"};
    // Each row from the third on adds one field to the one before, so the client gets one check
    // further: an authID without a token gives -4, a token without a membershipNo -5, and a
    // missing country -6. The last row passes them all and reaches the question for a name.
    const std::pair<const char*, const char*> cases[] = {
        {R"("arenaSvrErrOccured":true)", "code : -2"},
        {R"("authID":0)", "code : -3"},
        {R"("authID":20001)", "code : -4"},
        {R"("authID":20001,"iabToken":"x")", "code : -5"},
        {R"("authID":20001,"iabToken":"x","membershipNo":3)", "code : -6"},
        {R"("authID":20001,"iabToken":"x","membershipNo":3,"countryCode":"TH")", "Nation Name"},
    };
    // The handler reads this when a request comes, so each row sets it before its tap. The row
    // with authID 0 makes the reply {"success":true,"packet":{"authID":0}}.
    std::string packet;
    app.server().Answer("/user/arenaLogin", [&](const JsonObject& arguments) {
        EXPECT_EQ(arguments.Get("arenaToken", ""), "token");
        return ParseJson(R"({"success":true,"packet":{)" + packet + "}}");
    });
    for (const auto& [reply, told] : cases) {
        SCOPED_TRACE(reply);
        GoToLogin();
        packet = reply;
        EXPECT_EQ(app.Get("Title_KR/LoginUI/Version").Get<Label>()->text(), "Arena : 78595 Live");
        app.Tap("Title_KR/LoginUI/BtnLauncher");
        EXPECT_THAT(WaitForPopup(), HasSubstr(told));
    }
    // These values come from the last row, the only one that logs in with every field.
    EXPECT_EQ(MyUserData::instance().info->authid, "20001");
    EXPECT_EQ(PluginManager::ZtArenaToken, "x");
    EXPECT_EQ(ZorvikIABManager::GetArgument("arenaToken"), "x");
    GoToLogin();
    EXPECT_EQ(ZorvikIABManager::GetArgument("arenaToken"), "") << "the next player pays from another account";
    // Both are static and outlive the test, so later tests would otherwise start with this
    // launcher too.
    CommandLineReader::arguments.clear();
    Platform::SetInstance(nullptr);
}

TEST_F(LoginTest, ARegionHasAPlatformOfItsOwn) {
    // The market is static as well: it changes before the client restarts, and its old value is
    // kept to be put back at the end.
    const auto market = std::exchange(CurrentBundleVersion::targetMarket, EnumData::CountryCode::CHN);
    std::string told;
    app.server().Answer("/user/login", [&](const JsonObject& arguments) -> json::value {
        told = std::to_string(arguments.Get("channelType", 0));
        return {{"success", false}, {"errorType", "Limited channel"}};
    });
    GoToLogin();
    app.SavePicture("login_region");
    app.Tap("Title_KR/LoginUI/Region/BtnRegion");
    // This refusal is written into a label on the login screen, not into a popup. The label may
    // not be there yet, hence the check for null.
    EXPECT_TRUE(app.WaitUntil([&] {
        const Object* const log = app.stage().Find("Title_KR/LoginUI/LoginLog");
        return log && log->Get<Label>()->text() == "Access is limited.";
    }));
    // A request without the channel would give "0" and no request at all an empty text, so "1"
    // shows that the client sent it.
    EXPECT_EQ(told, "1") << "the client names the platform's channel";
    CurrentBundleVersion::targetMarket = market;
}
