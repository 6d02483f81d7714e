// The guard of a boss: up to five kinds of attacks break through it, and some of them are hidden at first.
#pragma once

#include <array>

#include "core/enums/battle.h"

struct WeakPassive;

class UnitWeaknessInfo {
public:
    using WeaknessType = EnumData::WeaknessType;
    static constexpr int WeaknessCount = 5;  // places

    // By a WeakPassives row and one of its patterns. Each time the guard gets stronger.
    void Setup(int weakPassiveId, int patternIndex);
    void Clear();
    // What an effect puts back when it is undone: a copy from before.
    UnitWeaknessInfo Export() const { return *this; }
    void Import(const UnitWeaknessInfo& other) { *this = other; }

    bool Active() const { return m_active; }
    int PrevWeakTypeIndex() const { return m_patternIndex; }  // of the last setup, -1 before the first

    // Places beyond the last are empty, and can't be set.
    static bool CheckValidIndex(int place) { return place >= 0 && place < WeaknessCount; }
    WeaknessType GetWeakness(int place) const;
    void SetWeakness(int place, WeaknessType type);
    bool GetRevealedState(int place) const;
    void SetRevealedState(int place, bool revealed);
    int FindWeakness(WeaknessType type) const;  // the first place that has it, or -1

    // Percent of the damage of attacks that hit a weakness, of others, and of all once the guard is broken.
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
