// What the match server keeps as long as it runs: who searches, and who plays whom.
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
        bool startBattle = false;
        EnumData::MultiplayBattleResult result = EnumData::MultiplayBattleResult::None;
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
        int agreedTurnIdx = 0;  // up to there both saw the same
        int desyncs = 0;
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

MatchRooms& RoomsIn(World& world);
MatchRooms& Rooms(SocketCall& call);
void Tell(SocketCall& call, std::uint64_t uid, const char* event, const json::value& data = json::object());
MatchRooms::Match* MatchOf(MatchRooms& rooms, std::uint64_t uid);  // that isn't over
MatchRooms::Player& PlayerOf(MatchRooms::Match& match, std::uint64_t uid);
MatchRooms::Player& OtherOf(MatchRooms::Match& match, std::uint64_t uid);
MatchRooms::FriendlyRoom* FriendlyRoomOf(MatchRooms& rooms, std::uint64_t uid);  // or none
// A player as matches tell of one. What only the client knows, such as the rating, comes from its message.
json::object UserRecord(Holder& player, const JsonObject& told);
// Two players meet. Nobody has heard of it yet.
MatchRooms::Match& Begin(SocketCall& call, int battleId, json::value fairRule, MatchRooms::Player first,
                         MatchRooms::Player second);
json::value RecordOf(const MatchRooms::Match& match);
void TellState(SocketCall& call, std::uint64_t uid);  // … and who watch, to all whom it concerns
void EndWatches(SocketCall& call, std::uint64_t host, EnumData::MultiplayWatchEndReason reason);
void LetWatch(SocketCall& call, const MatchRooms::Match& match);  // those who wait for one of the players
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
