// A passive that adds skills to those of its hero, in OnAddSkills.
#pragma once

#include "player/units/user_unit.h"

struct TeachingPassive : SpActionBase {
    void OnActiveOnce() override { userUnit().InvalidateSkillArr(); }
    void OnDeactive() override { userUnit().InvalidateSkillArr(); }
};
