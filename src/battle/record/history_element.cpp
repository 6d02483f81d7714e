/*
 * Refers to a unit by its index and looks it up anew at each use; a null unit becomes index 0, and
 * dereferencing throws when none is found.
 */
#include "battle/record/history_element.h"

#include "battle/units/troop_man.h"

namespace BattleRecorder {

UnitObject::UnitObject(const UnitData* unit) : m_unitIndex(unit ? unit->unitIndex : 0) {}

UnitData* UnitObject::unitData() const { return TroopMan::instance().GetUnitByIndex(m_unitIndex); }

UnitData& UnitObject::operator*() const {
    if (UnitData* const unit = unitData()) return *unit;
    throw std::runtime_error("there is no unit " + std::to_string(m_unitIndex) + " in this battle");
}

}  // namespace BattleRecorder
