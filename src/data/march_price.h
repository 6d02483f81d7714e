// What it takes to send heroes into battle: the client asks for it, and the server takes it.
#pragma once

#include <vector>

#include "core/enums/battle.h"

struct March {
    struct Hero {
        int level = 0, cost = 0;
    };
    EnumData::BattleMode mode = EnumData::BattleMode::None;
    std::vector<Hero> heroes = {};
    int scenarioId = 0;  // of a story, which costs more in its harder modes
    bool isHarder = false;
    int ridePercent = 100;  // of the usual food, for this ride of the thousand
    int instances = 0;      // that an expedition clears
    bool isRestart = false;

    int food() const;  // before the lord makes it cheaper
};

namespace Util {

// The gold for so much energy, less a discount in percent.
int GetEnergyPrice(int missingEnergy, int discount);

}  // namespace Util
