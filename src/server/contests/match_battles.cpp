// The battle of two players. Both clients compute the same battle from the same decisions: these come here as
// "controls", get their place in the order, and go to both players and to all who watch.
//
// The server keeps the clock. A player can skip the opponent's turn only when its time is up, and can't act
// in turns that the opponent's client hasn't come to. Each client tells whose turn it is, so nobody can act
// in the other's.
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

std::size_t IndexOf(const Match& match, std::uint64_t uid) { return match.players[0].uid == uid ? 0 : 1; }

// A turn begins once: when both clients have come to it, and no order for an earlier one can come any more.
// The client of the player in turn has `longestWait` seconds to get there.
DateTime BeginningOf(const Line& line, Match& match, int turnIdx, std::uint64_t inTurn) {
    constexpr int longestWait = 10;
    const MatchRooms::Turn& turn = match.turns[turnIdx];
    const std::size_t own = IndexOf(match, inTurn);
    const DateTime opened = std::max(turn.since[1 - own], OrderedBefore(match, turnIdx)),
                   latest = opened + TimeSpan::FromSeconds(longestWait);
    const bool isThere = Rooms(line).states[inTurn] == MultiplayUserState::Battle;
    const DateTime begun = turn.since[own] != DateTime() ? std::clamp(turn.since[own], opened, latest)
                           : isThere                     ? latest
                                                         : opened;
    return std::max(begun, turn.begunAnew);
}
// The seconds that are left of a turn; 0 when the time is up.
double TimeLeft(const Line& line, Match& match, int turnIdx, const Player& inTurn) {
    constexpr double tolerance = 2;  // clients round the time
    const auto passed = std::min(static_cast<std::size_t>(inTurn.letPass), match.turnTime.size() - 1);
    const double left =
        match.turnTime[passed] - SecondsSince(line, BeginningOf(line, match, turnIdx, inTurn.uid));
    return left < tolerance ? 0 : left;
}

void BeginAgain(const Line& line, Match& match);
// The clients see different battles when they differ in whose turn it is. After a report of the end it's too
// late to say so.
void CompareTurns(const Line& line, Match& match, int turnIdx) {
    const auto [one, other] = match.turns[turnIdx].inTurn;
    const bool isKnown = one != 0 && other != 0 && !std::ranges::all_of(match.players, &Player::isGoingBack);
    const bool goesOn = std::ranges::all_of(
        match.players, [](const Player& each) { return each.result == MultiplayBattleResult::None; });
    if (isKnown && one != other && goesOn) BeginAgain(line, match);
}

// Some turns pass without an order, so a client may be ahead of the latest one.
void TurnStart(SocketCall& call) {
    constexpr int mostWithoutOrders = 8;
    Match& match = OwnMatch(call);
    Player& player = PlayerOf(match, call.player.uid);
    const int turnIdx = call.data.Get("turnIdx", 0);
    Require(turnIdx >= 0 && turnIdx <= LatestTurn(match) + mostWithoutOrders, "not yet");
    const std::size_t own = IndexOf(match, player.uid);
    if (player.isGoingBack) {  // what the client has told before was about the battle that it leaves
        player.turnIdx = turnIdx;
        for (auto& [idx, turn] : match.turns) turn.since[own] = {}, turn.inTurn[own] = 0;
    }
    for (int idx = player.turnIdx + 1; idx < turnIdx; ++idx)  // nobody has left a turn before he comes to it
        match.turns[idx].since[own] = call.world.Now();
    player.turnIdx = std::max(player.turnIdx, turnIdx);
    const Player& other = OtherOf(match, player.uid);
    Tell(call, other.uid, "turnStart", {{"turnIdx", player.turnIdx}});
    // The client may have been cut off when the other came.
    if (other.turnIdx >= turnIdx)
        call.peer.Emit("turnStart", {{"turnIdx", other.turnIdx}, {"isRepeated", true}});
    MatchRooms::Turn& turn = match.turns[turnIdx];
    if (turn.since[own] == DateTime()) turn.since[own] = call.world.Now();
    if (const auto inTurn = call.data.Get("uid", std::uint64_t{0}); IsIn(match, inTurn))
        turn.inTurn[own] = inTurn;
    CompareTurns(call, match, turnIdx);
}
void NoteOrder(const Line& line, Match& match, Player& player, const BattleControl& control) {
    constexpr int spare = 30;  // clients show how the turn before ends
    if (control.type != ControlType::SkipTurn) {
        player.letPass = 0;
        player.actedIn = control.turnIdx;
    } else if (player.actedIn != control.turnIdx) {
        ++player.letPass;
    }
    // Later orders for this turn don't put off the next one.
    if (SecondsSince(line, BeginningOf(line, match, control.turnIdx, player.uid)) < match.turnTime[0] + spare)
        match.turns[control.turnIdx].orderedAt = line.world.Now();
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
    const json::value info{{"turnIdx", call.data.Get("turnIdx", 0)},
                           {"expireTime", DateOf(call.data.Get("expireTime", call.world.Now()))},
                           {"lastControlTurns", std::move(turns)}};
    Tell(call, target, "turnInfo", info);
    if (target != other.uid) return;
    for (const auto& [uid, watcher] : Rooms(call).watchers)  // the turn has begun anew for them, too
        if (watcher.matchKey == match.key) Tell(call, uid, "turnInfo", info);
}
// A turn begins anew, once, for a player who has been away. The opponent's client knows which turn it is.
void Continue(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player &player = PlayerOf(match, call.player.uid), &other = OtherOf(match, call.player.uid);
    player.isGoingBack = false;
    SetState(call, call.player.uid, MultiplayUserState::Battle);
    CompareTurns(call, match, player.turnIdx);
    if (player.isGoingBack) return;
    // Clients tell nothing of the turns that they catch up on.
    const bool goesOn = other.result == MultiplayBattleResult::None;
    const bool hasMissedTurns = goesOn || Rooms(call).lostAt[player.uid] < other.resultSince;
    if (player.wasAway && hasMissedTurns && player.statedIn < other.statedIn &&
        !std::exchange(player.isExcused, true))
        player.statedIn = other.statedIn;
    if (!std::exchange(player.wasAway, false) ||
        std::exchange(player.cameBackIn, other.turnIdx) == other.turnIdx)
        return;
    player.letPass = 0;
    match.turns[other.turnIdx].begunAnew = call.world.Now();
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

// The seconds for which no order opens a turn to which the player's client hasn't come: as long as it takes
// to skip the turn before, or less when all that is left is to show the opponent's order. One that is away
// isn't waited for, unless it has just gone and the opponent would act twice in a row or leave turns out; nor
// is one that has ended the battle.
double WaitFor(const Line& line, Match& match, const Player& player, int turnIdx) {
    constexpr double rest = 30, spare = 30;
    if (player.turnIdx >= turnIdx || turnIdx <= LatestTurn(match) ||
        player.result != MultiplayBattleResult::None)
        return 0;
    const bool isNext = turnIdx == LatestTurn(match) + 1;
    const bool isShown = isNext && !match.controls.empty() &&
                         JsonObject(match.controls.back()).Get("uid", player.uid) != player.uid;
    const bool isAway = Rooms(line).states[player.uid] != MultiplayUserState::Battle;
    if (isAway && isNext && !isShown) return 0;
    const int latest = std::max(player.turnIdx, LatestTurn(match));
    const DateTime since =
        std::max(OrderedBefore(match, turnIdx), BeginningOf(line, match, latest, player.uid));
    const double left = (isShown ? rest : match.turnTime[0] + spare) - SecondsSince(line, since);
    return std::max(0.0, isAway ? std::min(left, rest - AbsenceOf(line, player)) : left);
}
// Nobody knows of another player whose turn it is.
bool IsInTurn(Match& match, std::uint64_t uid, int turnIdx) {
    return std::ranges::all_of(match.turns[turnIdx].inTurn,
                               [uid](std::uint64_t told) { return told == 0 || told == uid; });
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
    Require(control.turnIdx >= std::max(LatestTurn(match), player.turnIdx), "the turn is over");
    Require(control.turnIdx <= std::max(LatestTurn(match) + 1, player.turnIdx), "the turn hasn't begun");
    Require(IsInTurn(match, control.uid, control.turnIdx), "the other's turn");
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
// The client waits for an answer to each order, and asks what it has missed when the order is refused.
void Control(SocketCall& call) try {
    Match& match = OwnMatch(call);
    BattleControl control;
    control.Read(JsonObject(call.data.Nested("control")));
    Check(call, match, control);
    const Player& other = OtherOf(match, call.player.uid);
    const double left =
        std::max(WaitFor(call, match, other, control.turnIdx),
                 control.uid == other.uid ? TimeLeft(call, match, control.turnIdx, other) : 0);
    if (left > 0) return call.peer.Emit("controlIgnored", {{"remainedSec", left}});
    NoteOrder(call, match, PlayerOf(match, control.uid), control);
    PlayerOf(match, call.player.uid).isGoingBack = false;  // the client hadn't heard that it should
    const json::value& told = match.controls.emplace_back(Plain(control));
    TellBoth(call, match, "control", told);
} catch (...) {
    call.peer.Emit("controlIgnored");
    throw;
}

json::array ControlsFrom(const Match& match, std::size_t first) {
    json::array controls;
    for (std::size_t i = first; i < match.controls.size(); ++i) controls.push_back(match.controls[i]);
    return controls;
}
// A viewer sees a battle that is over to its end, and hears when a player has given it up.
void TellViewer(SocketCall& call, std::size_t from) {
    const auto watcher = Rooms(call).watchers.find(call.player.uid);
    const Match* const match =
        watcher == Rooms(call).watchers.end() ? nullptr : Rooms(call).Find(watcher->second.matchKey);
    if (match && (!match->isOver || from < match->controls.size()))
        return call.peer.Emit("missedControls", {{"controls", ControlsFrom(*match, from)}});
    for (const Player& player : match ? match->players : std::array<Player, 2>())
        if (player.result == MultiplayBattleResult::Retreat ||
            player.result == MultiplayBattleResult::Disconnected)
            return call.peer.Emit("opponentRetreat", {{"retreat", player.uid}});
    Rooms(call).watchers.erase(call.player.uid);
    call.peer.Emit("finishWatch", {{"reason", ToInt(EnumData::MultiplayWatchEndReason::UserLeaved)}});
}
// Answers a client that has missed the end of its match, or fights one that nobody knows any more.
bool IsOver(SocketCall& call, Match* match) {
    if (!match)
        TellNoMatch(call, call.player.uid);
    else if (match->isOver)
        TellOver(call, *match, call.player.uid);
    return !match || match->isOver;
}
// A client that asks may have missed more than orders: that the match is over, or that it has begun again. A
// player who asks is in the battle.
void TellMissedControls(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    const auto from = static_cast<std::size_t>(std::max(call.data.Get("controlIdx", 0), 0));
    Match* const match = rooms.Find(call.data.Get("battleKey", ""));
    if (match ? !IsIn(*match, call.player.uid) : rooms.watchers.contains(call.player.uid))
        return TellViewer(call, from);
    if (IsOver(call, match)) return;
    PlayerOf(*match, call.player.uid).heardAt = call.world.Now();
    if (rooms.states[call.player.uid] != MultiplayUserState::Battle) {
        SetState(call, call.player.uid, MultiplayUserState::Battle);
        TellOwnRoom(call, call.player.uid);
    }
    if (from > match->controls.size())
        return call.peer.Emit("battleDesynced", {{"noGame", false}, {"turnIdx", match->agreedTurnIdx}});
    call.peer.Emit("missedControls", {{"controls", ControlsFrom(*match, from)}});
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

void Retreat(SocketCall& call) {
    Match* const match = Rooms(call).Find(call.data.Get("battleKey", ""));
    const bool isKnown = MatchOf(Rooms(call), call.player.uid) || (match && !IsIn(*match, call.player.uid));
    if (isKnown || !IsOver(call, match)) LeaveMatch(call, OwnMatch(call), call.player.uid);
}
void EndBattle(SocketCall& call) {
    Match* const match = Rooms(call).Find(call.data.Get("battleKey", ""));
    Require(match && IsIn(*match, call.player.uid), "no match");
    TellEnd(call, *match, call.player.uid, call.data.Get("win", false));
}

// ---- Comparing the two clients

// Both go back to the beginning of the latest turn that they saw alike.
void BeginAgain(const Line& line, Match& match) {
    constexpr int mostRollbacks = 3;
    const int before = match.agreedTurnIdx - 1;
    for (Player& each : match.players) {
        each.reports.clear();
        each.isGoingBack = each.wasAway = true;
        each.cameBackIn = -1;
        each.turnIdx = std::min(each.turnIdx, before);
        each.statedIn = std::min(each.statedIn, before);
        EndWatches(line, each.uid, EnumData::MultiplayWatchEndReason::BattleDesynced);
    }
    if (++match.desyncs > mostRollbacks) return EndUndecided(line, match);
    std::erase_if(match.controls,
                  [&](const json::value& control) { return TurnOf(control) >= match.agreedTurnIdx; });
    match.turns = {{before, {.orderedAt = line.world.Now()}}};
    TellBoth(line, match, "battleDesynced", {{"noGame", false}, {"turnIdx", match.agreedTurnIdx}});
}

// What a client tells of its battle. Reports about the same turn's end must be the same.
struct Report {
    const JsonObject state;
    const int turnIdx = Number("turnIdx");
    const ControlStatus status = state.Get("controlStatus", ControlStatus::DONE);
    // The first order that the client hasn't carried out.
    const int next = state.Object("control").Get("controlIdx", Number("controlCount"));

    int Number(const char* key) const { return state.Get(key, -1); }
    // A client is lost when it waits in one turn for an order that belongs to a later one.
    bool IsLost(const Match& match) const {
        using enum ControlStatus;
        return status != DONE && status != DOSOMETHING && status != MOVING && next >= 0 &&
               next < std::ssize(match.controls) &&
               TurnOf(match.controls[static_cast<std::size_t>(next)]) > turnIdx;
    }
    // The turn has ended in this match, and the client names an order with which it can have ended.
    bool IsOfTurnsEnd(const Match& match) const {
        const auto isEarlier = [this](const json::value& control) { return TurnOf(control) < turnIdx; };
        const auto isOfTurn = [this](const json::value& control) { return TurnOf(control) == turnIdx; };
        const auto first = std::ranges::count_if(match.controls, isEarlier),
                   orders = std::ranges::count_if(match.controls, isOfTurn);
        return turnIdx <= LatestTurn(match) && next >= first + (orders > 0 ? 1 : 0) && next <= first + orders;
    }
};
bool AreAlike(const json::object& one, const json::object& other) {
    const auto isSame = [&](const char* own, const char* enemys) {
        return one.at(own) == other.at(enemys) && one.at(enemys) == other.at(own);
    };
    return one.at("turnOrder") == other.at("turnOrder") && isSame("dead", "enemyDead") &&
           isSame("alive", "enemyAlive");
}

// One client may be some turns ahead. After a report of the battle's end nobody can have it begin again.
void CompareStates(SocketCall& call) {
    constexpr std::size_t mostReports = 8;
    Match& match = OwnMatch(call);
    Player &player = PlayerOf(match, call.player.uid), &other = OtherOf(match, call.player.uid);
    if (player.isGoingBack) return;
    const json::value carried = call.data.Nested("battleState");
    const Report report{JsonObject(carried)};
    Require(report.state.Get("uid", std::uint64_t{0}) == player.uid, "somebody else's");
    if (report.turnIdx < match.agreedTurnIdx) return;  // both have seen that turn alike
    const bool goesOn = other.result == MultiplayBattleResult::None;
    if (goesOn && report.IsLost(match)) return BeginAgain(call, match);
    if (report.status != ControlStatus::DONE || report.turnIdx > LatestTurn(match)) return;
    Require(report.IsOfTurnsEnd(match), "no such moment");
    player.toldIn = std::max(player.toldIn, report.turnIdx);
    if (goesOn && report.turnIdx > player.statedIn) {
        player.statedIn = report.turnIdx;
        player.isExcused = false;
    }
    player.turn = std::max(player.turn, std::min(report.Number("turn"), report.turnIdx));

    json::object& own = player.reports[report.turnIdx] = {{"turnOrder", report.state.Array("turnOrder")}};
    for (const char* const count : {"dead", "alive", "enemyDead", "enemyAlive"})
        own[count] = report.Number(count);
    const auto theirs = other.reports.find(report.turnIdx);
    if (theirs != other.reports.end()) {
        if (AreAlike(own, theirs->second)) {
            match.agreedTurnIdx = report.turnIdx;
            match.standing[IndexOf(match, player.uid)] = report.Number("alive");
            match.standing[IndexOf(match, other.uid)] = report.Number("enemyAlive");
        } else {
            for (const json::object& each : {own, theirs->second})
                engine::LogWarning("match " + match.key + " differs: " + ToJson(each));
            if (goesOn) return BeginAgain(call, match);
            match.isUnclear = true;
        }
        player.statedIn = std::max(player.statedIn, report.turnIdx);
    }
    if (player.reports.size() > mostReports) player.reports.erase(player.reports.begin());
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
