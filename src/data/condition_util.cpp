/*
 * Answers questions about conditions from the rows of the Condition table. Families are not stored
 * as lists: the way down follows a row's prevCondition, the way up searches for the row whose
 * prevCondition names the current id, and places in a family are found by walking these links. An
 * id without a row is neither buff nor debuff, doesn't stack and has no weaker neighbour.
 */
#include "data/condition_util.h"

#include "core/battle/random_generater.h"
#include "data/tables/conditions.h"

using EnumData::Conditions;

static const Condition* Find(int conditionId) { return Rows<Condition>()[conditionId]; }

bool ConditionUtil::IsDebuffCondition(int conditionId) {
    const Condition* const row = Find(conditionId);
    return row && row->buffType == 0;
}
bool ConditionUtil::IsBuffCondition(int conditionId) {
    const Condition* const row = Find(conditionId);
    return row && row->buffType == 1;
}

// The weakest of a family has 0 or CONDITION_RELEASE as its prevCondition. Searching for these two
// would find the start of some unrelated family, so they are ruled out first.
int ConditionUtil::GetHighHierarchyConditionId(int conditionId) {
    if (conditionId == 0 || conditionId == ToInt(Conditions::CONDITION_RELEASE)) return 0;
    const Condition* const stronger = Rows<Condition>().First(&Condition::prevCondition, conditionId);
    return stronger ? stronger->id : 0;
}
int ConditionUtil::GetLowHierarchyConditionId(int conditionId) {
    const Condition* const row = Find(conditionId);
    return row && row->prevCondition != ToInt(Conditions::CONDITION_RELEASE) ? row->prevCondition : 0;
}

int ConditionUtil::GetHierarchyIndex(int conditionId) {
    int index = 1;
    const int most = Rows<Condition>().size();  // a limit that ends the search in a table whose conditions go
                                                // in circles
    while (index < most && (conditionId = GetLowHierarchyConditionId(conditionId)) != 0) ++index;
    return index;
}
// Walks from the condition's own place to the wanted one. From place 1 to 3 it takes two steps up;
// in a family of two the second step yields 0, which ends the walk and is the answer.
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
    const Condition* const row = Find(conditionId);
    return row && row->isStack == 1;
}
int ConditionUtil::GetMaxStackCount(int conditionId) {
    // The row is there: IsStackableCondition is true only when Find has found one.
    return IsStackableCondition(conditionId) ? Find(conditionId)->stackVal.size() : 1;
}
int ConditionUtil::GetStackConditionValue(int conditionId, int stackCount) {
    const Condition* const row = Find(conditionId);
    // A count of 1 reads the first entry. A count of 0 wraps to a huge index, which Get answers
    // with 0.
    return row ? row->stackVal.Get(static_cast<std::size_t>(stackCount) - 1, 0) : 0;
}

static Conditions Draw(std::initializer_list<Conditions> conditions) {
    return conditions.begin()[RandomGenerater::Next(static_cast<int>(conditions.size()), false)];
}
Conditions ConditionUtil::GetRandStatDownCondition() {
    using enum Conditions;
    return Draw({ATK_DOWN, DEF_DOWN, INT_DOWN, AGI_DOWN, MOR_DOWN, MOVE_DOWN});
}
Conditions ConditionUtil::GetRandAbnormalCondition() {
    using enum Conditions;
    return Draw({CONFUSE_ID, POISON_ID, NOART_ID, NOMOVE_ID});
}
Conditions ConditionUtil::GetRandGoodCondition() {
    using enum Conditions;
    return Draw({ATK_UP, DEF_UP, INT_UP, AGI_UP, MOR_UP, MOVE_UP});
}
