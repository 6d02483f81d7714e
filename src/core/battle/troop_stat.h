// The stats of troops, of what strengthens them, and of the heroes who lead them.
#pragma once

#include "core/enums/units.h"

// Sums and products wrap at 32 bits; products with a fraction are rounded, halves to the even number. Where a
// number stands in place of stats, it counts for each of the six.
struct TroopStat {
    int atk = 0, def = 0, inte = 0, agi = 0, mor = 0, move = 0;

    constexpr TroopStat() = default;
    constexpr TroopStat(int all) : TroopStat(all, all, all, all, all, all) {}
    constexpr TroopStat(int atk, int def, int inte, int agi, int mor, int move)
        : atk(atk), def(def), inte(inte), agi(agi), mor(mor), move(move) {}

    int operator[](EnumData::StatType type) const;  // 0 for a stat that troops don't have
    int operator[](int type) const { return (*this)[static_cast<EnumData::StatType>(type)]; }

    // The combat power of a troop of this job style, by ClientConst::CombatPower. Movement doesn't count.
    int CalcCombatPower(EnumData::unitType jobStyle) const;
    // The highest stat without movement; of equal ones the first.
    int GetPrimaryStat() const;
    EnumData::StatType GetPrimaryStatType() const;

    friend bool operator==(const TroopStat&, const TroopStat&) = default;
    friend TroopStat operator+(const TroopStat& a, const TroopStat& b);
    friend TroopStat operator-(const TroopStat& a, const TroopStat& b);
    friend TroopStat operator*(const TroopStat& stat, int factor);
    friend TroopStat operator*(const TroopStat& stat, float factor);
    friend TroopStat operator*(int factor, const TroopStat& stat) { return stat * factor; }
    friend TroopStat operator*(float factor, const TroopStat& stat) { return stat * factor; }
    TroopStat& operator+=(const TroopStat& other) { return *this = *this + other; }
    static TroopStat Min(const TroopStat& a, const TroopStat& b);
    static TroopStat Max(const TroopStat& a, const TroopStat& b);
};

// Products are rounded like those of TroopStat, and go through single precision also for whole factors.
struct GeneralStat {
    int str = 0, cha = 0, wis = 0, dex = 0, luck = 0;

    constexpr GeneralStat() = default;
    constexpr GeneralStat(int all) : GeneralStat(all, all, all, all, all) {}
    constexpr GeneralStat(int str, int cha, int wis, int dex, int luck)
        : str(str), cha(cha), wis(wis), dex(dex), luck(luck) {}

    int operator[](EnumData::UnitStatUpType type) const;  // -1 for a stat that heroes don't have
    void Set(EnumData::UnitStatUpType type, int value);
    int sum() const { return str + cha + wis + dex + luck; }

    friend GeneralStat operator+(const GeneralStat& a, const GeneralStat& b);
    friend GeneralStat operator-(const GeneralStat& a, const GeneralStat& b);
    friend GeneralStat operator*(const GeneralStat& stat, float factor);
    friend GeneralStat operator*(const GeneralStat& stat, int factor) {
        return stat * static_cast<float>(factor);
    }
    friend GeneralStat operator*(float factor, const GeneralStat& stat) { return stat * factor; }
    friend GeneralStat operator*(int factor, const GeneralStat& stat) { return stat * factor; }
    GeneralStat operator-() const { return GeneralStat() - *this; }
};
