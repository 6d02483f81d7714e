// A player takes part in a war of the local server, as the client sees it.
#include "guildwar/backend/manager.h"

#include "guild/guild_manager.h"
#include "guildwar/lobby/popup_guild_war_battle_history.h"
#include "guildwar/war_turns.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "sample_data.h"
#include "server/game_server.h"
#include "server/guild/guild_war.h"
#include "support/test_application.h"

namespace GuildWar {

// One long story in which the stages build on each other: the guild applies for a town, the client
// logs in to the war that runs meanwhile, the player joins it and raises corps, the server forgets
// its wars twice, and the war ends with a victor. A stage can't be moved without looking at the
// state that the earlier ones left in the world.
TEST(GuildWarOfTheLocalServer, IsFoughtBesideTheComputer) {
    const SampleData data;
    TestApplication app;
    bool isIn = false;
    ::setenv("CLIENT_BEGINNING", "lord", 1);  // a lord leads a guild
    HttpRequest::Send("/user/login", {{"authID", std::string("20031")}}, [&](const Reply& reply) {
        GuildManager::OnGuildResponse(reply);
        isIn = true;
    });
    ASSERT_TRUE(app.WaitUntil([&] { return isIn; }));
    ::unsetenv("CLIENT_BEGINNING");
    GoWhereGuildsDeclareWar(app);  // guilds fight in the second world meanwhile
    constexpr int declaring = 15490001, fighting = 15490002, own = 15130011, others = 15130012;
    // Runs the app until the server has replied. A success gives an empty string, a refusal its
    // error type, and a wait without any reply gives "no answer", so silence can't pass for
    // success.
    const auto ask = [&](const char* path, int battleWorldId, int townId, int warNumber) {
        std::optional<std::string> refusal;
        HttpRequest::Send(path,
                          {{"season_detail_key", warNumber},
                           {"p_battleworld_id", battleWorldId},
                           {"p_guildwar_town_id", townId}},
                          [&](const Reply& reply) { refusal = reply.success() ? "" : reply.errorType(); });
        EXPECT_TRUE(app.WaitUntil([&] { return refusal.has_value(); }));
        return refusal.value_or("no answer");
    };
    EXPECT_EQ(ask("/guildWar/attend", declaring, 15130017, 0), "not linked town owner");
    EXPECT_EQ(ask("/guildWar/attend", declaring, own, 0), "");
    // The war for which the guild has just applied is over afterwards: the latest entry of the
    // history, read below, says that it was missed.
    GoWhereGuildsDeclareWar(app);
    EXPECT_EQ(ask("/guildWar/attend", declaring, own, 0), "") << "nobody has come to that war";
    app.server().Visit([&](::World& world) {
        // The last element by key is taken as the latest, which needs a history that isn't empty.
        const json::object& latest = std::prev(world.common()["guildHistory"].end())->second;
        EXPECT_EQ(JsonObject(latest).Get("how", ""), "guildWarMissed");
        // Pretends that the war of this number was really fought for the town. The same request
        // that has just succeeded after a missed war must then be refused after the next move.
        world.common()["_guildWarResults"].Add({{"season_detail_key", GuildWarNumber(world, declaring)},
                                                {"p_battleworld_id", declaring},
                                                {"p_guildwar_town_id", own}});
    });
    GoWhereGuildsDeclareWar(app);
    EXPECT_EQ(ask("/guildWar/attend", declaring, own, 0), "continuous adjacent attend");

    int number = 0;
    app.server().Visit([&](::World& world) { number = GuildWarNumber(world, fighting); });
    // Each of the three questions gets one thing wrong, first the world, then the number, then the
    // town, and both paths must refuse it in the same way.
    for (const char* const path : {"/guildWar/getWorldMetaData", "/guildWar/battleWorldJoin"}) {
        EXPECT_EQ(ask(path, declaring, own, number), "not at war") << "guilds still declare war";
        EXPECT_EQ(ask(path, fighting, own, number + 1), "not at war") << "the next war hasn't begun";
        EXPECT_EQ(ask(path, fighting, others, number), "not at war")
            << "the guild takes no part in the war for the other town";
    }

    std::optional<bool> isThere;
    Manager& war = Manager::instance();
    // Set before the login begins, as the result arrives through this callback. The optional tells
    // a login that failed from one that hasn't answered yet.
    war.OnLoginResult = [&](bool result) { isThere = result; };
    Manager::OnLogin(1, number, fighting, own);
    ASSERT_TRUE(app.WaitUntil([&] { return isThere.has_value(); }));
    ASSERT_TRUE(*isThere);
    DataTables& tables = *war.GetDataTable();
    ASSERT_TRUE(tables.myGuild());
    EXPECT_GT(tables.buildingDataTables.size(), 3);

    app.server().Visit([&](::World& world) {
        const auto sides = GuildWarSides(world, GuildManager::myGuildId(), fighting, own);
        // The second side is used right below, so it has to exist. A failed ASSERT leaves only
        // this lambda, not the test.
        ASSERT_GT(sides.size(), 1u);
        json::object& member = world.common()["guildMembers"].Change(WarriorsOf(world, sides[1]).front());
        const json::value computer = member.at("computer");
        // Without this mark the member counts as a player. The value was copied before, because
        // erasing it ends the life of the original, and it is put back so that the rest of the war
        // runs with the same members.
        member.erase("computer");
        EXPECT_EQ(GuildWarSides(world, GuildManager::myGuildId(), fighting, own), sides)
            << "a player has joined a guild that fights already";
        member["computer"] = computer;
    });

    std::optional<std::string> outcome;
    // The number of the answered request is ignored here, so only one order may be under way at a
    // time.
    war.onResponse.Add([&](int, const std::string& error) { outcome = error; });
    // The request in the argument is sent before the body runs. The reset therefore drops an older
    // answer, and the new one has to come while WaitUntil runs the app. A request that wasn't sent
    // shows as a negative index.
    const auto order = [&](int index) {
        outcome.reset();
        EXPECT_GE(index, 0);
        EXPECT_TRUE(app.WaitUntil([&] { return outcome.has_value(); }));
        return outcome.value_or("no answer");
    };
    EXPECT_NE(order(war.RequestCreateUser()), "") << "the player hasn't paid";
    constexpr std::uint64_t firstOfOthers = 900'000'000;
    constexpr int places = 30;
    // Fills the guild's 30 places in this war with made-up players, 900000000 to 900000029, so
    // that the player is one too many.
    app.server().Visit([&](::World& world) {
        for (int i = 0; i < places; ++i)
            world.common()["_guildWarJoins"].ChangeOrAdd(firstOfOthers + static_cast<std::uint64_t>(i)) = {
                {"guild_id", GuildManager::myGuildId()},
                {"season_detail_key", number},
                {"p_battleworld_id", fighting},
                {"p_guildwar_town_id", own}};
    });
    const int silver = MyUserData::instance().info->silver();
    EXPECT_EQ(ask("/guildWar/battleWorldJoin", fighting, own, number), "limit over");
    // A refused join mustn't cost anything.
    EXPECT_EQ(MyUserData::instance().info->silver(), silver);
    app.server().Visit([&](::World& world) {
        for (int i = 0; i < places; ++i)
            world.common()["_guildWarJoins"].Remove(firstOfOthers + static_cast<std::uint64_t>(i));
    });
    // Joining a second time is accepted as well, as for a client that asks again.
    for (int i = 0; i < 2; ++i) EXPECT_EQ(ask("/guildWar/battleWorldJoin", fighting, own, number), "");
    const std::uint64_t me = MyUserData::instance().info->uid;
    // Spending a negative amount gives the player 5000. The end of the test counts on it when it
    // expects 4500 gold to be left.
    app.server().Visit([&](::World& world) { SpendFunds(world.Of(me), -5000); });
    EXPECT_EQ(order(war.RequestCreateUser()), "");
    ASSERT_TRUE(tables.myUser());
    const TileKey camp = tables.myUser()->building->GridPos();
    // Tries the tiles next to the camp one after the other until an order is accepted, then waits
    // until the client's own tables show the corps, since the answer may come before them. Returns
    // null if no tile was free, so callers must check it.
    const auto raise = [&] {
        const CorpsData* corps = nullptr;
        // Another corps may have taken a tile.
        for (const TileData* const tile : tables.tileDataTables.Ring(camp, 1))
            if (!corps && order(war.RequestCreateCorps(tile->GridPos, 15200001, 1, 0, 0, 5000, true)).empty())
                EXPECT_TRUE(app.WaitUntil([&] { return (corps = tile->OnCorps()) != nullptr; }))
                    << "the new corps is told to the client";
        return corps;
    };
    const CorpsData* corps = raise();
    ASSERT_TRUE(corps);
    EXPECT_EQ(corps->owner_user(), tables.myUser());
    EXPECT_FALSE(corps->visions.empty());
    const TileKey at = corps->GridPos();
    // The path begins on the corps' own tile and jumps five tiles at once, so it isn't a way from
    // neighbour to neighbour. The refusal arrives as the text that the player reads.
    EXPECT_EQ(order(war.RequestMoveCorps({at, {at.x + 5, at.y}}, corps->corps_id())), "갈 수 없는 곳입니다.");

    // Other corps move by themselves, and the client hears of it without asking.
    app.server().Visit([](::World& world) { world.PassTime(TimeSpan::FromSeconds(10)); });
    // Taken after the ten seconds have passed. No order is sent from here on, so a sequence that
    // grows by more than five comes from the others' moves.
    const int before = war.GetWorldSeq();
    EXPECT_TRUE(app.WaitUntil([&] { return war.GetWorldSeq() > before + 5; }));
    EXPECT_GT(tables.corpsDataTables.size(), 3);

    // The war goes on when the server starts anew. The third corps has its price.
    for (int i = 0; i < 2; ++i) {
        // Drops the wars that the server holds in memory. The next order still names the old corps
        // by its id, so it succeeds only if the war is restored with the same ids.
        app.server().Visit([](::World& world) { world.guildWars.reset(); });
        ASSERT_EQ(order(war.RequestCorpsDismiss(corps->corps_id())), "");
        app.server().Visit([](::World& world) { world.PassTime(TimeSpan::FromSeconds(31)); });
        ASSERT_TRUE(corps = raise());
    }

    // The finished war is recorded in the guild's log, also when its end came while the server was down.
    app.server().Visit([](::World& world) {
        // The wars are dropped before the time passes, so the war's end falls into a span in which
        // none of them is loaded.
        world.guildWars.reset();
        world.PassTime(TimeSpan::FromSeconds(700));
    });
    std::vector<GuildWarDeeds> deeds;
    // Used as the condition of a wait, it asks anew in each round until the log has an entry. The
    // list lives outside, so a reply that comes one round later still counts.
    const auto askForDeeds = [&] {
        HttpRequest::Send("/guildWar/getGuildWarHistory", {{"worldId", war.world().world_id}},
                          [&](const Reply& reply) { reply.packet().Read("guildWarResultData", deeds); });
        app.Step();
        return !deeds.empty();
    };
    EXPECT_TRUE(app.WaitUntil(askForDeeds));
    EXPECT_TRUE(std::ranges::any_of(deeds, [](const GuildWarDeeds& each) { return each.contribution > 0; }));
    // Zero means that the client knows of no victor yet. The id that it learns is then compared
    // with the holder of the town on the server.
    EXPECT_TRUE(app.WaitUntil([&] { return tables.worldData()->victory_guild_id() != 0; }));
    const std::uint64_t victor = tables.worldData()->victory_guild_id();
    app.server().Visit([&](::World& world) {
        EXPECT_EQ(HolderOf(world, fighting, own), victor);
        EXPECT_EQ(SuppliesOf(world.Of(me)).gold, 4500) << "what was spent is gone";
        const WarSeason season = WarSeasonOf(world);
        // Compares the victor's points within this season with those from all the time before it,
        // so the war must have been booked inside the season's bounds.
        EXPECT_GT(WarPointsOf(world, victor, season.start, season.end),
                  WarPointsOf(world, victor, DateTime::UnixEpoch, season.start))
            << "the war counts for the ranking of its season";
        EXPECT_TRUE(std::ranges::any_of(world.Of(me)["_mails"], [](const auto& mail) {
            return JsonObject(mail.second).Get("title", "") == "연합전 보상";
        }));
    });
    Manager::OnLogout();
    // The callbacks refer to local variables of this test, so the manager has to be gone before
    // they are. The references to it and to its tables can't be used after the logout.
    EXPECT_TRUE(app.WaitUntil([] { return !Manager::HasInstance(); }));
}

}  // namespace GuildWar
