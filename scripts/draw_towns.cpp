// Draws the places of the world map as small models, seen from above; scripts/draw_towns runs it. One unit is
// a pixel of the map at its nearest; pictures are twice as sharp. Roofs and banners take their owner's
// colour: a second picture tells where they are.
#include "models.h"

namespace {

// The model's name doubles as the path of its files: Town/Gate ends up as
// sample/TextureAtlas/WorldMap/Town/Gate.png. Both pictures come from one rendering, so the mask
// fits the colours pixel by pixel.
void Draw(const Model& model) {
    Picture picture = Render(model, 2);
    const std::string file = "sample/TextureAtlas/WorldMap/" + model.name;
    Save(file + ".png", picture.colors, picture.width, picture.height);
    // A mask is written when at least one part is of a stuff that takes dye. Otherwise there is
    // none, and a mask left by an earlier run stays on the disk, as nothing here removes it.
    const bool isDyed =
        std::ranges::any_of(model.parts, [](const Part& part) { return looks[part.stuff].dye > 0; });
    if (isDyed) Save(file + "_mask.png", picture.dyes, picture.width, picture.height);
}

}  // namespace

int main() {
    using enum Part::Shape;
    Model huge{"Town/Town_0", 236, 190, {}};
    // The gate house's 56 repeats the second number of the square, as 45 and 35 do in the next two
    // towns. Change both together, or the gate leaves its wall.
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
    // The dark gateway is as deep as the stone block, 13, but sits at z 1 instead of 0. Its front
    // is thus one unit before the stone; at the same z both faces would lie in one plane. The
    // house on top ends with 24, the height of the block.
    gate.Add(box, {0, 0, 0}, {27, 24, 13}, stone)
        .Add(box, {0, 0, 1}, {9, 17, 13}, dark)
        .House(0, 0, 22, 10, 11, 13, 2, plaster, 24)
        .Flag(-22, 16, 32)
        .Flag(22, 16, 32);
    Draw(gate);
    Model fort{"Town/Fort", 156, 112, {}};
    fort.Add(cone, {0, 0, 0}, {58, 9, 50}, earth);
    for (int i = 0; i < 30; ++i) {
        // Thirty places on a full circle, so neighbours are 12 degrees or about 0.21 apart.
        const float angle = static_cast<float>(i) / 30 * 6.2832f;
        // Leaves a gap for the entrance at a quarter turn, where z is greatest. Steps 7 and 8, at
        // 1.47 and 1.68, fall out, while 6 and 9 are more than 0.3 away and stay: 28 stakes are
        // set.
        if (std::abs(angle - 1.57f) > 0.2f)
            fort.Add(cone, {std::cos(angle) * 47, 8, std::sin(angle) * 47}, {3.4f, 17, 0.8f}, wood);
    }
    // The tower's roof starts where its shaft ends, 8 + 32 = 40. Whoever changes the shaft has to
    // move the roof too.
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
    // The mast starts at 5, inside the hull that reaches up to 7, so no gap can show between them.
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
    // The watchtower stands on the peak of 48 to the left, and its roof begins at 48 + 14 = 62.
    hold.House(8, -4, 15, 11, 11, 12, 2, wood, 26)
        .Add(box, {-27, 48, -14}, {5, 14, 5}, wood)
        .Add(hip, {-27, 62, -14}, {9, 9, 9}, roof, 0.1f)
        .House(30, 14, 9, 7, 8, 7, 1, wood, 20)
        .Flag(-8, 18, 26, 24)
        .Tree(46, 20, 6)
        .Tree(-44, 22, 6);
    Draw(hold);

    // Places beside the towns.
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
    // Stacked from the ground: the foot ends at 6, the slab at 6 + 32 = 38, where the cap begins.
    // The inner panel is thinner than the slab but moved forward by 1, so that it shows in front.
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
    // The number of the field also sets its flags: 2 + i makes three, four and five.
    for (int i = 1; i <= 3; ++i) {
        Model field{"Place/Field_" + std::to_string(i), 112, 84, {}};
        field.Add(cone, {0, 0, 0}, {34, 5, 30}, earth);
        for (int k = 0; k < 2 + i; ++k) {
            // Spreads the flags evenly on an oval inside the mound, turned by 0.6. For i = 2 and k
            // = 1 the angle is 1/4 of a circle + 0.6 = 2.17, which gives x = -11.9 and z = 14.0.
            // Without the casts the division would be one of whole numbers and give 0 for each
            // flag.
            const float angle = static_cast<float>(k) / static_cast<float>(2 + i) * 6.2832f + 0.6f,
                        x = std::cos(angle) * 21, z = std::sin(angle) * 17;
            field.Flag(x, z, 32, 5);
        }
        field.Add(cone, {0, 5, 0}, {11, 16, 1.5f}, canvas);
        Draw(field);
    }
}
