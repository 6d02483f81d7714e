// An object appears on the battle map: a fire, a sacred place, a trap. If the same object stood there before,
// it comes back.
#pragma once

#include "battle/effects/effect_base.h"

class BattleMapObject;

class EffectCreateObject final : public EffectBase {
public:
    // MapObjects ids. fire and scorchedEarth only appear on tiles that can burn.
    static constexpr int fire = 4300516, scorchedEarth = 4300519, sacredPlace = 4300524,
                         sacredGround = 4300525;

    EffectCreateObject(const UnitData& trigger, const UnitData& target, IntVector2 gridPos, int objectId)
        : EffectBase(trigger, target), m_objectId(objectId), m_pos(gridPos) {}
    RECORD(EffectCreateObject, 58, m_triggerUnit, m_targetUnit, m_objectId, m_pos)

    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

private:
    int m_objectId = 0;
    IntVector2 m_pos;
    BattleMapObject* m_mapObject = nullptr;
    int m_prevState = 1;  // the state that the object gets when this is next applied or reverted
};

// To be called when a unit has come to stand elsewhere, or something under it has changed: sacred places give
// conditions for as long as the unit stands there.
void CheckBattleMapObject(UnitData& unit);
