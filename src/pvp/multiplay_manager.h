// The session of a real-time match with its server.
#pragma once

#include "core/enums/modes.h"
#include "core/singleton.h"
#include "engine/callback.h"
#include "engine/log.h"

class UnitData;
namespace nAI {
struct Action;
}

class MultiplayManager : public Singleton<MultiplayManager> {
public:
    static inline engine::Event<> OnMultiplayModeChanged;  // another kind of match, or against a friend
    bool isConnected() const { return NOT_BUILT("real-time matches"); }
    void DisconnectByQuit() { NOT_BUILT("real-time matches"); }  // tells that the player has given up
    void Disconnect() { NOT_BUILT("real-time matches"); }

    // Somebody of the match has come or gone.
    engine::Event<std::uint64_t, EnumData::MultiplayUserState> OnMultiplayUserStateChanged;
    // Where the last thing that a player has done left the battle's random list.
    int GetLastRandomIndex() const { return NOT_BUILT("real-time matches"); }

    // ---- While the battle goes on

    bool isMyActiveBattle() const { return NOT_BUILT("real-time matches"); }
    bool isOpponentOnBattle() const { return NOT_BUILT("real-time matches"); }
    bool IsOpponentWaitedFor() const { return NOT_BUILT("real-time matches"); }
    void EmitTurnStart() { NOT_BUILT("real-time matches"); }
    void EmitBattleState(bool /*timeOver*/) { NOT_BUILT("real-time matches"); }
    void EmitCompleteAction(UnitData&) const { NOT_BUILT("real-time matches"); }
    void EmitControl(const nAI::Action&) { NOT_BUILT("real-time matches"); }  // what the computer wants to do
    // False when it can't be sent now. The opponent's client, and this one, do so when the server says it.
    bool EmitSkipTurn(UnitData&) { return NOT_BUILT("real-time matches"); }
    void UpdateLastControlTurns(UnitData&) { NOT_BUILT("how long players of a match do nothing"); }
    // Seconds that somebody has for a unit's turn who has done nothing for so many.
    std::optional<int> GetTurnTime(std::uint64_t /*uid*/, int /*unitTurn*/) const {
        NOT_BUILT("how long players of a match do nothing");
        return std::nullopt;
    }

    // ---- Whom a player has sent

    // The opponent has taken the hero out of the match.
    bool IsBannedUnit(std::uint64_t /*uid*/, int /*unitId*/) const { return NOT_BUILT("real-time matches"); }
    std::vector<int> GetUnitOrder(std::uint64_t /*uid*/) const { return NOT_BUILT("real-time matches"); }
    bool IsInQueue(std::uint64_t /*uid*/, int /*unitId*/) const { return NOT_BUILT("real-time matches"); }
    bool IsResting(const UnitData&) const { return NOT_BUILT("real-time matches"); }
    void UnitTag(const UnitData& /*unit*/, const UnitData& /*replacement*/) {
        NOT_BUILT("real-time matches");
    }
};
