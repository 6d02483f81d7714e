// The end of a match, and who has won it. Reports, retreats, games that are closed, lost lines and clients
// that see different battles all end a match here, so that the same has won whoever comes first.
//
// A client can claim a victory that it hasn't won, or keep silent about one that it has lost. So a reported
// victory holds when nobody disputes it: the opponent admits the defeat, leaves, gives no orders any more, or
// had hardly anybody left when both clients last saw the same.
#include <limits>

#include "data/tables/battle_maps.h"
#include "data/tables/competitions.h"
#include "engine/log.h"
#include "server/contests/matches.h"

using namespace MatchServer;
using EnumData::MultiplayState;
using EnumData::MultiplayUserState;
using Multiplay::Step;
using Player = MatchRooms::Player;
using Match = MatchRooms::Match;
using enum EnumData::MultiplayBattleResult;

namespace {

// ---- What is known of a battle

constexpr int longAbsence = 30;
constexpr int longestStop = 180;  // a client that was stopped can come back within some minutes

// How many of the player's heroes stood when both clients last saw the same.
int StandingOf(const Match& match, const Player& player) {
    return match.standing[&player == match.players.data() ? 0 : 1];
}
constexpr int lastFew = 2;  // as many as can fall in the last turns
bool IsVictoryLikely(const Match& match, const Player& player, const Player& other) {
    const int theirs = StandingOf(match, other);
    return theirs <= lastFew && theirs < StandingOf(match, player);
}
// The player's client went on without telling what it saw, so that nobody can say how the battle stood. A
// slow client may be some turns behind.
bool HasKeptQuiet(const Player& player, const Player& other, int some = 3) {
    return player.statedIn + some < other.statedIn;
}
// Nobody can say how the battle stood: the players differ, or one has told nothing since he came back.
bool IsUnclear(const Match& match) {
    return match.isUnclear || std::ranges::any_of(match.players, &Player::isExcused);
}
// The player has lost without being beaten, in the last round: then the other has lost, too.
bool HaveTurnsRunOut(const Match& match, const Player& loser) {
    const CompetitionMap* const competition = Rows<CompetitionMap>()[match.battleId];
    const BattleMap* const map = competition ? Rows<BattleMap>()[competition->battleMapId] : nullptr;
    return map && std::max(match.players[0].turn, match.players[1].turn) + 1 >= map->turn &&
           StandingOf(match, loser) > lastFew;
}
DateTime LastOrderOf(const Match& match) { return OrderedBefore(match, std::numeric_limits<int>::max()); }
// Orders have come after the player's report that the battle had ended.
bool HasGoneOnAfter(const Match& match, const Player& player) {
    return LastOrderOf(match) > player.resultSince;
}

// By then both clients have told what they saw up to the report of the victory: a turn has ended meanwhile.
bool HaveBothToldAll(const Line& line, const Match& match, const Player& player) {
    constexpr int spare = 40;  // a slow client may still show the last blow
    return SecondsSince(line, player.resultSince) > match.turnTime[0] + spare;
}
// Nobody disputes the victory that the player has reported.
bool IsUndisputed(const Line& line, const Match& match, const Player& player, const Player& other) {
    constexpr int patience = 10, spare = 40;
    if (SecondsSince(line, player.resultSince) < patience) return false;
    if (IsVictoryLikely(match, player, other) || HasKeptQuiet(other, player) ||
        (HaveBothToldAll(line, match, player) && HasKeptQuiet(other, player, 0)))
        return true;
    const bool wasBehind = StandingOf(match, player) < StandingOf(match, other);
    // Who fights on gives an order within a turn's time.
    return AbsenceOf(line, other) > (wasBehind ? longestStop : longAbsence) ||
           SecondsSince(line, std::max(player.resultSince, LastOrderOf(match))) > match.turnTime[0] + spare;
}

// ---- The result

void Finish(Match& match, const Player* winner, EnumData::MultiplayBattleResult ofOthers) {
    match.isOver = true;
    for (Player& player : match.players) {
        player.result = &player == winner ? Win : ofOthers;
        player.step = Step::Result;
    }
}

// Both players say that they have won. Whoever reported it first, and left a battle that went on for long,
// was wrong, and so was whoever had stopped telling what he saw. Otherwise the last state that both clients
// saw tells who is right.
const Player* JudgeClaims(const Match& match) {
    const bool isInOrder = match.players[0].resultSince <= match.players[1].resultSince;
    const Player &first = match.players[isInOrder ? 0 : 1], &second = match.players[isInOrder ? 1 : 0];
    engine::LogWarning("match " + match.key + ": both say that they have won");
    if (HasKeptQuiet(second, first, 1)) return &first;  // all but the last turn has been told by then
    if (HasKeptQuiet(first, second)) return &second;
    if (IsVictoryLikely(match, first, second)) return &first;
    if (IsUnclear(match)) return nullptr;
    if ((LastOrderOf(match) - first.resultSince).totalSeconds() > longAbsence) return &second;
    const int lead = StandingOf(match, first) - StandingOf(match, second);
    return lead == 0 ? nullptr : lead > 0 ? &first : &second;
}

// The winner, as far as the players' reports tell; none of the match's players when it counts for nobody.
struct Verdict {
    const Player* winner = nullptr;
    EnumData::MultiplayBattleResult ofOthers = Lose;
};
std::optional<Verdict> Judge(const Line& line, const Match& match) {
    const Player &a = match.players[0], &b = match.players[1];
    if (a.result == Win && b.result == Win) {
        const Player* const winner = JudgeClaims(match);
        return Verdict{winner, winner ? Lose : NoGame};
    }
    if (a.result != None && b.result != None)  // both have lost when the turns have run out
        return Verdict{a.result == Win ? &a : b.result == Win ? &b : nullptr};
    for (const auto& [player, other] : {std::pair(&a, &b), std::pair(&b, &a)}) {
        if (player->result == Win && IsUndisputed(line, match, *player, *other)) return Verdict{player};
        if (player->result == Win && IsUnclear(match) && HaveBothToldAll(line, match, *player))
            return Verdict{nullptr, NoGame};
        if (player->result == Lose && AbsenceOf(line, *other) > longAbsence)
            return Verdict{HaveTurnsRunOut(match, *player) ? nullptr : other};
    }
    return std::nullopt;
}
// The same when one of the players leaves.
Verdict JudgeLeaving(const Line& line, const Match& match, const Player& player, const Player& other) {
    if (other.result == Lose) return {HaveTurnsRunOut(match, other) ? nullptr : &player};
    if (other.result == Win && !HasGoneOnAfter(match, other)) return {&other};
    if (!HasLeft(line, other)) return {&other, Retreat};
    const bool wasThere = Rooms(line).states[player.uid] == MultiplayUserState::Battle;
    return wasThere ? Verdict{&player, Disconnected} : Verdict{nullptr, NoGame};  // both have left
}

// Whoever stood worse when the clients can't agree, and lets it happen again on the same day, is barred for a
// while. When nobody knows how they stood, it's the one who has told less.
void BarWhoStoodWorse(const Line& line, const Match& match) {
    const auto& [a, b] = match.players;
    const auto [ofA, ofB] =
        match.standing != std::array{0, 0} ? match.standing : std::array{a.toldIn, b.toldIn};
    if (match.isFriendly || ofA == ofB) return;
    const std::uint64_t worse = (ofA < ofB ? a : b).uid;
    json::object& note = line.world.Of(worse)["_matches"].ChangeOrAdd(1);
    const std::string today = DateOf(line.world.Now().date());
    const bool isSecond = JsonObject(note).Get("undecided_on", "") == today;
    note["undecided_on"] = today;
    if (isSecond)
        Tell(line, worse, "matchmakingCanceled",
             {{"uid", worse}, {"dodgePaneltyTime", DateOf(Punish(line.world, worse))}});
}

// ---- Before the battle

// From then on, whoever leaves a ranked match before its battle is punished.
bool HaveShownHeroes(const Match& match) {
    return !match.isFriendly &&
           std::ranges::all_of(match.players, [](const Player& each) { return each.step >= Step::Pick; });
}
bool StaysAway(const Line& line, std::uint64_t uid) {
    MatchRooms& rooms = Rooms(line);
    return rooms.states[uid] == MultiplayUserState::Unstable &&
           SecondsSince(line, rooms.lostAt[uid]) >= longAbsence;
}

}  // namespace

bool MatchServer::HasBegun(const Match& match) {
    return std::ranges::all_of(match.players, [](const Player& each) { return each.step >= Step::Battle; });
}
double MatchServer::AbsenceOf(const Line& line, const Player& player) {
    const bool isConnected = Rooms(line).states[player.uid] == MultiplayUserState::Battle;
    return SecondsSince(
        line, isConnected ? player.heardAt : std::max(player.heardAt, Rooms(line).lostAt[player.uid]));
}
bool MatchServer::HasLeft(const Line& line, const Player& player) {
    return AbsenceOf(line, player) > longestStop;
}
DateTime MatchServer::OrderedBefore(const Match& match, int turnIdx) {
    DateTime latest;
    for (const auto& [idx, turn] : match.turns)
        if (idx < turnIdx) latest = std::max(latest, turn.orderedAt);
    return latest;
}

void MatchServer::EndBeforeBattle(const Line& line, Match& match, std::uint64_t uid, Fault fault,
                                  bool isPunished) {
    match.isOver = true;
    json::object told{{"uid", uid}};
    if (isPunished) told["dodgePaneltyTime"] = DateOf(Punish(line.world, uid));
    for (const Player& player : match.players) {
        Rooms(line).endedBy[player.uid] = uid;
        if (fault == Fault::hasLeft)
            Tell(line, player.uid, "matchmakingCanceled", told);
        else
            TellNoMatch(line, player.uid);
    }
    for (const auto& [viewer, watched] : Rooms(line).watchers)
        if (watched.matchKey == match.key) Tell(line, viewer, "matchmakingCanceled", {{"uid", uid}});
}
void MatchServer::EndThoseWhoStayAway(const Line& line) {
    for (Match& match : Rooms(line).matches)
        for (const Player& player : match.players) {
            if (match.isOver || HasBegun(match) || !StaysAway(line, player.uid)) continue;
            EndBeforeBattle(line, match, player.uid, Fault::wasAway, HaveShownHeroes(match));
            SetState(line, player.uid, MultiplayUserState::Offline);
        }
}

void MatchServer::LeaveMatch(const Line& line, Match& match, std::uint64_t uid, bool isDodge) {
    const Player &player = PlayerOf(match, uid), &other = OtherOf(match, uid);
    if (!HasBegun(match)) {
        EndThoseWhoStayAway(line);  // it can be the other's fault
        if (!match.isOver)
            EndBeforeBattle(line, match, uid, Fault::hasLeft,
                            HaveShownHeroes(match) || (isDodge && !match.isFriendly));
        return;
    }
    EndIfDecided(line, match);
    if (!match.isOver) {
        const Verdict verdict = JudgeLeaving(line, match, player, other);
        Finish(match, verdict.winner, verdict.ofOthers);
    }
    const bool isNoGame = player.result == NoGame;
    TellBoth(line, match, "opponentRetreat",
             {{"retreat", player.result == Win ? other.uid : uid}, {"noGame", isNoGame}});
}

void MatchServer::TellOver(const Line& line, Match& match, std::uint64_t uid) {
    Tell(line, uid, "checkMultiplayState",
         {{"state", ToInt(MultiplayState::MyBattleEnd)}, {"data", ToInt(PlayerOf(match, uid).result)}});
}
void MatchServer::TellEnd(const Line& line, Match& match, std::uint64_t uid, bool isWin) {
    Player& player = PlayerOf(match, uid);
    Require(player.startBattle && OtherOf(match, uid).startBattle, "no battle");
    if (match.isOver || player.result != None) return;
    player.result = isWin ? Win : Lose;
    player.resultSince = line.world.Now();
    EndIfDecided(line, match);
}

void MatchServer::EndIfDecided(const Line& line, Match& match) {
    if (match.isOver || !HasBegun(match)) return;
    const std::optional<Verdict> verdict = Judge(line, match);
    if (!verdict) return;
    const std::array before{match.players[0].result, match.players[1].result};
    Finish(match, verdict->winner, verdict->ofOthers);
    for (std::size_t i = 0; i < before.size(); ++i)
        if (before[i] == None) TellOver(line, match, match.players[i].uid);
    if (verdict->ofOthers == NoGame) BarWhoStoodWorse(line, match);
}

void MatchServer::EndIfForsaken(const Line& line, Match& match) {
    constexpr int longestContinuable = 3600;
    const auto isGone = [&](const Player& each) { return AbsenceOf(line, each) > longestContinuable; };
    if (match.isOver || !HasBegun(match) || !std::ranges::all_of(match.players, isGone)) return;
    Finish(match, nullptr, NoGame);
    for (const Player& player : match.players)
        EndWatches(line, player.uid, EnumData::MultiplayWatchEndReason::UserLeaved);
}

EnumData::MultiplayBattleResult MatchServer::ResultOf(const Line& line, Match& match, std::uint64_t uid) {
    EndIfDecided(line, match);
    const auto result = PlayerOf(match, uid).result;
    if (!match.isOver) return result == Lose ? Lose : None;
    return result == Win || result == NoGame ? result : Lose;
}

// A client can tell anything else than the opponent's, so nobody wins by that.
void MatchServer::EndUndecided(const Line& line, Match& match) {
    Finish(match, nullptr, NoGame);
    TellBoth(line, match, "battleDesynced", {{"noGame", true}, {"turnIdx", match.agreedTurnIdx}});
    BarWhoStoodWorse(line, match);
}
