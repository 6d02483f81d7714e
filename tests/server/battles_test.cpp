/*
 * Sends battle requests to the game server inside the test application and checks what it grants,
 * charges or refuses. Each test begins with a logged-in player; requests go out one at a time,
 * each waited for before the next. In between, tests visit the server's world to prepare records,
 * look at results or move its clock forward. Most battles are a start request followed by an end
 * request, and nothing is fought: the client merely reports how it went.
 */
#include <gtest/gtest.h>

#include "data/tables/towns.h"
#include "data/tables/world_boss.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "sample_data.h"
#include "server/contests/seasons.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "support/content_folder.h"
#include "support/test_application.h"

using EnumData::GoodsType;

namespace {

// The members are built before the constructor's body runs, so the application is there when the
// login is sent. The assertion makes a login without a session visible in each test.
struct ServedBattles : testing::Test {
    ServedBattles() {
        HttpRequest::Send("/user/login", {{"authID", std::string("20002")}});
        EXPECT_TRUE(app.WaitUntil([] { return HttpRequest::instance().HasSession(); }));
    }
    // Sends a request and waits for its answer. A refusal is an answer too, so callers have to
    // look at success() or errorType(). The callback writes into a local variable, which is why
    // the wait comes before the return.
    Reply Ask(const char* path, RequestArguments arguments) {
        Reply reply;
        HttpRequest::Send(path, arguments, [&](const Reply& answer) { reply = answer; });
        EXPECT_TRUE(app.WaitUntil([&] { return static_cast<bool>(reply); }));
        return reply;
    }
    // How much the request took from the player's goods; negative when the server refused it.
    int Pay(GoodsType type, const char* path, RequestArguments arguments) {
        // Compares the goods held by the client before and after. A refusal that took nothing
        // gives -1; one that changed the goods all the same gives -2, so a test that expects -1
        // fails. On success the cost named by the server must be what has gone.
        const int before = Util::GetOwnedGoods(type);
        const Reply reply = Ask(path, std::move(arguments));
        const int paid = before - Util::GetOwnedGoods(type);
        if (!reply.success()) return paid == 0 ? -1 : -2;
        EXPECT_EQ(reply.body().Get("cost", 0), paid);
        return paid;
    }
    const SampleData data;
    // The one script laid over the sample. It sends letter 5700002 and takes town 4500006, and the
    // tests below rely on this: the server accepts these two from a story and refuses others.
    const ContentFolder content{{"Events/Scenario_0301.xml",
                                 R"(<Event><Cmd ID="1"><Cmd ID="330"><MailId>5700002</MailId></Cmd>
            <Cmd ID="825"><TownId>4500006</TownId></Cmd></Cmd></Event>)"}};
    // Has to stay below content, whose path it takes: members are built in the order of their
    // declaration.
    TestApplication app{{SOURCE_FOLDER "/sample", content.path()}};
};

}  // namespace

TEST_F(ServedBattles, UndoingAndMoreTurnsMustBePaid) {
    const auto undo = [&](int count) {
        return Pay(GoodsType::Food, "/battle/payUndoCost", {{"undoType", "1"}, {"count", count}});
    };
    undo(20);  // uses up what is free today
    // With nothing free left, this is the price of a single undo. Three at once cost three times
    // as much, so a price of 10 would make 30.
    const int one = undo(1);
    EXPECT_GT(one, 0);
    EXPECT_EQ(undo(3), 3 * one);
    // None of these may be paid, or even pay the player. For the last one, a price of 2 would
    // already make 4,000,000,000, more than an int of 32 bits can hold.
    for (const int count : {0, -5, 2'000'000'000}) EXPECT_EQ(undo(count), -1) << count;

    const auto turns = [&](int count) {
        return Pay(GoodsType::Gold, "/battle/payExtendingTurnCost", {{"count", count}});
    };
    EXPECT_GT(turns(1), 0);
    EXPECT_EQ(turns(-1), -1);
    // Two requests are tried, -9 turns without a shop id and 9 turns with id 1; neither may touch
    // the gold.
    for (const auto& [turnsLeft, cashShopId] : {std::pair(-9, 0), {9, 1}})
        EXPECT_EQ(Pay(GoodsType::Gold, "/goods/PayBattleFastForward",
                      {{"remainTurn", turnsLeft}, {"remainEnemy", 9}, {"cashshop_id", cashShopId}}),
                  -1)
            << "the player has no subscription";
}

TEST_F(ServedBattles, AScriptsRewardIsGivenOnce) {
    constexpr int book = 6500007, gold = 6500002, flag = 3009;
    // The parameter flag hides the constant of the same name, so that 0 can be passed for it.
    const auto give = [&](int reward, int flag) {
        return Ask("/item/giveItemInScenario",
                   {{"rewardId", reward}, {"rewardType", 0}, {"saveFlag", flag}, {"mapId", 4110002}})
            .success();
    };
    // The refused requests come first. They mustn't use up the reward or its flag, since the third
    // one has to succeed.
    EXPECT_FALSE(give(gold, flag)) << "the script gives something else";
    EXPECT_FALSE(give(book, 0)) << "a reward needs a flag that remembers it";
    EXPECT_TRUE(give(book, flag));
    EXPECT_FALSE(give(book, flag));
    // Clients may write this flag themselves. So it can't be all that the server remembers: with
    // the flag back at 0 the reward still has to be refused.
    Ask("/saveflag/save", {{"flagID", flag}, {"saveValue", 0}});
    EXPECT_FALSE(give(book, flag)) << "a flag that is set back brings nothing";
}

TEST_F(ServedBattles, AStorysLetterComesOnce) {
    constexpr int ofStory = 5700002, welcome = 5700003;
    const auto send = [&](int letter) {
        return Ask("/mail/sendMailByEvent", {{"mailId", letter}, {"senderId", 1100001}}).success();
    };
    EXPECT_TRUE(send(ofStory));
    // Empties the mailbox, so that the second letter can't be refused merely because the first one
    // is still lying there. It takes the first record again and again, as removing it would spoil
    // a running iteration.
    app.server().Visit([](World& world) {
        ServerRecords& mails = world.Of(MyUserData::instance().info->uid)["_mails"];
        while (mails.size() > 0) mails.Remove(mails.begin()->first);
    });
    EXPECT_FALSE(send(ofStory)) << "the letter was thrown away";
    EXPECT_FALSE(send(welcome)) << "no story sends this one";
}

TEST_F(ServedBattles, NobodyWinsFasterThanABattleCanBeFought) {
    constexpr int ambush = 4110002, many = 100;
    // The scenario is opened in the server's records, since this player hasn't won his way to it.
    app.server().Visit(
        [](World& world) { world.Of(MyUserData::instance().info->uid)["scenarios"].ChangeOrAdd(ambush); });
    // Start and end follow each other without a pause. When the start is refused the end isn't
    // sent.
    const auto win = [&] {
        const RequestArguments about{
            {"scenarioId", ambush}, {"modeLevel", 0}, {"isWin", true}, {"data", "{}"}};
        return Ask("/battle/scenarioBattleStart", about).success() &&
               Ask("/battle/scenarioBattleEnd", about).success();
    };
    int victories = 0;
    while (victories < many && win()) ++victories;
    // How many quick victories pass isn't fixed here, only that the server refuses one before the
    // hundredth. Five minutes on its clock are enough to win again.
    EXPECT_LT(victories, many);
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromMinutes(5)); });
    EXPECT_TRUE(win());
}

// The client tells how much is left of what was used in the battle, and doesn't count what was found there.
TEST_F(ServedBattles, WhatABattleHidesIsFoundOnceAndAddsToWhatIsLeft) {
    constexpr int ambush = 4110002, find = 6500008, key = 3050001;
    std::uint64_t pile = 0;
    int before = 0;
    const auto visit = [&](const auto& look) {
        app.server().Visit([&](World& world) { look(world.Of(MyUserData::instance().info->uid)); });
    };
    // Starts the battle and returns how many hidden things the server names for it. A continued
    // start is the same battle asking again, so it must get the same answer as the first.
    const auto begin = [&](bool isContinued = false) {
        return Ask("/battle/scenarioBattleStart",
                   {{"scenarioId", ambush}, {"modeLevel", 0}, {"continued", isContinued}})
            .body()
            .Array("battleRewardItems")
            .size();
    };
    // The serial of the pile is kept for the client's report. The count is taken after the gift,
    // so it holds whatever the player had besides.
    visit([&](Holder& player) {
        player["scenarios"].ChangeOrAdd(ambush);
        pile = GiveItems(player, key, 5);
        before = CountItems(player, key);
    });
    ASSERT_EQ(begin(), 1u);
    ASSERT_EQ(begin(true), 1u) << "the first answer was lost";
    // Reports two keys as used and one as found. With 5 before, the pile is reported with 3, and
    // the server has to add the found one itself: 3 + 1 = 4.
    const json::object data{{"items", {{{"srl", pile}, {"amount", before - 2}}}}},
        found{{"set_id", find}, {"item_id", key}};
    // The battle is lost, and the find is kept all the same. The next start therefore has nothing
    // hidden to name.
    ASSERT_TRUE(Ask("/battle/scenarioBattleEnd", {{"scenarioId", ambush},
                                                  {"modeLevel", 0},
                                                  {"isWin", false},
                                                  {"data", json::serialize(data)},
                                                  {"gainedItems", json::serialize(json::array{found})}})
                    .success());
    visit([&](Holder& player) { EXPECT_EQ(CountItems(player, key), before - 2 + 1); });
    EXPECT_EQ(begin(), 0u);
}

TEST_F(ServedBattles, HeroesStayAsTheyAreUntilTheBattleEnds) {
    // This is the client's own hero. The lines below change him as a battle would, without the
    // server knowing.
    UserUnit& hero = **MyUserData::instance().units->begin();
    const json::object data{{"units", {{{"srl", hero.srl}, {"injury_yn", "Y"}}}}};
    Ask("/battle/scenarioBattleStart", {{"scenarioId", 4110001}, {"modeLevel", 0}});
    hero.isInjury = true;
    hero.SetExp(hero.exp() + 1);
    const int learnt = hero.exp();
    // A request that has nothing to do with the battle. Its answer mustn't put the server's older
    // experience over what the hero has learnt since the start.
    EXPECT_TRUE(Ask("/unit/changeUnitLooks", {{"unitId", hero.id}, {"lookUnitId", 1100002}}).success());
    EXPECT_EQ(hero.exp(), learnt);
    // The report says that he was injured, yet the hero has to be well again in the client once
    // the end is answered.
    Ask("/battle/scenarioBattleEnd",
        {{"scenarioId", 4110001}, {"modeLevel", 0}, {"isWin", false}, {"data", json::serialize(data)}});
    EXPECT_FALSE(hero.isInjury) << "who has fallen stands again";
}

TEST_F(ServedBattles, ASiegeMeetsOnlyTheOpponentFoundForTheTown) {
    constexpr int village = 4500006;
    const auto isGiven = [&](std::uint64_t opponent) {
        return Ask("/strategy/getOpponent", {{"townId", village}, {"targetUserId", opponent}}).success();
    };
    const Reply found = Ask("/strategy/findOpponent", {{"townId", village}, {"renew", false}});
    const auto opponent =
        found.packet().Object("myData").Object("matchUp").Get("opponentId", std::uint64_t{0});
    EXPECT_TRUE(isGiven(opponent));
    // Tries the next id, none at all, and the number that the fixture logs in with. Without these
    // refusals a client could choose whom to besiege.
    for (const std::uint64_t other : {opponent + 1, std::uint64_t{0}, std::uint64_t{20002}})
        EXPECT_FALSE(isGiven(other)) << other;
}

// A player is offered as an opponent among others, loses what lay in the open store of one town, and is
// spared for a while.
TEST_F(ServedBattles, ABeatenPlayerIsSpared) {
    constexpr int village = 4500006, silver = 1000;
    constexpr std::uint64_t victimId = 20050;
    const int towns[] = {village, 4500001, 4500002, 4500009, 4500010, 4500012};
    const auto victim = [&](const auto& visit) {
        app.server().Visit([&](World& world) { visit(world, world.Of(victimId)); });
    };
    // Makes the victim worth attacking: experienced, rich, and holding six towns with 1000 silver
    // each. The harvest dates are set to now, so that no yield since an older date adds to the
    // 1000 on which the check of the loot rests.
    victim([&](World& world, Holder& holder) {
        holder.ChangeUser()["exp"] = 1'000'000;
        holder.ChangeUser()["silver"] = 5'000'000;
        for (const int id : towns) {
            json::object& town = holder["towns"].ChangeOrAdd(static_cast<std::uint64_t>(id));
            town = {{"town_id", id}, {"owner", victimId}, {"keep_silver", silver}};
            SetAll(town, {"food_harvest_date", "silver_harvest_date"}, DateOf(world.Now()));
        }
    });
    // Searches until the victim is found, or everybody has been.
    std::set<std::uint64_t> offered;
    // Searches up to seven times and stops at the victim. Each search has to bring an id not seen
    // before; only the seventh may repeat one, when everybody has been offered. It is used again
    // at the end, where it must not find him.
    const auto findVictim = [&] {
        offered.clear();
        for (int i = 0; i < 7 && !offered.contains(victimId); ++i) {
            const Reply found = Ask("/strategy/findOpponent", {{"townId", village}, {"renew", true}});
            const JsonObject matchUp = found.packet().Object("myData").Object("matchUp");
            EXPECT_TRUE(offered.insert(matchUp.Get("opponentId", std::uint64_t{0})).second || i == 6)
                << "each search brings somebody new";
        }
        return offered.contains(victimId);
    };
    ASSERT_TRUE(findVictim());
    const auto meetsVictim = [&] {
        const Reply met = Ask("/strategy/getOpponent", {{"townId", village}, {"targetUserId", victimId}});
        return met.packet().Object("myData").Object("matchUp").Get("opponentId", std::uint64_t{0}) ==
               victimId;
    };
    // The offer was made while he was experienced. The server has to look again when the siege is
    // about to begin.
    victim([](World&, Holder& holder) { holder.ChangeUser()["exp"] = 0; });
    EXPECT_FALSE(meetsVictim()) << "nobody attacks a beginner";
    victim([](World& world, Holder& holder) {
        holder.ChangeUser()["exp"] = 1'000'000;
        // Puts the victim back as the opponent for this town by hand, so the siege doesn't depend
        // on another search or on what the refusal did to the record.
        json::object& search = world.Of(Mine().info->uid)["_searches"].Change(village);
        search["opponent"] = victimId;
        search.erase("seen");
    });
    EXPECT_TRUE(meetsVictim());
    ASSERT_TRUE(Ask("/battle/multiBattleStart", {{"townID", village}}).success());
    // The end names the town as townId, the start as townID; the spelling of the keys matters.
    const Reply end = Ask("/battle/multiBattleEnd",
                          {{"townId", village}, {"isWin", true}, {"occupationPct", 100}, {"data", "{}"}});
    int loot = end.body().Get("addSilver", 0);
    const json::array& spoils = end.body().Object("sealRewardItems").Array("goods");
    EXPECT_FALSE(spoils.empty()) << "the town's page has promised them";
    // The silver in the reply includes the spoils, which don't come from the victim. They are
    // taken off first: 900 with 200 of spoils leaves 700, which lies between the bounds of 500 and
    // 1000.
    for (const JsonObject good : spoils)
        if (good.Get("goodsType", 0) == ToInt(EnumData::GoodsType::Silver)) loot -= good.Get("amount", 0);
    EXPECT_TRUE(loot > silver / 2 && loot < silver) << loot << ": the safe keeps a share";
    // Only the open store of this one town may suffer. The victim's own silver and his next town
    // stay as they were, and the fallen town has no owner.
    victim([&](World&, Holder& holder) {
        EXPECT_EQ(NumberOf(holder.user(), "silver"), 5'000'000);
        EXPECT_EQ(NumberOf(holder["towns"][village], "owner"), 0);
        EXPECT_EQ(NumberOf(holder["towns"][towns[1]], "owner"), static_cast<std::int64_t>(victimId));
    });
    constexpr int other = 4500002;
    // Gives the player a second town, which the script doesn't name, so the refusal can't come
    // from not owning it.
    app.server().Visit([](World& world) {
        Holder& player = world.Of(Mine().info->uid);
        player["towns"].ChangeOrAdd(other)["owner"] = player.uid;
    });
    EXPECT_FALSE(Ask("/battle/loseTownByEvent", {{"townId", other}}).success()) << "no story takes this one";
    const auto defenders = [&](const auto& look) {
        app.server().Visit([&](World& world) { look(world.Of(Mine().info->uid)["townDefenseDecks"]); });
    };
    // Sets a hero to defend the town before it is lost. Her place in the deck has to go with it,
    // or she would stay bound to a town that isn't the player's.
    defenders([](ServerRecords& deck) { deck.ChangeOrAdd(1100001)["town_id"] = village; });
    ASSERT_TRUE(Ask("/battle/loseTownByEvent", {{"townId", village}}).success());
    defenders([](ServerRecords& deck) { EXPECT_FALSE(deck.First("town_id", village)); });
    // He still has towns and experience, so only the time of grace keeps him from being offered.
    EXPECT_FALSE(findVictim());
}

// A player's battle field is offered to another player, who loses one attack and wins the next.
TEST_F(ServedBattles, ABattleFieldIsTakenFromItsHolder) {
    constexpr int fieldId = 5500006;
    constexpr std::uint64_t holderId = 20050;
    const auto holder = [&](const auto& visit) {
        app.server().Visit([&](World& world) { return visit(world, world.Of(holderId)); });
    };
    // Makes the field look held for two hours, with its safeguard over, and searched just now by
    // the scout. So only the scout decides whether it is offered: another player keeps it back, 0
    // or the searcher himself doesn't.
    const auto hold = [&](std::uint64_t scout) {
        holder([&](World& world, Holder& player) {
            json::object& held = player["battleFields"].ChangeOrAdd(fieldId);
            const std::string before = DateOf(world.Now() - TimeSpan::FromHours(2)),
                              now = DateOf(world.Now());
            held["owner_change_date"] = before;
            held["safeguard_date"] = before;
            held["search_user_id"] = scout;
            held["search_date"] = now;
        });
    };
    holder([&](World&, Holder& player) {
        player["battleFieldDefenseGroups"].Add(
            {{"field_id", fieldId}, {"area_id", 0}, {"units", R"([{"p":0,"u":1100001}])"}});
    });
    // Up to three searches, since others may be offered first.
    const auto find = [&] {
        for (int i = 0; i < 3; ++i) {
            const Reply found =
                Ask("/battleField/searchBattleField", {{"fieldId", fieldId}, {"searchType", 0}});
            if (found.packet().Object("battleField").Get("pd_index", std::uint64_t{0}) == holderId)
                return true;
        }
        return false;
    };
    // Runs a whole attack and returns the answer to its end. Between start and end it looks into
    // the holder's record, where the field has to be closed to other searches beyond the present
    // time. The arguments of the start are used again, with the result added.
    const auto attack = [&](bool isWin) {
        RequestArguments arguments{{"fieldId", fieldId}, {"index", static_cast<int>(holderId)}};
        const Reply start = Ask("/battleField/startBattleFieldAttack", arguments);
        EXPECT_EQ(start.packet().Get("errorType", ""), "");
        holder([](World& world, Holder& player) {
            EXPECT_GT(JsonObject(player["battleFields"][fieldId]).Get("search_available_date", DateTime()),
                      world.Now())
                << "the holder sees the battle";
        });
        arguments.insert(arguments.end(), {{"isWin", isWin}, {"data", std::string("{}")}});
        return Ask("/battleField/endBattleFieldAttack", arguments);
    };
    hold(20051);
    EXPECT_FALSE(find()) << "somebody else is scouting the field";
    hold(0);
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromMinutes(10)); });
    ASSERT_TRUE(find());
    // This is the success of the request; the attack itself is lost, and the holder keeps the
    // field with one battle counted.
    EXPECT_TRUE(attack(false).success());
    holder([&](World&, Holder& player) {
        EXPECT_EQ(NumberOf(player["battleFields"][fieldId], "battle_count"), 1);
    });
    // The day has to pass before hold is called, which reckons its dates from the server's present
    // time.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(1)); });
    hold(Mine().info->uid);
    ASSERT_TRUE(find());
    const Reply victory = attack(true);
    // The field may yield any of the three goods, so only their sum is checked.
    EXPECT_GT(victory.body().Get("addSilver", 0) + victory.body().Get("addFood", 0) +
                  victory.body().Get("addGold", 0),
              0);
    holder([&](World&, Holder& player) {
        EXPECT_FALSE(player["battleFields"].Find(fieldId));
        EXPECT_EQ(player["battleFieldDefenseGroups"].size(), 0U) << "the defenders are free";
        EXPECT_GT(player["_mails"].size(), 0U) << "half of the yield comes by mail";
    });
}

// A battle whose end is never reported is lost: with the next login, with the next battle, or when its time
// is over. Both sides hear of it.
TEST_F(ServedBattles, WhoLeavesABattleHasLostIt) {
    constexpr int village = 4500006, field = 5500006;
    constexpr std::uint64_t holderId = 20050;
    // Gives the world, the player and the other side in one visit, so that a test can change or
    // compare both of them at the same moment.
    const auto see = [&](const auto& look) {
        app.server().Visit(
            [&](World& world) { look(world, world.Of(Mine().info->uid), world.Of(holderId)); });
    };
    // Logs the same account in again and tells the server which battle the device has saved. With
    // serial 0 and hasBattle the device has a battle but never learnt its serial; with neither it
    // has none, and an open battle is lost.
    const auto logIn = [&](std::uint64_t savedBattle, bool hasBattle = false) {
        return Ask("/user/login", {{"authID", std::string("20002")},
                                   {"clientBattleSrl", savedBattle},
                                   {"hasClientBattle", hasBattle}});
    };
    const auto begin = [&](const char* path, RequestArguments arguments) {
        const Reply reply = Ask(path, std::move(arguments));
        // Both are needed: a packet can arrive as a success and still name an error.
        EXPECT_TRUE(reply.success() && reply.packet().Get("errorType", "").empty()) << path;
        return reply.packet().Get("battleSrl", std::uint64_t{0});
    };
    // Writes down the holder as the found opponent for siege, field and war, so each battle can
    // start without a search that might offer somebody else.
    see([&](World& world, Holder& player, Holder& holder) {
        player["_searches"].ChangeOrAdd(village)["opponent"] = holderId;
        player["_battleFieldSearch"].ChangeOrAdd(1) = {{"field", field}, {"index", holderId}};
        player["_annihilation"].ChangeOrAdd(1)["offered"] = json::array{holderId};
        json::object& held = holder["battleFields"].ChangeOrAdd(field);
        held["owner_change_date"] = DateOf(world.Now());
        held["search_user_id"] = player.uid;
    });
    const auto countLetters = [&] {
        int letters = 0;
        see([&](World&, Holder& player, Holder&) { letters = player["_mails"].size(); });
        return letters;
    };
    const auto countDefences = [&] {
        std::size_t defences = 0;
        see([&](World&, Holder&, Holder& holder) {
            // The record is missing until the first battle is noted, which counts as 0.
            const json::object* const history = holder["history"].Find(0);
            defences = history ? JsonObject(*history).Array("upserted").size() : 0;
        });
        return defences;
    };
    const RequestArguments siege{{"townID", village}},
        endOfSiege{{"townId", village}, {"isWin", true}, {"data", "{}"}};

    const int letters = countLetters();
    // The siege survives two logins, first with its serial, then with the word that a battle
    // exists, and the continued start returns the same serial. Only the third login, without
    // either, closes it: one defence for the holder, one letter for the player, and a late report
    // of victory is refused.
    const std::uint64_t saved = begin("/battle/multiBattleStart", siege);
    // The default is true, so an answer that lacks the field fails as well.
    EXPECT_FALSE(logIn(saved).packet().Get("battleSrlInvalid", true)) << "a saved siege goes on";
    logIn(0, true);
    const RequestArguments continued{{"townID", village}, {"continued", true}};
    EXPECT_EQ(begin("/battle/multiBattleStart", continued), saved) << "its start was never answered";
    EXPECT_EQ(countDefences(), 0U);
    logIn(0);
    EXPECT_EQ(countDefences(), 1U);
    EXPECT_EQ(countLetters(), letters + 1);
    EXPECT_EQ(Ask("/battle/multiBattleEnd", endOfSiege).errorType(), "duplicatedRequest");

    // The siege is left open on purpose. Starting the attack on the field closes it, which makes
    // the second defence.
    begin("/battle/multiBattleStart", siege);
    begin("/battleField/startBattleFieldAttack", {{"fieldId", field}, {"index", static_cast<int>(holderId)}});
    EXPECT_EQ(countDefences(), 2U) << "another battle has begun";
    // The attack on the field runs out of time. The request that follows has nothing to do with
    // it, but gives the server an occasion to notice.
    see([](World& world, Holder&, Holder&) { world.PassTime(TimeSpan::FromMinutes(26)); });
    Ask("/history/getBattleHistory", {});
    see([](World&, Holder&, Holder& holder) {
        EXPECT_EQ(NumberOf(holder["battleFields"][field], "battle_count"), 1);
    });

    begin("/pvp/start", {{"opponentId", static_cast<int>(holderId)}});
    logIn(0);
    // The war battle left by a login costs 10 points. Then the clock is moved to five minutes
    // before the end of the week, for the battle that goes on over it.
    see([](World& world, Holder& player, Holder&) {
        const json::object* season = nullptr;
        for (const auto& [key, each] : player[annihilationSeasons]) season = &each;
        ASSERT_TRUE(season);
        EXPECT_EQ(NumberOf(*season, "point"), firstPoints - 10);
        player["_annihilation"].Change(1)["offered"] = json::array{holderId};
        world.PassTime(EndOfWeek(world.Now()) - world.Now() - TimeSpan::FromMinutes(5));
    });
    // One letter for each lost battle so far: two sieges, the field and the war.
    EXPECT_EQ(countLetters(), letters + 4);

    // A battle that goes on over the end of its season is closed, and counts for none.
    begin("/pvp/start", {{"opponentId", static_cast<int>(holderId)}});
    // Five minutes were left, so the battle now ends five minutes into the next week. The first
    // report closes it, which is why the second one is a duplicate.
    see([](World& world, Holder&, Holder&) { world.PassTime(TimeSpan::FromMinutes(10)); });
    const RequestArguments endOfWar{
        {"opponentId", static_cast<int>(holderId)}, {"isWin", true}, {"data", "{}"}};
    EXPECT_EQ(Ask("/pvp/end", endOfWar).errorType(), "pvpScheduleChanged");
    EXPECT_EQ(Ask("/pvp/end", endOfWar).errorType(), "duplicatedRequest");

    // Server and device count the time of a saved siege from its begin.
    const std::uint64_t old = begin("/battle/multiBattleStart", siege);
    // After 30 minutes the saved siege still holds, after 60 it is lost, though the login in
    // between asked about it. The default is the opposite of what is expected, so a missing field
    // can't pass.
    for (const bool isLost : {false, true}) {
        see([](World& world, Holder&, Holder&) { world.PassTime(TimeSpan::FromMinutes(30)); });
        EXPECT_EQ(logIn(old).packet().Get("battleSrlInvalid", !isLost), isLost);
    }
    const std::uint64_t former = begin("/battle/multiBattleStart", siege);
    // Only the opponent in the search is changed. A continued start mustn't hand out the former
    // siege when it would be fought against somebody else.
    see([](World&, Holder& player, Holder&) { player["_searches"].Change(village)["opponent"] = 1001; });
    EXPECT_NE(begin("/battle/multiBattleStart", continued), former) << "another opponent, another siege";

    const int before = countLetters();
    // Takes the kind out of the record of the open battle. The login has to close it and write the
    // letter all the same.
    see([](World&, Holder& player, Holder&) { player["_battle"].Change(1).erase("kind"); });
    logIn(0);
    EXPECT_EQ(countLetters(), before + 1) << "older worlds don't name the kind";
}

TEST_F(ServedBattles, TheWorldBossIsBeatenInItsSeasonOnly) {
    const auto see = [&](const auto& look) {
        app.server().Visit([&](World& world) { look(world, world.Of(Mine().info->uid)); });
    };
    const RequestArguments phase{{"phase", 0}},
        end{{"phase", 0}, {"damage", 1000}, {"isWin", true}, {"data", "{}"}};
    Ask("/worldboss/getWorldbossInfo", {});
    see([](World& world, Holder&) {
        // The wait is taken from the table and exceeded by a minute, so the test follows a change
        // of the data.
        world.PassTime(TimeSpan::FromSeconds(Rows<WorldBoss>().begin()->maxReqTime + 60));
    });
    ASSERT_TRUE(Ask("/worldboss/release", {}).success());
    int victories = 0;
    // Sets how often the player has taken part, and notes his victories so far, since only the
    // increase by one is checked.
    see([&](World&, Holder& player) {
        player["_worldBossMine"].Change(1)["participation_count"] = 2;
        victories = VictoriesOf(player);
    });
    ASSERT_TRUE(Ask("/worldboss/start", phase).success());
    EXPECT_TRUE(Ask("/worldboss/end", end).success());
    see([&](World&, Holder& player) { EXPECT_EQ(VictoriesOf(player), victories + 1); });

    ASSERT_TRUE(Ask("/worldboss/start", phase).success());
    // A month takes the open battle beyond its season. The report is refused for that reason once
    // and closes the battle, so the second one counts as a duplicate.
    see([](World& world, Holder&) { world.PassTime(TimeSpan::FromDays(31)); });
    EXPECT_EQ(Ask("/worldboss/end", end).errorType(), "pvpScheduleChanged");
    EXPECT_EQ(Ask("/worldboss/end", end).errorType(), "duplicatedRequest");
}

TEST_F(ServedBattles, WhoCantFightDoesntPay) {
    constexpr int incident = 4700005;
    std::string heroes;
    // Opens or closes the incident, and on the way picks the player's first hero for the marches.
    // It has to be called before the first march, or there would be no heroes to send.
    const auto open = [&](bool isOpen) {
        app.server().Visit([&](World& world) {
            Holder& player = world.Of(Mine().info->uid);
            player["instances"].ChangeOrAdd(incident)["active"] = isOpen ? 1 : 0;
            heroes = json::serialize(json::array{player["units"].begin()->first});
        });
    };
    // Asks to go into battle and returns why it was refused, or an empty text. Each call also
    // checks that food has gone exactly when nothing was refused. The reason can stand in a
    // successful packet or in the error of a failed one, so both places are read.
    const auto march = [&](EnumData::BattleMode mode, int id, RequestArguments target = {}) {
        const int food = Util::GetOwnedGoods(GoodsType::Food);
        target.insert(target.end(), {{"mode", ToInt(mode)}, {"scenarioID", id}, {"unitSrls", heroes}});
        const Reply reply = Ask("/battle/payGoBattleCost", std::move(target));
        const std::string refusal = reply.success() ? reply.packet().Get("errorType", "") : reply.errorType();
        EXPECT_EQ(Util::GetOwnedGoods(GoodsType::Food) < food, refusal.empty());
        return refusal;
    };
    using enum EnumData::BattleMode;
    open(false);
    for (const auto& [mode, id, refusal] : {std::tuple(Instance, incident, "invalid instance"),
                                            {BattleField, 0, "invalid instance"},
                                            {WorldBoss, 0, "invalid instance"},
                                            {ThousandBattle, 99, "MissMatch"}})
        EXPECT_EQ(march(mode, id), refusal) << ToInt(mode);
    // No opponent has been searched for this town, so there is nobody to besiege.
    EXPECT_EQ(march(Siege, 0, {{"townID", 4500006}}), "invalid instance");
    // The beast can be felled, or another one be there, while heroes are picked.
    const auto beast = [](int ofGuild, int raidId) {
        return RequestArguments{{"raidType", 1}, {"useType", ofGuild}, {"difficulty", 0}, {"raidId", raidId}};
    };
    // Summons the player's own beast. A march against raid 1 is then accepted, while 2 is refused
    // both for the player's own beast and for the guild's.
    EXPECT_TRUE(Ask("/raid/summon", {{"raidType", 1}, {"useType", 0}, {"difficulty", 0}}).success());
    EXPECT_EQ(march(Raid, 0, beast(0, 1)), "");
    for (const int ofGuild : {0, 1}) EXPECT_EQ(march(Raid, 0, beast(ofGuild, 2)), "invalid instance");
    open(true);
    EXPECT_EQ(march(Instance, incident), "");

    // When the answer to a battle's start was lost, the battle that goes on asks again.
    const Reply begun = Ask("/instance/instanceBattleStart", {{"instID", incident}});
    const Reply again = Ask("/instance/instanceBattleStart", {{"instID", incident}, {"continued", true}});
    // The defaults differ, 1 and 0, so two answers without a serial don't count as equal.
    EXPECT_EQ(again.packet().Get("battleSrl", std::uint64_t{1}),
              begun.packet().Get("battleSrl", std::uint64_t{0}));
}

TEST_F(ServedBattles, AConqueredStatePaysOnceADay) {
    // Counting isn't neutral: it first asks for the world map, and that request makes the server
    // pay what is due. Only letters with id 5700001 count, so other mail doesn't disturb the
    // numbers.
    const auto countLetters = [&] {
        std::ptrdiff_t count = 0;
        Ask("/state/requestWorldmapInfo", {});
        app.server().Visit([&](World& world) {
            count =
                std::ranges::count_if(world.Of(MyUserData::instance().info->uid)["_mails"],
                                      [](auto& mail) { return NumberOf(mail.second, "mail_id") == 5700001; });
        });
        return count;
    };
    EXPECT_EQ(countLetters(), 0);
    // Gives the player every town of one state, since a state pays only when it is wholly held.
    app.server().Visit([&](World& world) {
        Holder& player = world.Of(MyUserData::instance().info->uid);
        for (const Town& town : Rows<Town>())
            if (town.state == 4600001)
                player["towns"].ChangeOrAdd(static_cast<std::uint64_t>(town.id))["owner"] = player.uid;
    });
    // The second count on the same day must find nothing new. A day later the state pays again,
    // which makes two.
    EXPECT_EQ(countLetters(), 1);
    EXPECT_EQ(countLetters(), 1);
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromDays(1)); });
    EXPECT_EQ(countLetters(), 2);
}

TEST_F(ServedBattles, TicketsForTheAnnihilationWarComeBackAndBringOneBattleEach) {
    const auto find = [&] { return Ask("/pvp/findOpponents", {{"ticket", 1}, {"gold", 0}}); };
    Ask("/pvp/getAnnihilationWarInfo", {});
    // Spends tickets until the server refuses, so the test needn't know how many there are at
    // first.
    Reply found = find();
    while (found.success()) found = find();
    EXPECT_EQ(found.errorType(), "no tickets");
    // An hour and a minute bring back at least one ticket, and the search after it uncovers the
    // opponents for the fight.
    app.server().Visit([](World& world) { world.PassTime(TimeSpan::FromMinutes(61)); });
    found = find();
    ASSERT_TRUE(found.success());
    const int opponent = JsonObject(found.body().Array("opponents")[0]).Get("id", 0);
    const auto fight = [&](int id) {
        return Ask("/pvp/start", {{"opponentId", id}}).success() &&
               Ask("/pvp/end", {{"opponentId", id}, {"isWin", true}, {"data", "{}"}}).success();
    };
    // Refused although nothing has been fought yet. The offered opponent comes next and is good
    // for one battle; the second try fails because the offer is used up.
    EXPECT_FALSE(fight(20002)) << "nobody has offered this one";
    EXPECT_TRUE(fight(opponent));
    EXPECT_FALSE(fight(opponent));
}

TEST_F(ServedBattles, UnknownBuildingsCantBeUpgraded) {
    // The building arrives as text. An unknown number, a negative one, a name and an empty text
    // must all end in a refusal.
    for (const char* const building : {"377", "-1", "Palace", ""}) {
        EXPECT_FALSE(
            Ask("/town/upgradeBuilding", {{"townid", 4500001}, {"buildingType", std::string(building)}})
                .success())
            << building;
    }
}

TEST_F(ServedBattles, WhatTheServerHasNotHeardOfIsTakenBack) {
    // The hero is held by reference, so the refresh has to fill the same object. The raised level
    // is known only to the client, and the server's values must replace it.
    const UserUnit& hero = **Mine().units->begin();
    const int level = hero.level(), exp = hero.exp();
    (*Mine().units->begin())->SetLevel(level + 20);
    Mine().RefreshUserData();
    EXPECT_TRUE(app.WaitUntil([&] { return hero.level() == level && hero.exp() == exp; }));
}
