// Keeps what a battle did, turn by turn, so that it can be undone (undo.h), and gone on with after the client
// was left (battle_save.h).
//
// Code that changes the battle applies the change first and then hands it to Record. What happens to units
// besides effects has operations of its own in unit_records.h.
#pragma once

#include "battle/record/history_element.h"
#include "core/battle/running_battle.h"
#include "engine/objects/callback.h"

namespace BattleRecorder {

// A mark in the history where an undo can stop.
class TimelineMarker final : public Action {
public:
    TimelineMarker();
    RECORD(TimelineMarker, 4, m_eventMenuOn)
    bool NeedToRecord() const override { return true; }

private:
    bool m_eventMenuOn = false;
};

// One of the player's own units has acted, or has done a part of what it can do in its turn.
class UnitActionComplete final : public Action {
public:
    explicit UnitActionComplete(const UnitData& unit);
    RECORD(UnitActionComplete, 5, m_unitObj, m_actionCompleted)
    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;
    UnitData* GetActor() const { return m_unitObj.unitData(); }
    bool isDone() const { return m_actionCompleted; }  // the unit has done all that it can

private:
    UnitObject m_unitObj;
    bool m_actionCompleted = false;
    bool m_wasDone = false;  // before: a unit that is kept from acting can be told so twice
};

struct Turn final : IWritable {
    Turn() = default;
    explicit Turn(OptimizedBinaryReader& reader);
    RECORD_KEY(Turn, 3)
    void Write(OptimizedBinaryWriter& writer) const override;

    std::vector<std::shared_ptr<Action>> actions;  // in the order in which they happened

    // An action of the player, and the point from which it was begun. The last one of a turn may be open.
    struct Timeline {
        TimelineMarker* marker = nullptr;
        UnitActionComplete* completion = nullptr;
    };
    std::vector<Timeline> GetTimelines() const;
    bool CanRevert() const;  // whether one of the player's units has acted
};

struct History final : IWritable {
    History() = default;
    explicit History(OptimizedBinaryReader& reader);
    RECORD_KEY(History, 2)
    void Write(OptimizedBinaryWriter& writer) const override;

    std::vector<std::unique_ptr<Turn>> turns;  // the last turn is going on
    Turn* curTurn() const { return turns.empty() ? nullptr : turns.back().get(); }
    void Reset();  // leaves only a first turn in which nothing has happened
};

namespace Manager {

extern History history;

// ---- The course of the battle, told by ControlFlow

void OnBattleStart();  // a loaded battle keeps the history that it brings
void OnControlFlowStatusChange(ControlStatus status);
void OnUnitActionComplete(const UnitData& unit);
void OnFinishTurn();
void Delete();  // the battle is over: nothing is kept until the next one starts

// ---- Recording

// Called after the action was applied. The action is kept when it is worth it, and when a turn is going on.
void Record(std::shared_ptr<Action> action);

// ---- The turn that is going on

Action* GetLastAction();
std::vector<Turn::Timeline> GetTimelines();
std::optional<Turn::Timeline> GetTimeline(int sequence);  // sequence: that of the timeline's marker
bool CanRevertHand();
bool CanRevertTurn();  // whether the player has acted in an earlier turn

// Raised when undo has moved the battle to another point of the turn, or to the turn before.
inline engine::Event<> OnTimelineChange;

// While a Replay lives, the history is being undone or done again, and nothing is recorded. The history has
// the consequences of its actions, too, so code that would cause one checks isGoingOn first.
struct Replay {
    Replay() : history(std::exchange(Manager::history, {})) { isGoingOn = true; }
    ~Replay() {
        Manager::history = std::move(history);
        isGoingOn = false;
    }
    Replay(const Replay&) = delete;
    History history;
    static inline bool isGoingOn = false;
};

}  // namespace Manager
}  // namespace BattleRecorder
