// The unit that stands for a hero on the battle map, as far as the hero's own numbers ask for it.
#pragma once

#include <vector>

#include "core/enums/sides.h"
#include "engine/objects/ref.h"

class UnitCondition;

// What the passives that count who is around make stats of.
struct UnitSurroundings {
    bool isOwnTurn = false;      // of its side
    int friendsBeside = 0;       // on the tiles around it: of its group …
    int comradesBeside = 0;      // … of its very side …
    int enemiesBeside = 0;       // … and of the other group
    int cohesion = 0;            // percent, from the strongest friend less the strongest enemy near it
    int powerDown = 0;           // percent that the strongest enemy near it takes
    bool hasBanner = false;      // somebody near it carries one (passive 690): it counts in place of cohesion
    int bannerAtk = 0;           // percent that those of its side give
    int bannerInte = 0;          // percent that hostile ones take
    bool isIntimidated = false;  // an enemy on the map has passive 106
    int livingEnemies = 0;       // of the other group …
    int livingComrades = 0;      // … and of its side
    std::vector<int> jobTypes;   // of everybody on its side, itself included
};

class UnitInBattle : public engine::Living {
public:
    virtual ~UnitInBattle() = default;

    virtual Zorvik::UnitSide unitSide() const = 0;
    virtual UnitSurroundings LookAround() const = 0;
    virtual int GetTileId() const = 0;
    virtual bool IsNoMoveUnit() const = 0;
    // A condition that works as an aura has got stronger, or has lost some of its strength.
    virtual void UpdateAuraUnits(const UnitCondition& condition) = 0;
    virtual void RemoveCondAuraUnit(int conditionId) = 0;
};
