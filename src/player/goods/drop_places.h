// The battles in which an item can be won, as far as the player can be led to them.
#pragma once

#include <vector>

#include "core/enums/battle.h"
#include "core/enums/missions.h"

struct BattleMapInfo {
    EnumData::BattleMode battleMode = EnumData::BattleMode::Scenario;
    int id = 0;  // of Scenarios, Towns or Instances, by mode
    int battleMapID = 0;
    bool canPlay = false;
    EnumData::ScenarioModeLevel scenarioMode = EnumData::ScenarioModeLevel::Normal;
    bool isMyTown = false;
    int minLevel = 0;  // the player's level

    bool hardMode() const { return scenarioMode == EnumData::ScenarioModeLevel::Hard; }
    bool classicMode() const { return scenarioMode == EnumData::ScenarioModeLevel::Classic; }
    bool IsSamePlace(const BattleMapInfo& other) const {
        return battleMode == other.battleMode && id == other.id && battleMapID == other.battleMapID &&
               scenarioMode == other.scenarioMode;
    }
};

namespace Util {

// Where a treasure can be won, each place once: by the rewards of scenarios, towns, instances and map events.
std::vector<BattleMapInfo> GetBattleMapInfoWithTreasureID(int itemID);
// Where another item can be won: the instances that the game data names for it.
std::vector<BattleMapInfo> GetBattleMapInfoWithItemID(int itemID);

}  // namespace Util
