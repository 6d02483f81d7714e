// Where an item can be won: the battles that the player is told of and led to.
#pragma once

#include <vector>

#include "core/enums/battle.h"
#include "core/enums/missions.h"

struct BattleMapInfo {
    EnumData::BattleMode battleMode = EnumData::BattleMode::Scenario;
    int id = 0;  // by mode, of Scenarios, Towns or Instances
    int battleMapID = 0;
    bool canPlay = false;
    EnumData::ScenarioModeLevel scenarioMode = EnumData::ScenarioModeLevel::Normal;
    bool isMyTown = false;
    int minLevel = 0;  // of the player

    bool hardMode() const { return scenarioMode == EnumData::ScenarioModeLevel::Hard; }
    bool classicMode() const { return scenarioMode == EnumData::ScenarioModeLevel::Classic; }
    bool IsSamePlace(const BattleMapInfo& other) const {
        return battleMode == other.battleMode && id == other.id && battleMapID == other.battleMapID &&
               scenarioMode == other.scenarioMode;
    }
};

namespace Util {

// Of a treasure: each place once, by the rewards of scenarios, towns and instances and of events on maps.
std::vector<BattleMapInfo> GetBattleMapInfoWithTreasureID(int itemID);
// Of other items: the instances that are known for it.
std::vector<BattleMapInfo> GetBattleMapInfoWithItemID(int itemID);

}  // namespace Util
