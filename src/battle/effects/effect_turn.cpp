/*
 * Changes the turn, the side and unit whose turn it is, a unit's counts and the state of the
 * random numbers. The effects for turn, side and unit index note the old value on apply, so their
 * revert must come after it. A count is undone by adding the opposite number instead, and a new
 * random table refuses to be undone.
 */
#include "battle/effects/effect_turn.h"

#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"

static void GoToTurn(int turn) {
    // SetCurrentTurn is left out when the turn is already the right one.
    if (runningBattle.currentTurn != turn) Turns().SetCurrentTurn(turn);
}
void EffectTurn::_Apply() {
    m_prevTurnCount = runningBattle.currentTurn;
    GoToTurn(m_turnCount);
}
void EffectTurn::_Revert() { GoToTurn(m_prevTurnCount); }

void EffectTurnOwner::_Apply() {
    m_prevTurnOwner = std::exchange(runningBattle.currentTurnOwner, m_turnOwner);
}
void EffectTurnOwner::_Revert() { runningBattle.currentTurnOwner = m_prevTurnOwner; }

void EffectUnitTurnIdx::_Apply() {
    m_prevUnitTurnIdx = runningBattle.currentUnitIdx;
    UnitTurns().SetCurrentUnitIdx(m_unitTurnIdx);
}
void EffectUnitTurnIdx::_Revert() { UnitTurns().SetCurrentUnitIdx(m_prevUnitTurnIdx); }

// Doubles, twins and units with a name of their own can't be found by side and id.
static int NumberInRecord(const UnitData& unit) {
    const bool isFound = TroopMan::instance().GetUnitID2Unit(unit.unitId(), "", unit.unitSide()) == &unit;
    // The sign tells the two kinds of number apart: a unit with index 7 that the search doesn't
    // lead to is kept as -7, and Count turns it back into 7.
    return isFound ? unit.unitId() : -static_cast<int>(unit.unitIndex);
}
EffectUnitSpecificCount::EffectUnitSpecificCount(UnitData::SpecificCount type, const UnitData& unit,
                                                 int deltaCount)
    : m_type(type), m_unitSide(unit.unitSide()), m_unitId(NumberInRecord(unit)), m_deltaCount(deltaCount) {}
void EffectUnitSpecificCount::Count(int delta) const {
    const TroopMan& troops = TroopMan::instance();
    // The unit is looked up anew on each call, and when there is none the count is dropped without
    // an error.
    if (UnitData* const unit = m_unitId < 0 ? troops.GetUnitByIndex(static_cast<std::uint32_t>(-m_unitId))
                                            : troops.GetUnitID2Unit(m_unitId, "", m_unitSide))
        unit->specificCounts.at(static_cast<std::size_t>(m_type)) += delta;
}

// ---- Chance

EffectSetRandomTable::EffectSetRandomTable() : m_table(100) {
    for (int& each : m_table)
        each = FloorToInt(RandomGenerater::NextDouble(true) * RandomGenerater::MaxValue);
}
EffectSetRandomTable::EffectSetRandomTable(OptimizedBinaryReader& reader) {
    reader.ReadAll(m_table);
    // A table read from a record may have another length than 100, but not 0.
    if (m_table.empty()) throw RecordError("Invalid table length");
}
void EffectSetRandomTable::_Apply() { RandomGenerater::SetRandomList(m_table); }
void EffectSetRandomTable::_Revert() {
    throw std::logic_error("EffectSetRandomTable은 revert할 수 없습니다.");
}

EffectStoreRandomTableIndex::EffectStoreRandomTableIndex() : m_index(RandomGenerater::randomIdx()) {}
void EffectStoreRandomTableIndex::_Apply() { RandomGenerater::SetRandomIndex(m_index); }
