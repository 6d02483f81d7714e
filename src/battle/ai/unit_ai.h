// The base of the computer's decisions for a unit: the unit's orders, its AI rows, and its present state.
#pragma once

#include "battle/ai/ai_orders.h"

struct AISet;
struct AISkill;
struct AITendency;

int HpLeft(const UnitData& unit);

namespace nAI {

// The unit that an order names, if it names one.
UnitData* Find(const TargetInfo& info);
// Whether an area has the tile. Areas around a unit lie around pivotUnitPos.
bool Contains(const AiOrders::Area& area, IntVector2 gridPos, IntVector2 pivotUnitPos);

// How a unit weighs what it does. Rows that the game data doesn't have are nullptr.
struct Parts {
    const AITendency* tendency = nullptr;
    const AISkill* skill = nullptr;
};
// aiType: AIs id; the set depends on the role of the unit's class
const AISet* FindSet(int aiType, const UnitData& unit);
Parts GetParts(const UnitData& unit, const AISet* set);
Parts GetParts(const UnitData& unit);  // by the unit's own AI

// Gates have no turn; towers and buildings that make units have one, as all do who walk.
bool HasTurn(const UnitData& unit);
// A gate of the map harms nobody, and no battle is won by it. The keep of a facility isn't one.
bool IsGate(const UnitData& unit);

bool NeedsHp(const UnitData& unit);
bool NeedsMp(const UnitData& unit);

}  // namespace nAI
