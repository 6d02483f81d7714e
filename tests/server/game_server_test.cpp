/*
 * Checks the game server by sending it requests as clients do, and by looking into its world
 * through Visit where an answer wouldn't show enough. In the shared fixture each player is a
 * cookie store that goes along with every request, so several can use one server. Some tests first
 * prepare an unusual state directly in the world and then judge the errorType of an answer. The
 * last ones lose requests or answers on the way and count how often a handler runs.
 */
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
#include "server/people/mail.h"
#include "support/content_folder.h"
#include "support/lord_at_home.h"
#include "support/test_application.h"

using namespace engine;

TEST(GameServer, AnswersFromFilesAndFromCode) {
    // The srl is 2 to the power of 53 plus 1, which a double can't hold, so it would come back
    // changed if it passed through floating point.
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
    // Started only now, so that the two warnings counted below belong to the two requests that
    // follow.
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
    // An empty result means success; a refusal without an errorType gives a question mark, so that
    // it can't pass for success.
    std::string ErrorOf(const std::string& answer) {
        const json::value reply = ParseJson(answer);
        return JsonObject(reply).Get("success", false) ? "" : JsonObject(reply).Get("errorType", "?");
    }
    Player LogIn(const std::string& name) {
        auto player = std::make_shared<CookieStore>();
        EXPECT_EQ(ErrorOf(Ask(player, "/user/login", R"({"authID":")" + name + "\"}")), "");
        return player;
    }

    // The order matters, as members are made from top to bottom: the application has to stand
    // before the logins that go through it.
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
    // Each request with the errorType it must get. The two purchases differ only in length:
    // 900,000 characters are refused for their size, 1000 get past that and fail as an id.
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
        // Not waited for, so that the other player's heartbeat is sent while this request may
        // still be under way.
        const WebCall attack = Send(one, path, body);
        EXPECT_EQ(ErrorOf(Ask(other, "/user/heartBeats", "{}")), "");
        EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(5));
        ASSERT_TRUE(app.WaitUntil([&] { return attack.IsDone(); }));
        EXPECT_EQ(ErrorOf(attack.answer().body), error);
    }
    // A thousand times the same guild fits the length, but may bring one entry at most, so the
    // answer doesn't grow with repetitions.
    const json::value told = ParseJson(Ask(one, "/guildWar/getGuildInfos", guilds(1000)));
    EXPECT_LE(told.at("packet").at("guild_war").at("guildInfoList").as_array().size(), 1u);
}

// Everything that handlers look for in a request, each with this value.
static json::object ArgumentsOf(const json::value& value) {
    json::object arguments;
    for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCE_FOLDER "/src/server")) {
        std::string source = ReadFile(file.path()).value_or("");
        std::size_t begin = source.find('"');
        // Each quotation mark ends one piece and begins the next, so the text between two literals
        // is looked at as well. From "uid", "name" come uid, a comma with a space, and name; the
        // filter drops the middle one.
        for (std::size_t end; (end = source.find('"', begin + 1)) != source.npos; begin = end) {
            const std::string_view name = std::string_view(source).substr(begin + 1, end - begin - 1);
            if (name.size() < 30 &&
                std::ranges::all_of(name, [](char c) { return std::isalnum(c) || c == '_'; }))
                arguments[name] = value;
        }
    }
    return arguments;
}

// A request can come at any moment: without a battle, a guild or a season, without arguments, or about what
// isn't there. It is carried out or refused, and the server lives on.
TEST_F(SharedServer, AnswersEachRequestWheneverItComes) {
    ::setenv("CLIENT_BEGINNING", "lord", 1);
    LogIn("30003");
    ::unsetenv("CLIENT_BEGINNING");
    std::vector<json::object> requests{{}};
    constexpr int town = 4500003;
    for (const json::value& value : {json::value(1), json::value(-1), json::value(town), json::value("[1]")})
        requests.push_back(ArgumentsOf(value));
    app.server().Visit([&](World& world) {
        SocketIoServer sockets;
        // Calls the handler directly, without the network. An exception counts as a refusal;
        // whatever returns counts as answered, even if its reply reports an error.
        const auto ask = [&](Holder& player, const std::string& path, const json::object& arguments) {
            world.sent.clear();
            Call call{arguments, world, player, sockets};
            try {
                Serves::Find(path)(call);
            } catch (const std::exception&) {
                return false;
            }
            return true;
        };
        Holder& member = *FindAccount(world, "30002");
        // Joins the first guild that takes the member, so that the handlers also meet a player who
        // has a guild.
        for (int guild = 1; !ask(member, "/guild/apply", {{"guild_id", guild}}); ++guild)
            ASSERT_LT(guild, 10);
        // Makes the membership part of the state to which the rollbacks below return; otherwise
        // the first of them would undo it.
        world.Commit();
        int answered = 0;
        for (const char* const account : {"30001", "30002", "30003"})
            for (const json::object& arguments : requests)
                for (const auto& [path, handler] : Serves::All()) {
                    // The account is looked up anew for each call, so no reference has to outlive
                    // a rollback.
                    answered += ask(*FindAccount(world, account), std::string(path), arguments);
                    world.RollBack();
                }
        EXPECT_GT(answered, 500);
    });
}

TEST_F(SharedServer, KeepsOneDeckForEachWar) {
    // All three requests carry deck_srl 0 and war_id 0, so they have to end up in one deck. The
    // formation's name comes from the table to be a valid one.
    const std::string deck = R"({"deck_srl":0,"war_id":0,"group_srl":0,"unit_list":[],"formation_name":")" +
                             std::string(Rows<BattleFormation>().begin()->name) + "\"}";
    for (int i = 0; i < 3; ++i) EXPECT_EQ(ErrorOf(Ask(one, "/pvp/setPvpFormationGroupDeck", deck)), "");
    app.server().Visit([](World& world) { EXPECT_EQ((*FindAccount(world, "30001"))["pvpDecks"].size(), 1); });
}

TEST_F(SharedServer, KeepsLittleOfStrangersAndFiles) {
    const auto stranger = std::make_shared<CookieStore>();
    Ask(stranger, "/option/getConstData", " {}");
    EXPECT_TRUE(stranger->Get(app.server().url()).empty()) << "only players have sessions";

    app.server().Visit([](World& world) {
        // Fills the server with accounts that do nothing. 40001 then becomes the opponent in a
        // siege of 30002, which sets it apart from 40000.
        for (int i = 0; i < 60; ++i) MakeAccount(world, std::to_string(40000 + i), {}, "", 0);
        json::object& siege = (*FindAccount(world, "30002"))["_battle"].ChangeOrAdd(1);
        SetAll(siege, {"battleSrl", "openSrl"}, 1);
        siege["opponent"] = FindAccount(world, "40001")->uid;
    });
    LogIn("50000");
    app.server().Visit([](World& world) {
        for (const char* const kept : {"30001", "30002", "40001", "40059", "50000"})
            EXPECT_TRUE(FindAccount(world, kept)) << kept;
        EXPECT_FALSE(FindAccount(world, "40000")) << "who does nothing makes way for others";
        EXPECT_FALSE(world.lastSeen.contains(FindAccount(world, "40059")->uid)) << "profiles tell it";
        // Each round gives the next player a registration of today and a battle, so that nobody is
        // left to make way and the next newcomer is turned away.
        for (int i = 0; i < 200; ++i) {
            Holder& busy = world.Of(world.NextPlayer());
            busy["auth"].ChangeOrAdd(0) = {{"reg_date", DateOf(world.Now())}};
            busy["_battle"].ChangeOrAdd(1)["battleSrl"] = 1;
        }
    });
    const auto join = [&] { return ErrorOf(Ask(stranger, "/user/login", R"({"authID":"50001"})")); };
    EXPECT_EQ(join(), "Fail to join");
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(1)); });
    EXPECT_EQ(join(), "");

    for (int i = 0; i < 25; ++i)
        EXPECT_EQ(ErrorOf(Ask(other, "/log/clientFile", R"({"fileContent":"AAAA"})")), "");
    int files = 0;
    for (const auto& file : std::filesystem::directory_iterator(app.files().FullPath("server")))
        files += file.path().extension() == ".zip";
    EXPECT_EQ(files, 20);
}

TEST_F(SharedServer, WhatOthersWriteTakesNobodysRoom) {
    app.server().Visit([](World& world) {
        Holder& receiver = *FindAccount(world, "30001");
        const int before = receiver["_mails"].size();
        SendMail(world, receiver, {{"type", 0}, {"sender_id", 2}, {"message", "a friend's"}});
        for (int i = 0; i < 1000; ++i)
            SendMail(world, receiver, {{"type", 0}, {"sender_id", 1}, {"message", std::string(20'000, 'x')}});
        // Of the 1001 letters sent, the box may grow by 100, and the friend's single one must be
        // among them although it came before the flood.
        EXPECT_EQ(receiver["_mails"].size(), before + 100);
        EXPECT_TRUE(receiver["_mails"].First("sender_id", 2)) << "whoever writes most makes way";
        // Now 106 writers send one letter each, so none of them stands out as writing most; the
        // letter that comes next must still be kept.
        for (int writer = 4; writer < 110; ++writer)
            SendMail(world, receiver, {{"type", 0}, {"sender_id", writer}, {"message", "one of many"}});
        SendMail(world, receiver, {{"type", 0}, {"sender_id", 3}, {"message", "a friend's"}});
        EXPECT_TRUE(receiver["_mails"].First("sender_id", 3)) << "no letter is lost as it comes";
        // Nor do old posts, which can't be deleted from outside the guild.
        world.common()["guildPosts"].Add(
            {{"guild_id", 9}, {"user_id", receiver.uid}, {"content", std::string(2'000'000, 'x')}});
        world.PassTime(TimeSpan::FromDays(8));
    });
    EXPECT_EQ(ErrorOf(Ask(one, "/quickBattleDeck/get", R"({"battleType":1,"fieldId":0})")), "");
    // The login after these eight days must leave fewer than ten letters in the box.
    LogIn("30001");
    app.server().Visit([](World& world) { EXPECT_LT((*FindAccount(world, "30001"))["_mails"].size(), 10); });
}

// Only the server's cipher is given the limit of 1000. The bodies have 511 and 2011 characters,
// eleven more than the run of x.
TEST(PacketCipher, LeavesWhatUnfoldsToMoreThanItsLimit) {
    TestApplication app;
    const PacketCipher client(app.settings()), server(app.settings(), 1000);
    PacketSession session;
    for (const int length : {500, 2000}) {
        const std::string body = R"({"text":")" + std::string(static_cast<std::size_t>(length), 'x') + "\"}";
        const auto packed = client.Encipher(body, session, true);
        // Both packets are shorter than the limit, so a refusal comes from the unfolded length and
        // not from the packed one.
        ASSERT_TRUE(packed && packed->size() < 1000);
        if (length < 1000)
            EXPECT_EQ(ToJson(server.Decipher(*packed, session, true)), body);
        else
            EXPECT_THROW(server.Decipher(*packed, session, true), JsonError);
    }
}

namespace {
int given = 0;
// The reply bears the number of the run: an answer that is sent again keeps its number, while a
// second run would raise it.
const Serves counted{{"/test/count", [](Call& call) { call.reply["count"] = ++given; }}};
}  // namespace

// The client asks again, at first by itself, whether its request or the answer got lost: nothing happens
// twice.
TEST_F(LordAtHome, DoesOnceWhatIsAskedOverABadLine) {
    given = 0;
    std::vector<std::pair<int, int>> losses(100, {0, 1});
    // Three harder or different cases come before the hundred with one lost answer: one lost
    // request, four requests and an answer, three answers. That makes 103.
    losses.insert(losses.begin(), {{1, 0}, {4, 1}, {0, 3}});
    for (const auto& [requests, answers] : losses) {
        SCOPED_TRACE(testing::Message() << requests << " requests, " << answers << " answers lost");
        app.server().LoseLine(mine.info->uid, requests, answers);
        const int before = given;
        Reply reply = Reply::Dropped();
        HttpRequest::Send("/test/count", {}, [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] {
            // When the client stops asking by itself and shows its question, the test taps yes,
            // but only while input is allowed.
            const auto* const question = app.stage().Find("UI Root/Common_popup_btn2/Bg/2btn/btn_yes");
            if (question && Util::GetInputState()) app.Tap(*question);
            return !reply.wasDropped();
        }));
        ASSERT_EQ(reply.body().Get("count", 0), before + 1) << reply.errorType();
    }
    EXPECT_EQ(given, static_cast<int>(losses.size()));
}

// The cookie of the new session has come with the head of the lost answer, its keys haven't.
TEST_F(LordAtHome, LogsInOverABadLine) {
    Ask("/test/count", {});  // what the first login has led to is over
    // No request is lost, only the answer: the server has carried out the login while the client
    // knows nothing of it.
    app.server().LoseLine(mine.info->uid, 0, 1);
    EXPECT_TRUE(Ask("/user/login", {{"authID", std::string("20007")}}).success());
    EXPECT_TRUE(Ask("/test/count", {}).success());
}
