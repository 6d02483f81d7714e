// The price of sending heroes into battle. The client shows the price, and the server takes it.
#pragma once

#include <vector>

#include "core/enums/battle.h"
#include "core/enums/missions.h"

struct March {
    struct Hero {
        int level = 0, cost = 0;
    };
    EnumData::BattleMode mode = EnumData::BattleMode::None;
    std::vector<Hero> heroes = {};
    int scenarioId = 0;  // of a story, which costs more in its harder modes
    EnumData::ScenarioModeLevel modeLevel = EnumData::ScenarioModeLevel::Normal;
    int ridePercent = 100;  // percent of the usual food that this ride of the thousand takes
    int instances = 0;      // how many instances an expedition clears
    bool isRestart = false;

    int food() const;  // the food of the march before the lord makes it cheaper
};

namespace Util {

// The level at which all heroes fight a scenario's battle in the classic mode; 0 without a battle.
int GetClassicLevel(int scenarioId);
// The price in gold of the missing energy, less a discount in percent.
int GetEnergyPrice(int missingEnergy, int discount);

}  // namespace Util
