#include "server/game_server.h"

#include <gtest/gtest.h>

#include "engine/files/settings.h"
#include "engine/log.h"
#include "engine/web/web.h"
#include "support/content_folder.h"
#include "support/test_application.h"

using namespace engine;

TEST(GameServer, AnswersFromFilesAndFromCode) {
    const ContentFolder content = {
        {"server/town/list.json", R"({"success":true,"packet":{"srl":9007199254740993}})"},
        {"server/patch/a.zip", "bytes"}};
    TestApplication app(content);
    app.server().Answer("/town/harvest", [](const JsonObject& arguments) {
        return json::value{{"success", true}, {"packet", {{"srl", arguments.Get("srl", 0)}}}};
    });
    const auto ask = [&](const std::string& path, const std::string& method, const std::string& body) {
        const WebCall call = app.web().Send(
            {.url = app.settings().Text("GAME_SERVER_HOST_URL") + path, .method = method, .body = body});
        EXPECT_TRUE(app.StepUntil([&] { return call.IsDone(); }));
        return call.answer().body;
    };
    EXPECT_EQ(ask("/town/list", "POST", ""), R"({"success":true,"packet":{"srl":9007199254740993}})");
    EXPECT_EQ(ask("/patch/a.zip", "GET", ""), "bytes");
    EXPECT_EQ(ask("/town/harvest", "POST", R"({"srl":7})"), R"({"success":true,"packet":{"srl":7}})");
    LogCapture log;
    EXPECT_NE(ask("/unknown", "POST", "").find(R"("success":false)"), std::string::npos);
    EXPECT_EQ(ask("/../tests/main.cpp", "GET", ""), "");
    EXPECT_EQ(log.Count(LogLevel::warning), 2);
}
