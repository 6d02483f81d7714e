/*
 * Arithmetic, Min and Max all pass through one helper that combines two values field by field into
 * a new one; indexing reads a table in the same field order.
 */
#include "core/battle/rune_stat.h"

#include "core/rounding.h"

template <class Combine>
static RuneStat ForEach(const RuneStat& a, const RuneStat& b, Combine combine) {
    // The order must match the constructor's: all seven are ints, so a swapped pair would still
    // compile.
    return {combine(a.atk, b.atk), combine(a.def, b.def), combine(a.inte, b.inte), combine(a.agi, b.agi),
            combine(a.mor, b.mor), combine(a.hp, b.hp),   combine(a.mp, b.mp)};
}

int RuneStat::operator[](EnumData::RuneMainStat type) const {
    const int stats[] = {atk, def, inte, agi, mor, hp, mp};
    // A negative value becomes a huge unsigned one, so one comparison rejects both ends.
    const auto place = static_cast<std::size_t>(ToInt(type));
    return place < std::size(stats) ? stats[place] : 0;
}

RuneStat operator+(const RuneStat& a, const RuneStat& b) { return ForEach(a, b, std::plus()); }
RuneStat operator-(const RuneStat& a, const RuneStat& b) { return ForEach(a, b, std::minus()); }
// The factor converts to a RuneStat that holds it in all seven fields.
RuneStat operator*(const RuneStat& stat, int factor) { return ForEach(stat, factor, std::multiplies()); }
RuneStat operator*(const RuneStat& stat, float factor) {
    return ForEach(stat, {}, [factor](int a, int) { return RoundToInt(static_cast<float>(a) * factor); });
}
RuneStat RuneStat::Min(const RuneStat& a, const RuneStat& b) {
    return ForEach(a, b, [](int x, int y) { return std::min(x, y); });
}
RuneStat RuneStat::Max(const RuneStat& a, const RuneStat& b) {
    return ForEach(a, b, [](int x, int y) { return std::max(x, y); });
}
