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
    const json::object* const battle = player["_battle"].Find(1);
    if (!battle || NumberOf(*battle, "competition") == 0) return nullptr;
    for (auto* const list : {&RoomsIn(world).matches, &RoomsIn(world).finished})
        for (auto match = list->rbegin(); match != list->rend(); ++match)
            if (IsIn(*match, player.uid) && match->players[0].step >= Step::Battle) {
                const Player& own = PlayerOf(*match, player.uid);
                return own.isPaid || own.result == MultiplayBattleResult::NoGame ? nullptr : &*match;
            }
    return nullptr;
}
int ResultOf(Match& match, std::uint64_t uid) {
    using enum MultiplayBattleResult;
    if (!match.isOver) return ToInt(None);
    const Player &own = PlayerOf(match, uid), &other = OtherOf(match, uid);
    const bool isWin = own.result == Win || (own.result == None && other.result == Lose);
    return ToInt(isWin ? Win : Lose);
}

Match& Asked(Call& call) {
    Match* const match = Interrupted(call.world, call.player);
    Require(match && match->key == call.arguments.Get("battleKey", ""), "continue expired");
    if (match->isOver) call.packet["battleResult"] = ResultOf(*match, call.player.uid);
    return *match;
}
void TellRecord(Call& call) {
    const Match& match = Asked(call);
    if (!match.isOver) call.packet["battlePlayData"] = RecordOf(match);
    call.packet["earlyRetreatPenalty"] = retreatPenalty;
}
void TellRetreatPenalty(Call& call) {
    if (PlayerOf(Asked(call), call.player.uid).turn + 1 >= retreatPenaltyTurn) return;
    call.packet["earlyRetreatReason"] = ToInt(MultiplayEarlyRetreatReason::Turn);
    call.packet["earlyRetreatPenalty"] = retreatPenalty;
}

const Serves interrupted({{"/multiplay/getBattlePlayDataForContinue", OrSayWhyNot<TellRecord>},
                          {"/multiplay/getEarlyRetreatPenalty", OrSayWhyNot<TellRetreatPenalty>}});

}  // namespace

void MatchServer::TellInterrupted(World& world, Holder& player, json::object& packet) {
    Match* const match = Interrupted(world, player);
    if (!match) return;
    packet["continuableCompetitionKey"] = match->key;
    packet["continuableBattleResult"] = ResultOf(*match, player.uid);
}
