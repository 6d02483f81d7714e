// Carries out the orders of a match's players: each order goes to the match's server first, and happens on
// every client when it comes back, in the same turn, in the same order and with the same random numbers.
//
// All clients see which unit a player selects, and where it aims. The choice of a skill or an item from a
// list stays on the own client until it is an order.
#pragma once

#include <map>
#include <optional>
#include <vector>

#include "battle/flow/battle_match.h"
#include "core/json.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"
#include "pvp/multiplay/battle_control.h"

class SpellAim;

class BattlePlayManager : public Singleton<BattlePlayManager>, public BattleMatch {
public:
    using ControlType = BattlePlay::ControlType;

    void OnUpdate() override;
    void OnDestroyed() override;

    // ---- Orders

    bool IsWaitingForOrder() const;  // no action is under way
    bool IsDeciding() const override;
    bool CanOrder() const override;
    struct Details {
        UnitData& unit;
        UnitData* target = nullptr;
        std::optional<IntVector2> gridPos = {};
        int skillId = 0, itemId = 0;
    };
    bool EmitControl(ControlType type, const Details& details);
    bool EmitUserSpell(const SpellAim& aim);
    bool Give(const Order& order) override;
    engine::Routine Insist(Order order) override;
    bool SkipTurn(UnitData& unit) override { return EmitControl(ControlType::SkipTurn, {unit}); }
    bool Select(UnitData& unit) override { return EmitControl(ControlType::SelectUnit, {unit}); }
    bool TapTile(UnitData& unit, IntVector2 gridPos) override;
    bool BeginAttack(UnitData& unit, ControlStatus status) override;
    void CancelAction(std::optional<IntVector2> tapped = {}) override;
    void Leave() override;

    // ---- Controls from the server

    void AddControl(BattlePlay::BattleControl control);
    void AddMissedControls(const json::array& controls);
    void InitControls() { m_waitingControls.clear(); }

    // ---- Turns

    bool IsFought() const override;
    engine::Routine WaitForMatch() override;
    void OnTurnStart() override;
    void OnFallenInTurn(UnitData& unit) override;
    void OnTimeOver() override;
    void OnTurnEnd() override { EmitBattleState(false); }
    void UpdateLastControlTurns(UnitData& unit) override;
    void ResetRandomIndex() override;
    std::optional<int> GetTurnTime(std::uint64_t uid, int unitTurn) const override;
    DateTime GetExpireTime() const;  // end of the current turn
    // The server takes no order for so many seconds: the opponent's turn isn't over, or the opponent's client
    // hasn't come to the player's.
    void WaitForOpponent(double seconds);
    // Restores the time of a player who acts again.
    void ResetUnitTurnTime(std::uint64_t uid, bool resetToMax);
    void ChangeTurnTime(std::vector<int> times);

    // ---- The players' heroes

    std::shared_ptr<UserUnit> GetHero(Zorvik::UnitSide side, std::uint64_t srl) const override;
    // The hero that begins at a place of the camp's formation.
    std::shared_ptr<UserUnit> GetHeroAt(EnumData::CampLocation camp, int formationIndex) const;
    Zorvik::UnitSide SideOf(EnumData::CampLocation camp) const;
    std::vector<int> GetUnitOrder(std::uint64_t uid) const override;

private:
    bool Send(BattlePlay::BattleControl control);
    engine::Routine PassTurn(UnitData& unit);  // until the server has taken the order
    void AppendWaiting();
    void AskAfterSilence();
    // Reports the battle's state, which the server compares with the opponent's.
    void EmitBattleState(bool timeOver);
    void CheckTime() { EmitBattleState(true); }
    engine::Routine KeepTrySkipTurn();
    enum class Due { Now, Later, Never };
    Due WhenDue(const BattlePlay::BattleControl& control) const;
    void Apply(const BattlePlay::BattleControl& control);
    const char* CarryOut(const BattlePlay::BattleControl& control);  // null, or why the control has no effect
    void FinishCatchingUp(bool isStuck = false);

    // Controls that came too early, by their place in the order.
    std::map<int, BattlePlay::BattleControl> m_waitingControls;
    engine::RoutineHandle m_order;  // the order that is being carried out
    engine::RoutineHandle m_skipping;
    double m_stuckSince = 0, m_heardAt = 0;
};
