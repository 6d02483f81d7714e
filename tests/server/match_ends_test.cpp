// Two players meet, and one of them leaves: at each step, in each way. Whoever stays learns it, the right one
// has won, and both can meet again. Both only speak the match server's protocol; the first one is the
// client's player.
#include "net/socket_io_client.h"
#include "pvp/multiplay/battle_control.h"
#include "server/contests/matches.h"
#include "server/game_server.h"
#include "server/heroes/decks.h"
#include "support/lord_at_home.h"
#include "support/middle_of_month.h"

using BattlePlay::ControlType;
using EnumData::MultiplayBattleResult;
using Multiplay::Step;
using enum EnumData::MultiplayBattleResult;

namespace {

constexpr int competition = 14010001;
// A path just for these tests. It tells the key that the match server expects from a player, so
// that a bare line can register for any uid without a login.
const Serves tellsKey{{"/test/matchServerKey", [](Call& call) {
                           call.packet["key"] =
                               call.sockets.GetKey(call.arguments.Get("uid", std::uint64_t{0}));
                       }}};

// One player as his own line shows him. The handlers set in Connect write these fields and keep
// the last thing heard, so a test that waits for news has to reset the field first.
struct Side {
    std::uint64_t uid = 0;
    engine::Ref<SocketIoClient> line;
    bool isThere = false;
    std::string matchKey;
    std::uint64_t endedBy = 0;        // who has left the match before its battle
    std::uint64_t loser = 0;          // of a battle that was given up
    bool isAlone = false;             // the other won't come back
    // It differs from an empty key, which is also an answer: that the host is in no battle now.
    std::string watchedKey = "none";  // the match that the player can watch
    bool isWatchOver = false;
    bool isForgotten = false;  // the server knows of no match of the player
    bool isRoomTold = false;   // the friends' room has told its state
    int clocks = 0;            // how often the player has heard how much time is left of a turn
    int others = -1;           // the state of another player, as the server told it last
    double wait = 0;           // seconds for which the server takes no order of the player
    int othersTurn = -1;       // the latest turn to which the other has come

    // Adds the key of the player's current match to the message. It needs a line, and a message
    // about another match has to go through the line directly.
    void Say(std::string_view event, RequestArguments data = {}) {
        data.emplace_back("battleKey", matchKey);
        line->Emit(event, data);
    }
};

// Plays both sides of a match without their battle screens. What players do goes through their
// lines as messages; time, steps and other conditions are set directly in the server's world. The
// helpers wait until the server has taken note, so that tests can check its state right after
// them.
struct MatchEnds : LordAtHome {
    MatchEnds() {
        // Victories bring the same all day long.
        app.server().Visit([](World& world) { world.events.as_object()["hotTimes"] = json::array(); });
        a.uid = mine.info->uid;
        Ask("/competition/getCompetitionInfo", {{"registerNewSeason", true}});
        for (Side* const side : {&b, &viewer})
            app.server().Visit([side](World& world) {
                // The opponent and the viewer have no client. They exist only as entries in the
                // server's world, with just enough data to stand for a player.
                side->uid = world.NextPlayer();
                world.Of(side->uid).Take({{"user", {{"exp", 1}}}, {"auth", {{"nation_name", "청류"}}}});
            });
    }
    // Opens a new line and returns once the server has registered the player. It serves for the
    // first visit as well as for a return; apart from isThere, what the side has heard before
    // stays.
    void Connect(Side& side) {
        const std::string key = Ask("/test/matchServerKey", {{"uid", side.uid}}).packet().Get("key", "");
        const std::string url = app.server().url();
        side.line = app.stage().Create("line")->Add<SocketIoClient>();
        SocketIoClient& line = *side.line;
        side.isThere = false;
        const auto on = [&](const char* event, std::function<void(const JsonObject&)> hear) {
            line.On(event, {&line, std::move(hear)});
        };
        // The key is copied because the handler stays with the line after this method has
        // returned, while the side belongs to the fixture and outlives it.
        on("connect", [&side, key](const JsonObject&) {
            side.line->Emit("register", {{"uid", side.uid}, {"authKey", key}});
        });
        on("registered", [&side](const JsonObject&) { side.isThere = true; });
        on("matched", [&side](const JsonObject& data) { side.matchKey = data.Get("key", ""); });
        on("matchmakingCanceled",
           [&side](const JsonObject& data) { side.endedBy = data.Get("uid", std::uint64_t{0}); });
        // State 0 says that there is no match, and then the uid names who ended it. With another
        // state the earlier endedBy stays as it was.
        on("checkMultiplayState", [&side](const JsonObject& data) {
            side.isForgotten = data.Get("state", -1) == 0;
            if (side.isForgotten) side.endedBy = data.Get("uid", std::uint64_t{0});
        });
        on("opponentRetreat",
           [&side](const JsonObject& data) { side.loser = data.Get("retreat", std::uint64_t{0}); });
        // A message without hasLeft means that the other is there, so isAlone goes back to false
        // when he returns.
        on("multiplayRoomStateChanged", [&side](const JsonObject& data) {
            side.isAlone = data.Get("hasLeft", false);
            side.others = data.Get("state", -1);
        });
        // A host who isn't fighting gives the key with "waits" behind it, which is "waits" alone
        // if there is no key. A missing state counts as a battle and adds nothing.
        on("watchMultiplay", [&side](const JsonObject& data) {
            side.watchedKey = data.Get("battleKey", "");
            if (data.Get("state", EnumData::MultiplayUserState::Battle) ==
                EnumData::MultiplayUserState::Online)
                side.watchedKey += "waits";
        });
        // A viewer who is led into a match takes over its key, so his later messages name that
        // match.
        on("matchedOnWatch",
           [&side](const JsonObject& data) { side.matchKey = data.Object("battlePlayData").Get("key", ""); });
        on("friendlyMatchingRoomUpdated", [&side](const JsonObject&) { side.isRoomTold = true; });
        on("turnInfo", [&side](const JsonObject&) { ++side.clocks; });
        on("controlIgnored", [&side](const JsonObject& data) { side.wait = data.Get("remainedSec", 0.0); });
        on("turnStart", [&side](const JsonObject& data) { side.othersTurn = data.Get("turnIdx", -1); });
        on("finishWatch", [&side](const JsonObject&) { side.isWatchOver = true; });
        line.Connect("127.0.0.1:" + url.substr(url.rfind(':') + 1));
        ASSERT_TRUE(app.WaitUntil([&] { return side.isThere; }));
    }
    // Breaks the line without a word, as a lost connection does, and waits until the server has
    // noticed. The reference is emptied, by which Meet and the tests see that the player has to
    // connect again.
    void CutOff(Side& side) {
        side.line->object().Destroy();
        side.line = {};
        ASSERT_TRUE(app.WaitUntil([&] {
            bool isGone = false;
            app.server().Visit([&](World& world) {
                // Which of the two it is depends on what the player said before, so both count as
                // gone.
                const auto state = MatchServer::RoomsIn(world).states[side.uid];
                isGone = state == EnumData::MultiplayUserState::Unstable ||
                         state == EnumData::MultiplayUserState::Offline;
            });
            return isGone;
        }));
    }
    // Matches are told apart by the second in which they begin: let one pass in between.
    void Meet() {
        // The old keys and results are wiped before the search starts. Otherwise the wait below
        // would be content with the key of the last match.
        for (Side* const side : {&a, &b}) {
            if (!side->line) Connect(*side);
            side->matchKey.clear();
            side->endedBy = side->loser = 0;
            side->isAlone = false;
            side->line->Emit("matchmaking", {{"battleId", competition}});
        }
        // Equal keys show that the two have met each other and not somebody else.
        ASSERT_TRUE(app.WaitUntil([this] { return !a.matchKey.empty() && a.matchKey == b.matchKey; }));
    }
    // Finds the match by the first player's key, also when the other one is of interest. The
    // server must still know the match, as the result is used without a check.
    void SeeMatch(const std::function<void(World&, MatchRooms::Match&)>& look) {
        app.server().Visit([&](World& world) { look(world, *world.matches->Find(a.matchKey)); });
    }
    // Moves both players to a step without playing those before it. The clients hear nothing of
    // this; only the server's view changes.
    void GoTo(Step step) {
        SeeMatch([=](World& world, MatchRooms::Match& match) {
            for (MatchRooms::Player& player : match.players) {
                player.step = step;
                player.startBattle = step == Step::Battle;
                // Both count as heard just now, so the jump doesn't look like a long silence.
                player.heardAt = world.Now();
                // Pass keeps only players in this state fresh, so without it they would fall
                // silent in a battle.
                if (player.startBattle)
                    world.matches->states[player.uid] = EnumData::MultiplayUserState::Battle;
            }
            // The first turn is number 0. The entry before it holds the beginning of the battle,
            // as if an order had been given then.
            if (step == Step::Battle) match.turns[-1].orderedAt = world.Now();
        });
    }
    // Lets time pass for players who are there and say so.
    void Pass(int seconds) {
        // heardAt is renewed only after a step, so one long step would make connected players look
        // silent for all of it. Pass(72) goes in steps of 20, 20, 20 and 12 seconds.
        constexpr int most = 20;
        for (; seconds > 0; seconds -= most) {
            app.server().Visit([&](World& world) {
                // Time passes first, then those in the state of battle are marked as heard.
                // Whoever was cut off has lost that state, so his silence grows from step to step.
                world.PassTime(TimeSpan::FromSeconds(std::min(seconds, most)));
                for (MatchRooms::Match& match : world.matches->matches)
                    for (MatchRooms::Player& player : match.players)
                        if (world.matches->states[player.uid] == EnumData::MultiplayUserState::Battle)
                            player.heardAt = world.Now();
            });
        }
    }
    // A bar is a moment in the server's time, and one that has passed no longer counts.
    bool IsBarred(const Side& side) {
        bool isBarred = false;
        app.server().Visit(
            [&](World& world) { isBarred = world.matches->penalties[side.uid] > world.Now(); });
        return isBarred;
    }
    // Stays None until the match is over, even if a result is already noted for the player. Tests
    // can therefore wait for anything but None.
    MultiplayBattleResult ResultOf(const Side& side) {
        auto result = None;
        SeeMatch([&](World&, MatchRooms::Match& match) {
            if (match.isOver) result = MatchServer::PlayerOf(match, side.uid).result;
        });
        return result;
    }
    // The player gives an order for a unit of `whose`. Returns whether the server takes it.
    bool Order(Side& side, const Side& whose, int turnIdx, ControlType type) {
        // The number of orders so far is also the index of the next one, which the order has to
        // carry. Whether it was taken shows in the number afterwards.
        std::size_t before = 0, after = 0;
        SeeMatch([&](World&, MatchRooms::Match& match) { before = match.controls.size(); });
        side.Say("control", {{"control", ToJson(json::object{{"uid", whose.uid},
                                                             {"type", ToInt(type)},
                                                             {"turnIdx", turnIdx},
                                                             {"controlIdx", before}})}});
        // Without this wait the orders might be counted before the server has read this one.
        Hear(side);
        SeeMatch([&](World&, MatchRooms::Match& match) { after = match.controls.size(); });
        return after > before;
    }
    // Waits until the server has heard everything that the player has said.
    void Hear(Side& side) {
        // Messages on one line are handled in order, so the answer to this harmless question comes
        // after all that was sent before it. News that the server sent this player earlier has
        // arrived by then, too.
        bool isHeard = false;
        side.line->On("checkMatchmaking", {side.line.get(), [&](const JsonObject&) { isHeard = true; }});
        side.line->Emit("checkMatchmaking");
        EXPECT_TRUE(app.WaitUntil([&] { return isHeard; }));
    }
    // The client's word that it has come to a turn, and whose turn it believes it to be. The two
    // clients may say different things, on which several tests rely.
    void TellTurn(Side& side, int turnIdx, const Side& inTurn) {
        side.Say("turnStart", {{"turnIdx", turnIdx}, {"uid", inTurn.uid}});
        Hear(side);
    }

    Side a, b, viewer;
};

}  // namespace

TEST_F(MatchEnds, WhoeverLeavesBeforeTheBattleEndsItForBoth) {
    enum class Way { givesUp, closesTheGame, isCutOff };
    int row = 0;
    for (const Step step : {Step::Match, Step::Pick, Step::Ban, Step::Formation, Step::Order, Step::Ready})
        for (const Way way : {Way::givesUp, Way::closesTheGame, Way::isCutOff}) {
            SCOPED_TRACE("step " + std::to_string(ToInt(step)) + " way " +
                         std::to_string(static_cast<int>(way)));
            Meet();
            GoTo(step);
            // The leaver changes from match to match. As there are three ways, each way also
            // changes sides from one step to the next: giving up falls to b in row 1 and to a in
            // row 4.
            Side &leaver = ++row % 2 == 0 ? a : b, &other = &leaver == &a ? b : a;
            if (way == Way::givesUp) leaver.Say("cancelMatchmaking");
            if (way == Way::closesTheGame) leaver.Say("disconnectByQuit");
            if (way != Way::givesUp) {
                // A spoken goodbye has to arrive before the line breaks, or closing the game would
                // look the same as being cut off.
                Hear(leaver);
                CutOff(leaver);
            }
            if (way == Way::isCutOff) {
                // After 20 seconds the match still waits for him; after 40 it is over.
                Pass(20);
                EXPECT_EQ(other.endedBy, 0) << "he can still come back";
                Pass(20);
            }
            EXPECT_TRUE(app.WaitUntil([&] { return other.endedBy == leaver.uid; }));
            // Leaving costs nothing while the match has only been found. From the picking on it
            // bars the leaver from the next search, and this comparison relies on the order of the
            // steps.
            EXPECT_EQ(IsBarred(leaver), step >= Step::Pick);
            EXPECT_FALSE(IsBarred(other));
            if (way == Way::isCutOff) {
                // He had no line when the match ended, so he can only learn of it by asking, and
                // the answer names himself.
                Connect(leaver);
                leaver.Say("checkMultiplayState");
                EXPECT_TRUE(app.WaitUntil([&] { return leaver.endedBy == leaver.uid; })) << "he learns why";
            }
            // Enough for a bar to run out before both search again.
            Pass(300);
        }
}

// Each case is a course of deeds with the results that both must have in the end. What counts is
// what was settled while somebody was there, not who asks for the result first.
TEST_F(MatchEnds, TheRightOneHasWonWhoeverComesBackFirst) {
    enum class Deed {
        wins,
        loses,
        closesTheGame,
        comesBack,
        givesUp,
        waitsForLong,
        waitsForHours,
        comesToTheLastTurn
    };
    using enum Deed;
    // Hides the match step of the same name within this test, which is why the battle is written
    // with leading colons below.
    struct Step {
        Side MatchEnds::*who;
        Deed deed;
    };
    // Pointers to members let the table name a side; the fixture's own object is filled in when
    // the course runs.
    constexpr auto A = &MatchEnds::a, B = &MatchEnds::b;
    // A few traced: if b leaves and a waits 200 seconds, a has won, and giving up afterwards
    // changes nothing. If both leave in a battle that nobody has claimed, nobody wins, even if one
    // returns. Once b has claimed the victory, it stays his whoever comes back.
    const struct {
        const char* what;
        std::vector<Step> course;
        MultiplayBattleResult ofA, ofB;
    } cases[] = {
        {"gives up", {{A, givesUp}}, Retreat, Win},
        {"gives up, alone", {{B, closesTheGame}, {A, waitsForLong}, {A, givesUp}}, Win, Disconnected},
        {"both have left",
         {{A, closesTheGame},
          {B, waitsForLong},
          {B, closesTheGame},
          {B, waitsForLong},
          {A, comesBack},
          {A, givesUp}},
         NoGame,
         NoGame},
        {"both have left, and nobody comes back",
         {{A, closesTheGame}, {B, closesTheGame}, {A, waitsForHours}},
         NoGame,
         NoGame},
        {"the loser comes back first",
         {{A, closesTheGame}, {B, wins}, {B, closesTheGame}, {B, waitsForLong}, {A, comesBack}, {A, givesUp}},
         Lose,
         Win},
        {"the victor comes back first",
         {{B, wins}, {A, closesTheGame}, {B, closesTheGame}, {B, waitsForLong}, {B, comesBack}, {B, givesUp}},
         Lose,
         Win},
        {"the loser admits it, the victor has gone",
         {{B, closesTheGame}, {A, loses}, {A, waitsForLong}},
         Lose,
         Win},
        {"the turns have run out", {{A, loses}, {B, loses}}, Lose, Lose},
        {"the turns have run out, and one doesn't stay to see it",
         {{A, comesToTheLastTurn}, {B, closesTheGame}, {A, loses}, {A, waitsForLong}},
         Lose,
         Lose},
    };
    for (const auto& [what, course, ofA, ofB] : cases) {
        SCOPED_TRACE(what);
        Meet();
        GoTo(::Step::Battle);
        for (const auto& [who, deed] : course) {
            Side& side = this->*who;
            if (deed == wins || deed == loses) side.Say("endBattle", {{"win", deed == wins}});
            if (deed == givesUp) side.Say("retreat");
            if (deed == closesTheGame) side.Say("disconnectByQuit");
            if (deed == comesBack) Connect(side);
            if (deed == waitsForLong) Pass(200);
            // A little more than an hour, for matches to which nobody returns; the 200 seconds
            // above are for an opponent who stays away.
            if (deed == waitsForHours) Pass(3800);
            // Sets both players to turn 14 with equal standing, instead of playing all turns
            // before it.
            if (deed == comesToTheLastTurn)
                SeeMatch([](World&, MatchRooms::Match& match) {
                    match.players[0].turn = match.players[1].turn = 14;
                    match.standing = {6, 6};
                });
            // A player may have no line at this point, as in the case where both have gone and
            // only time passes. With a line, his message is heard before it is cut.
            if (side.line) Hear(side);
            if (deed == closesTheGame) CutOff(side);
        }
        // The end of a match gives both results at once, so waiting for one side is enough.
        EXPECT_TRUE(app.WaitUntil([&] { return ResultOf(a) != None; }));
        EXPECT_EQ(ResultOf(a), ofA);
        EXPECT_EQ(ResultOf(b), ofB);
        Pass(1);
    }
    // After all those endings both must still be able to find each other.
    Meet();
}

TEST_F(MatchEnds, APlayerLearnsThatTheOtherWontComeBack) {
    Meet();
    GoTo(Step::Battle);
    CutOff(b);
    // 100 seconds of absence aren't yet enough to say that the other won't return; 200 are.
    Pass(100);
    EXPECT_FALSE(a.isAlone);
    Pass(100);
    EXPECT_TRUE(app.WaitUntil([this] { return a.isAlone; }));
    Connect(b);
    EXPECT_TRUE(app.WaitUntil([this] { return !a.isAlone; }));
    // Who is there can't say that he isn't, which would end the match at the other's cost.
    constexpr auto offline = EnumData::MultiplayUserState::Offline;
    b.Say("setState", {{"state", ToInt(offline)}});
    // First the server has to read the claim, then the other player has to receive whatever
    // followed from it. In the opposite order the check could come too early.
    Hear(b);
    Hear(a);
    EXPECT_NE(a.others, ToInt(offline));
}

// Nobody is asked whether to go on with a battle that he has won, or that counts for nobody.
TEST_F(MatchEnds, APlayerWhoLogsInHearsHowHisMatchHasEnded) {
    // In the first round the opponent is gone and the player claims the victory before he logs in.
    // In the second both are gone for over an hour, so the battle counts for nobody.
    for (const auto result : {Win, NoGame}) {
        Meet();
        GoTo(Step::Battle);
        Ask("/competition/start", {{"competitionId", competition}});
        CutOff(b);
        if (result == Win) {
            a.Say("endBattle", {{"win", true}});
            Hear(a);
        } else {
            CutOff(a);
            Pass(3800);
            EXPECT_TRUE(app.WaitUntil([&] { return ResultOf(a) == result; }));
        }
        const Reply reply = Ask("/user/login", {{"authID", std::string("20007")}});
        EXPECT_EQ(reply.packet().Get("continuableCompetitionKey", ""), a.matchKey);
        // The login must already name the result with which the match ends. The check after
        // another 40 seconds shows that it stays that way.
        EXPECT_EQ(reply.packet().Get("continuableBattleResult", None), result);
        Pass(40);
        EXPECT_TRUE(app.WaitUntil([&] { return ResultOf(a) == result; }));
    }
}

// What an opponent has given up before the first order was no fight, and a second one that he soon gives up
// on the same day brings nothing more.
TEST_F(MatchEnds, OnlyAFightBringsPoints) {
    const auto countVictories = [this] {
        int victories = 0;
        app.server().Visit([&](World& world) { victories = VictoriesOf(world.Of(a.uid)); });
        return victories;
    };
    // The order of the cases matters: the third is refused its points only because the second, on
    // the same day and against the same opponent, has brought them.
    struct {
        bool isFought, counts;
    } constexpr cases[] = {{false, false}, {true, true}, {true, false}};
    for (const auto& [isFought, counts] : cases) {
        const int before = countVictories();
        Meet();
        GoTo(Step::Battle);
        // A single order makes it a fight.
        if (isFought) EXPECT_TRUE(Order(a, a, 0, ControlType::SelectUnit));
        b.Say("retreat");
        ASSERT_TRUE(app.WaitUntil([this] { return a.loser == b.uid; }));
        Ask("/competition/start", {{"competitionId", competition}});
        // The client may not know yet that it has won.
        const Reply reply =
            Ask("/competition/end", {{"battlemap_id", competition}, {"isWin", false}, {"opponentId", b.uid}});
        // The request says that the battle was lost, but the server answers from its own match, in
        // which the opponent gave up.
        EXPECT_TRUE(reply.packet().Get("isWin", false));
        // The default of -1 keeps a missing value from passing for the expected 0.
        EXPECT_EQ(reply.packet().Get("basePoint", -1), counts ? 20 : 0);
        EXPECT_EQ(reply.packet().Get("rewardTimeBoxId", 0) != 0, counts);
        EXPECT_EQ(countVictories() - before, counts ? 1 : 0);
        Pass(1);
    }
}

// What no client has reported is counted in the lobby, and before the next search.
TEST_F(MatchEnds, EachMatchCountsWhetherItIsReportedOrNot) {
    int before = 0;
    app.server().Visit([&](World& world) {
        before = VictoriesOf(world.Of(a.uid));
        world.events = nullptr;  // in hot times victories bring more
    });
    const auto see = [&](int points) {
        // The number of victories stays one above the start in all three checks, since only the
        // first match is won.
        app.server().Visit([&](World& world) {
            EXPECT_EQ(Number(world.Of(a.uid)["competitionInfo"].begin()->second, "point"), points);
            EXPECT_EQ(VictoriesOf(world.Of(a.uid)), before + 1);
        });
    };
    // The victory leads to 1020 points, and each defeat takes 30: 990 after the second match, 960
    // after the third.
    for (const auto& [loser, points] : {std::pair(&b, 1020), {&a, 990}}) {
        Meet();
        GoTo(Step::Battle);
        EXPECT_TRUE(Order(a, a, 0, ControlType::SelectUnit));
        loser->Say("retreat");
        Hear(*loser);
        Pass(1);
        // Asked twice, because the second question mustn't count the same match again.
        for (int i = 0; i < 2; ++i) Ask("/competition/getCompetitionInfo", {{"willEndPreviousBattle", true}});
        see(points);
    }
    Meet();
    GoTo(Step::Battle);
    a.Say("retreat");
    Hear(a);
    Pass(1);
    // This search itself has to count the defeat, as nobody has asked for the lobby's information
    // since.
    Meet();
    see(960);
}

// A loser who had three heroes left when both clients last agreed doesn't admit the last blows, and fights on
// alone. Only a player who saw the same until then can still win.
TEST_F(MatchEnds, AVictoryOutlastsWhatTheLoserSays) {
    // What the loser does after the victory is claimed, or just before it. Silence and a quarrel
    // about the turn leave the victory as it is; a differing report or an absence voids it; only a
    // matching report lets him win after all.
    enum class Tells { nothing, somethingElse, theSame, anotherTurn, thatHeWasAway };
    for (const auto& [tells, expected] : {std::pair(Tells::nothing, Win),
                                          {Tells::somethingElse, NoGame},
                                          {Tells::theSame, Lose},
                                          {Tells::anotherTurn, Win},
                                          {Tells::thatHeWasAway, NoGame}}) {
        SCOPED_TRACE(static_cast<int>(tells));
        Meet();
        GoTo(Step::Battle);
        int turn = 0;
        // Notes one order of b for the current turn directly on the server and goes on to the next
        // turn. The number of orders thus equals the number of turns played.
        const auto fight = [&] {
            SeeMatch([&](World& world, MatchRooms::Match& match) {
                match.controls.push_back({{"turnIdx", turn}, {"uid", b.uid}});
                match.turns[turn++].orderedAt = world.Now();
            });
        };
        // Each side counts from its own point of view, so 5 and 3 from a say the same as 3 and 5
        // from b. The count of orders is one more than the turn, since each turn has one.
        const auto report = [&](Side& side, int of, int alive, int enemyAlive) {
            side.Say("checkBattleState",
                     {{"battleState", ToJson(json::object{{"uid", side.uid},
                                                          {"turnIdx", of},
                                                          {"controlStatus", ToInt(ControlStatus::DONE)},
                                                          {"controlCount", of + 1},
                                                          {"alive", alive},
                                                          {"enemyAlive", enemyAlive}})}});
            Hear(side);
        };
        for (int i = 0; i < 4; ++i) {
            fight();
            report(a, i, 5, 3);
            // The loser reports only turns 0 and 1, so turn 1 is the last on which both agree, and
            // he has three heroes there.
            if (i < 2) report(b, i, 3, 5);
        }
        if (tells == Tells::thatHeWasAway) {
            CutOff(b);
            Connect(b);
            b.Say("continueBattle");
            Hear(b);
        }
        TellTurn(a, 3, a);
        a.Say("endBattle", {{"win", true}});
        Hear(a);
        // The winner has just said that turn 3 is his own; the loser now claims the same turn for
        // himself.
        if (tells == Tells::anotherTurn) TellTurn(b, 3, b);
        // The reports for turns 2 and 3 come late. With 5 enemies alive they match the winner's,
        // with 1 they contradict them.
        for (int i = 2; i < 4 && (tells == Tells::somethingElse || tells == Tells::theSame); ++i)
            report(b, i, 3, tells == Tells::theSame ? 5 : 1);
        // For two minutes only the loser gives orders, as if his battle simply went on, and then
        // he claims the victory too.
        for (int i = 0; i < 6; ++i) {
            Pass(20);
            fight();
        }
        b.Say("endBattle", {{"win", true}});
        EXPECT_TRUE(app.WaitUntil([&] { return ResultOf(a) != None; }));
        EXPECT_EQ(ResultOf(a), expected);
        Pass(1);
    }
}

TEST_F(MatchEnds, NobodyStaysInABattleThatTheServerHasForgotten) {
    for (const char* const message : {"requestMissedControl", "retreat"}) {
        Meet();
        GoTo(Step::Battle);
        // Drops all matches, as a new start of the server would. The lines stay open, so the
        // clients notice nothing until they speak.
        app.server().Visit([](World& world) { world.matches.reset(); });
        // Cleared because the round before has set it.
        a.isForgotten = false;
        a.Say(message);
        EXPECT_TRUE(app.WaitUntil([this] { return a.isForgotten; })) << message;
        Pass(1);
    }
}

// A player who falls behind says whatever could keep the turn from ending.
TEST_F(MatchEnds, ATurnEndsWhateverItsPlayerSays) {
    Meet();
    GoTo(Step::Battle);
    for (Side* const side : {&a, &b}) TellTurn(*side, 0, b);
    EXPECT_TRUE(Order(b, b, 0, ControlType::CompleteAction));
    TellTurn(a, 1, b);  // the opponent's next unit follows at once
    int seconds = 0;
    // In each round the waiting player tries to skip the other's turn, and the server takes it
    // only when the time is up. The limit of 300 just ends the loop if that never happens.
    for (; seconds < 300 && !Order(a, b, 1, ControlType::SkipTurn); seconds += 20) {
        // All of these could look like a sign of life: an order for a past turn, a new line, a
        // request for missed orders, and word of a turn that goes back and forth between 0 and 1.
        // None may start the clock anew.
        Order(b, b, 0, ControlType::SelectUnit);
        CutOff(b);
        Connect(b);
        b.Say("requestMissedControl");
        TellTurn(b, seconds / 20 % 2, b);
        b.Say("continueBattle");
        Hear(b);
        Pass(20);
    }
    // Skipping mustn't work too early either. The loop goes in steps of 20 seconds, so the bounds
    // are only that exact.
    EXPECT_GE(seconds, 60);
    EXPECT_LE(seconds, 180);
}

TEST_F(MatchEnds, NobodyTakesTheOthersTurn) {
    Meet();
    GoTo(Step::Battle);
    for (Side* const side : {&a, &b}) TellTurn(*side, 0, a);
    // The unit is his own, but both clients have said that the turn is the other's.
    EXPECT_FALSE(Order(b, b, 0, ControlType::SelectUnit));
    EXPECT_TRUE(Order(a, a, 0, ControlType::SelectUnit));
    Pass(40);  // the player thinks
    // Saying that the next turn has come doesn't make it so: the other hasn't completed turn 0.
    // The same order is taken once he has, and has come to turn 1 himself.
    TellTurn(b, 1, b);
    EXPECT_FALSE(Order(b, b, 1, ControlType::CompleteAction));
    EXPECT_TRUE(Order(a, a, 0, ControlType::CompleteAction));
    TellTurn(a, 1, b);
    EXPECT_TRUE(Order(b, b, 1, ControlType::CompleteAction));
}

// Not by letting the own turn run out, nor by a gap in the other's line.
TEST_F(MatchEnds, NobodyLeavesTheOtherBehind) {
    constexpr int later = 8;
    for (const bool isCutOff : {false, true}) {
        Meet();
        GoTo(Step::Battle);
        for (Side* const side : {&a, &b}) TellTurn(*side, 0, b);
        if (isCutOff) {
            EXPECT_TRUE(Order(b, b, 0, ControlType::CompleteAction));
            CutOff(a);
        } else {
            // The player in turn lets his own time run out, and then acts as if the next turn had
            // come.
            Pass(72);
        }
        // A leap over several turns must be refused just like a single step.
        for (const int turn : {1, later}) {
            TellTurn(b, turn, b);
            EXPECT_FALSE(Order(b, b, turn, ControlType::CompleteAction));
            EXPECT_GT(b.wait, 0) << "he learns for how long";
            EXPECT_LE(b.wait, 30);
        }
        if (isCutOff) {
            Connect(a);
            TellTurn(a, 1, a);
            // His own word was turn 1, so the 8 can only come from the server, which has kept what
            // the other said while he was away.
            EXPECT_EQ(a.othersTurn, later) << "he learns that the other has come meanwhile";
        } else {
            // Since b has let turn 0 run out, the right to skip it is a's.
            EXPECT_TRUE(Order(a, b, 0, ControlType::SkipTurn));
        }
        Pass(1);
        // Ends the match, so that both are free to meet again in the next round.
        b.Say("retreat");
        Hear(b);
    }
}

// Nor by keeping quiet: who doesn't say that he comes to the other's turn can't pass over it later, and a
// client that claims to have won isn't waited for.
TEST_F(MatchEnds, NobodyTakesATurnAwayBySilence) {
    for (const bool claimsVictory : {false, true}) {
        Meet();
        GoTo(Step::Battle);
        for (Side* const side : {&a, &b}) TellTurn(*side, 0, b);
        EXPECT_TRUE(Order(b, b, 0, ControlType::CompleteAction));
        // Only a says that turn 1 has come and that it is his; b keeps quiet about it in both
        // rounds.
        TellTurn(a, 1, a);
        if (claimsVictory) {
            b.Say("endBattle", {{"win", true}});
            Hear(b);
        } else {
            Pass(105);
            // After 105 seconds he goes straight to turn 2, as if the other had let turn 1 run
            // out. He never said that he had come to turn 1, so the order is refused and the other
            // can still play it.
            TellTurn(b, 2, b);
            EXPECT_FALSE(Order(b, b, 2, ControlType::CompleteAction));
        }
        EXPECT_TRUE(Order(a, a, 1, ControlType::CompleteAction));
        Pass(1);
        a.Say("retreat");
        Hear(a);
    }
}

TEST_F(MatchEnds, WhoeverFightsWatchesNobody) {
    for (Side* const side : {&a, &viewer}) Connect(*side);
    // Leaves the player noted as a viewer before his own match begins. That note must be gone once
    // he fights.
    a.Say("requestWatch", {{"hostUid", viewer.uid}});
    EXPECT_TRUE(app.WaitUntil([this] { return a.watchedKey != "none"; }));
    Meet();
    GoTo(Step::Battle);
    // For a viewer this request can be answered with the end of the watching, which would throw
    // the fighter out of his own battle.
    a.Say("requestMissedControl");
    Hear(a);
    EXPECT_FALSE(a.isWatchOver);
}

// A viewer waits for the next match while the player reads the result, and doesn't stay in a battle that is
// over.
TEST_F(MatchEnds, ViewersLearnThatABattleIsOver) {
    Meet();
    GoTo(Step::Battle);
    Connect(viewer);
    viewer.Say("requestWatch", {{"hostUid", a.uid}});
    EXPECT_TRUE(app.WaitUntil([this] { return viewer.watchedKey == a.matchKey; }));
    // The turn begins anew for a player who comes back, and so does the viewer's clock.
    app.server().Visit([this](World& world) { world.matches->watchers[viewer.uid].matchKey = a.matchKey; });
    TellTurn(a, 0, a);
    CutOff(b);
    Connect(b);
    b.Say("continueBattle");
    Hear(b);
    // The player who stayed passes on the time left to the one who has returned. Both he and the
    // viewer must hear it exactly once.
    a.Say("turnInfo", {{"targetUid", b.uid}});
    EXPECT_TRUE(app.WaitUntil([this] { return b.clocks == 1 && viewer.clocks == 1; }));
    viewer.Say("leaveWatch");
    a.Say("endBattle", {{"win", true}});
    Hear(a);
    // The player has claimed the victory and counts as online again, while the match still waits
    // for the opponent. The viewer gets no key and is told to wait.
    viewer.Say("requestWatch", {{"hostUid", a.uid}});
    EXPECT_TRUE(app.WaitUntil([this] { return viewer.watchedKey == "waits"; }));
    Hear(viewer);
    EXPECT_EQ(viewer.others, ToInt(EnumData::MultiplayUserState::Online));
    Hear(b);
    EXPECT_EQ(b.others, ToInt(EnumData::MultiplayUserState::Battle)) << "the opponent's battle still goes on";
    viewer.Say("leaveWatch");
    Hear(viewer);
    // Leaving may have set it already, so only what follows the next request counts.
    viewer.isWatchOver = false;
    // Sent past Say, since the message has to name the player's match and not the viewer's own
    // key.
    viewer.line->Emit("requestMissedControl", {{"battleKey", a.matchKey}});
    EXPECT_TRUE(app.WaitUntil([this] { return viewer.isWatchOver; }));
}

// Even when only one of the players has come to the battle yet, or one is away for a moment.
TEST_F(MatchEnds, FriendsWatchFromTheirRoomWheneverTheyCome) {
    Meet();
    Connect(viewer);
    GoTo(Step::Ready);
    // Builds the friends' room around a match that already exists, with a as its host. Only a has
    // come to the battle; b still waits in the room.
    SeeMatch([this](World& world, MatchRooms::Match& match) {
        MatchRooms::FriendlyRoom& room = world.matches->friendlyRooms.emplace_back();
        room.matchKey = match.key;
        room.state = EnumData::FriendlyMatchingRoomState::Battle;
        for (const Side* const side : {&a, &b, &viewer})
            room.members.push_back({.uid = side->uid, .isHost = side == &a});
        world.matches->states[b.uid] = EnumData::MultiplayUserState::FriendlyWaiting;
        MatchServer::PlayerOf(match, a.uid).step = Step::Battle;
    });
    // He asks for the one who hasn't come yet, and must still be led into the match.
    viewer.Say("requestWatch", {{"hostUid", b.uid}});
    EXPECT_TRUE(app.WaitUntil([this] { return viewer.matchKey == a.matchKey; }));

    GoTo(Step::Battle);
    CutOff(b);
    Connect(b);
    // Lets earlier news of the room arrive first, so that the flag below can only be set by the
    // return of b.
    Hear(viewer);
    viewer.isRoomTold = false;
    b.Say("requestMissedControl");
    EXPECT_TRUE(app.WaitUntil([this] { return viewer.isRoomTold; }));
}

// Whoever stands worse gains nothing by telling something else than the other, and can do it only once a day.
// Nor does it help to have told nothing from the beginning.
TEST_F(MatchEnds, DifferencesEndAMatchWithoutAVictor) {
    const MiddleOfMonth day;  // no midnight comes in between
    struct {
        // The three cases build on each other within one day: the first difference is forgiven,
        // and the second and the third bar the one who stands worse.
        bool isKnown, isSecond;
    } constexpr cases[] = {{true, false}, {true, true}, {false, true}};
    for (const auto& [isKnown, isSecond] : cases) {
        Meet();
        GoTo(Step::Battle);
        SeeMatch([&, isKnown = isKnown](World&, MatchRooms::Match& match) {
            if (!isKnown) {
                // Here the standing stays unknown. Only a has told how he stands, up to turn 3, so
                // b counts as the worse one for having told nothing.
                MatchServer::PlayerOf(match, a.uid).toldIn = 3;
                return;
            }
            match.standing = {2, 2};
            // The server may list the players in either order, so the place of a is looked up. He
            // gets 5 against the 2 of b.
            match.standing[match.players[0].uid == a.uid ? 0 : 1] = 5;
        });
        // Both claim turn 0 for themselves again and again. The difference can't be settled by
        // starting over, so the match ends without a victor.
        for (int i = 0; i < 4; ++i) {
            for (Side* const side : {&a, &b}) {
                side->Say("continueBattle");
                TellTurn(*side, 0, *side);
            }
        }
        EXPECT_EQ(ResultOf(a), NoGame);
        EXPECT_EQ(ResultOf(b), NoGame);
        EXPECT_FALSE(IsBarred(a));
        EXPECT_EQ(IsBarred(b), isSecond);
        // Lets the bar run out before the next search while the day stays the same, on which the
        // next case depends.
        Pass(300);
    }
}
