// What the player has chosen for the selected unit, be it from a list or by a quick button. For whom it is,
// is asked next; what works by itself happens at once.
#pragma once

#include "core/battle/running_battle.h"

class UnitData;

namespace BattleChoice {

bool IsPossible();  // in a match, once the last order has come back

// A plain attack, or one in which others join. In a match everybody sees that it aims.
void TakeAttack(ControlStatus status);
// One of its own skills, or that of an item. When it can't use it now, the player reads why, and false is the
// answer.
bool TakeSkill(int skillId, int itemId = 0, ControlStatus status = ControlStatus::ARTIFICE);
void TakeItem(int itemId, ControlStatus status = ControlStatus::USEITEM);  // one that is no skill
void Cast(UnitData& unit, UnitData& target, int skillId);                  // in a match, on both sides

}  // namespace BattleChoice
