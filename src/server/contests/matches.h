// What the match server keeps as long as it runs: who searches, and who plays whom.
//
// It finds opponents, and tells each player what the other does. It decides who may say what: nobody speaks
// for somebody else, sends heroes that aren't there, decides anew, or acts in a turn that is over. What is
// refused has no effect, and is logged. matches.cpp knows who is there, match_draft.cpp what both decide
// before a battle, match_battles.cpp the battle itself.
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
        json::object record = {};  // as "users" tells it
        Multiplay::Step step = Multiplay::Step::Match;
        std::map<Multiplay::Step, json::value> decisions = {};  // the other hears of each when both have one
        bool startBattle = false;
        int turnIdx = -1;          // the latest unit turn that the player has begun
        DateTime turnSince = {};   // … by the server's clock
        int letPass = 0;           // own unit turns in a row in which the player did nothing
        int actedIn = -1;          // the latest unit turn in which the player did something
        int cameBackIn = -1;       // the latest unit turn that has begun anew for the player, who was away
        bool wasAway = false;      // and hasn't said yet that the battle goes on
        bool asksForTurn = false;  // how much time is left of it, which the other is to tell
        Rate orders = {}, stickers = {};
        EnumData::MultiplayBattleResult result = EnumData::MultiplayBattleResult::None;
        DateTime resultSince = {};  // when the player has told it
        bool isPaid = false;        // the match has been counted for the player
        int turn = 0;               // the latest round that the player has told of, from 0
        EnumData::UserInfoOpenRange openRange = EnumData::UserInfoOpenRange::All;  // who may see it again
        // What the client has told of the battle lately, by the moment: the unit turn, how many orders had
        // been carried out, and the status.
        std::map<std::array<int, 3>, json::object> reports = {};
        bool isGoingBack = false;  // after the clients differed: what it tells until it is there has passed
    };
    struct Search {
        Player player;
        int battleId = 0;
        json::value fairRule = {};
        std::set<std::uint64_t> avoided = {};
    };
    struct Match {
        std::string key;
        int battleId = 0;
        json::value fairRule;
        std::array<Player, 2> players;
        std::vector<json::value> controls;
        json::array stickers;
        std::vector<int> randomList, turnTime{60, 30, 15};
        int agreedTurnIdx = 0;          // up to there both saw the same
        std::array<int, 2> standing{};  // how many heroes of each player stood then
        int desyncs = 0;
        DateTime since;           // when the two have met, or one of them has decided something last
        bool isFriendly = false;  // counts for nothing
        bool isOver = false;
    };
    struct FriendlyRoom : FriendlyMatchingRoom {
        std::string matchKey;                            // of the battle that its players fight
        std::map<std::uint64_t, std::uint64_t> invited;  // by whom
        std::map<std::uint64_t, DateTime> bannedUntil;   // who was sent away
    };

    std::list<Search> searches;
    std::list<Match> matches;   // that are going on
    std::list<Match> finished;  // the latest last
    std::list<FriendlyRoom> friendlyRooms;
    std::map<std::uint64_t, EnumData::MultiplayUserState> states;
    std::map<std::uint64_t, DateTime> lostAt;  // who has gone without a word
    std::map<std::uint64_t, DateTime> penalties;
    std::map<std::uint64_t, bool> allowWatch;
    struct Watcher {
        std::uint64_t host = 0;
        std::string matchKey = {};  // none before the battle
    };
    std::map<std::uint64_t, Watcher> watchers;
    int CountWatchers(std::uint64_t host) const;
    bool Watches(std::uint64_t uid, std::uint64_t host) const;
    struct Standing {
        int point = 0, tierGrade = 0;
    };
    std::map<std::uint64_t, Standing> standings;                  // as players have told them
    std::set<std::pair<std::uint64_t, std::string>> recommended;  // who has liked which match

    // The latest that the two have fought against each other; none since the server was started.
    Match* Between(std::uint64_t uid, std::uint64_t other);
    Match* Find(std::string_view key);  // whether or not it is over
};

// What the sources of the match server share.
namespace MatchServer {

// Whoever tells players something, in answer to a message or because time has passed.
struct Line {
    World& world;
    SocketIoServer& sockets;
    Line(World& world, SocketIoServer& sockets) : world(world), sockets(sockets) {}
    Line(const SocketCall& call) : Line(call.world, call.sockets) {}
};

constexpr const char* service = "register";  // the event with which players come to the match server

MatchRooms& RoomsIn(World& world);
inline MatchRooms& Rooms(const Line& line) { return RoomsIn(line.world); }
void Tell(const Line& line, std::uint64_t uid, const char* event, const json::value& data = json::object());
void TellBoth(const Line& line, const MatchRooms::Match& match, const char* event,
              const json::value& data);                            // … and who watch
MatchRooms::Match* MatchOf(MatchRooms& rooms, std::uint64_t uid);  // that isn't over
bool IsIn(const MatchRooms::Match& match, std::uint64_t uid);
MatchRooms::Player& PlayerOf(MatchRooms::Match& match, std::uint64_t uid);
MatchRooms::Player& OtherOf(MatchRooms::Match& match, std::uint64_t uid);
// The match that the message is about, which is the sender's.
MatchRooms::Match& OwnMatch(SocketCall& call);
MatchRooms::FriendlyRoom* FriendlyRoomOf(MatchRooms& rooms, std::uint64_t uid);  // or none
std::vector<int> UnitIdsOf(const json::object& user);                            // whom a player sends
DateTime Punish(World& world, std::uint64_t uid);  // for leaving a match: until then there is no other
// A player as matches tell of one. What only the client knows, such as the rating, comes from its message.
json::object UserRecord(Holder& player, const JsonObject& told);
// Two players meet. Nobody has heard of it yet.
MatchRooms::Match& Begin(SocketCall& call, int battleId, json::value fairRule, MatchRooms::Player first,
                         MatchRooms::Player second);
json::value RecordOf(const MatchRooms::Match& match);
void TellFriendlyBattle(SocketCall& call);  // to whoever comes back into one
void SetState(const Line& line, std::uint64_t uid, EnumData::MultiplayUserState state);
void TellState(const Line& line, std::uint64_t uid);  // … and who watch, to all whom it concerns
void EndWatches(const Line& line, std::uint64_t host, EnumData::MultiplayWatchEndReason reason);
void LetWatch(const Line& line, const MatchRooms::Match& match);  // those who wait for one of the players
// Ends matches whose players don't come, or don't decide. The game server asks for it all the time.
void Advance(const Line& line);
void EndThoseWhoDontDecide(const Line& line);  // before a battle
// Whether the player has won; none as long as that can't be said.
std::optional<bool> HasWon(const Line& line, MatchRooms::Match& match, std::uint64_t uid);
void TellEnd(const Line& line, MatchRooms::Match& match, std::uint64_t uid, bool isWin);  // by that player
// The match in which the player was when the client stopped, as the reply to the login names it.
void TellInterrupted(World& world, Holder& player, json::object& packet);
// A request that is refused in its packet, as those about matches are.
void SayWhyNot(Call& call, void (*serve)(Call&));
template <void (*serve)(Call&)>
void OrSayWhyNot(Call& call) {
    SayWhyNot(call, serve);
}
// Whoever gives up before that turn loses so many points more.
constexpr int retreatPenalty = 10, retreatPenaltyTurn = 3;

}  // namespace MatchServer
