// The match server: finds opponents, and tells each player what the other does. It decides who may say what:
// nobody speaks for somebody else, sends heroes that aren't there, or acts in a turn that is over. What is
// refused has no effect, and is logged.
//
// Both clients compute the same battle from the same decisions. They come here as "controls", get their place
// in the order, and go to both and to whoever watches.
#include "server/contests/matches.h"
#include "core/battle/random_generater.h"
#include "data/level_util.h"
#include "data/permanent_data.h"
#include "data/tables/competitions.h"
#include "data/tables/stickers.h"
#include "engine/log.h"
#include "pvp/multiplay/battle_control.h"
#include "server/goods.h"

using BattlePlay::BattleControl;
using BattlePlay::ControlType;
using EnumData::MultiplayBattleResult;
using EnumData::MultiplayState;
using EnumData::MultiplayUserState;
using Multiplay::Step;

static bool IsIn(const MatchRooms::Match& match, std::uint64_t uid) {
    return std::ranges::count(match.players, uid, &MatchRooms::Player::uid) > 0;
}
MatchRooms::Match* MatchRooms::Between(std::uint64_t uid, std::uint64_t other) {
    for (auto* const list : {&matches, &finished})
        for (auto match = list->rbegin(); match != list->rend(); ++match)
            if (IsIn(*match, uid) && IsIn(*match, other)) return &*match;
    return nullptr;
}
MatchRooms::Match* MatchRooms::Find(std::string_view key) {
    for (auto* const list : {&matches, &finished})
        for (Match& match : *list)
            if (match.key == key) return &match;
    return nullptr;
}

using namespace MatchServer;
using Player = MatchRooms::Player;
using Search = MatchRooms::Search;
using Match = MatchRooms::Match;

static constexpr const char* service = "register";

MatchRooms& MatchServer::RoomsIn(World& world) {
    if (!world.matches) world.matches = std::make_shared<MatchRooms>();
    return *world.matches;
}
MatchRooms& MatchServer::Rooms(SocketCall& call) { return RoomsIn(call.world); }
void MatchServer::Tell(SocketCall& call, std::uint64_t uid, const char* event, const json::value& data) {
    for (SocketIoServer::Peer* const peer : call.sockets.PeersOf(uid))
        if (peer->service() == service) peer->Emit(event, data);
}
Match* MatchServer::MatchOf(MatchRooms& rooms, std::uint64_t uid) {
    for (Match& match : rooms.matches)
        if (!match.isOver && IsIn(match, uid)) return &match;
    return nullptr;
}
Player& MatchServer::PlayerOf(Match& match, std::uint64_t uid) {
    return match.players[match.players[0].uid == uid ? 0 : 1];
}
Player& MatchServer::OtherOf(Match& match, std::uint64_t uid) {
    return match.players[match.players[0].uid == uid ? 1 : 0];
}

json::object MatchServer::UserRecord(Holder& player, const JsonObject& told) {
    const json::object& user = player.user();
    const int face = Number(user, "face_unit_id");
    return {{"uid", player.uid},
            {"nationName", NationNameOf(player)},
            {"level", LevelUtil::GetUserLevel(Number(user, "exp"))},
            {"faceUnitID", face != 0 ? face : Number(user, "king_unit")},
            {"skinItemID", Number(user, "skin_item_id")},
            {"mmr", told.Get("mmr", 0)},
            {"point", told.Get("point", 0)},
            {"tierGrade", told.Get("tierGrade", 0)}};
}
json::value MatchServer::RecordOf(const Match& match) {
    json::array users;
    for (const Player& player : match.players) {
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
Match& MatchServer::Begin(SocketCall& call, int battleId, json::value fairRule, Player first, Player second) {
    constexpr int draws = 1000;
    Match& match = Rooms(call).matches.emplace_back();
    match.battleId = battleId;
    match.fairRule = std::move(fairRule);
    match.key = "match_" + std::to_string(battleId) + '_' + std::to_string(first.uid) + '_' +
                std::to_string(second.uid) + '_' + call.world.Now().ToString("yyyyMMddHHmmss");
    match.players = {std::move(first), std::move(second)};
    match.players[0].record["slot"] = ToInt(EnumData::CampLocation::Left);
    match.players[1].record["slot"] = ToInt(EnumData::CampLocation::Right);
    for (int i = 0; i < draws; ++i)
        match.randomList.push_back(call.world.Draw(0, RandomGenerater::MaxValue - 1));
    return match;
}

namespace {

void TellBoth(SocketCall& call, const Match& match, const char* event, const json::value& data) {
    for (const Player& player : match.players) Tell(call, player.uid, event, data);
    for (const auto& [uid, watcher] : Rooms(call).watchers)
        if (watcher.matchKey == match.key) Tell(call, uid, event, data);
}

// ---- Requests

void GetServerInfo(Call& call) { call.packet["multiplayServerInfo"] = call.sockets.info(); }
void GetAuthKey(Call& call) { call.packet["authKey"] = call.sockets.GetKey(call.player.uid); }

// Of a match that somebody has seen.
void TellRecommendation(Call& call) {
    const std::pair match(call.player.uid, call.arguments.Get("battleKey", ""));
    call.reply["recommend"] = RoomsIn(call.world).recommended.contains(match) ? 1 : 0;
}
void Recommend(Call& call) {
    const std::string key = call.arguments.Get("battleKey", "");
    const std::uint64_t player = call.player.uid;
    Require(!key.empty() && call.arguments.Get("host_user_id", player) != player &&
                call.arguments.Get("opponent_user_id", player) != player,
            "own match");
    Require(RoomsIn(call.world).recommended.emplace(player, key).second, "already recommended");
}
const Serves requests({{"/multiplay/getRecommendReplayStatus", TellRecommendation},
                       {"/multiplay/recommandReplay", Recommend},
                       {"/multiplay/getServerInfo", GetServerInfo},
                       {"/multiplay/getAuthKey", GetAuthKey}});

// ---- Who is there

// The match that the message is about, which is the sender's.
Match& OwnMatch(SocketCall& call) {
    Match* const match = MatchOf(Rooms(call), call.player.uid);
    Require(match, "no match");
    Require(call.data.Get("battleKey", match->key) == match->key, "another match");
    return *match;
}

json::value StateOf(SocketCall& call, std::uint64_t uid) {
    const auto state = Rooms(call).states.find(uid);
    return {{"uid", uid},
            {"state", ToInt(state == Rooms(call).states.end() ? MultiplayUserState::Offline : state->second)},
            {"memberCnt", Rooms(call).CountWatchers(uid)}};
}
void SetState(SocketCall& call, std::uint64_t uid, MultiplayUserState state) {
    Rooms(call).states[uid] = state;
    TellState(call, uid);
    if (state == MultiplayUserState::Offline)
        EndWatches(call, uid, EnumData::MultiplayWatchEndReason::HostDisconnected);
}

// Those that came to a battle are kept for a while.
void PutAway(MatchRooms& rooms) {
    constexpr std::size_t most = 100;
    for (auto match = rooms.matches.begin(); match != rooms.matches.end();) {
        const auto next = std::next(match);
        if (match->isOver && match->players[0].step >= Step::Battle)
            rooms.finished.splice(rooms.finished.end(), rooms.matches, match);
        else if (match->isOver)
            rooms.matches.erase(match);
        match = next;
    }
    while (rooms.finished.size() > most) rooms.finished.pop_front();
}

// Whoever stays away before the battle begins ends the match.
void DropThoseWhoStayAway(SocketCall& call) {
    constexpr int patience = 30;
    MatchRooms& rooms = Rooms(call);
    for (auto& [uid, since] : rooms.lostAt) {
        Match* const match = MatchOf(rooms, uid);
        if (rooms.states[uid] != MultiplayUserState::Unstable || !match ||
            PlayerOf(*match, uid).step >= Step::Ready || (call.world.Now() - since).totalSeconds() < patience)
            continue;
        SetState(call, uid, MultiplayUserState::Offline);
        match->isOver = true;
        for (const auto& [watcher, watched] : rooms.watchers)
            if (watched.matchKey == match->key) Tell(call, watcher, "matchmakingCanceled", {{"uid", uid}});
    }
    PutAway(rooms);
}

void Register(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    Match* const match = MatchOf(rooms, call.player.uid);
    const bool isFighting = match && PlayerOf(*match, call.player.uid).step >= Step::Battle;
    SetState(call, call.player.uid,
             isFighting                                 ? MultiplayUserState::Battle
             : rooms.watchers.contains(call.player.uid) ? MultiplayUserState::Watching  // it is back
                                                        : MultiplayUserState::Online);
    const auto penalty = rooms.penalties.find(call.player.uid);
    call.peer.Emit(
        "registered",
        {{"dodgePaneltyTime",
          penalty == rooms.penalties.end() ? "0000-00-00 00:00:00" : DateOf(penalty->second)},
         {"allowWatch", !rooms.allowWatch.contains(call.player.uid) || rooms.allowWatch.at(call.player.uid)},
         {"TimeOverDesync", 60}});
}

void Leave(SocketCall& call, MultiplayUserState state) {
    std::erase_if(Rooms(call).searches,
                  [&](const Search& search) { return search.player.uid == call.player.uid; });
    Rooms(call).lostAt[call.player.uid] = call.world.Now();
    SetState(call, call.player.uid, state);
}
void Disconnect(SocketCall& call) {
    const auto peers = call.sockets.PeersOf(call.player.uid);
    if (std::ranges::any_of(
            peers, [&](const auto* peer) { return peer != &call.peer && peer->service() == service; }))
        return;  // it is back already
    if (Rooms(call).states[call.player.uid] != MultiplayUserState::Offline)
        Leave(call, MatchOf(Rooms(call), call.player.uid) ? MultiplayUserState::Unstable
                                                          : MultiplayUserState::Offline);
}
void Quit(SocketCall& call) {
    Rooms(call).watchers.erase(call.player.uid);
    Leave(call, MultiplayUserState::Offline);
}

void ChangeState(SocketCall& call) {
    const auto state = call.data.Get("state", MultiplayUserState::Online);
    if (state != MultiplayUserState::Watching) Rooms(call).watchers.erase(call.player.uid);
    SetState(call, call.player.uid, state);
}
void TellRoomInfo(SocketCall& call) {
    call.peer.Emit("multiplayRoomStateChanged", StateOf(call, call.data.Get("uid", std::uint64_t{0})));
}
void UpdateStanding(SocketCall& call) {
    Rooms(call).standings[call.player.uid] = {call.data.Get("point", 0), call.data.Get("tierGrade", 0)};
}
void AllowWatch(SocketCall& call) {
    const bool allows = Rooms(call).allowWatch[call.player.uid] = call.data.Get("allowWatch", true);
    if (!allows) EndWatches(call, call.player.uid, EnumData::MultiplayWatchEndReason::UnabledByHost);
}

// ---- The search

void SearchOpponent(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    DropThoseWhoStayAway(call);
    const int battleId = call.data.Get("battleId", 0);
    Require(PermanentDataUtil::GetCompetitionModeByBattleMapId(battleId), "no such competition");
    Require(!MatchOf(rooms, call.player.uid), "already in a match");
    const auto penalty = rooms.penalties.find(call.player.uid);
    Require(penalty == rooms.penalties.end() || penalty->second <= call.world.Now(), "has left a match");
    std::erase_if(rooms.searches, [&](const Search& search) { return search.player.uid == call.player.uid; });
    Search search{.player = {.uid = call.player.uid, .record = UserRecord(call.player, call.data)},
                  .battleId = battleId,
                  .fairRule = call.data.Nested("fairRule")};
    for (const json::value& uid : call.data.Array("prevOpponents"))
        search.avoided.insert(JsonObject(json::object{{"uid", uid}}).Get("uid", std::uint64_t{0}));
    rooms.states[call.player.uid] = MultiplayUserState::Matching;

    // The nearest in strength, and rather somebody new.
    const auto distance = [&](const Search& other) {
        const bool isKnown =
            search.avoided.contains(other.player.uid) || other.avoided.contains(search.player.uid);
        return std::pair(
            isKnown, std::abs(NumberOf(other.player.record, "mmr") - NumberOf(search.player.record, "mmr")));
    };
    auto nearest = rooms.searches.end();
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
    const auto tier = [](const Search& each) { return NumberOf(each.player.record, "tierGrade"); };
    json::value fairRule = tier(search) < tier(found) ? search.fairRule : found.fairRule;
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
    constexpr int penaltyMinutes = 5;
    MatchRooms& rooms = Rooms(call);
    json::object told{{"uid", call.player.uid}};
    std::erase_if(rooms.searches, [&](const Search& search) { return search.player.uid == call.player.uid; });
    Match* const match = MatchOf(rooms, call.player.uid);
    if (!match) return call.peer.Emit("matchmakingCanceled", told);
    Require(PlayerOf(*match, call.player.uid).step < Step::Battle, "the battle has begun");
    if (call.data.Get("dodge", false) && !match->isFriendly) {
        const DateTime end = call.world.Now() + call.world.Shorten(TimeSpan::FromMinutes(penaltyMinutes));
        rooms.penalties[call.player.uid] = end;
        told["dodgePaneltyTime"] = DateOf(end);
    }
    match->isOver = true;
    TellBoth(call, *match, "matchmakingCanceled", told);
    DropThoseWhoStayAway(call);
}

// ---- Whom each sends

const CompetitionMode& Rules(const Match& match) {
    return *PermanentDataUtil::GetCompetitionModeByBattleMapId(match.battleId);
}
int FighterCount(const Match& match) {
    const CompetitionMode& mode = Rules(match);
    return mode.countUnit - mode.countBanUnit - mode.countQueueUnit;
}
std::vector<int> UnitIdsOf(const json::object& user) {
    std::vector<int> ids;
    for (const json::value& unit : JsonObject(user).Array("units"))
        ids.push_back(JsonObject(unit).Get("unitId", 0));
    return ids;
}
std::vector<int> FightersOf(const json::object& user) {
    std::vector<int> ids = UnitIdsOf(user);
    const auto banned = JsonObject(user).Get("bannedUnits", std::vector<int>());
    std::erase_if(ids, [&](int id) { return std::ranges::count(banned, id) > 0; });
    return ids;
}
bool AreDifferent(std::vector<int> ids) {
    std::ranges::sort(ids);
    return std::ranges::adjacent_find(ids) == ids.end();
}
bool AreAllOf(const std::vector<int>& ids, const std::vector<int>& all) {
    return AreDifferent(ids) &&
           std::ranges::all_of(ids, [&](int id) { return std::ranges::count(all, id) > 0; });
}

// What a step is about, which travels as text within the message. The step can't be told before the one
// before.
json::value Carried(SocketCall& call, const Match& match, const char* member, std::uint64_t about) {
    json::value carried = call.data.Nested(member);
    Require(carried.is_object() && JsonObject(carried).Get("uid", std::uint64_t{0}) == about,
            "somebody else's");
    Require(std::ranges::none_of(match.players, [](const Player& each) { return each.step > Step::Battle; }),
            "the match is over");
    return carried;
}
void Take(Player& player, const JsonObject& told, std::initializer_list<const char*> members) {
    for (const char* const member : members)
        if (const json::value* const value = told.Find(member)) player.record[member] = *value;
}

void PickUnits(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player& player = PlayerOf(match, call.player.uid);
    json::value carried = Carried(call, match, "units", call.player.uid);
    Require(player.step <= Step::Pick, "too late");
    const JsonObject told(carried);
    const auto& units = told.Array("units");
    Require(std::ssize(units) <= Rules(match).countUnit && AreDifferent(UnitIdsOf(told.members())),
            "too many heroes");
    for (const json::value& unit : units) {
        const JsonObject each(unit);
        const json::object& hero = call.player["units"][each.Get("srl", std::uint64_t{0})];
        Require(each.Get("unitId", 0) == Number(hero, "unit_id") && each.Get("exp", 0) <= Number(hero, "exp"),
                "no such hero");
    }
    Take(player, told, {"units", "techs", "unitRelations"});
    player.step = Step::Pick;
    TellBoth(call, match, "unitsPicked", carried);
}

void SelectBan(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player& other = OtherOf(match, call.player.uid);
    json::value carried = Carried(call, match, "bannedUnits", other.uid);
    Player& player = PlayerOf(match, call.player.uid);
    Require(player.step == Step::Pick || player.step == Step::Ban, "not now");
    const auto banned = JsonObject(carried).Get("bannedUnits", std::vector<int>());
    const auto picked = UnitIdsOf(other.record);
    const auto held = std::min(static_cast<std::size_t>(Rules(match).countHoldUnit), picked.size());
    Require(std::ssize(banned) <= Rules(match).countBanUnit &&
                AreAllOf(banned, {picked.begin() + static_cast<std::ptrdiff_t>(held), picked.end()}),
            "can't be banned");
    Take(other, JsonObject(carried), {"bannedUnits"});
    player.step = Step::Ban;
    carried.as_object()["senderUid"] = call.player.uid;
    TellBoth(call, match, "banSelected", carried);
}

void SetFormation(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player& player = PlayerOf(match, call.player.uid);
    json::value carried = Carried(call, match, "formation", call.player.uid);
    Require(player.step >= Step::Pick && player.step <= Step::Formation, "not now");
    const auto places = JsonObject(carried).Object("formation").Get("formation", std::vector<int>());
    std::vector<int> positions, units;
    for (std::size_t i = 0; i + 1 < places.size(); i += 2)
        positions.push_back(places[i]), units.push_back(places[i + 1]);
    Require(std::ssize(units) <= FighterCount(match) && AreDifferent(positions) &&
                AreAllOf(units, FightersOf(player.record)),
            "no such formation");
    carried.as_object().erase("units");  // they were picked before
    Take(player, JsonObject(carried), {"formation"});
    player.step = Step::Formation;
    TellBoth(call, match, "formationSet", carried);
}

void SetOrder(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player& player = PlayerOf(match, call.player.uid);
    const json::value carried = Carried(call, match, "order", call.player.uid);
    Require(player.step >= Step::Pick && player.step <= Step::Order, "not now");
    auto order = JsonObject(carried).Get("order", std::vector<int>());
    std::erase(order, 0);
    Require(std::ssize(order) <= FighterCount(match) && AreAllOf(order, FightersOf(player.record)),
            "no such order");
    Take(player, JsonObject(carried), {"order"});
    player.step = Step::Order;
    TellBoth(call, match, "orderSet", carried);
}

void SetReady(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player& player = PlayerOf(match, call.player.uid);
    const json::value carried = Carried(call, match, "ready", call.player.uid);
    Require(player.step >= Step::Order, "not now");
    player.step = std::max(player.step, Step::Ready);
    player.record["readyToBattle"] = true;
    TellBoth(call, match, "readySet", carried);
}

void StartBattle(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player& player = PlayerOf(match, call.player.uid);
    const json::value carried = Carried(call, match, "startBattle", call.player.uid);
    Require(std::ranges::all_of(match.players, [](const Player& each) { return each.step >= Step::Ready; }),
            "somebody isn't ready");
    player.step = Step::Battle;
    player.startBattle = true;
    SetState(call, call.player.uid, MultiplayUserState::Battle);
    TellBoth(call, match, "battleStart", carried);
}
void AskToStart(SocketCall& call) {
    Match& match = OwnMatch(call);
    Tell(call, OtherOf(match, call.player.uid).uid, "startBattleRequested", {{"uid", call.player.uid}});
}

void CheckState(SocketCall& call) {
    DropThoseWhoStayAway(call);
    MatchRooms& rooms = Rooms(call);
    if (!MatchOf(rooms, call.player.uid))
        call.peer.Emit("checkMultiplayState", {{"state", ToInt(MultiplayState::NoMatchingInfo)}});
    else
        call.peer.Emit("checkMultiplayState", {{"state", -1}});  // it goes on
}

// ---- The battle

void Control(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player& player = PlayerOf(match, call.player.uid);
    const json::value carried = call.data.Nested("control");
    try {
        BattleControl control;
        control.Read(JsonObject(carried));
        const bool isTime =
            control.type == ControlType::SkipTurn || control.type == ControlType::CompleteAction;
        const Player& other = OtherOf(match, call.player.uid);
        const bool isForOther =
            control.uid == other.uid && isTime && Rooms(call).states[other.uid] != MultiplayUserState::Battle;
        Require(player.step == Step::Battle && other.step == Step::Battle, "no battle");
        Require(control.uid == call.player.uid || isForOther, "somebody else's");
        Require(ToInt(control.type) >= 0 && control.type < ControlType::None &&
                    control.type != ControlType::UserSpellCheat,
                "no such decision");
        Require(control.controlIdx == std::ssize(match.controls), "out of order");
        Require(
            match.controls.empty() || control.turnIdx >= JsonObject(match.controls.back()).Get("turnIdx", 0),
            "the turn is over");
        const json::object& owner = isForOther ? other.record : player.record;
        Require(control.unit.unitId == 0 || (ToInt(control.unit.slot) == Number(owner, "slot") &&
                                             std::ranges::count(UnitIdsOf(owner), control.unit.unitId) > 0),
                "somebody else's unit");
        Require(control.randomIdx >= 0 && control.randomIdx < std::ssize(match.randomList) &&
                    control.tileIdx >= 0,
                "can't be");
    } catch (...) {
        call.peer.Emit("controlIgnored");
        throw;
    }
    match.controls.push_back(carried);
    TellBoth(call, match, "control", carried);
}

// Whoever asks may have missed more than orders: that the match is over, or that it has begun again.
void TellMissedControls(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    const auto watcher = rooms.watchers.find(call.player.uid);
    const bool watches = watcher != rooms.watchers.end();
    Match* const match = rooms.Find(watches ? watcher->second.matchKey : call.data.Get("battleKey", ""));
    Require(match && (watches || IsIn(*match, call.player.uid)), "no match");
    const auto from = static_cast<std::size_t>(std::max(call.data.Get("controlIdx", 0), 0));
    if (match->isOver && !watches)
        return call.peer.Emit("checkMultiplayState",
                              {{"state", ToInt(MultiplayState::MyBattleEnd)},
                               {"data", ToInt(PlayerOf(*match, call.player.uid).result)}});
    if (from > match->controls.size())
        return call.peer.Emit("battleDesynced", {{"noGame", false}, {"turnIdx", match->agreedTurnIdx}});
    json::array missed;
    for (std::size_t i = from; i < match->controls.size(); ++i) missed.push_back(match->controls[i]);
    call.peer.Emit("missedControls", {{"controls", std::move(missed)}});
}

void RelaySticker(SocketCall& call) {
    Match& match = OwnMatch(call);
    const json::value carried = call.data.Nested("sticker");
    BattlePlay::BattleSticker sticker;
    sticker.Read(JsonObject(carried));
    Require(sticker.uid == call.player.uid, "somebody else's");
    Require(Tables().stickers.Contains(sticker.stickerId), "no such sticker");
    match.stickers.push_back(carried);
    TellBoth(call, match, "sticker", carried);
}

// Those who watch the player can listen, or can't any more.
void TellWatchers(SocketCall& call, const char* event) {
    for (const auto& [uid, watcher] : Rooms(call).watchers)
        if (watcher.host == call.player.uid) Tell(call, uid, event, {{"roomHostUid", call.player.uid}});
}
void InviteToVoiceChat(SocketCall& call) { TellWatchers(call, "invitedVoiceChat"); }
void EndVoiceChat(SocketCall& call) { TellWatchers(call, "endedVoiceChat"); }

// How far a player is, for somebody who watches.
void AskForStep(SocketCall& call) {
    const auto host = call.data.Get("hostUid", std::uint64_t{0});
    Require(Rooms(call).Watches(call.player.uid, host), "doesn't watch that player");
    Tell(call, host, "stepRequested", {{"targetUid", call.player.uid}});
}
void TellStep(SocketCall& call) {
    const auto target = call.data.Get("targetUid", std::uint64_t{0});
    if (Rooms(call).Watches(target, call.player.uid))
        Tell(call, target, "stepResponsed", call.data.Nested("stepInfo"));
}

void TurnStart(SocketCall& call) {
    Match& match = OwnMatch(call);
    Tell(call, OtherOf(match, call.player.uid).uid, "turnStart", {{"turnIdx", call.data.Get("turnIdx", 0)}});
}
// For the opponent, or for somebody who watches.
void TurnInfo(SocketCall& call) {
    Match& match = OwnMatch(call);
    const auto target = call.data.Get("targetUid", std::uint64_t{0});
    Require(Rooms(call).Watches(target, call.player.uid) || target == OtherOf(match, call.player.uid).uid,
            "not the opponent");
    Tell(call, target, "turnInfo",
         {{"turnIdx", call.data.Get("turnIdx", 0)},
          {"expireTime", call.data.Get("expireTime", "")},
          {"lastControlTurns", call.data.Nested("lastControlTurns")}});
}
// For developers, who can't touch what others play for.
void ChangeTurnTime(SocketCall& call) {
    Match& match = OwnMatch(call);
    Require(match.isFriendly, "not in a ranked match");
    const std::string told = call.data.Get("turn_time", "");
    std::vector<int> times;
    for (const std::string_view piece : text::Split(told, ',')) {
        const auto seconds = text::Parse<int>(piece);
        Require(seconds && *seconds > 0, "no time");
        times.push_back(*seconds);
    }
    match.turnTime = std::move(times);
    TellBoth(call, match, "turnTimeChanged", {{"turnTime", told}});
}
void Continue(SocketCall& call) {
    Match& match = OwnMatch(call);
    PlayerOf(match, call.player.uid).isGoingBack = false;
    SetState(call, call.player.uid, MultiplayUserState::Battle);
    Tell(call, OtherOf(match, call.player.uid).uid, "turnInfoRequested");
}

// Reports of the same moment have to be the same, seen from both sides. One client may be some turns ahead.
void CompareStates(SocketCall& call) {
    constexpr int mostRollbacks = 3;
    constexpr std::size_t mostReports = 8;
    Match& match = OwnMatch(call);
    if (PlayerOf(match, call.player.uid).isGoingBack) return;
    const json::value carried = call.data.Nested("battleState");
    const JsonObject state(carried);
    Require(state.Get("uid", std::uint64_t{0}) == call.player.uid, "somebody else's");
    const auto number = [](const JsonObject& from, const char* key) { return from.Get(key, -1); };
    const auto status = state.Get("controlStatus", ControlStatus::DONE);
    if (status == ControlStatus::DOSOMETHING || status == ControlStatus::MOVING) return;  // on the way
    const int carriedOut = state.Object("control").Get("controlIdx", number(state, "controlCount"));
    const std::array moment{number(state, "turnIdx"), carriedOut, ToInt(status)};
    auto& reports = PlayerOf(match, call.player.uid).reports;
    reports[moment] = state.members();
    if (reports.size() > mostReports) reports.erase(reports.begin());

    // Whoever waits in one turn for an order of a later one has gone another way.
    const bool isLost =
        status != ControlStatus::DONE && state.Object("control").Get("turnIdx", moment[0]) > moment[0];
    const auto& others = OtherOf(match, call.player.uid).reports;
    const auto found = others.find(moment);
    if (found == others.end() && !isLost) return;
    const JsonObject theirs = found == others.end() ? JsonObject() : JsonObject(found->second);
    if (!isLost && state.Array("turnOrder") == theirs.Array("turnOrder") &&
        number(state, "dead") == number(theirs, "enemyDead") &&
        number(state, "alive") == number(theirs, "enemyAlive")) {
        match.agreedTurnIdx = std::max(match.agreedTurnIdx, moment[0]);
        return;
    }
    for (const JsonObject& each : {state, theirs})
        engine::LogWarning("match " + match.key + " differs: " + ToJson(each.members()));
    for (Player& each : match.players) {
        each.reports.clear();
        each.isGoingBack = true;
    }
    for (const Player& each : match.players)
        EndWatches(call, each.uid, EnumData::MultiplayWatchEndReason::BattleDesynced);
    const bool noGame = ++match.desyncs > mostRollbacks;
    if (noGame)
        match.isOver = true;
    else
        std::erase_if(match.controls, [&](const json::value& control) {
            return JsonObject(control).Get("turnIdx", 0) >= match.agreedTurnIdx;
        });
    TellBoth(call, match, "battleDesynced", {{"noGame", noGame}, {"turnIdx", match.agreedTurnIdx}});
}

void Finish(Match& match, std::uint64_t winner, MultiplayBattleResult loserResult) {
    for (Player& player : match.players) {
        player.result = player.uid == winner ? MultiplayBattleResult::Win : loserResult;
        player.step = Step::Result;
    }
}
void Retreat(SocketCall& call) {
    Match& match = OwnMatch(call);
    Require(match.players[0].result == MultiplayBattleResult::None, "it is over");
    Finish(match, OtherOf(match, call.player.uid).uid, MultiplayBattleResult::Retreat);
    TellBoth(call, match, "opponentRetreat", {{"retreat", call.player.uid}});
    match.isOver = true;
}
// Both tell how it has ended. They have seen the same battle; out of turns, both have lost it.
void EndBattle(SocketCall& call) {
    Match& match = OwnMatch(call);
    Player& player = PlayerOf(match, call.player.uid);
    const Player& other = OtherOf(match, call.player.uid);
    const bool win = call.data.Get("win", false);
    match.isOver = match.isOver || other.result != MultiplayBattleResult::None;
    Require(!win || other.result != MultiplayBattleResult::Win,
            "they don't agree on how the battle has ended");
    player.result = win ? MultiplayBattleResult::Win : MultiplayBattleResult::Lose;
}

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
                     {"pickUnits", PickUnits},
                     {"selectBan", SelectBan},
                     {"setFormation", SetFormation},
                     {"setOrder", SetOrder},
                     {"setReady", SetReady},
                     {"startBattle", StartBattle},
                     {"requestStartBattle", AskToStart},
                     {"checkMultiplayState", CheckState},
                     {"control", Control},
                     {"requestMissedControl", TellMissedControls},
                     {"sticker", RelaySticker},
                     {"inviteToVoiceChat", InviteToVoiceChat},
                     {"endVoiceChat", EndVoiceChat},
                     {"requestStep", AskForStep},
                     {"responseStep", TellStep},
                     {"turnStart", TurnStart},
                     {"turnInfo", TurnInfo},
                     {"cheatTurnTime", ChangeTurnTime},
                     {"continueBattle", Continue},
                     {"checkBattleState", CompareStates},
                     {"retreat", Retreat},
                     {"endBattle", EndBattle}});

}  // namespace

void MatchServer::TellState(SocketCall& call, std::uint64_t uid) {
    const json::value state = StateOf(call, uid);
    if (Match* const match = MatchOf(Rooms(call), uid))
        Tell(call, OtherOf(*match, uid).uid, "multiplayRoomStateChanged", state);
    for (const auto& [watcher, watched] : Rooms(call).watchers)
        if (watched.host == uid) Tell(call, watcher, "multiplayRoomStateChanged", state);
}
void MatchServer::SayWhyNot(Call& call, void (*serve)(Call&)) {
    try {
        serve(call);
    } catch (const Refusal& refusal) {
        call.packet = {{"success", false}, {"errorType", refusal.what()}};
    }
}
