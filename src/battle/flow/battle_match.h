// The match that a battle belongs to. Two clients compute the same battle from what both players decide, so
// every decision goes to the match's server first, and happens when it comes back. All that the battle asks
// of the match, and tells it, is here; pvp/multiplay fills it in.
#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "core/battle/running_battle.h"
#include "core/int_vector2.h"
#include "engine/objects/routine.h"

struct Order;
class UnitData;
class UserUnit;

class BattleMatch {
public:
    static BattleMatch* Current();  // none in battles that belong to no match
    static bool FillIn(BattleMatch& (*find)()) {
        ms_find = find;
        return true;
    }

    // ---- Decisions. False: nothing can be sent now, since a decision or an action is under way

    virtual bool IsDeciding() const = 0;  // a decision is on its way to the server
    virtual bool CanOrder() const = 0;    // the player has the turn and can give orders
    virtual bool Give(const Order& order) = 0;
    // Repeats the computer's order until it has been taken, the turn is over, or the player leads again.
    virtual engine::Routine Insist(Order order) = 0;
    virtual bool SkipTurn(UnitData& unit) = 0;
    // Both players see which unit is selected, where it goes, and that it begins to aim its attack.
    virtual bool Select(UnitData& unit) = 0;
    virtual bool TapTile(UnitData& unit, IntVector2 gridPos) = 0;
    virtual bool BeginAttack(UnitData& unit, ControlStatus status) = 0;
    // Takes back the last choice. One that the others have seen is taken back on all clients.
    virtual void CancelAction(std::optional<IntVector2> tapped = {}) = 0;
    virtual void Leave() = 0;  // gives up a battle that still goes on; a watcher only leaves

    // ---- The match's course

    // this player fights now: the match isn't watched, seen again or caught up with
    virtual bool IsFought() const = 0;
    // Called once the battle stands: waits until all players are there, or goes through what has happened so
    // far.
    virtual engine::Routine WaitForMatch() = 0;
    virtual void OnTurnStart() = 0;
    virtual void OnFallenInTurn(UnitData& unit) = 0;  // nobody orders the fallen unit any more
    virtual void OnTimeOver() = 0;
    virtual void OnTurnEnd() = 0;
    virtual void UpdateLastControlTurns(UnitData& unit) = 0;  // unit: the one whose turn begins
    // Sets the battle's random list back to where the last action of a player left it.
    virtual void ResetRandomIndex() = 0;
    // Seconds for a player's unit turn; none as long as the match hasn't told them.
    virtual std::optional<int> GetTurnTime(std::uint64_t uid, int unitTurn) const = 0;

    // ---- The units that players have sent

    virtual std::shared_ptr<UserUnit> GetHero(Zorvik::UnitSide side, std::uint64_t srl) const = 0;
    virtual std::vector<int> GetUnitOrder(std::uint64_t uid) const = 0;

protected:
    ~BattleMatch() = default;

private:
    static inline BattleMatch& (*ms_find)() = nullptr;
};
