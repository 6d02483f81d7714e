// Questions to the game data about skills in general.
#pragma once

#include <utility>

namespace SkillUtil {

// Some skills take two steps: a ready skill prepares them. Skills ids; 0 for none.
int GetReadySkillId(int skillId);
int GetPreparationSkillId(int readySkillId);

// The least and the greatest power of the skills that do damage.
std::pair<int, int> GetAtkSkillPowerRange();

}  // namespace SkillUtil
