/*
 * Draws numbers either from a generator of this machine or from a list set beforehand.
 * SetRandomList turns draws without isSimulate to the list until ClearList is called. Each draw
 * from the list moves index on by one, so the same results need the same calls in the same order;
 * draws from the generator leave index alone.
 */
#include "core/battle/random_generater.h"

#include <random>

#include "core/date_time.h"
#include "core/rounding.h"

namespace RandomGenerater {
namespace {

// Stays empty until SetSeed or the first draw, which seeds it from the clock.
std::optional<std::mt19937> general;
std::vector<int> list;
int index = 0;
bool isListUsed = false;

std::mt19937& General() {
    if (!general) SetSeed(static_cast<int>(DateTime::Now().ticks()));
    return *general;
}
int NextGeneral(int min, int max) {
    // An empty or reversed range gives min and draws nothing, since the distribution must not be
    // built with its bounds reversed.
    return max > min ? std::uniform_int_distribution(min, max - 1)(General()) : min;
}

// The next value of the list, as a part of 1. The list comes from outside: values beyond its range must not
// lead a draw beyond the range that was asked for.
double NextDoubleFromList() {
    // Starts over after the last value, and also catches a place outside the list given to
    // SetRandomIndex.
    if (index < 0 || index >= static_cast<int>(list.size())) index = 0;
    if (list.empty()) throw std::out_of_range("the random list is empty");
    const int value = list[static_cast<std::size_t>(index++)];
    // The clamp to 0 to 99999 keeps the result below 1, so Next can't reach its max.
    return std::clamp(value, 0, MaxValue - 1) / static_cast<double>(MaxValue);
}

}  // namespace

int Next(int max, bool isSimulate) { return Next(0, max, isSimulate); }
int Next(int min, int max, bool isSimulate) {
    // From the list, 50000 in a range of 10 to 20 gives 10 + 10 * 0.5 = 15. Such a draw uses up a
    // value even when min equals max.
    if (!isListUsed || isSimulate) return NextGeneral(min, max);
    // Division first: 29000 of 100 is 28, on every machine.
    return min + FloorToInt(static_cast<double>(max - min) * NextDoubleFromList());
}
int Next(engine::Vec2 range, bool isSimulate) {
    // Adding 1 lets the upper end be drawn: a range of 2 to 5 gives 2, 3, 4 or 5.
    return Next(TruncToInt(range.x), TruncToInt(range.y) + 1, isSimulate);
}
double NextDouble(bool isSimulate) {
    if (isListUsed && !isSimulate) return NextDoubleFromList();
    return std::uniform_real_distribution(0.0, 1.0)(General());
}

int Next() { return NextGeneral(0, std::numeric_limits<int>::max()); }
void NextBytes(std::span<std::uint8_t> buffer) {
    for (std::uint8_t& byte : buffer) byte = static_cast<std::uint8_t>(NextGeneral(0, 256));
}
void SetSeed(int seed) { general.emplace(static_cast<std::uint32_t>(seed)); }

int randomIdx() { return index; }
int randomValue() { return list.at(static_cast<std::size_t>(index)); }
void SetRandomList(std::span<const int> randoms) {
    list.assign(randoms.begin(), randoms.end());
    index = 0;
    isListUsed = true;
}
void SetRandomIndex(int idx) { index = idx; }
void ClearList() {
    list.clear();
    index = 0;
    isListUsed = false;
}
bool MatchRandom(int idx, int value) {
    return idx >= 0 && idx < static_cast<int>(list.size()) && list[static_cast<std::size_t>(idx)] == value;
}

std::size_t PickIndex(std::size_t count, std::span<const int> rates) {
    if (count == 0 || rates.size() != count) throw std::invalid_argument("lists are emtpy or invalid");
    int total = 0;
    for (const int rate : rates) total += rate;
    // Each rate is the width of its share: with rates 20, 30 and 50, a draw of 35 passes the
    // first, leaves 15 and picks index 1.
    int draw = NextGeneral(0, total);
    for (std::size_t i = 0; i < count; ++i) {
        if (draw < rates[i]) return i;
        draw -= rates[i];
    }
    // Reached when all rates are 0: the draw is then 0, which is less than none of them.
    return count - 1;
}

}  // namespace RandomGenerater
