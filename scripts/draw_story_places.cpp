// Paints stages for the people of stories; scripts/draw_story_places runs it. A stage is measured in pixels
// of a screen of 1280 by 720. People stand between its lines 300 and 440; their words cover all below 460.
// The pictures of stories, matches and gates are parts of such paintings, each in its own light.
#include <cstdint>
#include <fstream>
#include <functional>
#include <set>

#include "models.h"
#include "noise.h"

namespace {

using enum Part::Shape;
// Things are built in units but placed in pixels. The size of 256 by 144 units gives the screen's
// 1280 by 720, so the three numbers have to change together.
constexpr float unit = 5;  // pixels; a person is 16 units tall
constexpr int width = 256, height = 144;

// Place and size are in pixels of the screen. The size is the reach at which the light has faded
// to nothing; up and down it reaches less far, as Paint stretches that distance.
struct Light {
    float x, y, size;
    Vec color = {1.0f, 0.55f, 0.2f};
};

// Gathers what a painting needs: a model of the things, the lights and a function for the ground.
// Nothing is drawn until Paint joins them. Most methods take the pixel where a thing stands and
// return the stage, so calls can be chained.
class Stage {
public:
    explicit Stage(const char* name) : m{name, width, height, {}} { m.roofs = tile, m.banners = fruit; }

    Vec day{1, 1, 1};  // the colour of the stage's light
    std::vector<Light> lights;
    // Has to be set before Paint, which calls it for each pixel; an empty function would throw. It
    // runs after the function that set it has returned, so it must not hold references to that
    // function's variables.
    std::function<Vec(float x, float y, Vec ground)> ground;  // the ground's colour at a pixel

    // Turns a pixel into a point of the ground. Pixel 640 is x 0 and row 446.4 is height 0; row
    // 300 lies 29.28 units above that.
    static Vec On(float x, float y) { return OnGround((x - 640) / unit, height * 0.62f - y / unit); }

    Stage& House(float x, float y, float w, float d, float wall, float roofHeight, int storeys = 1,
                 Stuff walls = plaster) {
        // The pixel marks the middle of the house, not its front. The door is therefore moved
        // forward by d, to the front wall.
        const Vec at = On(x, y);
        m.House(at.x, at.z, w, d, wall, roofHeight, storeys, walls);
        m.Add(box, {at.x, 0, at.z + d}, {2.6f, 12, 0.8f}, dark);  // the door
        return *this;
    }
    Stage& Tent(float x, float y, float size, Stuff cloth = canvas) {
        // The parts are stacked by shares of the size: the wall ends at 0.55, where the wider roof
        // begins, and the roof ends at 1.25. For a size of 20 that is 11 and 25, with the knob at
        // 25.6.
        const Vec at = On(x, y);
        m.Add(cone, at, {size, size * 0.55f, size * 0.86f}, cloth);
        m.Add(cone, {at.x, size * 0.55f, at.z}, {size * 1.06f, size * 0.7f, 0.8f}, cloth);
        m.Add(box, {at.x, 0, at.z + size * 0.92f}, {size * 0.2f, size * 0.5f, 1.4f}, dark);
        return Put(ball, {at.x, size * 1.28f, at.z}, {1.6f, 0, 0}, gold);
    }
    Stage& Tree(float x, float y, float size, bool isPine = false) {
        const Vec at = On(x, y);
        if (!isPine) {
            m.Tree(at.x, at.z, size);
            // A second, smaller ball of leaves at the left and in front keeps the crown from being
            // quite round.
            return Put(ball, {at.x - size * 0.6f, size * 1.2f, at.z + size * 0.3f}, {size * 0.62f, 0, 0},
                       leaves);
        }
        m.Add(box, at, {1.2f, size, 1.2f}, wood);
        // Three cones, each narrower and higher than the one before, start at 0.5, 1.05 and 1.6 of
        // the size. Each is 0.9 high, so they overlap, and a pine of size 13 is 32.5 units tall.
        for (int i = 0; i < 3; ++i) {
            const float t = static_cast<float>(i);
            m.Add(cone, {at.x, size * (0.5f + 0.55f * t), at.z},
                  {size * (0.8f - 0.2f * t), size * 0.9f, 0.3f}, leaves);
        }
        return *this;
    }
    Stage& Rock(float x, float y, float size) {
        const Vec at = On(x, y);
        return Put(cone, at, {size, size, size * 0.35f}, rock)
            .Put(cone, {at.x + size * 0.7f, 0, at.z + size * 0.3f}, {size * 0.6f, size * 0.55f, size * 0.2f},
                 rock);
    }
    // Cliffs from the left to the right, made of columns of stone: the further back, the higher.
    Stage& Cliffs(float y) {
        for (int row = 0; row < 3; ++row)
            for (int i = 0; i < 25; ++i) {
                // The numbers depend on the column, the row and the question asked, so the cliffs
                // are the same in each run. A different `what` gives each property a number of its
                // own.
                const auto chance = [&](int what) { return Hash(i, row, what); };
                const float t = static_cast<float>(row), bend = 26 * std::sin(static_cast<float>(i) * 0.55f);
                // Rows are 44 pixels apart and bend together. The base height grows by 13 units a
                // row, from 9 over 22 to 35, so the rows behind rise above those in front.
                const Vec at = On(52.0f * static_cast<float>(i) + 30 * chance(1), y - 44 * t + bend);
                Put(box, at, {5 + 4 * chance(2), 9 + 13 * t + 9 * chance(3), 5 + 3 * chance(4)}, earth);
            }
        return *this;
    }
    // The cloth hangs from 15 to 1 below the top, so a pole has to be taller than 15 to keep it
    // off the ground.
    Stage& Flag(float x, float y, float tall, Stuff cloth = fruit) {
        const Vec at = On(x, y);
        return Put(box, at, {0.7f, tall, 0.7f}, wood)
            .Put(box, {at.x + 5, tall - 15, at.z}, {4.4f, 14, 0.5f}, cloth)
            .Put(ball, {at.x, tall, at.z}, {1.3f, 0, 0}, gold);
    }
    Stage& Fence(float x0, float x1, float y) {
        // Posts stand 34 pixels apart from the left end, while the rails fill the whole length.
        // From 360 to 560 the last post is at 530. Both ends share a row, so one z serves for both
        // rails.
        for (float x = x0; x <= x1; x += 34) Put(box, On(x, y), {0.8f, 7, 0.8f}, wood);
        const Vec from = On(x0, y), to = On(x1, y);
        for (const float h : {2.6f, 5.2f})
            Put(box, {(from.x + to.x) / 2, h, from.z}, {(to.x - from.x) / 2, 0.9f, 0.5f}, wood);
        return *this;
    }
    Stage& Crate(float x, float y, float size = 3) {
        return Put(box, On(x, y), {size, size * 1.5f, size}, wood);
    }
    Stage& Fire(float x, float y, float size) {
        const Vec at = On(x, y);
        for (int i = 0; i < 5; ++i)
            Put(ball,
                {at.x + size * std::cos(1.26f * static_cast<float>(i)), 0,
                 at.z + size * std::sin(1.26f * static_cast<float>(i))},
                {size * 0.36f, 0, 0}, rock);
        // The light sits in the flames, not at their foot: the size is turned from units into
        // pixels and taken off y, as rows run down. A fire of size 6 shines from 30 pixels up and
        // reaches 372.
        lights.push_back({x, y - size * unit, size * 62});
        return Put(cone, at, {size * 0.62f, size * 1.9f, 0.2f}, fire)
            .Put(cone, {at.x + size * 0.4f, 0, at.z + 1}, {size * 0.4f, size * 1.1f, 0.1f}, fire);
    }
    Stage& Lantern(float x, float y, float tall = 19) {
        const Vec at = On(x, y);
        // The light sits at 0.8 of the pole, about where the lamp hangs: 76 pixels above the foot
        // of a lantern of 19.
        lights.push_back({x, y - tall * unit * 0.8f, 300, {1.0f, 0.62f, 0.28f}});
        return Put(box, at, {0.6f, tall, 0.6f}, wood)
            .Put(box, {at.x, tall - 7, at.z + 0.8f}, {2, 5, 2}, fire)
            .Put(hip, {at.x, tall - 2, at.z + 0.8f}, {3, 2.4f, 3}, dark);
    }
    // Takes a point of the model, not a pixel as the methods above do; pass the result of On to
    // stand something at a pixel.
    Stage& Put(Part::Shape shape, Vec at, Vec half, Stuff stuff, float ridge = 0) {
        m.Add(shape, at, half, stuff, ridge);
        return *this;
    }
    // Gives the places what the stage doesn't wrap, such as walls, towers and snow. These work in
    // units of the model.
    Model& model() { return m; }

    // Lays the rendered things over the ground by their alpha, adds the lamps' light to that of
    // the day, darkens the edges and bends bright tones down. The colours are changed in place,
    // and the result is opaque.
    Picture Paint() {
        Picture picture = Render(m, 4);
        // The 4 is the one given to Render, so a step in the painting is 1.25 pixels of the
        // screen: column 800 is x 1000. Ground and lights are computed in screen pixels.
        const float sharp = 4 / unit;  // of a pixel of the screen
        for (int row = 0; row < picture.height; ++row)
            for (int column = 0; column < picture.width; ++column) {
                const float x = static_cast<float>(column) / sharp, y = static_cast<float>(row) / sharp;
                std::uint8_t* const pixel =
                    &picture.colors[static_cast<std::size_t>((row * picture.width + column) * 4)];
                const auto part = [&](int i) { return static_cast<float>(pixel[i]) / 255; };
                Vec color = Mixed(ground(x, y, On(x, y)), {part(0), part(1), part(2)}, part(3));
                Vec light = day;
                for (const Light& lamp : lights) {
                    const float near =
                        std::max(0.0f, 1 - std::hypot(x - lamp.x, (y - lamp.y) * 1.3f) / lamp.size);
                    // Light multiplies the colour, while the line below adds a faint glow of its
                    // own, so that even black things shine near a lamp. Halfway out, near is 0.5:
                    // a quarter of the lamp's colour as light, but only 0.0125 of it as glow.
                    light = light + lamp.color * (near * near);
                    color = color + lamp.color * (0.10f * near * near * near);
                }
                // The lower edge is left out, so only the sides and the top grow dark. The 40
                // softens the top: at its middle the shade is about 0.68, against 0.62 at the
                // sides. From 260 pixels inwards there is none.
                const float rim = std::min({x, 1280 - x, y + 40}) / 260;
                const float shade = 0.62f + 0.38f * std::min(1.0f, rim);
                const float lit[] = {color.x * light.x, color.y * light.y, color.z * light.z};
                for (int i = 0; i < 3; ++i) {
                    // Values up to 0.6 stay as they are; what lies above is pressed into the
                    // remaining 0.4. A value of 1 becomes about 0.85, so several lamps together
                    // can't overflow the byte.
                    const float bright = std::max(0.0f, lit[i] * shade - 0.6f);  // never quite white
                    pixel[i] = static_cast<std::uint8_t>(
                        (std::clamp(lit[i] * shade, 0.0f, 0.6f) + 0.4f * (1 - std::exp(-bright / 0.4f))) *
                        255);
                }
                pixel[3] = 255;
            }
        return picture;
    }

private:
    Model m;
};

// ---- Grounds

Vec Grass(Vec at) {
    // The pattern follows the point of the ground, not the pixel. The factor and the offset spread
    // the roughness around its middle: 0.5 stays 0.5, but a sixth already gives the first colour.
    const Vec color =
        Mixed({0.36f, 0.47f, 0.24f}, {0.56f, 0.62f, 0.33f}, Rough(at.x, at.z, 26, 5) * 1.5f - 0.25f);
    return color * (0.93f + 0.10f * Noise(at.x * 1.1f, at.z * 1.1f, 9));
}
Vec Earth(Vec at) {
    const Vec color =
        Mixed({0.60f, 0.50f, 0.36f}, {0.74f, 0.64f, 0.47f}, Rough(at.x, at.z, 18, 21) * 1.4f - 0.2f);
    return color * (0.94f + 0.08f * Noise(at.x * 1.4f, at.z * 1.4f, 3));
}
Vec Water(Vec at) {
    // Stretching z makes the pattern change faster in depth than sideways, so waves lie flat
    // across the picture.
    const float wave = Rough(at.x, at.z * 3.2f, 14, 41);
    return Mixed({0.20f, 0.42f, 0.53f}, {0.42f, 0.66f, 0.73f}, wave * 1.7f - 0.45f);
}
Vec Paving(Vec at) {
    // Every other row of stones is moved by half a stone, 5.5 of 11. Rows below zero work too,
    // since -1 % 2 is -1 and so counts as odd.
    const float row = std::floor(at.z / 7), x = at.x + (static_cast<int>(row) % 2 ? 5.5f : 0.0f);
    const float gap =
        std::min(std::abs(std::remainder(at.z, 7.0f) + 3.5f), std::abs(std::remainder(x, 11.0f)));
    const float tone = Hash(static_cast<int>(std::floor(x / 11 + 0.5f)), static_cast<int>(row), 7);
    return Vec{0.71f, 0.67f, 0.59f} * (0.90f + 0.12f * tone) * (gap < 0.35f ? 0.82f : 1.0f) *
           (0.94f + 0.08f * Rough(at.x, at.z, 20, 3));
}
Vec Planks(Vec at) {
    // Planks are 4.2 wide and have their middle where the remainder is 0. Beyond 1.9 of the 2.1 to
    // the edge lies the dark seam, 0.4 wide between two planks.
    const float gap = std::abs(std::remainder(at.x, 4.2f));
    return Vec{0.52f, 0.38f, 0.25f} *
           (0.9f + 0.14f * Hash(static_cast<int>(std::floor(at.x / 4.2f + 0.5f)), 1, 5)) *
           (gap > 1.9f ? 0.72f : 1.0f);
}
// Two grounds, the second where `inside` is above 0; their border is no line.
Vec Blend(Vec a, Vec b, float inside, Vec at, float soft = 12) {
    // Half of each at the border, plus a shift by roughness of up to 23 either way. With a soft of
    // 12 and no shift, an inside of 3 gives 0.75. Callers pass values in the hundreds, so this
    // counts on Mixed to keep the share between 0 and 1.
    return Mixed(a, b, 0.5f + (inside + (Rough(at.x, at.z, 9, 77) - 0.5f) * 46) / soft);
}

// ---- The places

void Tent(Stage& s) {  // a camp in the evening
    s.day = {0.86f, 0.72f, 0.66f};
    s.ground = [](float x, float y, Vec at) {
        // The earth is an oval around (640, 390), 560 pixels to the sides and about 267 up and
        // down, before its border is roughened.
        return Blend(Grass(at), Earth(at), 560 - std::hypot(x - 640, (y - 390) * 2.1f), at, 60);
    };
    s.Tent(250, 190, 20).Tent(640, 150, 27).Tent(1040, 200, 20).Tent(60, 330, 17).Tent(1225, 350, 17);
    s.Flag(470, 215, 40).Flag(810, 215, 40);
    for (float x = 20; x < 1280; x += 26) s.Put(cone, Stage::On(x, 52), {2.4f, 21, 0.5f}, wood);
    for (int i = 0; i < 4; ++i)
        s.Put(box, Stage::On(360 + 14.0f * static_cast<float>(i), 250), {0.5f, 19, 0.5f}, stone);
    // The bar is centred on the four spears, which stand from 360 to 402, and has to move with
    // them.
    s.Put(box, Stage::On(381, 252) + Vec{0, 9, 0}, {6.5f, 1, 0.8f}, wood);
    s.Crate(905, 262, 4).Crate(948, 270, 3.4f).Crate(926, 284, 2.6f).Fire(640, 300, 6);
    s.Tree(150, 70, 12).Tree(1150, 66, 13);
}
void Castle(Stage& s) {  // the castle's yard, early in the morning
    s.day = {1.0f, 0.93f, 0.84f};
    s.ground = [](float, float, Vec at) { return Paving(at); };
    const Vec wall = Stage::On(640, 130);
    // The wall runs to 190 on both sides, well past the 128 units the picture shows, so its ends
    // stay out of sight.
    s.model()
        .Wall(-190, wall.z, 190, wall.z, 30)
        .Tower(-72, wall.z, 13, 40, 17)
        .Tower(72, wall.z, 13, 40, 17);
    s.model().GateHouse(0, wall.z + 2, 24, 30, 15, 2);
    s.House(150, 268, 22, 15, 16, 14).House(1150, 262, 22, 15, 16, 14);
    s.Flag(420, 250, 38).Flag(850, 250, 38).Tree(318, 240, 9).Tree(972, 238, 9);
    s.Crate(60, 400, 4).Crate(96, 420, 3).Crate(1215, 410, 4);
}
void LastNight(Stage& s) {  // the same yard when the enemy is within
    // Castle comes first, because it sets a day of its own that the next line replaces. The paving
    // and the buildings are kept.
    Castle(s);
    s.day = {0.26f, 0.28f, 0.46f};
    s.Fire(250, 330, 7).Fire(1050, 322, 8).Fire(700, 236, 5);
    // These are the pixels of the two houses in Castle and of its gate house, so they have to
    // follow when those move. A row above 200 marks the gate house, whose flames start higher. The
    // middle flame of three is the tallest, 15 against 11.
    for (const auto& [x, y] :
         {std::pair(150.0f, 268.0f), {1150.0f, 262.0f}, {640.0f, 140.0f}}) {  // on the roofs
        const Vec at = Stage::On(x, y);
        for (int i = -1; i < 2; ++i)
            s.Put(cone, {at.x + 9 * static_cast<float>(i), y < 200 ? 62.0f : 24.0f, at.z},
                  {4.4f, 15.0f - 4 * static_cast<float>(i * i), 0.2f}, fire);
        s.lights.push_back({x, y - 130, 300, {0.8f, 0.4f, 0.14f}});
    }
    s.lights.push_back({640, 380, 420, {0.34f, 0.2f, 0.1f}});  // the glow of the fires on the stones
}
void River(Stage& s) {  // reeds, and a forgotten boat
    s.day = {0.97f, 1.0f, 1.0f};
    // Pixels from the nearer bank: 92 in the middle of the winding river, 0 at its edge and
    // negative on land.
    const auto water = [](float x, float y) { return 92 - std::abs(y - 168 - 30 * std::sin(x / 260)); };
    // Copies water into the function, since the ground is painted after this function has ended.
    s.ground = [=](float x, float y, Vec at) {
        // The earth reaches 44 pixels further than the water, which is laid over it. At 100 pixels
        // from the middle, water gives -8 and the bank 36: a strip of bare earth.
        const Vec bank = Blend(Grass(at), Earth(at) * 1.05f, water(x, y) + 44, at, 22);
        return Blend(bank, Water(at), water(x, y), at, 5);
    };
    const Vec boat = Stage::On(860, 210);
    s.Put(box, boat, {15, 3.4f, 4.6f}, wood)
        .Put(box, boat + Vec{0, 2.2f, 0}, {13.4f, 1.6f, 3.2f}, dark)
        .Put(box, boat + Vec{-4, 2, 0}, {1.4f, 2, 4.8f}, wood);
    for (int i = 0; i < 64; ++i) {
        // Odd numbers stand on the near bank, even ones on the far bank. Both bend with the same
        // sine as the water and have to change with it.
        const float x = 1300 * Hash(i, 1, 3),
                    y = (i % 2 ? 276.0f : 82.0f) + 18 * Hash(i, 2, 3) + 30 * std::sin(x / 260);
        // Keeps the near bank open from 430 to 850, so that no reeds stand in front of the middle.
        if (i % 2 && std::abs(x - 640) < 210) continue;
        for (int k = -1; k < 2; ++k)
            s.Put(cone, Stage::On(x + 7 * static_cast<float>(k), y), {0.7f, 8 + 3 * Hash(i, k, 4), 0.1f},
                  i % 5 ? leaves : earth);
    }
    s.Tree(90, 316, 15)
        .Tree(1190, 330, 14)
        .Tree(210, 34, 11)
        .Tree(460, 26, 9)
        .Tree(1010, 40, 12)
        .Tree(1130, 30, 9);
    s.Rock(330, 290, 5).Rock(1010, 306, 4);
}
void MountainPath(Stage& s) {
    s.day = {0.93f, 0.97f, 1.06f};
    s.ground = [](float x, float y, Vec at) {
        const float path = 105 - std::abs(y - 380 + 60 * std::sin(x / 330 + 0.6f));
        const Vec scree =
            Mixed({0.46f, 0.47f, 0.42f}, {0.62f, 0.60f, 0.54f}, Rough(at.x, at.z, 15, 8) * 1.5f - 0.25f);
        // The order is from below to above: scree, then snow towards the top of the picture, then
        // the path, which stays clear of both.
        const Vec slope = Blend(scree, {0.88f, 0.91f, 0.95f}, 130 - y, at, 60);
        return Blend(slope, Earth(at) * 0.97f, path, at, 26);
    };
    // Set before anything is added to the model, as in Gate.
    s.model().isSnowy = true;
    s.Cliffs(150);
    s.Tree(210, 232, 13, true)
        .Tree(60, 262, 15, true)
        .Tree(400, 214, 11, true)
        .Tree(840, 206, 12, true)
        .Tree(1060, 228, 14, true)
        .Tree(1190, 270, 12, true);
    s.Rock(330, 262, 7).Rock(960, 258, 6).Rock(1240, 420, 12).Rock(30, 450, 12).Fence(500, 740, 236);
}
void Field(Stage& s) {
    s.day = {1.03f, 1.0f, 0.92f};
    s.ground = [](float x, float y, Vec at) {
        const float road = 60 - std::abs(y - 392 - 34 * std::sin(x / 300));
        Vec land = Grass(at);
        if (y < 246 + 10 * std::sin(x / 90)) {  // crops in their rows
            // The 20 keeps the number positive, as a negative remainder would reach outside the
            // array. An x of -100 gives 18.4, so 18 and the first crop; without the 20 it would be
            // -2.
            const int kind = static_cast<int>(std::floor(at.x / 62 + 20)) % 3;
            constexpr Vec crops[] = {{0.78f, 0.69f, 0.35f}, {0.50f, 0.60f, 0.29f}, {0.67f, 0.57f, 0.33f}};
            land = crops[kind] * (0.92f + 0.12f * std::sin(at.x * 1.3f)) *
                   (0.95f + 0.08f * Rough(at.x, at.z, 12, 2));
        }
        return Blend(land, Earth(at), road, at, 16);
    };
    s.House(210, 130, 17, 12, 13, 12)
        .House(420, 96, 15, 11, 12, 11, 1, wood)
        .House(1090, 120, 18, 12, 13, 12)
        .Tree(316, 120, 9)
        .Tree(960, 100, 11)
        .Tree(60, 180, 13)
        .Tree(1230, 170, 14);
    s.Fence(0, 520, 262).Fence(760, 1280, 262);
    const Vec cart = Stage::On(910, 306);
    s.Put(box, cart + Vec{0, 4, 0}, {8, 3, 5}, wood).Put(ball, cart + Vec{0, 6, 0}, {5.4f, 0, 0}, gold);
    for (const float z : {-5.0f, 5.0f}) s.Put(ball, cart + Vec{-2, 0.6f, z}, {3.2f, 0, 0}, dark);
}
void Village(Stage& s) {  // on the border, while it burns
    s.day = {0.46f, 0.38f, 0.44f};
    s.ground = [](float x, float y, Vec at) {
        const Vec dry =
            Mixed({0.55f, 0.47f, 0.27f}, {0.70f, 0.60f, 0.36f}, Rough(at.x, at.z, 20, 4) * 1.4f - 0.2f);
        // Burnt ground covers the upper part of the picture, and the road of earth is laid over
        // both.
        return Blend(Blend(dry, {0.20f, 0.16f, 0.14f}, 190 - y, at, 60), Earth(at), 90 - std::abs(y - 385),
                     at, 30);
    };
    s.House(170, 170, 19, 13, 14, 13)
        .House(470, 120, 18, 12, 14, 13)
        .House(820, 126, 18, 12, 14, 13)
        .House(1120, 180, 19, 13, 14, 13);
    s.Fire(300, 210, 9).Fire(640, 170, 10).Fire(980, 214, 9).Fire(70, 280, 6).Fire(1225, 290, 6);
    for (const auto& [x, y] :
         {std::pair(170.0f, 120.0f), {470.0f, 70.0f}, {1120.0f, 130.0f}}) {  // on the roofs
        // The rows in the list are 50 above those of the houses, which brings the flames back to
        // the houses' own places. The house at 820 is not on fire.
        const Vec at = Stage::On(x, y + 50);
        for (int i = -1; i < 2; ++i)
            s.Put(cone, {at.x + 8 * static_cast<float>(i), 22, at.z},
                  {4, 13.0f - 3 * static_cast<float>(i * i), 0.2f}, fire);
        s.lights.push_back({x, y - 60, 230, {0.7f, 0.36f, 0.12f}});
    }
    s.Fence(360, 560, 262).Crate(880, 270, 3.4f).Crate(740, 262, 2.6f);
}
void Bridge(Stage& s) {  // long, and both sides look at it
    s.day = {0.90f, 0.95f, 1.02f};
    const auto deck = [](float y) { return 96 - std::abs(y - 370); };
    s.ground = [=](float x, float y, Vec at) {
        // The deck is decided first and without a blend, so its edges are straight. Elsewhere
        // there is water, with grass from 560 pixels to either side of the middle.
        if (deck(y) > 0) return Planks(at);
        return Blend(Water(at), Grass(at), std::abs(x - 640) - 560, at, 8);
    };
    // The posts stand at row 268, just behind the deck's far edge at 274. The rails below reach
    // past both sides of the picture.
    for (float x = 10; x < 1280; x += 105)
        s.Put(box, Stage::On(x, 268), {1.5f, 11, 1.5f}, wood)
            .Put(ball, Stage::On(x, 268) + Vec{0, 11, 0}, {2, 0, 0}, gold);
    s.Put(box, Stage::On(640, 268) + Vec{0, 5, 0}, {140, 1.3f, 0.8f}, wood);
    s.Put(box, Stage::On(640, 268) + Vec{0, 8, 0}, {140, 1, 0.6f}, wood);
    for (const float x : {70.0f, 1210.0f}) {
        const Vec at = Stage::On(x, 222);
        s.model().Tower(at.x, at.z, 13, 34, 16);
    }
    s.Flag(225, 262, 34)
        .Flag(1045, 262, 34, slate)
        .Tree(20, 100, 12)
        .Tree(1262, 96, 12)
        .Rock(420, 130, 6)
        .Rock(860, 90, 7);
}
void Landing(Stage& s) {  // lanterns over dark water
    s.day = {0.34f, 0.40f, 0.60f};
    s.ground = [](float x, float y, Vec at) {
        const float shore = y - 270 - 14 * std::sin(x / 120);
        // The jetty is tested before the shore, so planks lie over the water without a soft
        // border. It ends at row 320, past the shore line, which swings between 256 and 284, and
        // so it meets the land.
        if (std::abs(x - 640) < 92 && y > 120 && y < 320) return Planks(at);
        return Blend(Water(at), Blend(Grass(at), Earth(at), 130 - std::abs(y - 390), at, 40), shore, at, 6);
    };
    s.House(170, 330, 23, 14, 16, 14, 2).House(1130, 320, 20, 14, 15, 14);
    for (const float x : {540.0f, 740.0f})
        for (const float y : {130.0f, 190.0f, 250.0f}) s.Put(box, Stage::On(x, y), {1.1f, 7, 1.1f}, wood);
    const Vec boat = Stage::On(880, 196);
    s.Put(box, boat, {17, 3.6f, 5}, wood)
        .Put(box, boat + Vec{0, 2.4f, 0}, {15, 1.6f, 3.4f}, dark)
        .Put(box, boat, {0.7f, 30, 0.7f}, wood)
        .Put(box, boat + Vec{0, 13, 0.6f}, {9, 13, 0.5f}, canvas);
    s.Lantern(520, 282)
        .Lantern(760, 282)
        .Lantern(330, 330, 21)
        .Lantern(975, 330, 21)
        .Tree(30, 230, 13)
        .Tree(1250, 230, 12);
    s.lights.push_back({860, 170, 150, {0.9f, 0.6f, 0.3f}});
}
void Feast(Stage& s) {  // one long table for two realms
    s.day = {0.74f, 0.62f, 0.66f};
    s.ground = [](float x, float y, Vec at) {
        return Blend(Grass(at), Earth(at), 600 - std::hypot(x - 640, (y - 340) * 2.0f), at, 50);
    };
    const Vec table = Stage::On(640, 236);
    s.Put(box, table + Vec{0, 5, 0}, {78, 1.6f, 7}, wood);
    // The table's top is at 6.6, 5 plus its thickness of 1.6, and plates and cups stand on that
    // height. Seven settings, 22 apart, fill its length of 156.
    for (int i = -3; i <= 3; ++i) {
        const float x = 22 * static_cast<float>(i);
        s.Put(box, table + Vec{x, 0, 4}, {1, 5, 1}, wood)
            .Put(cone, table + Vec{x - 6, 6.6f, 1}, {3, 1.6f, 3.8f}, plaster);
        s.Put(ball, table + Vec{x - 6, 8, 1}, {2.2f, 0, 0}, i % 2 ? fruit : gold)
            .Put(cone, table + Vec{x + 4, 6.6f, 2}, {1.6f, 5, 0.9f}, i % 2 ? slate : tile);
    }
    s.House(250, 120, 24, 14, 16, 14, 2)
        .House(1030, 120, 24, 14, 16, 14, 2)
        .Tree(640, 92, 15)
        .Tree(60, 180, 13)
        .Tree(1230, 180, 13);
    s.Flag(400, 196, 40)
        .Flag(866, 196, 40, slate)
        .Lantern(150, 300, 22)
        .Lantern(1130, 300, 22)
        .Lantern(480, 150, 24)
        .Lantern(800, 150, 24)
        .Fire(1190, 420, 5)
        .Fire(90, 420, 5);
}

// A gate in a wall, which an army has to pass. Its land is grass, forest, desert or snow.
void Gate(Stage& s, int land, bool hasFallen) {
    // The land is an index from 0 to 3 in the order named above, and it also picks from plants
    // below; other values would read outside that array.
    const bool isSnowy = land == 3;
    s.day = land == 1 ? Vec{0.86f, 0.95f, 0.92f} : Vec{1.0f, 0.96f, 0.90f};
    s.model().isSnowy = isSnowy;
    s.ground = [=](float x, float y, Vec at) {
        constexpr Vec white{0.86f, 0.89f, 0.94f}, grey{0.70f, 0.75f, 0.82f}, pale{0.82f, 0.70f, 0.48f},
            brown{0.70f, 0.56f, 0.37f};
        const float rough = Rough(at.x, at.z, 18, 8) * 1.5f - 0.25f;
        const Vec ground = isSnowy     ? Mixed(grey, white, rough)
                           : land == 2 ? Mixed(brown, pale, rough)
                                       : Grass(at) * (land == 1 ? 0.86f : 1.0f);
        // The road widens towards the viewer: 70 pixels to each side at row 200, about 164 at the
        // bottom.
        return Blend(ground, Earth(at) * (isSnowy ? 1.12f : 1.0f), 70 + (y - 200) * 0.18f - std::abs(x - 640),
                     at, 16);
    };
    const Vec wall = Stage::On(640, 250);
    s.model()
        .Wall(-190, wall.z, 190, wall.z, 26)
        .Tower(-58, wall.z, 13, 36, 16)
        .Tower(58, wall.z, 13, 36, 16);
    s.model().GateHouse(0, wall.z + 2, 25, 28, 15, 2);
    s.Flag(500, 300, 34).Flag(780, 300, 34);
    constexpr int plants[] = {6, 16, 0, 9};
    for (int i = 0; i < plants[land]; ++i) {
        // Plants alternate between the two sides and start 240 from the middle, clear of the road.
        // The land goes into the hash, so each has its own arrangement, the same when whole and
        // when fallen.
        const float x = 640 + (i % 2 ? 1.0f : -1.0f) * (240 + 330 * Hash(i, 1, land)),
                    y = 320 + 190 * Hash(i, 2, land);
        // In snow all are pines; in the forest the first of every three is a leafy tree.
        s.Tree(x, y, 10 + 5 * Hash(i, 3, land), isSnowy || (land == 1 && i % 3));
    }
    for (int i = 0; i < (land == 2 ? 9 : 4); ++i)
        s.Rock(640 + (i % 2 ? 1.0f : -1.0f) * (190 + 330 * Hash(i, 4, land)), 350 + 170 * Hash(i, 5, land),
               4 + 5 * Hash(i, 6, land));
    // What stands above is shared, so the whole and the fallen gate match in all but light and
    // fire.
    if (!hasFallen) return;
    s.day = s.day * 0.34f;
    s.Fire(430, 330, 9).Fire(700, 350, 8).Fire(880, 322, 10).Fire(560, 420, 5);
    // Here x is in units, as for the towers; the light needs pixels, so 58 becomes 640 + 290 =
    // 930.
    for (const float x : {-58.0f, 0.0f, 58.0f}) {  // on the roofs
        for (int i = -1; i < 2; ++i)
            s.Put(cone, {x + 8 * static_cast<float>(i), x == 0 ? 52.0f : 44.0f, wall.z},
                  {4.4f, 16.0f - 5 * static_cast<float>(i * i), 0.2f}, fire);
        s.lights.push_back({640 + x * unit, 60, 300, {0.8f, 0.4f, 0.14f}});
    }
    // Has to stay last, as the calls of Fire and the loop above add the lights it dims.
    for (Light& light : s.lights)
        light.color = light.color * 0.5f, light.size *= 0.8f;  // many lights would be too bright together
}

// The name is both the argument that picks a place in main and the name of the painting's file, by
// which the pictures below find it.
constexpr struct {
    const char* name;
    void (*build)(Stage&);
} places[] = {{"Tent", Tent},   {"Castle", Castle},      {"River", River},   {"MountainPath", MountainPath},
              {"Field", Field}, {"Village", Village},    {"Bridge", Bridge}, {"Landing", Landing},
              {"Feast", Feast}, {"LastNight", LastNight}};

// ---- Pictures

// A part of a painting: from (x, y), `wide` pixels of the screen to the right, or to the left when it is
// mirrored.
struct View {
    // A mirrored view starts at its right edge: x 1260 with a width of -760 runs left to 500.
    float x = 0, y = 0, wide = 1280;
    Vec light = {1, 1, 1};
};

std::vector<std::uint8_t> Cut(const Picture& painting, const View& view, int width, int height) {
    // The step is how many screen pixels one pixel of the cut spans, negative when mirrored.
    // Painting sizes may differ, so sharp brings screen pixels to the painting's own.
    const float step = view.wide / static_cast<float>(width),
                sharp = static_cast<float>(painting.width) / 1280;
    std::vector<std::uint8_t> colors(static_cast<std::size_t>(width * height * 4), 255);
    // A view that reaches past the painting repeats its edge instead of reading outside the array.
    const auto place = [](float at, int size) { return std::clamp(static_cast<int>(at), 0, size - 1); };
    for (int i = 0; i < width * height; ++i) {
        Vec sum;
        constexpr int finer = 3;
        // Averages nine samples, at 1/6, 1/2 and 5/6 of the pixel both ways, which keeps fine
        // detail from flickering into dots when the painting is made smaller.
        for (int k = 0; k < finer * finer; ++k) {
            const float x =
                view.x +
                (static_cast<float>(i % width) + (static_cast<float>(k % finer) + 0.5f) / finer) * step;
            const float y =
                view.y + (static_cast<float>(i / width) + (static_cast<float>(k / finer) + 0.5f) / finer) *
                             std::abs(step);
            const int at =
                place(y * sharp, painting.height) * painting.width + place(x * sharp, painting.width);
            const std::uint8_t* const pixel = &painting.colors[static_cast<std::size_t>(at) * 4];
            sum = sum + Vec{static_cast<float>(pixel[0]), static_cast<float>(pixel[1]),
                            static_cast<float>(pixel[2])} *
                            (1.0f / (finer * finer));
        }
        const float lit[] = {sum.x * view.light.x, sum.y * view.light.y, sum.z * view.light.z};
        // The light can be above 1, so the value is held to 255 before it becomes a byte.
        for (int k = 0; k < 3; ++k)
            colors[static_cast<std::size_t>(i * 4 + k)] = static_cast<std::uint8_t>(std::min(lit[k], 255.0f));
    }
    return colors;
}
void Cut(const Picture& painting, const View& view, const std::string& file, int width, int height) {
    std::vector<std::uint8_t> colors = Cut(painting, view, width, height);
    Save("sample/TextureAtlas/" + file + ".jpg", colors, width, height, true);
}

// Factors for red, green and blue, applied to a cut; they turn one painting into another time of
// day.
constexpr Vec dawn{1.16f, 0.98f, 0.86f}, dusk{1.10f, 0.78f, 0.70f}, night{0.50f, 0.60f, 0.92f},
    evening{1.0f, 0.82f, 0.86f};
// Names that begin with "Chart_" are saved twice by DrawPictures; the others are full paths below
// the atlas folder and saved once.
constexpr struct {
    const char *place, *file;
    View view;
    int width = 456, height = 252;
} pictures[] = {
    {"Tent", "Chart_1", {190, 0, 900, dawn}},
    {"MountainPath", "Chart_2", {60, 40, 820}},
    {"River", "Chart_3", {380, 0, 860}},
    {"MountainPath", "Chart_4", {1260, 20, -760, dusk}},
    {"Castle", "Chart_5", {230, 0, 820, dusk}},
    {"Castle", "UI/Chronicles/Chart/Chart_6", {160, 0, 960, dawn}},
    {"Village", "Chart_11", {120, 0, 900}},
    {"LastNight", "Chart_12", {190, 0, 900}},
    {"Bridge", "Chart_13", {0, 60, 900}},
    {"LastNight", "UI/Chronicles/Chart/Chart_14", {340, 0, 600}},
    {"Feast", "UI/Chronicles/Chart/Chart_15", {190, 0, 900}},
    {"Landing", "Chart_21", {330, 30, 800}},
    {"River", "UI/Chronicles/Chart/Chart_22", {1240, 0, -860, dusk}},
    {"Castle", "CutIn/Ending_6", {0, 0, 1280, dawn}, 1024, 576},
    {"LastNight", "CutIn/Ending_14", {}, 1024, 576},
    {"Feast", "CutIn/Ending_15", {}, 1024, 576},
    {"River", "CutIn/Ending_22", {0, 0, 1280, dusk}, 1024, 576},
    {"BattleMap_50", "UI/PVP/BattleMapImages/Annihilation_1", {206, 0, 868}, 684, 504},
    {"BattleMap_50", "UI/PVP/BattleMapImages/Competition_1", {206, 0, 868}, 684, 504},
    {"BattleMap_51", "UI/PVP/BattleMapImages/Competition_2", {20, 0, 1240}, 684, 504},
    {"Landing", "UI/PVP/BattleMapImages/PVPMapThumbnail_Random", {160, 0, 960, night}, 684, 504},
    {"Field", "UI/PVE/Arena/BattleMapImages/Arena_1", {1120, 0, -960}, 1024, 768},
    {"MountainPath", "UI/PVE/Arena/BattleMapImages/Arena_2", {160, 0, 960}, 1024, 768},
    {"Tent", "StageSelect/Chapter/ChapterImg01", {0, 0, 1280, evening}, 1024, 576},
    {"Bridge", "StageSelect/Chapter/ChapterImg02", {0, 0, 1280, evening}, 1024, 576},
};

// A place of stories, or a battle's map as scripts/draw_battle_maps has painted it.
Picture Painted(const std::string& place) {
    const std::string folder = place.starts_with("BattleMap_") ? "BattleMap/" : "EventMap/";
    // Reads a file, not the stage in memory, so the painting has to be saved before, in this run
    // or an earlier one.
    SDL_Surface* const file = IMG_Load(("sample/TextureAtlas/" + folder + place + ".jpg").c_str());
    // This format puts red, green, blue and alpha in that order in memory, which is how Cut reads
    // them.
    SDL_Surface* const image = SDL_ConvertSurfaceFormat(file, SDL_PIXELFORMAT_RGBA32, 0);
    const auto* const bytes = static_cast<const std::uint8_t*>(image->pixels);
    // The bytes are copied here, before the surfaces are freed. Cut counts four bytes a pixel and
    // no padding, so the pitch has to be four times the width.
    Picture painting{image->w, image->h, {bytes, bytes + image->pitch * image->h}, {}};
    SDL_FreeSurface(image);
    SDL_FreeSurface(file);
    return painting;
}

// A story's picture in the chart and in the description of its battle is the same.
void DrawPictures() {
    for (const auto& [place, file, view, width, height] : pictures) {
        const Picture painting = Painted(place);
        const std::string name = file;
        if (!name.starts_with("Chart_")) {
            Cut(painting, view, name, width, height);
            continue;
        }
        Cut(painting, view, "UI/Chronicles/Chart/" + name, width, height);
        // The second file takes the same view but stops after 180 rows, so it is the upper part of
        // the first. The 6 drops "Chart_": "Chart_11" becomes "Stage_11".
        Cut(painting, view, "StageSelect/Battle/Stage_" + name.substr(6), width, 180);
    }
}

void DrawCovers() {
    constexpr struct {
        const char *place, *name;
        View view;
    } covers[] = {{"Castle", "Cover_Dawn", {300, 10, 680, dawn}},
                  {"Bridge", "Cover_Roads", {0, 20, 1000, dusk}},
                  {"River", "Cover_River", {400, 0, 800, dusk}}};
    // Covers are stacked in one sheet, 256 rows apart: 252 of picture and 4 of gap.
    constexpr int width = 456, height = 252, gap = 4, step = height + gap;
    const std::string file = "sample/TextureAtlas/UI/StorybookCover/StorybookCover";
    std::vector<std::uint8_t> sheet;
    std::ofstream atlas(file + ".atlas");
    atlas << "# Covers of the storybooks, drawn by scripts/draw_story_places.\npixels-per-unit 200\n";
    for (const auto& [place, name, view] : covers) {
        // Written before the cover is added, so the sheet's size still gives its first row: 0, 256
        // and 512.
        atlas << name << " 0 " << sheet.size() / (width * 4) << ' ' << width << ' ' << height << '\n';
        const std::vector<std::uint8_t> colors = Cut(Painted(place), view, width, height);
        sheet.insert(sheet.end(), colors.begin(), colors.end());
        // Fills the gap with the cover's last four rows, so that smoothing at its lower edge
        // doesn't pick up the next cover.
        sheet.insert(sheet.end(), colors.end() - gap * width * 4, colors.end());
    }
    Save(file + ".jpg", sheet, width, step * static_cast<int>(std::size(covers)), true);
}

// Draws the gates of the thousand battle, whole and fallen; other screens use these pictures, too.
void DrawGates() {
    // The icons have numbers of their own: land 3 has "05", and "06" is made below from land 0.
    constexpr struct {
        int land;
        const char* icon;
    } gates[] = {{0, "01"}, {1, "02"}, {2, "03"}, {3, "05"}};
    for (const auto& [land, icon] : gates)
        for (const bool hasFallen : {false, true}) {
            // A new stage for each state, so no lights or things are left from the one before. It
            // is cut straight from memory and not saved whole under its own name.
            Stage stage("Gate");
            Gate(stage, land, hasFallen);
            const Picture painting = stage.Paint();
            const std::string folder = "UI/Thousand/Gate/", end = hasFallen ? "_destroyed" : "";
            Cut(painting, {290, 0, 700}, folder + "gate_" + std::to_string(land) + end, 320, 240);
            Cut(painting, {290, 0, 700}, folder + "icon_thousand_gate" + icon + end, 160, 120);
            // An empty view is the entire painting in its own light; the background exists only
            // for the whole gate.
            if (!hasFallen) Cut(painting, {}, "UI/Thousand/bg_" + std::to_string(land), 1024, 576);
            if (land == 0)
                Cut(painting, {290, 0, 700, dusk}, folder + "icon_thousand_gate06" + end, 160, 120);
        }
}

}  // namespace

int main(int count, char** arguments) {
    // Called once before any stage is built, so that placing and painting share one view.
    LookFrom(0, 0.66f);  // people are seen from the front
    // Without arguments everything is drawn. Otherwise the names choose, and an unknown one draws
    // nothing.
    const std::set<std::string> wanted(arguments + 1, arguments + count);
    for (const auto& [name, build] : places) {
        if (!wanted.empty() && !wanted.contains(name)) continue;
        Stage stage(name);
        build(stage);
        Picture painting = stage.Paint();
        Save("sample/TextureAtlas/EventMap/" + std::string(name) + ".jpg", painting.colors, painting.width,
             painting.height, true);
    }
    if (wanted.empty() || wanted.contains("gates")) DrawGates();
    // Comes after the places, whose saved files it cuts up. Painting one place alone leaves its
    // pictures as they were until "pictures" is asked for too.
    if (wanted.empty() || wanted.contains("pictures")) DrawPictures(), DrawCovers();
}
