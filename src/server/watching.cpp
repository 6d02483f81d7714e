// Those who watch the matches of others: they hear what the players hear, from the battle's beginning on.
#include "server/goods.h"
#include "server/matches.h"

using namespace MatchServer;
using EnumData::MultiplayUserState;
using EnumData::MultiplayWatchEndReason;
using EnumData::MultiplayWatchUnableReason;
using Match = MatchRooms::Match;

namespace {

// Gives the first reason that applies, or nothing when the player may watch. A host without a
// match is no obstacle in itself: the watcher then waits for the next battle.
std::optional<MultiplayWatchUnableReason> WhyNot(SocketCall& call, std::uint64_t host) {
    using enum MultiplayWatchUnableReason;
    constexpr int most = 50;
    MatchRooms& rooms = Rooms(call);
    const auto state = rooms.states.find(host);
    const Match* const match = MatchOf(rooms, host);
    if (host == call.player.uid || state == rooms.states.end() ||
        state->second == MultiplayUserState::Offline)
        return HostDisconnected;
    // Asks contains() first, since [] would add an entry of false and so shut out watchers of a
    // host who has never chosen. No entry means allowed.
    if (rooms.allowWatch.contains(host) && !rooms.allowWatch[host]) return UnabledByHost;
    if (match && match->isFriendly) return HostJoinFriendlyMatch;
    // For those who want one certain battle: if it is over, or the host is already in another, the
    // keys differ.
    if (call.data.Get("willJoinOnBattleOnly", false) &&
        (!match || match->key != call.data.Get("battleKey", "")))
        return HostBattleEnd;
    // With 49 watchers the next one is let in, with 50 he isn't.
    if (std::ranges::count(rooms.watchers, host, [](const auto& each) { return each.second.host; }) >= most)
        return Full;
    return std::nullopt;
}
void RequestWatch(SocketCall& call) {
    const auto host = call.data.Get("hostUid", std::uint64_t{0});
    Require(!MatchOf(Rooms(call), call.player.uid), "fights himself");
    if (const auto reason = WhyNot(call, host))
        return call.peer.Emit("watchRequestFailed", {{"reason", ToInt(*reason)}});
    // Replaces an earlier watch, so a player watches one host at a time. TellBattle later looks
    // for this entry.
    Rooms(call).watchers[call.player.uid] = {.host = host};
    Rooms(call).states[call.player.uid] = MultiplayUserState::Watching;
    call.peer.Emit("watchMultiplay", {{"hostUid", host},
                                      {"nationName", NationNameOf(call.world.Of(host))},
                                      {"state", ToInt(Rooms(call).states[host])}});
}
void LeaveWatch(SocketCall& call) {
    Rooms(call).watchers.erase(call.player.uid);
    Rooms(call).states[call.player.uid] = MultiplayUserState::Online;
    call.peer.Emit("finishWatch", {{"reason", ToInt(MultiplayWatchEndReason::UserLeaved)}});
}

void TellBattle(Call& call) {
    MatchRooms* const rooms = call.world.matches.get();
    const auto host = call.arguments.Get("hostUid", std::uint64_t{0});
    // This comes as a request, not over the socket, so there may be no rooms at all; the order of
    // the conditions keeps a null pointer from being used.
    Require(
        rooms && rooms->watchers.contains(call.player.uid) && rooms->watchers[call.player.uid].host == host,
        "watch expired");
    const Match* const match = MatchOf(*rooms, host);
    Require(match, "watch expired");
    // Notes which match the watcher has been given the record of.
    rooms->watchers[call.player.uid].matchKey = match->key;
    call.packet["battlePlayData"] = RecordOf(*match);
}

const Hears watching({{"requestWatch", RequestWatch}, {"leaveWatch", LeaveWatch}});
const Serves battles({{"/multiplay/getBattlePlayDataForWatch", TellBattle}});

}  // namespace

void MatchServer::EndWatches(SocketCall& call, std::uint64_t host, MultiplayWatchEndReason reason) {
    // Tell runs while the map is being walked, so it must not add or remove watchers.
    std::erase_if(Rooms(call).watchers, [&](const auto& watcher) {
        if (watcher.second.host != host) return false;
        Tell(call, watcher.first, "finishWatch", {{"reason", ToInt(reason)}});
        return true;
    });
}
