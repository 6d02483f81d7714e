// Keeps the connections to the match server and the searches for opponents.
#include "server/contests/matches.h"
#include "core/battle/random_generater.h"
#include "core/enums/units.h"
#include "data/tables/competitions.h"
#include "player/units/fair_rule.h"
#include "server/contests/seasons.h"

using EnumData::MultiplayState;
using EnumData::MultiplayUserState;
using Multiplay::Step;

bool MatchServer::IsIn(const MatchRooms::Match& match, std::uint64_t uid) {
    return std::ranges::count(match.players, uid, &MatchRooms::Player::uid) > 0;
}
using namespace MatchServer;

// Goes through each list from the back, where Begin and PutAway append, so matches that aren't put
// away yet come before finished ones and a later meeting before an earlier one. Null means that
// the two have no match in either list.
MatchRooms::Match* MatchRooms::Between(std::uint64_t uid, std::uint64_t other) {
    for (auto* const list : {&matches, &finished})
        for (auto match = list->rbegin(); match != list->rend(); ++match)
            if (IsIn(*match, uid) && IsIn(*match, other)) return &*match;
    return nullptr;
}
// An unknown key gives null, which callers have to check. The pointer outlives the move to the
// finished matches, since PutAway splices the list node, but not the removal of the match from its
// list.
MatchRooms::Match* MatchRooms::Find(std::string_view key) {
    for (auto* const list : {&matches, &finished})
        for (Match& match : *list)
            if (match.key == key) return &match;
    return nullptr;
}

using Player = MatchRooms::Player;
using Search = MatchRooms::Search;
using Match = MatchRooms::Match;

MatchRooms& MatchServer::RoomsIn(World& world) {
    if (!world.matches) {
        // The rooms are set before KeptMatches runs, so that a call back into RoomsIn from there
        // would get these rooms and not make others. Only the finished matches are read back here.
        world.matches = std::make_shared<MatchRooms>();
        world.matches->finished = KeptMatches(world);
    }
    return *world.matches;
}
// A player can have several peers, and those of other services are passed over. When none is left,
// the message is dropped and nothing is kept for later.
void MatchServer::Tell(const Line& line, std::uint64_t uid, const char* event, const json::value& data) {
    for (SocketIoServer::Peer* const peer : line.sockets.PeersOf(uid))
        if (peer->service() == service) peer->Emit(event, data);
}
void MatchServer::TellBoth(const Line& line, const Match& match, const char* event, const json::value& data) {
    for (const Player& player : match.players) Tell(line, player.uid, event, data);
    for (const auto& [uid, watcher] : Rooms(line).watchers)
        if (watcher.matchKey == match.key) Tell(line, uid, event, data);
}
// A player who has a result isn't in the match any more, even while it still waits for the
// opponent's report. So he can search again, and can stand in two matches that aren't over. IsIn
// has to be asked before PlayerOf, which would take a stranger for the second player.
Match* MatchServer::MatchOf(MatchRooms& rooms, std::uint64_t uid) {
    for (Match& match : rooms.matches)
        if (!match.isOver && IsIn(match, uid) &&
            PlayerOf(match, uid).result == EnumData::MultiplayBattleResult::None)
            return &match;
    return nullptr;
}
// Any uid that isn't the first player's gives the second player, and nothing checks it. Call this
// and OtherOf only for somebody who is in the match.
Player& MatchServer::PlayerOf(Match& match, std::uint64_t uid) {
    return match.players[match.players[0].uid == uid ? 0 : 1];
}
Player& MatchServer::OtherOf(Match& match, std::uint64_t uid) {
    return match.players[match.players[0].uid == uid ? 1 : 0];
}

Match& MatchServer::OwnMatch(SocketCall& call) {
    Match* const match = MatchOf(Rooms(call), call.player.uid);
    Require(match, "no match");
    // A message without a battleKey falls back to the match's own key and passes. Only a key that
    // names another match is refused, such as a late message from an earlier battle.
    Require(call.data.Get("battleKey", match->key) == match->key, "another match");
    // AbsenceOf counts from heardAt, so each event that comes through OwnMatch shows that the
    // player is still there. It's set after the checks, so that a message for another match
    // doesn't count.
    PlayerOf(*match, call.player.uid).heardAt = call.world.Now();
    return *match;
}
std::vector<int> MatchServer::UnitIdsOf(const json::object& user) {
    std::vector<int> ids;
    for (const json::value& unit : JsonObject(user).Array("units"))
        ids.push_back(JsonObject(unit).Get("unitId", 0));
    return ids;
}
// A new penalty replaces the old one and doesn't add to it: the time runs anew from now. The end
// is returned because callers tell it to the client, and SearchOpponent refuses searches until
// then.
DateTime MatchServer::Punish(World& world, std::uint64_t uid) {
    constexpr int minutes = 5;
    return RoomsIn(world).penalties[uid] = world.Now() + world.Shorten(TimeSpan::FromMinutes(minutes));
}

// The rating is left at zero here. SearchOpponent writes the real mmr, point and tierGrade over it
// before the record is compared with others.
json::object MatchServer::UserRecord(Holder& player) {
    const json::object& user = player.user();
    return {{"uid", player.uid},
            {"nationName", NationNameOf(player)},
            {"level", LordLevel(player)},
            {"faceUnitID", FaceOf(player)},
            {"skinItemID", Number(user, "skinitem_id")},
            {"mmr", 0},
            {"point", 0},
            {"tierGrade", 0}};
}
json::value MatchServer::RecordOf(const Match& match) {
    json::array users;
    for (const Player& player : match.players) {
        // Step and result go into a copy, so that the record kept in the match doesn't hold values
        // that are soon out of date.
        json::object user = player.record;
        user["step"] = ToInt(player.step);
        user["result"] = ToInt(player.result);
        users.push_back(std::move(user));
    }
    return {{"id", match.battleId},
            {"key", match.key},
            {"fairRule", match.fairRule},
            {"users", std::move(users)},
            {"controls", json::value_from(match.controls)},
            {"stickers", match.stickers},
            {"randomList", json::value_from(match.randomList)},
            {"turnTime", json::value_from(match.turnTime)},
            {"friendly", match.isFriendly}};
}
// The first player gets the left side and the second the right one. The reference stays good while
// further matches are added, until PutAway erases the match or drops it from the finished ones.
Match& MatchServer::Begin(SocketCall& call, int battleId, json::value fairRule, Player first, Player second) {
    constexpr int draws = 1000;
    Match& match = Rooms(call).matches.emplace_back();
    match.battleId = battleId;
    match.fairRule = std::move(fairRule);
    match.season = SeasonNow(call.world);
    match.since = call.world.Now();
    // For battle 12 between players 5 and 9 the key is match_12_5_9_ followed by the local time to
    // the second.
    match.key = "match_" + std::to_string(battleId) + '_' + std::to_string(first.uid) + '_' +
                std::to_string(second.uid) + '_' + call.world.Now().ToLocalTime().ToString("yyyyMMddHHmmss");
    match.players = {std::move(first), std::move(second)};
    // What is left of earlier matches goes: otherwise TellNoMatch could name whoever ended the
    // last one, and TellBoth would still send the player the events of a match that he watched.
    for (const Player& player : match.players) {
        Rooms(call).endedBy.erase(player.uid);
        Rooms(call).watchers.erase(player.uid);
    }
    match.players[0].record["slot"] = ToInt(EnumData::CampLocation::Left);
    match.players[1].record["slot"] = ToInt(EnumData::CampLocation::Right);
    // The numbers are drawn once, on the server, and RecordOf sends the same list to everybody in
    // the match.
    for (int i = 0; i < draws; ++i)
        match.randomList.push_back(call.world.Draw(0, RandomGenerater::MaxValue - 1));
    return match;
}

namespace {

// ---- Requests

void GetServerInfo(Call& call) { call.packet["multiplayServerInfo"] = call.sockets.info(); }
void GetAuthKey(Call& call) { call.packet["authKey"] = call.sockets.GetKey(call.player.uid); }

// Tells whether the player has recommended a match.
void TellRecommendation(Call& call) {
    const Match* const match = RoomsIn(call.world).Find(call.arguments.Get("battleKey", ""));
    // A match that isn't found counts as not recommended, while Recommend refuses it.
    call.reply["recommend"] = match && match->likedBy.contains(call.player.uid) ? 1 : 0;
}
void Recommend(Call& call) {
    Match* const match = RoomsIn(call.world).Find(call.arguments.Get("battleKey", ""));
    Require(match, "invalid battle data");
    Require(!IsIn(*match, call.player.uid), "own match");
    // The insertion is both the check and the note that the player has recommended. It has to stay
    // the last condition, or a request refused for another reason would leave its mark.
    Require(match->likedBy.insert(call.player.uid).second, "already recommended");
    for (const Player& player : match->players) {
        json::object& user = call.world.Of(player.uid).ChangeUser();
        user["recommend_cnt"] = NumberOf(user, "recommend_cnt") + 1;
    }
    if (match->srl != 0) Keep(call.world, *match);
}
const Serves requests({{"/multiplay/getRecommendReplayStatus", TellRecommendation},
                       {"/multiplay/recommandReplay", Recommend},
                       {"/multiplay/getServerInfo", GetServerInfo},
                       {"/multiplay/getAuthKey", GetAuthKey}});

// ---- The players' states

// The opponent still waits for the turns of a player who reads the result.
MultiplayUserState StateFor(MatchRooms& rooms, std::uint64_t listener, std::uint64_t uid) {
    // When A has reported his result and B hasn't, B still gets A's real state, Battle. Others get
    // what ShownStateOf makes of it, Online, because A has no match without a result any more.
    const Match* const match = MatchOf(rooms, listener);
    return match && IsIn(*match, uid) ? rooms.states[uid] : ShownStateOf(rooms, uid);
}
json::value StateOf(const Line& line, std::uint64_t listener, std::uint64_t uid) {
    // Unlike MatchOf, this also looks at matches in which the player has a result already, as long
    // as they aren't over.
    const bool hasLeft = std::ranges::any_of(Rooms(line).matches, [uid](Match& match) {
        return !match.isOver && IsIn(match, uid) && PlayerOf(match, uid).hasLeft;
    });
    return {{"uid", uid},
            {"state", ToInt(StateFor(Rooms(line), listener, uid))},
            {"memberCnt", Rooms(line).CountWatchers(uid)},
            {"hasLeft", hasLeft}};
}

// Matches that came to a battle are kept for a while.
void PutAway(World& world) {
    constexpr std::size_t most = 100;
    MatchRooms& rooms = RoomsIn(world);
    for (auto match = rooms.matches.begin(); match != rooms.matches.end();) {
        // The next match is taken first, because the splice carries the iterator off into the
        // other list and the erasure makes it invalid.
        const auto next = std::next(match);
        if (match->isOver && HasBegun(*match)) {
            Keep(world, *match);
            rooms.finished.splice(rooms.finished.end(), rooms.matches, match);
        } else if (match->isOver) {
            // A match that ended before its battle is destroyed here, with every pointer to it. So
            // PutAway mustn't run inside a loop over the matches.
            rooms.matches.erase(match);
        }
        match = next;
    }
    // The oldest go first. With 101 finished matches one is dropped, and Forget still sees it,
    // since pop_front runs after the body.
    for (; rooms.finished.size() > most; rooms.finished.pop_front()) Forget(world, rooms.finished.front());
}

// Tells players when they can leave a battle without losing, since the opponent has gone for good.
void TellWhoHasLeft(const Line& line) {
    for (Match& match : Rooms(line).matches)
        for (Player& player : match.players) {
            // The flag falls back to false when the player is heard again or the match is over.
            const bool hasLeft = !match.isOver && HasBegun(match) && HasLeft(line, player);
            // The exchange stores the new value and returns the old one, so that only a change is
            // told and not the same news each round. It must be stored before TellState, because
            // StateOf reads it.
            if (std::exchange(player.hasLeft, hasLeft) != hasLeft) TellState(line, player.uid);
        }
}

void Register(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    Match* const match = MatchOf(rooms, call.player.uid);
    Player* const player = match ? &PlayerOf(*match, call.player.uid) : nullptr;
    // Before the battle this is false and the player becomes Online, which also ends his staying
    // away, as StaysAway asks for Unstable.
    const bool isFighting = player && player->step >= Step::Battle;
    if (isFighting) {
        player->wasAway = true;
        // The absence counts from the later of heardAt and lostAt, so it starts anew with the
        // return.
        player->heardAt = call.world.Now();
    }
    // A player in a battle is unstable until the client asks for the orders that it has missed.
    SetState(call, call.player.uid,
             isFighting                                 ? MultiplayUserState::Unstable
             : rooms.watchers.contains(call.player.uid) ? MultiplayUserState::Watching
                                                        : MultiplayUserState::Online);
    // Penalties aren't removed when they have passed, so the date sent can lie in the past. The
    // row of zeros stands for a player without any.
    const auto penalty = rooms.penalties.find(call.player.uid);
    call.peer.Emit("registered",
                   {{"dodgePaneltyTime",
                     penalty == rooms.penalties.end() ? "0000-00-00 00:00:00" : DateOf(penalty->second)},
                    {"allowWatch", AllowsWatch(call.world, call.player.uid)},
                    {"TimeOverDesync", 60}});
    TellFriendlyBattle(call);
}

void Leave(SocketCall& call, MultiplayUserState state) {
    std::erase_if(Rooms(call).searches,
                  [&](const Search& search) { return search.player.uid == call.player.uid; });
    // StaysAway and AbsenceOf count from this time. With the time of an earlier loss still in
    // place, a player who has just become Unstable could seem to have been away for long, and his
    // match would end at once.
    Rooms(call).lostAt[call.player.uid] = call.world.Now();
    SetState(call, call.player.uid, state);
}
void Disconnect(SocketCall& call) {
    const auto peers = call.sockets.PeersOf(call.player.uid);
    if (std::ranges::any_of(
            peers, [&](const auto* peer) { return peer != &call.peer && peer->service() == service; }))
        return;  // the client is connected again already
    // After Quit the player is Offline already. Leaving once more would make him Unstable again if
    // his battle goes on, and would restart the time of his absence.
    if (Rooms(call).states[call.player.uid] != MultiplayUserState::Offline)
        Leave(call, MatchOf(Rooms(call), call.player.uid) ? MultiplayUserState::Unstable
                                                          : MultiplayUserState::Offline);
}
// A battle goes on: the player can come back into it.
void Quit(SocketCall& call) {
    Rooms(call).watchers.erase(call.player.uid);
    // Before the battle, quitting ends the match for both, and in a ranked one it's punished once
    // both players have reached Step::Pick.
    if (Match* const match = MatchOf(Rooms(call), call.player.uid); match && !HasBegun(*match))
        LeaveMatch(call, *match, call.player.uid);
    Leave(call, MultiplayUserState::Offline);
}

// All other states follow from what the player does.
void ChangeState(SocketCall& call) {
    const auto state = call.data.Get("state", MultiplayUserState::Online);
    // A client can't claim to be in a battle, a search or a watch. A message without a state
    // counts as Online.
    Require(state == MultiplayUserState::Online || state == MultiplayUserState::Replay, "can't be told");
    Rooms(call).watchers.erase(call.player.uid);
    SetState(call, call.player.uid, state);
}
void TellRoomInfo(SocketCall& call) {
    // The same event that TellState sends unasked, but only to the peer that has asked.
    call.peer.Emit("multiplayRoomStateChanged",
                   StateOf(call, call.player.uid, call.data.Get("uid", std::uint64_t{0})));
}
void UpdateStanding(SocketCall&) {}  // the player's own records tell the points and the tier
void AllowWatch(SocketCall& call) {
    const bool allows = call.data.Get("allowWatch", true);
    // The refusal is stored and not the permission, so that a player without a note can be
    // watched, as AllowsWatch reads it.
    call.player["_matches"].ChangeOrAdd(1)["refuses_watch"] = allows ? 0 : 1;
    if (!allows) EndWatches(call, call.player.uid, EnumData::MultiplayWatchEndReason::UnabledByHost);
}

// ---- The search

// A search that can't begin ends at once, so that the player doesn't wait for it.
void RequireSearch(SocketCall& call, bool isPossible, const char* why) {
    if (isPossible) return;
    json::object told{{"uid", call.player.uid}};
    // The end of a penalty is told whatever the reason for the refusal, if the player has one
    // noted.
    if (const auto penalty = Rooms(call).penalties.find(call.player.uid);
        penalty != Rooms(call).penalties.end())
        told["dodgePaneltyTime"] = DateOf(penalty->second);
    // This has to go out before the throw, which ends the request.
    call.peer.Emit("matchmakingCanceled", told);
    throw Refusal(why);
}
void SearchOpponent(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    // This comes before the check for a running match, so that a player whose opponent stays away
    // isn't held back by that match.
    EndThoseWhoStayAway(call);
    const int battleId = call.data.Get("battleId", 0);
    const CompetitionMap* const map = Rows<CompetitionMap>()[battleId];
    RequireSearch(call, map && PermanentDataUtil::GetCompetitionModeByBattleMapId(battleId),
                  "no such competition");
    RequireSearch(call, !MatchOf(rooms, call.player.uid), "already in a match");
    const auto penalty = rooms.penalties.find(call.player.uid);
    RequireSearch(call, penalty == rooms.penalties.end() || penalty->second <= call.world.Now(),
                  "has left a match");
    // A second search replaces the first. If the old one stayed in the list, the player could be
    // matched with himself.
    std::erase_if(rooms.searches, [&](const Search& search) { return search.player.uid == call.player.uid; });
    Call settling{call.data, call.world, call.player, call.sockets};
    // Settling comes before RatingOf, so that the pairing uses the rating as it is afterwards.
    SettleMatches(settling);
    Search search{.player = {.uid = call.player.uid, .record = UserRecord(call.player)},
                  .battleId = battleId};
    const Rating rating = RatingOf(call.world, call.player);
    search.player.record["mmr"] = rating.mmr;
    search.player.record["point"] = rating.point;
    search.player.record["tierGrade"] = rating.tierGrade;
    for (const std::uint64_t uid : EachIn(call.data, "prevOpponents"))
        if (call.world.Find(uid)) search.avoided.insert(uid);
    rooms.states[call.player.uid] = MultiplayUserState::Matching;

    // The best opponent is the nearest in strength, preferably a new one.
    const auto distance = [&](const Search& other) {
        // It's enough that one of the two names the other as an earlier opponent.
        const bool isKnown =
            search.avoided.contains(other.player.uid) || other.avoided.contains(search.player.uid);
        // Pairs compare their first part first, and false is less than true. For a player with
        // 1500, a new opponent with 1900 gives (false, 400) and beats a known one with 1500, who
        // gives (true, 0). A known one is still taken when nobody else searches.
        return std::pair(
            isKnown, std::abs(NumberOf(other.player.record, "mmr") - NumberOf(search.player.record, "mmr")));
    };
    auto nearest = rooms.searches.end();
    // Only a smaller distance replaces the nearest so far, so among equals whoever has waited
    // longest is taken. No distance is too great.
    for (auto other = rooms.searches.begin(); other != rooms.searches.end(); ++other)
        if (other->battleId == battleId &&
            (nearest == rooms.searches.end() || distance(*other) < distance(*nearest)))
            nearest = other;
    if (nearest == rooms.searches.end()) {
        rooms.searches.push_back(std::move(search));
        return;
    }
    Search found = std::move(*nearest);
    rooms.searches.erase(nearest);
    // The weaker player's tier sets the rule for both: tiers 3 and 5 give 3. It's read here
    // because the found player is moved away below.
    const int lowerTier = std::min(rating.tierGrade, Number(found.player.record, "tierGrade"));
    json::value fairRule = ParseJson(FairRuleOf(EnumData::BattleMode{map->battleMode}, lowerTier).ToString());
    fairRule.as_object()["applied"] = IsFairWeek(call.world);
    // Whoever has waited becomes the first player and so gets the left side.
    const Match& match =
        Begin(call, battleId, std::move(fairRule), std::move(found.player), std::move(search.player));
    TellBoth(call, match, "matched", RecordOf(match));
    LetWatch(call, match);
}

void CheckSearch(SocketCall& call) {
    call.peer.Emit("checkMatchmaking", {{"isRunningMatchmaking",
                                         std::ranges::any_of(Rooms(call).searches, [&](const Search& search) {
                                             return search.player.uid == call.player.uid;
                                         })}});
}

void CancelSearch(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    std::erase_if(rooms.searches, [&](const Search& search) { return search.player.uid == call.player.uid; });
    // An opponent may have been found before the cancellation arrived. Then there is no search
    // left to drop, and the player leaves the match instead.
    Match* const match = MatchOf(rooms, call.player.uid);
    if (!match) return call.peer.Emit("matchmakingCanceled", {{"uid", call.player.uid}});
    Require(!HasBegun(*match), "the battle has begun");
    // With dodge set, leaving a ranked match is punished even before the heroes are shown.
    LeaveMatch(call, *match, call.player.uid, call.data.Get("dodge", false));
}

void CheckState(SocketCall& call) {
    // Ending forsaken matches first keeps the answer from resting on one that is due to end. A
    // player who has a match gets no answer here.
    EndThoseWhoStayAway(call);
    if (!MatchOf(Rooms(call), call.player.uid)) TellNoMatch(call, call.player.uid);
}

// Only the two events served by Quit can end a match before its battle at once. After a bare
// disconnect it stays open until the player has been away too long.
const Hears players({{service, Register, "uid", "authKey"},
                     {"disconnect", Disconnect},
                     {"willDisconnect", Quit},
                     {"disconnectByQuit", Quit},
                     {"setState", ChangeState},
                     {"roomInfo", TellRoomInfo},
                     {"allowWatch", AllowWatch},
                     {"updateTierPoint", UpdateStanding},
                     {"matchmaking", SearchOpponent},
                     {"checkMatchmaking", CheckSearch},
                     {"cancelMatchmaking", CancelSearch},
                     {"checkMultiplayState", CheckState}});

}  // namespace

MultiplayUserState MatchServer::ShownStateOf(MatchRooms& rooms, std::uint64_t uid) {
    const auto state = rooms.states.find(uid);
    if (state == rooms.states.end()) return MultiplayUserState::Offline;
    // The state stays at Battle after the player has reported his result. Without a match that
    // still waits for him, he is shown as Online.
    const bool isBetween = state->second == MultiplayUserState::Battle && !MatchOf(rooms, uid);
    return isBetween ? MultiplayUserState::Online : state->second;
}
void MatchServer::SetState(const Line& line, std::uint64_t uid, MultiplayUserState state) {
    // The state is stored first, because TellState reads it back through StateOf.
    Rooms(line).states[uid] = state;
    TellState(line, uid);
    if (state == MultiplayUserState::Offline)
        EndWatches(line, uid, EnumData::MultiplayWatchEndReason::HostDisconnected);
}
void MatchServer::TellState(const Line& line, std::uint64_t uid) {
    const auto tell = [&](std::uint64_t listener) {
        Tell(line, listener, "multiplayRoomStateChanged", StateOf(line, listener, uid));
    };
    // The opponent and those who watch this player are told, but not the player himself.
    for (Match& match : Rooms(line).matches)
        if (!match.isOver && IsIn(match, uid)) tell(OtherOf(match, uid).uid);
    for (const auto& [watcher, watched] : Rooms(line).watchers)
        if (watched.host == uid) tell(watcher);
}
void MatchServer::TellNoMatch(const Line& line, std::uint64_t uid) {
    json::object told{{"state", ToInt(MultiplayState::NoMatchingInfo)}};
    // EndBeforeBattle notes who ended the match. Without a note the uid is left out.
    if (const auto by = Rooms(line).endedBy.find(uid); by != Rooms(line).endedBy.end())
        told["uid"] = by->second;
    Tell(line, uid, "checkMultiplayState", told);
}
bool MatchServer::AllowsWatch(World& world, std::uint64_t uid) {
    const json::object* const note = world.Of(uid)["_matches"].Find(1);
    return !note || NumberOf(*note, "refuses_watch") == 0;
}
void MatchServer::Advance(const Line& line) {
    EndThoseWhoDontDecide(line);
    EndThoseWhoStayAway(line);
    for (Match& match : Rooms(line).matches) {
        // Reports are judged first, so that a match which they can decide isn't ended as NoGame
        // because both players are gone.
        EndIfDecided(line, match);
        EndIfForsaken(line, match);
    }
    // This runs before PutAway, so that matches which have just ended are still in the list and
    // their hasLeft flags are taken back.
    TellWhoHasLeft(line);
    PutAway(line.world);
    SettleFriendlyRooms(line);
    line.world.Commit();
}
void MatchServer::SayWhyNot(Call& call, void (*serve)(Call&)) {
    try {
        serve(call);
    } catch (const Refusal& refusal) {
        // The whole packet is replaced, so nothing that was put into it before the refusal goes
        // out. Changes to the world aren't undone here, and other exceptions pass through.
        call.packet = {{"success", false}, {"errorType", refusal.what()}};
    }
}
