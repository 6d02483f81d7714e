// Conditions come in families of growing strength, such as ATK_UP and ATK_UP_2: each names the next weaker
// one.
#pragma once

#include "core/enums/units.h"

namespace ConditionUtil {

// A unit with one of these conditions stays where it is.
inline constexpr std::initializer_list<EnumData::Conditions> holding = {
    EnumData::Conditions::CONFUSE_ID, EnumData::Conditions::NOMOVE_ID,
    EnumData::Conditions::BIRD_PUSH_READY_ID, EnumData::Conditions::BIRD_PULL_READY_ID,
    EnumData::Conditions::BIRD_FLY_READY_ID};

bool IsDebuffCondition(int conditionId);
bool IsBuffCondition(int conditionId);

// A condition's place in its family, 1 for the weakest; and the condition at a place, 0 for none.
int GetHierarchyIndex(int conditionId);
int GetConditionByHierachyIndex(int conditionId, int hierarchyIndex);
// A condition's neighbours in its family; 0 for none.
int GetHighHierarchyConditionId(int conditionId);
int GetLowHierarchyConditionId(int conditionId);

// Whether a condition counts how often it was applied, and how far: 1 for others.
bool IsStackableCondition(int conditionId);
int GetMaxStackCount(int conditionId);
int GetStackConditionValue(int conditionId, int stackCount);  // 0 for a count that the condition can't have

// One out of several conditions, drawn from the battle's random list.
EnumData::Conditions GetRandStatDownCondition();
EnumData::Conditions GetRandAbnormalCondition();
EnumData::Conditions GetRandGoodCondition();

}  // namespace ConditionUtil
