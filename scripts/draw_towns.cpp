// The places of the world map as small models, seen from above: scripts/draw_towns says how it is run. One
// unit is a pixel of the map at its nearest; pictures are twice as sharp. Roofs and banners take their
// owner's colour: a second picture tells where they are.
#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <string>
#include <thread>
#include <vector>

namespace {

struct Vec {
    float x = 0, y = 0, z = 0;
    friend Vec operator+(Vec a, Vec b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend Vec operator-(Vec a, Vec b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend Vec operator*(Vec a, float f) { return {a.x * f, a.y * f, a.z * f}; }
};
float Dot(Vec a, Vec b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
Vec Normal(Vec a) { return a * (1 / std::sqrt(std::max(Dot(a, a), 1e-12f))); }
float Mix(float a, float b, float t) { return a + (b - a) * t; }

enum Stuff { stone, plaster, wood, dark, gold, rock, earth, leaves, snow, canvas, fire, roof, banner };
struct Look {
    Vec color;
    float dye = 0;  // how much of the owner's colour it takes
};
constexpr Look looks[] = {
    {{0.80f, 0.76f, 0.68f}},      {{0.95f, 0.91f, 0.81f}}, {{0.50f, 0.34f, 0.22f}},
    {{0.17f, 0.13f, 0.11f}},      {{0.95f, 0.74f, 0.30f}}, {{0.60f, 0.56f, 0.50f}},
    {{0.66f, 0.53f, 0.35f}},      {{0.42f, 0.50f, 0.28f}}, {{0.96f, 0.97f, 0.98f}},
    {{0.93f, 0.87f, 0.72f}},      {{1.0f, 0.62f, 0.20f}},  {{0.72f, 0.72f, 0.74f}, 0.7f},
    {{0.88f, 0.88f, 0.88f}, 0.9f}};

struct Part {
    enum Shape { box, hip, cone, ball } shape;
    Vec at, half;  // its middle at the bottom; half its width, its whole height, half its depth
    Stuff stuff;
    float ridge = 0;  // how much of a roof's length is left at its top

    float Distance(Vec p) const {
        p = p - at;
        const float x = std::abs(p.x), z = std::abs(p.z);
        switch (shape) {
            case box: {
                const Vec d{x - half.x, std::abs(p.y - half.y / 2) - half.y / 2, z - half.z};
                const Vec out{std::max(d.x, 0.0f), std::max(d.y, 0.0f), std::max(d.z, 0.0f)};
                return std::sqrt(Dot(out, out)) + std::min(std::max({d.x, d.y, d.z}), 0.0f);
            }
            case hip: {  // its eaves turn up at the corners
                const float lift =
                    0.3f * half.y * std::pow(std::min(1.2f, x / half.x) * std::min(1.2f, z / half.z), 2.0f);
                const float y = p.y - lift, t = std::clamp(y / half.y, 0.0f, 1.0f),
                            slope = 1 - std::pow(1 - t, 1.55f);
                const float shorter = std::min(half.x, half.z);
                const float w = Mix(half.x, half.x > half.z ? half.x * ridge : 0.06f * shorter, slope);
                const float d = Mix(half.z, half.z > half.x ? half.z * ridge : 0.06f * shorter, slope);
                return std::max({x - w, z - d, -y - 1.6f, y - half.y}) * 0.5f;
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
    int width, height;
    std::vector<Part> parts;

    Model& Add(Part::Shape shape, Vec at, Vec half, Stuff stuff, float ridge = 0) {
        parts.push_back({shape, at, half, stuff, ridge});
        return *this;
    }
    // A house with its roof; more storeys get smaller.
    Model& House(float x, float z, float w, float d, float wall, float roofHeight, int storeys = 1,
                 Stuff walls = plaster, float y = 0) {
        for (int i = 0; i < storeys; ++i) {
            const bool isTop = i + 1 == storeys;
            Add(Part::box, {x, y, z}, {w, wall, d}, i == 0 && storeys > 1 ? stone : walls);
            if (storeys > 1 || wall > 12)
                Add(Part::box, {x, y + wall * 0.3f, z}, {w + 0.5f, wall * 0.16f, d + 0.5f}, wood);
            const float reach = 1.32f, height = isTop ? roofHeight : roofHeight * 0.6f;
            Add(Part::hip, {x, y + wall, z}, {w * reach + 2, height, d * reach + 2}, roof, 0.55f);
            if (isTop)
                Add(Part::box, {x, y + wall + height - 1, z},
                    {w > d ? w * reach * 0.55f : 1.2f, 2.2f, w > d ? 1.2f : d * reach * 0.55f},
                    storeys > 1 ? gold : roof);
            y += wall + height * (isTop ? 1 : 0.42f);
            w *= 0.72f, d *= 0.72f, wall *= 0.86f;
        }
        return *this;
    }
    Model& Tower(float x, float z, float w, float height, float roofHeight) {
        Add(Part::box, {x, 0, z}, {w, height, w}, stone);
        Add(Part::box, {x, height, z}, {w + 1.5f, 3, w + 1.5f}, stone);
        return Add(Part::hip, {x, height + 3, z}, {w * 1.45f, roofHeight, w * 1.45f}, roof, 0.1f);
    }
    Model& Wall(float x0, float z0, float x1, float z1, float height, Stuff stuff = stone) {
        const Vec middle{(x0 + x1) / 2, 0, (z0 + z1) / 2};
        const float thick = 3.2f, w = std::max(std::abs(x1 - x0) / 2, thick),
                    d = std::max(std::abs(z1 - z0) / 2, thick);
        Add(Part::box, middle, {w, height, d}, stuff);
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
        return Add(Part::box, {x, 0, z + 1}, {w * 0.36f, height * 0.72f, 9.4f}, dark);
    }
    Model& Flag(float x, float z, float height, float y = 0) {
        Add(Part::box, {x, y, z}, {0.8f, height, 0.8f}, wood);
        return Add(Part::box, {x + 7, y + height - 12, z}, {6.5f, 11, 0.7f}, banner);
    }
    Model& Tree(float x, float z, float size) {
        Add(Part::box, {x, 0, z}, {1.2f, size, 1.2f}, wood);
        return Add(Part::ball, {x, size * 1.5f, z}, {size, 0, 0}, leaves);
    }
    Model& Square(float w, float d, float height, float tower,
                  float towerHeight) {  // walls, their gate in front
        Wall(-w, -d, w, -d, height).Wall(-w, -d, -w, d, height).Wall(w, -d, w, d, height);
        Wall(-w, d, -w * 0.3f, d, height).Wall(w * 0.3f, d, w, d, height);
        for (const float x : {-w, w})
            for (const float z : {-d, d}) Tower(x, z, tower, towerHeight, tower * 1.5f);
        return *this;
    }
};

float Scene(const Model& model, Vec p, const Part** nearest = nullptr) {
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

const float turn = 0.5f, rise = 0.72f;  // of the eye
const Vec side{std::cos(turn), 0, std::sin(turn)};
const Vec look = Normal({std::sin(turn) * std::cos(rise), -std::sin(rise), -std::cos(turn) * std::cos(rise)});
const Vec up = Normal(
    {look.z * side.y - look.y * side.z, look.x* side.z - look.z* side.x, look.y* side.x - look.x* side.y});
const Vec sun = Normal({-0.7f, 1.5f, 0.5f});

float SunAt(const Model& model, Vec p) {
    float light = 1;
    for (float way = 2.5f; way < 90;) {
        const float near = Scene(model, p + sun * way);
        light = std::min(light, 7 * near / way);
        if (light < 0.02f) return 0;
        way += std::max(near, 1.2f);
    }
    return light;
}

struct Pixel {
    float r = 0, g = 0, b = 0, a = 0, dye = 0;
};
// The place is told from the model's middle; `rim` is how far from the picture's edge, where shadows have to
// end.
Pixel Trace(const Model& model, float x, float y, float rim) {
    const Vec from = side * x + up * y - look * 260;
    const Part* part = nullptr;
    float way = 0;
    for (int i = 0; i < 150 && way < 520; ++i) {
        const Vec p = from + look * way;
        if (p.y < 0) break;
        const float d = Scene(model, p, &part);
        if (d < 0.12f) {
            const auto at = [&](Vec shift) { return Scene(model, p + shift); };
            constexpr float e = 0.35f;
            const Vec normal = Normal({at({e, 0, 0}) - at({-e, 0, 0}), at({0, e, 0}) - at({0, -e, 0}),
                                       at({0, 0, e}) - at({0, 0, -e})});
            const float open =
                std::clamp(0.35f + 0.65f * (at(normal * 3) / 3 + at(normal * 9) / 9) / 2, 0.0f, 1.0f);
            const float sunny = std::max(0.0f, Dot(normal, sun)) * SunAt(model, p + normal * 0.4f);
            float light = (0.52f + 0.16f * normal.y) * open + 0.72f * sunny;
            const Vec q = p - part->at;
            if (part->stuff == roof && normal.y < 0.94f)
                light *=
                    std::fmod(
                        std::abs(std::abs(q.x) * part->half.z > std::abs(q.z) * part->half.x ? q.z : q.x),
                        3.4f) < 1.1f
                        ? 0.82f
                        : 1.04f;
            if (part->stuff == stone && std::abs(normal.y) < 0.5f)
                light *= std::fmod(q.y + 40, 5) < 0.8f ? 0.86f : 1;
            if (part->stuff == rock)
                light *= 0.9f + 0.2f * std::fabs(std::sin(q.x * 0.5f + q.y * 0.31f) *
                                                 std::sin(q.z * 0.43f - q.y * 0.37f));
            if (part->stuff == fire) light = 1.2f;
            const Look& l = looks[part->stuff];
            return {l.color.x * light, l.color.y * light, l.color.z * (light * 0.92f + 0.05f), 1, l.dye};
        }
        way += d;
    }
    const Vec ground = from + look * (-from.y / look.y);
    const float shade = 1 - SunAt(model, ground + Vec{0, 0.3f, 0});
    const float near = std::clamp(1 - Scene(model, ground) / 7, 0.0f, 1.0f);
    return {0.09f, 0.07f, 0.04f,
            std::max(0.5f * shade, 0.42f * near * near) * std::clamp(rim / 16, 0.0f, 1.0f), 0};
}

void Save(const std::string& file, std::vector<std::uint8_t>& data, int width, int height) {
    SDL_Surface* const picture =
        SDL_CreateRGBSurfaceWithFormatFrom(data.data(), width, height, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
    if (IMG_SavePNG(picture, file.c_str())) std::printf("can't write %s\n", file.c_str());
    SDL_FreeSurface(picture);
}

void Draw(const Model& model) {
    constexpr int sharp = 2, finer = 2;
    const int width = model.width * sharp, height = model.height * sharp;
    std::vector<std::uint8_t> colors(static_cast<std::size_t>(width * height * 4)), dyes = colors;
    std::vector<std::thread> threads;
    for (int worker = 0; worker < 6; ++worker)
        threads.emplace_back([&, worker] {
            for (int row = worker; row < height; row += 6)
                for (int column = 0; column < width; ++column) {
                    Pixel sum;
                    for (int i = 0; i < finer * finer; ++i) {
                        const float x =
                            static_cast<float>(column) + (static_cast<float>(i % finer) + 0.5f) / finer;
                        const float y =
                            static_cast<float>(row) + (static_cast<float>(i / finer) + 0.5f) / finer;
                        // The model's middle stands a little below the picture's.
                        const float rim =
                            std::min({x, y, static_cast<float>(width) - x, static_cast<float>(height) - y}) /
                            sharp;
                        const Pixel p = Trace(model, x / sharp - static_cast<float>(model.width) / 2,
                                              static_cast<float>(model.height) * 0.62f - y / sharp, rim);
                        sum = {sum.r + p.r * p.a, sum.g + p.g * p.a, sum.b + p.b * p.a, sum.a + p.a,
                               sum.dye + p.dye * p.a};
                    }
                    const auto at = static_cast<std::size_t>((row * width + column) * 4);
                    const auto byte = [](float v) {
                        return static_cast<std::uint8_t>(std::clamp(v, 0.0f, 1.0f) * 255);
                    };
                    if (sum.a < 0.02f) continue;
                    colors[at] = byte(sum.r / sum.a), colors[at + 1] = byte(sum.g / sum.a),
                    colors[at + 2] = byte(sum.b / sum.a);
                    colors[at + 3] = byte(sum.a / (finer * finer));
                    dyes[at] = byte(sum.dye / sum.a), dyes[at + 3] = 255;
                }
        });
    for (std::thread& thread : threads) thread.join();
    const std::string file = "sample/TextureAtlas/WorldMap/" + model.name;
    Save(file + ".png", colors, width, height);
    const bool isDyed =
        std::ranges::any_of(model.parts, [](const Part& part) { return looks[part.stuff].dye > 0; });
    if (isDyed && model.name.starts_with("Town")) Save(file + "_mask.png", dyes, width, height);
}

}  // namespace

int main() {
    using enum Part::Shape;
    Model huge{"Town/Town_0", 236, 190, {}};
    huge.Square(72, 56, 15, 9, 24).GateHouse(0, 56, 20, 20, 13, 2).House(0, -8, 27, 20, 19, 18, 3);
    huge.House(-45, -22, 13, 11, 12, 10)
        .House(45, -22, 13, 11, 12, 10)
        .House(-44, 22, 12, 10, 11, 9)
        .House(44, 22, 12, 10, 11, 9);
    huge.Flag(-20, 30, 34).Flag(20, 30, 34).Tree(-22, 40, 5).Tree(24, 14, 5);
    Draw(huge);
    Model large{"Town/Town_1", 200, 162, {}};
    large.Square(58, 45, 14, 8, 21).GateHouse(0, 45, 16, 17, 11, 2).House(0, -8, 22, 16, 16, 16, 2);
    large.House(-34, 14, 11, 9, 10, 8)
        .House(35, 12, 11, 9, 10, 8)
        .House(-36, -20, 10, 9, 10, 8)
        .Flag(24, 30, 30)
        .Tree(-18, 28, 5);
    Draw(large);
    Model medium{"Town/Town_2", 168, 134, {}};
    medium.Square(46, 35, 12, 7, 18)
        .GateHouse(0, 35, 13, 14, 10, 1)
        .House(0, -8, 18, 13, 14, 14, 2)
        .House(-26, 12, 9, 8, 9, 7)
        .Flag(22, 18, 27);
    Draw(medium);
    Model village{"Town/Town_3", 142, 106, {}};
    village.House(-4, -14, 16, 11, 11, 12)
        .House(-34, 4, 11, 9, 9, 9)
        .House(28, -2, 12, 9, 9, 9)
        .House(2, 20, 11, 9, 9, 9)
        .Tree(-18, -20, 6)
        .Tree(44, 12, 6)
        .Tree(-42, -14, 5)
        .Flag(14, 6, 25);
    Draw(village);
    Model hamlet{"Town/Town_4", 118, 90, {}};
    hamlet.House(-12, -8, 13, 10, 9, 10)
        .House(20, 0, 11, 8, 8, 8)
        .House(-6, 18, 10, 8, 8, 8)
        .Tree(8, -18, 6)
        .Tree(-32, 8, 6)
        .Flag(6, 8, 22);
    Draw(hamlet);
    Model gate{"Town/Gate", 176, 122, {}};
    gate.Wall(-66, 0, -26, 0, 20).Wall(26, 0, 66, 0, 20).Tower(-66, 0, 8, 25, 12).Tower(66, 0, 8, 25, 12);
    gate.Add(box, {0, 0, 0}, {27, 24, 13}, stone)
        .Add(box, {0, 0, 1}, {9, 17, 13}, dark)
        .House(0, 0, 22, 10, 11, 13, 2, plaster, 24)
        .Flag(-22, 16, 32)
        .Flag(22, 16, 32);
    Draw(gate);
    Model fort{"Town/Fort", 156, 112, {}};
    fort.Add(cone, {0, 0, 0}, {58, 9, 50}, earth);
    for (int i = 0; i < 30; ++i) {
        const float angle = static_cast<float>(i) / 30 * 6.2832f;
        if (std::abs(angle - 1.57f) > 0.2f)
            fort.Add(cone, {std::cos(angle) * 47, 8, std::sin(angle) * 47}, {3.4f, 17, 0.8f}, wood);
    }
    fort.House(-4, -10, 16, 11, 11, 11, 1, wood, 8)
        .Add(box, {26, 8, 12}, {5, 32, 5}, wood)
        .Add(hip, {26, 40, 12}, {9, 9, 9}, roof, 0.1f)
        .Flag(-24, 16, 26, 8);
    Draw(fort);
    Model port{"Town/Harbour", 172, 116, {}};
    port.House(-32, -16, 14, 10, 11, 11)
        .House(2, -20, 12, 9, 10, 10)
        .House(-52, 8, 10, 8, 9, 8)
        .Add(box, {16, 0, 18}, {5, 4, 30}, wood)
        .Add(box, {-12, 0, 14}, {26, 4, 5}, wood);
    port.Add(hip, {44, -2, 20}, {10, 0.5f, 22}, wood)
        .Add(box, {44, 0, 20}, {8, 7, 17}, wood)
        .Add(box, {44, 5, 20}, {0.9f, 44, 0.9f}, wood)
        .Add(box, {44, 16, 21}, {13, 24, 0.9f}, banner)
        .Add(box, {44, 7, 6}, {6, 5, 4}, plaster);
    port.Flag(-14, 0, 26).Tree(-46, -24, 6);
    Draw(port);
    Model hold{"Town/Hold", 156, 142, {}};
    hold.Add(cone, {0, 0, 0}, {54, 26, 36}, rock)
        .Add(cone, {-26, 0, -14}, {32, 48, 13}, rock)
        .Add(cone, {30, 0, 12}, {28, 20, 18}, rock)
        .Add(cone, {-30, 0, 16}, {24, 16, 14}, rock);
    hold.House(8, -4, 15, 11, 11, 12, 2, wood, 26)
        .Add(box, {-27, 48, -14}, {5, 14, 5}, wood)
        .Add(hip, {-27, 62, -14}, {9, 9, 9}, roof, 0.1f)
        .House(30, 14, 9, 7, 8, 7, 1, wood, 20)
        .Flag(-8, 18, 26, 24)
        .Tree(46, 20, 6)
        .Tree(-44, 22, 6);
    Draw(hold);

    // What waits beside the towns.
    Model camp{"Place/Bandit", 110, 84, {}};
    camp.Add(cone, {-14, 0, -4}, {19, 27, 1.5f}, canvas)
        .Add(cone, {20, 0, -8}, {15, 21, 1.5f}, canvas)
        .Add(box, {-14, 0, 12}, {4, 11, 4}, dark);
    camp.Add(cone, {8, 0, 16}, {6, 3, 5}, rock)
        .Add(cone, {8, 3, 16}, {4, 10, 0.3f}, fire)
        .Add(box, {34, 0, 10}, {0.9f, 32, 0.9f}, wood)
        .Add(box, {41, 20, 10}, {7, 11, 0.7f}, dark);
    Draw(camp);
    Model stele{"Place/Stone", 96, 84, {}};
    stele.Add(box, {0, 0, 0}, {20, 6, 14}, rock)
        .Add(box, {0, 6, 0}, {11, 32, 4}, stone)
        .Add(hip, {0, 38, 0}, {16, 7, 8}, rock, 0.5f)
        .Add(box, {0, 12, 1}, {7, 20, 3.6f}, rock)
        .Add(ball, {-28, 2, 10}, {7, 0, 0}, rock)
        .Add(ball, {28, 1, 12}, {5, 0, 0}, rock)
        .Tree(-26, -12, 7);
    Draw(stele);
    Model den{"Place/Wolf", 104, 80, {}};
    den.Add(cone, {0, 0, -4}, {32, 25, 13}, rock)
        .Add(cone, {-24, 0, 4}, {18, 16, 7}, rock)
        .Add(box, {4, 0, 16}, {8, 13, 14}, dark)
        .Tree(32, 6, 7)
        .Tree(-36, -10, 7)
        .Add(ball, {22, 1, 22}, {4, 0, 0}, stone);
    Draw(den);
    Model cart{"Place/Pedlar", 100, 76, {}};
    cart.Add(box, {0, 8, 0}, {20, 8, 10}, wood)
        .Add(hip, {0, 16, 0}, {20, 15, 12}, canvas, 0.9f)
        .Add(ball, {-12, 7, 11}, {6.5f, 0, 0}, dark)
        .Add(ball, {12, 7, 11}, {6.5f, 0, 0}, dark)
        .Add(box, {28, 9, 0}, {9, 2, 1}, wood)
        .Add(box, {-30, 0, 14}, {5, 9, 5}, gold)
        .Add(box, {-36, 0, 4}, {4, 7, 4}, wood);
    Draw(cart);
    for (int i = 1; i <= 3; ++i) {
        Model field{"Place/Field_" + std::to_string(i), 112, 84, {}};
        field.Add(cone, {0, 0, 0}, {34, 5, 30}, earth);
        for (int k = 0; k < 2 + i; ++k) {
            const float angle = static_cast<float>(k) / static_cast<float>(2 + i) * 6.2832f + 0.6f,
                        x = std::cos(angle) * 21, z = std::sin(angle) * 17;
            field.Add(box, {x, 5, z}, {0.9f, 32, 0.9f}, wood)
                .Add(box, {x + 6.5f, 23, z}, {6, 12, 0.7f}, k % 2 ? gold : canvas);
        }
        field.Add(cone, {0, 5, 0}, {11, 16, 1.5f}, canvas);
        Draw(field);
    }
}
