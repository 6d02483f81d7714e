// The state of the match server: the searches for opponents, and the matches.
//
// The match server finds opponents, and tells each player what the other does. It refuses players who speak
// for another player, send heroes whom they don't have, change a decision, or act in a turn that is over. A
// refused message has no effect, and is logged. matches.cpp knows who is connected, match_draft.cpp the
// decisions before a battle, match_battles.cpp the battle itself.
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
        int turnIdx = -1;          // the latest unit turn that the player has begun
        DateTime turnSince = {};   // when that turn began, by the server's clock
        DateTime heardAt = {};     // when the client last said something about the match
        int letPass = 0;           // own unit turns in a row in which the player did nothing
        int actedIn = -1;          // the latest unit turn in which the player did something
        int cameBackIn = -1;       // the latest unit turn that has begun anew for the player, who was away
        bool wasAway = false;      // the client was away, and hasn't said yet that the battle goes on
        bool asksForTurn = false;  // the opponent is to tell how much time is left of the turn
        int statedIn = -1;         // the latest unit turn whose outcome the player has reported
        Rate orders = {}, stickers = {};
        EnumData::MultiplayBattleResult result = EnumData::MultiplayBattleResult::None;
        DateTime resultSince = {};  // when the player reported the result
        bool isPaid = false;        // the match has been counted for the player
        int turn = 0;               // the latest round that the player has reported, from 0
        EnumData::UserInfoOpenRange openRange = EnumData::UserInfoOpenRange::All;  // the players who may see
                                                                                   // the replay
        // The client's latest reports about the battle, by the moment: the unit turn, how many orders had
        // been carried out, and the status.
        std::map<std::array<int, 3>, json::object> reports = {};
        // Set after the clients differed: reports count again when this client has gone back.
        bool isGoingBack = false;
    };
    struct Search {
        Player player;
        int battleId = 0;
        std::set<std::uint64_t> avoided = {};
    };
    struct Match {
        std::string key;
        int battleId = 0;
        json::value fairRule;
        std::array<Player, 2> players;
        std::vector<json::value> controls;
        DateTime orderedAt;  // when the latest of them came
        json::array stickers;
        std::vector<int> randomList, turnTime{60, 30, 15};
        int agreedTurnIdx = 0;          // the latest turn that both clients saw alike
        std::array<int, 2> standing{};  // how many heroes of each player stood in that turn
        int desyncs = 0;
        DateTime since;           // when the players met, or one of them last decided something
        bool isFriendly = false;  // the match counts for no ranking
        bool isOver = false;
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

constexpr const char* service = "register";  // the event with which players come to the match server

MatchRooms& RoomsIn(World& world);
// Replays outlast the server: Keep writes a finished match into the world, or writes it anew after a change.
void Keep(World& world, MatchRooms::Match& match);
void Forget(World& world, const MatchRooms::Match& match);
std::list<MatchRooms::Match> KeptMatches(World& world);
inline MatchRooms& Rooms(const Line& line) { return RoomsIn(line.world); }
void Tell(const Line& line, std::uint64_t uid, const char* event, const json::value& data = json::object());
void TellBoth(const Line& line, const MatchRooms::Match& match, const char* event,
              const json::value& data);                            // tells those who watch, too
MatchRooms::Match* MatchOf(MatchRooms& rooms, std::uint64_t uid);  // the player's match that isn't over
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
bool AllowsWatch(World& world, std::uint64_t uid);  // others may watch the player's matches
// Begins a match of two players, without telling them yet.
MatchRooms::Match& Begin(SocketCall& call, int battleId, json::value fairRule, MatchRooms::Player first,
                         MatchRooms::Player second);
json::value RecordOf(const MatchRooms::Match& match);
void TellFriendlyBattle(SocketCall& call);              // to a player who comes back into one
void TellNoMatch(const Line& line, std::uint64_t uid);  // the player's client ends its match
void SetState(const Line& line, std::uint64_t uid, EnumData::MultiplayUserState state);
void TellState(const Line& line, std::uint64_t uid);  // with who watches, to all whom it concerns
void EndWatches(const Line& line, std::uint64_t host, EnumData::MultiplayWatchEndReason reason);
// Lets those watch the match who have waited for one of its players.
void LetWatch(const Line& line, const MatchRooms::Match& match);
// Ends matches whose players don't come, or don't decide. The game server calls this all the time.
void Advance(const Line& line);
void EndThoseWhoDontDecide(const Line& line);  // before a battle only
// Whether the player has won; none as long as the match server can't say.
std::optional<bool> HasWon(const Line& line, MatchRooms::Match& match, std::uint64_t uid);
// Ends a match before its battle. Whoever leaves after both have shown their heroes is punished.
void Cancel(const Line& line, MatchRooms::Match& match, std::uint64_t uid, bool isDodge);
// Ends what is left of a player's match: whoever searches anew, or enters the lobby, has left it.
void Abandon(const Line& line, std::uint64_t uid);
// Takes the report of the player `uid` that the battle has ended.
void TellEnd(const Line& line, MatchRooms::Match& match, std::uint64_t uid, bool isWin);
// Tells the match in which the player was when the client stopped, in the reply to the login.
void TellInterrupted(World& world, Holder& player, json::object& packet);
// Serves a request about matches: a refusal is told in the packet.
void SayWhyNot(Call& call, void (*serve)(Call&));
template <void (*serve)(Call&)>
void OrSayWhyNot(Call& call) {
    SayWhyNot(call, serve);
}
// Players who give up before that turn lose so many points more.
constexpr int retreatPenalty = 10, retreatPenaltyTurn = 3;

}  // namespace MatchServer
