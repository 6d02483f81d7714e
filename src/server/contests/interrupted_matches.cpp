// Matches that go on while a player's client is closed: the player can come back into the match, or hears how
// it has ended.
#include "server/contests/matches.h"

using EnumData::MultiplayBattleResult;
using EnumData::MultiplayEarlyRetreatReason;
using Match = MatchRooms::Match;
using Player = MatchRooms::Player;
using Multiplay::Step;
using namespace MatchServer;

namespace {

// The match that the player hasn't closed yet.
Match* Interrupted(World& world, Holder& player) {
    // Record 1 must name a competition; without one, the player has no match to come back to.
    const json::object* const battle = player["_battle"].Find(1);
    if (!battle || NumberOf(*battle, "competition") == 0) return nullptr;
    // Running matches come before finished ones, and the newest first. The first begun match with
    // this player decides, even when the answer is null; older ones aren't considered.
    for (auto* const list : {&RoomsIn(world).matches, &RoomsIn(world).finished})
        for (auto match = list->rbegin(); match != list->rend(); ++match)
            if (IsIn(*match, player.uid) && HasBegun(*match)) {
                const Player& own = PlayerOf(*match, player.uid);
                const bool isVoid = own.result == MultiplayBattleResult::NoGame;
                // A paid match is closed for this player, and a friendly one without a result
                // leaves nothing to tell.
                return own.isPaid || (isVoid && match->isFriendly) ? nullptr : &*match;
            }
    return nullptr;
}
// Nobody goes on with a battle whose end he has seen.
MultiplayBattleResult KnownResultOf(const Line& line, Match& match, std::uint64_t uid) {
    const MultiplayBattleResult result = ResultOf(line, match, uid);
    // While the match has no result for him, the one noted for the player himself counts.
    return result == MultiplayBattleResult::None ? PlayerOf(match, uid).result : result;
}

// Refuses unless the key names the player's interrupted match. It also writes battleResult into
// the packet when the result is known, on which TellRecord relies.
Match& Asked(Call& call) {
    Match* const match = Interrupted(call.world, call.player);
    Require(match && match->key == call.arguments.Get("battleKey", ""), "continue expired");
    const auto result = KnownResultOf({call.world, call.sockets}, *match, call.player.uid);
    Require(result != MultiplayBattleResult::NoGame, "continue expired");
    if (result != MultiplayBattleResult::None) call.packet["battleResult"] = ToInt(result);
    return *match;
}
void TellRecord(Call& call) {
    const Match& match = Asked(call);
    // The record is needed to go on fighting, so it is left out once Asked has put a result into
    // the packet.
    if (!call.packet.contains("battleResult")) call.packet["battlePlayData"] = RecordOf(match);
    call.packet["earlyRetreatPenalty"] = retreatPenalty;
}
void TellRetreatPenalty(Call& call) {
    // From this turn on the packet stays without a reason and a penalty.
    if (PlayerOf(Asked(call), call.player.uid).turn + 1 >= retreatPenaltyTurn) return;
    call.packet["earlyRetreatReason"] = ToInt(MultiplayEarlyRetreatReason::Turn);
    call.packet["earlyRetreatPenalty"] = retreatPenalty;
}

const Serves interrupted({{"/multiplay/getBattlePlayDataForContinue", OrSayWhyNot<TellRecord>},
                          {"/multiplay/getEarlyRetreatPenalty", OrSayWhyNot<TellRetreatPenalty>}});

}  // namespace

void MatchServer::TellInterrupted(const Line& line, Holder& player, json::object& packet) {
    Match* const match = Interrupted(line.world, player);
    if (!match) return;
    packet["continuableCompetitionKey"] = match->key;
    // Sent even when the result is None, which tells the client that the match is still undecided.
    packet["continuableBattleResult"] = ToInt(KnownResultOf(line, *match, player.uid));
}
