// Carries out what the players of a match have decided, in the same order and with the same chance on each client.
#pragma once

#include <optional>
#include <vector>

#include "core/singleton.h"
#include "engine/log.h"

class UnitData;
namespace nAI {
struct Action;
}

class BattlePlayManager : public Singleton<BattlePlayManager> {
public:
    // Where the last thing that a player has done left the battle's random list.
    int GetLastRandomIndex() const;

    bool IsOpponentWaitedFor() const { return NOT_BUILT("real-time matches"); }
    void EmitTurnStart() { NOT_BUILT("real-time matches"); }
    void EmitBattleState(bool /*timeOver*/) { NOT_BUILT("real-time matches"); }
    void EmitCompleteAction(UnitData&) const { NOT_BUILT("real-time matches"); }
    void EmitControl(const nAI::Action&) { NOT_BUILT("real-time matches"); }  // what the computer wants to do
    // False when it can't be sent now. The opponent's client, and this one, do so when the server says it.
    bool EmitSkipTurn(UnitData&) { return NOT_BUILT("real-time matches"); }

    // ---- How long players have for a unit's turn

    void UpdateLastControlTurns(UnitData& unit);  // whose turn begins
    // Seconds for somebody's turn. None as long as no match tells it.
    std::optional<int> GetTurnTime(std::uint64_t uid, int unitTurn) const;

    // ---- Whom a player has sent

    std::vector<int> GetUnitOrder(std::uint64_t uid) const;
    bool IsInQueue(std::uint64_t uid, int unitId) const;
    bool IsResting(const UnitData& unit) const;
    void UnitTag(const UnitData& /*unit*/, const UnitData& /*replacement*/) {
        NOT_BUILT("units that take each other's place in a match");
    }
};
