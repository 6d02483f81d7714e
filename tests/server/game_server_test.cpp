#include "server/game_server.h"

#include <gtest/gtest.h>

#include "data/tables/battle_formations.h"
#include "engine/files/settings.h"
#include "engine/log.h"
#include "engine/web/web.h"
#include "net/packet_cipher.h"
#include "sample_data.h"
#include "server/call.h"
#include "server/people/accounts.h"
#include "support/content_folder.h"
#include "support/lord_at_home.h"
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

namespace {

// A server that several players share, each with a program of their own.
struct SharedServer : testing::Test {
    using Player = std::shared_ptr<CookieStore>;

    WebCall Send(const Player& player, const std::string& path, std::string body) {
        return app.web().Send(
            {.url = app.server().url() + path, .method = "POST", .body = std::move(body), .cookies = player});
    }
    std::string Ask(const Player& player, const std::string& path, std::string body) {
        const WebCall call = Send(player, path, std::move(body));
        EXPECT_TRUE(app.WaitUntil([&] { return call.IsDone(); }));
        return call.answer().body;
    }
    std::string ErrorOf(const std::string& answer) {
        const json::value reply = ParseJson(answer);
        return JsonObject(reply).Get("success", false) ? "" : JsonObject(reply).Get("errorType", "?");
    }
    Player LogIn(const std::string& name) {
        auto player = std::make_shared<CookieStore>();
        EXPECT_EQ(ErrorOf(Ask(player, "/user/login", R"({"authID":")" + name + "\"}")), "");
        return player;
    }

    const SampleData data;
    TestApplication app;
    const Player one = LogIn("30001"), other = LogIn("30002");
};

}  // namespace

TEST_F(SharedServer, AnswersEverybodyWhateverOneSends) {
    const auto guilds = [](int count) {
        std::string list = "1";
        for (int i = 1; i < count; ++i) list += ",1";
        return R"({"guildListId":[)" + list + "]}";
    };
    const std::string text(900'000, 'x');
    const struct {
        const char* path;
        std::string body, error;
    } attacks[] = {
        {"/guildWar/getGuildInfos", guilds(480'000), "too long"},
        {"/iab/purchaseProduct/", R"({"purchaseMap":{"orderId":")" + text + "\"}}", "too long"},
        {"/iab/purchaseProduct/", R"({"purchaseMap":{"orderId":")" + text.substr(0, 1000) + "\"}}",
         "invalid id"},
        {"/quickBattleDeck/get", R"({"battleType":4711,"fieldId":1})", "no such field"},
        {"/quickBattleDeck/get", R"({"battleType":1,"fieldId":4711})", "no such field"},
        {"/user/setRepresentDeck", R"({"units":[{"u":0,"s":9000000000000000000}]})", "bad request"},
    };
    for (const auto& [path, body, error] : attacks) {
        SCOPED_TRACE(path);
        const auto begin = std::chrono::steady_clock::now();
        const WebCall attack = Send(one, path, body);
        EXPECT_EQ(ErrorOf(Ask(other, "/user/heartBeats", "{}")), "");
        EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5));
        ASSERT_TRUE(app.WaitUntil([&] { return attack.IsDone(); }));
        EXPECT_EQ(ErrorOf(attack.answer().body), error);
    }
    const json::value told = ParseJson(Ask(one, "/guildWar/getGuildInfos", guilds(1000)));
    EXPECT_LE(told.at("packet").at("guild_war").at("guildInfoList").as_array().size(), 1u);
}

TEST_F(SharedServer, KeepsOneDeckForEachWar) {
    const std::string deck = R"({"deck_srl":0,"war_id":0,"group_srl":0,"unit_list":[],"formation_name":")" +
                             std::string(Rows<BattleFormation>().begin()->name) + "\"}";
    for (int i = 0; i < 3; ++i) EXPECT_EQ(ErrorOf(Ask(one, "/pvp/setPvpFormationGroupDeck", deck)), "");
    app.server().Visit([](World& world) { EXPECT_EQ((*FindAccount(world, "30001"))["pvpDecks"].size(), 1); });
}

TEST_F(SharedServer, KeepsLittleOfStrangersAndFiles) {
    const auto stranger = std::make_shared<CookieStore>();
    Ask(stranger, "/option/getConstData", " {}");
    EXPECT_TRUE(stranger->Get(app.server().url()).empty()) << "only players have sessions";

    int newcomers = 0;
    for (int i = 0; i < 15; ++i)
        newcomers +=
            ErrorOf(Ask(stranger, "/user/login", R"({"authID":"4)" + std::to_string(1000 + i) + "\"}")) == "";
    EXPECT_GT(newcomers, 0);
    EXPECT_LT(newcomers, 10);
    LogIn("30001");

    for (int i = 0; i < 25; ++i)
        EXPECT_EQ(ErrorOf(Ask(other, "/log/clientFile", R"({"fileContent":"AAAA"})")), "");
    int files = 0;
    for (const auto& file : std::filesystem::directory_iterator(app.files().FullPath("server")))
        files += file.path().extension() == ".zip";
    EXPECT_EQ(files, 20);
}

TEST(PacketCipher, LeavesWhatUnfoldsToMoreThanItsLimit) {
    TestApplication app;
    const PacketCipher client(app.settings()), server(app.settings(), 1000);
    PacketSession session;
    for (const int length : {500, 2000}) {
        const std::string body = R"({"text":")" + std::string(static_cast<std::size_t>(length), 'x') + "\"}";
        const auto packed = client.Encipher(body, session, true);
        ASSERT_TRUE(packed && packed->size() < 1000);
        if (length < 1000)
            EXPECT_EQ(ToJson(server.Decipher(*packed, session, true)), body);
        else
            EXPECT_THROW(server.Decipher(*packed, session, true), JsonError);
    }
}

namespace {
int given = 0;
const Serves counted{{"/test/count", [](Call& call) { call.reply["count"] = ++given; }}};
}  // namespace

// The client asks again, at first by itself, whether its request or the answer got lost: nothing happens
// twice.
TEST_F(LordAtHome, DoesOnceWhatIsAskedOverABadLine) {
    given = 0;
    std::vector<std::pair<int, int>> losses(100, {0, 1});
    losses.insert(losses.begin(), {{1, 0}, {4, 1}, {0, 3}});
    for (const auto& [requests, answers] : losses) {
        SCOPED_TRACE(testing::Message() << requests << " requests, " << answers << " answers lost");
        app.server().LoseLine(mine.info->uid, requests, answers);
        const int before = given;
        Reply reply = Reply::Dropped();
        HttpRequest::Send("/test/count", {}, [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] {
            const auto* const question = app.stage().Find("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
            if (question && Util::GetInputState()) app.Tap(*question);
            return !reply.wasDropped();
        }));
        ASSERT_EQ(reply.body().Get("count", 0), before + 1) << reply.errorType();
    }
    EXPECT_EQ(given, static_cast<int>(losses.size()));
}
