// Fire on the battle map. Skills and scripts light it; each turn it spreads and dies, as chance, the weather,
// the ground and the units in it decide. A fire is a map object that burns while it is active.
//
// Change nothing in the order of the draws, or replays burn elsewhere.
#pragma once

#include "battle/effects/effect_base.h"
#include "core/int_vector2.h"

class BattleMapObject;

namespace Battle::Ignition {

inline constexpr int spreadingFire = 4300383;  // MapObjects id

// The chances of fire on a tile, from 0 to 1, with the weather in them.
int GetTileIgnitionRate(IntVector2 gridPos);  // of the ground alone, in percent
float GetIgnitionRate(IntVector2 gridPos);
float GetSpreadRate(IntVector2 gridPos);
float GetExtinguishRate(IntVector2 gridPos);  // draws a random number when a unit stands there

// Ignite and Extinguish are recorded. A fire that burns already is left alone, and the answer is false.
bool Ignite(int mapObjectId, IntVector2 gridPos);
void Extinguish(int mapObjectId, IntVector2 gridPos);
// ApplyIgnite and ApplyExtinguish do the same without a record.
void ApplyIgnite(int mapObjectId, IntVector2 gridPos);
void ApplyExtinguish(int mapObjectId, IntVector2 gridPos);

// Lets fires spread in every turn from now on.
void Watch();
// For developers: while isTested is on, any tile catches fire, fires die half the time, and they spread after
// each action, too.
inline bool isTested = false;
void TestIgnitionSpread();
// One turn of a fire: it may die, and light the tiles around it even so.
void Spread(const BattleMapObject& fire);

// The damage to a unit in spreading fire, due when the fire is lit and at the end of an action there. None on
// a tile without fire.
EffectBase::Pointer Burn(UnitData& unit);

}  // namespace Battle::Ignition
