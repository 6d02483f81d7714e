// Players who watch the matches of others: they hear what the players hear, from the first decision on.
#include "server/contests/matches.h"

using namespace MatchServer;
using EnumData::MultiplayUserState;
using EnumData::MultiplayWatchEndReason;
using EnumData::MultiplayWatchUnableReason;
using Match = MatchRooms::Match;

namespace {

// The order of the checks decides which reason the viewer is told when several apply.
std::optional<MultiplayWatchUnableReason> WhyNot(SocketCall& call, std::uint64_t host) {
    using enum MultiplayWatchUnableReason;
    constexpr int most = 50;
    MatchRooms& rooms = Rooms(call);
    const auto state = rooms.states.find(host);
    const Match* const match = MatchOf(rooms, host);
    if (host == call.player.uid || state == rooms.states.end() ||
        state->second == MultiplayUserState::Offline)
        return HostDisconnected;
    const auto* const room = FriendlyRoomOf(rooms, host);
    // Friends watch from the players' own room.
    const bool isAmongFriends = room && room->Find(call.player.uid);
    // A viewer in the host's own friendly room may watch even when the host doesn't allow it,
    // while others are kept from such a room even when he does.
    if (!AllowsWatch(call.world, host) && !isAmongFriends) return UnabledByHost;
    if (room && !isAmongFriends) return HostJoinFriendlyMatch;
    if (room && !match) return HostDisconnected;  // its members wait for each other in the room
    // The viewer came for one battle only: if the host now has none, or one with another key, it
    // is over for him.
    if (call.data.Get("willJoinOnBattleOnly", false) &&
        (!match || match->key != call.data.Get("battleKey", "")))
        return HostBattleEnd;
    // With 49 connected watchers one more gets in, with 50 none.
    if (rooms.CountWatchers(host) >= most) return Full;
    return std::nullopt;
}
void RequestWatch(SocketCall& call) {
    const auto host = call.data.Get("hostUid", std::uint64_t{0});
    Require(!MatchOf(Rooms(call), call.player.uid), "fights himself");
    if (const auto reason = WhyNot(call, host))
        return call.peer.Emit("watchRequestFailed", {{"reason", ToInt(*reason)}});
    MatchRooms& rooms = Rooms(call);
    const Match* const match = MatchOf(rooms, host);
    const bool isDrafting = match && !HasBegun(*match);
    // A new request replaces the old entry together with its matchKey, so LetWatch sends this
    // viewer the draft again. LetWatch walks over the watchers, so the entry has to be there
    // before it is called.
    rooms.watchers[call.player.uid] = {.host = host};
    rooms.states[call.player.uid] = MultiplayUserState::Watching;
    const MultiplayUserState state = isDrafting ? MultiplayUserState::Matching : ShownStateOf(rooms, host);
    call.peer.Emit("watchMultiplay", {{"hostUid", host},
                                      {"nationName", NationNameOf(call.world.Of(host))},
                                      {"state", ToInt(state)},
                                      {"battleKey", match ? match->key : ""}});
    // Sent after watchMultiplay, and only for a match that hasn't begun; the data of one that has
    // can be fetched through TellBattle.
    if (isDrafting) LetWatch(call, *match);
    TellState(call, host);
}
void LeaveWatch(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    const auto watcher = rooms.watchers.find(call.player.uid);
    // Copied before the erase, which ends the iterator's use. 0 means that he watched nobody: he
    // still gets finishWatch, but there is no host to tell of.
    const std::uint64_t host = watcher == rooms.watchers.end() ? 0 : watcher->second.host;
    rooms.watchers.erase(call.player.uid);
    rooms.states[call.player.uid] = FriendlyRoomOf(rooms, call.player.uid)
                                        ? MultiplayUserState::FriendlyWaiting
                                        : MultiplayUserState::Online;
    call.peer.Emit("finishWatch", {{"reason", ToInt(MultiplayWatchEndReason::UserLeaved)}});
    if (host != 0) TellState(call, host);
}

// The host gets the viewer's uid with the question, to know who asked.
void AskForTurn(SocketCall& call) {
    const auto watcher = Rooms(call).watchers.find(call.player.uid);
    Require(watcher != Rooms(call).watchers.end(), "watches nobody");
    Tell(call, watcher->second.host, "turnInfoRequestedOnWatch", {{"uid", call.player.uid}});
}

void TellWhetherItGoesOn(SocketCall& call) {
    MatchRooms& rooms = Rooms(call);
    const auto watcher = rooms.watchers.find(call.player.uid);
    // Looks for the match whose key was noted for this viewer, not for the host's present one, so
    // a later match of the same host isn't taken for it. A match that is no longer found counts as
    // over.
    const Match* const match =
        watcher == rooms.watchers.end() ? nullptr : rooms.Find(watcher->second.matchKey);
    call.peer.Emit("battleStepOnWatchLoading", {{"isOnBattle", match && !match->isOver}});
}

// Tells those who watch the player that they can listen to the voice chat, or no longer can.
void TellWatchers(SocketCall& call, const char* event) {
    for (const auto& [uid, watcher] : Rooms(call).watchers)
        if (watcher.host == call.player.uid) Tell(call, uid, event, {{"roomHostUid", call.player.uid}});
}
void InviteToVoiceChat(SocketCall& call) { TellWatchers(call, "invitedVoiceChat"); }
void EndVoiceChat(SocketCall& call) { TellWatchers(call, "endedVoiceChat"); }

// Asks a player how far he is, for a viewer.
void AskForStep(SocketCall& call) {
    // The viewer's uid goes along as targetUid, which TellStep expects back with the answer.
    const auto host = call.data.Get("hostUid", std::uint64_t{0});
    if (Rooms(call).Watches(call.player.uid, host))
        Tell(call, host, "stepRequested", {{"targetUid", call.player.uid}});
    else  // the watching has ended while the viewer was away
        call.peer.Emit("finishWatch", {{"reason", ToInt(MultiplayWatchEndReason::UserLeaved)}});
}
void TellStep(SocketCall& call) {
    const auto target = call.data.Get("targetUid", std::uint64_t{0});
    // The target is named by the host's device, so an answer for somebody who doesn't watch him,
    // or no longer does, is dropped.
    if (!Rooms(call).Watches(target, call.player.uid)) return;
    const json::value carried = call.data.Nested("stepInfo");
    const JsonObject info(carried);
    // Only these two values are passed on, with None and 0 when the device left them out. The
    // battle's key comes from the server's own match.
    json::object told{{"step", info.Get("step", ToInt(Multiplay::Step::None))},
                      {"remainingTime", info.Get("remainingTime", 0)}};
    if (const Match* const match = MatchOf(Rooms(call), call.player.uid)) told["battleKey"] = match->key;
    Tell(call, target, "stepResponsed", told);
}

void TellBattle(Call& call) {
    MatchRooms& rooms = RoomsIn(call.world);
    const auto host = call.arguments.Get("hostUid", std::uint64_t{0});
    // Null both when the viewer doesn't watch this host and when the host has no match, so one
    // check refuses both.
    const Match* const match = rooms.Watches(call.player.uid, host) ? MatchOf(rooms, host) : nullptr;
    Require(match, "watch expired");
    // With the key noted, LetWatch doesn't send this match again and TellWhetherItGoesOn can find
    // it. The entry exists, since Watches has just found it.
    rooms.watchers[call.player.uid].matchKey = match->key;
    call.packet["battlePlayData"] = RecordOf(*match);
}

// The last four name a service: GameServer ignores them on connections of another one.
const Hears watching({{"requestWatch", RequestWatch},
                      {"requestTurnInfoOnWatch", AskForTurn},
                      {"checkBattleStepOnWatchLoading", TellWhetherItGoesOn},
                      {"leaveWatch", LeaveWatch},
                      {"inviteToVoiceChat", InviteToVoiceChat, nullptr, nullptr, service},
                      {"endVoiceChat", EndVoiceChat, nullptr, nullptr, service},
                      {"requestStep", AskForStep, nullptr, nullptr, service},
                      {"responseStep", TellStep, nullptr, nullptr, service}});
const Serves battles({{"/multiplay/getBattlePlayDataForWatch", OrSayWhyNot<TellBattle>}});

}  // namespace

bool MatchRooms::Watches(std::uint64_t uid, std::uint64_t host) const {
    const auto watcher = watchers.find(uid);
    return watcher != watchers.end() && watcher->second.host == host;
}
// Only connected watchers count; a watcher who has lost the connection can still come back.
int MatchRooms::CountWatchers(std::uint64_t host) const {
    return static_cast<int>(std::ranges::count_if(watchers, [&](const auto& each) {
        const auto state = states.find(each.first);
        return each.second.host == host && state != states.end() &&
               state->second == MultiplayUserState::Watching;
    }));
}
// Tells a viewer of each match once: the key is noted with the telling, and whoever has it already
// is passed over. So it can be called again whenever another viewer joins during the draft.
void MatchServer::LetWatch(const Line& line, const Match& match) {
    for (auto& [uid, watcher] : Rooms(line).watchers) {
        if (std::ranges::count(match.players, watcher.host, &MatchRooms::Player::uid) == 0 ||
            watcher.matchKey == match.key)
            continue;
        watcher.matchKey = match.key;
        Tell(line, uid, "matchedOnWatch", {{"battlePlayData", RecordOf(match)}});
    }
}
void MatchServer::EndWatches(const Line& line, std::uint64_t host, MultiplayWatchEndReason reason) {
    // The telling happens while entries are being erased, so Tell must not change the watchers.
    std::erase_if(Rooms(line).watchers, [&](const auto& watcher) {
        if (watcher.second.host != host) return false;
        Tell(line, watcher.first, "finishWatch", {{"reason", ToInt(reason)}});
        return true;
    });
}
