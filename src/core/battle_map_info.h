// A battle in which something can be won.
#pragma once

#include "core/enums/battle.h"
#include "core/enums/missions.h"

struct BattleMapInfo {
    EnumData::BattleMode battleMode = EnumData::BattleMode::Scenario;
    int id = 0;  // of the scenario, town or instance
    int battleMapID = 0;
    bool canPlay = false;  // now
    EnumData::ScenarioModeLevel scenarioMode = EnumData::ScenarioModeLevel::Normal;
    bool isMyTown = false;
    int minLevel = 0;

    bool hardMode() const { return scenarioMode == EnumData::ScenarioModeLevel::Hard; }
    bool classicMode() const { return scenarioMode == EnumData::ScenarioModeLevel::Classic; }
    // Alike for what is the same battle.
    int GetHashCode() const {
        return ToInt(battleMode) * 100'000'000 + id * 10 + (hardMode() ? 0 : classicMode() ? 2 : 1);
    }
    friend bool operator==(const BattleMapInfo& a, const BattleMapInfo& b) {
        return a.battleMode == b.battleMode && a.id == b.id && a.battleMapID == b.battleMapID &&
               a.hardMode() == b.hardMode() && a.classicMode() == b.classicMode();
    }
};
