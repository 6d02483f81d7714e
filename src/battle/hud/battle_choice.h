// Carries out a choice for the selected unit, from a list or a quick button. The player chooses the target
// next; an action without a target happens at once.
#pragma once

#include "core/battle/running_battle.h"

class UnitData;

namespace BattleChoice {

bool IsPossible();  // false in a match until the last order has come back

// Begins a plain attack, or one in which others join. In a match both players see that the unit aims.
void TakeAttack(ControlStatus status);
// Takes one of the unit's own skills, or that of an item. When the unit can't use it now, the player reads
// why, and false is the answer.
bool TakeSkill(int skillId, int itemId = 0, ControlStatus status = ControlStatus::ARTIFICE);
void TakeItem(int itemId, ControlStatus status = ControlStatus::USEITEM);  // for items that cast no skill
void Cast(UnitData& unit, UnitData& target, int skillId);  // in a match the skill is cast on both clients

}  // namespace BattleChoice
