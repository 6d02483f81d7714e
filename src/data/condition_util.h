// Conditions come in families of growing strength, such as ATK_UP and ATK_UP_2: each names the next weaker
// one.
#pragma once

#include "core/enums/units.h"

namespace ConditionUtil {

// Who has one of these stays where it is.
inline constexpr std::initializer_list<EnumData::Conditions> holding = {
    EnumData::Conditions::CONFUSE_ID, EnumData::Conditions::NOMOVE_ID,
    EnumData::Conditions::BIRD_PUSH_READY_ID, EnumData::Conditions::BIRD_PULL_READY_ID,
    EnumData::Conditions::BIRD_FLY_READY_ID};

bool IsDebuffCondition(int conditionId);
bool IsBuffCondition(int conditionId);

// Its place in the family, 1 for the weakest; and who stands at a place, 0 for none.
int GetHierarchyIndex(int conditionId);
int GetConditionByHierachyIndex(int conditionId, int hierarchyIndex);
// Its neighbours in the family; 0 for none.
int GetHighHierarchyConditionId(int conditionId);
int GetLowHierarchyConditionId(int conditionId);

// Whether it counts how often it was applied, and how far: 1 for others.
bool IsStackableCondition(int conditionId);
int GetMaxStackCount(int conditionId);
int GetStackConditionValue(int conditionId, int stackCount);  // 0 for a count that it can't have

// One out of several, drawn from the battle's random list.
EnumData::Conditions GetRandStatDownCondition();
EnumData::Conditions GetRandAbnormalCondition();
EnumData::Conditions GetRandGoodCondition();

}  // namespace ConditionUtil
