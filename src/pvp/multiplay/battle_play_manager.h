// Carries out what the players of a match have decided: each order goes to the match's server first, and
// happens on every client when it comes back, in the same turn, in the same order and with the same chance.
//
// All see which unit a player selects, and where it aims. What is chosen from lists, a skill or an item,
// stays on the own client until it is an order.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "core/enums/units.h"
#include "core/int_vector2.h"
#include "core/json.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"
#include "pvp/multiplay/battle_control.h"

class SpellAim;
struct Order;
class UnitData;
class UserUnit;

class BattlePlayManager : public Singleton<BattlePlayManager> {
public:
    using ControlType = BattlePlay::ControlType;

    void OnUpdate() override;
    void OnDestroyed() override;

    // The battle stands: waits until everybody is there, or goes through what has happened so far.
    engine::Routine WaitForMatch();

    // ---- Orders. False when nothing can be sent now: something is on its way, or under way.

    bool IsWaitingForOrder() const;  // nothing is under way
    bool CanOrder() const;           // the player, whose turn it is
    struct Details {
        UnitData& unit;
        UnitData* target = nullptr;
        std::optional<IntVector2> gridPos = {};
        int skillId = 0, itemId = 0;
    };
    bool EmitControl(ControlType type, const Details& details);
    bool EmitOrder(const Order& order);  // the player's, or the computer's
    bool EmitUserSpell(const SpellAim& aim);
    bool EmitCompleteAction(UnitData& unit) { return EmitControl(ControlType::CompleteAction, {unit}); }
    bool EmitSkipTurn(UnitData& unit) { return EmitControl(ControlType::SkipTurn, {unit}); }
    // For the computer, which doesn't ask twice: until one has been taken, the turn is over, or the player
    // leads again.
    engine::Routine Insist(engine::Callback<bool()> emit);
    // Takes back the last choice. One that the others have seen is taken back on all clients.
    void CancelAction(std::optional<IntVector2> tapped = {});

    // ---- What comes

    void AddControl(BattlePlay::BattleControl control);
    void AddMissedControls(const json::array& controls);
    void InitControls() { m_waitingControls.clear(); }

    // ---- Turns

    bool IsOpponentWaitedFor() const;  // whose client hasn't begun the turn yet
    void EmitTurnStart();
    void EmitBattleState(bool timeOver);  // so that both are compared
    // Where the last thing that a player has done left the battle's random list.
    int GetLastRandomIndex() const;
    void UpdateLastControlTurns(UnitData& unit);  // whose turn begins
    DateTime GetExpireTime() const;               // of the turn
    // Seconds for somebody's turn. None as long as no match tells it.
    std::optional<int> GetTurnTime(std::uint64_t uid, int unitTurn) const;
    void ResetUnitTurnTime(std::uint64_t uid, bool resetToMax);  // somebody who did nothing for long is back
    void ChangeTurnTime(std::vector<int> times);

    // ---- Whom a player has sent

    std::shared_ptr<UserUnit> GetHero(Zorvik::UnitSide side, std::uint64_t srl) const;
    // Who begins at a place of the camp's formation.
    std::shared_ptr<UserUnit> GetHeroAt(EnumData::CampLocation camp, int formationIndex) const;
    Zorvik::UnitSide SideOf(EnumData::CampLocation camp) const;
    std::vector<int> GetUnitOrder(std::uint64_t uid) const;
    bool IsInQueue(std::uint64_t uid, int unitId) const;
    bool IsResting(const UnitData& unit) const;
    void UnitTag(const UnitData& unit, const UnitData& replacement);  // who has come for whom in a brawl

private:
    bool Send(BattlePlay::BattleControl control);
    void AppendWaiting();
    void AskAfterSilence();
    void CheckTime() { EmitBattleState(true); }
    enum class Due { Now, Later, Never };
    Due WhenDue(const BattlePlay::BattleControl& control) const;
    void Apply(const BattlePlay::BattleControl& control);
    const char* CarryOut(const BattlePlay::BattleControl& control);  // or why not
    void FinishCatchingUp(bool isStuck = false);

    std::map<int, BattlePlay::BattleControl> m_waitingControls;  // came too early, by their place
    engine::RoutineHandle m_order;                               // which is being carried out
    double m_stuckSince = 0, m_heardAt = 0;
};
