// Paints the world map; scripts/draw_world_map runs it. Places are pixels of the land, its upper left corner
// at `corner` of the picture that the tables speak of.
#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <functional>
#include <map>
#include <sstream>
#include <string>
#include <thread>
#include <vector>

#include "noise.h"

namespace {

struct Vec {
    float x = 0, y = 0;
    friend Vec operator+(Vec a, Vec b) { return {a.x + b.x, a.y + b.y}; }
    friend Vec operator-(Vec a, Vec b) { return {a.x - b.x, a.y - b.y}; }
    friend Vec operator*(Vec a, float f) { return {a.x * f, a.y * f}; }
};
float Length(Vec v) { return std::sqrt(v.x * v.x + v.y * v.y); }

// Positions in the tables count from the corner of a larger picture. ReadTables takes `corner` off
// once; from then on places are in pixels of the land, from 0 to 6170 across and 0 to 4120 down.
constexpr Vec corner{3059, 2036}, land{6170, 4120};
constexpr int columns = 6, rows = 4, tile = 1024, width = columns * tile, height = rows * tile;
// The picture is 6144 by 4096, so scale is about 1.004. One scale serves both directions, which
// keeps shapes true but ends the picture at 4096 * 1.004 = 4113, some 7 pixels above the land's
// lower end.
constexpr float scale = 6170.0f / width;  // pixels of the land for one of the picture

// ---- Colours

struct Color {
    float r = 0, g = 0, b = 0;
};
// Takes 0xRRGGBB: 0xC8503C becomes 200, 80, 60. Red isn't masked, so nothing may stand above the
// lowest 24 bits.
constexpr Color Hex(unsigned rgb) {
    return {static_cast<float>(rgb >> 16), static_cast<float>(rgb >> 8 & 255), static_cast<float>(rgb & 255)};
}
// The share is clamped, so callers may pass values beyond 0 and 1 without leaving the range
// between the two colours.
Color Mix(Color a, Color b, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t};
}
// The result isn't limited here; Picture::Set cuts it to 0 to 255. That is why sums of many
// colours can also be divided with it.
Color Lit(Color c, float light) { return {c.r * light, c.g * light, c.b * light}; }
// Runs from 0 at `from` to 1 at `to`, flat at both ends: Smooth(0, 150, 37.5) has t = 0.25 and
// gives 0.16. `from` must be below `to`, as equal ones divide by zero. For a fall instead of a
// rise, callers take 1 - Smooth.
float Smooth(float from, float to, float x) {
    const float t = std::clamp((x - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

// ---- Noise

float Rough(Vec at, float size, int octaves, int seed) {
    float sum = 0, share = 0.5f, all = 0;
    for (int i = 0; i < octaves; ++i, size /= 2, share /= 2) {
        sum += share * Noise(at.x / size, at.y / size, seed + i);
        all += share;
    }
    return sum / all;
}
// Noise without a preferred direction, which mountains would show.
float Slopes(float x, float y, int seed) {
    const float fx = std::floor(x), fy = std::floor(y);
    const int ix = static_cast<int>(fx), iy = static_cast<int>(fy);
    const float u = x - fx, v = y - fy;
    const auto corner = [&](int i, int j) {
        const float turn = Hash(ix + i, iy + j, seed) * 6.2831853f;
        return std::cos(turn) * (u - static_cast<float>(i)) + std::sin(turn) * (v - static_cast<float>(j));
    };
    // This curve has no slope and no curvature at 0 and 1. Simpler easing would leave creases
    // along the cells, which the shading by height differences would bring out.
    const auto ease = [](float t) { return t * t * t * (t * (t * 6 - 15) + 10); };
    const float s = ease(u), t = ease(v);
    return (corner(0, 0) * (1 - s) + corner(1, 0) * s) * (1 - t) +
           (corner(0, 1) * (1 - s) + corner(1, 1) * s) * t;
}
// Folds the noise at 0, so that its zero lines become crests of height 1 and everything else falls
// away from them. Sizes shrink by 2.05 rather than 2, because Slopes is 0 at all corners of its
// cells and those of successive octaves would otherwise coincide.
float Ridges(Vec at, float size, int octaves, int seed) {
    float sum = 0, share = 0.5f, last = 1;
    for (int i = 0; i < octaves; ++i, size /= 2.05f, share *= 0.5f) {
        float ridge = 1 - std::abs(Slopes(at.x / size, at.y / size, seed + i)) * 1.7f;
        // Squares the ridge to sharpen it but keeps its sign, as 1 - 0.7 * 1.7 can fall slightly
        // below 0.
        ridge *= std::abs(ridge);
        sum += share * ridge * last;
        // The next octave counts as much as this one rose: crests get fine detail and valleys stay
        // smooth.
        last = std::clamp(ridge * 1.6f, 0.0f, 1.0f);
    }
    return std::max(sum, 0.0f);
}

// Calls `paint` once for each row from six threads, in no fixed order, and returns when all rows
// are done. `paint` may therefore write to its own row alone and must only read what it shares
// with others.
void ForRows(int count, const std::function<void(int)>& paint) {
    std::vector<std::thread> threads;
    const int workers = 6;
    for (int i = 0; i < workers; ++i)
        threads.emplace_back([=, &paint] {
            // The threads take turns, the first with rows 0, 6, 12 and so on. Costly regions such
            // as mountains are thus spread over all of them.
            for (int row = i; row < count; row += workers) paint(row);
        });
    // The threads refer to the caller's `paint`, so none may outlive this call.
    for (std::thread& thread : threads) thread.join();
}

// ---- The tables

using Row = std::map<std::string, std::string>;
// Reads lines of cells parted by tabs. Lines are skipped until one starts with a cell that has a
// colon; its cells, cut before the colon, name the columns, and later lines become rows. A file
// that can't be opened gives no rows.
std::vector<Row> ReadTable(const std::string& name) {
    std::ifstream file("sample/PermanentData/" + name + ".asset");
    std::vector<std::string> names;
    std::vector<Row> rows;
    for (std::string line; std::getline(file, line);) {
        std::istringstream cells(line);
        Row row;
        int i = 0;
        for (std::string cell; std::getline(cells, cell, '\t'); ++i) {
            // A cell is a column's name only while no row exists, all cells before it were names
            // and the line has given no value. The last condition keeps a surplus cell with a
            // colon in the first row from becoming a new column.
            if (rows.empty() && !file.bad() && names.size() == static_cast<std::size_t>(i) && row.empty() &&
                cell.find(':') != cell.npos)
                names.push_back(cell.substr(0, cell.find(':')));
            else if (static_cast<std::size_t>(i) < names.size())
                row[names[static_cast<std::size_t>(i)]] = cell;
        }
        if (!row.empty()) rows.push_back(row);
    }
    return rows;
}
// An absent or empty cell counts as 0, which also covers empty cells at the end of a line, since
// getline doesn't deliver the last one. Text that doesn't begin with a number makes stoi throw.
int Number(const Row& row, const char* name) {
    const auto cell = row.find(name);
    return cell == row.end() || cell->second.empty() ? 0 : std::stoi(cell->second);
}

struct Town {
    // In pixels of the land, with `corner` already taken off.
    Vec at;
    int id, type, state, cloud, grade;
};
std::vector<Town> towns;
struct Road {
    // `bend` pulls the curve but doesn't lie on it: halfway the road is at a quarter of each end
    // plus half of `bend`.
    Vec from, to, bend;
    float fromShore, toShore;  // how far the land reaches around the road's ends
    Vec At(float t) const { return from * ((1 - t) * (1 - t)) + bend * (2 * t * (1 - t)) + to * (t * t); }
};
std::vector<Road> roads;
constexpr int harbour = 3;

// Fills `towns` before `roads`, because links name towns by id and `places` turns ids into
// indexes. Everything that is painted later rests on these two lists.
void ReadTables() {
    std::map<int, std::size_t> places;
    for (const Row& row : ReadTable("Towns")) {
        const Vec at = Vec{static_cast<float>(Number(row, "position_X")),
                           static_cast<float>(Number(row, "position_Y"))} -
                       corner;
        places[Number(row, "id")] = towns.size();
        towns.push_back({at, Number(row, "id"), Number(row, "type"), Number(row, "state"),
                         Number(row, "cloud"), Number(row, "grade")});
    }
    for (const Row& row : ReadTable("Worldmaps")) {
        std::istringstream links(row.at("link"));
        for (std::string link; std::getline(links, link, ',');) {
            // A link that is listed at both of its towns would make two roads. The one towards the
            // smaller id is dropped, so a link has to be listed at least at the town with the
            // smaller id.
            if (std::stoi(link) < Number(row, "id")) continue;
            const Town &a = towns[places[Number(row, "id")]], &b = towns[places[std::stoi(link)]];
            const Vec way = b.at - a.at, middle = (a.at + b.at) * 0.5f;
            // Moves the bend sideways by up to a quarter of the road's length, to either side; the
            // road itself strays half as far. The hash of the two ids makes the same road bend
            // alike in each run.
            const float turn = (Hash(a.id, b.id, 3) - 0.5f) * 0.5f;
            // A harbour keeps little land around it, so that the sea comes close.
            const auto shore = [](const Town& town) { return town.type == harbour ? 150.0f : 560.0f; };
            roads.push_back({a.at, b.at, middle + Vec{-way.y, way.x} * turn, shore(a), shore(b)});
        }
    }
}

// ---- Grids of values that change slowly, known every few pixels

struct Grid {
    // 6170 / 8 + 3 makes 774 columns, the last at 6184. The spare ones give At a neighbour to the
    // right and below for any place on the land.
    static constexpr int step = 8;
    static constexpr int across = 6170 / step + 3, down = 4120 / step + 3;
    std::vector<float> values = std::vector<float>(static_cast<std::size_t>(across) * down);

    // `ask` runs in several threads at once and may read other grids, provided that they are
    // already full.
    void Fill(const std::function<float(Vec)>& ask) {
        ForRows(down, [&](int y) {
            for (int x = 0; x < across; ++x)
                values[static_cast<std::size_t>(y) * across + x] =
                    ask({static_cast<float>(x * step), static_cast<float>(y * step)});
        });
    }
    // Blends the four values around the place: x = 20 is column 2.5, half of column 2 and half of
    // column 3. Places outside get the value of the nearest edge.
    float At(Vec at) const {
        // Stops at across - 2, so that x + 1 is still a column: at most 772 and 773. The same
        // holds for the rows.
        const float gx = std::clamp(at.x / step, 0.0f, across - 2.0f),
                    gy = std::clamp(at.y / step, 0.0f, down - 2.0f);
        const int x = static_cast<int>(gx), y = static_cast<int>(gy);
        const float u = gx - x, v = gy - y;
        const float* const corner = &values[static_cast<std::size_t>(y) * across + x];
        return (corner[0] * (1 - u) + corner[1] * u) * (1 - v) +
               (corner[across] * (1 - u) + corner[across + 1] * u) * v;
    }
};

// The distance to the piece between `a` and `b`, not to the endless line. `share` receives how far
// along the nearest point lies, 0 at `a` and 1 at `b`. The two ends must differ, as the squared
// length is a divisor.
float ToLine(Vec at, Vec a, Vec b, float& share) {
    const Vec way = b - a;
    share = std::clamp(((at.x - a.x) * way.x + (at.y - a.y) * way.y) / (way.x * way.x + way.y * way.y), 0.0f,
                       1.0f);
    return Length(at - a - way * share);
}
// Measures to eight straight pieces in place of the curve, which is near enough for a grid with
// steps of 8. `share` is not needed here.
float ToRoad(Vec at, const Road& road) {
    float nearest = 1e9f, share;
    constexpr int parts = 8;
    for (int i = 0; i < parts; ++i)
        nearest = std::min(nearest, ToLine(at, road.At(static_cast<float>(i) / parts),
                                           road.At(static_cast<float>(i + 1) / parts), share));
    return nearest;
}

// Land beyond the towns, and islands.
constexpr struct {
    float x, y, radius;
} wilds[] = {{2900, 420, 700},  {2000, 760, 460},  {3900, 560, 480},  {1500, 1500, 520}, {4100, 1850, 640},
             {4700, 1650, 520}, {4880, 2150, 420}, {1000, 2050, 420}, {2100, 1900, 520}, {5500, 820, 150},
             {5660, 1040, 90},  {5560, 3500, 130}, {5380, 3700, 80},  {520, 3420, 140},  {700, 3600, 90},
             {560, 1160, 150},  {5700, 2700, 110}, {3100, 3720, 100}};

Grid coast;  // the distance to the coast; above 0 at sea
// main fills both before Survey, which reads fromTown to hold back the bays.
Grid fromTown, fromRoad;
std::map<int, Grid> toState;  // the distance to each state's nearest town
constexpr int frontier = 4600019;

// Needs the towns, the roads and a full fromTown. Makes the coast and the grids of the states, on
// which MountainsAt, PaintAreas and PaintGround depend.
void Survey() {
    coast.Fill([](Vec at) {
        float nearest = 1e9f, share;
        for (const Road& road : roads) {
            const float distance = ToLine(at, road.from, road.to, share);
            // The width of the land changes evenly along the straight line between the towns.
            // Halfway from a harbour to another town it is 150 + (560 - 150) / 2 = 355.
            nearest = std::min(nearest, distance - road.fromShore - (road.toShore - road.fromShore) * share);
        }
        for (const auto& [x, y, radius] : wilds) nearest = std::min(nearest, Length(at - Vec{x, y}) - radius);
        // Bends the coast by up to 310 pixels either way. Within 90 pixels of a town `safe` is 0,
        // so at the end of a road the value is at most -150 * 0.9 = -135, which is land.
        const float bays = (Rough(at, 620, 3, 11) - 0.5f) * 620;
        const float safe = Smooth(90, 260, fromTown.At(at));  // no bay reaches a town
        return nearest * 0.9f + bays * safe;
    });
    // All grids are created first, so the map no longer changes while they are filled. The
    // frontier gets one even if no town belongs to it.
    for (const Town& town : towns) toState.try_emplace(town.state);
    toState.try_emplace(frontier);
    for (auto& [state, grid] : toState)
        grid.Fill([state = state](Vec at) {
            // Measures from a place shifted by up to 150 pixels each way, which makes the borders
            // wander. All states share the same shift; with one of their own the distances could
            // no longer be compared.
            const Vec bent = at + Vec{Rough(at, 340, 3, 21) - 0.5f, Rough(at, 340, 3, 31) - 0.5f} * 300;
            float nearest = 1e9f;
            for (const Town& town : towns)
                if (town.state == state) nearest = std::min(nearest, Length(bent - town.at));
            // The frontier also holds open land, so these three places count like towns of its
            // own.
            if (state == frontier)
                for (const Vec field : {Vec{4000, 1900}, Vec{4640, 1580}, Vec{4920, 2140}})
                    nearest = std::min(nearest, Length(bent - field));
            return nearest;
        });
}

// ---- Lines that are drawn once over the whole land

struct Layer {
    // One byte for each pixel of the picture, not of the land, so PaintGround can read it with its
    // own x and y.
    std::vector<std::uint8_t> values = std::vector<std::uint8_t>(static_cast<std::size_t>(width) * height);
    // Doesn't check its range; Dab limits its loops to the picture before it comes here.
    std::uint8_t& At(int x, int y) { return values[static_cast<std::size_t>(y) * width + x]; }
    // Draws a dot of a line: 255 in its middle, less towards `radius`.
    void Dab(Vec at, float radius) {
        // Place and radius come in pixels of the land and are turned into pixels of the picture.
        const float cx = at.x / scale, cy = at.y / scale, r = radius / scale;
        for (int y = std::max(0, static_cast<int>(cy - r));
             y <= std::min(height - 1, static_cast<int>(cy + r)); ++y)
            for (int x = std::max(0, static_cast<int>(cx - r));
                 x <= std::min(width - 1, static_cast<int>(cx + r)); ++x) {
                // Falls evenly from the middle, to 127 at half the radius. The greater value wins
                // where dots overlap, so a row of them becomes a line whose value tells the
                // distance from its middle. Adding them up would fill the line to its edge.
                const float near = 1 - std::hypot(x - cx, y - cy) / r;
                if (near > 0) At(x, y) = std::max(At(x, y), static_cast<std::uint8_t>(near * 255));
            }
    }
};
Layer roadLayer, riverLayer;

void DrawRoads() {
    for (const Road& road : roads) {
        // A dot about every 3 pixels with a radius of 15 leaves no gaps, even where the bend makes
        // the road somewhat longer than the straight way. The towns must be at least 3 pixels
        // apart, or `steps` is 0 and divides by zero.
        const int steps = static_cast<int>(Length(road.to - road.from) / 3);
        for (int i = 0; i <= steps; ++i) {
            Vec at = road.At(static_cast<float>(i) / static_cast<float>(steps));
            // The shift of up to 22 pixels depends on the place alone, so roads that meet in a
            // town still meet after it.
            at = at + Vec{Rough(at, 120, 2, 61) - 0.5f, Rough(at, 120, 2, 67) - 0.5f} * 44;
            roadLayer.Dab(at, 15);
        }
    }
}

// Rivers, from the mountains to the sea.
const std::vector<std::vector<Vec>> rivers = {{{3060, 560},
                                               {3180, 900},
                                               {3160, 1300},
                                               {3000, 1560},
                                               {3060, 1900},
                                               {2900, 2160},
                                               {3000, 2420},
                                               {3260, 2700},
                                               {3180, 2960},
                                               {3140, 3300},
                                               {3160, 3900}},
                                              {{4300, 1300},
                                               {4420, 1640},
                                               {4280, 1960},
                                               {4060, 2240},
                                               {4020, 2520},
                                               {4040, 2860},
                                               {3860, 3080},
                                               {3900, 3420},
                                               {3880, 3900}},
                                              {{2060, 1500},
                                               {1960, 1800},
                                               {2020, 2080},
                                               {1780, 2360},
                                               {1880, 2600},
                                               {1980, 2820},
                                               {1780, 3040},
                                               {1740, 3300},
                                               {1700, 3800}}};

// Each river runs as a smooth curve through its listed points, before a shift of up to 95 pixels
// makes it wind. It may go on beyond the coast, since PaintGround reads this layer on land only.
void DrawRivers() {
    for (const std::vector<Vec>& river : rivers) {
        float length = 0;
        for (std::size_t i = 0; i + 1 < river.size(); ++i) {
            // The curve from b to c takes its direction from the points before and after. At the
            // ends of the river there is none, so the end point is used twice.
            const Vec &a = river[i ? i - 1 : 0], &b = river[i], &c = river[i + 1],
                      &d = river[std::min(i + 2, river.size() - 1)];
            const int steps = static_cast<int>(Length(c - b) / 3);
            // Stops before `steps`, as the next piece starts with that point. `length` grows by 3
            // with each dot and goes on over all pieces of the river.
            for (int k = 0; k < steps; ++k, length += 3) {
                const float t = static_cast<float>(k) / static_cast<float>(steps), t2 = t * t, t3 = t2 * t;
                Vec at =
                    (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * t2 + (b * 3 - a - c * 3 + d) * t3) *
                    0.5f;
                at = at + Vec{Rough(at, 170, 3, 71) - 0.5f, Rough(at, 170, 3, 77) - 0.5f} * 190;
                // The river widens on its way, from a radius of 10 at the source to 34 after 90 *
                // 24 = 2160 pixels.
                riverLayer.Dab(at, 10 + std::min(length / 90, 24.0f));
            }
        }
    }
}

// ---- Heights

float MountainsAt(Vec at) {  // how high mountains may be at a place, from 0 to 1
    std::vector<float> distances;
    distances.reserve(toState.size());
    for (const auto& [state, grid] : toState) distances.push_back(grid.At(at));
    std::ranges::sort(distances);
    // The difference between the two nearest states is 0 on their border and grows on both sides
    // of it, so ranges form along the borders.
    const float border = 1 - Smooth(60, 330, distances[1] - distances[0]);
    const float north = 1 - Smooth(350, 1500, at.y);
    const float lonely = Smooth(520, 900, distances[0]);
    const float some = Smooth(0.42f, 0.7f, Rough(at, 900, 2, 81));
    const float wanted =
        std::max({border * 0.9f, north * (0.55f + 0.45f * some), lonely * 0.85f, some * 0.8f});
    // Each factor is 0 close by: within 95 pixels of a town, 20 of a road and 20 of the coast. Any
    // one of them is enough to keep the ground low.
    return wanted * Smooth(95, 250, fromTown.At(at)) * Smooth(20, 120, fromRoad.At(at)) *
           Smooth(20, 220, -coast.At(at));
}

// Hills are everywhere and stay within about 22 up or down. Ridges come on top where mountains are
// allowed; elsewhere the six octaves are skipped, which saves much time over the whole picture.
float HeightAt(Vec at, float mountains) {
    const float hills = (Slopes(at.x / 230, at.y / 230, 91) + 0.4f * Slopes(at.x / 90, at.y / 90, 93)) * 22;
    return hills +
           (mountains > 0
                ? mountains * Ridges(at + Vec{Rough(at, 260, 2, 5), Rough(at, 260, 2, 7)} * 90, 330, 6, 101) *
                      420
                : 0);
}

// ---- Trees

struct Tree {
    // `cover` tells how much the leaves hide the ground, from 0 to 1, and `light` is the factor
    // for their colour.
    float cover = 0, light = 0;
    bool isShadow = false;
};
// Trees aren't stored: each cell of 17 pixels holds at most one, whose place, size and light come
// from hashes of the cell. Any thread can thus work out the same tree for any pixel.
Tree TreeAt(Vec at, const Grid& forest) {
    constexpr float cell = 17;
    Tree found;
    const int cx = static_cast<int>(std::floor(at.x / cell)), cy = static_cast<int>(std::floor(at.y / cell));
    // One cell around is enough. A tree two cells away is at least 1.2 * 17 = 20.4 pixels off,
    // while the largest crown with its shadow reaches 11 + 6 = 17. Greater crowns or shadows need
    // a wider search. Rows go downwards, so lower trees cover those behind them.
    for (int y = cy - 1; y <= cy + 1; ++y)
        for (int x = cx - 1; x <= cx + 1; ++x) {
            const Vec middle{(static_cast<float>(x) + 0.2f + 0.6f * Hash(x, y, 41)) * cell,
                             (static_cast<float>(y) + 0.2f + 0.6f * Hash(x, y, 43)) * cell};
            // Each tree has its own threshold between 0.35 and 0.85. Woods thus thin out towards
            // their edge instead of ending at a line, and below 0.35 nothing grows.
            if (forest.At(middle) < 0.35f + 0.5f * Hash(x, y, 47)) continue;
            const float radius = 6.5f + 4.5f * Hash(x, y, 53);
            const Vec way = at - middle;
            const float distance = Length({way.x, way.y * 1.1f}) / radius;
            if (distance < 1) {
                // Full from the middle to three quarters of the radius, then fading, which softens
                // the edge of the crown.
                found.cover = std::min(1.0f, (1 - distance) * 4);
                found.light =
                    0.78f - 0.34f * (way.x + way.y * 1.4f) / radius + 0.16f * (Hash(x, y, 59) - 0.5f);
                // A crown also hides the shadow that an earlier tree cast on this pixel.
                found.isShadow = false;
            } else if (found.cover == 0 && Length(way - Vec{5, 6}) < radius) {
                // The shadow is the crown's circle moved by 5 and 6 to the lower right. It falls
                // on open ground alone, not on crowns that were found before.
                found.isShadow = true;
            }
        }
    return found;
}

// ---- The picture

struct Picture {
    int width, height;
    std::vector<std::uint8_t> data;
    Picture(int width, int height)
        : width(width), height(height), data(static_cast<std::size_t>(width) * height * 4) {}
    // Limits colours to what a byte holds; without that, bright values would wrap around. x and y
    // have to be inside the picture.
    void Set(int x, int y, Color c, float alpha = 1) {
        std::uint8_t* const pixel = &data[(static_cast<std::size_t>(y) * width + x) * 4];
        const auto byte = [](float v) { return static_cast<std::uint8_t>(std::clamp(v, 0.0f, 255.0f)); };
        pixel[0] = byte(c.r), pixel[1] = byte(c.g), pixel[2] = byte(c.b), pixel[3] = byte(alpha * 255);
    }
    // Each pixel becomes the average of those around it.
    void Soften() {
        // Averages must come from the unchanged picture, as pixels already softened would smear
        // into the next ones.
        const std::vector<std::uint8_t> sharp = data;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                float sum[4]{}, weights = 0;
                for (int i = -2; i <= 2; ++i)
                    for (int j = -2; j <= 2; ++j) {
                        const int px = std::clamp(x + j, 0, width - 1), py = std::clamp(y + i, 0, height - 1);
                        const std::uint8_t* const pixel =
                            &sharp[(static_cast<std::size_t>(py) * width + px) * 4];
                        // The middle weighs 1, its direct neighbours 1/2 and the corners 1/9.
                        // Colours also count by their opacity; otherwise the black of empty pixels
                        // would darken the edges of clouds and areas.
                        const float weight = 1.0f / static_cast<float>(1 + i * i + j * j),
                                    opaque = weight * pixel[3];
                        for (int c = 0; c < 3; ++c) sum[c] += opaque * pixel[c];
                        sum[3] += opaque;
                        weights += weight;
                    }
                std::uint8_t* const pixel = &data[(static_cast<std::size_t>(y) * width + x) * 4];
                // With nothing opaque around there is no colour to average, and the division by
                // zero is avoided.
                for (int c = 0; c < 3 && sum[3] > 0; ++c)
                    pixel[c] = static_cast<std::uint8_t>(sum[c] / sum[3]);
                pixel[3] = static_cast<std::uint8_t>(sum[3] / weights);
            }
    }
    // Writes a cut of the picture without copying it: the surface points into `data` and uses the
    // width of the whole picture as its pitch. The cut must lie inside the picture. As a photo it
    // becomes a JPEG, which drops the opacity, so clouds and areas pass false. A failure is
    // printed and the run goes on.
    void Save(const std::string& path, int left, int top, int w, int h, bool isPhoto = true) {
        SDL_Surface* const part =
            SDL_CreateRGBSurfaceWithFormatFrom(&data[(static_cast<std::size_t>(top) * width + left) * 4], w,
                                               h, 32, width * 4, SDL_PIXELFORMAT_RGBA32);
        const std::string file = "sample/TextureAtlas/WorldMap/" + path;
        if (isPhoto ? IMG_SaveJPG(part, file.c_str(), 84) : IMG_SavePNG(part, file.c_str()))
            std::printf("can't write %s\n", file.c_str());
        SDL_FreeSurface(part);
    }
};

struct Ground {
    Color meadow, lush;
};
// Both tables need an entry for each state that occurs in the Towns table, since they are read
// with at(), which throws for an unknown one.
const std::map<int, Ground> grounds = {{4600001, {Hex(0xA6A765), Hex(0x8B9A54)}},
                                       {4600002, {Hex(0x93AC6C), Hex(0x769A5C)}},
                                       {4600003, {Hex(0xE2E8E4), Hex(0xB9C8B6)}},
                                       {frontier, {Hex(0xCBB478), Hex(0xB89E60)}}};
const std::map<int, Color> forces = {
    {4600001, Hex(0xC8503C)}, {4600002, Hex(0x3C78C8)}, {4600003, Hex(0x5F8F4A)}, {frontier, Hex(0xA08050)}};

// Comes after Survey, DrawRoads and DrawRivers, whose grids and layers it reads. Works in passes:
// slow grids, heights of all pixels, colours of all pixels, then the tiles and a small picture.
void PaintGround() {
    Grid mountains, forest;
    // Filled before the forest, which asks it where mountains leave no room for trees.
    mountains.Fill(MountainsAt);
    forest.Fill([&](Vec at) {
        const float wood = Smooth(0.47f, 0.62f, Rough(at, 420, 4, 111));
        // 1 where the frontier is nearer than the other states, 0 from 160 pixels beyond its
        // border. Woods there keep 15 percent of their density.
        const float steppe =
            1 - Smooth(0, 160,
                       toState[frontier].At(at) - std::min({toState[4600001].At(at), toState[4600002].At(at),
                                                            toState[4600003].At(at)}));
        return wood * Smooth(95, 230, fromTown.At(at)) * Smooth(16, 60, fromRoad.At(at)) *
               Smooth(14, 70, -coast.At(at)) * (1 - Smooth(0.3f, 0.55f, mountains.At(at))) *
               (1 - 0.85f * steppe);
    });
    // All heights are needed before the first colour: the light on a pixel compares rows above and
    // below, which other threads work on.
    std::vector<float> heights(static_cast<std::size_t>(width) * height);
    const auto place = [](int x, int y) {
        return Vec{static_cast<float>(x) * scale, static_cast<float>(y) * scale};
    };
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; ++x)
            heights[static_cast<std::size_t>(y) * width + x] =
                HeightAt(place(x, y), mountains.At(place(x, y)));
    });

    Picture picture(width, height);
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            const Vec at = place(x, y);
            // Adds detail of up to 30 pixels that the grid with its steps of 8 can't hold. From
            // here on this value decides between land and sea, not the grid's own.
            const float sea = coast.At(at) + (Rough(at, 90, 3, 121) - 0.5f) * 60;
            const float grain = Hash(x / 2, y / 2, 5) - 0.5f;
            Color color;
            if (sea > 0) {
                color = Mix(Hex(0x6FA7A6), Hex(0x3C7286), Smooth(0, 150, sea));
                color = Mix(color, Hex(0x24506B), Smooth(120, 620, sea));
                color = Lit(color, 0.95f + 0.1f * Rough(at, 260, 3, 131));
                // Waves run along the shore, and here and there on the open sea.
                const float broken = Rough(at, 70, 2, 141);
                // A wave lies where the distance from the shore, shifted by noise, is within 3.2
                // of the listed one. The first, at 5, runs on without a break; the others appear
                // where the noise is above 0.47.
                for (const auto& [distance, strength] :
                     {std::pair{5.0f, 0.75f}, {30.0f, 0.34f}, {62.0f, 0.2f}})
                    if (std::abs(sea - distance - 14 * broken) < 3.2f && (distance < 10 || broken > 0.47f))
                        color = Mix(color, Hex(0xE6F1EA), strength);
                // The sine repeats about every 60 pixels downwards, and above 0.94 just a thin
                // stripe of it is left.
                const float swell = std::sin((at.y + 16 * Rough(at, 150, 2, 151)) / 9.5f);
                if (sea > 130 && swell > 0.94f && Rough(at, 58, 2, 161) > 0.7f)
                    color = Mix(color, Hex(0xA8CFD0), 0.3f);
                // Beyond the sides lies the scene's background, which wide screens show.
                color = Mix(Hex(0x24506B), color, Smooth(0, 300, std::min(at.x, land.x - at.x)));
            } else {
                int state = frontier;
                // Keeps the nearest and the second nearest state in one pass. Their difference
                // serves as the distance from the border further down.
                float nearest = 1e9f, second = 1e9f, weight = 0;
                for (const auto& [id, grid] : toState) {
                    const float distance = grid.At(at);
                    if (distance < nearest)
                        second = nearest, nearest = distance, state = id;
                    else
                        second = std::min(second, distance);
                }
                const float patches = Rough(at, 170, 4, 171);
                for (const auto& [id, grid] : toState) {
                    // The nearest state weighs 1, one that is 70 pixels further 0.37. The sum is
                    // divided by all weights below, so ground colours flow into each other across
                    // borders.
                    const float share = std::exp((nearest - grid.At(at)) / 70);
                    const Color ground =
                        Mix(grounds.at(id).lush, grounds.at(id).meadow, Smooth(0.35f, 0.65f, patches));
                    color = {color.r + ground.r * share, color.g + ground.g * share,
                             color.b + ground.b * share};
                    weight += share;
                }
                color = Lit(color, 1 / weight);

                // Fields around the villages and castles.
                const float town = fromTown.At(at), rest = -sea;
                const float rich = (1 - Smooth(130, 230, town + 150 * (Rough(at, 130, 2, 181) - 0.5f))) *
                                   Smooth(40, 70, rest) * (1 - Smooth(0.05f, 0.3f, mountains.At(at)));
                if (rich > 0.2f && state != frontier) {
                    // Turns the grid of fields by about 25 degrees, so that they don't follow the
                    // edges of the picture.
                    const Vec slanted{at.x * 0.9f + at.y * 0.43f, at.y * 0.9f - at.x * 0.43f};
                    // Fields are 46 by 30. Each column is shifted by its own hash, which keeps the
                    // cross paths from forming one long line; `v` below has to use the same shift.
                    const int fx = static_cast<int>(std::floor(slanted.x / 46)),
                              fy = static_cast<int>(std::floor((slanted.y + 20 * Hash(fx, 0, 7)) / 30));
                    const float u = slanted.x / 46 - std::floor(slanted.x / 46),
                                v = (slanted.y + 20 * Hash(fx, 0, 7)) / 30 - static_cast<float>(fy);
                    // Three of five fields are sown; the others show the ground.
                    if (Hash(fx, fy, 191) < 0.6f) {
                        const Color crops[] = {Hex(0xD0B968), Hex(0x9FAE5B), Hex(0xB9C178), Hex(0xC4A35C)};
                        Color crop = crops[static_cast<int>(Hash(fx, fy, 193) * 4)];
                        if (state == 4600003) crop = Mix(crop, Hex(0xD8DED6), 0.55f);
                        const bool isEdge = u < 0.05f || v < 0.07f;
                        // Half of the fields have their furrows across the others, about 5 pixels
                        // apart.
                        const float furrow =
                            std::sin((Hash(fx, fy, 197) < 0.5f ? slanted.x : slanted.y) * 1.25f);
                        color = Mix(color, isEdge ? Lit(crop, 0.78f) : Lit(crop, 1 + 0.035f * furrow), 0.62f);
                    }
                }

                // Clamped, as the slopes ask for pixels up to two beyond the edge.
                const auto heightAt = [&](int px, int py) {
                    return heights[static_cast<std::size_t>(std::clamp(py, 0, height - 1)) * width +
                                   std::clamp(px, 0, width - 1)];
                };
                const float high = heightAt(x, y);
                const float slopeX = heightAt(x + 2, y) - heightAt(x - 2, y),
                            slopeY = heightAt(x, y + 2) - heightAt(x, y - 2);
                const float mountain = mountains.At(at);
                // Rock needs both height and mountains. Hills reach about 22 and the patches add
                // at most 25, so they stay well below 75 and green.
                const float rock =
                    Smooth(75, 150, high + 50 * (patches - 0.5f)) * Smooth(0.05f, 0.25f, mountain);
                const float cold = 1 - Smooth(1250, 1900, at.y + 300 * (Rough(at, 300, 2, 201) - 0.5f));
                Color stone = Mix(Hex(0x9A8F78), Hex(0x7A6F60), Smooth(0.35f, 0.65f, Rough(at, 60, 3, 211)));
                // Snow begins at 255 in the south and at 255 - 110 = 145 in the cold north, with
                // an uneven edge from the patches.
                stone = Mix(stone, Hex(0xF3F6F6),
                            Smooth(255 - 110 * cold, 300 - 110 * cold, high + 40 * (patches - 0.5f)));
                color = Mix(color, stone, rock);
                // The limits keep steep slopes from turning black or washing out.
                const float light = std::clamp(1 + (slopeX + slopeY * 1.15f) * -0.024f, 0.45f, 1.34f);
                // Blue follows the light less than red and green: at 0.45 it keeps 0.505. Shadows
                // thus look cooler and bright slopes warmer.
                color = {color.r * light, color.g * light, color.b * (light * 0.9f + 0.1f)};

                // Borders show the colour of the land's owner.
                const float border = second - nearest;
                if (border < 120 && rest > 8) {
                    const Color force = forces.at(state);
                    color = Mix(color, force, 0.34f * (1 - Smooth(10, 120, border)));
                    // The added 4000 and 8000 keep both sums above 0, as x - y goes down to about
                    // -4100 and fmod would give negative remainders there.
                    const bool isDash =
                        std::fmod(at.x + at.y + 4000, 40) < 25 || std::fmod(at.x - at.y + 8000, 40) < 12;
                    if (border < 9 && isDash) color = Mix(color, Lit(force, 0.45f), 0.62f);
                }

                // The shore, and rivers with their banks.
                const float river = riverLayer.At(x, y) / 255.0f;
                // The layer's value rises towards the middle of the river: sand from 0.05, water
                // from 0.24, deeper colour from 0.35.
                if (river > 0) {
                    color = Mix(color, Hex(0xCBBF8E), Smooth(0.05f, 0.22f, river) * 0.55f);
                    color = Mix(color, Mix(Hex(0x6FA7A6), Hex(0x4A8495), Smooth(0.35f, 0.9f, river)),
                                Smooth(0.24f, 0.34f, river));
                }
                color = Mix(Hex(0xE3D3A0), color, Smooth(5, 17 + 12 * patches, rest));
                color = Mix(Hex(0x6B5D3F), color, Smooth(0.5f, 3, rest));

                // No trees on rivers and their banks.
                const Tree tree = river > 0.1f ? Tree() : TreeAt(at, forest);
                if (tree.isShadow) color = Lit(color, 0.72f);
                if (tree.cover > 0) {
                    const Color leaves =
                        Mix(Mix(Hex(0x56733A), Hex(0x6F8040), patches),
                            Mix(Hex(0x54705F), Hex(0xE4ECEA), Smooth(0.9f, 1.15f, tree.light)), cold);
                    color = Mix(color, Lit(leaves, std::clamp(tree.light, 0.5f, 1.3f)), tree.cover);
                }

                // Roads; over a river they are bridges.
                const float road = roadLayer.At(x, y) / 255.0f;
                if (road > 0) {
                    // 0.24 is where the water begins above, so a bridge reaches from bank to bank.
                    // Change both together.
                    const bool isBridge = river > 0.24f;
                    // Two passes over the same line: a darker band from 0.14 and the lighter way
                    // from 0.36, which leaves the band visible as an edge on both sides.
                    color = Mix(color, isBridge ? Hex(0x4B3521) : Hex(0x7D6A43),
                                Smooth(0.14f, 0.3f, road) * 0.75f);
                    color = Mix(
                        color,
                        isBridge ? Hex(0xA9814E) : Lit(Hex(0xEAD9A6), 0.95f + 0.1f * Rough(at, 22, 2, 221)),
                        Smooth(0.36f, 0.5f, road));
                }
            }
            picture.Set(x, y, {color.r + grain * 5, color.g + grain * 5, color.b + grain * 5});
        }
    });

    // A name is row, then column: Ground/23.jpg is the third row, fourth column. This stays clear
    // while both have one digit, and CutWarLand builds the same names.
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column)
            picture.Save("Ground/" + std::to_string(row) + std::to_string(column) + ".jpg", column * tile,
                         row * tile, tile, tile);
    constexpr int less = 4;
    Picture small(width / less, height / less);
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x) {
            Color sum;
            // Averages squares of 4 by 4 pixels; i = 6 is the second row, third pixel. Taking one
            // pixel of each square would make thin roads and borders flicker in and out.
            for (int i = 0; i < less * less; ++i) {
                const std::uint8_t* const pixel =
                    &picture
                         .data[(static_cast<std::size_t>(y * less + i / less) * width + x * less + i % less) *
                               4];
                sum = {sum.r + pixel[0], sum.g + pixel[1], sum.b + pixel[2]};
            }
            small.Set(x, y, Lit(sum, 1.0f / (less * less)));
        }
    small.Save("Ground/Far.jpg", 0, 0, small.width, small.height);
}

// ---- Clouds: heaps of white balls over whatever is nearer to the region's towns than to others

void PaintCloud(int cloud) {
    Vec low{1e9f, 1e9f}, high{};
    for (const Town& town : towns)
        if (town.cloud == cloud) {
            low = {std::min(low.x, town.at.x), std::min(low.y, town.at.y)};
            high = {std::max(high.x, town.at.x), std::max(high.y, town.at.y)};
        }
    // The rim must hold the farthest cloud: 350 from a town, 80 for the shift and 130 for the
    // largest ball make 560, which is below 620.
    constexpr float less = 5, rim = 620;
    low = low - Vec{rim, rim}, high = high + Vec{rim, rim};
    Picture picture(static_cast<int>((high.x - low.x) / less), static_cast<int>((high.y - low.y) / less));
    const auto cover = [&](Vec at) {  // below 0: open sky
        const Vec bent = at + Vec{Rough(at, 300, 2, 301) - 0.5f, Rough(at, 300, 2, 303) - 0.5f} * 160;
        float own = 1e9f, others = 1e9f;
        for (const Town& town : towns) {
            float& nearest = town.cloud == cloud ? own : others;
            nearest = std::min(nearest, Length(bent - town.at));
        }
        // The first term is about the distance from the border to other regions; the added 20 lets
        // neighbouring clouds overlap, so no gap opens between them. The second ends the cloud 350
        // from its towns. With own = 100 and others = 300 it is min(120, 250) = 120.
        return std::min((others - own) / 2 + 20, 350 - own);
    };
    ForRows(picture.height, [&](int y) {
        for (int x = 0; x < picture.width; ++x) {
            const Vec at = low + Vec{static_cast<float>(x), static_cast<float>(y)} * less;
            constexpr float cell = 92;
            const int cx = static_cast<int>(std::floor(at.x / cell)),
                      cy = static_cast<int>(std::floor(at.y / cell));
            float top = -1, light = 0, alpha = 0;
            // Balls reach up to 130, more than one cell of 92 but less than the 184 that separate
            // a pixel from the third cell. Two cells around are therefore needed and enough.
            for (int j = cy - 2; j <= cy + 2; ++j)
                for (int i = cx - 2; i <= cx + 2; ++i) {
                    const Vec middle{(static_cast<float>(i) + Hash(i, j, 311)) * cell,
                                     (static_cast<float>(j) + Hash(i, j, 313)) * cell};
                    const float here = cover(middle);
                    if (here < 0) continue;
                    // Balls at the edge have half their size and grow to the full one where `here`
                    // reaches 100, so the cloud tapers off.
                    const float radius = (46 + 84 * Hash(i, j, 317)) * std::min(1.0f, 0.5f + here / 200);
                    const Vec way = (at - middle) * (1 / radius);
                    const float inside = 1 - (way.x * way.x + way.y * way.y);
                    if (inside <= 0) continue;
                    // The height of the ball's surface decides which one is seen. Balls further
                    // down get a lead through middle.y, so they lie in front of those above them.
                    const float ball = std::sqrt(inside) * radius + middle.y * 0.35f + 24 * Hash(i, j, 319);
                    alpha = std::max(alpha, Smooth(0, 0.3f, inside));
                    if (ball > top)
                        top = ball,
                        light = 0.42f + 0.46f * (std::sqrt(inside) * 0.5f - way.x * 0.4f - way.y * 0.75f) +
                                0.0011f * std::min(here, 220.0f);
                }
            light -= 0.34f * (Rough(at, 150, 4, 331) - 0.5f);
            const Color color = Mix(Mix(Hex(0x7F94A8), Hex(0xC9D5DF), Smooth(0.1f, 0.55f, light)),
                                    Hex(0xFFFEFA), Smooth(0.5f, 1.0f, light));
            picture.Set(x, y, color, alpha * 0.95f);
        }
    });
    picture.Soften();
    char name[32];
    std::snprintf(name, sizeof name, "Cloud_%02d.png", cloud);
    picture.Save(name, 0, 0, picture.width, picture.height, false);
    const Vec middle = (low + high) * 0.5f;
    // For placing the picture in the scene: counted from the land's middle, 3085 and 2060, in
    // hundreds of pixels and with y upwards. A middle of 3585, 1560 gives 5.00, 5.00. The picture
    // was painted at a fifth of its size, so it has to be shown 5 times as large.
    std::printf("cloud %02d: position=\"%.2f,%.2f\" at %.0f times its size\n", cloud, (middle.x - 3085) / 100,
                (2060 - middle.y) / 100, less);
}

// ---- The areas of the towns, for the overview of the land: white areas, and a template that has them in
// their places

void PaintAreas() {
    constexpr float less = 8.25f;
    const int across = static_cast<int>(land.x / less), down = static_cast<int>(land.y / less);
    // An index into `towns`, not an id; -1 belongs to nobody.
    std::vector<int> owners(static_cast<std::size_t>(across) * down, -1);
    ForRows(down, [&](int y) {
        for (int x = 0; x < across; ++x) {
            const Vec at = Vec{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} * less;
            if (coast.At(at) > -14) continue;
            const Vec bent = at + Vec{Rough(at, 260, 2, 401) - 0.5f, Rough(at, 260, 2, 403) - 0.5f} * 150;
            float nearest = 1e9f, second = 1e9f;
            int owner = -1;
            for (std::size_t i = 0; i < towns.size(); ++i) {
                const float distance = Length(bent - towns[i].at);
                if (distance < nearest)
                    second = nearest, nearest = distance, owner = static_cast<int>(i);
                else
                    second = std::min(second, distance);
            }
            // Leaves a gap between neighbours, about 7 pixels of the land on either side of the
            // line, and ends areas 760 from their town.
            if (second - nearest > 14 && nearest < 760)
                owners[static_cast<std::size_t>(y) * across + x] = owner;
        }
    });
    std::ofstream areas("sample/Prefabs/WorldMap/TacticAreas.xml");
    areas << "<!-- What belongs to each town on the overview of the land. Written by scripts/draw_world_map. "
             "-->\n<object name=\"TacticAreas\">\n";
    for (std::size_t i = 0; i < towns.size(); ++i) {
        int left = across, top = down, right = 0, bottom = 0;
        for (int y = 0; y < down; ++y)
            for (int x = 0; x < across; ++x)
                if (owners[static_cast<std::size_t>(y) * across + x] == static_cast<int>(i))
                    left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y),
                    bottom = std::max(bottom, y + 1);
        // Soften reaches two pixels far, so the margin gives the soft edge room. It may stick out
        // of the land, hence the limits in the loops below.
        left -= 2, top -= 2, right += 2, bottom += 2;
        Picture picture(right - left, bottom - top);
        for (int y = std::max(top, 0); y < std::min(bottom, down); ++y)
            for (int x = std::max(left, 0); x < std::min(right, across); ++x)
                if (owners[static_cast<std::size_t>(y) * across + x] == static_cast<int>(i))
                    picture.Set(x - left, y - top, {255, 255, 255});
        picture.Soften();
        const std::string id = std::to_string(towns[i].id);
        picture.Save("Area/" + id + ".png", 0, 0, picture.width, picture.height, false);
        // The middle of the cut, counted from the middle of the overview with y upwards. left =
        // 100 and right = 200 give (300 - 747) / 2 = -223, as whole numbers drop the half.
        areas << "    <object name=\"" << id << "\" position=\"" << (left + right - across) / 2 << ','
              << (down - top - bottom) / 2 << "\"><TextureView texture=\"TextureAtlas/WorldMap/Area/" << id
              << "\" size=\"" << picture.width << ',' << picture.height << "\" depth=\"2\"/></object>\n";
    }
    areas << "</object>\n";
}

// ---- The lobby of the guild war shows the country around the capital, cut out of the painted ground

void CutWarLand() {
    constexpr Vec from{920, 1931};
    constexpr int across = 1400, down = 1000;  // pixels
    // Pixels of the painted ground for one of the result: 2000 / 1400 / 1.004 = 1.42. The cut ends
    // near 2908, 3346 in that ground; `pixel` doesn't check its range, so it must stay within 6144
    // by 4096.
    constexpr float less = 2000.0f / across / scale;
    std::map<int, SDL_Surface*> tiles;
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const std::string name = "Ground/" + std::to_string(row) + std::to_string(column) + ".jpg";
            SDL_Surface* const read = IMG_Load(("sample/TextureAtlas/WorldMap/" + name).c_str());
            if (!read) return std::puts("paint the ground first"), void();
            // JPEGs usually load without a fourth byte; the conversion makes sure that red, green
            // and blue are the first three of four, as `pixel` expects.
            tiles[row * columns + column] = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
            SDL_FreeSurface(read);
        }
    const auto pixel = [&](float x, float y) {
        const int px = static_cast<int>(x), py = static_cast<int>(y);
        // Finds the tile by division and the place in it by the remainder: x = 2500 is column 2,
        // pixel 452. Rows are stepped by the surface's own pitch, which may be more than its
        // pixels need.
        const SDL_Surface* const part = tiles[py / tile * columns + px / tile];
        const auto* const bytes =
            static_cast<const std::uint8_t*>(part->pixels) + py % tile * part->pitch + px % tile * 4;
        return Color{static_cast<float>(bytes[0]), static_cast<float>(bytes[1]),
                     static_cast<float>(bytes[2])};
    };
    Picture picture(across, down);
    for (int y = 0; y < down; ++y)
        for (int x = 0; x < across; ++x) {
            Color sum;
            constexpr int samples = 3;
            // Averages nine points, as one result pixel covers more than one of the ground; i = 5
            // lies 2/3 to the right and 1/3 down.
            for (int i = 0; i < samples * samples; ++i) {
                const Color c =
                    pixel(from.x / scale +
                              (static_cast<float>(x) + static_cast<float>(i % samples) / samples) * less,
                          from.y / scale +
                              (static_cast<float>(y) + static_cast<float>(i / samples) / samples) * less);
                sum = {sum.r + c.r, sum.g + c.g, sum.b + c.b};
            }
            picture.Set(x, y, Lit(sum, 1.0f / (samples * samples)));
        }
    picture.Save("GuildWar.jpg", 0, 0, across, down);
}

}  // namespace

// The first argument picks the work: war, clouds, areas or ground; anything else, or nothing, does
// it all.
int main(int count, char** arguments) {
    if (count > 1 && arguments[1] == std::string("war")) return CutWarLand(), 0;
    ReadTables();
    // Comes right after the tables, as Survey asks for the distance to towns while it fills the
    // coast.
    fromTown.Fill([](Vec at) {
        float nearest = 1e9f;
        for (const Town& town : towns) nearest = std::min(nearest, Length(at - town.at));
        return nearest;
    });
    fromRoad.Fill([](Vec at) {
        float nearest = 1e9f;
        for (const Road& road : roads) nearest = std::min(nearest, ToRoad(at, road));
        return nearest;
    });
    const std::string what = count > 1 ? arguments[1] : "all";
    // Runs for areas too; ground is the one word that skips the clouds here.
    if (what != "ground")
        for (int cloud = 1; cloud <= 6; ++cloud) PaintCloud(cloud);
    if (what == "clouds") return 0;
    Survey();
    PaintAreas();
    if (what == "areas") return 0;
    // Both layers have to be drawn before the ground, which reads them, and the ground has to be
    // saved before the cut, which loads its tiles.
    DrawRoads();
    DrawRivers();
    PaintGround();
    CutWarLand();
}
