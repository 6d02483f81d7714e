// Numbers from 0 to 1 that look like chance, but are the same in each run.
#pragma once

#include <cmath>
#include <cstdint>

inline float Hash(int x, int y, int seed) {
    std::uint32_t h = static_cast<std::uint32_t>(x) * 0x8DA6B343u ^
                      static_cast<std::uint32_t>(y) * 0xD8163841u ^
                      static_cast<std::uint32_t>(seed) * 0xCB1AB31Fu;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    h = (h ^ h >> 12) * 0x297A2D39u;
    return static_cast<float>((h ^ h >> 15) & 0xFFFFFF) / 0x1000000;
}
// Random values at whole numbers, with smooth changes between them.
inline float Noise(float x, float y, int seed) {
    const float fx = std::floor(x), fy = std::floor(y);
    const int ix = static_cast<int>(fx), iy = static_cast<int>(fy);
    float u = x - fx, v = y - fy;
    u = u * u * (3 - 2 * u), v = v * v * (3 - 2 * v);
    const float top = Hash(ix, iy, seed) * (1 - u) + Hash(ix + 1, iy, seed) * u;
    const float low = Hash(ix, iy + 1, seed) * (1 - u) + Hash(ix + 1, iy + 1, seed) * u;
    return top * (1 - v) + low * v;
}
// Noise like that of land: hills, with smaller hills on them.
inline float Rough(float x, float y, float size, int seed) {
    return 0.6f * Noise(x / size, y / size, seed) + 0.3f * Noise(x / size * 2.1f, y / size * 2.1f, seed + 1) +
           0.1f * Noise(x / size * 5, y / size * 5, seed + 2);
}
