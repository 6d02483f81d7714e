// How the computer leads a unit: what the unit is after, where it is sent and where it may go. Maps and
// scripts set it; every unit of a battle has one, since players can leave theirs to the computer.
#pragma once

#include <memory>
#include <vector>

#include "core/enum.h"
#include "core/enums/battle.h"
#include "core/int_vector2.h"

struct AISet;
struct AISkill;
struct AITendency;
class TargetInfo;
class UnitData;

namespace nAI {

// Tiles by rectangles, or by the shape of a reach around a tile or around a unit.
struct MovableArea {
    EnumData::aiMovableAreaType type = EnumData::aiMovableAreaType::Whole;
    std::vector<IntRect> rects = {};
    IntVector2 pivot = {};
    int attackArea = 0;  // the reach, as attacks have it

    bool Contains(IntVector2 gridPos, IntVector2 pivotUnitPos) const;
};

class Ai {
public:
    explicit Ai(UnitData& unitData) : unitData(unitData) {}

    UnitData& unitData;
    CLASS_ENUM(Entity, Unit, SPawner)
    Entity entity = Entity::Unit;
    int aiLevel = 0;
    int targetedScore = 0;  // what others gain by aiming at the unit
    int eventCmdSrl = -1;   // the event command that has changed any of this last

    // ---- Where it is sent: to a unit, or to a tile

    using Target = std::shared_ptr<const TargetInfo>;
    void SetTarget(Target targetUnitInfo, IntVector2 targetPosition);
    const Target& targetUnitInfo() const { return m_target.info; }
    UnitData* targetUnit() { return m_target.Find(); }
    IntVector2 targetPosition;  // zero: none

    // ---- Where it may go, and where it likes to be

    void SetMovableArea(MovableArea area, Target pivotUnitInfo);  // throws for an unknown type
    void SetMovableAreaBonusScore(int score, MovableArea area);
    const MovableArea& movableArea() const { return m_area; }
    const Target& pivotUnitInfo() const { return m_pivot.info; }
    bool CheckMovableArea(IntVector2 gridPos);
    int GetMovableBonusScore(IntVector2 gridPos);

    // ---- What it goes by now: its AI, its class, and how it is. Rows are none for what isn't there.

    const AISet* aiSet() const;
    bool needHp() const;
    bool needMp() const;
    struct Parts {
        const AITendency* tendency = nullptr;
        const AISkill* skill = nullptr;
    };
    Parts GetParts() const { return GetParts(aiSet()); }
    Parts GetParts(const AISet* set) const;
    static const AISet* FindSet(int aiType, const UnitData& unit);  // of any AI for that unit

private:
    struct KnownUnit {
        Target info;
        UnitData* unit = nullptr;
        UnitData* Find();
    };
    struct Bonus {
        MovableArea area;
        int score;
    };

    KnownUnit m_target, m_pivot;
    MovableArea m_area;
    std::vector<Bonus> m_bonuses;
};

}  // namespace nAI
