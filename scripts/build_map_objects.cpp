// Draws rocks and buildings for battle maps from small models; pictures.built() runs it. Each picture lies in
// build/map_objects/ as its size and its pixels, followed by the pixels that tell where it takes its side's
// colour.
#include <filesystem>
#include <fstream>

#include "models.h"
#include "noise.h"

namespace {

using enum Part::Shape;
constexpr float sharp = 2.4f;  // pixels of a unit; a tile has 40

// Draws the model into a frame; `ground` is the row on which the model's middle stands.
void Draw(Model model, int width, int height, int ground) {
    // The model is the function's own copy, so the caller's stays as it was.
    model.roofs = slate;
    // The frame is turned from pixels into the model's units: 96 pixels wide is 40 units, and a
    // ground of 66 gives 66 / 0.62 / 2.4, rounded to 44.
    model.width = static_cast<int>(std::lround(static_cast<float>(width) / sharp));
    model.height = static_cast<int>(std::lround(static_cast<float>(ground) / 0.62f / sharp));
    const Picture picture = Render(model, sharp, 3);
    // Binary mode keeps the pixel bytes as they are. The file bears the model's name, so two
    // models of one name would overwrite each other.
    std::ofstream file("build/map_objects/" + model.name, std::ios::binary);
    file << width << ' ' << height << '\n';
    // Colours first, then dyes, both in the full size of the frame with four bytes a pixel: for 96
    // by 96, twice 36864 bytes after the line with the size. A reader must keep to this order.
    for (const auto* const data : {&picture.colors, &picture.dyes})
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                // The rendered picture need not have the frame's size. What it lacks is filled
                // with zeros, and what reaches past the right or lower edge is cut off, so the
                // byte count always fits the heading.
                const bool isInside = x < picture.width && y < picture.height;
                const std::uint8_t* const pixel =
                    isInside ? &(*data)[static_cast<std::size_t>((y * picture.width + x) * 4)] : nullptr;
                for (int i = 0; i < 4; ++i) file.put(static_cast<char>(pixel ? pixel[i] : 0));
            }
}

// With no goods the door is dark and nothing stands outside, so stuff has no effect then.
Model Store(const char* name, int goods, Stuff stuff) {
    Model model{name, 0, 0, {}};
    model.roofs = slate;
    model.House(0, -6, 21, 13, 13, 13).Add(box, {0, 0, 7}, {5, 10, 1}, goods ? wood : dark).Flag(-30, 2, 30);
    for (int i = 0; i < goods; ++i) {
        // The crates go left and right in turn and outwards in pairs: four stand at -11, 11, -17
        // and 17.
        const float x = (i % 2 ? 1.0f : -1.0f) * (11 + 6 * static_cast<float>(i / 2));
        model.Add(box, {x, 0, 13}, {3.6f, 5, 3.2f}, wood).Add(ball, {x, 5.5f, 13}, {3.2f, 0, 0}, stuff);
    }
    return model;
}
Model Fence(const char* name, bool isBroken) {
    Model model{name, 0, 0, {}};
    for (int i = 0; i < 7; ++i) {
        // Seven posts from -16.5 to 16.5. Their heights vary by Hash of the index: where it gives
        // 0.5, a broken post is 7.5 high and a whole one 18. Whole posts get a pointed tip on top,
        // starting at the post's height.
        const float x = -16.5f + 5.5f * static_cast<float>(i),
                    tall = isBroken ? 4 + 7 * Hash(i, 1, 3) : 17 + 2 * Hash(i, 1, 3);
        model.Add(cone, {x, 0, 0}, {2.3f, tall, 2.1f}, wood);
        if (!isBroken) model.Add(cone, {x, tall, 0}, {2.1f, 4, 0.1f}, wood);
    }
    if (isBroken) return model.Add(box, {3, 0, 5}, {9, 2, 1.3f}, wood);
    return model.Add(box, {0, 4, 2.2f}, {19, 1.8f, 0.8f}, wood)
        .Add(box, {0, 12, 2.2f}, {19, 1.8f, 0.8f}, wood);
}
Model Rocks(const char* name, bool isBroken) {
    Model model{name, 0, 0, {}};
    if (isBroken) {
        // Seven small stones scattered by Hash, with a different second number for each measure so
        // that place and size do not go together. A value of 0.5 puts a stone at x = 0.
        for (int i = 0; i < 7; ++i)
            model.Add(cone, {-13 + 26 * Hash(i, 1, 3), 0, -6 + 13 * Hash(i, 2, 3)},
                      {3 + 2 * Hash(i, 3, 3), 3 + 3 * Hash(i, 4, 3), 1.4f}, rock);
        return model;
    }
    model.Add(cone, {-3, 0, -2}, {12, 21, 2.6f}, rock)
        .Add(cone, {8, 0, 2}, {8, 14, 1.8f}, rock)
        .Add(cone, {-11, 0, 4}, {6, 9, 1.2f}, rock);
    return model.Add(cone, {1, 0, 8}, {4.5f, 4, 1.6f}, rock)
        .Add(ball, {13, 0, 7}, {2.4f, 0, 0}, leaves)
        .Add(ball, {-15, 0, 8}, {2, 0, 0}, leaves);
}
Model Logs(const char* name) {
    Model model{name, 0, 0, {}};
    for (int i = 0; i < 9; ++i) {
        // Nine stones at steps of 0.7 radians: the last is at 5.6, and the full turn is about
        // 6.28, so the gap that closes the ring is nearly as wide as the others. The ring is
        // flatter in depth, 8.5 against 11.
        const float turn = 0.7f * static_cast<float>(i);
        model.Add(ball, {11 * std::cos(turn), 0, 8.5f * std::sin(turn)}, {2.4f + Hash(i, 1, 3), 0, 0}, rock);
    }
    return model.Add(box, {0, 0, 0}, {8, 2.6f, 1.5f}, wood)
        .Add(box, {0, 1, 0}, {1.5f, 3, 6.5f}, wood)
        .Add(box, {0, 3.4f, 1}, {6, 2, 1.4f}, dark);
}
Model Post(const char* name) {
    Model model{name, 0, 0, {}};
    // The parts overlap a little in height: the pole starts at 4, inside the upper step, which
    // ends at 5, and reaches 33, where it runs into the ball.
    model.Add(cone, {0, 0, 0}, {14, 3, 12.5f}, stone)
        .Add(cone, {0, 3, 0}, {10, 2, 9}, plaster)
        .Add(box, {0, 4, 0}, {1, 29, 1}, wood)
        .Add(ball, {0, 34, 0}, {1.7f, 0, 0}, gold);
    return model.Add(box, {7.5f, 19, 0}, {7, 12, 0.6f}, banner);
}
// A ruin replaces the building by Rubble and a few remains, while some keeps its walls and leaves
// out or shortens parts.
enum class Wounds { none, some, ruin };

// The ruin of a building of that width.
Model& Rubble(Model& model, float width) {
    for (int i = 0; i < 12; ++i) {
        // Hash values from 0 to 1 are stretched to both sides of the middle: with a width of 24,
        // 0.75 gives x = 12. The numbers given to Hash are fixed, so the ruins of gate and tower
        // share one pattern, drawn together to the tower's width.
        const float x = width * (2 * Hash(i, 1, 7) - 1), z = 8 * (2 * Hash(i, 2, 7) - 1);
        model.Add(box, {x, 0, z}, {2.5f + 2 * Hash(i, 3, 7), 3 + 5 * Hash(i, 4, 7), 2.5f},
                  i % 4 == 0 ? wood : stone);
    }
    return model.Add(box, {0, 0, 0}, {width * 0.8f, 2.4f, 4}, rock);
}
// The ruin returns early. What follows builds the wall, then its top, then the doors, and asks at
// each part whether it survives the damage.
Model Gate(const char* name, Wounds wounds = Wounds::none) {
    Model model{name, 0, 0, {}};
    model.roofs = slate;
    if (wounds == Wounds::ruin)
        return Rubble(model, 24)
            .Add(box, {-20, 0, 0}, {3, 13, 5}, stone)
            .Add(box, {20, 0, 0}, {3, 9, 5}, stone);
    const bool isWhole = wounds == Wounds::none;
    model.Add(box, {0, 0, 0}, {22, 21, 6}, stone);
    // Battlements stand from -19.5 to 19.5 on top of the wall, which is 21 high. On a damaged gate
    // only numbers 0 and 3 remain, at -19.5 and 3.9.
    for (int i = 0; i < 6; ++i)
        if (isWhole || i % 3 == 0)
            model.Add(box, {-19.5f + 7.8f * static_cast<float>(i), 21, 4.6f}, {2.5f, 3.6f, 1.4f}, stone);
    if (isWhole)
        model.House(0, -1, 12, 4.5f, 8, 8, 1, plaster, 21);
    else
        model.Add(box, {-5, 21, -1}, {7, 6, 4.5f}, plaster)
            .Add(box, {8, 21, 0}, {1, 11, 1}, wood)
            .Add(box, {13, 9, 6}, {3.5f, 6, 0.7f}, dark)
            .Add(box, {-13, 2, 6}, {2.5f, 4, 0.7f}, dark);
    // The door is built in layers towards the viewer: the dark opening at depth 6, the leaves at
    // 7, their bars at 7.5. At one depth they would cover each other. The right leaf of a damaged
    // gate is 6 high instead of 15.
    model.Add(box, {0, 0, 6}, {9.4f, 17, 0.8f}, dark)
        .Add(box, {-4.3f, 0, 7}, {3.9f, 15, 0.7f}, wood)
        .Add(box, {4.3f, 0, 7}, {3.9f, isWhole ? 15.0f : 6.0f, 0.7f}, wood);
    // The bars lie at heights 4 and 10, so the right leaf of a damaged gate, being only 6 high,
    // goes without them.
    for (const float x : {-4.3f, 4.3f})
        for (const float y : {4.0f, 10.0f})
            if (isWhole || x < 0) model.Add(box, {x, y, 7.5f}, {3.9f, 1, 0.5f}, dark);
    model.Add(box, {-15.5f, 6, 6.6f}, {3, 12, 0.5f}, banner);
    return isWhole ? model.Add(box, {15.5f, 6, 6.6f}, {3, 12, 0.5f}, banner) : model;
}
Model ArrowTower(const char* name, Wounds wounds = Wounds::none) {
    Model model{name, 0, 0, {}};
    if (wounds == Wounds::ruin) return Rubble(model, 12).Add(cone, {-3, 0, -3}, {7, 9, 5}, stone);
    const bool isWhole = wounds == Wounds::none;
    // Heights build on one another: the stone ends at 24, the platform at 27, and posts of 8 reach
    // 35, where the whole roof begins. Change one and those above it must follow.
    model.Add(cone, {0, 0, 0}, {11.5f, 24, 8.5f}, stone).Add(box, {0, 24, 0}, {11, 3, 9.5f}, wood);
    // On a damaged tower the two posts on the right are only 4 high; the smaller roof sits to the
    // left, over those still standing.
    for (const float x : {-9.5f, 9.5f})
        for (const float z : {-8.0f, 8.0f})
            model.Add(box, {x, 27, z}, {1, isWhole || x < 0 ? 8.0f : 4.0f, 1}, wood);
    if (isWhole)
        model.Add(box, {0, 27, 8.6f}, {10.5f, 3.5f, 0.7f}, wood)
            .Add(hip, {0, 35, 0}, {14.5f, 9, 12}, slate, 0.1f);
    else
        model.Add(box, {-5, 27, 8.6f}, {5, 3.5f, 0.7f}, wood)
            .Add(hip, {-6, 34, 0}, {8, 6, 10}, slate, 0.1f)
            .Add(box, {6, 6, 9.8f}, {2.6f, 5, 0.8f}, dark);
    model.Add(box, {0, 8, 10}, {1.6f, 6, 0.8f}, dark).Add(box, {-5.5f, 14, 10.6f}, {2.8f, 11, 0.5f}, banner);
    return isWhole ? model.Add(box, {5.5f, 14, 10.6f}, {2.8f, 11, 0.5f}, banner) : model;
}

}  // namespace

int main() {
    // The view is set once, ahead of the first Draw, and is not passed on with the models, so all
    // the pictures are drawn from the same angle.
    LookFrom(0, 0.72f);  // the angle from which people are drawn
    // An ofstream does not create folders, so this must come before the first Draw.
    std::filesystem::create_directories("build/map_objects");
    // The 40 units of a tile at 2.4 pixels each.
    constexpr int tile = 96;
    Model small{"Castle_S", 0, 0, {}}, large{"Castle_L", 0, 0, {}};
    small.roofs = large.roofs = slate;
    small.Square(46, 36, 14, 7, 20)
        .GateHouse(0, 36, 12, 14, 10, 1)
        .House(0, -6, 19, 13, 17, 15, 2)
        .House(-28, 12, 8, 7, 9, 8)
        .House(28, 12, 8, 7, 9, 8)
        .Flag(-17, 22, 32)
        .Flag(17, 22, 32);
    large.Square(64, 50, 17, 9, 25)
        .GateHouse(0, 50, 16, 18, 13, 1)
        .House(0, -8, 27, 19, 19, 18, 3)
        .House(-40, 14, 12, 10, 12, 10)
        .House(40, 14, 12, 10, 12, 10);
    large.House(-42, -24, 11, 9, 11, 9).House(42, -24, 11, 9, 11, 9).Flag(-23, 30, 40).Flag(23, 30, 40);
    // The last number is the ground row. For the small castle, 180 leaves 120 by 121 units of
    // room, and the large one gets a wider frame and a lower ground to match.
    Draw(small, 3 * tile, 3 * tile, 180);
    Draw(large, 4 * tile, 4 * tile, 242);
    Draw(Store("SilverStorage", 4, stone), 2 * tile, 2 * tile, 126);
    Draw(Store("SilverStorage_Empty", 0, stone), 2 * tile, 2 * tile, 126);
    Draw(Store("FoodStorage", 4, gold), 2 * tile, 2 * tile, 126);
    Draw(Store("FoodStorage_Empty", 0, gold), 2 * tile, 2 * tile, 126);
    Draw(Fence("Fence", false), tile, tile, 66);
    Draw(Fence("Fence_broken", true), tile, tile, 66);
    Draw(Rocks("Rock", false), tile, tile, 62);
    Draw(Rocks("Rock_broken", true), tile, tile, 62);
    Draw(Logs("Bonfire"), tile, tile, 66);
    Draw(Post("TacticsPost"), tile, tile, 70);
    Draw(Gate("Gate"), 140, 144, 108);
    Draw(ArrowTower("Tower"), 140, 144, 108);
    // The three states of a building share frame and ground, so one picture can take the place of
    // another without the building moving.
    constexpr int height = 144, ground = 90;
    Draw(Gate("Gate_whole"), 2 * tile, height, ground);
    Draw(Gate("Gate_damaged", Wounds::some), 2 * tile, height, ground);
    Draw(Gate("Gate_fallen", Wounds::ruin), 2 * tile, height, ground);
    Draw(ArrowTower("ArrowTower_whole"), tile, height, ground);
    Draw(ArrowTower("ArrowTower_damaged", Wounds::some), tile, height, ground);
    Draw(ArrowTower("ArrowTower_fallen", Wounds::ruin), tile, height, ground);
}
