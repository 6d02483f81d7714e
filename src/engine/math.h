// Points, colours, rectangles and placements in the plane.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace engine {

struct Vec2 {
    float x = 0, y = 0;

    friend bool operator==(const Vec2&, const Vec2&) = default;
    friend Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec2 operator*(Vec2 a, float s) { return {a.x * s, a.y * s}; }
    friend Vec2 operator*(Vec2 a, Vec2 b) { return {a.x * b.x, a.y * b.y}; }
    friend Vec2 operator/(Vec2 a, float s) { return {a.x / s, a.y / s}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    float Length() const { return std::sqrt(x * x + y * y); }
};

// A place in the scene. Cameras look along z, which only tells order where code sorts by it.
struct Vec3 {
    float x = 0, y = 0, z = 0;

    Vec3() = default;
    Vec3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    Vec3(Vec2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    Vec2 xy() const { return {x, y}; }

    friend bool operator==(const Vec3&, const Vec3&) = default;
    friend Vec3 operator+(Vec3 a, Vec3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vec3 operator-(Vec3 a, Vec3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vec3 operator*(Vec3 a, float s) { return {a.x * s, a.y * s, a.z * s}; }
    Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    Vec3& operator-=(Vec3 b) { return *this = *this - b; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
};

// Channels from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    friend bool operator==(const Color&, const Color&) = default;
    friend Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0;  // x and y are the lower left corner in the scene

    friend bool operator==(const Rect&, const Rect&) = default;
    bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
    bool Overlaps(const Rect& r) const {
        return r.x < x + width && x < r.x + r.width && r.y < y + height && y < r.y + r.height;
    }
    // The smallest rectangle around both.
    Rect With(const Rect& r) const {
        const float left = std::min(x, r.x), bottom = std::min(y, r.y);
        return {left, bottom, std::max(x + width, r.x + r.width) - left,
                std::max(y + height, r.y + r.height) - bottom};
    }
    Vec2 center() const { return {x + width / 2, y + height / 2}; }
    Vec2 size() const { return {width, height}; }
};

template <class T>
T Lerp(T from, T to, float t) {
    return from + (to - from) * t;
}
inline Color Lerp(Color a, Color b, float t) {
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}
inline Rect Lerp(Rect a, Rect b, float t) {
    return {Lerp(a.x, b.x, t), Lerp(a.y, b.y, t), Lerp(a.width, b.width, t), Lerp(a.height, b.height, t)};
}

// Where an object's own axes and origin lie in the scene.
struct Placement {
    Vec2 xAxis{1, 0}, yAxis{0, 1};
    Vec3 origin;

    static Placement Of(Vec3 position, Vec2 scale, float degrees) {
        if (degrees == 0) return {{scale.x, 0}, {0, scale.y}, position};
        const float radians = degrees * 0.017453292519943295f;
        const float cosine = std::cos(radians), sine = std::sin(radians);
        return {{cosine * scale.x, sine * scale.x}, {-sine * scale.y, cosine * scale.y}, position};
    }
    Vec2 Apply(Vec2 p) const { return xAxis * p.x + yAxis * p.y + origin.xy(); }
    Vec3 Apply(Vec3 p) const { return {Apply(p.xy()), origin.z + p.z}; }
    // The upright rectangle around the image of an area.
    Rect Around(const Rect& area) const {
        const Vec2 center = Apply(area.center());
        const Vec2 half{(std::abs(xAxis.x) * area.width + std::abs(yAxis.x) * area.height) / 2,
                        (std::abs(xAxis.y) * area.width + std::abs(yAxis.y) * area.height) / 2};
        return {center.x - half.x, center.y - half.y, half.x * 2, half.y * 2};
    }
    // Combines a child's placement, told in this one's axes, into one that is seen from outside.
    Placement operator*(const Placement& child) const {
        return {xAxis * child.xAxis.x + yAxis * child.xAxis.y, xAxis * child.yAxis.x + yAxis * child.yAxis.y,
                Apply(child.origin)};
    }
    // The point whose image p is; a flattened placement gives its origin.
    Vec3 Undo(Vec3 p) const {
        const float area = xAxis.x * yAxis.y - xAxis.y * yAxis.x;
        if (area == 0) return {0, 0, p.z - origin.z};
        const Vec2 d = p.xy() - origin.xy();
        return {(d.x * yAxis.y - d.y * yAxis.x) / area, (xAxis.x * d.y - xAxis.y * d.x) / area,
                p.z - origin.z};
    }
};

}  // namespace engine
