/*
 * Plays the publisher's library with scripted answers and checks what the plugin layer makes of
 * them: results of logging in, accounts, permissions, quitting and fault reports. Methods without
 * a script fall through to the desktop platform. Routines need a component to run on, so the tests
 * start them on an Asker and step the application until an answer, a popup or a number of calls
 * shows up.
 */
#include "net/plugin_manager.h"

#include <gmock/gmock.h>

#include <thread>

#include "core/client_const.h"
#include "core/resource_manager.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "net/platform.h"
#include "support/test_application.h"
#include "ui/popups/panel_popup_2buttons.h"

using namespace engine;
using PluginManager::AccountResult;

namespace {

// A desktop platform that gives the answers of the test, from another thread.
struct ScriptedPlatform : DesktopPlatform {
    std::future<json::value> Call(std::string_view method, const json::array& arguments) override {
        // Noted before the script is looked up, so that calls left to the desktop platform count
        // too.
        called.emplace_back(method);
        latest = arguments;
        const auto answer = answers.find(method);
        if (answer == answers.end()) return DesktopPlatform::Call(method, arguments);
        std::promise<json::value> result;
        // Joined at once, so the thread has finished with the answer and the promise before either
        // changes. The future is therefore ready when it is returned.
        std::thread([&] { result.set_value(ParseJson(answer->second.front())); }).join();
        // Answers are used from the front, but the last is never removed: with {a, b} the calls
        // get a, b, b and so on.
        if (answer->second.size() > 1) answer->second.erase(answer->second.begin());
        return result.get_future();
    }
    std::map<std::string, std::vector<std::string>, std::less<>> answers;  // by method; the last answer stays
    std::vector<std::string> called;
    json::array latest;  // the arguments of the last call
};

struct Asker : Component {
    // Takes the routine by value, so that it lives as long as this one waits for it. The answer is
    // written through a pointer and has to outlive the wait.
    template <class T>
    Routine Keep(RoutineOf<T> asked, std::optional<T>* answer) {
        *answer = co_await std::move(asked);
    }
};

struct PluginManagerTest : testing::Test {
    PluginManagerTest() {
        ResourceManager::instance();
        app.MakeUIRoot();
        auto own = std::make_unique<ScriptedPlatform>();
        // The raw pointer lets tests change the script after the ownership has passed to Platform.
        platform = own.get();
        Platform::SetInstance(std::move(own));
    }
    // Runs before the members are destroyed, so the scripted platform is taken out while app still
    // exists.
    ~PluginManagerTest() override { Platform::SetInstance(nullptr); }

    // Turns a routine into a plain call by stepping the application until it ends. If time runs
    // out the test is marked as failed but goes on, with a default value.
    template <class T>
    T Wait(RoutineOf<T> asked) {
        std::optional<T> answer;
        auto* const asker = app.stage().Create("asker")->Add<Asker>();
        asker->StartRoutine(asker->Keep(std::move(asked), &answer));
        EXPECT_TRUE(app.WaitUntil([&] { return answer.has_value(); }));
        return answer.value_or(T());
    }

    TestApplication app;
    ScriptedPlatform* platform;
};

}  // namespace

TEST_F(PluginManagerTest, ReadsTheAnswersOfThePublishersLibrary) {
    // A missing errorCode counts as 0, while null is a failure. Codes other than 0 can be good
    // news too: 10011 still lets a login succeed.
    const std::tuple<const char*, const char*, AccountResult> entries[] = {
        {"enterKiv", R"({"errorCode":0})", AccountResult::succeeded},
        {"enterKiv", "{}", AccountResult::succeeded},
        {"enterKiv", "null", AccountResult::failed},
        {"enterKiv", R"({"errorCode":-9})", AccountResult::maintenance},
        {"enterKiv", R"({"errorCode":90015})", AccountResult::authCrash},
        {"login", R"({"errorCode":10011})", AccountResult::succeeded},
        {"login", R"({"errorCode":10006})", AccountResult::canceled},
        {"login", R"({"errorCode":5})", AccountResult::failed},
        {"getUserInfo", R"({"errorCode":90015})", AccountResult::authCrash},
    };
    for (const auto& [method, answer, result] : entries) {
        SCOPED_TRACE(answer);
        // Replaces the whole script, so each row has one scripted method and the desktop platform
        // answers the rest.
        platform->answers = {{method, {answer}}};
        EXPECT_EQ(Wait(std::string_view(method) == "enterKiv" ? PluginManager::EnterKivReq()
                       : std::string_view(method) == "login"  ? PluginManager::LoginReq()
                                                              : PluginManager::GetUserInfoReq()),
                  result);
    }

    // The login itself is left to the desktop platform; the account's values come from
    // getUserInfo, and 7, t and c join to \"7tc\".
    platform->answers = {{"getUserInfo", {R"({"result":{"qbsn":"7","qbToken":"t","brxCode":"c",
                                              "qbsnUserInfo":{"email":"a@b"}}})"}}};
    EXPECT_EQ(Wait(PluginManager::LoginReq()), AccountResult::succeeded);
    EXPECT_EQ(PluginManager::BRXqbsn + PluginManager::BRXKivToken + PluginManager::BRXCode, "7tc");
    EXPECT_EQ(PluginManager::GetKivLoginMailAddr(), "a@b");
}

TEST_F(PluginManagerTest, AsksWhetherToKeepAnAccountThatIsBeingClosed) {
    platform->answers = {{"login", {R"({"errorCode":1301})"}}};
    for (const bool keeps : {false, true}) {
        std::optional<AccountResult> result;
        // Started by hand instead of through Wait, which would not return before the popup is
        // answered.
        auto* const asker = app.stage().Create("asker")->Add<Asker>();
        asker->StartRoutine(asker->Keep(PluginManager::LoginReq(), &result));
        const auto find = [&] { return app.stage().FindComponent<PanelPopup2Buttons>(); };
        ASSERT_TRUE(app.WaitUntil([&] { return find() != nullptr; }));
        app.Step(10);
        app.Tap(*find()->Part(keeps ? "2btn/btn_yes" : "2btn/btn_cancel"));
        ASSERT_TRUE(app.WaitUntil([&] { return result.has_value(); }));
        EXPECT_EQ(*result, keeps ? AccountResult::succeeded : AccountResult::canceled);
    }
}

TEST_F(PluginManagerTest, AnAccountOutlivesLostSettingsButNotAWeekAfterItWasClosed) {
    const auto logIn = [&] {
        EXPECT_EQ(Wait(PluginManager::LoginReq()), AccountResult::succeeded);
        return PluginManager::BRXqbsn;
    };
    const std::string account = logIn();
    // Wipes the settings, so the account has to come back from its file.
    app.preferences().DeleteAll();
    EXPECT_EQ(logIn(), account);
    app.preferences().SetText(ClientConst::STORED_UID_KEY, account);  // as each login does
    // Now the file is of no use, and the stored uid has to bring the same account back.
    ASSERT_TRUE(app.files().Write("account", ""));
    EXPECT_EQ(logIn(), account) << "the file was damaged";
    EXPECT_EQ(Wait(PluginManager::UnregisterService()), AccountResult::succeeded);
    // Moves the closing back by 8 days, one more than the week in which the account can still be
    // had.
    app.preferences().SetText("LOCAL_ACCOUNT_CLOSED_AT",
                              (DateTime::UtcNow() - TimeSpan::FromDays(8)).ToString());
    EXPECT_NE(logIn(), account);
}

TEST_F(PluginManagerTest, AsksForPermissionsUntilThePlayerAgrees) {
    // An empty list, a -1 and a null all count as not granted; only the fourth request brings the
    // 0 that grants it. That last answer stays, so the microphone request further down is granted
    // too.
    platform->answers = {
        {"requestPermissions",
         {R"({"grantResults":[]})", R"({"grantResults":[-1]})", "null", R"({"grantResults":[0]})"}},
        {"ShouldShowRequestPermissionRationale", {R"({"result":0})", R"({"result":0})", R"({"result":2})"}}};
    const auto countRequests = [&] { return std::ranges::count(platform->called, "requestPermissions"); };
    auto* const asker = app.stage().Create("asker")->Add<Asker>();
    const RoutineHandle asking = asker->StartRoutine(PluginManager::RequestPermissions());
    ASSERT_TRUE(app.WaitUntil([&] { return countRequests() == 3; }));
    // Time enough for a fourth request, which must not come by itself.
    app.Step(100);
    EXPECT_EQ(countRequests(), 3) << "only the device's settings can help after three requests";
    // Stands for the player's wish to try again, and releases the routine that has been waiting
    // since the third request.
    PluginManager::RetryPermissionRequest(true);
    EXPECT_TRUE(app.WaitUntil([&] { return !asking.IsRunning(); }));
    EXPECT_EQ(countRequests(), 4);
    EXPECT_EQ(platform->latest.at(1), 0);
    EXPECT_TRUE(Wait(PluginManager::RequestPermission("android.permission.RECORD_AUDIO")));
    EXPECT_EQ(platform->latest.at(1), 2) << "the library tells the microphone by this number";
}

TEST_F(PluginManagerTest, AsksBeforeLeavingTheGame) {
    // Cancel has to come first: the check at the top of the second round then shows that it did
    // not quit the game, which the yes does for good.
    for (const char* const button : {"2btn/btn_cancel", "2btn/btn_yes"}) {
        EXPECT_FALSE(app.IsQuitting());
        PluginManager::ShowEndingBanner();
        app.Step(10);
        app.Tap(*app.stage().FindComponent<PanelPopup2Buttons>()->Part(button));
        app.Step(10);
    }
    EXPECT_TRUE(app.IsQuitting());
}

TEST_F(PluginManagerTest, ReportsEveryFaultOnce) {
    const LogCapture log;
    PluginManager::CrashReport_Init();
    const auto reports = [&] { return std::ranges::count(platform->called, "recordCustomException"); };
    // Lets faults that were logged earlier be reported first, so that they don't count towards the
    // difference.
    app.Step(70);
    const auto before = reports();  // whatever earlier tests have logged
    LogWarning("Patcher: slow");
    LogError("Patcher: no room");
    // Twice as long as the wait above, so a second report of the same error would have time to
    // show. The warning adds none.
    app.Step(140);
    EXPECT_EQ(reports(), before + 1);
}
