// Conditions come in families of growing strength, such as ATK_UP and ATK_UP_2: each names the next weaker
// one.
#pragma once

namespace ConditionUtil {

// Its place in the family, 1 for the weakest; and who stands at a place, 0 for none.
int GetHierarchyIndex(int conditionId);
int GetConditionByHierachyIndex(int conditionId, int hierarchyIndex);
// Its neighbours in the family; 0 for none.
int GetHighHierarchyConditionId(int conditionId);
int GetLowHierarchyConditionId(int conditionId);

// Whether it counts how often it was applied, and how far: 1 for others.
bool IsStackableCondition(int conditionId);
int GetMaxStackCount(int conditionId);
int GetStackConditionValue(int conditionId, int stackCount);  // 0 for a count that it doesn't reach

}  // namespace ConditionUtil
