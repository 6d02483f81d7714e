// Tiles: grid positions and offsets, ranges written as a pair, and rectangles.
#pragma once

#include <compare>
#include <cstdlib>
#include <functional>
#include <string>

#include "core/rounding.h"
#include "engine/math.h"

namespace pugi {
class xml_node;
}

struct IntVector2 {
    int x = 0, y = 0;

    constexpr IntVector2() = default;
    constexpr IntVector2(int x, int y) : x(x), y(y) {}
    explicit IntVector2(engine::Vec2 v) : x(TruncToInt(v.x)), y(TruncToInt(v.y)) {}
    static const IntVector2 zero, one;

    // The two ends of a pair that is a range.
    int& min() { return x; }
    int& max() { return y; }
    int min() const { return x; }
    int max() const { return y; }

    constexpr IntVector2 operator-() const { return {-x, -y}; }
    friend constexpr IntVector2 operator+(IntVector2 a, IntVector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr IntVector2 operator-(IntVector2 a, IntVector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr IntVector2 operator+(IntVector2 a, int n) { return {a.x + n, a.y + n}; }
    friend constexpr IntVector2 operator-(IntVector2 a, int n) { return {a.x - n, a.y - n}; }
    friend constexpr IntVector2 operator*(IntVector2 a, int n) { return {a.x * n, a.y * n}; }
    friend constexpr IntVector2 operator*(int n, IntVector2 a) { return a * n; }
    // With floats the parts are rounded down, unlike those made from a Vec2.
    friend IntVector2 operator*(IntVector2 a, float d) { return Floor(a.ToVector() * d); }
    friend IntVector2 operator*(float d, IntVector2 a) { return a * d; }
    friend IntVector2 operator/(IntVector2 a, float d) { return Floor(a.ToVector() / d); }
    constexpr IntVector2& operator+=(IntVector2 b) { return *this = *this + b; }
    constexpr IntVector2& operator-=(IntVector2 b) { return *this = *this - b; }
    friend constexpr bool operator==(IntVector2, IntVector2) = default;

    void Swap() { std::swap(x, y); }
    constexpr int SqrMagnitude() const { return x * x + y * y; }
    int ManhattanDistance(IntVector2 a) const { return std::abs(a.x - x) + std::abs(a.y - y); }
    static int ManhattanDistance(IntVector2 a, IntVector2 b) { return a.ManhattanDistance(b); }
    // One step that way, straight or diagonal.
    IntVector2 Normalized() const;

    // Alike for all positions of a diagonal; maps and sets take std::hash.
    constexpr int GetHashCode() const { return x ^ y; }
    std::string ToString() const;
    engine::Vec2 ToVector() const { return {static_cast<float>(x), static_cast<float>(y)}; }
    // Reads the attributes "X" and "Y"; an absent one keeps its part.
    void ImportFromXml(const pugi::xml_node& element);

private:
    static IntVector2 Floor(engine::Vec2 v) { return {FloorToInt(v.x), FloorToInt(v.y)}; }
};

inline constexpr IntVector2 IntVector2::zero{0, 0}, IntVector2::one{1, 1};

template <>
struct std::hash<IntVector2> {
    std::size_t operator()(IntVector2 v) const {
        const auto both = static_cast<std::uint64_t>(static_cast<std::uint32_t>(v.x)) << 32 |
                          static_cast<std::uint32_t>(v.y);
        const std::uint64_t mixed = both * 0x9E3779B97F4A7C15u;
        return mixed ^ mixed >> 32;
    }
};

struct IntRect {
    int x = 0, y = 0, width = 0, height = 0;

    constexpr IntRect() = default;
    constexpr IntRect(int x, int y, int width, int height) : x(x), y(y), width(width), height(height) {}
    explicit IntRect(const engine::Rect& r)
        : x(TruncToInt(r.x)), y(TruncToInt(r.y)), width(TruncToInt(r.width)), height(TruncToInt(r.height)) {}

    constexpr IntVector2 position() const { return {x, y}; }
    constexpr IntVector2 size() const { return {width, height}; }
    void SetPosition(IntVector2 position) { x = position.x, y = position.y; }
    void SetSize(IntVector2 size) { width = size.x, height = size.y; }

    // == asks whether both lie at the same place, Equals whether they are the same rectangle.
    friend constexpr bool operator==(const IntRect& a, const IntRect& b) {
        return a.position() == b.position();
    }
    constexpr bool Equals(const IntRect& other) const { return *this == other && size() == other.size(); }
    constexpr int GetHashCode() const { return x ^ y; }
    std::string ToString() const;
    // Reads the attributes "X", "Y", "Width" and "Height"; an absent one keeps its part.
    void ImportFromXml(const pugi::xml_node& element);
};
