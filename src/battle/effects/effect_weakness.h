// Changes to the guard of a boss: it is set up, one of its weaknesses is found, or it is removed.
#pragma once

#include "battle/effects/effect_base.h"
#include "player/units/unit_weakness_info.h"

class EffectWeakness final : public EffectBase {
public:
    using WeaknessType = EnumData::WeaknessType;

    // Draws a pattern of that WeakPassives row, other than the one that the guard had last. None when the row
    // has no patterns.
    static std::shared_ptr<EffectWeakness> Setup(const UnitData& unit, int weakPassiveId);
    static std::shared_ptr<EffectWeakness> Update(const UnitData& unit, int place, WeaknessType type,
                                                  bool revealed);
    static std::shared_ptr<EffectWeakness> Remove(const UnitData& unit);
    RECORD(EffectWeakness, 62, m_triggerUnit, m_targetUnit, m_type, m_weakPassiveId, m_weakTypeIndex, m_index,
           m_weaknessType, m_revealed)

    bool NeedToRecord() const override { return true; }
    void _Apply() override;
    void _Revert() override;

private:
    CLASS_ENUM(EffectType, None, Setup, Update, Remove)
    EffectWeakness(const UnitData& unit, EffectType type) : EffectBase(unit, unit), m_type(type) {}

    EffectType m_type{};
    int m_weakPassiveId = 0, m_weakTypeIndex = 0;  // for Setup
    int m_index = 0;                               // for Update, like the following
    WeaknessType m_weaknessType{};
    bool m_revealed = false;
    UnitWeaknessInfo m_prevInfo;
};
