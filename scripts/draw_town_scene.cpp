// Draws a town from within; scripts/draw_town_scene runs it. Plans tell where things stand on the ground, in
// pixels of a screen of 720 lines; pictures and templates follow from them.
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <functional>
#include <set>

#include "models.h"
#include "noise.h"

namespace {

using enum Part::Shape;
// Like the "sample/..." paths further down, this is relative, so the program has to run from the
// directory that holds sample.
const std::string folder = "sample/TextureAtlas/WorldMap/Town/";
// Filled once by main from the command line. An empty set means that everything is drawn.
// Otherwise a name must match exactly: one from kinds, or Gate, Icons, Interior or View. A name
// that matches nothing is ignored without a message.
std::set<std::string> wanted;
bool IsWanted(const std::string& name) { return wanted.empty() || wanted.contains(name); }

// ---- Buildings: each in three looks, the later the greater

constexpr int plot = 236, plotHeight = 222;  // the size of a building's picture

// w and d are half lengths, so the rails stand at x = ±w and z = ±d and meet at the corners.
// Positions in these plans give the middle of a part's foot, and the second number of a size is
// its full height.
Model& Fence(Model& m, float w, float d, Stuff stuff = wood) {
    for (const float x : {-w, w}) m.Add(box, {x, 0, 0}, {1, 6, d}, stuff);
    for (const float z : {-d, d}) m.Add(box, {0, 0, z}, {w, 6, 1}, stuff);
    return m;
}

// w is 46, 55 and 64 for looks 0 to 2. Whatever must stay on the plinth's edge is placed from w
// and d, so that it moves outward as the castle grows. The closing 9 of each House call is the
// plinth's height, on which the houses stand.
void Castle(Model& m, int look) {
    m.roofs = tile, m.banners = gold;
    const float w = 46.0f + 9.0f * static_cast<float>(look), d = w * 0.7f;
    m.Add(box, {0, 0, 0}, {w, 9, d}, stone).Add(box, {0, 0, d}, {13, 6, 9}, stone);
    m.House(0, -4, 27 + 4.0f * static_cast<float>(look), 20 + 2.0f * static_cast<float>(look), 17, 17,
            2 + look, plaster, 9);
    if (look >= 1)
        m.House(-w + 13, 12, 10, 12, 11, 10, 1, plaster, 9).House(w - 13, 12, 10, 12, 11, 10, 1, plaster, 9);
    // z grows towards the viewer, so the towers at -d are the rear ones. They are taller, 26
    // against 22, and so show above what stands before them.
    if (look >= 2)
        for (const float x : {-w, w}) m.Tower(x, -d, 8, 26, 13).Tower(x, d, 8, 22, 12);
    m.Flag(-16, d - 4, 30 + 5.0f * static_cast<float>(look), 9)
        .Flag(14, d - 4, 30 + 5.0f * static_cast<float>(look), 9);
}

void FoodStore(Model& m, int look) {
    m.roofs = tile;
    m.House(-8, -10, 26, 15, 15, 15, 1, wood);
    // One granary more with each look, from right to left at x = 34, 10 and -14. A cone's size is
    // its lower radius, height and upper radius, so the second cone, starting at y = 20 and
    // closing to 0.5, makes a pointed roof.
    for (int i = 0; i <= look; ++i) {
        const float x = 34.0f - 24.0f * static_cast<float>(i), z = 22;
        m.Add(cone, {x, 0, z}, {10.5f, 20, 10}, plaster).Add(cone, {x, 20, z}, {13.5f, 13, 0.5f}, tile);
    }
    if (look >= 1) m.House(36, -14, 14, 12, 13, 12, 1, wood);
    if (look >= 2) m.House(-46, 6, 12, 18, 14, 13, 1, wood);
    // 3, 5 or 7 sacks, five to a row. In the last look sacks 5 and 6 get i / 5 = 1 and lie 6
    // higher, on top of the first two.
    for (int i = 0; i < 3 + 2 * look; ++i)
        m.Add(ball, {-38 + 9.0f * static_cast<float>(i % 5), 3 + 6.0f * static_cast<float>(i / 5), 34},
              {5, 0, 0}, canvas);
}

void SilverStore(Model& m, int look) {
    m.roofs = slate;
    m.Add(box, {0, 0, 0}, {38 + 4.0f * static_cast<float>(look), 6, 28}, stone);
    m.House(0, -4, 26 + 3.0f * static_cast<float>(look), 17, 19, 16, look == 2 ? 2 : 1, stone, 6);
    m.Add(box, {0, 6, 14}, {6, 13, 3}, dark).Add(box, {0, 19, 15}, {8, 2, 3}, gold);
    // Chests come in pairs, left then right, each pair 10 further out: x = -18, 18, -28, 28, -38,
    // 38 for the last look. The count has to stay even to keep both sides alike.
    for (int i = 0; i < 2 + 2 * look; ++i) {
        const float x = (i % 2 ? 1.0f : -1.0f) * (18 + 10.0f * static_cast<float>(i / 2));
        m.Add(box, {x, 0, 37}, {4.5f, 6, 4}, wood).Add(box, {x, 6, 37}, {4, 1.5f, 3.5f}, gold);
    }
    if (look >= 1) m.Tower(-44, -18, 7, 24, 11);
    if (look >= 2) m.Tower(44, -18, 7, 24, 11);
}

void Safe(Model& m, int look) {
    m.roofs = slate;
    const float w = 24 + 5.0f * static_cast<float>(look);
    // The parts are stacked by hand: the base ends at 5, the body at 5 + 24 = 29, the ledge at 29
    // + 3 = 32, where the roof begins. Changing one height means moving all that lies above it.
    m.Add(box, {0, 0, 0}, {w + 6, 5, w}, rock).Add(box, {0, 5, 0}, {w, 24, w - 6}, stone);
    m.Add(box, {0, 29, 0}, {w + 2, 3, w - 4}, stone).Add(hip, {0, 32, 0}, {w + 6, 17, w}, slate, 0.4f);
    m.Add(box, {0, 5, w - 7}, {7, 15, 3}, dark).Add(ball, {0, 13, w - 3}, {2.6f, 0, 0}, gold);
    if (look >= 1)
        for (const float x : {-w - 12, w + 12}) m.Tower(x, 6, 7, 20, 10);
    // The two stretches of wall end at x = -12 and x = 12, which leaves an opening in front of the
    // door.
    if (look >= 2) m.Wall(-w - 12, w + 8, -12, w + 8, 9).Wall(12, w + 8, w + 12, w + 8, 9);
}

void Orchard(Model& m, int look) {
    m.roofs = tile;
    m.Add(box, {0, 0, 4}, {62, 1, 42}, earth);
    // Three rows of 3, 4 or 5 trees. Both the spacing and the fruit below are derived from x, z
    // and size, so a tree can be moved or enlarged without touching its fruit.
    for (int row = 0; row < 3; ++row)
        for (int i = 0; i < 3 + look; ++i) {
            const float x = -50 + 20.0f * static_cast<float>(i), z = -16 + 22.0f * static_cast<float>(row),
                        size = 6.5f + static_cast<float>(look);
            m.Tree(x, z, size);
            // The cosine scatters the fruit sideways, at about 0.8, -0.1, -0.8 and 0.3 of size,
            // while its height climbs from 1.15 to 2.2 of size. The shift in z puts it on the side
            // facing the viewer, as fruit inside the crown would be hidden.
            for (int k = 0; k < 4; ++k)
                m.Add(ball,
                      {x + size * 0.8f * std::cos(1.7f * static_cast<float>(k)),
                       size * 1.5f + size * 0.35f * static_cast<float>(k - 1), z + size * 0.75f},
                      {1.7f, 0, 0}, fruit);
        }
    m.House(46, -22, 13 + 2.0f * static_cast<float>(look), 11, 12, 12, 1, plaster);
    if (look >= 2) m.House(48, 14, 10, 10, 10, 10, 1, wood);
    Fence(m, 66, 46);
}

void Fishery(Model& m, int look) {
    m.roofs = slate;
    // The water is narrower than the earth but ends higher, at 0.6 + 1.2 = 1.8 against 1. So it
    // shows above the earth and leaves a rim of shore around it.
    m.Add(cone, {-8, 0, 6}, {56, 1, 52}, earth).Add(cone, {-8, 0.6f, 6}, {49, 1.2f, 48}, water);
    m.Add(box, {14, 0, 4}, {4, 5, 26}, wood).Add(box, {40, 0, -22}, {20, 4, 16}, wood);
    m.House(42, -24, 15 + 2.0f * static_cast<float>(look), 11, 12, 12, 1, wood, 4);
    // Boats at x = -40, -16 and 8. The middle one is set back by 14 so that the sails don't stand
    // in one line.
    for (int i = 0; i <= look; ++i) {
        const float x = -40 + 24.0f * static_cast<float>(i), z = 12 - 14.0f * static_cast<float>(i % 2);
        m.Add(box, {x, 1, z}, {4, 4, 11}, wood)
            .Add(box, {x, 4, z}, {0.7f, 19, 0.7f}, wood)
            .Add(box, {x + 0.5f, 9, z}, {5.5f, 11, 0.6f}, canvas);
    }
    if (look >= 1) m.House(48, 14, 10, 10, 10, 10, 1, wood);
    if (look >= 2) m.House(-44, -34, 13, 9, 11, 10, 1, wood);
}

void SilkWorks(Model& m, int look) {
    m.roofs = tile;
    m.House(-10, -12, 28 + 3.0f * static_cast<float>(look), 14, 15, 14, look == 2 ? 2 : 1, plaster);
    // One colour for each cloth below. The last look hangs 3 + 2 = 5 cloths and uses all of them,
    // so more cloths need more entries here.
    constexpr Stuff cloths[] = {fruit, slate, gold, banner, tile};
    for (int i = 0; i < 3 + look; ++i) {
        const float x = -40 + 19.0f * static_cast<float>(i);
        m.Add(box, {x - 7, 0, 26}, {0.8f, 19, 0.8f}, wood).Add(box, {x + 7, 0, 26}, {0.8f, 19, 0.8f}, wood);
        m.Add(box, {x, 4, 26}, {6.5f, 14, 0.6f}, cloths[i]);
    }
    m.Tree(44, -6, 7).Tree(50, 10, 6);
    if (look >= 1) m.House(42, -26, 12, 11, 12, 11, 1, plaster);
}

void Pottery(Model& m, int look) {
    m.roofs = slate;
    m.House(-18, -12, 24 + 2.0f * static_cast<float>(look), 13, 13, 13, 1, plaster);
    // The kilns fill two columns, then start a row nearer the viewer: (24, -14), (46, -14), then
    // (24, 12).
    for (int i = 0; i <= look; ++i) {
        const float x = 28.0f - 4 + 22.0f * static_cast<float>(i % 2),
                    z = -14.0f + 26.0f * static_cast<float>(i / 2);
        m.Add(ball, {x, 0, z}, {13, 0, 0}, earth).Add(cone, {x, 9, z - 4}, {4, 18, 3}, earth);
        m.Add(box, {x, 0, z + 11}, {3.5f, 6, 2.5f}, fire);
    }
    // 5, 8 or 11 pots in rows of seven; pot 7 starts the second row at z = 34. Each is two cones
    // that meet at height 5 with the same radius, 4.4, which gives the belly, and each third pot
    // is coloured differently.
    for (int i = 0; i < 5 + 3 * look; ++i) {
        const float x = -46 + 10.5f * static_cast<float>(i % 7), z = 22 + 12.0f * static_cast<float>(i / 7);
        m.Add(cone, {x, 0, z}, {3, 5, 4.4f}, i % 3 ? earth : fruit)
            .Add(cone, {x, 5, z}, {4.4f, 4, 2}, i % 3 ? earth : fruit);
    }
}

// A gate in a wall that runs to the side, or away from the viewer when it is turned.
void Gate(Model& m, int look, bool isTurned) {
    m.roofs = tile;
    const float w = 26, height = 24 + 3.0f * static_cast<float>(look);
    // The gate is planned once, in distances along and across the wall. These two helpers turn a
    // place and a size into x and z, swapping them when the wall runs away from the viewer, so the
    // parts built through them need no second plan.
    const auto at = [&](float along, float across) {
        return isTurned ? Vec{across, 0, along} : Vec{along, 0, across};
    };
    const auto half = [&](float along, float h, float across) {
        return isTurned ? Vec{across, h, along} : Vec{along, h, across};
    };
    // The dark passage is thicker than the wall and shifted by 1, so it reaches 13.5 across where
    // the stone ends at 12. Without those 1.5 the opening would be buried in the wall.
    m.Add(box, {}, half(w, height, 12), stone).Add(box, at(0, 1), half(8, height * 0.7f, 12.5f), dark);
    // House takes its two widths separately, so they are swapped here by hand. 1 + (look + 1) / 2
    // gives 1, 2 and 2 for the three looks, and the house stands on top of the wall, at height.
    m.House(0, 0, isTurned ? 9 : 20, isTurned ? 20 : 9, 11, 12, 1 + (look + 1) / 2, plaster, height);
    for (const float side : {-1.0f, 1.0f}) {
        const Vec tower = at(side * (w + 8), 0);
        if (look >= 1)
            m.Tower(tower.x, tower.z, 9, height + 4, 13);
        else
            m.Add(box, tower, {9, height - 4, 9}, stone);
    }
}

// The name serves as command line filter, directory, file name and prefix of frames and clips.
// build gets an empty model and the look, 0 to 2.
struct Kind {
    const char* name;
    const char* icon;  // the icon's name in the table
    std::function<void(Model&, int)> build;
};
// The order here is also the order of the icons in their sheet, from left to right.
const Kind kinds[] = {
    {"Inner", "Castle", Castle}, {"Food", "FoodStorage", FoodStore}, {"Silver", "SilverStorage", SilverStore},
    {"Safe", "Safe", Safe},      {"Fruit", "Fruit", Orchard},        {"Fish", "Fish", Fishery},
    {"Silk", "Silk", SilkWorks}, {"Pottery", "Pottery", Pottery}};

// Writes the pictures into one file, with their atlas, the clips for towns of all sizes, and a library for
// each size.
void WriteAtlas(const std::string& name, const std::vector<std::pair<std::string, Picture>>& pictures,
                const std::vector<std::pair<std::string, std::string>>& clips) {
    std::filesystem::create_directories(folder + name);
    // All pictures stand in one row, each followed by 2 empty columns that keep neighbours from
    // bleeding into each other when the sheet is scaled. The height is that of the tallest.
    int width = 0, height = 0;
    for (const auto& [frame, picture] : pictures)
        width += picture.width + 2, height = std::max(height, picture.height);
    // The sheet starts as zeros, so gaps and the space below shorter pictures stay fully
    // transparent.
    std::vector<std::uint8_t> sheet(static_cast<std::size_t>(width * height * 4));
    std::ofstream atlas(folder + name + "/" + name + ".atlas");
    atlas << "# Drawn by scripts/draw_town_scene.\npixels-per-unit 150\npivot 0.5 0.38\n";
    int x = 0;
    for (const auto& [frame, picture] : pictures) {
        // Rows are copied one at a time because the sheet is wider than the picture: row r of the
        // picture lands at (r * width + x) * 4 bytes.
        for (int row = 0; row < picture.height; ++row)
            std::copy_n(picture.colors.begin() + row * picture.width * 4, picture.width * 4,
                        sheet.begin() + (row * width + x) * 4);
        atlas << frame << ' ' << x << " 0 " << picture.width << ' ' << picture.height << '\n';
        x += picture.width + 2;
    }
    Save(folder + name + "/" + name + ".png", sheet, width, height);
    std::ofstream file(folder + name + "/" + name + ".clips");
    file << "atlas TextureAtlas/WorldMap/Town/" << name << '/' << name << '\n';
    // Several clips may name the same frame; each is a single still picture.
    for (const auto& [clip, frame] : clips)
        file << "clip " << clip << " fps=1 wrap=Single\n" << frame << '\n';
    // The three files differ only in their names. Each stream is a temporary that closes, and so
    // writes its file, at the end of the statement.
    for (int grade = 1; grade <= 3; ++grade)
        std::ofstream(folder + name + "/ANI_Town#" + name + "0" + std::to_string(grade) + ".xml")
            << "<object name=\"" << name << "\"><kit2dSpriteAnimation path=\"TextureAtlas/WorldMap/Town/"
            << name << '/' << name << "\"/></object>\n";
}

// Indexed by look, and used as the number in frame and clip names.
constexpr int firstLevels[] = {1, 4, 7};  // the first level with each look

// Draws small pictures of the buildings, named as the tables name them.
void DrawIcons() {
    // Unlike WriteAtlas, this creates no directory, so sample/TextureAtlas/UI has to be there
    // already.
    std::ofstream atlas("sample/TextureAtlas/UI/Buildings.atlas");
    atlas << "# Drawn by scripts/draw_town_scene.\npixels-per-unit 200\n";
    std::vector<std::uint8_t> sheet;
    int width = 0, height = 0, x = 0;
    for (const Kind& kind : kinds) {
        Model model{kind.name, 158, 140, {}};
        // The middle look stands for the building at all levels.
        kind.build(model, 1);
        const Picture picture = Render(model, 1.4f);
        // The sheet's size is known only once the first picture is drawn. It is then made for as
        // many pictures of that size as there are kinds, which holds because each model here has
        // the same size and scale.
        if (sheet.empty()) {
            width = static_cast<int>(std::size(kinds)) * (picture.width + 2), height = picture.height;
            sheet.resize(static_cast<std::size_t>(width * height * 4));
        }
        for (int row = 0; row < height; ++row)
            std::copy_n(picture.colors.begin() + row * picture.width * 4, picture.width * 4,
                        sheet.begin() + (row * width + x) * 4);
        atlas << kind.icon << ' ' << x << " 0 " << picture.width << ' ' << height << '\n';
        x += picture.width + 2;
    }
    Save("sample/TextureAtlas/UI/Buildings.png", sheet, width, height);
}

void DrawBuildings() {
    for (const Kind& kind : kinds) {
        if (!IsWanted(kind.name)) continue;
        std::vector<std::pair<std::string, Picture>> pictures;
        std::vector<std::pair<std::string, std::string>> clips;
        // Each look is drawn once and shared by the clips of three grades: Food_A_01_04,
        // Food_A_02_04 and Food_A_03_04 all show frame Food4.
        for (int look = 0; look < 3; ++look) {
            Model model{kind.name, plot, plotHeight, {}};
            kind.build(model, look);
            const std::string frame = std::string(kind.name) + std::to_string(firstLevels[look]);
            pictures.emplace_back(frame, Render(model, 2));
            for (int grade = 1; grade <= 3; ++grade)
                clips.emplace_back(std::string(kind.name) + "_A_0" + std::to_string(grade) + "_0" +
                                       std::to_string(firstLevels[look]),
                                   frame);
        }
        WriteAtlas(kind.name, pictures, clips);
    }
    // The gate is not in kinds, as it takes a direction too. This returns from the whole function,
    // so anything added for other buildings belongs above it.
    if (!IsWanted("Gate")) return;
    std::vector<std::pair<std::string, Picture>> pictures;
    std::vector<std::pair<std::string, std::string>> clips;
    // Direction 1 is a gate in a wall running to the side, 2 the turned one. The direction is part
    // of the names: frame Gate24 is shown by clips Gate02_A_01_04 to Gate02_A_03_04.
    for (int direction = 1; direction <= 2; ++direction)
        for (int look = 0; look < 3; ++look) {
            Model model{"Gate", 150, 150, {}};
            Gate(model, look, direction == 2);
            const std::string frame = "Gate" + std::to_string(direction) + std::to_string(firstLevels[look]);
            pictures.emplace_back(frame, Render(model, 2));
            for (int grade = 1; grade <= 3; ++grade)
                clips.emplace_back("Gate0" + std::to_string(direction) + "_A_0" + std::to_string(grade) +
                                       "_0" + std::to_string(firstLevels[look]),
                                   frame);
        }
    WriteAtlas("Gate", pictures, clips);
}

// ---- The land: ground is painted, and what stands on it is put there from the back to the front

constexpr float sharp = 1.25f;
// Half lengths, indexed by grade - 1. Grade 1 has the largest walls and grade 3 the smallest. The
// painted ground, the walls, the gates and the spots are all measured from these.
constexpr float wallHalf[][2] = {
    {370, 250}, {330, 224}, {290, 198}};  // by the town's size: across, and towards the viewer
// The view's background, the templates and the labels all add this shift, which keeps buildings on
// the ground painted for them.
constexpr Vec middle{-150, 4};            // the town's middle, from the screen's

// Projects a point on the ground to the screen, with y growing upwards. Pictures have rows growing
// downwards, hence origin.y - at.y wherever a point is put into one.
Vec Seen(float x, float z) { return {Dot({x, 0, z}, side), Dot({x, 0, z}, up)}; }

// A picture of the ground with things on it. Call Paint first, then Put for each thing in any
// order, then DrawThings once, since things are blended over the ground already there. Sizes and
// origin are given in ground pixels; the stored width and height are larger by sharp.
struct Land {
    Land(int width, int height, Vec origin)
        : width(static_cast<int>(static_cast<float>(width) * sharp)),
          height(static_cast<int>(static_cast<float>(height) * sharp)),
          origin(origin),
          pixels(static_cast<std::size_t>(this->width * this->height * 4)) {}

    // These must stay declared before pixels: members are initialised in this order, and the
    // buffer's size is computed from the enlarged width and height.
    int width, height;
    Vec origin;  // the ground's origin, from the picture's upper left corner
    std::vector<std::uint8_t> pixels;

    // Paints the ground where `covers` answers true.
    void Paint(const std::function<Vec(float x, float z)>& color,
               const std::function<bool(float x, float z)>& covers) {
        for (int row = 0; row < height; ++row)
            for (int column = 0; column < width; ++column) {
                // Goes backwards from the pixel to the ground: undo the enlargement, measure from
                // the origin, flip y, then find the ground point seen there. So colours are
                // functions of the ground and patterns lie flat in perspective.
                const Vec at = OnGround(static_cast<float>(column) / sharp - origin.x,
                                        origin.y - static_cast<float>(row) / sharp);
                // Pixels that are not covered keep alpha 0, which leaves the land outside the
                // walls transparent.
                if (!covers(at.x, at.z)) continue;
                const Vec c = color(at.x, at.z);
                std::uint8_t* const pixel = &pixels[static_cast<std::size_t>((row * width + column) * 4)];
                const auto byte = [](float v) {
                    // Clamping comes first because shading can push a colour beyond 0 to 1, and
                    // converting an out of range float to a byte is undefined.
                    return static_cast<std::uint8_t>(std::clamp(v, 0.0f, 1.0f) * 255);
                };
                pixel[0] = byte(c.x), pixel[1] = byte(c.y), pixel[2] = byte(c.z), pixel[3] = 255;
            }
    }

    struct Thing {
        // Not owned: the picture must live until DrawThings has run. Passing a temporary to Put
        // would leave a dangling pointer.
        const Picture* picture;
        float x, z;
    };
    std::vector<Thing> things;
    void Put(const Picture& picture, float x, float z) { things.push_back({&picture, x, z}); }
    void DrawThings() {
        // Sorts by distance along the view direction, farthest first, so that nearer things cover
        // those behind. Things equally far away are ordered by x, which fixes how neighbours
        // overlap.
        std::ranges::sort(things, std::greater(), [](const Thing& t) {
            return std::tuple(Dot({t.x, 0, t.z}, look), t.x);
        });
        for (const auto& [picture, x, z] : things) {
            const Vec at = Seen(x, z);
            const int left = static_cast<int>((origin.x + at.x) * sharp) - picture->width / 2;
            // The thing's ground point lies in the middle of its picture, 62% of the way down.
            // This matches the pivot of 0.38 from the bottom that WriteAtlas writes. A picture 100
            // high starts 62 rows above its point.
            const int top =
                static_cast<int>((origin.y - at.y) * sharp - static_cast<float>(picture->height) * 0.62f);
            // Both loops start and stop at the borders of the land, so a thing may hang over any
            // edge: with left = -10 the first ten columns are skipped.
            for (int row = std::max(0, -top); row < picture->height && top + row < height; ++row)
                for (int column = std::max(0, -left); column < picture->width && left + column < width;
                     ++column) {
                    const std::uint8_t* const from =
                        &picture->colors[static_cast<std::size_t>((row * picture->width + column) * 4)];
                    std::uint8_t* const to =
                        &pixels[static_cast<std::size_t>(((top + row) * width + left + column) * 4)];
                    // Blends with colours not multiplied by alpha. Half transparent over opaque
                    // ground gives 0.5 + 0.5 = 1. Over empty ground below is 0, and dividing by
                    // all returns the thing's own colour instead of one darkened by the black
                    // beneath.
                    const float alpha = static_cast<float>(from[3]) / 255,
                                below = static_cast<float>(to[3]) / 255 * (1 - alpha), all = alpha + below;
                    // Nothing on either side; going on would divide by zero.
                    if (all <= 0) continue;
                    for (int i = 0; i < 3; ++i)
                        to[i] = static_cast<std::uint8_t>(
                            (static_cast<float>(from[i]) * alpha + static_cast<float>(to[i]) * below) / all);
                    to[3] = static_cast<std::uint8_t>(all * 255);
                }
        }
        things.clear();
    }
};

// Pictures of trees, houses and pieces of walls; trees and houses in several looks.
struct Props {
    std::vector<Picture> trees, houses;
    Picture across, along, tower;  // pieces of walls

    explicit Props(bool isSnowy) {
        // Renders at the same scale as Land, so pictures are copied pixel for pixel. Roofs are set
        // before build runs, which lets a build choose others.
        const auto take = [&](int size, const std::function<void(Model&)>& build) {
            Model m{"", size, size, {}};
            m.roofs = tile, m.isSnowy = isSnowy;
            build(m);
            return Render(m, sharp);
        };
        for (int i = 0; i < 4; ++i) {
            const float size = 5.5f + 1.4f * static_cast<float>(i);
            trees.push_back(take(70, [&](Model& m) { m.Tree(0, 0, size); }));
        }
        for (int i = 0; i < 6; ++i)
            houses.push_back(take(110, [&](Model& m) {
                // Six houses: w is 13, 15 or 17, odd ones are shallower and turned with w along x,
                // the last two have slate roofs, and numbers 0 and 3 are of wood. Number 2 brings
                // a tree along.
                const float w = 13.0f + 2.0f * static_cast<float>(i % 3), d = i % 2 ? 10 : 13;
                if (i >= 4) m.roofs = slate;
                m.House(0, 0, i % 2 ? w : d, i % 2 ? d : w, 11, 11, 1, i % 3 ? plaster : wood);
                if (i == 2) m.Tree(-22, 10, 6);
            }));
        const auto wall = [&](bool isAcross) {
            return take(90, [&](Model& m) {
                // Half of 20 makes each piece 40 long, the step at which DrawInterior lays them.
                const Vec half = isAcross ? Vec{20, 19, 6} : Vec{6, 19, 20};
                m.Add(box, {}, half, stone);
                // The battlements are 13 apart. The next piece's first one falls at 40 - 14 = 26,
                // which is 14 after the last one here, so the rhythm carries on across the joint.
                for (const float at : {-14.0f, -1.0f, 12.0f})
                    m.Add(box, isAcross ? Vec{at, 19, 4} : Vec{4, 19, at},
                          isAcross ? Vec{3.6f, 5, 2} : Vec{2, 5, 3.6f}, stone);
            });
        };
        across = wall(true), along = wall(false);
        tower = take(150, [&](Model& m) { m.Tower(0, 0, 15, 34, 20); });
    }
};

Vec Grass(float x, float z, bool isSnowy) {
    // Coarse noise picks between two shades and fine noise adds grain. Stretching the coarse one
    // around 0.5 strengthens the patches: for grass 0.3 becomes 0.3 * 1.5 - 0.25 = 0.2, while 0.5
    // stays.
    const float rough = Rough(x, z, 70, 5), fine = Noise(x / 3.5f, z / 3.5f, 9);
    const Vec color = isSnowy ? Mixed({0.80f, 0.84f, 0.88f}, {0.92f, 0.94f, 0.97f}, rough * 1.4f - 0.2f)
                              : Mixed({0.42f, 0.55f, 0.27f}, {0.62f, 0.69f, 0.38f}, rough * 1.5f - 0.25f);
    return color * (0.95f + 0.08f * fine);
}
Vec Road(float x, float z, bool isSnowy) {
    const Vec color = isSnowy ? Vec{0.74f, 0.72f, 0.70f} : Vec{0.83f, 0.75f, 0.58f};
    return color * (0.92f + 0.1f * Rough(x, z, 24, 21) + 0.04f * Noise(x / 3, z / 3, 3));
}

// Places of the buildings, as shares of the way from the town's middle to the walls.
struct Spot {
    // The names become object names in both templates, where the TownMap and TownBuildings
    // attributes refer to them, so a change has to be made in all these places.
    const char* name;
    float x, z;
};
// Negative z lies behind the middle. In a town of grade 1 SilverStorage stands at 0.62 * 370 =
// 229.4 and -0.5 * 250 = -125. DrawInterior keeps houses and trees off these spots, and
// WriteTemplates puts the buildings there.
constexpr Spot spots[] = {{"Castle", 0, -0.42f},           {"FoodStorage", -0.64f, -0.5f},
                          {"SilverStorage", 0.62f, -0.5f}, {"FoodPlant", -0.58f, 0.48f},
                          {"SilverPlant", 0.30f, 0.5f},    {"Safe", 0.76f, 0.44f}};

void DrawInterior(int grade, bool isSnowy, const Props& props) {
    const float w = wallHalf[grade - 1][0], d = wallHalf[grade - 1][1];
    // The picture's extent around the town's middle, taken from the projected corners. There is
    // more room above than below because walls and towers rise over the rear edge.
    const float half = Seen(w, d).x + 40, low = -Seen(-w, d).y + 30, high = Seen(w, -d).y + 70;
    Land land(static_cast<int>(2 * half), static_cast<int>(low + high), {half, high});
    // True on the street to the south, the street across, and the square by the castle, which for
    // grade 1 reaches back to -0.42 * 250 - 66 = -171. margin widens all three: 3 gives the darker
    // rim, 0 the road itself, and 19 the distance houses and trees keep.
    const auto isRoad = [&](float x, float z, float margin) {
        const float bend = 5 * std::sin(x / 40 + z / 31);
        return (std::abs(x + bend) < 15 + margin && z > -d * 0.3f) || std::abs(z + bend) < 13 + margin ||
               (std::abs(x) < 92 + margin && z < margin && z > -d * 0.42f - 66 - margin);
    };
    land.Paint(
        [&](float x, float z) {
            // Distance to the nearest wall. The last step darkens the ground near it, from 0.82 at
            // the wall to full brightness 26 away; at 13 it is 0.91.
            const float edge = std::min(w - std::abs(x), d - std::abs(z));
            Vec color = Mixed(Grass(x, z, isSnowy), Road(x, z, isSnowy), Rough(x, z, 60, 77) * 1.6f - 0.55f);
            // The wider rim is darkened first and the road then painted over its inside, which
            // leaves a thin dark border.
            if (isRoad(x, z, 3)) color = color * 0.9f;
            if (isRoad(x, z, 0)) color = Road(x, z, isSnowy);
            return color * (0.82f + 0.18f * std::min(1.0f, edge / 26));
        },
        [&](float x, float z) { return std::abs(x) < w && std::abs(z) < d; });

    // The last piece is held back so that it can't stick out past the corner. With d = 198 the
    // steps along z end at 182, which is moved to 178.
    for (float x = -w + 20; x < w; x += 40)
        land.Put(props.across, std::min(x, w - 20), -d), land.Put(props.across, std::min(x, w - 20), d);
    for (float z = -d + 20; z < d; z += 40)
        land.Put(props.along, -w, std::min(z, d - 20)), land.Put(props.along, w, std::min(z, d - 20));
    for (const float x : {-w, w})
        for (const float z : {-d, d}) land.Put(props.tower, x, z);
    int seed = 0;
    // seed counts in the loop's header, so it also advances when a place is skipped. Each place
    // thus keeps its own random numbers, and since none depend on the climate, the snowy town has
    // the same houses as the other.
    for (float z = -d + 32; z < d - 26; z += 33)
        for (float x = -w + 34; x < w - 30; x += 40, ++seed) {
            const float atX = x + 9 * (Hash(seed, 1, grade) - 0.5f),
                        atZ = z + 7 * (Hash(seed, 2, grade) - 0.5f);
            const bool isTaken = std::ranges::any_of(spots, [&](const Spot& spot) {
                // Depth counts 1.15 times, so the cleared area is an ellipse: 88 to the sides but
                // only about 76 to the front and back.
                return std::hypot(atX - spot.x * w, (atZ - spot.z * d) * 1.15f) < 88;
            });
            if (isTaken || isRoad(atX, atZ, 19)) continue;
            // Below 0.62 a house, up to 0.9 a tree, else the place stays empty.
            const float chance = Hash(seed, 3, grade);
            if (chance < 0.62f)
                land.Put(props.houses[static_cast<std::size_t>(Hash(seed, 4, grade) * 5.99f)], atX, atZ);
            else if (chance < 0.9f)
                land.Put(props.trees[static_cast<std::size_t>(Hash(seed, 4, grade) * 3.99f)], atX, atZ);
        }
    land.DrawThings();

    const std::string name =
        std::string(isSnowy ? "Interior_B_0" : "Interior0") + std::to_string(grade) + (isSnowy ? "_01" : "");
    const std::string path = "TextureAtlas/WorldMap/Town/Interior/" + name;
    std::filesystem::create_directories(folder + "Interior");
    Save("sample/" + path + ".png", land.pixels, land.width, land.height);
    // The pivot is the town's middle, a share low / (low + high) above the bottom, so placing the
    // sprite at that point lines up walls and buildings. 125 pixels per unit is sharp times the
    // 100 ground pixels per unit used by At.
    std::ofstream("sample/" + path + ".atlas")
        << "# Drawn by scripts/draw_town_scene.\npixels-per-unit 125\npivot 0.5 " << low / (low + high)
        << "\nGround 0 0 " << land.width << ' ' << land.height << '\n';
    std::ofstream("sample/" + path + ".clips")
        << "atlas " << path << "\nclip Ground fps=1 wrap=Single\nGround\n";
    std::ofstream(folder + "Interior/ANI_Town#" + name + ".xml")
        << "<object name=\"Interior\"><kit2dSpriteAnimation path=\"" << path << "\"/></object>\n";
}

// Draws fields, woods and a river around the town, as far as wide screens show.
void DrawSurroundings(bool isSnowy, const Props& props) {
    constexpr int width = 1720, height = 990;
    Land land(width, height, {width / 2 + middle.x, height / 2 - middle.y});
    const float w = wallHalf[0][0], d = wallHalf[0][1];
    // Distance from the river's middle line, measured along z only. The bends add up to at most
    // 85, so the line never comes nearer than z = -345 and stays behind the walls at -250.
    const auto river = [](float x, float z) {
        return std::abs(z + 430 + 60 * std::sin(x / 210) + 25 * std::sin(x / 77));
    };
    const auto road = [&](float x, float z) {
        // The southern road runs straight to the wall and begins to wind only beyond it, so that
        // it meets the gate at x = 0. The road across does the same at ±w. North of the middle the
        // huge number rules the southern one out.
        const float south = z > 0 ? std::abs(x - 60 * std::sin(std::max(0.0f, z - d) / 190)) : 1e9f;
        return std::min(south, std::abs(z - 50 * std::sin(std::max(0.0f, std::abs(x) - w) / 170)));
    };
    const auto field = [&](float x, float z) {  // 0: none, else its kind
        // Fields lie on a grid of 92 by 60 turned by about 20 degrees.
        const float turned = x * 0.94f + z * 0.34f, other = z * 0.94f - x * 0.34f;
        // floor and not a plain cast, which would round towards zero and merge the plots on both
        // sides of each axis into one double plot.
        const int column = static_cast<int>(std::floor(turned / 92)),
                  row = static_cast<int>(std::floor(other / 60));
        // The noise keeps whole regions free of fields; the hash then leaves out about one plot in
        // five of the rest.
        if (Rough(x, z, 260, 31) < 0.46f || Hash(column, row, 12) < 0.2f) return 0;
        return 1 + static_cast<int>(Hash(column, row, 13) * 3.99f);
    };
    // Covers the whole picture, since it is saved as a JPEG, which has no transparency. The steps
    // inside overwrite each other in order: grass, field, road, bank, water. The river must come
    // last to cut through the others.
    land.Paint(
        [&](float x, float z) {
            Vec color = Grass(x, z, isSnowy);
            constexpr Vec crops[] = {
                {0.72f, 0.66f, 0.36f}, {0.50f, 0.62f, 0.30f}, {0.66f, 0.55f, 0.33f}, {0.60f, 0.68f, 0.36f}};
            if (const int kind = field(x, z); kind > 0) {
                // The sine runs along the same turned axis as the rows of the grid, so furrows
                // follow the fields' edges.
                const float furrow = 0.94f + 0.08f * std::sin((z * 0.94f - x * 0.34f) * 1.1f);
                color = Mixed(color, crops[kind - 1] * furrow, isSnowy ? 0.22f : 0.75f);
            }
            if (road(x, z) < 17) color = color * 0.9f;
            if (road(x, z) < 13) color = Road(x, z, isSnowy);
            const float bank = river(x, z);
            // The bank fades in from 46 to 36: at 41 the weight is (46 - 41) / 10 = 0.5. Below 34
            // water replaces it.
            if (bank < 46)
                color = Mixed(color, isSnowy ? Vec{0.78f, 0.80f, 0.84f} : Vec{0.70f, 0.65f, 0.46f},
                              (46 - bank) / 10);
            if (bank < 34)
                color = Mixed(isSnowy ? Vec{0.60f, 0.72f, 0.80f} : Vec{0.30f, 0.54f, 0.64f},
                              isSnowy ? Vec{0.70f, 0.80f, 0.87f} : Vec{0.40f, 0.64f, 0.72f},
                              Rough(x, z, 30, 41) * 1.4f - 0.2f);
            return color;
        },
        [](float, float) { return true; });
    int seed = 0;
    for (float z = -1700; z < 1700; z += 21)
        for (float x = -1700; x < 1700; x += 23, ++seed) {
            // As in DrawInterior, the numbers depend only on the place in the grid, so both
            // climates get the same trees and houses.
            const float atX = x + 16 * (Hash(seed, 1, 4) - 0.5f), atZ = z + 14 * (Hash(seed, 2, 4) - 0.5f);
            const Vec at = Seen(atX, atZ);
            // The town stands 150 left of the centre, so the picture reaches 860 + 150 = 1010 to
            // the right of it. The limits lie beyond that, as a thing whose foot is outside can
            // still reach into the picture.
            if (std::abs(at.x) > 1200 || std::abs(at.y) > 660) continue;
            if ((std::abs(atX) < w + 34 && std::abs(atZ) < d + 34) || road(atX, atZ) < 26 ||
                river(atX, atZ) < 52)
                continue;
            const bool isWood = Rough(atX, atZ, 190, 61) > 0.56f;
            // Trees fill most places in wooded regions but never a field. Any other place has a
            // small chance of a lone house, and only within 120 of a road.
            if (isWood && field(atX, atZ) == 0 && Hash(seed, 3, 4) < 0.85f)
                land.Put(props.trees[static_cast<std::size_t>(Hash(seed, 4, 4) * 3.99f)], atX, atZ);
            else if (Hash(seed, 5, 4) < 0.012f && road(atX, atZ) < 120)
                land.Put(props.houses[static_cast<std::size_t>(Hash(seed, 4, 4) * 5.99f)], atX, atZ);
        }
    land.DrawThings();
    Save(folder + (isSnowy ? "TownView_Snow.jpg" : "TownView_Basic.jpg"), land.pixels, land.width,
         land.height, true);
}

// ---- Templates: a town of each size, and the names of its buildings over it

std::string At(Vec place) {  // in units of the scene
    char text[64];
    std::snprintf(text, sizeof text, "%.2f,%.2f", (middle.x + place.x) / 100, (middle.y + place.y) / 100);
    return text;
}

void WriteTemplates() {
    for (int grade = 1; grade <= 3; ++grade) {
        const float w = wallHalf[grade - 1][0], d = wallHalf[grade - 1][1];
        // Buildings shrink along with the walls as the grade rises.
        const std::string number = "0" + std::to_string(grade), scale = grade == 1   ? "1,1"
                                                                        : grade == 2 ? "0.94,0.94"
                                                                                     : "0.88,0.88";
        std::ofstream file("sample/Prefabs/Town/TownSample_" + number + ".xml");
        file << "<!-- A town from within, put together by scripts/draw_town_scene. TownMap gives it its "
                "looks. -->\n<object name=\"TownSample_"
             << number
             << "\">\n    <TownMap castle=\"Castle\" foodStorage=\"FoodStorage\" safe=\"Safe\" "
                "silverStorage=\"SilverStorage\" foodPlant=\"FoodPlant\"\n"
                "             silverPlant=\"SilverPlant\" gateN=\"GateN\" gateS=\"GateS\" gateE=\"GateE\" "
                "gateW=\"GateW\"/>\n"
                "    <object name=\"TownBG\" scale=\"0.8,0.8\"><SpriteRenderer order=\"-2\"/></object>\n    "
                "<object name=\"Interior\" position=\""
             << At({}) << "\">\n";
        for (const char* const climate : {"Basic", "Snow", "Desert", "Sea"})
            file << "        <object name=\"" << climate << "\"><SpriteRenderer order=\"-1\"/></object>\n";
        file << "    </object>\n";
        struct Placed {
            std::string name;
            Vec at;
        };
        std::vector<Placed> all;
        for (const Spot& spot : spots) all.push_back({spot.name, {spot.x * w, 0, spot.z * d}});
        all.push_back({"GateN", {0, 0, -d}});
        all.push_back({"GateS", {0, 0, d}});
        all.push_back({"GateE", {w, 0, 0}});
        all.push_back({"GateW", {-w, 0, 0}});
        // Farthest first, as in Land::DrawThings, so the growing order draws nearer buildings over
        // those behind. All start at 0, above the ground at -1 and the background at -2.
        std::ranges::sort(all, std::greater(), [](const Placed& each) { return Dot(each.at, look); });
        int order = 0;
        for (const Placed& each : all) {
            // order advances once per building, so all the variants of a plant share the same
            // number.
            const std::string sprite =
                "<SpriteRenderer order=\"" + std::to_string(order++) + "\"/><kit2dSpriteAnimator/>";
            file << "    <object name=\"" << each.name << "\" position=\"" << At(Seen(each.at.x, each.at.z))
                 << "\" scale=\"" << scale << "\">";
            // The two plants can be one of several kinds, so each gets a child for every kind in
            // place of a sprite of its own.
            const bool isFood = each.name == "FoodPlant";
            if (!isFood && each.name != "SilverPlant") {
                file << sprite << "</object>\n";
                continue;
            }
            file << '\n';
            for (const char* const kind : isFood ? std::vector{"Fish", "Fruit", "Pig", "Plant"}
                                                 : std::vector{"Market", "Port", "Pottery", "Silk", "Wood"})
                file << "        <object name=\"" << kind << "\">" << sprite << "</object>\n";
            file << "    </object>\n";
        }
        file << "</object>\n";

        std::ofstream labels("sample/Prefabs/Town/BuildingLabels_" + number + ".xml");
        labels
            << "<!-- Names the buildings of TownSample_" << number
            << "; put together by scripts/draw_town_scene. -->\n<object name=\"BuildingLabels_" << number
            << "\">\n    <Panel depth=\"1\"/>\n    <TownBuildings foodStorage=\"FoodStorage\" safe=\"Safe\" "
               "silverStorage=\"SilverStorage\" silverPlant=\"SilverPlant\" foodPlant=\"FoodPlant\"/>\n";
        for (const Spot& spot : spots) {
            // The castle gets no label, and TownBuildings above has no attribute for it.
            if (std::string(spot.name) == "Castle") continue;
            const Vec at = Seen(spot.x * w, spot.z * d);
            // Labels are placed in whole pixels, not in the scene's units, 52 below the building's
            // ground point.
            labels << "    <use template=\"Prefabs/Town/BuildingLabel\" name=\"" << spot.name
                   << "\" position=\"" << std::lround(middle.x + at.x) << ','
                   << std::lround(middle.y + at.y - 52) << "\"/>\n";
        }
        labels << "</object>\n";
    }
}

}  // namespace

// Each argument names something to draw; without arguments all is drawn. Buildings and icons need
// no shared pictures, while the interiors and the view are drawn once for each climate with that
// climate's Props.
int main(int count, char** names) {
    wanted.insert(names + 1, names + count);
    DrawBuildings();
    if (IsWanted("Icons")) DrawIcons();
    for (const bool isSnowy : {false, true}) {
        // Checked before Props is made, because rendering all its pictures is wasted work if
        // neither needs them.
        if (!IsWanted("Interior") && !IsWanted("View")) break;
        const Props props(isSnowy);
        for (int grade = 1; IsWanted("Interior") && grade <= 3; ++grade) DrawInterior(grade, isSnowy, props);
        if (IsWanted("View")) DrawSurroundings(isSnowy, props);
    }
    // The templates go with the interiors as both follow from spots and wallHalf. They are the
    // same for both climates, hence outside the loop.
    if (IsWanted("Interior")) WriteTemplates();
}
