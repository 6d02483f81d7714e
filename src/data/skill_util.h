// Skills that take two steps: a ready skill prepares them.
#pragma once

namespace SkillUtil {

// Skills ids; 0 for none.
int GetReadySkillId(int skillId);
int GetPreparationSkillId(int readySkillId);

}  // namespace SkillUtil
