#include "battle/record/history_element.h"

#include "battle/units/troop_man.h"

namespace BattleRecorder {

UnitObject::UnitObject(const UnitData* unit) : m_unitIndex(unit ? unit->unitIndex : 0) {}

UnitData* UnitObject::unitData() const { return TroopMan::instance().GetUnitByIndex(m_unitIndex); }

}  // namespace BattleRecorder
