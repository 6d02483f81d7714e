// The guard of a boss: up to five kinds of attacks break through it, and some of these weaknesses are hidden
// at first.
#pragma once

#include <array>

#include "core/client_const.h"
#include "core/enums/battle.h"

struct WeakPassive;

class UnitWeaknessInfo {
public:
    using WeaknessType = EnumData::WeaknessType;
    static constexpr int WeaknessCount = ClientConst::MaxWeaknessCount;  // places for weaknesses

    // Takes the weaknesses from a pattern of a WeakPassives row. Each setup makes the guard stronger.
    void Setup(int weakPassiveId, int patternIndex);
    void Clear();
    // A copy for undoing an effect with Import.
    UnitWeaknessInfo Export() const { return *this; }
    void Import(const UnitWeaknessInfo& other) { *this = other; }

    bool Active() const { return m_active; }
    // The pattern of the last setup; -1 before the first.
    int PrevWeakTypeIndex() const { return m_patternIndex; }

    // Places beyond the last are empty, and setting them does nothing.
    static bool CheckValidIndex(int place) { return place >= 0 && place < WeaknessCount; }
    WeaknessType GetWeakness(int place) const;
    void SetWeakness(int place, WeaknessType type);
    bool GetRevealedState(int place) const;
    void SetRevealedState(int place, bool revealed);
    int FindWeakness(WeaknessType type) const;  // the first place with this weakness, or -1

    // Damage in percent: of attacks that hit a weakness, of other attacks, and of all attacks once the guard
    // is broken.
    int WeakDamageRate() const;
    int StrongDamageRate() const;
    int SoftenDamageRate() const;
    int MaxArmor() const;

private:
    struct Weakness {
        WeaknessType type = WeaknessType::None;
        bool isRevealed = false;
    };

    bool m_active = false;
    const WeakPassive* m_weakPassive = nullptr;
    int m_patternIndex = -1, m_setupCount = 0;
    std::array<Weakness, WeaknessCount> m_weaknesses;
};
