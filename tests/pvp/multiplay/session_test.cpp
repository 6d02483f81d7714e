// Two players meet over the wire. One is the client; the other only speaks the protocol.
#include <gmock/gmock.h>

#include "core/zorvik_load_indicator.h"
#include "data/tables/runes.h"
#include "data/tables/stickers.h"
#include "net/socket_io_client.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/competition/popup_watch_waiting.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/competition_battle.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "server/contests/matches.h"
#include "server/game_server.h"
#include "server/people/accounts.h"
#include "support/lord_at_home.h"

using engine::LogCapture;
using Multiplay::Step;
using testing::ElementsAre;

namespace {

constexpr int competition = 14010001;

// Connects the real client to the server and waits until it is registered, because tests ask for a
// match at once. Meet adds a second player who is nothing but a socket, and BeginBattle then moves
// their match into the battle on the server alone: the client's own step stays where it was.
struct Match : LordAtHome {
    Match() {
        CompetitionManager::instance().SetCompetitionId(competition);
        CompetitionBattle::SetBattleMapInfo(competition);
        match.ConnectToMultiplayServer();
        EXPECT_TRUE(app.WaitUntil([this] { return match.registered(); }));
    }
    // The CompetitionManager outlives the fixture, so the id is set back to 0 for the next test.
    ~Match() { CompetitionManager::instance().SetCompetitionId(0); }

    // Connects an opponent, who says what a test wants.
    SocketIoClient& Meet() {
        // The key comes with a later reply. A reply without one sets "refused", so the wait below
        // ends either way, and a missing key shows up when the opponent tries to register.
        std::string key;
        app.server().Visit([&](World& world) {
            other = world.NextPlayer();
            world.Of(other).Take({{"user", {{"exp", 1}}}, {"auth", {{"nation_name", "청류"}}}});
        });
        HttpRequest::Send("/test/getKeyOf", {{"uid", other}},
                          [&](const Reply& reply) { key = reply.packet().Get("key", "refused"); });
        EXPECT_TRUE(app.WaitUntil([&] { return !key.empty(); }));
        auto& client = *app.stage().Create("other")->Add<SocketIoClient>();
        // Each answer sets off the next message: connect, register, registered, matchmaking,
        // matched. The key is captured by value because this handler can run after Meet has
        // returned.
        client.On("connect", {&client, [this, &client, key](const JsonObject&) {
                                  client.Emit("register", {{"uid", other}, {"authKey", key}});
                              }});
        client.On("registered", {&client, [&client](const JsonObject&) {
                                     client.Emit("matchmaking", {{"battleId", competition}, {"mmr", 1000}});
                                 }});
        // The match key reaches the test only here. Tests wait until theirKey is filled to know
        // that the opponent, too, has heard of the match.
        client.On("matched", {&client, [this](const JsonObject& data) { theirKey = data.Get("key", ""); }});
        client.Connect("127.0.0.1:" + app.server().url().substr(app.server().url().rfind(':') + 1));
        return client;
    }

    MultiplayManager& match = MultiplayManager::instance();
    // Lets both players fight. `change` alters the match on the server.
    void BeginBattle(const std::function<void(MatchRooms::Match&)>& change = {}) {
        app.server().Visit([&](World& world) {
            // The newest match is the one meant, so both players must have been matched before
            // this is called.
            MatchRooms::Match& fought = world.matches->matches.back();
            for (MatchRooms::Player& player : fought.players) {
                player.step = Step::Battle;
                player.startBattle = true;
                player.heardAt = world.Now();
                world.matches->states[player.uid] = EnumData::MultiplayUserState::Battle;
            }
            // Runs last, so that a test can override what has just been set, and while the world
            // is still being visited.
            if (change) change(fought);
        });
    }

    std::uint64_t other = 0;
    std::string theirKey;
};

// Hands out the key with which a uid may register on the socket. Meet needs it because its player
// never logs in as the client does.
const Serves tellsKey{{"/test/getKeyOf", [](Call& call) {
                           call.packet["key"] =
                               call.sockets.GetKey(call.arguments.Get("uid", std::uint64_t{0}));
                       }}};
const Serves registers{{"/test/registerAgain", [](Call& call) {
                            // Repeats the greeting on each open line of the calling player, with
                            // ping times that add up to 5000.
                            for (SocketIoServer::Peer* const peer : call.sockets.PeersOf(call.player.uid))
                                peer->Emit("registered", {{"pingInterval", 2500}, {"pingTimeout", 2500}});
                        }}};

}  // namespace

TEST_F(Match, APlayerFindsAnOpponentAndSeesHimLeave) {
    match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
    EXPECT_EQ(match.step(), Step::Match);
    // Set only by the callback, so it shows that the server confirmed the search, not merely that
    // the question was sent.
    bool isRunning = false;
    match.OnCheckMatchmakingCallback.Add([&](bool running) { isRunning = running; });
    EXPECT_TRUE(match.CheckMatchmaking());
    EXPECT_TRUE(app.WaitUntil([&] { return isRunning; }));

    SocketIoClient& opponent = Meet();
    // The two sides learn of the match over separate lines, so both have to be awaited before
    // their keys can be compared.
    ASSERT_TRUE(app.WaitUntil([this] { return match.IsStepComplete(Step::Match) && !theirKey.empty(); }));
    BattlePlay::BattlePlayData& record = *match.battlePlayData;
    EXPECT_EQ(record.battleKey, theirKey);
    EXPECT_EQ(record.opponent()->nationName, "청류");
    EXPECT_NE(record.host()->slot, record.opponent()->slot);
    EXPECT_EQ(runningMatch.opponentUid, other);

    match.GoToStep(Step::Pick);
    opponent.Emit("cancelMatchmaking", {{"battleKey", theirKey}, {"dodge", true}});
    ASSERT_TRUE(app.WaitUntil([this] { return match.step() == Step::None; }));
    EXPECT_FALSE(match.isOnDodgePanelty()) << "only the player who left is punished";
}

TEST_F(Match, NobodyWaitsForAPlayerWhoHasGone) {
    constexpr std::uint64_t host = 99;
    match.InitMode(MultiplayManager::Mode::Watch, false);
    match.watchingHostUid = host;
    PopupWatchWaiting::Show(EnumData::MultiplayUserState::Online);
    // No such host is connected. The test raises the event itself, in place of the server's news
    // that he went offline.
    match.OnMultiplayUserStateChanged.Raise(host, EnumData::MultiplayUserState::Offline);
    EXPECT_TRUE(app.WaitUntil([this] { return match.willFinishWatch; }));
}

// Other servers say less than the local one.
TEST_F(Match, GoesOnWhenTheServerIsSilent) {
    SocketIoClient& line = *match.object().Get<SocketIoClient>();
    const auto dont = [](const JsonObject&) {};
    // Handlers that do nothing stand in for the client's reaction to these two answers, so
    // whatever happens below happens without them.
    for (const char* const answer : {"controlIgnored", "checkMultiplayState"}) line.On(answer, dont);
    match.InitBattlePlayData(competition);
    match.GoToStep(Step::Battle);
    match.StartBattle();
    EXPECT_TRUE(match.IsStepComplete(Step::Battle)) << "the player's own start counts at once";
    // The order is never answered. It must survive the start of turn 1 and be given up at the
    // start of turn 2, after which the player can act again.
    ASSERT_TRUE(match.EmitControl({}));
    match.EmitTurnStart(1);
    EXPECT_TRUE(match.isProcessingControl()) << "an order on its way must not be given again";
    app.Step(200);
    match.EmitTurnStart(2);
    EXPECT_FALSE(match.isProcessingControl()) << "the order has been dropped";

    match.lastScene = app.activeScene();
    match.InitMode(MultiplayManager::Mode::Watch, false);
    match.Register();  // as after a gap in the line
    // Every check moves the app on by another 50 steps, so the wait covers far more game time than
    // its number of checks suggests.
    ASSERT_TRUE(app.WaitUntil([this] {
        app.Step(50);
        return match.willFinishWatch;
    }));
    // A fatal failure inside a helper ends only the helper. The macro passes it on, so the test
    // stops here if the button can't be pressed.
    ASSERT_NO_FATAL_FAILURE(Answer("1btn/btn"));
    EXPECT_FALSE(match.isWatchingBattle());
}

// The silence that ends a line is that between the server's pings, whatever else it says about them.
TEST_F(Match, IsFoughtOverALineOfRarePings) {
    const SocketIoClient& line = *match.object().Get<SocketIoClient>();
    // Kept from the first registration, to be compared with the sum after the second.
    const double silence = line.pingInterval + line.pingTimeout;
    int heard = 0;
    match.OnUserRegisteredCallback.Add([&] { ++heard; });
    Ask("/test/registerAgain", {});
    // Without this wait the comparison would hold trivially, before the second greeting had
    // arrived.
    ASSERT_TRUE(app.WaitUntil([&] { return heard == 1; }));
    EXPECT_EQ(line.pingInterval + line.pingTimeout, silence);
}

// Friends agree on a fair rule of their own, whatever the lobby has told.
TEST_F(Match, IsFoughtByTheRuleOfFriends) {
    match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
    const auto levels = [] { return FairRuleManager::instance().GetFairRule().treasureEnhance; };
    // Both records carry the same rule of 6. Only the one marked "friendly" makes it count; the
    // other leaves the level at 12.
    const json::value ranked{{"id", competition}, {"fairRule", {{"treasureEnhance", 6}}}};
    match.battlePlayData->Read(JsonObject(ranked));
    EXPECT_EQ(levels(), 12) << "no rules hold this week";
    const json::value friendly{{"fairRule", {{"treasureEnhance", 6}}}, {"friendly", true}};
    match.battlePlayData->Read(JsonObject(friendly));
    EXPECT_EQ(levels(), 6);
    // The rule lives in a singleton and is switched off again, so that later tests start without
    // it.
    FairRuleManager::instance().SetApplyFairRule(SceneDataPipe::instance().battleMode(), false);
}

// Runes are limited by the rule of the match, whatever held when the player last looked at them.
TEST_F(Match, TellsRunesByItsOwnRule) {
    const auto& hero = *mine.units->begin();
    // Puts the first rune of the table into the hero's first slot through the same kind of update
    // that a reply brings. The rule is changed only afterwards, so the restriction has to be
    // worked out when the BattleUnit is made.
    mine.userRuneSlots->Deserialize(
        json::object{{"runeSlots",
                      {{"upserted", json::array{{{"srl", 1},
                                                 {"unit_id", hero->id},
                                                 {"slot_index", 0},
                                                 {"slot_1", Rows<Rune>().begin()->id}}}}}}});
    FairRuleManager& rules = FairRuleManager::instance();
    const auto mode = SceneDataPipe::instance().battleMode();
    rules.SetApplyFairRule(mode, true);
    rules.OverrideFairRule(mode, {.rune = false});
    EXPECT_TRUE(BattlePlay::BattleUnit::Of(*hero).runes[0].isRestricted);
    rules.SetApplyFairRule(mode, false);
}

// A record tells whether the fair rule held in its week; in older ones the heroes' treasures do.
TEST_F(Match, IsSeenAgainByTheRuleOfItsWeek) {
    match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
    const auto levels = [] { return FairRuleManager::instance().GetFairRule().treasureEnhance; };
    // Builds a record whose rule caps treasures at 6. Without `isTold` the "applied" entry is left
    // out altogether, as in older records, and the treasure's level must decide: 6 isn't above the
    // cap, so the rule held and the result is 6; 9 is above it, so the result is 12.
    const auto readWith = [&](int level, std::optional<bool> isTold = {}) {
        const json::value treasure{{"level", level}, {"dbLevel", 9}};
        const json::value hero{{"unitId", 1100001}, {"treasures", json::array{treasure}}};
        json::object rule{{"treasureEnhance", 6}};
        if (isTold) rule["applied"] = *isTold;
        const json::value record{{"id", competition},
                                 {"fairRule", rule},
                                 {"users", json::array{{{"uid", other}, {"units", json::array{hero}}}}}};
        match.battlePlayData->Read(JsonObject(record));
    };
    readWith(6);
    EXPECT_EQ(levels(), 6);
    readWith(9);
    EXPECT_EQ(levels(), 12) << "treasures above the rule show that it didn't hold";
    readWith(5, true);
    EXPECT_EQ(levels(), 6);
}

// Both players lose a match that has run out of turns.
TEST_F(Match, CanBeLostByBoth) {
    match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
    SocketIoClient& opponent = Meet();
    ASSERT_TRUE(app.WaitUntil([this] { return match.IsStepComplete(Step::Match) && !theirKey.empty(); }));
    BeginBattle();
    // Each side reports its own defeat. The server must not turn one player's defeat into a
    // victory for the other.
    match.EndBattle(false);
    opponent.Emit("endBattle", {{"battleKey", theirKey}, {"win", false}, {"step", 5}});
    bool isOver = false;
    EXPECT_TRUE(app.WaitUntil([&] {
        app.server().Visit([&](World& world) { isOver = world.matches->matches.back().isOver; });
        return isOver;
    }));
    app.server().Visit([](World& world) {
        for (const auto& player : world.matches->matches.back().players)
            EXPECT_EQ(player.result, EnumData::MultiplayBattleResult::Lose);
    });
}

// The battle begins again for a client that waits for what can't come.
TEST_F(Match, BeginsAgainForAClientThatWaitsInVain) {
    match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
    SocketIoClient& opponent = Meet();
    ASSERT_TRUE(app.WaitUntil([this] { return match.IsStepComplete(Step::Match) && !theirKey.empty(); }));
    // Orders for turns 0 to 3 exist on the server. The opponent will say that he still stands in
    // turn 2 although he already holds order 3, so nothing more can come that would move him on.
    BeginBattle([](MatchRooms::Match& fought) {
        for (const int turn : {0, 1, 2, 3}) fought.controls.push_back({{"turnIdx", turn}});
    });
    int told = 0;
    // Only an answer that says "noGame" is false counts. One without the entry is read as true and
    // adds nothing.
    opponent.On("battleDesynced",
                {&opponent, [&](const JsonObject& data) { told += !data.Get("noGame", true); }});
    const auto report = [&](int status) {
        const json::value state{{"uid", other},
                                {"turnIdx", 2},
                                {"controlStatus", status},
                                {"control", {{"controlIdx", 3}, {"turnIdx", 3}}}};
        opponent.Emit("checkBattleState", {{"battleState", ToJson(state)}});
    };
    const LogCapture log;
    report(ToInt(ControlStatus::DONE));  // DONE is still on the way to the next turn
    report(ToInt(ControlStatus::IDLE));
    EXPECT_TRUE(app.WaitUntil([&] { return told > 0; }));
    // Both reports go over one line in order, so a wrong answer to the DONE report would have been
    // counted before the answer to the IDLE one.
    EXPECT_EQ(told, 1);
}

TEST_F(Match, APlayerCantDecideForAnother) {
    match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
    SocketIoClient& opponent = Meet();
    ASSERT_TRUE(app.WaitUntil([this] { return match.IsStepComplete(Step::Match) && !theirKey.empty(); }));
    match.GoToStep(Step::Pick);
    LogCapture log;
    // This local uid hides the fixture's member of the same name.
    const std::uint64_t mine = match.battlePlayData->host()->uid;
    const auto text = [](std::uint64_t uid, const char* rest) {
        return "{\"uid\":" + std::to_string(uid) + ',' + rest + '}';
    };
    // Three entries speak in the client's name: the first pick, the ban and the control. Three use
    // the opponent's own uid and have to be refused for what they ask or when they ask it. The
    // retreat names a key that isn't that of this match.
    const std::pair<const char*, RequestArguments> wrong[] = {
        {"pickUnits", {{"units", text(mine, "\"units\":[]")}}},
        {"pickUnits", {{"units", text(other, "\"units\":[{\"srl\":5,\"unitId\":1100001}]")}}},
        {"selectBan", {{"bannedUnits", text(mine, "\"bannedUnits\":[1,2,3]")}}},
        {"setOrder", {{"order", text(other, "\"order\":[1,2,3]")}}},
        {"startBattle", {{"startBattle", text(other, "\"startBattle\":true")}}},
        {"control", {{"control", text(mine, "\"type\":10")}}},
        {"retreat", {{"battleKey", "1_2_3_4_5"}}}};
    for (const auto& [event, data] : wrong) opponent.Emit(event, data);
    bool isIgnored = false;
    opponent.On("checkMatchmaking", {&opponent, [&](const JsonObject&) { isIgnored = true; }});
    // Sent last on the same line. Once its answer is back, the server has dealt with every message
    // before it, so the log can be checked without guessing at a delay.
    opponent.Emit("checkMatchmaking");
    ASSERT_TRUE(app.WaitUntil([&] { return isIgnored; }));
    for (const auto& [event, data] : wrong) EXPECT_TRUE(log.Has("refuses " + std::string(event))) << event;
    EXPECT_TRUE(match.battlePlayData->opponent()->pickedUnits.empty());
    EXPECT_EQ(match.step(), Step::Pick);
}

// A hostile client says what it likes: the server keeps to what it knows itself.
struct HostileOpponent : Match {
    // `opponent` is a reference and has to be bound here, so he is already searching when the
    // client asks for a match. The base class has connected the client by then.
    HostileOpponent() : opponent(Meet()) {
        match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
        EXPECT_TRUE(app.WaitUntil([this] { return match.IsStepComplete(Step::Match) && !theirKey.empty(); }));
        mine = match.battlePlayData->host()->uid;
    }
    // Looks at the match once the server has heard everything that the opponent said before.
    void See(const std::function<void(World&, MatchRooms::Match&)>& look) {
        int answers = 0;
        opponent.On("checkMatchmaking", {&opponent, [&](const JsonObject&) { ++answers; }});
        opponent.Emit("checkMatchmaking");
        EXPECT_TRUE(app.WaitUntil([&] { return answers > 0; }));
        // Finds the match by its key rather than by its place, so it also works once the match is
        // over. theirKey must name a match that the server can still find.
        app.server().Visit([&](World& world) { look(world, *world.matches->Find(theirKey)); });
    }
    // The two players have given an order in each of so many turns, one after the other.
    void FightTurns(int turns) {
        app.server().Visit([&](World& world) {
            MatchRooms::Match& fought = world.matches->matches.back();
            // Goes on from the orders that are already there: FightTurns(6) and then FightTurns(7)
            // adds only turn 6. Even turns belong to the player, odd ones to the opponent.
            for (int turn = static_cast<int>(fought.controls.size()); turn < turns; ++turn) {
                fought.controls.push_back({{"turnIdx", turn}, {"uid", turn % 2 == 0 ? mine : other}});
                fought.turns[turn].orderedAt = world.Now();
            }
        });
    }
    // Reports how many heroes a player's client sees at the end of a turn, in which it has carried out all
    // orders unless it says something else.
    void Report(std::uint64_t uid, int turn, int alive, int enemyAlive, std::optional<int> orders = {}) {
        // Each turn has one order, so a client that has carried out everything up to turn 3
        // reports a count of 4. A different number tells the server that the client has seen
        // another course of events.
        const std::string state = ToJson(json::object{{"uid", uid},
                                                      {"turnIdx", turn},
                                                      {"controlStatus", ToInt(ControlStatus::DONE)},
                                                      {"controlCount", orders.value_or(turn + 1)},
                                                      {"alive", alive},
                                                      {"enemyAlive", enemyAlive}});
        // The opponent's report isn't awaited here; See does that. The client's own report travels
        // over another line, so the code below waits until the server holds it, which keeps
        // reports in the order of the calls.
        if (uid != mine) return opponent.Emit("checkBattleState", {{"battleState", state}});
        match.EmitBattleState(state, false);
        EXPECT_TRUE(app.WaitUntil([&] {
            bool isThere = false;
            app.server().Visit([&](World& world) {
                isThere = MatchServer::PlayerOf(world.matches->matches.back(), mine).reports.contains(turn);
            });
            return isThere;
        }));
    }
    void Order(json::object control) { opponent.Emit("control", {{"control", ToJson(control)}}); }
    std::string Ask(const char* path, RequestArguments arguments) {
        std::string error = "none";
        bool isOver = false;
        // The end of the request is noted apart from the error, because "none" is both the
        // starting value and the result of a success.
        HttpRequest::Send(path, std::move(arguments), [&](const Reply& reply) {
            if (!reply.success()) error = reply.errorType();
            isOver = true;
        });
        EXPECT_TRUE(app.WaitUntil([&] { return isOver; }));
        return error;
    }

    // The player's client reports that it has won. Returns the server's refusal, or "none".
    std::string ClaimVictory() {
        // The answer to the start is dropped on purpose: only the verdict on the claimed victory
        // matters to the tests.
        Ask("/competition/start", {{"competitionId", competition}});
        return Ask("/competition/end",
                   {{"battlemap_id", competition}, {"isWin", true}, {"opponentId", other}, {"turn", 9}});
    }
    void Pass(int seconds) {
        // Moves the server's clock instead of waiting, so that time limits of minutes can be
        // tested at once.
        app.server().Visit([=](World& world) { world.PassTime(TimeSpan::FromSeconds(seconds)); });
    }

    // Members are made in the order in which they are declared. The log comes before `opponent`,
    // so it also captures what happens while Meet runs.
    const LogCapture log;
    SocketIoClient& opponent;
    // The uid of the real client. It hides the member of LordAtHome that other tests use to reach
    // the player's data.
    std::uint64_t mine = 0;
};

TEST_F(HostileOpponent, CantImproveItsHeroesOrSeeOursBeforeItPicks) {
    int heard = 0;
    opponent.On("unitsPicked", {&opponent, [&](const JsonObject&) { ++heard; }});
    match.GoToStep(Step::Pick);
    See([&](World& world, MatchRooms::Match&) {
        EXPECT_EQ(heard, 0) << "the opponent's heroes stay hidden before the own choice";
        // This is what the server itself knows of the hero: 100 exp and reinforcement 1. The pick
        // below claims far more, and none of it may reach the record.
        world.Of(other)["units"].Add({{"unit_id", 1100001}, {"exp", 100}, {"reinforce_lev", 1}});
    });
    const auto pick = [&](int reinforceLevel) {
        const json::value hero{{"srl", 1},         {"unitId", 1100001},
                               {"exp", 1 << 30},   {"reinforceLevel", reinforceLevel},
                               {"delta_str", 999}, {"relation_atk", 999}};
        opponent.Emit("pickUnits",
                      {{"units", ToJson(json::object{{"uid", other}, {"units", json::array{hero}}})}});
    };
    pick(std::numeric_limits<int>::max());
    ASSERT_TRUE(app.WaitUntil([&] { return !match.battlePlayData->opponent()->pickedUnits.empty(); }));
    // The first pick has reached the client by now, so this one comes too late to change anything.
    pick(0);
    See([&](World&, MatchRooms::Match& fought) {
        const auto units = JsonObject(MatchServer::PlayerOf(fought, other).record)
                               .Get("units", std::vector<BattlePlay::BattleUnit>());
        ASSERT_EQ(units.size(), 1u);
        EXPECT_EQ(units[0].exp, 100);
        // The claim of the highest int has been cut to the 1 that the server knows. Had the second
        // pick replaced the first, its 0 could show here.
        EXPECT_EQ(units[0].reinforceLevel, 1) << "a choice is final";
        EXPECT_EQ(units[0].trainStat.str, 0);
        EXPECT_EQ(units[0].relationStat.atk, 0);
    });
}

TEST_F(HostileOpponent, CantGiveOrdersOutOfTurnOrForOthers) {
    BeginBattle();
    constexpr int never = std::numeric_limits<int>::max();
    const int skip = ToInt(BattlePlay::ControlType::SkipTurn);
    double left = 0;
    int refused = 0;
    opponent.On("controlIgnored", {&opponent, [&](const JsonObject& told) {
                                       // An answer that lacks the remaining time leaves the last
                                       // value as it was.
                                       left = told.Get("remainedSec", left);
                                       ++refused;
                                   }});
    opponent.Emit("turnStart", {{"turnIdx", never}});
    opponent.Emit("turnStart", {{"turnIdx", 0}});
    Order({{"uid", other}, {"type", 0}, {"turnIdx", never}});
    Order({{"uid", other}, {"type", 0}, {"turnIdx", 2}});
    Order({{"uid", mine}, {"type", skip}});
    opponent.Emit("control", {{"battleKey", std::string("a match that is over")}});
    See([&](World&, MatchRooms::Match& fought) {
        EXPECT_TRUE(fought.controls.empty());
        // The two orders with wrong turns, the skip and the order for another match make 4. The
        // two turnStart messages add nothing to the count.
        EXPECT_EQ(refused, 4) << "clients wait for an answer to each order";
        EXPECT_GT(left, fought.turnTime[0] / 2)
            << "the opponent can't be skipped in the first half of a turn";
    });
    // A proper order at last, apart from a padding of 1000 characters. The stored order must stay
    // below 500, which shows that the padding was dropped.
    Order({{"uid", other}, {"type", 0}, {"padding", std::string(1000, 'x')}});
    for (int i = 0; i < 100; ++i)
        opponent.Emit("sticker", {{"sticker", ToJson(json::object{
                                                  {"uid", other},
                                                  {"stickerId", Rows<Sticker>().begin()->id},
                                              })}});
    See([](World& world, MatchRooms::Match& fought) {
        // The first element is read next, so an empty list has to end the lambda here.
        ASSERT_EQ(fought.controls.size(), 1u);
        EXPECT_LT(ToJson(fought.controls[0]).size(), 500u) << "unknown parts of an order aren't sent on";
        EXPECT_LT(fought.stickers.size(), 10u);
        world.PassTime(TimeSpan::FromSeconds(fought.turnTime[0] + 10));  // the player is slow
    });
    // The same kind of skip was refused while more than half of the turn remained. Now the time
    // has run out, and it counts as the second order.
    Order({{"uid", mine}, {"type", skip}, {"controlIdx", 1}});
    See([](World&, MatchRooms::Match& fought) { EXPECT_EQ(fought.controls.size(), 2u); });
}

TEST_F(HostileOpponent, CantWinByClaimingIt) {
    Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
    EXPECT_EQ(ClaimVictory(), "no battle");
    BeginBattle([&](MatchRooms::Match& fought) {
        fought.standing = {6, 6};
        // `standing` follows the order of the server's players, which can differ from match to
        // match, so the player's side is looked up before it gets its lead of 7 to 6.
        fought.standing[fought.players[0].uid == mine ? 0 : 1] = 7;
    });
    EXPECT_EQ(ClaimVictory(), "undecided");
    Pass(20);
    // New orders show that the battle is still going on, so time alone doesn't decide the claim
    // that follows.
    FightTurns(2);
    EXPECT_EQ(ClaimVictory(), "undecided") << "most of the opponent's heroes stand, and he fights on";
    opponent.Emit("endBattle", {{"battleKey", theirKey}, {"win", true}});
    See([&](World&, MatchRooms::Match& fought) {
        EXPECT_TRUE(fought.isOver);
        EXPECT_EQ(MatchServer::PlayerOf(fought, other).result, EnumData::MultiplayBattleResult::Lose);
    });
    // The opponent's message has ended the match, and the lead of 7 to 6 makes the player its
    // victor. The reward can be claimed once; the second claim is a duplicate.
    EXPECT_EQ(ClaimVictory(), "none") << "the player was ahead when both clients last agreed";
    EXPECT_EQ(ClaimVictory(), "duplicatedRequest");
}

// A loser can't keep the victor from the victory by saying nothing, nor take it when the victor has gone.
TEST_F(HostileOpponent, LosesWhenItKeepsSilent) {
    Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
    BeginBattle([](MatchRooms::Match& fought) { fought.standing = {5, 5}; });
    opponent.Emit("turnStart", {{"turnIdx", 0}});
    // Looks at nothing. It only makes sure that the opponent's last message has arrived before the
    // clock is moved.
    See([](World&, MatchRooms::Match&) {});
    EXPECT_EQ(ClaimVictory(), "undecided");
    Pass(15);
    EXPECT_EQ(ClaimVictory(), "undecided") << "the opponent is silent, and may come to the end yet";
    // 35 seconds of silence by now, against 15 at the claim before.
    Pass(20);
    EXPECT_EQ(ClaimVictory(), "none");
    // The late claim comes after the verdict and must leave both results as they are.
    opponent.Emit("endBattle", {{"battleKey", theirKey}, {"win", true}});
    See([&](World&, MatchRooms::Match& fought) {
        EXPECT_EQ(MatchServer::PlayerOf(fought, mine).result, EnumData::MultiplayBattleResult::Win);
        EXPECT_EQ(MatchServer::PlayerOf(fought, other).result, EnumData::MultiplayBattleResult::Lose);
    });
}

// A slow client may still show the last blow. One that only says that it is there has lost after a turn's
// time.
TEST_F(HostileOpponent, IsWaitedForAsLongAsATurnLasts) {
    Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
    BeginBattle([](MatchRooms::Match& fought) { fought.standing = {5, 5}; });
    EXPECT_EQ(ClaimVictory(), "undecided");
    // The times add up: the claims are made after 15, 65 and 105 seconds. Before each one the
    // opponent asks for missed orders, which proves that he is there but not that the battle moves
    // on.
    for (const auto& [seconds, answer] : {std::pair(15, "undecided"), {50, "undecided"}, {40, "none"}}) {
        Pass(seconds);
        opponent.Emit("requestMissedControl", {{"battleKey", theirKey}});
        See([](World&, MatchRooms::Match&) {});
        EXPECT_EQ(ClaimVictory(), answer) << seconds;
    }
}

// A player who is left alone can go, too, and doesn't lose by it.
TEST_F(HostileOpponent, LosesWhenItHasGoneForGood) {
    BeginBattle();
    See([&](World& world, MatchRooms::Match&) {
        // Marks the line as lost in the server's own records instead of cutting it, so the moment
        // of the loss is known exactly.
        world.matches->states[other] = EnumData::MultiplayUserState::Unstable;
        world.matches->lostAt[other] = world.Now();
    });
    Pass(200);
    // A retreat would normally be a defeat. Here the opponent has been away for 200 seconds, so it
    // has to end in a victory.
    match.Retreat();
    EXPECT_TRUE(app.WaitUntil([&] {
        auto result = EnumData::MultiplayBattleResult::None;
        app.server().Visit([&](World& world) {
            result = MatchServer::PlayerOf(*world.matches->Find(theirKey), mine).result;
        });
        return result == EnumData::MultiplayBattleResult::Win;
    }));
}

// A loser who fights on without telling what he sees can neither void the victory nor take it.
TEST_F(HostileOpponent, LosesWhenItHidesHowTheBattleStands) {
    Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
    BeginBattle([](MatchRooms::Match& fought) { fought.standing = {5, 5}; });
    FightTurns(6);
    for (const int turn : {0, 1, 2, 3, 4, 5}) {
        // The player sees the enemy fall from 5 heroes in turn 0 to none in turn 5. The opponent
        // claims 77 orders where at most 6 exist, so his reports can't confirm or contradict that.
        Report(mine, turn, 5, 5 - turn);
        Report(other, turn, 5, 5, 77);  // after an order that nobody has given
    }
    EXPECT_EQ(ClaimVictory(), "undecided");
    FightTurns(7);
    Pass(15);
    // This report has the right count of 7 but covers only the newest turn, for which the player
    // has sent none. It therefore isn't a desync.
    Report(other, 6, 5, 5);
    See([](World&, MatchRooms::Match& fought) { EXPECT_EQ(fought.desyncs, 0); });
    EXPECT_EQ(ClaimVictory(), "none");
}

// Whoever claims a victory in the middle of a battle and leaves doesn't win against a player who goes on.
TEST_F(HostileOpponent, CantLeaveABattleAsItsVictor) {
    BeginBattle([&](MatchRooms::Match& fought) {
        fought.standing = {6, 6};
        fought.standing[fought.players[0].uid == other ? 0 : 1] = 7;
    });
    opponent.Emit("endBattle", {{"battleKey", theirKey}, {"win", true}});
    // The clock is moved inside See, so the 60 seconds begin only after the opponent's claim has
    // arrived.
    See([](World& world, MatchRooms::Match&) { world.PassTime(TimeSpan::FromSeconds(60)); });
    FightTurns(3);
    match.EndBattle(true);
    // The end and both results are read in a single visit, so they belong to the same moment.
    EXPECT_TRUE(app.WaitUntil([&] {
        bool isWon = false;
        app.server().Visit([&](World& world) {
            auto& fought = *world.matches->Find(theirKey);
            isWon = fought.isOver &&
                    MatchServer::PlayerOf(fought, mine).result == EnumData::MultiplayBattleResult::Win &&
                    MatchServer::PlayerOf(fought, other).result == EnumData::MultiplayBattleResult::Lose;
        });
        return isWon;
    }));
}

// Both clients tell how many heroes stand on either side. Only what both tell counts, and only of turns that
// aren't settled yet.
TEST_F(HostileOpponent, CantChangeWhatBothHaveSeen) {
    BeginBattle();
    const auto seen = [&] {
        std::array<int, 4> seen{};
        See([&](World&, MatchRooms::Match& fought) {
            const bool isFirst = fought.players[0].uid == mine;
            // The last settled turn, the player's heroes, the opponent's heroes and the number of
            // desyncs, always from the player's side.
            seen = {fought.agreedTurnIdx, fought.standing[isFirst ? 0 : 1], fought.standing[isFirst ? 1 : 0],
                    fought.desyncs};
        });
        return seen;
    };
    FightTurns(4);
    Report(other, 9, 5, 0);  // a turn that hasn't been
    // The two reports mirror each other: 6 own and 5 enemy heroes on one side, 5 and 6 on the
    // other. They agree, so turn 3 is settled at 6 to 5.
    Report(mine, 3, 6, 5);
    Report(other, 3, 5, 6);
    EXPECT_THAT(seen(), ElementsAre(3, 6, 5, 0));
    // Contradicts his own report on a settled turn. It is counted as one desync, but the standing
    // stays at 6 to 5.
    Report(other, 3, 5, 0);
    EXPECT_THAT(seen(), ElementsAre(3, 6, 5, 1)) << "nobody falls because the opponent says so";
    // Reports on a turn below 0 and calls to continue, however often repeated, must not add to the
    // one desync.
    for (int i = 0; i < 4; ++i) {
        Report(other, -1, 5, 6);
        opponent.Emit("continueBattle");
    }
    EXPECT_THAT(seen(), ElementsAre(3, 6, 5, 1));
}

// The client waits on the battle map. When the opponent has gone before that, the player hears it.
TEST_F(HostileOpponent, LeavesNobodyAloneOnTheMap) {
    match.GoToStep(Step::Ready);
    app.server().Visit([&](World& world) {
        MatchRooms::Match& fought = world.matches->matches.back();
        MatchServer::PlayerOf(fought, mine).step = Step::Ready;
        MatchServer::PlayerOf(fought, other).step = Step::Order;
        world.matches->states[other] = EnumData::MultiplayUserState::Unstable;
        // The line is dated as lost 40 seconds ago, so the server can draw its conclusion without
        // any wait.
        world.matches->lostAt[other] = world.Now() - TimeSpan::FromSeconds(40);
    });
    EXPECT_TRUE(app.WaitUntil([this] { return match.isStepInvalid(); }));
    // Who has missed it asks again, and is told.
    match.InitBattlePlayData(competition);
    // The battle data was made anew just before, so the second wait tests the answer to SetReady
    // and not the news from the first.
    match.GoToStep(Step::Ready);
    match.SetReady();
    EXPECT_TRUE(app.WaitUntil([this] { return match.isStepInvalid(); }));
}

// The player already waits on the battle map when the opponent closes the game.
TEST_F(HostileOpponent, CanBeMetAgainAfterLeaving) {
    app.server().Visit([](World& world) {
        for (MatchRooms::Player& player : world.matches->matches.back().players) player.step = Step::Ready;
    });
    match.GoToStep(Step::Ready);
    // Loading a scene destroys the objects of the old one. Without this the opponent's socket
    // would go with them, and he couldn't quit by his own message.
    opponent.object().KeepAcrossScenes();
    ZorvikLoadIndicator::instance().LoadScene("BattleMap", false);
    // The name of the active scene alone isn't enough, since the loader may still be at work on
    // it.
    const auto isIn = [this](const char* scene) {
        return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading();
    };
    ASSERT_TRUE(app.WaitUntil([&] { return isIn("BattleMap"); }));
    opponent.Emit("disconnectByQuit");
    ASSERT_TRUE(app.WaitUntil([this] { return match.isStepInvalid(); }));
    ASSERT_NO_FATAL_FAILURE(Answer("1btn/btn"));
    ASSERT_TRUE(app.WaitUntil([&] { return isIn("Competition") && Util::GetInputState(); }));
    EXPECT_FALSE(match.isOnDodgePanelty());
    Pass(300);  // the opponent was barred
    // An old key would satisfy the wait below before the opponent had been matched again.
    theirKey.clear();
    match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
    opponent.Emit("matchmaking", {{"battleId", competition}, {"mmr", 1000}});
    EXPECT_TRUE(app.WaitUntil([this] { return match.IsStepComplete(Step::Match) && !theirKey.empty(); }));
}

// Whoever closes the game doesn't let the opponent wait for his line.
TEST_F(HostileOpponent, HearsAtOnceThatThePlayerHasClosedTheGame) {
    bool hasHeard = false;
    opponent.On("matchmakingCanceled", {&opponent, [&](const JsonObject&) { hasHeard = true; }});
    // Only tells the app's objects that it is about to quit. The app itself runs on, so the test
    // can wait for what the opponent hears.
    app.stage().TellQuit();
    EXPECT_TRUE(app.WaitUntil([&] { return hasHeard; }));
}

// Whoever enters the lobby has left the match before, and can search again.
TEST_F(HostileOpponent, WinsWhenThePlayerEntersTheLobby) {
    BeginBattle([](MatchRooms::Match& fought) { fought.controls.push_back({{"turnIdx", 0}}); });
    int refused = 0;
    match.OnMatchmakingCanceledCallback.Add([&] { ++refused; });
    // The player is still in a battle, so the server has to turn this search down.
    match.RequestMatchmaking(competition, 1000, 1000, 0, 1);
    EXPECT_TRUE(app.WaitUntil([&] { return refused == 1; })) << "a search that can't begin ends at once";
    Ask("/competition/getCompetitionInfo", {{"willEndPreviousBattle", true}});
    See([&](World& world, MatchRooms::Match&) {
        EXPECT_EQ(MatchServer::PlayerOf(*world.matches->Find(theirKey), other).result,
                  EnumData::MultiplayBattleResult::Win);
        EXPECT_FALSE(MatchServer::MatchOf(*world.matches, mine));
    });

    // The match can be seen again, also after the server has been started anew.
    const auto countKept = [&] {
        std::size_t kept = 0;
        app.server().Visit([&](World& world) { kept = MatchServer::KeptMatches(world).size(); });
        return kept;
    };
    // The match is kept some time after it has ended, so the store is asked until it holds exactly
    // one.
    ASSERT_TRUE(app.WaitUntil([&] { return countKept() == 1; }));
    app.server().Visit([&](World& world) {
        // Throws away all rooms held in memory, as a restart would. RoomsIn then has to build them
        // anew, and the match can only come from what was kept.
        world.matches.reset();
        EXPECT_TRUE(MatchServer::RoomsIn(world).Find(theirKey));
    });
    json::value replays;
    HttpRequest::Send("/multiplay/getUserReplays", {{"user_id", mine}},
                      [&](const Reply& reply) { replays = reply.body().Array("replays"); });
    // The value is null until the reply comes. An empty list would also end the wait, so its size
    // is checked next.
    ASSERT_TRUE(app.WaitUntil([&] { return replays.is_array(); }));
    ASSERT_EQ(replays.get_array().size(), 1u);
    EXPECT_EQ(JsonObject(replays.get_array()[0]).Get("battle_key", ""), theirKey);
    EXPECT_EQ(Ask("/multiplay/getReplayData", {{"battleKey", theirKey}}), "none");
}
