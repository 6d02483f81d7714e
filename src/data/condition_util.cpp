#include "data/condition_util.h"

#include "core/enums/units.h"
#include "data/permanent_data.h"
#include "data/tables/conditions.h"

int ConditionUtil::GetHighHierarchyConditionId(int conditionId) {
    if (conditionId == 0 || conditionId == ToInt(EnumData::Conditions::CONDITION_RELEASE)) return 0;
    const Condition* const stronger =
        PermanentData::instance().conditions.First(&Condition::prevCondition, conditionId);
    return stronger ? stronger->id : 0;
}
int ConditionUtil::GetLowHierarchyConditionId(int conditionId) {
    const Condition* const row = PermanentData::instance().conditions[conditionId];
    return row && row->prevCondition != ToInt(EnumData::Conditions::CONDITION_RELEASE) ? row->prevCondition
                                                                                       : 0;
}

int ConditionUtil::GetHierarchyIndex(int conditionId) {
    int index = 1;
    const int most = PermanentData::instance().conditions.size();  // a table that goes in circles ends there
    while (index < most && (conditionId = GetLowHierarchyConditionId(conditionId)) != 0) ++index;
    return index;
}
int ConditionUtil::GetConditionByHierachyIndex(int conditionId, int hierarchyIndex) {
    if (hierarchyIndex < 1) return 0;
    int index = GetHierarchyIndex(conditionId);
    for (; index < hierarchyIndex && conditionId != 0; ++index)
        conditionId = GetHighHierarchyConditionId(conditionId);
    for (; index > hierarchyIndex && conditionId != 0; --index)
        conditionId = GetLowHierarchyConditionId(conditionId);
    return conditionId;
}

bool ConditionUtil::IsStackableCondition(int conditionId) {
    const Condition* const row = PermanentData::instance().conditions[conditionId];
    return row && row->isStack == 1;
}
int ConditionUtil::GetMaxStackCount(int conditionId) {
    return IsStackableCondition(conditionId)
               ? PermanentData::instance().conditions[conditionId]->stackVal.size()
               : 1;
}
int ConditionUtil::GetStackConditionValue(int conditionId, int stackCount) {
    const Condition* const row = PermanentData::instance().conditions[conditionId];
    return row && stackCount > 0 ? row->stackVal.Get(stackCount - 1, 0) : 0;
}
