// Paints the grounds of battles; scripts/draw_battle_maps runs it. Places are tiles from the map's upper left
// corner, y down. Trees, rocks and houses are built as small models, whose pictures are set on the ground
// from back to front.
#include <array>
#include <fstream>
#include <iostream>
#include <set>
#include <sstream>

#include "models.h"
#include "noise.h"

namespace {

using enum Part::Shape;
// Model pictures are rendered at sharp / units = 1.8 pixels for each model unit, so trees and
// houses keep their size against the tiles when this changes.
constexpr int sharp = 72;     // pixels for each tile
constexpr float units = 40;  // a model's units for each tile

// Kinds of tiles; each value is the end of a tile's id.
enum Kind {
    // kinds is one past the last kind and sizes the array of shares, so a new kind must go before
    // it. The numbers must agree with the last two digits of the tile ids in the map files.
    plain = 1, grass, forest, waste, mountain, road, bridge, marsh, snowfield = 10, shallow = 14, deep, gate, court, wall = 19, village, camp, kinds
};
constexpr int snowyForest = 44;  // painted as forest beside snow, which it is
// Built tiles have hard edges and give no ground to their neighbours: SharesAt leaves them out,
// and Paint colors them with painters of their own.
bool IsBuilt(int kind) { return kind == bridge || kind == gate || kind == court || kind == wall; }
bool IsWater(int kind) { return kind == shallow || kind == deep; }

// Goes from 0 to 1 with a soft start and end. The limits may be given the other way round for a
// falling curve: Smooth(0.66, 0.54, x) is 1 up to 0.54, 0.5 at 0.60 and 0 from 0.66 on. They must
// differ, for their difference is divided by.
float Smooth(float from, float to, float x) {
    const float t = std::clamp((x - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}
// Colors are kept as floats where 1 is full, so that they can be multiplied and mixed; 0x8A
// becomes 138 / 255 = 0.54. Write brings them back to bytes.
Vec Hex(unsigned rgb) {
    return Vec{static_cast<float>(rgb >> 16), static_cast<float>(rgb >> 8 & 255), static_cast<float>(rgb & 255)} * (1 / 255.0f);
}
// Each octave is turned, or the noise's grid would show.
float Ridges(Vec at) {
    // Folding the noise at its middle makes sharp crests: a value of 0.5 gives the full share, 0
    // or 1 gives none. The five shares add up to about 1.07 and are not scaled back to 1.
    float sum = 0, share = 0.55f, size = 1.1f;
    for (int i = 0; i < 5; ++i, size /= 2.1f, share /= 2) {
        const float c = std::cos(static_cast<float>(i) + 0.6f), s = std::sin(static_cast<float>(i) + 0.6f);
        sum += share * (1 - std::abs(2 * Noise((at.x * c - at.y * s) / size, (at.x * s + at.y * c) / size, 300 + i) - 1));
    }
    return sum;
}

struct Map {
    int columns = 0, rows = 0;
    std::vector<int> tiles;
    std::set<std::pair<int, int>> taken;  // tiles with objects of the battle

    // Reads the file line by line and finds elements only at the very start of a line. The line
    // with the counts must come before the tiles, as it sets the size of the vector that they are
    // written into.
    explicit Map(int id) {
        std::ifstream file("sample/Map/" + std::to_string(id) + ".xml");
        for (std::string line; std::getline(file, line);) {
            int kind, x, y;
            if (std::sscanf(line.c_str(), "<XCount>%d</XCount><YCount>%d", &columns, &rows) == 2) tiles.resize(static_cast<std::size_t>(columns * rows));
            // The object's id is read only to get past it; its place alone matters, since ThingsOn
            // leaves that tile empty.
            if (std::sscanf(line.c_str(), "<MapObject><Id>%d</Id><Position><X>%d</X><Y>%d", &kind, &x, &y) == 3) taken.emplace(x, y);
            // Only the last two digits of an id tell the kind. An id that ends in 44 is stored as
            // forest, and gets its snow back from IsSnowy through the snowfields near it.
            if (std::sscanf(line.c_str(), "<Tile><Id>%d</Id><Position><X>%d</X><Y>%d", &kind, &x, &y) == 3) tiles[static_cast<std::size_t>(y * columns + x)] = kind % 100 == snowyForest ? forest : kind % 100;
        }
    }
    // Places outside the map read the nearest tile of its rim, so the ground runs on past the
    // border and callers may look at neighbours without checks of their own.
    int At(int x, int y) const { return tiles[static_cast<std::size_t>(std::clamp(y, 0, rows - 1) * columns + std::clamp(x, 0, columns - 1))]; }
    bool IsSnowy(int x, int y) const {
        // Walks the tile and its eight neighbours: i = 0 is the upper left one, i = 4 the tile
        // itself, i = 5 the one to the right.
        for (int i = 0; i < 9; ++i)
            if (At(x + i % 3 - 1, y + i / 3 - 1) == snowfield) return true;
        return false;
    }
    int At(Vec at) const { return At(static_cast<int>(std::floor(at.x)), static_cast<int>(std::floor(at.y))); }
};

// ---- The ground

Vec Meadow(Vec at, unsigned low, unsigned high) {
    // The factor and offset stretch the noise around its middle: 0.5 stays 0.5, while about 0.21
    // already gives the low color and 0.79 the high one. Sand does the same a little more gently.
    const Vec color = Mixed(Hex(low), Hex(high), Rough(at.x, at.y, 2.4f, 50) * 1.7f - 0.35f);
    // The noise runs faster down than across, which makes the specks wider than they are tall, as
    // ground seen at a slant.
    return color * (0.92f + 0.11f * Noise(at.x * 9, at.y * 15, 9) + 0.05f * Noise(at.x * 31, at.y * 47, 10));
}
Vec Sand(Vec at, unsigned low, unsigned high) {
    const Vec color = Mixed(Hex(low), Hex(high), Rough(at.x, at.y, 1.3f, 21) * 1.5f - 0.25f);
    return color * (0.93f + 0.07f * Noise(at.x * 12, at.y * 12, 3) + 0.05f * Noise(at.x * 33, at.y * 33, 4));
}
Vec Paving(Vec at, bool isWarm) {
    constexpr float high = 0.32f, wide = 0.46f;
    // Odd rows are moved by half a stone, so that joints do not line up from row to row.
    const float row = std::floor(at.y / high), x = at.x + (static_cast<int>(row) % 2 ? wide / 2 : 0);
    const float dx = x / wide - std::floor(x / wide), dy = at.y / high - row;
    // The distance to the nearest joint in tiles, not in parts of a stone, so that upright and
    // level joints come out equally wide. With dx = 0.1 and dy = 0.5 it is min(0.046, 0.16) =
    // 0.046.
    const float gap = std::min(std::min(dx, 1 - dx) * wide, std::min(dy, 1 - dy) * high);
    // Hashing the stone's column and row, not the place, gives a whole stone one tone.
    const float tone = Hash(static_cast<int>(std::floor(x / wide)), static_cast<int>(row), 7);
    const Vec stone = Mixed(Hex(isWarm ? 0xB9A37C : 0xA79E8B), Hex(isWarm ? 0xCDB992 : 0xC2B9A4), tone) * (0.92f + 0.13f * Rough(at.x, at.y, 0.35f, 71));
    // Joints are darkened to 0.74 and fade out by 0.02 of a tile; the last factor lightens the
    // stone's upper edge, where dy is 0.
    return stone * (0.74f + 0.26f * Smooth(0.004f, 0.02f, gap)) * (1 + 0.06f * Smooth(0.05f, 0.02f, dy * high));
}
// Depth goes from 0, the pale color, to 1, the dark one. Noise squeezed in y makes the waves long
// and flat.
Vec Water(Vec at, float depth) {
    const float wave = Rough(at.x, at.y * 3.4f, 1.1f, 41);
    Vec color = Mixed(Hex(0x83B7B4), Hex(0x2F6A86), depth) * (0.90f + 0.2f * wave);
    // About five crests to a tile from top to bottom, as 6.2832 is a full turn; the noise inside
    // the sine bends them. Only the top of the sine is lightened, and a second noise breaks the
    // lines into short pieces.
    const float crest = std::sin((at.y * 5.2f + 1.9f * Rough(at.x, at.y, 0.8f, 97)) * 6.2832f);
    if (crest > 0.9f) color = Mixed(color, Hex(0xE2F1EC), 0.42f * Smooth(0.9f, 1, crest) * Smooth(0.5f, 0.62f, Rough(at.x, at.y, 0.45f, 99)));
    return color;
}
Vec Planks(Vec at, bool isAcross) {
    // Counts boards, 7.5 to a tile, along the way over the bridge, so that each board lies square
    // to it. The grain changes slowly along a board and fast across it.
    const float along = (isAcross ? at.y : at.x) * 7.5f, part = along - std::floor(along);
    const int board = static_cast<int>(std::floor(along));
    const float grain = Noise((isAcross ? at.x : at.y) * 3, along * 4, 13);
    return Mixed(Hex(0x8A6238), Hex(0xB4875A), 0.6f * Hash(board, 5, 17) + 0.4f * grain) * (0.6f + 0.4f * Smooth(0.0f, 0.1f, std::min(part, 1 - part)));
}
// Grass has no case of its own and takes the default. Water and built tiles need none: Land skips
// the first, and SharesAt never counts the second.
Vec GroundOf(int kind, Vec at) {
    switch (kind) {
        case plain: return Meadow(at, 0x93904D, 0xB9B272);
        case forest: return Meadow(at, 0x49622F, 0x5F7A3C);
        case waste: return Sand(at, 0xA2814F, 0xC7A777);
        case mountain: return Sand(at, 0x8A7F63, 0xA89C80);
        case road: return Sand(at, 0xB99B69, 0xDAC492);
        case marsh: return Meadow(at, 0x525F3C, 0x6F7A4C);
        case snowfield: return Mixed(Hex(0xBFCBD9), Hex(0xF3F6F8), Rough(at.x, at.y, 1.5f, 8) * 1.6f - 0.2f);
        case village: return Sand(at, 0xA98B5C, 0xC4A878);
        case camp: return Sand(at, 0x9C8152, 0xB89D6E);
        default: return Meadow(at, 0x66813E, 0x93A55A);
    }
}

// The share of each kind of ground at a place: edges are soft, and wind like a path does.
std::array<float, kinds> SharesAt(const Map& map, Vec at) {
    std::array<float, kinds> shares{};
    // Reading the tiles at a place shifted by noise is what makes the borders wind. The same place
    // gives the same shift, so neighbouring pixels agree.
    const Vec bent = at + Vec{Rough(at.x, at.y, 0.9f, 11) - 0.5f, Rough(at.x, at.y, 0.9f, 17) - 0.5f} * 0.75f;
    const int column = static_cast<int>(std::floor(bent.x)), row = static_cast<int>(std::floor(bent.y));
    constexpr float soft = 0.42f;
    // One within 0.29 of a tile's middle, 0.5 on its edge and 0 from 0.71 on. Two neighbours thus
    // add up to 1 across their common edge, and no tile beyond the nine looked at can reach the
    // place.
    const auto inside = [&](float from) { return std::clamp(0.5f + (0.5f - std::abs(from)) / soft, 0.0f, 1.0f); };
    float all = 0;
    for (int y = row - 1; y <= row + 1; ++y)
        for (int x = column - 1; x <= column + 1; ++x) {
            int kind = map.At(x, y);
            // A bridge has no ground of its own. Over water or the bridge itself it counts as
            // shallow water, which then flows on beneath; seen from land it counts as road, so
            // that the path leads up to it.
            if (kind == bridge) kind = IsWater(map.At(at)) || map.At(at) == bridge ? shallow : road;
            // The floor of a forest near snow is snow; ThingsOn asks the same question to put
            // pines there.
            if (kind == forest && map.IsSnowy(x, y)) kind = snowfield;
            if (IsBuilt(kind)) continue;
            const float share = inside(bent.x - static_cast<float>(x) - 0.5f) * inside(bent.y - static_cast<float>(y) - 0.5f);
            shares[static_cast<std::size_t>(kind)] += share, all += share;
        }
    // Among built tiles alone nothing was counted; grass takes the whole share then, which also
    // keeps the next line from dividing by zero.
    if (all <= 0) shares[grass] = all = 1;
    for (float& share : shares) share /= all;
    return shares;
}
// Lays the ground in order: dry kinds mixed together, the road's edge, marsh pools, then the shore
// and water. Each step covers part of the one before, so the order matters.
Vec Land(const Map& map, Vec at) {
    std::array<float, kinds> shares = SharesAt(map, at);
    const float water = shares[shallow] + shares[deep], way = shares[road];
    float sum = 0;
    Vec color;
    for (int kind = 0; kind < kinds; ++kind) {
        const float share = shares[static_cast<std::size_t>(kind)];
        // Tiny shares are not worth the noise they cost, and water is laid over the dry ground
        // further down.
        if (share < 0.02f || IsWater(kind)) continue;
        // The fifth power narrows the soft border: shares of 0.6 and 0.4 weigh 0.078 and 0.010, or
        // 88 to 12 in a hundred. The lower weight for roads keeps them narrower than their tiles.
        const float weight = std::pow(share, 5.0f) * (kind == road ? 0.45f : 1.0f);
        color = color + GroundOf(kind, at) * weight, sum += weight;
    }
    // Where there is water alone, no dry kind was summed; this plain color only avoids a division
    // by zero and ends up under the water.
    color = sum > 0 ? color * (1 / sum) : Hex(0xC9BB88);
    if (way > 0.1f) color = color * (1 - 0.16f * Smooth(0.36f, 0.5f, way) * Smooth(0.66f, 0.54f, way));  // the road's edge is trodden lower
    if (shares[marsh] > 0.3f) {
        const float pool = Smooth(0.55f, 0.62f, Rough(at.x, at.y * 1.4f, 0.62f, 31)) * Smooth(0.4f, 0.8f, shares[marsh]);
        color = Mixed(color, Water(at, 0.35f) * 0.82f, pool * 0.85f);
    }
    if (water > 0.2f) {
        // As the share of water grows, sand comes from 0.24, wet sand from 0.40, water from 0.45,
        // and a broken line of foam around 0.5. Moving one of these limits means moving its
        // neighbours too.
        color = Mixed(color, Sand(at, 0xC2AE78, 0xE0D2A0), Smooth(0.24f, 0.40f, water));
        color = Mixed(color, Hex(0x9A8A5C), 0.6f * Smooth(0.40f, 0.46f, water));
        // Any water reaches a depth of 0.35 away from the shore; only deep tiles add the remaining
        // 0.65.
        const float depth = Smooth(0.48f, 0.9f, water) * 0.35f + 0.65f * Smooth(0.25f, 0.9f, shares[deep]);
        color = Mixed(color, Water(at, depth), Smooth(0.45f, 0.5f, water));
        color = Mixed(color, Hex(0xEAF3EC), 0.55f * Smooth(0.475f, 0.495f, water) * Smooth(0.53f, 0.51f, water) * Smooth(0.35f, 0.6f, Rough(at.x, at.y, 0.3f, 61)));
    }
    return color;
}

// ---- Walls and bridges, whose edges follow the tiles

Vec Wall(const Map& map, Vec at, int x, int y) {
    // Beyond the map's rim this reads the wall's own tile again, so a wall at the rim runs on out
    // of the picture without battlements there.
    const auto isWall = [&](int dx, int dy) { return map.At(x + dx, y + dy) == wall; };
    const float fx = at.x - static_cast<float>(x), fy = at.y - static_cast<float>(y);
    constexpr float face = 0.46f;  // the part of the tile that shows the wall's front
    const bool isFront = !isWall(0, 1) && y + 1 < map.rows;
    const auto masonry = [&](float px, float py, float tall) {
        const float row = std::floor(py / tall), shifted = px * 3.1f + (static_cast<int>(row) % 2 ? 0.5f : 0);
        // Gaps are measured in widths of a stone. Stones are 1 / 3.1 of a tile wide, so the
        // upright part is multiplied by tall * 3 to get nearly the same measure.
        const float gap = std::min(std::min(py / tall - row, 1 - py / tall + row) * tall * 3, std::min(shifted - std::floor(shifted), 1 - shifted + std::floor(shifted)));
        return (0.86f + 0.2f * Hash(static_cast<int>(std::floor(shifted)), static_cast<int>(row), 23)) * (0.72f + 0.28f * Smooth(0.02f, 0.09f, gap));
    };
    // The lowest 0.46 of a tile with no wall below shows the front, darker towards its foot.
    // Courses of 0.153 fit three times into it.
    if (isFront && fy > 1 - face) return Mixed(Hex(0x8A8172), Hex(0x6A6256), (fy - 1 + face) / face) * masonry(at.x, fy - 1 + face, 0.153f);
    // The way along the wall's top, between battlements.
    const float low = isFront ? 1 - face : 1;
    // The distance to the nearest open side. 9 stands for none and lies beyond all limits below,
    // so a tile among walls is walkway throughout.
    float rim = 9;
    if (!isWall(-1, 0) && x > 0) rim = std::min(rim, fx);
    if (!isWall(1, 0) && x + 1 < map.columns) rim = std::min(rim, 1 - fx);
    if (!isWall(0, -1) && y > 0) rim = std::min(rim, fy);
    if (isFront) rim = std::min(rim, low - fy);
    // Battlements are counted along the side that is nearest: by y at the left and right, by x
    // otherwise. There are three to a tile, each filling 0.62 of its step: x = 5.1 gives 0.3, a
    // tooth, and x = 5.25 gives 0.75, a gap.
    const bool isTooth = std::fmod(std::abs(rim == fx || rim == 1 - fx ? at.y : at.x) * 3, 1.0f) < 0.62f;
    if (rim < 0.14f) return Hex(isTooth ? 0xCFC6B2 : 0x948B7A) * (0.94f + 0.1f * Rough(at.x, at.y, 0.2f, 73)) * (isTooth ? 0.86f + 0.14f * Smooth(0, 0.03f, std::min(rim, 0.14f - rim)) : 1);
    return Mixed(Hex(0x9C9382), Hex(0xB0A794), Rough(at.x, at.y, 0.5f, 75)) * masonry(at.x, at.y, 0.25f) * (0.78f + 0.22f * Smooth(0.14f, 0.3f, rim));
}
// Takes the land already painted at this place as `under`, since the bridge's shadow only darkens
// it. Rails stand on sides with water; where the bridge meets land or another bridge, the planks
// run to the edge.
Vec Bridge(const Map& map, Vec at, int x, int y, Vec under) {
    const auto isOpen = [&](int dx, int dy) { return IsWater(map.At(x + dx, y + dy)) && x + dx >= 0 && y + dy >= 0 && x + dx < map.columns && y + dy < map.rows; };
    const float fx = at.x - static_cast<float>(x), fy = at.y - static_cast<float>(y);
    // Water at the left and none above or below means that people cross from top to bottom, and
    // the boards then lie from side to side.
    const bool isAcross = !(isOpen(0, -1) || isOpen(0, 1)) && isOpen(-1, 0);
    float rim = 9;
    if (isOpen(-1, 0)) rim = std::min(rim, fx);
    if (isOpen(1, 0)) rim = std::min(rim, 1 - fx);
    if (isOpen(0, -1)) rim = std::min(rim, fy);
    if (isOpen(0, 1)) rim = std::min(rim, 1 - fy);
    if (rim < 0.06f) return under * 0.62f;  // the bridge's shadow
    // Inside the shadow comes the rail, from 0.06 to 0.15 of a tile, with a darker post every half
    // tile; x + y works for rails in both directions.
    if (rim < 0.15f) return Mixed(Hex(0xC79A66), Hex(0x5A4028), Smooth(0.08f, 0.14f, rim)) * (std::fmod(std::abs(at.x + at.y) * 2, 1.0f) < 0.16f ? 0.72f : 1);
    return Planks(at, isAcross) * (0.76f + 0.24f * Smooth(0.15f, 0.28f, rim));
}

// ---- Trees, rocks and houses

struct Thing {
    // Borrowed from Things, whose vectors must stay alive and unchanged while the thing is used.
    const Picture* picture;
    Vec at;  // the place of the thing's foot
    float tone = 1;
    bool isTurned = false;
};

// The look seeds the hash, so the same number builds the same tree. Every fourth look, and every
// snowy one, is a pine of stacked cones; the others are a crown of balls.
Model Tree(int look, bool isSnowy) {
    Model model{"", 52, 56, {}};
    model.isSnowy = isSnowy;
    const auto chance = [&](int what) { return Hash(look, what, 5); };
    if (look % 4 == 3 || isSnowy) {
        model.Add(box, {0, 0, 0}, {1.1f, 6, 1.1f}, wood);
        for (int i = 0; i < 4; ++i) model.Add(cone, {0, 4 + 5.0f * static_cast<float>(i), 0}, {8.6f - 1.9f * static_cast<float>(i) + chance(1), 8.5f, 0.3f}, leaves);
        return model;
    }
    model.Add(box, {0, 0, 0}, {1.3f, 9, 1.3f}, wood).Add(ball, {0, 13, 0}, {7, 0, 0}, leaves);
    for (int i = 0; i < 6; ++i) {
        // Six steps of 1.05 are about a full turn, so the outer balls stand all around the middle
        // one, each pushed a little by chance.
        const float turn = 1.05f * static_cast<float>(i) + chance(i), far = 4.2f + 1.6f * chance(i + 20);
        model.Add(ball, {far * std::cos(turn), 11 + 6 * chance(i + 10), far * std::sin(turn)}, {3.6f + 1.7f * chance(i + 30), 0, 0}, leaves);
    }
    return model;
}
// Looks 0 to 3 choose the roof, and odd ones are narrower but deeper than even ones. Only look 1
// has walls of wood.
Model House(int look, bool isSnowy) {
    Model model{"", 76, 68, {}};
    constexpr Stuff roofs[] = {tile, earth, slate, earth};
    model.roofs = roofs[look % 4], model.isSnowy = isSnowy;
    const float w = look % 2 ? 10.5f : 12.5f, d = look % 2 ? 8.5f : 8;
    model.House(0, 0, w, d, 9, 9, 1, look % 4 == 1 ? wood : plaster);
    return model.Add(box, {look % 2 ? -3.0f : 3.0f, 0, d}, {2, 6.5f, 0.9f}, dark);
}
Model Tent(int look) {
    Model model{"", 68, 66, {}};
    const Stuff cloth = look ? tile : canvas;
    // The upper cone starts at 8, where the lower one ends, and the ball sits on its tip at 8 + 10
    // = 18.
    model.Add(cone, {0, 0, 0}, {14, 8, 11.5f}, cloth).Add(cone, {0, 8, 0}, {14.6f, 10, 0.8f}, cloth).Add(box, {0, 0, 12.5f}, {2.6f, 7, 1.2f}, dark);
    return model.Add(ball, {0, 18, 0}, {1.5f, 0, 0}, gold);
}
Model Stones(int look) {
    Model model{"", 30, 26, {}};
    model.Add(cone, {0, 0, 0}, {3.6f, 4.0f + static_cast<float>(look), 1.4f}, rock);
    return model.Add(cone, {4.5f, 0, 1.5f}, {2.2f, 2.4f, 0.8f}, rock);
}

// Renders each model once; all maps of a run then share the pictures.
struct Things {
    std::vector<Picture> trees, pines, houses, tents, stones;
    std::vector<Picture> snowyHouses;
    Things() {
        constexpr float scale = sharp / units;
        for (int i = 0; i < 8; ++i) trees.push_back(Render(Tree(i, false), scale));
        for (int i = 0; i < 3; ++i) pines.push_back(Render(Tree(i, true), scale));
        for (int i = 0; i < 4; ++i) houses.push_back(Render(House(i, false), scale)), snowyHouses.push_back(Render(House(i, true), scale));
        for (int i = 0; i < 2; ++i) tents.push_back(Render(Tent(i), scale));
        for (int i = 0; i < 3; ++i) stones.push_back(Render(Stones(i), scale));
    }
};

std::vector<Thing> ThingsOn(const Map& map, const Things& from) {
    std::vector<Thing> things;
    for (int y = 0; y < map.rows; ++y)
        for (int x = 0; x < map.columns; ++x) {
            if (map.taken.contains({x, y})) continue;
            // Chance comes from the tile's place and a number for the question, so a map is
            // painted the same way in every run.
            const auto chance = [&](int what) { return Hash(x, y, what); };
            const auto put = [&](const std::vector<Picture>& pictures, float dx, float dy, int what) {
                // Uses three chances in a row: what for the look, what + 1 for the tone, what + 2
                // for the mirroring. Callers must leave that room, as the trees do with i * 3. A
                // chance of 0.6 with eight pictures gives 4.8, picture 4.
                const auto look = static_cast<std::size_t>(chance(what) * static_cast<float>(pictures.size()));
                things.push_back({&pictures[look], {static_cast<float>(x) + dx, static_cast<float>(y) + dy}, 0.78f + 0.22f * chance(what + 1), chance(what + 2) < 0.5f});
            };
            const bool isSnowy = map.IsSnowy(x, y);
            switch (map.At(x, y)) {
                case forest:
                    for (int i = 0; i < 8; ++i)
                        put(isSnowy ? from.pines : from.trees, 0.1f + 0.8f * (static_cast<float>(i * 3 % 4) + chance(i + 40)) / 4, 0.3f + 0.76f * (static_cast<float>(i) + chance(i + 50)) / 8, 60 + i * 3);
                    break;
                case village:
                    put(isSnowy ? from.snowyHouses : from.houses, 0.38f + 0.24f * chance(1), 0.5f + 0.16f * chance(2), 70);
                    // The tree uses the house's chance(1) again: below 0.5 the house stands left
                    // of the middle and the tree goes to the right, otherwise the reverse. Its
                    // foot is lower than the house's, so it is set in front.
                    if (chance(4) < 0.5f) put(isSnowy ? from.pines : from.trees, chance(1) < 0.5f ? 0.9f : 0.1f, 0.96f, 80);
                    break;
                case camp: put(from.tents, 0.5f + 0.16f * (chance(1) - 0.5f), 0.66f, 70); break;
                case grass:
                case plain:
                    if (chance(1) < 0.05f) put(from.stones, 0.2f + 0.6f * chance(2), 0.3f + 0.6f * chance(3), 70);
                    break;
                case waste:
                case snowfield:
                    if (chance(1) < 0.16f) put(from.stones, 0.2f + 0.6f * chance(2), 0.3f + 0.6f * chance(3), 70);
                    break;
                default: break;
            }
        }
    // Things with a higher foot are further back and must be set first, so that nearer ones cover
    // them.
    std::ranges::sort(things, {}, [](const Thing& thing) { return std::pair(thing.at.y, thing.at.x); });
    return things;
}

// ---- The picture

struct Painting {
    int width, height;
    std::vector<Vec> pixels;
    // Checks nothing; those who may leave the painting clip before they call.
    Vec& At(int x, int y) { return pixels[static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(x)]; }
};

void Set(Painting& painting, const Thing& thing) {
    const Picture& picture = *thing.picture;
    // The foot lies at the middle of the picture's width and 0.62 down its height, so the picture
    // is moved left and up by that much.
    const int left = static_cast<int>(thing.at.x * sharp) - picture.width / 2, top = static_cast<int>(thing.at.y * sharp - 0.62f * static_cast<float>(picture.height));
    // Starts inside the picture when it hangs over the painting's left or upper rim, and stops at
    // the right and lower ones.
    for (int y = std::max(0, -top); y < picture.height && top + y < painting.height; ++y)
        for (int x = std::max(0, -left); x < picture.width && left + x < painting.width; ++x) {
            const int column = thing.isTurned ? picture.width - 1 - x : x;
            const std::uint8_t* const pixel = &picture.colors[static_cast<std::size_t>((y * picture.width + column) * 4)];
            if (!pixel[3]) continue;
            const Vec color{static_cast<float>(pixel[0]), static_cast<float>(pixel[1]), static_cast<float>(pixel[2])};
            Vec& under = painting.At(left + x, top + y);
            under = Mixed(under, color * (thing.tone / 255), static_cast<float>(pixel[3]) / 255);
        }
}
// Blades of grass, reeds and flowers: short strokes, lighter at their tip.
void Stroke(Painting& painting, Vec foot, Vec way, Vec color, float strength) {
    // Two steps for each pixel of length leave no holes, and the added one keeps the division by
    // steps from meeting zero.
    const int steps = static_cast<int>(std::hypot(way.x, way.y) * sharp * 2) + 1;
    for (int i = 0; i <= steps; ++i) {
        const float t = static_cast<float>(i) / static_cast<float>(steps);
        const float x = (foot.x + way.x * t) * sharp, y = (foot.y + way.y * t) * sharp;
        // Shares the cover between two pixels side by side, which smooths thin upright blades: x =
        // 10.25 gives three quarters to pixel 10 and one to pixel 11.
        for (int k = 0; k < 2; ++k) {
            const int px = static_cast<int>(x) + k, py = static_cast<int>(y);
            if (px < 0 || py < 0 || px >= painting.width || py >= painting.height) continue;
            const float cover = strength * (k ? x - std::floor(x) : 1 - x + std::floor(x)) * 0.6f;
            painting.At(px, py) = Mixed(painting.At(px, py), color * (0.85f + 0.35f * t), cover);
        }
    }
}
void Plants(Painting& painting, const Map& map) {
    for (int y = 0; y < map.rows; ++y)
        for (int x = 0; x < map.columns; ++x) {
            const int kind = map.At(x, y);
            const int tufts = kind == grass ? 5 : kind == plain ? 4 : kind == marsh ? 9 : kind == forest ? 3 : 0;
            for (int i = 0; i < tufts; ++i) {
                // Sixteen keys for each tile keep its tufts, nine at most, apart from those of the
                // next tile.
                const auto chance = [&](int what) { return Hash(x * 16 + i, y, what); };
                const Vec at{static_cast<float>(x) + 0.12f + 0.76f * chance(1), static_cast<float>(y) + 0.16f + 0.76f * chance(2)};
                const bool isReed = kind == marsh, isFlower = kind == grass && chance(3) < 0.1f;
                const Vec color = isReed ? Mixed(Hex(0x3F4F26), Hex(0x8C8F4E), chance(4)) : kind == plain ? Hex(0x7F7B3A) : Mixed(Hex(0x50702E), Hex(0xB4C06C), chance(4) < 0.5f ? 0.0f : 0.8f);
                const float tall = isReed ? 0.19f : 0.08f;
                // Five blades fan out from almost one foot, the outer ones leaning further; y is
                // negative as it grows downwards.
                for (int blade = -2; blade <= 2; ++blade)
                    Stroke(painting, at + Vec{0.016f * static_cast<float>(blade), 0}, {0.018f * static_cast<float>(blade), -tall * (0.7f + 0.5f * Hash(i, blade, x + y))}, color, 0.9f);
                if (isFlower)
                    for (int k = 0; k < 4; ++k) Stroke(painting, at + Vec{0.09f * (chance(k + 5) - 0.5f), -0.05f - 0.07f * chance(k + 9)}, {0.02f, 0}, Hex(chance(14) < 0.5f ? 0xF2E6B0 : 0xE9B8A6), 1.6f);
            }
        }
}

Painting Paint(const Map& map, const Things& from) {
    Painting painting{map.columns * sharp, map.rows * sharp, {}};
    painting.pixels.resize(static_cast<std::size_t>(painting.width) * static_cast<std::size_t>(painting.height));
    // Heights are finished for the whole painting before any color, because the slope at a pixel
    // needs those of its neighbours.
    std::vector<float> heights(painting.pixels.size()), rocks(painting.pixels.size());
    const auto place = [](int x, int y) { return Vec{(static_cast<float>(x) + 0.5f) / sharp, (static_cast<float>(y) + 0.5f) / sharp}; };
    const auto index = [&](int x, int y) {
        return static_cast<std::size_t>(std::clamp(y, 0, painting.height - 1)) * static_cast<std::size_t>(painting.width) + static_cast<std::size_t>(std::clamp(x, 0, painting.width - 1));
    };
    // Calls paint for every pixel from six threads, each taking every sixth row. paint may write
    // only to its own pixel; the joins make sure one pass ends before the next reads its results.
    const auto forRows = [&](const auto& paint) {
        std::vector<std::thread> threads;
        for (int i = 0; i < 6; ++i)
            threads.emplace_back([=, &paint, &painting] {
                for (int row = i; row < painting.height; row += 6)
                    for (int x = 0; x < painting.width; ++x) paint(x, row);
            });
        for (std::thread& thread : threads) thread.join();
    };
    forRows([&](int x, int y) {
        const Vec at = place(x, y);
        const float high = Smooth(0.35f, 1, SharesAt(map, at)[mountain]);
        rocks[index(x, y)] = high;
        heights[index(x, y)] = Rough(at.x, at.y, 1.8f, 40) * 0.10f + (high > 0 ? high * (0.25f + Ridges(at)) * 0.62f : 0);
    });
    forRows([&](int x, int y) {
        const Vec at = place(x, y);
        const int column = x / sharp, row = y / sharp, kind = map.At(column, row);
        Vec color;
        if (kind == wall) {
            color = Wall(map, at, column, row);
        } else if (kind == gate || kind == court) {
            color = Paving(at, kind == gate);
        } else {
            color = Land(map, at);
            const float rock = rocks[index(x, y)], high = heights[index(x, y)];
            // Positive where the ground rises to the right or to the top of the picture; such
            // places are darkened further down and falling ones lightened. At the rim, index
            // repeats the last pixel.
            const float slope = (heights[index(x + 1, y)] - heights[index(x - 1, y)]) + 1.2f * (heights[index(x, y - 1)] - heights[index(x, y + 1)]);
            const Vec stone = Mixed(Hex(0x857A66), Hex(0xBDB3A0), Rough(at.x, at.y, 0.4f, 70));
            color = Mixed(color, stone, Smooth(0.26f, 0.42f, high) * Smooth(0.05f, 0.3f, rock));
            color = Mixed(color, Hex(0xF3F5F5), Smooth(0.80f, 0.88f, high));
            color = color * std::clamp(1 - slope * 9, 0.5f, 1.08f + 0.3f * rock);
        }
        if (kind == bridge) color = Bridge(map, at, column, row, color);
        // Walls throw their shadow to the right and below.
        if (kind != wall)
            for (const auto& [dx, dy, far] : {std::tuple(-1, 0, 0.22f), {0, -1, 0.3f}}) {
                // The distance from the side shared with the wall. Next to it the color falls to
                // 0.58; halfway through the shadow, at 0.11 of 0.22, to 0.79.
                const float away = dx ? at.x - static_cast<float>(column) : at.y - static_cast<float>(row);
                if (map.At(column + dx, row + dy) == wall && column + dx >= 0 && row + dy >= 0) color = color * (1 - 0.42f * (1 - Smooth(0, far, away)));
            }
        painting.At(x, y) = color * (0.95f + 0.09f * Rough(at.x, at.y, 5, 120));  // clouds pass
    });
    // Plants and things reach over into other tiles, so they are drawn after all ground is done,
    // in one thread; things come last and hide the plants behind them.
    Plants(painting, map);
    for (const Thing& thing : ThingsOn(map, from)) Set(painting, thing);
    return painting;
}

void Write(Painting& painting, const std::string& file, int less) {
    const int width = painting.width / less, height = painting.height / less;
    std::vector<std::uint8_t> data(static_cast<std::size_t>(width * height * 4), 255);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            Vec sum;
            // Averages a square of less by less pixels into one. With 6, a tile of 72 pixels
            // becomes 12 and no rest is left over.
            for (int i = 0; i < less * less; ++i) sum = sum + painting.At(x * less + i % less, y * less + i / less);
            sum = sum * (255.0f / static_cast<float>(less * less));
            std::uint8_t* const pixel = &data[static_cast<std::size_t>((y * width + x) * 4)];
            // Light and tips of grass can push a color above 1, which would wrap around in a byte
            // without the clamp.
            const auto byte = [](float v) { return static_cast<std::uint8_t>(std::clamp(v, 0.0f, 255.0f)); };
            pixel[0] = byte(sum.x), pixel[1] = byte(sum.y), pixel[2] = byte(sum.z);
        }
    Save("sample/TextureAtlas/" + file + ".jpg", data, width, height, true);
}

}  // namespace

int main() {
    LookFrom(0, 0.78f);  // people are seen from the front
    const Things things;
    // A line holds a map's id, the name of the big picture and any number of names for small ones.
    // The map is painted once, and the small pictures are made from the same painting.
    for (std::string line; std::getline(std::cin, line);) {
        std::istringstream words(line);
        int id = 0;
        std::string picture, small;
        words >> id >> picture;
        Painting painting = Paint(Map(id), things);
        Write(painting, "BattleMap/" + picture, 1);
        while (words >> small) Write(painting, "UI/Thousand/Minimaps/" + small, 6);
    }
}
