// The client's one source of chance. Once a list of numbers is set, battles draw from it, so that every
// machine with the same list and index draws the same. Give a draw a line of its own: arguments have no
// order.
#pragma once

#include <cstdint>
#include <span>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/math.h"

namespace RandomGenerater {

inline constexpr int MaxValue = 100000;  // list values are below it

// Draws from the list, or from the machine's own generator without one and where isSimulate is set. The
// greatest value is left out, but for a range of floats, which holds both its ends.
int Next(int max, bool isSimulate);
int Next(int min, int max, bool isSimulate);
int Next(int min, int max) = delete;  // a bool would be taken for the second number
int Next(engine::Vec2 range, bool isSimulate);
double NextDouble(bool isSimulate);

// Draws from the machine's own generator, never from the list.
int Next();
void NextBytes(std::span<std::uint8_t> buffer);
void SetSeed(int seed);

int randomIdx();    // the place in the list that the next draw reads
int randomValue();  // the list's value at that place
void SetRandomList(std::span<const int> randoms);
void SetRandomIndex(int idx);
void ClearList();
// Whether the list holds the value at that place.
bool MatchRandom(int idx, int value);

// Draws once for each element, from the whole list each time: replays rely on it.
template <class T>
std::vector<T>& ShuffleList(std::vector<T>& list, bool isSimulate) {
    const int count = static_cast<int>(list.size());
    for (int i = 0; i < count; ++i) {
        const int j = Next(count, isSimulate);
        if (i != j) std::swap(list[static_cast<std::size_t>(i)], list[static_cast<std::size_t>(j)]);
    }
    return list;
}

// Draws an index by the rates. Never from the list.
std::size_t PickIndex(std::size_t count, std::span<const int> rates);

// Draws an element by the rates, or all alike. Never from the list.
template <class List>
auto& Pick(List& list) {
    if (std::empty(list)) throw std::out_of_range("nothing to pick from");
    return list[static_cast<std::size_t>(Next(static_cast<int>(std::size(list)), true))];
}
template <class List>
auto& Pick(List& list, std::span<const int> rates) {
    return list[PickIndex(std::size(list), rates)];
}

}  // namespace RandomGenerater
