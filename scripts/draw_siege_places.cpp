// Builds the facilities of a guild's siege as small models, and the land on which they stand;
// scripts/draw_siege_places runs it. One unit is one of the screen's; pictures are twice as sharp.
#include "models.h"

namespace {

// The path is relative to the directory the program is started from. Its closing slash matters, as
// file names are joined on directly.
const std::string folder = "sample/TextureAtlas/UI/Guild/Siege/";

struct Place {
    float x, y;  // from the picture's middle, upwards
};
// The point of the ground that is seen at a place of the picture.
Vec Ground(Place place) {
    const float across = -look.z * side.x + look.x * side.z;  // both directions of the picture lie on the ground
    const Vec behind{look.x, 0, look.z};
    // One unit along the ground rises by this dot product in the picture, so the division turns a
    // height in the picture into a length on the ground: with a product of 0.5, a place 30 up lies
    // 60 away. A view in which the product is zero cannot be used.
    const float depth = place.y / Dot(up, Normal(behind));
    return side * place.x + Normal(behind) * (across > 0 ? depth : depth);
}

// Gives the corners of a grid fixed numbers from 0 to 1 and blends the four around (x, y). Nothing
// is drawn by chance, so a place has the same value in every run.
float Noise(float x, float y) {
    const auto at = [](int i, int k) {
        const auto n = static_cast<unsigned>(i * 374761393 + k * 668265263);
        return static_cast<float>((n ^ (n >> 13)) * 1274126177u >> 8 & 0xffff) / 65535;
    };
    // A floor instead of a plain cast gives places below zero the right cell: -0.25 lies in cell
    // -1 with a rest of 0.75.
    const float fx = std::floor(x), fy = std::floor(y), tx = x - fx, ty = y - fy;
    const int i = static_cast<int>(fx), k = static_cast<int>(fy);
    // This curve is flat at both ends, so the edges of the cells don't show: a rest of 0.25
    // becomes about 0.156.
    const float sx = tx * tx * (3 - 2 * tx), sy = ty * ty * (3 - 2 * ty);
    return Mix(Mix(at(i, k), at(i + 1, k), sx), Mix(at(i, k + 1), at(i + 1, k + 1), sx), sy);
}
// The weights 4, 2 and 1 add up to 7, so the result stays between 0 and 1 while finer layers count
// for less.
float Rough(float x, float y) { return (Noise(x, y) * 4 + Noise(x * 2.1f, y * 2.1f) * 2 + Noise(x * 4.3f, y * 4.3f)) / 7; }

// Measures to the stretch between a and b, not to the endless line. For (0, 0) to (10, 0), the
// place (13, 4) has a t of 1.3, which is held to 1, and so a distance of 5. The ends have to
// differ, or the division is by zero.
float ToLine(Place p, Place a, Place b) {
    const float dx = b.x - a.x, dy = b.y - a.y;
    const float t = std::clamp(((p.x - a.x) * dx + (p.y - a.y) * dy) / (dx * dx + dy * dy), 0.0f, 1.0f);
    return std::hypot(p.x - a.x - dx * t, p.y - a.y - dy * t);
}

// Where the screens put the facilities, by their slots; roads join those that belong together.
constexpr Place places[] = {{-230, 40}, {230, 40}, {-120, -84}, {120, -84}, {-330, 166}, {-330, -116}, {330, 166}, {330, -116}, {0, 130}};
// Pairs of indices into places, counted from 0: {0, 8} joins (-230, 40) with (0, 130).
constexpr int roads[][2] = {{0, 2}, {0, 4}, {0, 5}, {0, 8}, {1, 3}, {1, 6}, {1, 7}, {1, 8}};

// Works in two passes: trees and rocks are rendered alone, then the ground is painted pixel by
// pixel beneath them. Both passes measure from places and roads, which keeps the plants off the
// yards and roads that the second pass lays bare.
void DrawLand() {
    constexpr int width = 880, height = 560;
    Model land{"land", width, height, {}};
    // The fixed seed gives the same land in every run. Numbers are drawn in sequence, so one more
    // call of random, or another test before the last call, moves whatever is placed later.
    unsigned seed = 7;
    const auto random = [&] { return static_cast<float>((seed = seed * 1664525 + 1013904223) >> 8 & 0xffff) / 65535; };
    for (int i = 0; i < 420; ++i) {
        const Place place{(random() - 0.5f) * 900, (random() - 0.5f) * 580 - 60};
        const Place shown{place.x, place.y + 67};  // from the picture's own middle
        float free = 1e9f;
        // The factor of 1.3 makes the free space an oval: 92 to the sides, but only about 71 up
        // and down.
        for (const Place& taken : places) free = std::min(free, std::hypot(shown.x - taken.x, (shown.y - taken.y) * 1.3f) - 92);
        for (const auto& road : roads) free = std::min(free, ToLine(shown, places[road[0]], places[road[1]]) - 20);
        const float size = 6 + random() * 4;
        // The size is part of the test, so a tree of size 8 keeps its middle 28 from that of a
        // road. The roughness leaves clearings between groves.
        if (free < size || Rough(place.x / 90, place.y / 90) < 0.46f) continue;
        const Vec at = Ground(place);
        if (random() < 0.12f)
            land.Add(Part::cone, at, {size * 1.6f, size, size * 0.6f}, rock);
        else
            land.Tree(at.x, at.z, size);
    }
    Picture picture = Render(land, 2, 1);
    for (int row = 0; row < picture.height; ++row)
        for (int column = 0; column < picture.width; ++column) {
            // The halves match the 2 given to Render and have to change with it. Rows run down
            // while y runs up, so row 0 is y 280.
            const Place p{static_cast<float>(column) / 2 - width / 2.0f, height / 2.0f - static_cast<float>(row) / 2};
            float road = 1e9f;
            for (const auto& way : roads) road = std::min(road, ToLine(p, places[way[0]], places[way[1]]));
            road += (Rough(p.x / 22, p.y / 22) - 0.5f) * 12;
            float yard = 1e9f;
            // A yard is an oval as well, 72 to the sides and 45 up and down, with its middle 14
            // below the place. Inside it the value is negative.
            for (const Place& taken : places) yard = std::min(yard, std::hypot(p.x - taken.x, (p.y - taken.y + 14) * 1.6f) - 72);
            yard += (Rough(p.x / 30, p.y / 30) - 0.5f) * 26;
            const float tone = Rough(p.x / 120, p.y / 90), fine = Noise(p.x / 1.7f, p.y / 1.7f);
            Vec color{Mix(0.34f, 0.47f, tone), Mix(0.38f, 0.44f, tone), Mix(0.24f, 0.29f, tone)};
            // A road is fully bare up to 6 from its middle and fades out at 11; at 8.5 it is half
            // bare. Yards stop at 0.75, so roads still show where they cross them.
            const float bare = std::max(std::clamp((11 - road) / 5, 0.0f, 1.0f), std::clamp(-yard / 16, 0.0f, 0.75f));
            color = color * (1 - bare) + Vec{0.62f, 0.53f, 0.38f} * bare;
            color = color * (0.9f + 0.16f * fine);
            const float rim = std::min({p.x + width / 2.0f, width / 2.0f - p.x, p.y + height / 2.0f, height / 2.0f - p.y});
            const float shade = 0.55f + 0.45f * std::clamp(rim / 70, 0.0f, 1.0f);
            const auto at = static_cast<std::size_t>((row * picture.width + column) * 4);
            const float cover = static_cast<float>(picture.colors[at + 3]) / 255;
            const float ground[] = {color.x, color.y, color.z};
            // Without a plant the cover is 0 and the ground remains. The shade comes after the
            // mixing, so it darkens plants and ground alike towards the edges.
            for (std::size_t i = 0; i < 3; ++i)
                picture.colors[at + i] = static_cast<std::uint8_t>(
                    std::clamp(Mix(ground[i], static_cast<float>(picture.colors[at + i]) / 255, cover) * shade, 0.0f, 1.0f) * 255);
            picture.colors[at + 3] = 255;
        }
    Save(folder + "land.jpg", picture.colors, picture.width, picture.height, true);
}

// Unlike the land, a facility keeps its alpha, so it can be laid over the ground. The model's name
// becomes the file's name.
void Draw(const Model& model) {
    Picture picture = Render(model, 2);
    Save(folder + model.name + ".png", picture.colors, picture.width, picture.height);
}
// Red and blue would tell of a side, and facilities change sides.
Model Begin(int number) {
    Model model{"siege_" + std::to_string(number), 190, 156, {}};
    model.roofs = shingle, model.banners = gold;
    return model;
}

}  // namespace

int main() {
    using enum Part::Shape;
    Model west = Begin(1);
    west.Square(50, 36, 15, 9, 24).GateHouse(0, 36, 15, 16, 11, 2).House(0, -6, 20, 14, 15, 14, 2);
    west.Flag(-26, 14, 34).Flag(26, 14, 34);
    Draw(west);

    Model watch = Begin(2);
    for (int i = 0; i < 18; ++i) {
        // Stakes stand 20 degrees apart. A quarter turn, 1.57, points to positive z, where the way
        // in is left open: stakes 4 and 5, at 1.40 and 1.75, are left out.
        const float angle = static_cast<float>(i) / 18 * 6.2832f;
        if (std::abs(angle - 1.57f) > 0.25f) watch.Add(cone, {std::cos(angle) * 40, 0, std::sin(angle) * 30}, {3.2f, 17, 0.8f}, wood);
    }
    for (const float x : {-10.0f, 10.0f})
        for (const float z : {-10.0f, 10.0f}) watch.Add(box, {x, 0, z}, {2, 46, 2}, wood);
    // A part starts at its y and its second size is its full height: the floor at 46 is 3 high,
    // the room at 49 is 10 high, and so the roof starts at 59.
    watch.Add(box, {0, 24, 0}, {12, 2, 12}, wood).Add(box, {0, 46, 0}, {15, 3, 15}, wood).Add(box, {0, 49, 0}, {11, 10, 11}, plaster);
    watch.Add(hip, {0, 59, 0}, {19, 14, 19}, shingle, 0.1f).House(-24, 8, 9, 7, 8, 7).Flag(20, 12, 30);
    Draw(watch);

    Model east = Begin(3);
    east.Square(50, 36, 15, 9, 24).GateHouse(0, 36, 15, 16, 11, 2).House(-14, -8, 13, 11, 15, 12, 2).House(18, -6, 12, 11, 12, 11, 2);
    east.Flag(-26, 16, 32).Flag(28, 16, 32);
    Draw(east);

    Model barracks = Begin(4);
    barracks.House(-4, -24, 42, 9, 12, 11).House(-30, 6, 9, 20, 11, 10).House(28, 4, 12, 9, 10, 9);
    barracks.Add(cone, {6, 0, 26}, {13, 17, 1}, canvas).Add(cone, {34, 0, 30}, {12, 16, 1}, canvas).Flag(4, 6, 34);
    Draw(barracks);

    Model yard = Begin(5);
    yard.Add(box, {0, 0, 0}, {54, 1.5f, 36}, earth).House(-24, -22, 24, 9, 11, 10).House(36, -14, 10, 14, 10, 9);
    for (const float x : {-36.0f, -18.0f, 0.0f})  // targets
        yard.Add(box, {x, 1, 10}, {1, 14, 1}, wood).Add(ball, {x, 17, 10}, {6, 0, 0}, canvas).Add(ball, {x, 17, 13}, {3.6f, 0, 0}, fruit);
    yard.Add(box, {30, 1, 24}, {16, 2, 2}, wood).Add(box, {30, 9, 24}, {16, 1.5f, 1}, wood);
    for (const float x : {18.0f, 26.0f, 34.0f, 42.0f}) yard.Add(box, {x, 1, 24}, {0.8f, 24, 0.8f}, stone);
    yard.Flag(-48, 26, 34);
    Draw(yard);

    Model thorns = Begin(6);
    for (int ring = 0; ring < 2; ++ring)
        for (int i = 0; i < 26; ++i) {
            // The inner ring is turned by half a step, so its stakes show between the outer ones.
            // The gap takes two stakes from the outer ring and one from the inner.
            const float angle = (static_cast<float>(i) + 0.5f * static_cast<float>(ring)) / 26 * 6.2832f;
            const float reach = ring ? 0.74f : 1;
            if (std::abs(angle - 1.57f) > 0.2f)
                thorns.Add(cone, {std::cos(angle) * 56 * reach, 0, std::sin(angle) * 40 * reach}, {3, ring ? 15.0f : 21.0f, 0.3f}, wood);
        }
    thorns.House(0, -6, 15, 10, 11, 10, 1, wood).Add(box, {22, 0, 8}, {5, 26, 5}, wood).Add(hip, {22, 26, 8}, {9, 8, 9}, shingle, 0.1f).Flag(-18, 10, 30);
    Draw(thorns);

    Model castle = Begin(7);
    // The mound is 9 high, and the houses are given the same 9 as their last number; change them
    // together.
    castle.Add(cone, {0, 0, 0}, {66, 9, 60}, earth);
    castle.House(0, -8, 28, 20, 20, 17, 3, plaster, 9).House(-38, 8, 10, 9, 11, 9, 2, plaster, 9).House(38, 8, 10, 9, 11, 9, 2, plaster, 9);
    castle.Add(box, {0, 9, 24}, {12, 5, 8}, stone).Add(box, {0, 0, 38}, {9, 6, 14}, stone).Flag(-22, 26, 32, 8).Flag(22, 26, 32, 8);
    Draw(castle);

    Model engine = Begin(8);
    engine.Add(box, {0, 0, 0}, {50, 1.5f, 34}, earth).House(-32, -18, 13, 10, 10, 9);
    for (const float z : {-9.0f, 9.0f})
        engine.Add(box, {12, 4, z}, {28, 4, 2}, wood).Add(box, {6, 8, z}, {2, 26, 2}, wood).Add(ball, {-10, 5, z + 3}, {6.5f, 0, 0}, dark).Add(ball, {34, 5, z + 3}, {6.5f, 0, 0}, dark);
    // The arm reaches from x -16 to 44 over a bar at x 6. The stone lies at the end of the long
    // side, the counterweight hangs on the short one.
    engine.Add(box, {6, 32, 0}, {2, 2.5f, 12}, wood).Add(box, {14, 34, 0}, {30, 2.4f, 1.8f}, wood).Add(ball, {44, 35, 0}, {6, 0, 0}, rock).Add(box, {-13, 26, 0}, {6, 11, 6}, rock);
    engine.Add(ball, {-22, 5, 22}, {5, 0, 0}, rock).Add(ball, {-32, 5, 24}, {5, 0, 0}, rock).Add(ball, {-27, 12, 22}, {5, 0, 0}, rock).Flag(-46, 12, 30);
    Draw(engine);

    Model beacon = Begin(9);
    // The tower starts at 12, inside the mound of 14, so that no gap shows at its foot.
    beacon.Add(cone, {0, 0, 0}, {46, 14, 32}, rock).Add(box, {0, 12, 0}, {17, 24, 17}, stone).Add(box, {0, 36, 0}, {20, 4, 20}, stone);
    for (const float x : {-17.0f, 17.0f})
        for (const float z : {-17.0f, 17.0f}) beacon.Add(box, {x, 40, z}, {3, 5, 3}, stone);
    beacon.Add(cone, {0, 40, 0}, {9, 6, 12}, dark).Add(cone, {0, 46, 0}, {8, 17, 0.4f}, fire).Add(cone, {-4, 46, 2}, {5, 10, 0.3f}, fire).House(-38, 18, 9, 8, 8, 8).Flag(34, 18, 28);
    Draw(beacon);
    DrawLand();
}
