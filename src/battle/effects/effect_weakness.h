// The guard of a boss is set up, is seen through or broken, or goes.
#pragma once

#include "battle/effects/effect_base.h"
#include "player/units/unit_weakness_info.h"

class EffectWeakness final : public EffectBase {
public:
    using WeaknessType = EnumData::WeaknessType;

    // By one of the patterns of a WeakPassives row, drawn among all but the one that it had last. None
    // without any.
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
    int m_weakPassiveId = 0, m_weakTypeIndex = 0;  // of a setup
    int m_index = 0;                               // the rest of an update
    WeaknessType m_weaknessType{};
    bool m_revealed = false;
    UnitWeaknessInfo m_prevInfo;
};
