/*
 * Moves an object on the battlefield from state to state and keeps the ground, its unit and its
 * figure in step. Changes come from event scripts through ChangeStatusByEvent, or from watchers
 * that compare HP, turns or weather with the conditions in property. Both lead to Enter, which
 * walks a chain of states and applies the tile, unit and figure changes of each. A recorded change
 * becomes a BattleMapObjectStatus, whose undo goes through ChangeStatusByEvent. Start has to run
 * first, as it enters the first state and sets up the watchers.
 */
#include "battle/field/battle_map_object.h"

#include "battle/field/battle_weather.h"
#include "battle/field/ignition.h"
#include "battle/field/map_object_figure.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "battle/units/troop_man.h"
#include "core/texts/format.h"
#include "data/tables/map_objects.h"

using EnumData::UnitResType;
using Result = BattleMapObject::ChangeResult;

namespace {

// Used when an object has neither its wanted state nor the spawn state, and when a script brings
// it back with an unknown one.
constexpr int firstStatusId = 1;

// One change of an object's state. It keeps the object's id and tile and looks the object up each
// time; if none is found, nothing happens.
class BattleMapObjectStatus final : public BattleRecorder::Action {
public:
    BattleMapObjectStatus(const BattleMapObject& object, int prevStatusId, int statusId)
        : m_mapObjectId(object.mapObjectId()),
          m_gridPos(object.pivotPos()),
          m_statusId(statusId),
          m_prevStatusId(prevStatusId) {}
    RECORD(BattleMapObjectStatus, 46, m_mapObjectId, m_gridPos, m_statusId)

    bool NeedToRecord() const override { return true; }
    void _Apply() override {
        // Overwrites the state given to the constructor, so that undo returns to what the object
        // had just before this call.
        if (BattleMapObject* const object = Find()) m_prevStatusId = object->ChangeStatusByEvent(m_statusId);
    }
    void _Revert() override {
        if (BattleMapObject* const object = Find()) object->ChangeStatusByEvent(m_prevStatusId);
    }

private:
    BattleMapObject* Find() const {
        return GeoMan::instance().GetMapObjectByGridPos(m_mapObjectId, m_gridPos);
    }

    int m_mapObjectId = 0;
    IntVector2 m_gridPos;
    int m_statusId = 0;
    int m_prevStatusId = 0;  // known once the change was applied
};

// Both directions hand over what stands on the unit's tile at that moment, so they need the unit
// to be on the tile where it made the capture.
class CaptureRecord final : public BattleRecorder::Action {
public:
    CaptureRecord(const UnitData& unit, Zorvik::UnitSide prevSide) : m_unitObj(&unit), m_prevSide(prevSide) {}
    RECORD(CaptureRecord, 43, m_unitObj, m_prevSide)

    bool NeedToRecord() const override { return true; }
    void _Apply() override {
        if (const UnitData* const unit = m_unitObj.unitData()) Give(*unit, unit->unitSide());
    }
    void _Revert() override {
        if (const UnitData* const unit = m_unitObj.unitData()) Give(*unit, m_prevSide);
    }

private:
    static void Give(const UnitData& unit, Zorvik::UnitSide side) {
        GeoMan::instance().CaptureMapObjects(unit.gridPos(), side);
    }

    BattleRecorder::UnitObject m_unitObj;
    Zorvik::UnitSide m_prevSide{};
};

}  // namespace

void BattleMapObject::CaptureBattleMapObjects(const UnitData& unit) {
    const UnitSide before = GeoMan::instance().CaptureMapObjects(unit.gridPos(), unit.unitSide());
    if (before != unit.unitSide())
        BattleRecorder::Manager::Record(std::make_shared<CaptureRecord>(unit, before));
}

// There must be at least one cell, as pivotPos takes the first. Cells begin with type 0, so they
// keep the map's own ground until a state changes them.
BattleMapObject::BattleMapObject(const MapObject& row, const MapObjectProperty& property,
                                 MapObjectPlacement placement, const std::vector<IntVector2>& cells)
    : row(row), property(property), placement(std::move(placement)) {
    for (const IntVector2 cell : cells) m_cells.push_back({cell});
}

void BattleMapObject::Start() {
    constexpr int spawnStatusId = 100;
    int state = firstStatusId;
    // The last state found wins: initState goes before 100, and 100 before 1.
    for (const int wanted : {spawnStatusId, placement.initState})
        if (property.GetStatus(wanted)) state = wanted;
    Enter(state);
    CountTurnsFromNow();
    UpdateConditionCheckers();
    if (property.GetCondition("DiffusingFire")) Battle::Ignition::Watch();
}

// ---- States

int BattleMapObject::GetTileId(IntVector2 gridPos) const {
    const auto cell = std::ranges::find(m_cells, gridPos, &Cell::gridPos);
    return cell == m_cells.end() ? 0 : cell->tileId;
}

void BattleMapObject::SetActive(bool active) {
    // A repeated call changes nothing, so m_goneTurn keeps the turn in which the object really
    // went.
    if (std::exchange(m_isActive, active) == active) return;
    if (!active) m_goneTurn = runningBattle.currentTurn;
    if (figure) figure->OnActiveChanged();
}

void BattleMapObject::CountTurnsFromNow() {
    m_startTurn = runningBattle.currentTurn;
    m_startOwner = runningBattle.currentTurnOwner;
}

void BattleMapObject::Enter(int statusId) {
    // The end of the chain is worked out first, and the loop stops there or at an id without a
    // status. If 2 leads to 3 and 3 is the last, the object gets the effects of both and rests in
    // 3.
    const int last = property.GetLastStatusFrom(statusId);
    for (;;) {
        m_currentState = statusId;
        const MapObjectStatus* const status = property.GetStatus(statusId);
        if (!status) return;
        GeoMan& map = GeoMan::instance();
        for (const MapObjectStatus::TileChange& change : status->changeTiles) {
            const IntVector2 at = pivotPos() + change.offset;
            // A change that names a type applies only where the tile has that type now; below 1 it
            // applies to any type. Tiles that aren't the object's own are skipped.
            if (change.fromTileId >= 1 && map.GetTileByGridPos(at) != change.fromTileId) continue;
            const auto cell = std::ranges::find(m_cells, at, &Cell::gridPos);
            if (cell != m_cells.end()) cell->tileId = change.newTileId;
        }
        if (!status->changeTiles.empty()) map.UpdateWholeTileIDs();
        ChangeUnitSize(*status);
        if (figure) figure->Enqueue(*status);
        if (statusId == last) {
            // setDestroy on a state in the middle of a chain has no effect.
            if (status->setDestroy) SetActive(false);
            return;
        }
        statusId = status->nextStatus;
    }
}

// Parts of an object's unit fall one by one, such as those of a wall. The unit is as large as what is left.
void BattleMapObject::ChangeUnitSize(const MapObjectStatus& status) {
    if (!unitData || status.changeUnits.empty()) return;
    std::vector<UnitData*> parts;
    for (UnitData* const unit : TroopMan::instance().allUnitData())
        if (unit != unitData && &unit->baseUnit() == unitData) parts.push_back(unit);
    // Parts are taken to form a square, in the order of allUnitData: nine give an edge of 3, and
    // offset (2, 1) is part 5.
    const int edge = static_cast<int>(std::sqrt(parts.size()));
    int standing = 0;
    for (const MapObjectStatus::UnitChange& change : status.changeUnits) {
        const int index = change.offset.x + edge * change.offset.y;
        if (index >= 0 && index < std::ssize(parts))
            parts[static_cast<std::size_t>(index)]->SetActive(change.active);
        standing += change.active;
    }
    // The root is cut down, so 5 standing parts make a unit of 2 by 2. Only parts listed in this
    // state count, so it has to list each one that still stands.
    const int size = static_cast<int>(std::sqrt(standing));
    unitData->SetUnitSize({size, size});
    if (figure) figure->OnUnitSizeChanged();
}

Result BattleMapObject::ChangeStatus(int newStatusId, bool record) {
    if (!property.GetStatus(newStatusId)) return Result::NOT_IMPLEMENTED_STATUS_ID;
    const int before = m_currentState;
    if (newStatusId != before) Enter(newStatusId);
    // The record names the state where the chain ended, not newStatusId. It is made even if the
    // object was in that state already.
    if (record)
        BattleRecorder::Manager::Record(
            std::make_shared<BattleMapObjectStatus>(*this, before, m_currentState));
    return Result::SUCCEED;
}

Result BattleMapObject::ChangeStatus(std::string_view type, std::string_view value, bool record) {
    const MapObjectCondition* const condition = property.GetCondition(type);
    if (!condition) return Result::WRONG_TYPE;
    const auto entry =
        std::ranges::find(condition->changeStatus, value, &MapObjectCondition::StatusCondition::value);
    return entry == condition->changeStatus.end() ? Result::WRONG_VALUE
                                                  : ChangeStatus(entry->newStatusId, record);
}

// Most behaviours have no state of their own for what is gone: the ground is as it was without the object.
void BattleMapObject::LeaveGround() {
    m_currentState = destroyStatusId;
    for (Cell& cell : m_cells) cell.tileId = 0;
    GeoMan::instance().UpdateWholeTileIDs();
}

int BattleMapObject::ChangeStatusByEvent(int state) {
    // An object off the map answers destroyStatusId whatever m_currentState says, so that handing
    // the answer back to this method takes it off again.
    const int before = m_isActive ? m_currentState : destroyStatusId;
    if (state != destroyStatusId) {
        // An object that has gone in this very turn comes back by undo, and goes on as if nothing had
        // happened.
        if (!m_isActive && m_goneTurn != runningBattle.currentTurn) CountTurnsFromNow();
        // This goes before ChangeStatus, because Enter may end in a state that switches the object
        // off again.
        SetActive(true);
        UpdateConditionCheckers();
        // Some scripts bring an object back without naming a state that it has.
        if (before == destroyStatusId && !property.GetStatus(state)) state = firstStatusId;
    }
    ChangeStatus(state, false);
    if (state == destroyStatusId) {
        // Without a status for 99, ChangeStatus has refused the change and the ground still has to
        // be cleared.
        if (!property.GetStatus(state)) LeaveGround();
        SetActive(false);
        DetachConditionCheckers();
    }
    return before;
}

BattleMapObject::UnitSide BattleMapObject::ChangeOwner(UnitSide side) {
    const UnitSide before = std::exchange(m_owner, side);
    if (figure) figure->OnOwnerChanged();
    return before;
}

// ---- Conditions

void BattleMapObject::UpdateConditionCheckers() {
    // Old handlers come off first, so a repeated call doesn't leave two.
    DetachConditionCheckers();
    ControlFlow& flow = Turns();
    if (unitData && property.GetCondition("HP")) {
        // CheckHP needs a percentage from before the next action to tell a loss from a gain.
        m_lastHPPercent = HPPercent();
        flow.OnUnitActionCompleted.Add({this, &BattleMapObject::CheckHP});
        BattleRecorder::Manager::OnTimelineChange.Add({this, &BattleMapObject::ShowHP});
    }
    if (property.GetCondition("Turn")) flow.OnTurnCycleCompleted.Add({this, &BattleMapObject::CheckTurn});
    if (property.GetCondition("TurnWithSide"))
        flow.OnTurnOwnerChanged.Add({this, &BattleMapObject::CheckTurnWithSide});
    if (property.GetCondition("Weather"))
        BattleWeather::instance().OnWeatherChanged.Add({this, &BattleMapObject::CheckWeather});
}

void BattleMapObject::DetachConditionCheckers() {
    BattleRecorder::Manager::OnTimelineChange.Remove({this, &BattleMapObject::ShowHP});
    // Objects can be detached when the flow or the weather doesn't exist, hence the question for
    // an instance.
    if (ControlFlow::hasInstance()) {
        ControlFlow& flow = Turns();
        flow.OnUnitActionCompleted.Remove({this, &BattleMapObject::CheckHP});
        flow.OnTurnCycleCompleted.Remove({this, &BattleMapObject::CheckTurn});
        flow.OnTurnOwnerChanged.Remove({this, &BattleMapObject::CheckTurnWithSide});
    }
    if (BattleWeather::hasInstance())
        BattleWeather::instance().OnWeatherChanged.Remove({this, &BattleMapObject::CheckWeather});
}

float BattleMapObject::HPPercent() const {
    return unitData->userUnit().GetResPercentage(UnitResType::HP) * 100;
}

// "DownTo 50" holds when the unit has lost points and has less than half of them left, "UpTo 50" when it has
// gained some and has less than half; "50" holds at just half.
void BattleMapObject::FollowHP(bool hasLost, bool hasGained, bool record) {
    const float percent = m_lastHPPercent;
    const auto holds = [&](const MapObjectCondition::StatusCondition& entry) {
        const std::size_t blank = entry.value.find(' ');
        const auto limit =
            text::Parse<int>(entry.value.substr(blank + 1));  // a value without a blank is only a number
        if (!limit) return false;
        const auto border = static_cast<float>(*limit);
        if (blank == std::string::npos) return std::abs(percent - border) < 0.0001f;
        // DownTo leaves out 0, so a fallen unit needs an entry of its own, such as "0".
        if (entry.value.starts_with("DownTo ")) return hasLost && percent > 0 && percent < border;
        return entry.value.starts_with("UpTo ") && hasGained && percent < border && percent < 100;
    };
    const auto& entries = property.GetCondition("HP")->changeStatus;
    // The last entry that holds wins. After a fall from 80 to 40 percent, with DownTo 75, DownTo
    // 50 and DownTo 25 in that order, the first two hold and the second is taken.
    const auto entry = std::find_if(entries.rbegin(), entries.rend(), holds);
    // An entry's state may lead on to others, so the end of its chain is compared; otherwise the
    // chain would run again at the next check.
    if (entry == entries.rend() || property.GetLastStatusFrom(entry->newStatusId) == m_currentState) return;
    if (const Result result = ChangeStatus(entry->newStatusId, record); result != Result::SUCCEED)
        throw std::logic_error("MapObjectCondHP - Error Occoured: " + EnumName(result));
}
void BattleMapObject::CheckHP() {
    if (!unitData || !property.GetCondition("HP")) return;
    const float before = std::exchange(m_lastHPPercent, HPPercent());
    const bool hasLost = before > m_lastHPPercent, hasGained = before < m_lastHPPercent;
    FollowHP(hasLost, hasGained, true);
}
// Undo can take back the object's last change, and yet leave the loss that had led to it.
void BattleMapObject::ShowHP() {
    // With both flags set, the direction no longer matters and the level alone picks the state.
    // Nothing is recorded, as this follows a move along the records.
    m_lastHPPercent = HPPercent();
    FollowHP(true, true, false);
}

void BattleMapObject::CheckTurn() { CheckTurnCondition("Turn"); }
void BattleMapObject::CheckTurnWithSide() {
    // Waits for the side that had the turn when counting began, so the turns of others don't set
    // the condition off.
    if (runningBattle.currentTurnOwner == m_startOwner) CheckTurnCondition("TurnWithSide");
}
void BattleMapObject::CheckTurnCondition(std::string_view type) {
    // In a replay the recorded changes bring the states, and checking here would make them twice.
    if (runningBattle.currentTurn < 0 || BattleRecorder::Manager::Replay::isGoingOn) return;
    // Turns are counted from m_startTurn: if that is 2, an entry of "3" holds in turn 5. A value
    // that isn't a number never fits.
    for (const auto& entry : property.GetCondition(type)->changeStatus)
        if (text::Parse<int>(entry.value) == runningBattle.currentTurn - m_startTurn) {
            ChangeStatus(entry.newStatusId, true);
            return;
        }
}

void BattleMapObject::CheckWeather() {
    if (BattleRecorder::Manager::Replay::isGoingOn) return;
    // The first entry that fits wins; weather that no entry names leaves the object as it is.
    for (const auto& entry : property.GetCondition("Weather")->changeStatus)
        if (ParseEnum<Zorvik::Weather>(entry.value) == runningBattle.weather) {
            ChangeStatus(entry.newStatusId, true);
            return;
        }
}
