// Finds ids by names, for developers who type them: in the player's language or in Korean, without blanks and
// in any case. A name that several rows have is the first one's; 0 stands for nobody.
#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "core/enums/sides.h"

class UnitData;

namespace SearchHelper {

int GetMyUnitIdByUnitName(std::string_view name);  // only heroes whom the player has
int GetUnitTreeNodeByUnitName(std::string_view name);
int GetTownIdByTownName(std::string_view name);
int GetStateIdByStateName(std::string_view name);
int GetInstanceIdByName(int stateId, std::string_view name);  // in the player's language only
// the scenario's own name, or its battle map's without brackets and dashes
int GetScenarioId(std::string_view name);
int GetStorybookId(std::string_view name);
int GetItemIdByName(std::string_view name);
int GetPassiveListIdByName(std::string_view name);
int GetBattleFiledByName(std::string_view name);  // in the player's language only
int GetRelationIdByName(std::string_view name);
int GetArenaThemeIdByName(std::string_view name);
int GetArenaGetBonusIdByName(std::string_view name);

// Ids of instances whose names contain all keywords, each a regular expression.
std::vector<int> GetInstanceIdByKeyword(int stateId, std::span<const std::string_view> keywords);
std::vector<int> GetUnitTreeNodesByName(std::string_view treeName);

// Units of the running battle. "전체" stands for all of them, where that is allowed.
std::vector<UnitData*> GetUnitDatasByName(Zorvik::UnitGroup group, std::string_view name,
                                          bool allowAllString);

}  // namespace SearchHelper
