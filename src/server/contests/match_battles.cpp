// The battle of two players. Both clients compute the same battle from the same decisions: these come here as
// "controls", get their place in the order, and go to both players and to all who watch.
//
// The server keeps the clock. A player can skip the opponent's turn only when its time is up, and can't act
// in turns that the opponent's client hasn't come to. A player who reports a victory is believed when the
// opponent agrees or has gone, or when the last state that both clients saw speaks for it.
#include "core/client_const.h"
#include "data/tables/skills.h"
#include "data/tables/stickers.h"
#include "engine/drawing/text.h"
#include "engine/log.h"
#include "pvp/multiplay/battle_control.h"
#include "server/contests/matches.h"

using namespace MatchServer;
using BattlePlay::BattleControl;
using BattlePlay::ControlType;
using EnumData::MultiplayBattleResult;
using EnumData::MultiplayState;
using EnumData::MultiplayUserState;
using Multiplay::Step;
using Player = MatchRooms::Player;
using Match = MatchRooms::Match;

namespace {

// A record as messages carry it: only the known members of a control or a sticker go on to others.
template <class Record>
json::value Plain(const Record& record) {
    JsonWriter writer;
    record.Serialize(writer);
    return ParseJson(writer.text());
}
int TurnOf(const json::value& control) { return JsonObject(control).Get("turnIdx", 0); }
int LatestTurn(const Match& match) { return match.controls.empty() ? 0 : TurnOf(match.controls.back()); }

// ---- The clock

// A turn begins when both players have reported it. Clients wait for each other no longer than `longestWait`
// seconds.
DateTime BeginningOf(const Line& line, const Player& inTurn, const Player& other) {
    constexpr int longestWait = 10;
    const bool isThere = Rooms(line).states[inTurn.uid] == MultiplayUserState::Battle;
    const DateTime latest = other.turnSince + TimeSpan::FromSeconds(isThere ? longestWait : 0);
    return inTurn.turnIdx == other.turnIdx ? std::clamp(inTurn.turnSince, other.turnSince,
                                                        other.turnSince + TimeSpan::FromSeconds(longestWait))
                                           : latest;
}
// The seconds that are left of a turn; 0 when the time is up.
double TimeLeft(const Line& line, Match& match, const Player& inTurn) {
    constexpr double tolerance = 2;  // clients round the time
    const Player& other = OtherOf(match, inTurn.uid);
    const auto passed = std::min(static_cast<std::size_t>(inTurn.letPass), match.turnTime.size() - 1);
    const TimeSpan spent = line.world.Now() - BeginningOf(line, inTurn, other);
    const double left = match.turnTime[passed] - spent.totalSeconds();
    return left < tolerance ? 0 : left;
}

// Some turns pass without an order, so a client may be ahead of the latest one.
void TurnStart(SocketCall& call) {
    constexpr int mostWithoutOrders = 8;
    Match& match = OwnMatch(call);
    Player& player = PlayerOf(match, call.player.uid);
    const int turnIdx = call.data.Get("turnIdx", 0);
    Require(turnIdx >= 0 && turnIdx <= LatestTurn(match) + mostWithoutOrders, "not yet");
    if (std::exchange(player.turnIdx, turnIdx) != turnIdx) player.turnSince = call.world.Now();
    Tell(call, OtherOf(match, call.player.uid).uid, "turnStart", {{"turnIdx", turnIdx}});
}
void NoteOrder(const Line& line, Match& match, Player& player, const BattleControl& control) {
    if (control.type != ControlType::SkipTurn) {
        player.letPass = 0;
        player.actedIn = control.turnIdx;
    } else if (player.actedIn != control.turnIdx) {
        ++player.letPass;
    }
    // An order for this turn shows that later turns haven't begun: their time starts now.
    for (Player& each : match.players)
        if (each.turnIdx > control.turnIdx) each.turnSince = line.world.Now();
}

// The state of the turn, for a viewer, or for an opponent who has been away and asks for it.
void TurnInfo(SocketCall& call) {
    Match& match = OwnMatch(call);
    const auto target = call.data.Get("targetUid", std::uint64_t{0});
    Player& other = OtherOf(match, call.player.uid);
    Require(Rooms(call).Watches(target, call.player.uid) ||
                (target == other.uid && std::exchange(other.asksForTurn, false)),
            "nobody asks");
    json::array turns;
    const json::value told = call.data.Nested("lastControlTurns");
    for (const json::value& each : told.is_array() ? told.get_array() : json::array()) {
        const JsonObject turn(each);
        const auto uid = turn.Get("uid", std::uint64_t{0});
        if (IsIn(match, uid) && turns.size() < match.players.size())
            turns.push_back({{"uid", uid}, {"lastControlTurn", turn.Get("lastControlTurn", 0)}});
    }
    Tell(call, target, "turnInfo",
         {{"turnIdx", call.data.Get("turnIdx", 0)},
          {"expireTime", DateOf(call.data.Get("expireTime", call.world.Now()))},
          {"lastControlTurns", std::move(turns)}});
}
// A turn begins anew, once, for a player who has been away.
void Continue(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player &player = PlayerOf(match, call.player.uid), &other = OtherOf(match, call.player.uid);
    player.isGoingBack = false;
    SetState(call, call.player.uid, MultiplayUserState::Battle);
    // Clients tell nothing of the turns that they catch up on.
    if (player.wasAway && other.result == MultiplayBattleResult::None)
        player.statedIn = std::max(player.statedIn, other.statedIn);
    if (!std::exchange(player.wasAway, false) ||
        std::exchange(player.cameBackIn, player.turnIdx) == player.turnIdx)
        return;
    player.letPass = 0;
    player.turnSince = other.turnSince = call.world.Now();
    player.asksForTurn = true;
    Tell(call, other.uid, "turnInfoRequested");
}
// Developers can change the time of turns, but only in friendly matches.
void ChangeTurnTime(SocketCall& call) {
    Match& match = OwnMatch(call);
    constexpr std::size_t longest = 100;
    Require(match.isFriendly, "not in a ranked match");
    const std::string told = call.data.Get("turn_time", "");
    Require(told.size() <= longest, "too many");
    std::vector<int> times;
    for (const std::string_view piece : text::Split(told, ',')) {
        const auto seconds = text::Parse<int>(piece);
        Require(seconds && *seconds > 0, "no time");
        times.push_back(*seconds);
    }
    match.turnTime = std::move(times);
    TellBoth(call, match, "turnTimeChanged", {{"turnTime", told}});
}

// ---- Orders

// Nobody waits for ever for a client that doesn't come to the next turn: its player may take some time for
// the rest of a turn in which something has been ordered, and a whole turn's time otherwise.
bool HasReached(const Line& line, const Match& match, const Player& player, int turnIdx) {
    constexpr int rest = 30, spare = 10;
    const double waited = (line.world.Now() - std::max(match.orderedAt, player.turnSince)).totalSeconds();
    const bool isNext = !match.controls.empty() && turnIdx == LatestTurn(match) + 1;
    return player.turnIdx >= turnIdx || turnIdx <= LatestTurn(match) ||
           Rooms(line).states[player.uid] != MultiplayUserState::Battle ||
           waited > (isNext ? rest : match.turnTime[0] + spare);
}
void Check(SocketCall& call, Match& match, const BattleControl& control) {
    constexpr std::size_t mostTargets = 20;
    constexpr int mostOrders = 100, seconds = 3;
    Player& player = PlayerOf(match, call.player.uid);
    const Player& other = OtherOf(match, call.player.uid);
    const bool isSkip = control.type == ControlType::SkipTurn || control.type == ControlType::CompleteAction;
    const bool isForOther = control.uid == other.uid && isSkip;
    Require(player.step == Step::Battle && other.step == Step::Battle, "no battle");
    Require(control.uid == call.player.uid || isForOther, "somebody else's");
    Require(!isForOther || control.turnIdx == player.turnIdx, "another turn");
    Require(ToInt(control.type) >= 0 && control.type < ControlType::None &&
                control.type != ControlType::UserSpellCheat,
            "no such decision");
    Require(control.controlIdx == std::ssize(match.controls), "out of order");
    Require(control.turnIdx >= LatestTurn(match), "the turn is over");
    Require(control.turnIdx <= std::max(LatestTurn(match) + 1, player.turnIdx) &&
                HasReached(call, match, other, control.turnIdx),
            "the turn hasn't begun");
    const json::object& owner = isForOther ? other.record : player.record;
    Require(control.unit.unitId == 0 || (ToInt(control.unit.slot) == Number(owner, "slot") &&
                                         std::ranges::count(UnitIdsOf(owner), control.unit.unitId) > 0),
            "somebody else's unit");
    Require(control.randomIdx >= 0 && control.randomIdx < std::ssize(match.randomList) &&
                control.tileIdx >= 0 && control.targetUnitIds.size() <= mostTargets,
            "can't be");
    const bool isCast =
        control.type == ControlType::SkillAttack || control.type == ControlType::AIActionSkill;
    Require(!isCast || Rows<Skill>().Contains(control.skillId), "no such skill");
    Require(player.orders.Allows(call.world.Now(), mostOrders, seconds), "too many");
}
void Control(SocketCall& call) {
    Match& match = OwnMatch(call);
    BattleControl control;
    try {
        control.Read(JsonObject(call.data.Nested("control")));
        Check(call, match, control);
        const Player& inTurn = PlayerOf(match, control.uid);
        const double left = inTurn.uid == call.player.uid ? 0 : TimeLeft(call, match, inTurn);
        // The client then asks for the remaining time.
        if (left > 0) return call.peer.Emit("controlIgnored", {{"remainedSec", left}});
    } catch (...) {
        call.peer.Emit("controlIgnored");
        throw;
    }
    NoteOrder(call, match, PlayerOf(match, control.uid), control);
    match.orderedAt = call.world.Now();
    const json::value& told = match.controls.emplace_back(Plain(control));
    TellBoth(call, match, "control", told);
}

// A client that asks may have missed more than orders: that the match is over, or that it has begun again. A
// player who asks is in the battle.
void TellMissedControls(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    const auto watcher = rooms.watchers.find(call.player.uid);
    const bool watches = watcher != rooms.watchers.end();
    Match* const match = rooms.Find(watches ? watcher->second.matchKey : call.data.Get("battleKey", ""));
    Require(match && (watches || IsIn(*match, call.player.uid)), "no match");
    if (!watches) PlayerOf(*match, call.player.uid).heardAt = call.world.Now();
    const auto from = static_cast<std::size_t>(std::max(call.data.Get("controlIdx", 0), 0));
    if (match->isOver && !watches)
        return call.peer.Emit("checkMultiplayState",
                              {{"state", ToInt(MultiplayState::MyBattleEnd)},
                               {"data", ToInt(PlayerOf(*match, call.player.uid).result)}});
    if (!watches && rooms.states[call.player.uid] != MultiplayUserState::Battle)
        SetState(call, call.player.uid, MultiplayUserState::Battle);
    if (from > match->controls.size())
        return call.peer.Emit("battleDesynced", {{"noGame", false}, {"turnIdx", match->agreedTurnIdx}});
    json::array missed;
    for (std::size_t i = from; i < match->controls.size(); ++i) missed.push_back(match->controls[i]);
    call.peer.Emit("missedControls", {{"controls", std::move(missed)}});
}

void RelaySticker(SocketCall& call) {
    constexpr int spare = 1;  // clients count by their own clocks
    Match& match = OwnMatch(call);
    BattlePlay::BattleSticker sticker;
    sticker.Read(JsonObject(call.data.Nested("sticker")));
    Require(sticker.uid == call.player.uid, "somebody else's");
    Require(Rows<Sticker>().Contains(sticker.stickerId), "no such sticker");
    Require(PlayerOf(match, sticker.uid)
                .stickers.Allows(call.world.Now(), ClientConst::emoticonAllowCount + spare,
                                 ClientConst::emoticonAllowTime),
            "too many");
    const json::value told = Plain(sticker);
    match.stickers.push_back(told);
    TellBoth(call, match, "sticker", told);
}

// ---- The end

void Finish(Match& match, std::uint64_t winner, MultiplayBattleResult loserResult) {
    match.isOver = true;
    for (Player& player : match.players) {
        player.result = player.uid == winner ? MultiplayBattleResult::Win : loserResult;
        player.step = Step::Result;
    }
}
// How many of the player's heroes stood when both clients last saw the same.
int StandingOf(const Match& match, std::uint64_t uid) {
    return match.standing[match.players[0].uid == uid ? 0 : 1];
}
// The opponent had hardly anybody left when both clients last saw the same.
bool IsVictoryLikely(Match& match, std::uint64_t uid) {
    constexpr int few = 2;
    const int theirs = StandingOf(match, OtherOf(match, uid).uid);
    return theirs <= few && theirs < StandingOf(match, uid);
}
// Seconds since the player's client last took part in the battle. One that is connected and silent is away,
// too.
double AbsenceOf(const Line& line, const Player& player) {
    const bool isConnected = Rooms(line).states[player.uid] == MultiplayUserState::Battle;
    const DateTime lastSign =
        isConnected ? player.heardAt : std::max(player.heardAt, Rooms(line).lostAt[player.uid]);
    return (line.world.Now() - lastSign).totalSeconds();
}
constexpr int longAbsence = 30;
// A client that was stopped can come back within some minutes. Later, nobody loses to a player who has gone.
bool HasLeft(const Line& line, const Player& player) {
    constexpr int longestStop = 180;
    return AbsenceOf(line, player) > longestStop;
}
// The player's client went on without telling what it saw, so that nobody can say how the battle stood.
bool HasKeptQuiet(const Player& player, const Player& other) {
    constexpr int some = 3;  // a slow client may be some turns behind
    return player.statedIn + some < other.statedIn;
}

void Retreat(SocketCall& call) {
    Match& match = OwnMatch(call);
    const Player &player = PlayerOf(match, call.player.uid), &other = OtherOf(match, player.uid);
    Require(player.result == MultiplayBattleResult::None, "it is over");
    const bool isAlone = HasLeft(call, other);
    const auto [loser, winner] =
        isAlone ? std::pair(other.uid, player.uid) : std::pair(player.uid, other.uid);
    Finish(match, winner, isAlone ? MultiplayBattleResult::Disconnected : MultiplayBattleResult::Retreat);
    TellBoth(call, match, "opponentRetreat", {{"retreat", loser}});
}
void EndBattle(SocketCall& call) {
    const Match* const match = Rooms(call).Find(call.data.Get("battleKey", ""));
    if (match && match->isOver && IsIn(*match, call.player.uid))
        return;  // the opponent has given up, or has reported the end
    TellEnd(call, OwnMatch(call), call.player.uid, call.data.Get("win", false));
}

// Two clients that go on seeing different battles can't end them. The player who was far ahead when both last
// saw the same has won; otherwise the match doesn't count.
void GiveUpOn(SocketCall& call, Match& match) {
    const auto [least, most] = std::ranges::minmax(match.standing);
    if (most < 2 * std::max(least, 1)) {
        Finish(match, 0, MultiplayBattleResult::NoGame);
        return TellBoth(call, match, "battleDesynced", {{"noGame", true}, {"turnIdx", match.agreedTurnIdx}});
    }
    Finish(match, match.players[match.standing[0] == most ? 0 : 1].uid, MultiplayBattleResult::Lose);
    for (const Player& each : match.players)
        Tell(call, each.uid, "checkMultiplayState",
             {{"state", ToInt(MultiplayState::MyBattleEnd)}, {"data", ToInt(each.result)}});
}

// ---- Comparing the two clients

// A client is lost when it waits in one turn for an order that belongs to a later one.
bool IsLost(const Match& match, const JsonObject& state) {
    const auto next = static_cast<std::size_t>(state.Object("control").Get("controlIdx", -1));
    return state.Get("controlStatus", ControlStatus::DONE) != ControlStatus::DONE &&
           next < match.controls.size() && TurnOf(match.controls[next]) > state.Get("turnIdx", -1);
}

// Both clients' reports of the same moment must be the same. One client may be some turns ahead.
void CompareStates(SocketCall& call) {
    constexpr int mostRollbacks = 3;
    constexpr std::size_t mostReports = 8;
    Match& match = OwnMatch(call);
    Player &player = PlayerOf(match, call.player.uid), &other = OtherOf(match, call.player.uid);
    if (player.isGoingBack) return;
    const json::value carried = call.data.Nested("battleState");
    const JsonObject state(carried);
    Require(state.Get("uid", std::uint64_t{0}) == call.player.uid, "somebody else's");
    const auto number = [](const JsonObject& from, const char* key) { return from.Get(key, -1); };
    const auto status = state.Get("controlStatus", ControlStatus::DONE);
    // The unit is still on its way.
    if (status == ControlStatus::DOSOMETHING || status == ControlStatus::MOVING) return;
    player.turn = std::max(player.turn, number(state, "turn"));
    if (player.result == MultiplayBattleResult::None && other.result == MultiplayBattleResult::None)
        player.statedIn =
            std::max(player.statedIn, std::min(number(state, "turnIdx"), LatestTurn(match) + 1));
    else if (HasKeptQuiet(player, other))
        return;  // after the end it is too late to tell how the battle stood
    if (number(state, "turnIdx") < match.agreedTurnIdx) return;  // both have seen that turn alike
    const int carriedOut = state.Object("control").Get("controlIdx", number(state, "controlCount"));
    const std::array moment{number(state, "turnIdx"), carriedOut, ToInt(status)};
    player.reports[moment] = {{"turnOrder", state.Array("turnOrder")},
                              {"dead", number(state, "dead")},
                              {"alive", number(state, "alive")},
                              {"enemyDead", number(state, "enemyDead")},
                              {"enemyAlive", number(state, "enemyAlive")}};
    if (player.reports.size() > mostReports) player.reports.erase(player.reports.begin());

    const bool isLost = IsLost(match, state);
    const auto found = other.reports.find(moment);
    if (found == other.reports.end() && !isLost) return;
    const JsonObject theirs = found == other.reports.end() ? JsonObject() : JsonObject(found->second);
    const auto isSame = [&](const char* own, const char* enemys) {
        return number(state, own) == number(theirs, enemys) && number(state, enemys) == number(theirs, own);
    };
    if (!isLost && state.Array("turnOrder") == theirs.Array("turnOrder") && isSame("dead", "enemyDead") &&
        isSame("alive", "enemyAlive")) {
        match.agreedTurnIdx = moment[0];
        const bool isFirst = &player == match.players.data();
        match.standing[isFirst ? 0 : 1] = number(state, "alive");
        match.standing[isFirst ? 1 : 0] = number(state, "enemyAlive");
        return;
    }
    for (const JsonObject& each : {state, theirs})
        engine::LogWarning("match " + match.key + " differs: " + ToJson(each.members()));
    for (Player& each : match.players) {
        each.reports.clear();
        each.isGoingBack = each.wasAway = true;
        each.cameBackIn = -1;
        each.turnIdx = std::min(each.turnIdx, match.agreedTurnIdx);
        each.statedIn = std::min(each.statedIn, match.agreedTurnIdx);
    }
    for (const Player& each : match.players)
        EndWatches(call, each.uid, EnumData::MultiplayWatchEndReason::BattleDesynced);
    if (++match.desyncs > mostRollbacks) return GiveUpOn(call, match);
    std::erase_if(match.controls,
                  [&](const json::value& control) { return TurnOf(control) >= match.agreedTurnIdx; });
    TellBoth(call, match, "battleDesynced", {{"noGame", false}, {"turnIdx", match.agreedTurnIdx}});
}

const Hears battles({{"control", Control, nullptr, nullptr, service},
                     {"requestMissedControl", TellMissedControls, nullptr, nullptr, service},
                     {"sticker", RelaySticker, nullptr, nullptr, service},
                     {"turnStart", TurnStart, nullptr, nullptr, service},
                     {"turnInfo", TurnInfo, nullptr, nullptr, service},
                     {"cheatTurnTime", ChangeTurnTime, nullptr, nullptr, service},
                     {"continueBattle", Continue, nullptr, nullptr, service},
                     {"checkBattleState", CompareStates, nullptr, nullptr, service},
                     {"retreat", Retreat, nullptr, nullptr, service},
                     {"endBattle", EndBattle, nullptr, nullptr, service}});

}  // namespace

// The first report of each player counts. When both report a victory, the last state that both clients saw
// tells who is right; but whoever reported it first, and left a battle that went on for long, was wrong, and
// so was whoever had stopped telling what he saw. When the turns have run out, both have lost.
void MatchServer::TellEnd(const Line& line, Match& match, std::uint64_t uid, bool isWin) {
    using enum MultiplayBattleResult;
    Player &player = PlayerOf(match, uid), &other = OtherOf(match, uid);
    Require(player.startBattle && other.startBattle, "no battle");
    if (match.isOver || player.result != None) return;
    player.result = isWin ? Win : Lose;
    player.resultSince = line.world.Now();
    if (other.result == None) return;
    match.isOver = true;
    if (!isWin || other.result != Win) return;
    engine::LogWarning("match " + match.key + ": both say that they have won");
    if (HasKeptQuiet(player, other) || HasKeptQuiet(other, player)) {
        (HasKeptQuiet(player, other) ? player : other).result = Lose;
        return;
    }
    const int own = StandingOf(match, uid), theirs = StandingOf(match, other.uid);
    const bool hasGoneOn = (player.turnSince - other.resultSince).totalSeconds() > longAbsence &&
                           !IsVictoryLikely(match, other.uid);
    if (own <= theirs && !hasGoneOn) player.result = Lose;
    if (theirs <= own || hasGoneOn) other.result = Lose;
}

std::optional<bool> MatchServer::HasWon(const Line& line, Match& match, std::uint64_t uid) {
    using enum MultiplayBattleResult;
    constexpr int patience = 10;
    const Player &player = PlayerOf(match, uid), &other = OtherOf(match, uid);
    if (match.isOver) return player.result == Win || (player.result == None && other.result == Lose);
    if (player.result != Win) return player.result == Lose ? std::optional(false) : std::nullopt;
    if ((line.world.Now() - player.resultSince).totalSeconds() < patience) return std::nullopt;
    // The opponent has reported nothing. A slow client may still show the last blow; one that fights on gives
    // an order within a turn's time.
    constexpr int spare = 40;
    const bool fightsOn =
        match.orderedAt > player.resultSince || other.turnIdx > std::max(player.turnIdx, LatestTurn(match));
    const double waited = (line.world.Now() - player.resultSince).totalSeconds();
    if (AbsenceOf(line, other) > longAbsence || IsVictoryLikely(match, uid) || HasKeptQuiet(other, player) ||
        (!fightsOn && waited > match.turnTime[0] + spare)) {
        Finish(match, uid, Lose);
        return true;
    }
    return fightsOn ? std::optional(false) : std::nullopt;
}

void MatchServer::Abandon(const Line& line, std::uint64_t uid) {
    using enum MultiplayBattleResult;
    Match* const match = MatchOf(Rooms(line), uid);
    if (!match) return;
    const Player &player = PlayerOf(*match, uid), &other = OtherOf(*match, uid);
    if (player.step < Step::Battle) return Cancel(line, *match, uid, false);
    if (player.result == Win && HasWon(line, *match, uid).value_or(true)) return;  // won, or not yet decided
    const bool hasLost = player.result == Lose;
    if (!hasLost && HasLeft(line, other)) return Finish(*match, 0, NoGame);  // both have left it
    Finish(*match, other.uid, hasLost ? Lose : Retreat);
    if (!hasLost) TellBoth(line, *match, "opponentRetreat", {{"retreat", uid}});
}
