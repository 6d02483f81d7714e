// The order of battles in which units take turns one by one: a unit of the player's party and one of the
// opponent's form a pair, and the quicker one goes first. Stats change all the time, so a pair is sorted when
// it is reached.
//
// UnitTurnOrder knows whose turn it is and who comes next; ControlFlow begins and ends the turns.
#pragma once

#include <span>
#include <vector>

#include "core/enum.h"
#include "core/enums/sides.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class UnitData;
class UserUnit;

class UnitTurnOrder : public SceneSingleton<UnitTurnOrder> {
public:
    using UnitSide = Zorvik::UnitSide;
    using Units = std::vector<UnitData*>;

    // ---- The order

    Units unitTurnOrder;  // the units of a smaller party come several times; empty when sides take turns
    void InitUnitTurn();
    void InvalidateUnitTurnOrder() { ++m_version; }
    void FollowStats();  // each change of a unit's stats invalidates the order from now on
    void UpdateUnitTurnOrder(bool sortAgi);  // does nothing unless the order was invalidated
    engine::Event<> OnUpdatedUnitTurnOrder;

    static Units BuildUnitTurnOrderOneByOne(const Units& own, const Units& opponents);
    static void SortUnitTurnOrderOneByOne(Units& order, bool sortAgi);
    static void SortUnitByAgi(Units& units);
    static void SortUnitOrder(Units& units, std::span<const int> unitIds);

    // ---- Whose turn it is

    UnitData* unitTurnOwner() const;
    void SetCurrentUnitIdx(int idx);
    // true also for the unit in turn, and for all units when sides take turns
    bool StillHasItsTurn(const UnitData& unit) const;
    int currentUnitTurn() const;  // how many unit turns the battle has seen
    // counted from the battle's start; players of a match name unit turns by this number
    int currentUnitTurnIdx = -1;

    // ---- Passing the turn on, called by ControlFlow

    void OnUnitTurnComplete(UnitData& unit);
    engine::Event<> OnUnitTurnCompleted;
    // Gives the turn to the next unit that can act, if need be in a new turn of the battle, and answers its
    // side; NUM: nobody is there. NextUnit(false) leaves the turn to the unit that has it.
    UnitSide NextUnit(bool frontCheck);
    engine::Event<> OnUnitTagCompleted;  // waiting units have taken the place of others
    // The unit in turn may have changed places with the other of its pair since it got the turn.
    void RefreshAtTurnStart();
    // Gives the turn to the next unit when an event has killed the one whose turn begins; false otherwise.
    bool RepairUnitInTurn();

    // ---- How units take turns in the next match; the device keeps it

    CLASS_ENUM(TurnType, BySide, OneByOne)
    static inline TurnType PvpTurnType = TurnType::BySide;
    static void LoadLastTurnType();
    static void SaveTurnTypeTo(TurnType type);

private:
    bool GoToNextUnit();
    void NoteControlTurn() const;
    void SkipUnitsThatCantAct();
    void ReadSpeeds() const;
    void FinishTurnCycle();
    void ChangeUnitInTurn(const UnitData* from, const UnitData* to);
    void DescribeUnitInTurn();
    bool SetUnitTag();
    bool SetDeadTag();
    void ReplaceInOrder(UnitData& unit, UnitData& replacement);
    void OnChangedUnitStat(UserUnit&) { InvalidateUnitTurnOrder(); }

    Units m_ownOrder, m_opponentOrder;
    int m_version = 0, m_sortedVersion = -1;
    bool m_hasPairChanged = false;  // another pair of units acts now
};

inline UnitTurnOrder& UnitTurns() { return UnitTurnOrder::instance(); }
