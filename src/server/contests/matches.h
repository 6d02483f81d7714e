// The state of the match server: the searches for opponents, and the matches.
//
// The match server finds opponents, and tells each player what the other does. It refuses players who speak
// for another player, send heroes whom they don't have, change a decision, or act in a turn that is over. A
// refused message has no effect, and is logged. matches.cpp knows who is connected, match_draft.cpp the
// decisions before a battle, match_battles.cpp the battle itself, and match_ends.cpp who has won.
#pragma once

#include <array>
#include <list>

#include "core/enums/modes.h"
#include "core/enums/screens.h"
#include "pvp/competition/friendly_matching_room.h"
#include "pvp/multiplay/steps.h"
#include "server/call.h"
#include "server/socket_call.h"

struct MatchRooms {
    struct Player {
        std::uint64_t uid = 0;
        json::object record = {};  // the player as "users" tells it
        Multiplay::Step step = Multiplay::Step::Match;
        // The opponent hears of a step when both have decided.
        std::map<Multiplay::Step, json::value> decisions = {};
        bool startBattle = false;
        int turnIdx = -1;          // the latest unit turn that the client has come to
        DateTime heardAt = {};     // when the client last said something about the match
        int letPass = 0;           // own unit turns in a row in which the player did nothing
        int actedIn = -1;          // the latest unit turn in which the player did something
        int cameBackIn = -1;       // the opponent's unit turn when time last began anew for the player
        bool wasAway = false;      // the client was away, and hasn't said yet that the battle goes on
        bool asksForTurn = false;  // the opponent is to tell how much time is left of the turn
        int statedIn = -1;         // the latest unit turn whose end the client has told, or needn't tell
        int toldIn = -1;           // the latest that it has told itself, even if the battle began again
        bool isExcused = false;    // the client has missed turns since, and needn't report those
        bool hasLeft = false;      // the opponent has heard that the player won't come back
        Rate orders = {}, stickers = {};
        EnumData::MultiplayBattleResult result = EnumData::MultiplayBattleResult::None;
        DateTime resultSince = {};  // when the player reported the result
        bool isPaid = false;        // the match has been counted for the player
        int turn = 0;               // the latest round that the player has reported, from 0
        EnumData::UserInfoOpenRange openRange = EnumData::UserInfoOpenRange::All;  // the players who may see
                                                                                   // the replay
        std::map<int, json::object> reports = {};  // how the latest unit turns ended, as the client says
        // Set after the clients differed: reports count again when this client has gone back.
        bool isGoingBack = false;
    };
    struct Search {
        Player player;
        int battleId = 0;
        std::set<std::uint64_t> avoided = {};
    };
    // A unit's turn, as far as the clients have told of it. The arrays have the order of the match's players.
    struct Turn {
        std::array<DateTime, 2> since{};        // when each client came to it
        std::array<std::uint64_t, 2> inTurn{};  // whose turn it is, as each client says; 0: not told
        DateTime orderedAt = {};                // when the latest order came in time
        DateTime begunAnew = {};                // for a player who was away
    };
    struct Match {
        std::string key;
        int battleId = 0;
        json::value fairRule;
        std::array<Player, 2> players;
        std::vector<json::value> controls;
        std::map<int, Turn> turns;
        json::array stickers;
        std::vector<int> randomList, turnTime{60, 30, 15};
        int agreedTurnIdx = 0;          // the latest turn that both clients saw alike
        std::array<int, 2> standing{};  // how many heroes of each player stood in that turn
        int desyncs = 0;
        DateTime since;           // when the players met, or one of them last decided something
        bool isFriendly = false;  // the match counts for no ranking
        bool isOver = false;
        // What both saw of the turns before one of them reported his victory differs.
        bool isUnclear = false;
        std::string season;               // the season in which the match began
        std::set<std::uint64_t> likedBy;  // players who recommend the match
        std::uint64_t srl = 0;            // the match's record in the world; 0 as long as there is none
    };
    struct FriendlyRoom : FriendlyMatchingRoom {
        std::string matchKey;                            // the battle that its members fight
        std::map<std::uint64_t, std::uint64_t> invited;  // the invited player, and who has invited him
        std::map<std::uint64_t, DateTime> bannedUntil;   // players who were sent away
    };

    std::list<Search> searches;
    std::list<Match> matches;   // matches that are going on
    std::list<Match> finished;  // the latest match is the last
    std::list<FriendlyRoom> friendlyRooms;
    std::map<std::uint64_t, EnumData::MultiplayUserState> states;
    std::map<std::uint64_t, DateTime> lostAt;  // players who have lost the connection
    std::map<std::uint64_t, DateTime> penalties;
    std::map<std::uint64_t, std::uint64_t> endedBy;  // who has left the player's match before its battle
    struct Watcher {
        std::uint64_t host = 0;
        std::string matchKey = {};  // empty before the battle
    };
    std::map<std::uint64_t, Watcher> watchers;
    int CountWatchers(std::uint64_t host) const;
    bool Watches(std::uint64_t uid, std::uint64_t host) const;

    // The latest match that the two have fought against each other, or none.
    Match* Between(std::uint64_t uid, std::uint64_t other);
    Match* Find(std::string_view key);  // finds matches that are over, too
};

// Functions that the sources of the match server share.
namespace MatchServer {

// The world and the sockets for telling players something, in answer to a message or because time has passed.
struct Line {
    World& world;
    SocketIoServer& sockets;
    Line(World& world, SocketIoServer& sockets) : world(world), sockets(sockets) {}
    Line(const SocketCall& call) : Line(call.world, call.sockets) {}
};

inline double SecondsSince(const Line& line, DateTime then) {
    return (line.world.Now() - then).totalSeconds();
}

constexpr const char* service = "register";  // the event with which players come to the match server

MatchRooms& RoomsIn(World& world);
// Replays outlast the server: Keep writes a finished match into the world, or writes it anew after a change.
void Keep(World& world, MatchRooms::Match& match);
void Forget(World& world, const MatchRooms::Match& match);
std::list<MatchRooms::Match> KeptMatches(World& world);
inline MatchRooms& Rooms(const Line& line) { return RoomsIn(line.world); }
void Tell(const Line& line, std::uint64_t uid, const char* event, const json::value& data = json::object());
void TellBoth(const Line& line, const MatchRooms::Match& match, const char* event,
              const json::value& data);  // tells those who watch, too
// The match in which the player is. A match whose end the player has reported is no longer one, even while
// the opponent goes on.
MatchRooms::Match* MatchOf(MatchRooms& rooms, std::uint64_t uid);
bool IsIn(const MatchRooms::Match& match, std::uint64_t uid);
MatchRooms::Player& PlayerOf(MatchRooms::Match& match, std::uint64_t uid);
MatchRooms::Player& OtherOf(MatchRooms::Match& match, std::uint64_t uid);
// The sender's match, which the message must be about.
MatchRooms::Match& OwnMatch(SocketCall& call);
// The room in which the player is, or none.
MatchRooms::FriendlyRoom* FriendlyRoomOf(MatchRooms& rooms, std::uint64_t uid);
std::vector<int> UnitIdsOf(const json::object& user);  // the heroes whom a player sends
// Punishes a player for leaving a match. Returns when the player may search again.
DateTime Punish(World& world, std::uint64_t uid);
json::object UserRecord(Holder& player);  // a player as matches tell of one
// What decides whom a player meets in the ranked competition, from the player's records.
struct Rating {
    int point = 0, tierGrade = 1;
    int mmr = 0;  // the strength by which opponents are chosen
};
Rating RatingOf(World& world, Holder& player);
// Counts ranked matches whose end the player's client hasn't reported.
void SettleMatches(Call& call);
bool AllowsWatch(World& world, std::uint64_t uid);  // others may watch the player's matches
// Begins a match of two players, without telling them yet.
MatchRooms::Match& Begin(SocketCall& call, int battleId, json::value fairRule, MatchRooms::Player first,
                         MatchRooms::Player second);
json::value RecordOf(const MatchRooms::Match& match);
// Opens friendly rooms again whose battle is over, and removes members who have stayed away.
void SettleFriendlyRooms(const Line& line);
void TellFriendlyBattle(SocketCall& call);  // to a player who comes back into one
// Tells the members of the player's room, if any, how it stands: they can watch who is back in the battle.
void TellOwnRoom(const Line& line, std::uint64_t uid);
// Tells the player's client that there is no match, and who has left it.
void TellNoMatch(const Line& line, std::uint64_t uid);
void SetState(const Line& line, std::uint64_t uid, EnumData::MultiplayUserState state);
// The player's state as others see it: whoever still reads the result is in no battle any more.
EnumData::MultiplayUserState ShownStateOf(MatchRooms& rooms, std::uint64_t uid);
void TellState(const Line& line, std::uint64_t uid);  // with who watches, to all whom it concerns
void EndWatches(const Line& line, std::uint64_t host, EnumData::MultiplayWatchEndReason reason);
// Lets those watch the match who have waited for one of its players.
void LetWatch(const Line& line, const MatchRooms::Match& match);
// Ends matches whose players don't come, or don't decide, and settles friendly rooms. The game server calls
// this all the time.
void Advance(const Line& line);
void EndThoseWhoDontDecide(const Line& line);  // before a battle only
void EndThoseWhoStayAway(const Line& line);    // before a battle only

// ---- The end of a match

bool HasBegun(const MatchRooms::Match& match);  // both players are in the battle
// Ends a match before its battle, through the fault of the player `uid`, who alone can be punished for it.
enum class Fault { hasLeft, wasAway };
void EndBeforeBattle(const Line& line, MatchRooms::Match& match, std::uint64_t uid, Fault fault,
                     bool isPunished);
// The player leaves the match, by whichever way: a retreat, the game's end, or another match.
void LeaveMatch(const Line& line, MatchRooms::Match& match, std::uint64_t uid, bool isDodge = false);
// Tells the player's client the result of a battle that is over.
void TellOver(const Line& line, MatchRooms::Match& match, std::uint64_t uid);
// Takes the report of the player `uid` that the battle has ended.
void TellEnd(const Line& line, MatchRooms::Match& match, std::uint64_t uid, bool isWin);
// Ends a match whose clients can't agree on the battle. It counts for nobody.
void EndUndecided(const Line& line, MatchRooms::Match& match);
// Ends matches that reports, absences and time have decided.
void EndIfDecided(const Line& line, MatchRooms::Match& match);
// Ends a battle to which neither player has come back for an hour. It counts for nobody.
void EndIfForsaken(const Line& line, MatchRooms::Match& match);
// The player's result: None as long as nobody can say, Win, Lose, or NoGame when the match counts for nobody.
EnumData::MultiplayBattleResult ResultOf(const Line& line, MatchRooms::Match& match, std::uint64_t uid);
// Seconds since the player's client last took part in the battle. One that is connected and silent is away,
// too.
double AbsenceOf(const Line& line, const MatchRooms::Player& player);
// The player has been away for so long that the opponent, too, can go without losing.
bool HasLeft(const Line& line, const MatchRooms::Player& player);
// When the latest order came for a turn before this one.
DateTime OrderedBefore(const MatchRooms::Match& match, int turnIdx);

// Tells the match in which the player was when the client stopped, in the reply to the login.
void TellInterrupted(const Line& line, Holder& player, json::object& packet);
// Serves a request about matches: a refusal is told in the packet.
void SayWhyNot(Call& call, void (*serve)(Call&));
template <void (*serve)(Call&)>
void OrSayWhyNot(Call& call) {
    SayWhyNot(call, serve);
}
// Players who give up before that turn lose so many points more.
constexpr int retreatPenalty = 10, retreatPenaltyTurn = 3;

}  // namespace MatchServer
