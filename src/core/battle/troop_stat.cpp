/*
 * Does arithmetic on stats member by member: the ForEach overloads apply one function to matching
 * members of two values, and the operators, Min and Max supply that function. A whole factor for
 * TroopStat or RuneStat becomes a value with that number in each place, while a fraction travels
 * inside the function from Scale. Lookups turn an enum into a place in a list, with a fixed answer
 * beyond its end.
 */
#include "core/battle/troop_stat.h"

#include "core/battle/rune_stat.h"
#include "core/client_const.h"
#include "core/rounding.h"

using EnumData::StatType;
using EnumData::UnitStatUpType;

namespace {

// The results stand in the order of the constructor's parameters. All are int, so a swapped pair
// would still compile.
template <class Combine>
TroopStat ForEach(const TroopStat& a, const TroopStat& b, Combine combine) {
    return {combine(a.atk, b.atk), combine(a.def, b.def), combine(a.inte, b.inte),
            combine(a.agi, b.agi), combine(a.mor, b.mor), combine(a.move, b.move)};
}
template <class Combine>
GeneralStat ForEach(const GeneralStat& a, const GeneralStat& b, Combine combine) {
    return {combine(a.str, b.str), combine(a.cha, b.cha), combine(a.wis, b.wis), combine(a.dex, b.dex),
            combine(a.luck, b.luck)};
}
template <class Combine>
RuneStat ForEach(const RuneStat& a, const RuneStat& b, Combine combine) {
    return {combine(a.atk, b.atk), combine(a.def, b.def), combine(a.inte, b.inte), combine(a.agi, b.agi),
            combine(a.mor, b.mor), combine(a.hp, b.hp),   combine(a.mp, b.mp)};
}

constexpr auto least = [](int a, int b) { return std::min(a, b); };
constexpr auto greatest = [](int a, int b) { return std::max(a, b); };
auto Scale(float factor) {
    return [factor](int a, int) { return RoundToInt(static_cast<float>(a) * factor); };
}

// The table goes by the numbers of UnitStatUpType, with wis before cha, unlike the members of
// GeneralStat.
int GeneralStat::*Member(UnitStatUpType type) {
    constexpr int GeneralStat::*members[] = {&GeneralStat::str, &GeneralStat::wis, &GeneralStat::cha,
                                             &GeneralStat::dex, &GeneralStat::luck};
    // A negative number becomes a huge size_t, so one comparison guards both ends.
    const auto place = static_cast<std::size_t>(ToInt(type));
    return place < std::size(members) ? members[place] : nullptr;
}

}  // namespace

int TroopStat::operator[](StatType type) const {
    const int stats[] = {atk, def, inte, agi, mor, move};
    const auto place = static_cast<std::size_t>(ToInt(type));
    return place < std::size(stats) ? stats[place] : 0;
}

int TroopStat::CalcCombatPower(EnumData::unitType jobStyle) const {
    using namespace ClientConst;
    const int* weights = CombatPower::ETC;
    if (jobStyle == EnumData::unitType::Almighty) weights = CombatPower::Almighty;
    if (jobStyle == EnumData::unitType::militaryOfficial) weights = CombatPower::MilitaryOfficier;
    if (jobStyle == EnumData::unitType::civilOfficial) weights = CombatPower::CivilOfficer;
    // Divided once, after the sum: a civil official with 100 atk, 100 inte and nothing else has
    // 1000 + 13500 = 14500, so 145.
    const int sum =
        atk * weights[0] + def * weights[1] + inte * weights[2] + agi * weights[3] + mor * weights[4];
    return RoundToInt(static_cast<float>(sum) * 0.01f);
}

int TroopStat::GetPrimaryStat() const { return std::max({atk, def, inte, agi, mor}); }
// Needs StatType to number these five from 0 in this order. With def and inte both highest at 9,
// the place is 1, which is def.
StatType TroopStat::GetPrimaryStatType() const {
    const int stats[] = {atk, def, inte, agi, mor};
    return static_cast<StatType>(std::ranges::max_element(stats) - stats);
}

TroopStat operator+(const TroopStat& a, const TroopStat& b) { return ForEach(a, b, std::plus()); }
TroopStat operator-(const TroopStat& a, const TroopStat& b) { return ForEach(a, b, std::minus()); }
// The factor converts to a TroopStat, which keeps the product in whole numbers.
TroopStat operator*(const TroopStat& stat, int factor) { return ForEach(stat, factor, std::multiplies()); }
TroopStat operator*(const TroopStat& stat, float factor) { return ForEach(stat, stat, Scale(factor)); }
TroopStat TroopStat::Min(const TroopStat& a, const TroopStat& b) { return ForEach(a, b, least); }
TroopStat TroopStat::Max(const TroopStat& a, const TroopStat& b) { return ForEach(a, b, greatest); }

int GeneralStat::operator[](UnitStatUpType type) const {
    const auto member = Member(type);
    return member ? this->*member : -1;
}
// A type without a member changes nothing.
void GeneralStat::Set(UnitStatUpType type, int value) {
    if (const auto member = Member(type)) this->*member = value;
}

GeneralStat operator+(const GeneralStat& a, const GeneralStat& b) { return ForEach(a, b, std::plus()); }
GeneralStat operator-(const GeneralStat& a, const GeneralStat& b) { return ForEach(a, b, std::minus()); }
GeneralStat operator*(const GeneralStat& stat, float factor) { return ForEach(stat, stat, Scale(factor)); }

// Place 5 is hp here, where TroopStat has move.
int RuneStat::operator[](EnumData::RuneMainStat type) const {
    const int stats[] = {atk, def, inte, agi, mor, hp, mp};
    const auto place = static_cast<std::size_t>(ToInt(type));
    return place < std::size(stats) ? stats[place] : 0;
}

RuneStat operator+(const RuneStat& a, const RuneStat& b) { return ForEach(a, b, std::plus()); }
RuneStat operator-(const RuneStat& a, const RuneStat& b) { return ForEach(a, b, std::minus()); }
RuneStat operator*(const RuneStat& stat, int factor) { return ForEach(stat, factor, std::multiplies()); }
RuneStat operator*(const RuneStat& stat, float factor) { return ForEach(stat, stat, Scale(factor)); }
RuneStat RuneStat::Min(const RuneStat& a, const RuneStat& b) { return ForEach(a, b, least); }
RuneStat RuneStat::Max(const RuneStat& a, const RuneStat& b) { return ForEach(a, b, greatest); }
