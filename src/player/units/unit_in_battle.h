// The facts about a unit on the battle map on which its hero's stats depend.
#pragma once

#include <vector>

#include "core/enums/sides.h"
#include "engine/objects/ref.h"

class UnitCondition;

// The surroundings of a unit, for passives whose stats depend on that.
struct UnitSurroundings {
    bool isOwnTurn = false;  // the turn of the unit's side
    int friendsBeside = 0;   // units of its group on the tiles around it
    int comradesBeside = 0;  // units of its own side on the tiles around it
    int enemiesBeside = 0;   // units of the other group on the tiles around it
    int cohesion = 0;        // percent: the strongest friend near the unit, less the strongest enemy
    int powerDown = 0;       // percent that the strongest enemy near the unit takes from its stats
    // A unit nearby carries a banner (passive 690), which counts in place of cohesion.
    bool hasBanner = false;
    int bannerAtk = 0;           // percent that banners of its side add to the attack
    int bannerInte = 0;          // percent that hostile banners take from the intelligence
    bool isIntimidated = false;  // an enemy on the map has passive 106
    int livingEnemies = 0;       // in the other group
    int livingComrades = 0;      // on the unit's side
    std::vector<int> jobTypes;   // of all units on its side, itself included
};

class UnitInBattle : public engine::Living {
public:
    virtual ~UnitInBattle() = default;

    virtual Zorvik::UnitSide unitSide() const = 0;
    virtual UnitSurroundings LookAround() const = 0;
    virtual int GetTileId() const = 0;
    virtual bool IsNoMoveUnit() const = 0;
    // Call this when a condition that works as an aura has become stronger or weaker.
    virtual void UpdateAuraUnits(const UnitCondition& condition) = 0;
    virtual void RemoveCondAuraUnit(int conditionId) = 0;
};
