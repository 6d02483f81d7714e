// What every screen that shows bonds between heroes lets the player do with them.
#pragma once

#include "core/enums/units.h"
#include "core/texts/localized_text.h"
#include "engine/objects/routine.h"

struct RelationList;

namespace UnitRelationUIUtil {

constexpr int RelationItemID = 3100207;  // bonds are bought for it

engine::Routine PurchaseUnitRelation(int relationId);
// When a bond's passive acts, before its description. 0 units: all members.
LocalizedText GetPassiveTriggerTypeText(EnumData::UnitRelationPassiveTriggerType trigger, int unitCount);
// Asks the player, who may have to leave the screen for it; false also during a match.
engine::RoutineOf<bool> CheckSceneForRelationBattle();
// Where a member can be had, or what he is like.
void OpenUnitSubmenuPopup(int unitId, bool onlyUnitTree);
// Against another player there is no way out; this says so.
bool RefuseDuringMatch();
int FindLineageNode(int unitId);  // 0 for heroes of no lineage

void TellError(std::string_view errorType);  // of the requests about bonds

}  // namespace UnitRelationUIUtil
