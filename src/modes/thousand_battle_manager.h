// The player's ride through the stages of the thousand battle, as the server tells it.
#pragma once

#include "data/permanent_data.h"
#include "data/tables/thousand_battles.h"

struct ThousandBattleInfo {
    int currentId = 0;             // the stage that comes next
    int deckCostMultiplier = 100;  // what it takes of the usual food, in percent
};

class ThousandBattleManager {
public:
    static ThousandBattleManager& instance() {
        static ThousandBattleManager manager;
        return manager;
    }
    ThousandBattleInfo currentInfo;
    static const ThousandBattle* GetStageInfo(int stage) {
        return PermanentData::instance().thousandBattles.First(&ThousandBattle::stage, stage);
    }
};
