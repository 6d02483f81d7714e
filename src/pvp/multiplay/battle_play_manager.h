// Carries out what the players of a match have decided: each order goes to the match's server first, and
// happens on every client when it comes back, in the same turn, in the same order and with the same chance.
//
// All see which unit a player selects, and where it aims. What is chosen from lists, a skill or an item,
// stays on the own client until it is an order.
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

    bool IsWaitingForOrder() const;  // nothing is under way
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

    // ---- What comes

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
    DateTime GetExpireTime() const;  // of the turn
    // The opponent still has so many seconds by the server's clock, and can't be skipped before.
    void LeaveTimeToOpponent(double seconds);
    void ResetUnitTurnTime(std::uint64_t uid, bool resetToMax);  // somebody who did nothing for long is back
    void ChangeTurnTime(std::vector<int> times);

    // ---- Whom a player has sent

    std::shared_ptr<UserUnit> GetHero(Zorvik::UnitSide side, std::uint64_t srl) const override;
    // Who begins at a place of the camp's formation.
    std::shared_ptr<UserUnit> GetHeroAt(EnumData::CampLocation camp, int formationIndex) const;
    Zorvik::UnitSide SideOf(EnumData::CampLocation camp) const;
    std::vector<int> GetUnitOrder(std::uint64_t uid) const override;

private:
    bool Send(BattlePlay::BattleControl control);
    void AppendWaiting();
    void AskAfterSilence();
    void EmitBattleState(bool timeOver);  // so that both are compared
    void CheckTime() { EmitBattleState(true); }
    engine::Routine KeepTrySkipTurn();
    enum class Due { Now, Later, Never };
    Due WhenDue(const BattlePlay::BattleControl& control) const;
    void Apply(const BattlePlay::BattleControl& control);
    const char* CarryOut(const BattlePlay::BattleControl& control);  // or why not
    void FinishCatchingUp(bool isStuck = false);

    std::map<int, BattlePlay::BattleControl> m_waitingControls;  // came too early, by their place
    engine::RoutineHandle m_order;                               // which is being carried out
    engine::RoutineHandle m_skipping;
    double m_stuckSince = 0, m_heardAt = 0;
};
