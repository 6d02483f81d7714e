// What a battle's map and its event scripts tell the computer about a unit.
#pragma once

#include "core/enums/battle.h"
#include "script/target_info.h"

class UnitData;

struct AiOrders {
    struct Target {  // whom or where it is sent to
        TargetInfo unit;
        IntVector2 position;  // (0, 0): nowhere
    };
    struct Area {  // where it may go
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
    std::vector<Bonus> bonuses;  // areas that it likes more, or less; they add up
    int aiLevel = 0;             // a place in the lists of its AISets row
    bool isSpawner = false;      // it does nothing but make units, as its spawnInfo has it
    int targetedScore = 0;       // that others of the computer's units give to actions against it
};

// These are recorded; a battle that begins sets them plainly.
void SetUnitAiInfo(UnitData& unit, int aiType, AiOrders::Target target);  // AIs id
void SetUnitAiMovableArea(UnitData& unit, AiOrders::Area area);
