// Orders to the computer for a unit, from the battle's map and its event scripts.
#pragma once

#include "core/enums/battle.h"
#include "script/target_info.h"

class UnitData;

struct AiOrders {
    struct Target {  // the unit or the place to which this unit is sent
        TargetInfo unit;
        IntVector2 position;  // (0, 0): nowhere
    };
    struct Area {  // where the unit may go
        EnumData::aiMovableAreaType type = EnumData::aiMovableAreaType::Whole;
        std::vector<IntRect> rects = {};
        IntVector2 pivot = {};
        int attackArea = 0;
        TargetInfo pivotUnit = {};
    };
    struct Bonus {
        Area area;
        int score;
    };
    Target target;
    Area area;
    std::vector<Bonus> bonuses;  // areas that the unit likes more, or less; they add up
    int aiLevel = 0;             // a place in the lists of its AISets row
    bool isSpawner = false;      // the unit does nothing but make others, as its spawnInfo has it
    int targetedScore = 0;       // points that the computer's other units give to actions against this one
};

// These functions record the change. A battle that begins sets aiOrders directly.
void SetUnitAiInfo(UnitData& unit, int aiType, AiOrders::Target target);  // aiType: AIs id
void SetUnitAiMovableArea(UnitData& unit, AiOrders::Area area);
