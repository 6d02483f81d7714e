// The stats that a rune raises: the stats of its hero's troops, and the hero's own points.
#pragma once

#include "core/enums/items.h"

// Calculates like TroopStat: a plain number counts for each of the seven stats.
struct RuneStat {
    int atk = 0, def = 0, inte = 0, agi = 0, mor = 0, hp = 0, mp = 0;

    constexpr RuneStat() = default;
    constexpr RuneStat(int all) : RuneStat(all, all, all, all, all, all, all) {}
    constexpr RuneStat(int atk, int def, int inte, int agi, int mor, int hp, int mp)
        : atk(atk), def(def), inte(inte), agi(agi), mor(mor), hp(hp), mp(mp) {}

    int operator[](EnumData::RuneMainStat type) const;  // 0 for a stat that runes don't raise
    int operator[](int type) const { return (*this)[static_cast<EnumData::RuneMainStat>(type)]; }

    friend bool operator==(const RuneStat&, const RuneStat&) = default;
    friend RuneStat operator+(const RuneStat& a, const RuneStat& b);
    friend RuneStat operator-(const RuneStat& a, const RuneStat& b);
    friend RuneStat operator*(const RuneStat& stat, int factor);
    friend RuneStat operator*(const RuneStat& stat, float factor);
    friend RuneStat operator*(int factor, const RuneStat& stat) { return stat * factor; }
    friend RuneStat operator*(float factor, const RuneStat& stat) { return stat * factor; }
    static RuneStat Min(const RuneStat& a, const RuneStat& b);
    static RuneStat Max(const RuneStat& a, const RuneStat& b);
};
