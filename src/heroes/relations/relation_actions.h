// Actions on bonds between heroes, for all screens that show them.
#pragma once

#include "core/enums/units.h"
#include "core/texts/localized_text.h"
#include "data/kinds.h"
#include "engine/objects/routine.h"

struct RelationList;

namespace UnitRelationUIUtil {

constexpr int RelationItemID = Ids::threadOfFate;  // the item that bonds cost

engine::Routine PurchaseUnitRelation(int relationId);
// The condition that stands before the description of a bond's passive. `unitCount` 0 means all members.
LocalizedText GetPassiveTriggerTypeText(EnumData::UnitRelationPassiveTriggerType trigger, int unitCount);
// Asks whether the player wants to leave the present screen for the battle. False also during a match.
engine::RoutineOf<bool> CheckSceneForRelationBattle();
// Opens a menu with the ways to the hero's lineage and data.
void OpenUnitSubmenuPopup(int unitId, bool onlyUnitTree);
// True during a match against another player, which can't be left; the player is told so.
bool RefuseDuringMatch();
int FindLineageNode(int unitId);  // 0 for heroes of no lineage

void TellError(std::string_view errorType);  // explains an error of a request about bonds

}  // namespace UnitRelationUIUtil
