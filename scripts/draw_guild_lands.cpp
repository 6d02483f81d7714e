// The lands of guild wars: scripts/draw_guild_lands says how it is run. Places are units of the scene, y up,
// the land's middle at (0, 0).
#include <array>
#include <filesystem>
#include <fstream>
#include <map>

#include "models.h"
#include "noise.h"

namespace {

// Rows lie three quarters of a tile's height apart, as the pointed tiles reach into each other's
// rows.
constexpr float tileWidth = 0.83f, tileHeight = 0.96f, rowHeight = 0.72f, sharp = 80;  // pixels of a unit
enum Type { plain = 1, forest, river, mountain, road };

float Smooth(float from, float to, float x) {
    const float t = std::clamp((x - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}
// Dividing by the sum of the shares keeps the result in the range of a single noise, however many
// octaves are asked for. Octaves use seed, seed + 1 and so on, so two seeds must lie at least that
// many apart to be independent: 11 and 17 do for three.
float Rough(float x, float y, float size, int octaves, int seed) {
    float sum = 0, share = 0.5f, all = 0;
    for (int i = 0; i < octaves; ++i, size /= 2, share /= 2) {
        sum += share * Noise(x / size, y / size, seed + i);
        all += share;
    }
    return sum / all;
}
// The fold gives a crest where the noise crosses 0.5; finer crests with half the share lie on the
// coarse ones.
float Ridges(float x, float y) {
    float sum = 0, share = 0.55f, size = 0.9f;
    for (int i = 0; i < 5; ++i, size /= 2.1f, share /= 2) {
        // Each octave is turned, or the noise's grid would show.
        const float c = std::cos(static_cast<float>(i) + 0.6f), s = std::sin(static_cast<float>(i) + 0.6f);
        const float n = Noise((x * c - y * s) / size, (x * s + y * c) / size, 300 + i);
        sum += share * (1 - std::abs(2 * n - 1));
    }
    return sum;
}
Vec Hex(unsigned rgb) {
    return Vec{static_cast<float>(rgb >> 16), static_cast<float>(rgb >> 8 & 255),
               static_cast<float>(rgb & 255)} *
           (1 / 255.0f);
}
// Limits t itself, so callers may pass plain distances, as the rings on the card do.
Vec Blend(Vec a, Vec b, float t) { return a + (b - a) * std::clamp(t, 0.0f, 1.0f); }

struct Land {
    int columns = 0, rows = 0;
    std::map<std::pair<int, int>, int> types;
    std::map<std::pair<int, int>, bool> places;  // where buildings stand; the town is the first

    explicit Land(const std::string& name) {
        std::ifstream file("sample/GuildWarMap/" + name + ".asset");
        for (std::string line; std::getline(file, line);) {
            int id, x, y;
            // Fills the counts when the line has them and leaves them alone on other lines.
            std::sscanf(line.c_str(), "<XCount>%d</XCount><YCount>%d", &columns, &rows);
            if (std::sscanf(line.c_str(), "<Tile><TileId>%d</TileId><Position><X>%d</X><Y>%d", &id, &x, &y) ==
                3)
                types[{x, y}] = id - 15140000;
            if (std::sscanf(line.c_str(), "<Build><Id>%d</Id><Position><X>%d</X><Y>%d", &id, &x, &y) == 3)
                places[{x, y}] = places.empty();
        }
    }
    int TypeAt(int x, int y) const {
        // Outside the land the nearest tile of the rim answers, so rivers and roads there run on;
        // a tile missing from the file counts as plain.
        const auto found = types.find({std::clamp(x, 0, columns - 1), std::clamp(y, 0, rows - 1)});
        return found == types.end() ? plain : found->second;
    }
    // Odd rows are moved right by half a tile. With 10 columns and 10 rows, tile (5, 5) is at
    // (0.415, 0). Tiles outside the land get a center too, which the searches near the rim rely
    // on.
    Vec CenterOf(int x, int y) const {
        return {static_cast<float>(x) * tileWidth - static_cast<float>(columns) * tileWidth / 2 +
                    (y & 1 ? tileWidth / 2 : 0),
                static_cast<float>(y) * rowHeight - static_cast<float>(rows) * rowHeight / 2};
    }
    // Calls for a square of tiles around a place, 25 for a range of 2. The column is found without
    // the shift of odd rows and may be half a tile off, which the range has to cover. Tiles
    // outside the land are passed on as well.
    template <class Call>
    void Around(Vec at, int range, Call call) const {
        const int row = static_cast<int>(
            std::floor((at.y + static_cast<float>(rows) * rowHeight / 2) / rowHeight + 0.5f));
        const int column = static_cast<int>(
            std::floor((at.x + static_cast<float>(columns) * tileWidth / 2) / tileWidth + 0.5f));
        for (int y = row - range; y <= row + range; ++y)
            for (int x = column - range; x <= column + range; ++x) call(x, y);
    }
    // Directions go right, lower right, lower left, left, upper left, upper right, so i and i + 3
    // are opposite. Odd rows need a table of their own because of their shift.
    static std::pair<int, int> Neighbour(int x, int y, int direction) {
        static constexpr int shifts[2][6][2] = {{{1, 0}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}},
                                                {{1, 0}, {1, -1}, {0, -1}, {-1, 0}, {0, 1}, {1, 1}}};
        return {x + shifts[y & 1][direction][0], y + shifts[y & 1][direction][1]};
    }
    // Roads cross rivers on bridges: the water goes on beneath.
    bool IsWet(int x, int y) const {
        if (TypeAt(x, y) == river) return true;
        if (TypeAt(x, y) != road) return false;
        // Only rivers in the rows above and below count, and both are needed: a road with water
        // just beside it, or on one side, is no bridge.
        bool isAbove = false, isBelow = false;
        for (int i = 0; i < 6; ++i) {
            const auto [nx, ny] = Neighbour(x, y, i);
            if (TypeAt(nx, ny) != river) continue;
            isAbove |= ny > y;
            isBelow |= ny < y;
        }
        return isAbove && isBelow;
    }
    // The distance to the nearest line between the middles of neighbouring tiles that `is` accepts.
    template <class Is>
    float ToLine(Vec at, Is is) const {
        // 9 means that nothing was found near; it is larger than all the widths that callers
        // compare it with.
        float nearest = 9;
        Around(at, 2, [&](int x, int y) {
            if (!is(x, y)) return;
            const Vec a = CenterOf(x, y);
            // A tile without accepted neighbours still counts as a point, so a lone river tile
            // makes a pond.
            nearest = std::min(nearest, std::hypot(at.x - a.x, at.y - a.y));
            // Three directions are enough, since the other three are the same lines seen from the
            // neighbour.
            for (int i = 0; i < 3; ++i) {
                const auto [nx, ny] = Neighbour(x, y, i);
                if (!is(nx, ny)) continue;
                const Vec way = CenterOf(nx, ny) - a;
                // How far along the line the nearest point lies, held between its ends. For a line
                // from (0, 0) to (0.83, 0) and a place at (0.4, 0.1), t is 0.48 and the distance
                // 0.1.
                const float t = std::clamp(
                    ((at.x - a.x) * way.x + (at.y - a.y) * way.y) / (way.x * way.x + way.y * way.y), 0.0f,
                    1.0f);
                nearest = std::min(nearest, std::hypot(at.x - a.x - way.x * t, at.y - a.y - way.y * t));
            }
        });
        return nearest;
    }
    // The part of a type around a place, from 0 to 1, with borders that wind because the place is
    // shifted by noise first. Tiles weigh less the further their middles are: 1 at the middle
    // itself, about 0.03 one tile away.
    float ShareOf(Type type, Vec at) const {
        float sum = 0, all = 0;
        at = at + Vec{Rough(at.x, at.y, 0.8f, 3, 11) - 0.5f, Rough(at.x, at.y, 0.8f, 3, 17) - 0.5f} * 0.9f;
        Around(at, 2, [&](int x, int y) {
            const Vec way = at - CenterOf(x, y);
            const float weight = std::exp(-(way.x * way.x + way.y * way.y) * 5);
            all += weight;
            if (TypeAt(x, y) == type) sum += weight;
        });
        return all > 0 ? sum / all : 0;
    }
    // The distance to the nearest edge of a tile.
    float ToEdge(Vec at) const {
        // A place on an edge is equally far from two middles, so half the difference of the two
        // smallest distances is 0 there and grows inwards to 0.415 at a tile's middle.
        float first = 9, second = 9;
        Around(at, 1, [&](int x, int y) {
            const Vec way = at - CenterOf(x, y);
            const float distance = std::hypot(way.x, way.y);
            if (distance < first)
                second = first, first = distance;
            else
                second = std::min(second, distance);
        });
        return (second - first) / 2;
    }
};

// Six threads take every sixth row, which shares out slow and quick parts of the land evenly.
// paint may write only to its own row; all threads are joined before the function returns.
void ForRows(int count, const auto& paint) {
    std::vector<std::thread> threads;
    for (int i = 0; i < 6; ++i)
        threads.emplace_back([=, &paint] {
            for (int row = i; row < count; row += 6) paint(row);
        });
    for (std::thread& thread : threads) thread.join();
}

void Paint(const std::string& name) {
    const Land land(name);
    // Half of the land's size in units, with room for the shift of odd rows and for the tips of
    // the outer rows.
    const float half[] = {(static_cast<float>(land.columns) * tileWidth + tileWidth) / 2,
                          (static_cast<float>(land.rows) * rowHeight + tileHeight) / 2};
    // Doubling after rounding makes both sizes even, so that the four quarters below are equal.
    // Ten columns give 4.565 units, 365 pixels and a width of 730.
    const int width = static_cast<int>(half[0] * sharp) * 2, height = static_cast<int>(half[1] * sharp) * 2;
    const auto place = [&](int x, int y) {
        // Takes the middle of the pixel and turns y around, since rows of the picture go down and
        // the land's y goes up.
        return Vec{(static_cast<float>(x) + 0.5f) / sharp - half[0],
                   half[1] - (static_cast<float>(y) + 0.5f) / sharp};
    };
    const auto toWay = [&](Vec at) {
        return land.ToLine(at, [&](int x, int y) { return land.TypeAt(x, y) == road || land.IsWet(x, y); });
    };
    const auto index = [&](int x, int y) { return static_cast<std::size_t>(y) * width + x; };
    std::vector<float> heights(static_cast<std::size_t>(width) * height), rocks(heights.size());
    // The heights of the whole land come first, as the slopes in the second pass read those of
    // neighbouring rows.
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            const Vec at = place(x, y);
            const float rock = Smooth(0.28f, 1, land.ShareOf(mountain, at));
            rocks[index(x, y)] = rock;
            heights[index(x, y)] = Rough(at.x, at.y, 1.6f, 3, 40) * 0.10f +
                                   (rock > 0 ? rock * (0.25f + Ridges(at.x, at.y)) * 0.62f : 0);
        }
    });

    std::vector<std::uint8_t> data(heights.size() * 4);
    ForRows(height, [&](int y) {
        for (int x = 0; x < width; ++x) {
            const Vec at = place(x, y);
            // The patches color the meadow and also move the snow line a little; the grain is
            // added to each pixel at the very end.
            const float patches = Rough(at.x, at.y, 2.2f, 4, 50), grain = Hash(x, y, 5) - 0.5f;
            Vec color = Blend(Hex(0x84974F), Hex(0xA9A965), Smooth(0.3f, 0.7f, patches));
            color = color * (0.96f + 0.09f * Rough(at.x, at.y, 0.12f, 2, 60));

            // Slopes, and bare rock where they are high.
            const auto heightAt = [&](int px, int py) {
                return heights[index(std::clamp(px, 0, width - 1), std::clamp(py, 0, height - 1))];
            };
            const float rock = rocks[index(x, y)], high = heightAt(x, y);
            // Positive where the ground rises to the right or towards the lower rim of the
            // picture, which makes the color darker further down; the clamp keeps steep places
            // from going black.
            const float slope =
                (heightAt(x + 1, y) - heightAt(x - 1, y)) + 1.2f * (heightAt(x, y + 1) - heightAt(x, y - 1));
            const Vec stone = Blend(Hex(0x8F8168), Hex(0xB5AA92), Rough(at.x, at.y, 0.3f, 3, 70));
            color = Blend(color, stone, Smooth(0.30f, 0.46f, high) * Smooth(0.05f, 0.3f, rock));
            color = Blend(color, Hex(0xF0F3F3), Smooth(0.66f, 0.74f, high + 0.06f * (patches - 0.5f)));
            color = color * std::clamp(1 - slope * 8, 0.55f, 1.08f + 0.25f * rock);

            // The river, its banks and the bridges over it.
            const Vec bent =
                at +
                Vec{Rough(at.x, at.y, 0.9f, 2, 81) - 0.5f, Rough(at.x, at.y, 0.9f, 2, 87) - 0.5f} * 0.36f;
            const float water = land.ToLine(bent, [&](int tx, int ty) { return land.IsWet(tx, ty); });
            // The river reaches 0.30 or a little more to each side of its line. The bank is laid
            // wider than that and the water over it, so a strip of sand stays in sight.
            const float shore = 0.30f + 0.05f * Rough(at.x, at.y, 0.4f, 2, 91);
            color = Blend(color, Hex(0xD3C48E), 0.75f * (1 - Smooth(shore + 0.02f, shore + 0.12f, water)));
            if (water < shore) {
                // Darkest from 0.22 inside the shore on; the edge of the water fades over 0.03
                // units, about two pixels.
                Vec deep = Blend(Hex(0x4B8797), Hex(0x79B0AE), Smooth(shore - 0.22f, shore, water));
                const float wave = std::sin((at.y * 9 + 3 * Rough(at.x, at.y, 0.5f, 2, 97)) * 3.1f);
                if (wave > 0.86f && Rough(at.x, at.y, 0.3f, 2, 99) > 0.52f)
                    deep = Blend(deep, Hex(0xDDEDE8), 0.4f);
                color = Blend(color, deep, Smooth(0, 0.03f, shore - water));
            }
            // Roads wind too, but not near water: there the shift is 0, so that the bridge is
            // straight.
            const Vec bentRoad =
                at + Vec{Rough(at.x, at.y, 0.6f, 2, 101) - 0.5f, Rough(at.x, at.y, 0.6f, 2, 107) - 0.5f} *
                         (water < shore + 0.1f ? 0.0f : 0.2f);
            const float way =
                land.ToLine(bentRoad, [&](int tx, int ty) { return land.TypeAt(tx, ty) == road; });
            // The bridge reaches 0.06 past the shore to rest on the bank. Its planks fill up to
            // 0.135 from the road's line, and the rails the rest up to 0.17.
            if (water < shore + 0.06f && way < 0.17f) {
                const bool isRail = way > 0.135f;
                color = isRail ? Hex(0x5A4028)
                               : Hex(0xA47C4C) * (std::fmod(at.x * 14 + 900, 1) < 0.16f ? 0.8f : 1);
            } else {
                // The dark edge is laid wider than the road, which then covers its inner part.
                color = Blend(color, Hex(0x8A7A4E), 0.6f * (1 - Smooth(0.11f, 0.19f, way)));
                color = Blend(color, Hex(0xDCCB98) * (0.94f + 0.1f * Rough(at.x, at.y, 0.09f, 2, 111)),
                              1 - Smooth(0.08f, 0.13f, way));
            }

            // Trees.
            constexpr float cell = 0.155f;
            const int cx = static_cast<int>(std::floor(at.x / cell)),
                      cy = static_cast<int>(std::floor(at.y / cell));
            bool isShaded = false;
            Vec crown;
            float cover = 0;
            // Goes from the upper cells to the lower ones, so that crowns nearer to the viewer
            // replace those behind.
            for (int ty = cy + 1; ty >= cy - 1; --ty)
                for (int tx = cx - 1; tx <= cx + 1; ++tx) {
                    const Vec middle{(static_cast<float>(tx) + 0.2f + 0.6f * Hash(tx, ty, 41)) * cell,
                                     (static_cast<float>(ty) + 0.2f + 0.6f * Hash(tx, ty, 43)) * cell};
                    // Asked at the tree's middle, not at the pixel, so that all pixels of a tree
                    // agree whether it stands.
                    const float wood = land.ShareOf(forest, middle);
                    // One cell in about a hundred gets a tree outside the forest, if it is over
                    // half a unit from roads and rivers. The cheap hash is asked first to spare
                    // most of the searches.
                    const bool isLonely = Hash(tx, ty, 49) > 0.99f && toWay(middle) > 0.5f;
                    // The limit differs from tree to tree, between 0.34 and 0.74, so a forest
                    // thins out towards its border.
                    if (wood < 0.34f + 0.4f * Hash(tx, ty, 47) && !isLonely) continue;
                    const float radius = 0.068f + 0.034f * Hash(tx, ty, 53);
                    const Vec from = at - middle;
                    const float distance = std::hypot(from.x, from.y) / radius;
                    if (distance < 1) {
                        // Lighter at the upper left of the crown, as y grows upwards here; the
                        // shadow below is the same circle moved right and down.
                        const float light = 0.82f + 0.36f * (from.y * 1.3f - from.x) / radius;
                        const Vec leaves = Blend(Hex(0x47692F), Hex(0x718A40), Hash(tx, ty, 57));
                        crown =
                            leaves * std::clamp(light + 0.1f * (Hash(x / 2, y / 2, 59) - 0.5f), 0.45f, 1.3f);
                        // The crown is solid up to four fifths of its radius and fades from there:
                        // at 0.9 it covers half.
                        cover = std::min(1.0f, (1 - distance) * 5);
                    } else if (std::hypot(from.x - 0.045f, from.y + 0.05f) < radius) {
                        isShaded = true;
                    }
                }
            // The shadow goes on before the crowns, so that it darkens the ground and never a
            // solid crown.
            if (isShaded) color = color * 0.7f;
            color = Blend(color, crown, cover);

            // A faint line around each tile, about a pixel wide, drawn over everything else so
            // that it shows in forests too.
            color = Blend(color, Hex(0x2E2A18), 0.24f * (1 - Smooth(0.006f, 0.02f, land.ToEdge(at))));
            const auto byte = [&](float v) {
                // The grain shifts a color by at most a hundredth, which hides steps in smooth
                // areas. Clamping comes before the cast, as a byte would wrap around.
                return static_cast<std::uint8_t>(std::clamp(v + grain * 0.02f, 0.0f, 1.0f) * 255);
            };
            std::uint8_t* const pixel = &data[index(x, y) * 4];
            pixel[0] = byte(color.x), pixel[1] = byte(color.y), pixel[2] = byte(color.z), pixel[3] = 255;
        }
    });
    // Parts go upper left, upper right, lower left, lower right, and are saved with the endings _1
    // to _4; PaintCard puts them together in the same order.
    for (int part = 0; part < 4; ++part) {
        const int w = width / 2, h = height / 2;
        std::vector<std::uint8_t> quarter(static_cast<std::size_t>(w) * h * 4);
        for (int y = 0; y < h; ++y)
            std::copy_n(&data[index(part % 2 * w, part / 2 * h + y) * 4], w * 4,
                        &quarter[static_cast<std::size_t>(y) * w * 4]);
        Save("sample/TextureAtlas/GuildWarMap/" + name + "_" + std::to_string(part + 1) + ".jpg", quarter, w,
             h, true);
    }
}

// ---- The whole land on a card, with the places that guilds fight for

void PaintCard(const std::string& name) {
    const Land land(name);
    std::array<SDL_Surface*, 4> quarters{};
    for (int part = 0; part < 4; ++part) {
        const std::string file =
            "sample/TextureAtlas/GuildWarMap/" + name + "_" + std::to_string(part + 1) + ".jpg";
        SDL_Surface* const read = IMG_Load(file.c_str());
        if (!read) return std::puts("paint the land first"), void();
        // One known layout of four bytes for a pixel lets the sampling below read the channels by
        // plain offsets.
        quarters[static_cast<std::size_t>(part)] = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
    }
    // The height is fixed and the width follows the land's shape: quarters of 400 by 460 give a
    // card of 800 by 920.
    const int w = quarters[0]->w, h = quarters[0]->h, height = 920, width = height * w / h;
    const float less = static_cast<float>(2 * h) / height;
    std::vector<std::uint8_t> card(static_cast<std::size_t>(width) * height * 4);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            for (int c = 0; c < 4; ++c) {
                constexpr int samples = 3;
                int sum = 0;
                // Averages nine places spread over the card's pixel, since a single one would make
                // thin lines flicker in and out.
                for (int i = 0; i < samples * samples; ++i) {
                    const int px = std::min(2 * w - 1, static_cast<int>((x + (i % 3) / 3.0f) * less)),
                              py = std::min(2 * h - 1, static_cast<int>((y + (i / 3) / 3.0f) * less));
                    // Whole divisions find the quarter and the remainders the place in it: with w
                    // = 400 and h = 460, pixel (500, 100) is column 100 of the second quarter.
                    // Rows are stepped by pitch, as a surface may pad them.
                    const SDL_Surface& part = *quarters[static_cast<std::size_t>(py / h * 2 + px / w)];
                    sum +=
                        static_cast<const std::uint8_t*>(part.pixels)[py % h * part.pitch + px % w * 4 + c];
                }
                card[(static_cast<std::size_t>(y) * width + x) * 4 + c] =
                    static_cast<std::uint8_t>(sum / (samples * samples));
            }
    for (const auto& [at, isTown] : land.places) {
        const Vec place = land.CenterOf(at.first, at.second);
        // Turns units of the land into pixels of the card; y is subtracted because it grows
        // upwards in the land.
        const float scale = sharp / less, cx = width / 2.0f + place.x * scale,
                    cy = height / 2.0f - place.y * scale, radius = isTown ? 24 : 15;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                const float distance = std::hypot(static_cast<float>(x) - cx, static_cast<float>(y) - cy);
                if (distance > radius + 6) continue;
                std::uint8_t* const pixel = &card[(static_cast<std::size_t>(y) * width + x) * 4];
                const Vec under = Vec{static_cast<float>(pixel[0]), static_cast<float>(pixel[1]),
                                      static_cast<float>(pixel[2])} *
                                  (1 / 255.0f);
                // The dark disc is laid first and the bright one over it, each fading within a
                // pixel. With a radius of 15, the bright one ends at 16, the dark ring at 21, and
                // the land follows.
                Vec color = Blend(Hex(0x0B0C0F), under, distance - radius - 5);
                color = Blend(isTown ? Hex(0xF0C24B) : Hex(0xF4EAD2), color, distance - radius);
                pixel[0] = static_cast<std::uint8_t>(color.x * 255);
                pixel[1] = static_cast<std::uint8_t>(color.y * 255);
                pixel[2] = static_cast<std::uint8_t>(color.z * 255);
            }
    }
    Save("sample/TextureAtlas/UI/GuildWar/GuildWarMiniMap/" + name + "_Preview.jpg", card, width, height,
         true);
}

// ---- Buildings

using enum Part::Shape;

// A damaged building: roofs fall first, then the walls.
Model Damaged(const Model& whole, float left) {
    // Keeps the size of the whole building, which Build needs to put the states side by side;
    // `left` is the part that still stands, from 0 to 1.
    Model model{whole.name, whole.width, whole.height, {}};
    int number = 0;
    for (Part part : whole.parts) {
        // The luck depends on the part's number and place but not on `left`, so whatever is gone
        // at 0.6 is also gone at 0.22. Parts are counted even if dropped, or the numbers after
        // them would change.
        const float luck = Hash(++number, static_cast<int>(part.at.x), 7);
        const bool isRoof = part.shape == hip || part.stuff == roof || part.stuff == gold;
        // At 0.6, roofs stay up to a luck of 0.6 and other parts up to 0.96; at 0.22 the limits
        // are 0.22 and 0.35. Parts that start above 36 or 13.2 units fall in any case.
        if (luck > left * (isRoof ? 1.0f : 1.6f) || part.at.y > 60 * left) continue;
        // Some of the boxes that stay are cut down, to 0.7 of their height at 0.6 and to 0.51 at
        // 0.22. The part is a copy, so the whole model keeps its own.
        if (luck > left * 0.5f && part.shape == box) part.half.y *= 0.4f + 0.5f * left;
        if (left < 0.3f && part.stuff == banner) continue;
        model.parts.push_back(part);
    }
    // Rubble lies in the same places in both damaged states. Every fourth piece burns, with lower
    // flames once little is left.
    for (int i = 0; i < 14; ++i) {
        const float x = (Hash(i, 1, 9) - 0.5f) * static_cast<float>(whole.width) * 0.6f,
                    z = (Hash(i, 2, 9) - 0.5f) * static_cast<float>(whole.height) * 0.55f;
        model.Add(ball, {x, 0, z}, {2 + 3 * Hash(i, 3, 9), 0, 0}, i % 3 ? rock : dark);
        if (i % 4 == 0) model.Add(cone, {x * 0.8f, 4, z * 0.8f}, {4, left > 0.3f ? 17.0f : 8.0f, 0.4f}, fire);
    }
    return model;
}

// Draws a building's three states beside each other.
void Build(const Model& whole) {
    constexpr float finer = 1.4f;
    // The name must hold an underscore: Castle_1 gives the kind Castle and the index 1, which the
    // names of the files are made of.
    const std::string kind = whole.name.substr(0, whole.name.find('_')),
                      index = whole.name.substr(kind.size() + 1);
    const std::string folder = "TextureAtlas/GuildWarMap/MapObject/B_" + whole.name + "/",
                      data = folder + "SPR_B_" + kind + "#" + index + " Data/";
    const Picture states[] = {Render(whole, finer), Render(Damaged(whole, 0.6f), finer),
                              Render(Damaged(whole, 0.22f), finer)};
    const int width = states[0].width, height = states[0].height;
    // Twelve bytes are three states of four each. The dyes have the same layout as the colors, so
    // one atlas fits both pictures.
    std::vector<std::uint8_t> colors(static_cast<std::size_t>(width) * height * 12), dyes(colors.size());
    for (int state = 0; state < 3; ++state)
        for (int row = 0; row < height; ++row) {
            const auto from = static_cast<std::size_t>(row) * width * 4,
                       to = static_cast<std::size_t>(row * 3 + state) * width * 4;
            std::copy_n(&states[state].colors[from], width * 4, &colors[to]);
            std::copy_n(&states[state].dyes[from], width * 4, &dyes[to]);
        }
    // The folders must exist before the pictures are saved and the streams opened. Paths written
    // inside the files leave out the leading sample/.
    std::filesystem::create_directories("sample/" + data);
    Save("sample/" + data + "atlas0.png", colors, width * 3, height);
    Save("sample/" + data + "atlas0_mask.png", dyes, width * 3, height);
    std::ofstream atlas("sample/" + data + "atlas0.atlas"), clips("sample/" + data + "atlas0.clips"),
        library("sample/" + folder + "ANI_B_" + kind + "#" + index + ".xml");
    atlas << "# Drawn by scripts/draw_guild_lands.\npixels-per-unit 145\npivot 0.5 0.38\n";
    clips << "atlas " << data << "atlas0\n";
    for (int state = 0; state < 3; ++state) {
        const char* const name = std::array{"Idle", "Crush", "Destroy"}[static_cast<std::size_t>(state)];
        // Each state is one sprite of the sheet, given by its left, top, width and height, and one
        // clip with a single frame of the same name.
        atlas << name << ' ' << state * width << " 0 " << width << ' ' << height << '\n';
        clips << "clip " << name << " fps=1 wrap=Loop\n" << name << '\n';
    }
    library << "<object name=\"ANI_B\"><kit2dSpriteAnimation path=\"" << data << "atlas0\"/></object>\n";
}

void BuildAll() {
    Model small{"Castle_1", 130, 110, {}};
    // The gate house repeats the second number of Square, 27 here and 33 and 41 for the larger
    // castles; change the two together.
    small.Square(36, 27, 11, 6, 16)
        .GateHouse(0, 27, 11, 12, 9, 1)
        .House(0, -6, 15, 11, 12, 12)
        .Flag(18, 14, 30);
    Model middle{"Castle_2", 150, 126, {}};
    middle.Square(44, 33, 13, 7, 19).GateHouse(0, 33, 13, 14, 10, 1).House(0, -8, 19, 13, 14, 14, 2);
    middle.House(-25, 11, 8, 7, 9, 7).House(25, 11, 8, 7, 9, 7).Flag(-16, 20, 32).Flag(16, 20, 32);
    Model large{"Castle_3", 176, 150, {}};
    large.Square(54, 41, 15, 8, 22).GateHouse(0, 41, 16, 17, 11, 2).House(0, -8, 22, 16, 17, 16, 3);
    large.House(-32, 13, 10, 9, 10, 8).House(32, 13, 10, 9, 10, 8).House(-33, -19, 9, 8, 9, 8);
    large.House(33, -19, 9, 8, 9, 8).Flag(-20, 26, 36).Flag(20, 26, 36);
    Model watch{"Watch_1", 96, 110, {}};
    watch.Add(cone, {0, 0, 0}, {27, 6, 22}, earth)
        .Tower(0, 0, 9, 40, 15)
        .House(15, 10, 8, 7, 8, 7)
        .Flag(-15, 10, 28);
    Model store{"Store_1", 116, 90, {}};
    store.Add(cone, {0, 0, 0}, {42, 4, 37}, earth).House(-13, -6, 14, 11, 11, 11).House(17, -2, 11, 9, 9, 9);
    store.Add(ball, {-2, 7, 17}, {5, 0, 0}, canvas).Add(ball, {7, 7, 19}, {5, 0, 0}, canvas);
    store.Add(box, {16, 4, 17}, {4, 7, 4}, wood).Flag(-24, 14, 30);
    for (const Model& model : {small, middle, large, watch, store}) Build(model);
}

}  // namespace

int main(int count, char** names) {
    // Without arguments everything is drawn; otherwise only the first one counts. The count is
    // asked first because names[1] is null when there is no argument.
    if (count == 1 || names[1] == std::string("buildings")) BuildAll();
    for (const std::string name : {"GuildWar_1", "GuildWar_2", "GuildWar_3"})
        if (count == 1 || names[1] == name) Paint(name);
    // A second loop, so that the lands are saved before their cards read them. The name of a land
    // paints it and its card; cards alone uses the lands painted earlier.
    for (const std::string name : {"GuildWar_1", "GuildWar_2", "GuildWar_3"})
        if (count == 1 || names[1] == name || names[1] == std::string("cards")) PaintCard(name);
}
