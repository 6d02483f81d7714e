/*
 * Checks how the server's world is kept. The first tests work on a world of their own in a
 * temporary folder: they change records, commit or roll back, open the file again and compare. The
 * others let a client log in and send requests, and look both at the client's data and, through
 * Visit, at the server's. The request for a harvest joins the two, since it can be refused after
 * it has changed something.
 */
#include "server/world.h"

#include <gmock/gmock.h>

#include "core/build.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "engine/log.h"
#include "net/http_request.h"
#include "net/server_setting.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "sample_data.h"
#include "server/call.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/people/accounts.h"
#include "support/temporary_folder.h"
#include "support/test_application.h"

namespace {

// The changes come before the check, so a refusal must undo them: an amount of 700 adds food and
// takes the town away, and afterwards neither may be seen.
void HarvestOrFail(Call& call) {
    const int amount = call.arguments.Get("amount", 0);
    call.player.ChangeUser()["food"] = NumberOf(call.player.user(), "food") + amount;
    call.player["towns"].Remove(4500003);
    // The text reaches the client as the error type of the refused reply.
    Require(amount < 100, "too much");
    call.packet["harvested"] = amount;
}
const Serves test({{"/test/harvest", HarvestOrFail}});

}  // namespace

TEST(World, TakesGoldForMissingSilverOnly) {
    using EnumData::GoodsType;
    const TemporaryFolder folder;
    World world(folder.path() / "world");
    Holder& player = world.Of(10001);
    for (const auto& [good, amount] : {std::pair("silver", 100), {"gold", 3}, {"stamp", 5}})
        player.ChangeUser()[good] = amount;
    // The player has 100 silver, so 501 are missing. Two gold pieces would pay for 500, therefore
    // it takes three. What the third is worth beyond that isn't paid back.
    Pay(player, GoodsType::Silver, 601);
    EXPECT_EQ(GoodsOf(player, GoodsType::Silver), 0);
    EXPECT_EQ(GoodsOf(player, GoodsType::Gold), 0) << "a gold piece pays for 250 silver, rounded up";
    EXPECT_THROW(Pay(player, GoodsType::Silver, 1), Refusal);
    player.ChangeUser()["gold"] = 3;
    // Gold stands in for silver only: with 5 stamps and 3 gold pieces, 6 stamps can't be paid.
    EXPECT_THROW(Pay(player, GoodsType::Stamp, 6), Refusal);
}

TEST(World, KeepsWhatARequestHasChangedAndNothingOfARefusedOne) {
    const TemporaryFolder folder;
    const auto file = folder.path() / "server/world";
    {
        World world(file);
        // Each kind of record is numbered for itself, from 1, and the number is written into the
        // record as "srl".
        json::object& item = world.Of(10001)["items"].Add({{"amount", 3}});
        EXPECT_EQ(item.at("srl").to_number<int>(), 1);
        // Records whose kind begins with an underscore are kept in the file but not told to the
        // client. They are missing in the news below and are there again after the restart.
        world.Of(10001)["_note"].Add({{"secret", 1}});
        world.Commit();
        EXPECT_EQ(ToJson(world.Of(10001).TakeNews()),
                  R"({"items":{"upserted":[{"amount":3,"srl":1,"user_id":10001}],"deleted":[]}})");

        world.Of(10001)["items"].Change(1)["amount"] = 5;
        world.Commit();
        // All only reads. The news may go out once, to the player himself, so nobody else's look
        // may use it up.
        world.Of(10001).All();  // another player's look at the records leaves the news
        EXPECT_FALSE(world.Of(10001).TakeNews().empty());

        world.Of(10001)["items"].Change(1)["amount"] = 9;
        world.Of(10001)["items"].Add({{"amount", 1}});
        // Takes back the 9 as well as the added item. If the item survived, the size after the
        // restart would be 2.
        world.RollBack();
        EXPECT_TRUE(world.Of(10001).TakeNews().empty());

        world.Of(10001)["items"].Change(1)["amount"] = 4;
        world.Commit();
    }
    // The server was killed while it wrote the next line.
    std::ofstream(file, std::ios::app) << R"([[10001,"items",1,{"srl":1,"amo)";
    // A line that breaks off is left out, and what was committed before it counts: one item, with
    // the amount 4.
    World again(file);
    EXPECT_EQ(again.Of(10001)["items"].size(), 1);
    EXPECT_EQ(NumberOf(again.Of(10001)["items"][1], "amount"), 4);
    EXPECT_EQ(again.Of(10001)["_note"].size(), 1);
    again.Of(10001)["items"].Remove(1);
    again.Commit();
    EXPECT_EQ(ToJson(again.Of(10001).TakeNews()), R"({"items":{"upserted":[],"deleted":[{"srl":1}]}})");
    static_cast<void>(World(file));  // writes the file anew, without the removed item
    World last(file);
    // The removed item had the number 1 and is no longer in the file, yet the next one gets 2.
    // Numbers must not be used again, because other records may still refer to them.
    EXPECT_EQ(Number(last.Of(10001)["items"].Add({}), "srl"), 2)
        << "a treasure set may still name the item that is gone";
    last.Drop(10001);
    // A world that is opened after the drop must not know the player any more, so the drop has to
    // reach the file.
    EXPECT_EQ(World(file).Find(10001), nullptr);
}

TEST(World, HasLimitsForAPlayersRecordsAndForItsFile) {
    const TemporaryFolder folder;
    const auto file = folder.path() / "world";
    World world(file);
    // Eight such texts, four decks and four posts, make 1,000,000 characters and still fit. The
    // ninth makes 1,125,000 and is too much.
    const std::string text(125'000, 'x');
    const auto hasRoom = [&](std::uint64_t uid) {
        try {
            world.RequireRoom(uid);
        } catch (const Refusal&) {
            return false;
        }
        return true;
    };
    for (int i = 0; i < 4; ++i) {
        world.Of(10001)["decks"].Add({{"text", text}});
        world.common()["posts"].Add({{"user_id", 10001}, {"text", text}});
    }
    EXPECT_TRUE(hasRoom(10001));
    world.Commit();
    // The post is not committed yet. The limit has to see it before it is kept, so that the
    // request can still be refused.
    world.common()["posts"].Add({{"user_id", 10001}, {"text", text}});
    EXPECT_FALSE(hasRoom(10001)) << "what stands beside the player's own records counts, too";
    // Each player is measured by himself: what belongs to 10001 leaves the room of 10002
    // untouched.
    EXPECT_TRUE(hasRoom(10002));
    world.RollBack();
    world.Of(10001)["decks"].Remove(1);
    EXPECT_TRUE(hasRoom(10001)) << "less is always possible";
    world.Commit();

    // Each commit writes a record of more than 125,000 characters. If the file only grew, 320 of
    // them would come to 40 million, above the limit checked below, so it must be written anew in
    // between.
    for (int i = 0; i < 320; ++i) {
        world.Of(10001)["decks"].Change(2)["number"] = i;
        world.Commit();
    }
    EXPECT_LT(std::filesystem::file_size(file), 30'000'000u);
    // Reads the file afresh: the shortening may cost old states of a record but not the newest,
    // number 319.
    EXPECT_EQ(NumberOf(World(file).Of(10001)["decks"][2], "number"), 319);
}

TEST(World, LosesOnlyADamagedRecordAndSetsTheFileAside) {
    const TemporaryFolder folder;
    const auto file = folder.path() / "world";
    {
        World world(file);
        for (int i = 0; i < 4; ++i) world.Of(10001)["items"].Add({});
        world.Commit();
    }
    // A start that writes the file anew leaves each record in it once, so the damage below can't
    // be made good by an older line.
    World(file).Of(0);  // the next start writes the file anew
    engine::LogCapture log;
    for (const char* const kept : {".damaged", ".damaged2"}) {
        std::string text = *engine::ReadFile(file);
        // Six characters give way to two control characters, which no JSON text may contain as
        // they are. Only the first record is hurt.
        text.replace(text.find("srl"), 6, "\x01\x02");
        ASSERT_TRUE(engine::WriteFile(file, text));
        const int before = World(file).Of(10001)["items"].size();
        // The first round goes from four items to three, the second from three to two, as the file
        // was written anew without the lost one.
        EXPECT_EQ(before, std::string_view(kept) == ".damaged" ? 3 : 2);
        // The file is set aside just as it was found. The second one gets a number, so it doesn't
        // replace the first.
        EXPECT_EQ(engine::ReadFile(file.string() + kept), text);
    }
    EXPECT_GE(log.Count(engine::LogLevel::error), 2);
}

// A player who has come in through the wire, with the beginning of a lord.
struct ServedPlayer : testing::Test {
    // The environment variable is set for this login only, when the account begins. It is removed
    // again so that later tests don't start as lords by accident.
    ServedPlayer() {
        ::setenv("CLIENT_BEGINNING", "lord", 1);
        HttpRequest::Send("/user/login", {{"authID", std::string("20001")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
        ::unsetenv("CLIENT_BEGINNING");
    }
    // An empty reply counts as false, which is how the wait knows that the answer has come. The
    // login name goes along because the same helper logs in again.
    Reply Ask(const char* path, int amount) {
        Reply reply;
        HttpRequest::Send(path, {{"authID", std::string("20001")}, {"amount", amount}},
                          [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        return reply;
    }
    // Stands before the app, so the data are there before it starts and go only after it.
    const SampleData data;
    TestApplication app;
    MyUserData& mine = MyUserData::instance();
};

TEST_F(ServedPlayer, HearsOfWhatHasChanged) {
    EXPECT_EQ(mine.info->level(), 99);
    EXPECT_GT(mine.units->size(), 20);
    ASSERT_TRUE((*mine.towns)[4500003]);
    const int food = mine.info->food();

    EXPECT_TRUE(Ask("/test/harvest", 7).success());
    EXPECT_EQ(mine.info->food(), food + 7);
    EXPECT_FALSE((*mine.towns)[4500003]);

    const Reply refused = Ask("/test/harvest", 700);
    EXPECT_FALSE(refused.success());
    EXPECT_EQ(refused.errorType(), "too much");
    app.server().Visit([&](World& world) {
        // The server's own number is compared, too. The client could have the right one merely
        // because the refused reply brought no news.
        EXPECT_EQ(NumberOf(world.Find(mine.info->uid)->user(), "food"), food + 7);
        EXPECT_NE(world.Find(1001), nullptr) << "the world has the computer's nations";
    });
}

TEST_F(ServedPlayer, KeepsTheWorldWithThePedlarsShopOpen) {
    app.server().Visit([&](World& world) {
        (*world.Find(mine.info->uid))["_pedlar"].ChangeOrAdd(1)["until"] = "2999-01-01 00:00:00";
    });
    // The second login meets an open shop in the player's records and has to tell its end. The
    // same player number below shows that no new account was begun.
    const Reply again = Ask("/user/login", 0);
    EXPECT_EQ(again.body().Get("packManLimitTime", ""), "2999-01-01 00:00:00");
    EXPECT_EQ(again.packet().Object("myData").Object("user").Get("user_id", std::uint64_t{0}),
              mine.info->uid);
}

TEST_F(ServedPlayer, CanComeBackToAClosedAccountForAWeek) {
    // Closes the account, lets the days go by and logs in again. The answer is true if the login
    // had to create a player.
    const auto isNewAfter = [&](int days) {
        EXPECT_TRUE(Ask("/user/unregist", 0).success());
        app.server().Visit([&](World& world) { world.PassTime(TimeSpan::FromDays(days)); });
        return Ask("/user/login", 0).packet().Get("userCreated", false);
    };
    // Six days lie within the week, so the old account comes back. Eight days, at the end of the
    // test, lie beyond it.
    EXPECT_FALSE(isNewAfter(6));
    app.server().Visit([&](World& world) {  // an older world still has this note of a player who came back
        (*world.Find(mine.info->uid))["auth"].Change(0)["closed"] = "2025-01-01 00:00:00";
    });
    // The default is true, so a reply without the member fails instead of passing unnoticed.
    EXPECT_FALSE(Ask("/user/login", 0).packet().Get("userCreated", true));
    EXPECT_TRUE(isNewAfter(8));
}

TEST_F(ServedPlayer, CantHarmOthersWithNamesAndLetters) {
    const auto send = [&](const char* path, RequestArguments arguments) {
        Reply reply;
        HttpRequest::Send(path, std::move(arguments), [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        return reply.success();
    };
    // Refused are an empty name, one of 13 letters, a colour code in brackets, a line break and a
    // blank.
    for (const std::string& name : {std::string(), std::string(13, 'a'), std::string("[ff0000]a"),
                                    std::string("a\nb"), std::string("a b")})
        EXPECT_FALSE(send("/user/changeNationName", {{"aftNationName", name}})) << name;
    app.server().Visit([](World& world) {
        // The world has a player 1001, but a login name of the same digits must not lead to him.
        EXPECT_EQ(FindAccount(world, "1001"), nullptr) << "nobody logs in as one of the computer's people";
        // Gives the receiver an account with a name and a login. Both matter: the letter is
        // addressed by the name, and without the login he counts as gone.
        json::object& account = world.Of(10001)["auth"].ChangeOrAdd(0);
        account["nation_name"] = "받는나라";
        account["auth_id"] = "20099";
    });
    const auto sendLetter = [&] {
        return send(
            "/mail/sendMail",
            {{"mailData", ToJson({{"receiver_name", "받는나라"}, {"title", "a"}, {"message", "b"}})}});
    };
    int sent = 0;
    for (int i = 0; i < 15; ++i) sent += sendLetter();
    // Of fifteen letters in a row only ten go out, and the remaining five are refused.
    EXPECT_EQ(sent, 10);
    app.server().Visit([](World& world) {
        // Time must pass first. Otherwise the next refusal could come from the limit and would say
        // nothing about the closed account.
        world.PassTime(TimeSpan::FromMinutes(2));
        world.Of(10001)["auth"].Change(0).erase("auth_id");
    });
    EXPECT_FALSE(sendLetter()) << "the account was closed for good";
    // The receiver still has no login. Now he belongs to the computer's people in a guild, and
    // that alone makes him reachable again.
    app.server().Visit(
        [](World& world) { world.common()["guildMembers"].ChangeOrAdd(10001)["computer"] = 1; });
    EXPECT_TRUE(sendLetter()) << "the guild's other people can be answered";
}

TEST_F(ServedPlayer, GetsWhatACouponIsWorthOnce) {
    const auto use = [&](const char* code) {
        Reply reply;
        HttpRequest::Send("/coupon/useCoupon", {{"couponNum", std::string(code)}},
                          [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        // Success is an empty text. A refusal without a message gives "no reason", so it can't be
        // taken for success.
        return reply.success() ? "" : reply.body().Object("result").Get("resultMessage", "no reason");
    };
    const auto letters = [&] {
        int count = 0;
        app.server().Visit([&](World& world) { count = (*world.Find(mine.info->uid))["_mails"].size(); });
        return count;
    };
    const int before = letters();
    EXPECT_EQ(use("AUTUMN"), "사용할 수 없는 쿠폰 번호입니다.");
    EXPECT_EQ(use("welcome"), "");
    // Upper and lower case make the same code, so this is the second use and not a new coupon.
    EXPECT_EQ(use("WELCOME"), "이미 보상을 받았습니다.");
    // Three attempts, one letter: neither the unknown code nor the repeated one may send a reward.
    EXPECT_EQ(letters(), before + 1);
}
