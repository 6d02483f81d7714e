// Recorded changes of units, apart from effects. Each function is called after the change was made, unless
// its comment says that it makes the change.
#pragma once

#include <string_view>

#include "core/enums/sides.h"
#include "core/int_vector2.h"

class UnitData;
namespace BattleRecorder {
class Action;
}

namespace BattleRecorder::Manager {

// The unit has gone, or was moved, from fromPos to where it stands now. It can't walk any more in this
// action.
void RecordMovement(UnitData& unit, IntVector2 fromPos, Zorvik::UnitDirection fromDir);
bool IsMovement(const Action& action);
// Takes back the last move of a unit, if nothing has happened since.
void CancelMovement();
// turns the unit; num: as it faces now
void RecordChangeDirection(UnitData& unit, Zorvik::UnitDirection toDir);
void RecordTurnTowards(UnitData& unit, const UnitData& other);
void RecordChangeUnitSide(UnitData& unit, Zorvik::UnitSide side);  // makes the unit change sides
void RecordDeath(const UnitData& unit, bool dead);                 // dead: false when the unit lives again
void RecordHide(const UnitData& unit);              // an event script has hidden the unit, or shows it again
void RecordLastSkill(UnitData& unit, int skillId);  // makes this the unit's last skill

// Records a counter that a special action of the unit's hero keeps.
void RecordSpActionIntState(const UnitData& unit, int spActionId, std::string_view name, int oldValue,
                            int newValue);

// Records who can't act in the turn that begins, and makes it so again after all were ready to act.
void RecordKeptUnits();
void KeepUnitsAgain();

}  // namespace BattleRecorder::Manager
