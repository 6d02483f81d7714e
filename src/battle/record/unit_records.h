// Recorded changes of units, apart from effects. Each operation is called when the change was made, unless it
// says that it makes it.
#pragma once

#include <string_view>

#include "core/enums/sides.h"
#include "core/int_vector2.h"

class UnitData;
namespace BattleRecorder {
class Action;
}

namespace BattleRecorder::Manager {

// It has gone, or was moved, from there to where it stands now. It can't walk any more in this action.
void RecordMovement(UnitData& unit, IntVector2 fromPos, Zorvik::UnitDirection fromDir);
bool IsMovement(const Action& action);
// Takes the unit back that has just moved, if that was the last thing that happened.
void CancelMovement();
void RecordChangeDirection(UnitData& unit, Zorvik::UnitDirection toDir);  // turns it; num: as it faces
void RecordTurnTowards(UnitData& unit, const UnitData& other);
void RecordChangeUnitSide(UnitData& unit, Zorvik::UnitSide side);  // and makes it change sides
void RecordDeath(const UnitData& unit, bool dead);                 // or that it lives again
void RecordHide(const UnitData& unit);              // it was hidden by an event script, or shown again
void RecordLastSkill(UnitData& unit, int skillId);  // notes which it has used

// A counter that a special action of its hero keeps.
void RecordSpActionIntState(const UnitData& unit, int spActionId, std::string_view name, int oldValue,
                            int newValue);

}  // namespace BattleRecorder::Manager
