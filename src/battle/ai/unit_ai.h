// What the computer goes by when it leads a unit: its orders, the kind of AI that it has, and how it is now.
#pragma once

#include "battle/ai/ai_orders.h"

struct AISet;
struct AISkill;
struct AITendency;

int HpLeft(const UnitData& unit);

namespace nAI {

// The one that an order means, if it means anybody.
UnitData* Find(const TargetInfo& info);
// The tiles of an area, for whom it goes by a unit: around that one's tile.
bool Contains(const AiOrders::Area& area, IntVector2 gridPos, IntVector2 pivotUnitPos);

// How it weighs what it does. None where the game data doesn't know.
struct Parts {
    const AITendency* tendency = nullptr;
    const AISkill* skill = nullptr;
};
const AISet* FindSet(int aiType, const UnitData& unit);  // AIs id; by the role of the unit's class
Parts GetParts(const UnitData& unit, const AISet* set);
Parts GetParts(const UnitData& unit);  // of its own AI

// Gates have no turn; towers and buildings that make units have one, as all do who walk.
bool HasTurn(const UnitData& unit);

bool NeedsHp(const UnitData& unit);
bool NeedsMp(const UnitData& unit);

}  // namespace nAI
