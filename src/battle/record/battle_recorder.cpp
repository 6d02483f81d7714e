/*
 * Keeps the battle's history as turns with their actions in order, and cuts a turn into timelines
 * for undo. OnBattleStart prepares the history, Record appends to the last turn, a change to IDLE
 * puts a marker there, and OnFinishTurn opens the next turn. Turns and history are stored as a
 * count followed by the elements, so the reading constructors and Write must stay in step.
 */
#include "battle/record/battle_recorder.h"

#include "battle/record/battle_save.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"

namespace BattleRecorder {

TimelineMarker::TimelineMarker() : m_eventMenuOn(runningScript.isMenuOn) {}

UnitActionComplete::UnitActionComplete(const UnitData& unit)
    : m_unitObj(&unit), m_actionCompleted(unit.isCompleteAction()) {}
void UnitActionComplete::_Apply() {
    // _Revert puts this value back, so it must be read before SetCompleteAction overwrites it.
    m_wasDone = m_unitObj->isCompleteAction();
    m_unitObj->SetCompleteAction(m_actionCompleted, EnumData::UnitActionChangeReason::revert);
    if (!m_actionCompleted) m_unitObj->SetCompleteMove(false);  // whoever can act again can also move again
}
void UnitActionComplete::_Revert() {
    m_unitObj->SetCompleteAction(m_wasDone, EnumData::UnitActionChangeReason::revert);
}

// ---- Turns

template <class T>
static T* As(const std::shared_ptr<Action>& action) {
    return dynamic_cast<T*>(action.get());
}

// A marker opens a timeline and a completion closes it. A newer marker replaces one that is still
// open, and a completion without one gets a null marker. Marker A, completion 1, completion 2,
// marker B give {A, 1}, {null, 2}, {B, null}. The pointers belong to the turn's actions and are
// valid only while those live.
std::vector<Turn::Timeline> Turn::GetTimelines() const {
    std::vector<Timeline> timelines;
    Timeline open;
    for (const auto& action : actions) {
        if (auto* const marker = As<TimelineMarker>(action)) open.marker = marker;
        if (auto* const completion = As<UnitActionComplete>(action)) {
            timelines.push_back({open.marker, completion});
            open = {};
        }
    }
    if (open.marker) timelines.push_back(open);
    return timelines;
}
bool Turn::CanRevert() const { return std::ranges::any_of(actions, As<UnitActionComplete>); }

Turn::Turn(OptimizedBinaryReader& reader) {
    // emplace_back returns the new element, so a null action stops the reading here, before Write
    // could dereference it.
    for (int rest = reader.ReadInt32(); rest > 0; --rest)
        if (!actions.emplace_back(reader.Read<Action>())) throw RecordError("Action is null!");
}
void Turn::Write(OptimizedBinaryWriter& writer) const {
    writer.Write(static_cast<std::int32_t>(actions.size()));
    for (const auto& action : actions) writer.Write(*action);
}

void History::Reset() {
    turns.clear();
    turns.push_back(std::make_unique<Turn>());
}
History::History(OptimizedBinaryReader& reader) {
    for (int rest = reader.ReadInt32(); rest > 0; --rest)
        if (!turns.emplace_back(reader.Read<Turn>())) throw RecordError("Turn is null!");
}
void History::Write(OptimizedBinaryWriter& writer) const {
    writer.Write(static_cast<std::int32_t>(turns.size()));
    for (const auto& turn : turns) writer.Write(*turn);
}

namespace Manager {

History history;
static ControlStatus prevStatus = ControlStatus::IDLE;

// ---- The course of the battle

void OnBattleStart() {
    if (!TheBattle().isLoadedBattle) history.Reset();
    prevStatus = ControlStatus::IDLE;
    // A loaded battle has its header on the device already. For a new one this is false, which
    // makes the first Save write the header.
    isHeaderWritten = TheBattle().isLoadedBattle;
}
void Delete() { history = {}; }

static void PlaceMarker(Turn& turn) {
    // When nothing was recorded since the last marker, coming back to IDLE adds no second one and
    // saves nothing.
    if (!turn.actions.empty() && As<TimelineMarker>(turn.actions.back())) return;
    turn.actions.push_back(std::make_shared<TimelineMarker>());
    // Whoever leaves a battle in its opening begins anew: the missions of its start are still to be judged.
    if (TheBattle().isBattleSave() && runningBattle.isBattleStart && !runningBattle.isEndBattle) Save(true);
}

void OnControlFlowStatusChange(ControlStatus status) {
    if (std::exchange(prevStatus, status) == status) return;
    if (Turn* const turn = history.curTurn(); turn && status == ControlStatus::IDLE) PlaceMarker(*turn);
    if (status == ControlStatus::TURN_START && !TheBattle().isBattleSave()) DeleteSaveFile();
}

void OnUnitActionComplete(const UnitData& unit) {
    if (unit.unitSide() == Zorvik::UnitSide::OWN) Record(std::make_shared<UnitActionComplete>(unit));
}
void OnFinishTurn() { history.turns.push_back(std::make_unique<Turn>()); }

// ---- Recording

void Record(std::shared_ptr<Action> action) {
    // Delete and Replay leave the history without turns; curTurn is then null and the action is
    // dropped.
    if (Turn* const turn = history.curTurn(); turn && action->NeedToRecord())
        turn->actions.push_back(std::move(action));
}

// ---- The turn that is going on

Action* GetLastAction() {
    const Turn* const turn = history.curTurn();
    return turn && !turn->actions.empty() ? turn->actions.back().get() : nullptr;
}
std::vector<Turn::Timeline> GetTimelines() {
    const Turn* const turn = history.curTurn();
    return turn ? turn->GetTimelines() : std::vector<Turn::Timeline>();
}
std::optional<Turn::Timeline> GetTimeline(int sequence) {
    for (const Turn::Timeline& timeline : GetTimelines())
        if (timeline.marker && timeline.marker->sequence == sequence) return timeline;
    return std::nullopt;
}
bool CanRevertHand() {
    return std::ranges::any_of(GetTimelines(), [](const Turn::Timeline& hand) {
        return hand.marker && hand.completion;  // units that are kept from acting have no marker between them
    });
}
bool CanRevertTurn() {
    // The check for turns must come first, since end() - 1 is invalid on an empty vector. The
    // current turn is left out: of three turns the first two count, and with a single turn the
    // answer is false.
    return !history.turns.empty() &&
           std::any_of(history.turns.begin(), history.turns.end() - 1, std::mem_fn(&Turn::CanRevert));
}

}  // namespace Manager
}  // namespace BattleRecorder
