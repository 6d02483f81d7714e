// Small models of boxes, roofs, cones and balls, seen from above as the map shows them. A script that
// includes this file builds models and draws their pictures. One unit is a pixel at the nearest.
#pragma once

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <string>
#include <thread>
#include <vector>

// Builds models out of simple solids and renders them by marching rays through their distance
// functions. A script fills a Model through its chained builders; Render then calls Trace for
// several samples of each pixel, and Trace walks along the view with Scene, which asks each Part
// for its distance. The same distances yield normals, shading and shadows. The result is a picture
// of colours and one of dye, which Save writes to files. All rays share the global axes set by
// LookFrom, so neither these nor the model may change while Render's threads run.
struct Vec {
    float x = 0, y = 0, z = 0;
    friend Vec operator+(Vec a, Vec b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vec operator-(Vec a, Vec b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vec operator*(Vec a, float f) { return {a.x * f, a.y * f, a.z * f}; }
};
inline float Dot(Vec a, Vec b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
// The lower bound keeps a zero vector from dividing by zero; it stays zero.
inline Vec Normal(Vec a) { return a * (1 / std::sqrt(std::max(Dot(a, a), 1e-12f))); }
inline float Mix(float a, float b, float t) { return a + (b - a) * t; }
inline Vec Mixed(Vec a, Vec b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }

// The values index looks, so a new stuff needs its entry there at the same place.
enum Stuff {
    stone,
    plaster,
    wood,
    dark,
    gold,
    rock,
    earth,
    leaves,
    snow,
    canvas,
    fire,
    roof,
    banner,
    tile,
    slate,
    water,
    paving,
    fruit,
    shingle
};
struct Look {
    Vec color;
    float dye = 0;  // how much of the owner's colour the stuff takes
};
// In the order of Stuff. Only roof and banner take dye, 0.7 and 0.9.
constexpr Look looks[] = {
    {{0.80f, 0.76f, 0.68f}},       {{0.95f, 0.91f, 0.81f}}, {{0.50f, 0.34f, 0.22f}},
    {{0.17f, 0.13f, 0.11f}},       {{0.95f, 0.74f, 0.30f}}, {{0.60f, 0.56f, 0.50f}},
    {{0.66f, 0.53f, 0.35f}},       {{0.42f, 0.50f, 0.28f}}, {{0.96f, 0.97f, 0.98f}},
    {{0.93f, 0.87f, 0.72f}},       {{1.0f, 0.62f, 0.20f}},  {{0.72f, 0.72f, 0.74f}, 0.7f},
    {{0.88f, 0.88f, 0.88f}, 0.9f}, {{0.60f, 0.23f, 0.17f}}, {{0.32f, 0.41f, 0.49f}},
    {{0.34f, 0.58f, 0.68f}},       {{0.78f, 0.70f, 0.55f}}, {{0.86f, 0.34f, 0.22f}},
    {{0.47f, 0.38f, 0.29f}}};

struct Part {
    enum Shape { box, hip, cone, ball } shape;
    // A cone reads half.x as its radius at the bottom and half.z as that at the top. A ball reads
    // only half.x, its radius, and has its centre at this point.
    Vec at, half;  // the middle of the part's bottom; half its width, its whole height, half its depth
    Stuff stuff;
    float ridge = 0;  // the share of a roof's length that is left at its top

    // Negative inside. Trace steps forward by this value, so one that is too large could carry a
    // ray through a thin part; hip and cone, whose raw values aren't true distances, are scaled
    // down for that reason.
    float Distance(Vec p) const {
        p = p - at;
        const float x = std::abs(p.x), z = std::abs(p.z);
        switch (shape) {
            case box: {
                // The excess over each face, with y measured from half the height, since a part
                // stands on its point. Outside, the length of the positive excesses counts;
                // inside, the nearest face.
                const Vec d{x - half.x, std::abs(p.y - half.y / 2) - half.y / 2, z - half.z};
                const Vec out{std::max(d.x, 0.0f), std::max(d.y, 0.0f), std::max(d.z, 0.0f)};
                return std::sqrt(Dot(out, out)) + std::min(std::max({d.x, d.y, d.z}), 0.0f);
            }
            case hip: {  // the eaves turn up at the corners
                // The product is 1 at a corner and 0 along the middle lines, so only corners rise,
                // by 0.3 of the height. The cap of 1.2 holds the lift to about 0.62 of the height
                // further out.
                const float lift =
                    0.3f * half.y * std::pow(std::min(1.2f, x / half.x) * std::min(1.2f, z / half.z), 2.0f);
                // The roof shrinks quickly at the eaves and slowly near the top, which gives a
                // hollow curve: at half the height, slope is already about 0.66.
                const float y = p.y - lift, t = std::clamp(y / half.y, 0.0f, 1.0f),
                            slope = 1 - std::pow(1 - t, 1.55f);
                const float shorter = std::min(half.x, half.z);
                // Only the longer side keeps its share of ridge. Halves of 20 and 10 with a ridge
                // of 0.55 end as 11 and 0.6 at the top; on a square base both shrink to 0.06 and
                // ridge has no effect.
                const float w = Mix(half.x, half.x > half.z ? half.x * ridge : 0.06f * shorter, slope);
                const float d = Mix(half.z, half.z > half.x ? half.z * ridge : 0.06f * shorter, slope);
                // The surface of a flat roof is nearer upwards than to the side.
                const float flat = 0.62f * half.y / std::hypot(half.y, shorter);
                // The 1.6 below the eaves gives the roof's edge some thickness.
                return std::max({x - w, z - d, -y - 1.6f, y - half.y}) * std::min(0.5f, flat);
            }
            case cone: {
                const float t = std::clamp(p.y / half.y, 0.0f, 1.0f);
                return std::max({std::hypot(p.x, p.z) - Mix(half.x, half.z, t), -p.y, p.y - half.y}) * 0.7f;
            }
            case ball:
                return (std::sqrt(Dot(p, p) + 1e-6f) - half.x);
        }
        return 1e9f;
    }
};

struct Model {
    std::string name;
    // The size of the picture in units, before Render scales it.
    int width, height;
    std::vector<Part> parts;
    // The builders read these when they are called, so set them before adding houses, towers or
    // flags. isSnowy counts only when the model is drawn.
    Stuff roofs = roof, banners = banner;
    bool isSnowy = false;

    Model& Add(Part::Shape shape, Vec at, Vec half, Stuff stuff, float ridge = 0) {
        parts.push_back({shape, at, half, stuff, ridge});
        return *this;
    }
    // A house with its roof; more storeys get smaller.
    Model& House(float x, float z, float w, float d, float wall, float roofHeight, int storeys = 1,
                 Stuff walls = plaster, float y = 0) {
        // The lowest of several storeys is of stone. With a wall and a roof height of 10 and two
        // storeys, the lower roof is 6 high and the second storey starts at 10 + 6 * 0.42 = 12.52,
        // sunk into that roof, with walls of 8.6.
        for (int i = 0; i < storeys; ++i) {
            const bool isTop = i + 1 == storeys;
            Add(Part::box, {x, y, z}, {w, wall, d}, i == 0 && storeys > 1 ? stone : walls);
            // Stands out by 0.5, or the wall's surface would hide the beam.
            if (storeys > 1 || wall > 12)
                Add(Part::box, {x, y + wall * 0.3f, z}, {w + 0.5f, wall * 0.16f, d + 0.5f}, wood);
            const float reach = 1.32f, height = isTop ? roofHeight : roofHeight * 0.6f;
            Add(Part::hip, {x, y + wall, z}, {w * reach + 2, height, d * reach + 2}, roofs, 0.55f);
            // A beam along the longer side. Its 0.55 matches the ridge given to the roof, so
            // change both together.
            if (isTop)
                Add(Part::box, {x, y + wall + height - 1, z},
                    {w > d ? w * reach * 0.55f : 1.2f, 2.2f, w > d ? 1.2f : d * reach * 0.55f},
                    storeys > 1 ? gold : roofs);
            y += wall + height * (isTop ? 1 : 0.42f);
            w *= 0.72f, d *= 0.72f, wall *= 0.86f;
        }
        return *this;
    }
    Model& Tower(float x, float z, float w, float height, float roofHeight) {
        Add(Part::box, {x, 0, z}, {w, height, w}, stone);
        Add(Part::box, {x, height, z}, {w + 1.5f, 3, w + 1.5f}, stone);
        return Add(Part::hip, {x, height + 3, z}, {w * 1.45f, roofHeight, w * 1.45f}, roofs, 0.1f);
    }
    Model& Wall(float x0, float z0, float x1, float z1, float height, Stuff stuff = stone) {
        // The box spans both ends along x and z, so a wall has to run along one of the axes; a
        // slanting one would fill the whole rectangle between its ends.
        const Vec middle{(x0 + x1) / 2, 0, (z0 + z1) / 2};
        const float thick = 3.2f, w = std::max(std::abs(x1 - x0) / 2, thick),
                    d = std::max(std::abs(z1 - z0) / 2, thick);
        Add(Part::box, middle, {w, height, d}, stuff);
        // With w and d at least 3.2 each, there is always one tooth or more. A wall 60 long gets
        // (30 + 3.2) / 6, so 5, placed at the middles of equal shares.
        const int teeth = static_cast<int>((w + d) / 6);
        for (int i = 0; i < teeth; ++i) {
            const float t = (static_cast<float>(i) + 0.5f) / static_cast<float>(teeth);
            Add(Part::box, {Mix(x0, x1, t), height, Mix(z0, z1, t)},
                {w > d ? 2.1f : thick, 3.2f, w > d ? thick : 2.1f}, stuff);
        }
        return *this;
    }
    Model& GateHouse(float x, float z, float w, float height, float roofHeight, int storeys) {
        House(x, z, w, 9, height, roofHeight, storeys);
        // The front of the dark box lies at z + 10.4, before the wall's 9 and the beam's 9.5, so
        // the opening shows; its back stays inside the house.
        return Add(Part::box, {x, 0, z + 1}, {w * 0.36f, height * 0.72f, 9.4f}, dark);
    }
    Model& Flag(float x, float z, float height, float y = 0) {
        Add(Part::box, {x, y, z}, {0.8f, height, 0.8f}, wood);
        // The cloth reaches from x + 0.5, within the pole, to x + 13.5, and ends 1 below the
        // pole's top.
        return Add(Part::box, {x + 7, y + height - 12, z}, {6.5f, 11, 0.7f}, banners);
    }
    Model& Tree(float x, float z, float size) {
        Add(Part::box, {x, 0, z}, {1.2f, size, 1.2f}, wood);
        // The crown spans 0.5 to 2.5 times size, so the trunk, as high as size, ends inside it.
        return Add(Part::ball, {x, size * 1.5f, z}, {size, 0, 0}, leaves);
    }
    Model& Square(float w, float d, float height, float tower,
                  float towerHeight) {  // walls, their gate in front
        Wall(-w, -d, w, -d, height).Wall(-w, -d, -w, d, height).Wall(w, -d, w, d, height);
        // The front is at +d, the side towards the viewer. The gap from -0.3 w to 0.3 w is left
        // open for a gate.
        Wall(-w, d, -w * 0.3f, d, height).Wall(w * 0.3f, d, w, d, height);
        for (const float x : {-w, w})
            for (const float z : {-d, d}) Tower(x, z, tower, towerHeight, tower * 1.5f);
        return *this;
    }
};

// The nearest surface of all parts; on a tie the part added first wins. For a model without parts
// it returns 1e9 and leaves nearest untouched.
inline float Scene(const Model& model, Vec p, const Part** nearest = nullptr) {
    float distance = 1e9f;
    for (const Part& part : model.parts) {
        const float d = part.Distance(p);
        if (d < distance) {
            distance = d;
            if (nearest) *nearest = &part;
        }
    }
    return distance;
}

// The viewer's axes: how far the view is turned to the side, and how steeply it looks down.
inline Vec side, look, up;
// A turn of 0 looks along -z, and rise is the angle downwards. Rise must not be 0, since finding a
// point of the ground divides by look.y. The result is always true and only lets the call
// initialize a variable.
inline bool LookFrom(float turn, float rise) {
    side = {std::cos(turn), 0, std::sin(turn)};
    look = Normal({std::sin(turn) * std::cos(rise), -std::sin(rise), -std::cos(turn) * std::cos(rise)});
    up = Normal({look.z * side.y - look.y * side.z, look.x * side.z - look.z * side.x,
                 look.y * side.x - look.x * side.y});
    return true;
}
// Sets the axes before main runs. A script that wants another view calls LookFrom again before
// rendering.
inline const bool looksAsTheMapDoes = LookFrom(0.5f, 0.72f);
// The point of the ground that is seen at x, y from the picture's middle, y up.
inline Vec OnGround(float x, float y) {
    const Vec from = side * x + up * y;
    // Follows the view until y is 0. Rays are parallel, so look is the same all over the picture.
    return from + look * (-from.y / look.y);
}
inline const Vec sun = Normal({-0.7f, 1.5f, 0.5f});

inline float SunAt(const Model& model, Vec p) {
    float light = 1;
    // Starts 2.5 away so that the surface doesn't shade itself, and gives up at 90, so things
    // further off cast no shadow. The least step of 0.35 keeps the walk from stalling beside a
    // surface.
    for (float way = 2.5f; way < 90;) {
        const float near = Scene(model, p + sun * way);
        // A near miss dims the light, more softly the further away it is: passing 1 unit from a
        // part at a way of 36 leaves half of the light.
        light = std::min(light, 18 * near / way);
        if (light < 0.02f) return 0;
        way += std::clamp(near * 0.7f, 0.35f, 9.0f);
    }
    return light;
}

struct Pixel {
    float r = 0, g = 0, b = 0, a = 0, dye = 0;
};
// x, y: from the model's middle; `rim`: how far from the picture's edge, where shadows have to end.
inline Pixel Trace(const Model& model, float x, float y, float rim) {
    // Rays start 260 before the plane through the origin and go up to 520, so a model has to lie
    // within that depth.
    const Vec from = side * x + up * y - look * 260;
    const Part* part = nullptr;
    float way = 0;
    for (int i = 0; i < 400 && way < 520; ++i) {
        const Vec p = from + look * way;
        if (p.y < 0) break;
        const float d = Scene(model, p, &part);
        if (d < 0.12f) {
            const auto at = [&](Vec shift) { return Scene(model, p + shift); };
            constexpr float e = 0.35f;
            // The distance grows fastest straight away from the surface, so differences along the
            // three axes give its direction.
            const Vec normal = Normal({at({e, 0, 0}) - at({-e, 0, 0}), at({0, e, 0}) - at({0, -e, 0}),
                                       at({0, 0, e}) - at({0, 0, -e})});
            // In the open the distance grows as fast as the way along the normal, and the result
            // is 1. In a corner it lags behind, and the light drops.
            const float open =
                std::clamp(0.35f + 0.65f * (at(normal * 3) / 3 + at(normal * 9) / 9) / 2, 0.0f, 1.0f);
            const float sunny = std::max(0.0f, Dot(normal, sun)) * SunAt(model, p + normal * 0.4f);
            float light = (0.52f + 0.16f * normal.y) * open + 0.72f * sunny;
            const Vec q = p - part->at;
            // Rows of tiles 3.4 wide, 1.1 of it darker. The comparison finds which side of the
            // roof this is, so that the grooves run down the slope; nearly level places get none.
            if ((part->stuff == roof || part->stuff == tile || part->stuff == slate || part->stuff == shingle) && normal.y < 0.94f)
                light *=
                    std::fmod(
                        std::abs(std::abs(q.x) * part->half.z > std::abs(q.z) * part->half.x ? q.z : q.x),
                        3.4f) < 1.1f
                        ? 0.82f
                        : 1.04f;
            // Courses of 5 units on upright faces only. The 40 keeps the argument of fmod positive
            // a little below the part's foot.
            if (part->stuff == stone && std::abs(normal.y) < 0.5f)
                light *= std::fmod(q.y + 40, 5) < 0.8f ? 0.86f : 1;
            if (part->stuff == rock)
                light *= 0.9f + 0.2f * std::fabs(std::sin(q.x * 0.5f + q.y * 0.31f) *
                                                 std::sin(q.z * 0.43f - q.y * 0.37f));
            if (part->stuff == fire) light = 1.2f;
            Look l = looks[part->stuff];
            if (model.isSnowy && part->stuff != water) {
                // Slopes with a normal.y up to 0.35 stay bare; from 0.725 on, the cover stays at
                // 0.75, so some of the stuff's colour still shows.
                const float cover = std::clamp((normal.y - 0.35f) * 2.0f, 0.0f, 0.75f);
                l.color = l.color * (1 - cover) + Vec{0.80f, 0.84f, 0.90f} * cover;
            }
            return {l.color.x * light, l.color.y * light, l.color.z * (light * 0.92f + 0.05f), 1, l.dye};
        }
        way += d;
    }
    // No part was hit, so only shade on the ground is left: a dark colour whose alpha is the
    // stronger of the sun's shadow and a darkening within 7 units of a part.
    const Vec ground = from + look * (-from.y / look.y);
    const float shade = 1 - SunAt(model, ground + Vec{0, 0.3f, 0});
    const float near = std::clamp(1 - Scene(model, ground) / 7, 0.0f, 1.0f);
    return {0.09f, 0.07f, 0.04f,
            std::max(0.5f * shade, 0.42f * near * near) * std::clamp(rim / 16, 0.0f, 1.0f), 0};
}

struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> colors, dyes;  // four bytes each: red, green, blue, alpha
};

// The model's origin stands in the middle, at 0.62 of the height from the top.
inline Picture Render(const Model& model, float sharp, int finer = 2) {
    Picture picture{static_cast<int>(static_cast<float>(model.width) * sharp),
                    static_cast<int>(static_cast<float>(model.height) * sharp),
                    {},
                    {}};
    const int width = picture.width, height = picture.height;
    // New bytes are zero, so pixels skipped below stay transparent in both pictures.
    picture.colors.resize(static_cast<std::size_t>(width * height * 4));
    picture.dyes = picture.colors;
    std::vector<std::thread> threads;
    // Each thread takes every sixth row and writes only its own pixels. worker is copied, because
    // the loop changes it while the threads run.
    for (int worker = 0; worker < 6; ++worker)
        threads.emplace_back([&, worker] {
            for (int row = worker; row < height; row += 6)
                for (int column = 0; column < width; ++column) {
                    Pixel sum;
                    const auto steps = static_cast<float>(finer);
                    // Samples lie at the middles of a grid within the pixel: with finer at 2, at
                    // 0.25 and 0.75 each way.
                    for (int i = 0; i < finer * finer; ++i) {
                        const float x =
                            static_cast<float>(column) + (static_cast<float>(i % finer) + 0.5f) / steps;
                        const float y =
                            static_cast<float>(row) + (static_cast<float>(i / finer) + 0.5f) / steps;
                        const float rim =
                            std::min({x, y, static_cast<float>(width) - x, static_cast<float>(height) - y}) /
                            sharp;
                        const Pixel p = Trace(model, x / sharp - static_cast<float>(model.width) / 2,
                                              static_cast<float>(model.height) * 0.62f - y / sharp, rim);
                        // Colours are weighted by alpha and divided by its sum later, so empty
                        // samples don't darken an edge. One solid sample of four keeps its full
                        // colour, with an alpha of 0.25.
                        sum = {sum.r + p.r * p.a, sum.g + p.g * p.a, sum.b + p.b * p.a, sum.a + p.a,
                               sum.dye + p.dye * p.a};
                    }
                    const auto at = static_cast<std::size_t>((row * width + column) * 4);
                    const auto byte = [](float v) {
                        return static_cast<std::uint8_t>(std::clamp(v, 0.0f, 1.0f) * 255);
                    };
                    // Also keeps the divisions below from dividing by zero.
                    if (sum.a < 0.02f) continue;
                    auto& colors = picture.colors;
                    colors[at] = byte(sum.r / sum.a), colors[at + 1] = byte(sum.g / sum.a),
                    colors[at + 2] = byte(sum.b / sum.a);
                    colors[at + 3] = byte(sum.a / (steps * steps));
                    picture.dyes[at] = byte(sum.dye / sum.a), picture.dyes[at + 3] = 255;
                }
        });
    // The threads write into picture, so all must end before it is returned.
    for (std::thread& thread : threads) thread.join();
    return picture;
}

inline void Save(const std::string& file, std::vector<std::uint8_t>& data, int width, int height,
                 bool isPhoto = false) {
    // The surface borrows the bytes of data instead of copying them, so data has to outlive it;
    // freeing the surface leaves them alone.
    SDL_Surface* const surface =
        SDL_CreateRGBSurfaceWithFormatFrom(data.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    // Both functions return 0 on success. A failure is printed, and the script goes on. JPEG has
    // no alpha, so transparency is lost there.
    if (isPhoto ? IMG_SaveJPG(surface, file.c_str(), 86) : IMG_SavePNG(surface, file.c_str()))
        std::printf("can't write %s\n", file.c_str());
    SDL_FreeSurface(surface);
}
