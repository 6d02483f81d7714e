/*
 * Draws small scenes and checks them by the colour of single pixels: which object covers which,
 * what panels and cameras leave out, and which parts of the screen are drawn anew after a change.
 * The tests build their scenes from Patch rectangles under the fixture's camera and change one
 * thing at a time. At takes a fresh picture on each call, so a reading shows the scene as it is at
 * that moment.
 */
#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "engine/drawing/drawable.h"
#include "engine/drawing/graphics.h"
#include "engine/drawing/sprite_renderer.h"
#include "support/test_application.h"

namespace {

using namespace engine;

const Color red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1};

// A plain rectangle around its object's origin.
class Patch : public Drawable {
public:
    void Draw(Canvas& canvas) override { canvas.Fill(area, color); }
    Rect Bounds() const override { return area; }
    Rect area{-50, -50, 100, 100};
    Color color;
};

class ClippedGroup : public DrawGroup {
public:
    std::optional<Rect> Clip() const override { return clip; }
    std::optional<Rect> clip;
};

struct Drawing : testing::Test {
    Drawing() {
        Camera* const camera = app.stage().Create("Camera")->Add<Camera>();
        // The design is as large as the screen, so one unit of the scene is one pixel and the
        // origin lies at 640, 360.
        camera->designSize = {1280, 720};
    }
    Patch* Add(Color color, Vec3 position = {}, Object* parent = nullptr) {
        Object* const object = app.stage().Create("patch", parent);
        object->SetLocalPosition(position);
        Patch* const patch = object->Add<Patch>();
        patch->color = color;
        return patch;
    }
    // The colour at a place of the scene.
    Rgba At(Vec2 place) {
        const Vec2 pixel = Camera::Main()->WorldToScreen(place);
        // Screen places count from below and the rows of a picture from above, hence the flip:
        // with a height of 720, y 0 becomes row 719.
        return app.graphics().TakePicture().At(static_cast<int>(pixel.x),
                                               app.graphics().height() - 1 - static_cast<int>(pixel.y));
    }
    TestApplication app;
};

TEST_F(Drawing, EverythingFollowsOneOrder) {
    Patch* const first = Add(red);
    Patch* const second = Add(green);
    EXPECT_EQ(At({}), Rgba(green)) << "the younger one covers";
    first->SetOrder(1);
    EXPECT_EQ(At({}), Rgba(red));
    // The order is still 1 and yet the patch falls behind, because the sorting layer is compared
    // before the order.
    first->SetSortingLayer("BackgroundMap");
    EXPECT_EQ(At({}), Rgba(green));
    first->SetSortingLayer("");

    // An object in a panel goes by the panel's depth first, and follows a move to another panel.
    DrawGroup* const below = app.stage().Create("below")->Add<DrawGroup>();
    DrawGroup* const above = app.stage().Create("above")->Add<DrawGroup>();
    below->SetDepth(2);
    above->SetDepth(3);
    first->object().SetParent(&below->object());
    second->object().SetParent(&above->object());
    // Red has the higher order, 1 against 0, so green in front shows that the depth of the group
    // outranks the order of what hangs in it.
    EXPECT_EQ(At({}), Rgba(green));
    below->SetDepth(4);
    EXPECT_EQ(At({}), Rgba(red));
    DrawGroup* const list = app.stage().Create("list", &below->object())->Add<DrawGroup>();
    second->object().SetParent(&list->object());
    EXPECT_EQ(At({}), Rgba(green)) << "without a depth, in front of the panel around it";
    second->object().SetParent(&below->object());
    // Both patches now share one group, so their own orders decide again, 2 against 1.
    second->SetOrder(2);
    EXPECT_EQ(At({}), Rgba(green));
    second->object().SetActive(false);
    EXPECT_EQ(At({}), Rgba(red));
}

TEST_F(Drawing, PanelsClipWhatHangsInThem) {
    ClippedGroup* const outer = app.stage().Create("outer")->Add<ClippedGroup>();
    ClippedGroup* const inner = app.stage().Create("inner", &outer->object())->Add<ClippedGroup>();
    Add(red, {}, &inner->object());
    outer->clip = Rect{-50, -50, 60, 100};
    // The clips reach from -50 to 10 and from -10 to 50 across. Only their overlap from -10 to 10
    // is seen, since a nested clip can't show what the outer one hides.
    inner->clip = Rect{-10, -50, 60, 100};
    EXPECT_EQ(At({0, 0}), Rgba(red));
    EXPECT_EQ(At({-20, 0}), Rgba(0, 0, 0)) << "the inner panel's";
    EXPECT_EQ(At({20, 0}), Rgba(0, 0, 0)) << "the outer panel's";
    // The inner clip now reaches from -30 to 30 and lets -20 through; the outer one has stayed.
    inner->object().SetLocalPosition({-20, 0});
    EXPECT_EQ(At({-20, 0}), Rgba(red)) << "the clip moves with its panel";
    // A clip without any area hides everything, which is not the same as having no clip.
    inner->clip = Rect{0, 0, 0, 0};
    EXPECT_EQ(At({-20, 0}), Rgba(0, 0, 0)) << "nothing is seen through a closed panel";
}

TEST_F(Drawing, CamerasChooseByLayerAndDrawIntoTextures) {
    Add(red)->object().SetLayer("Map");
    Patch* const sign = Add(green);
    sign->object().SetLayer("Signs");
    Patch* const below = Add(blue, {200, 0}, &sign->object());

    Camera* const map = app.stage().Create("Map camera")->Add<Camera>();
    map->target = Texture::ForDrawing(40, 40);
    map->hidden = {"Signs"};
    map->background = blue;
    map->SetSize(100);
    EXPECT_EQ(map->aspect(), 1);
    // The camera is switched off and drawn by hand with Render, which works all the same.
    map->SetEnabled(false);
    map->Render();
    class Screen : public Drawable {
    public:
        void Draw(Canvas& canvas) override {
            canvas.Quad(texture.get(), {-300, -300, 100, 100}, {0, 0, 1, 1});
        }
        std::shared_ptr<Texture> texture;
    };
    app.stage().Create("screen")->Add<Screen>()->texture = map->target;
    // The map camera sees 200 units each way, so the red patch of 100 fills the middle half of its
    // texture with blue around it. The screen shows that texture from -300 to -200: -250 is the
    // middle, and -299, -201 lies in a corner. Green is missing because this camera hides its
    // layer.
    EXPECT_EQ(At({-250, -250}), Rgba(red));
    EXPECT_EQ(At({-299, -201}), Rgba(blue));

    Camera::Main()->hidden = {"Signs"};
    EXPECT_EQ(At({}), Rgba(red));
    EXPECT_EQ(At({200, 0}), Rgba(0, 0, 0)) << "an object has its parent's layer";
    below->object().SetLayer("Map");
    EXPECT_EQ(At({200, 0}), Rgba(blue));
}

// Whatever has changed on the screen lies in the part that is drawn anew, and what stands still costs
// nothing.
TEST_F(Drawing, OnlyWhatHasChangedIsDrawnAnew) {
    Patch* const moving = Add(red, {-300, 0});
    Patch* const lamp = Add(green, {300, 0});
    Add(blue, {0, 200});
    class Picture : public Drawable {
    public:
        void Draw(Canvas& canvas) override { canvas.Quad(&texture, {-500, -300, 100, 100}, {0, 0, 1, 1}); }
        Texture texture{Pixels(8, 8, red)};
    };
    Picture* const picture = app.stage().Create("picture")->Add<Picture>();
    // The number is the greatest width allowed for one redrawn part. A patch is 100 wide and may
    // have a small margin, so 110 suits a change in place, 130 a move by 20, and 1280 allows the
    // whole screen. The cases run in order, each on the scene that the last one left.
    const struct {
        const char* change;
        std::function<void()> make;
        int widest;
    } cases[] = {
        {"nothing", [] {}, 0},
        {"a place",
         [&] {
             moving->object().SetLocalPosition({-280, 10});
         },
         130},
        {"a colour", [&] { lamp->color = red; }, 110},
        {"a part of a picture", [&] { picture->texture.Update(2, 2, Pixels(2, 2, green)); }, 110},
        {"another picture", [&] { picture->texture.Update(Pixels(4, 4, blue)); }, 110},
        {"something more",
         [&] {
             Add(green, {0, -200});
         },
         110},
        {"something less", [&] { lamp->object().SetActive(false); }, 110},
        {"opposite corners",
         [&] {
             // Two changes far apart have to come as separate parts: one rectangle around both
             // would reach from -500 to -230, which is 270 wide and far over the limit.
             moving->color = blue;
             picture->texture.Update(Pixels(4, 4, green));
         },
         110},
        {"many things",
         [&] {
             for (int i = 0; i < 30; ++i) Add(green, {-600.0f + 40.0f * i, i % 3 * 150.0f});
         },
         1280},
    };
    Graphics& graphics = app.graphics();
    for (const auto& [change, make, widest] : cases) {
        SCOPED_TRACE(change);
        // Brings the screen up to date first, so that the list of shown things and the picture
        // kept below describe the same state before the change.
        graphics.Draw();
        // Needs the namespace, because inside these tests the plain name means the fixture.
        const engine::Drawing before = graphics.shown();
        const Pixels old = graphics.TakePicture();
        make();
        graphics.Draw();
        const auto parts =
            graphics.shown().DifferencesFrom(before, {0, 0, graphics.width(), graphics.height()});
        const auto isChanged = [&](int x, int y) {
            return std::ranges::any_of(parts, [&](const engine::Drawing::Area& part) {
                return x >= part.x && y >= part.y && x < part.x + part.width && y < part.y + part.height;
            });
        };
        for (const auto& part : parts) EXPECT_LE(part.width, widest);
        const Pixels now = graphics.TakePicture();
        int changed = 0, missed = 0;
        for (int y = 0; y < now.height; ++y) {
            for (int x = 0; x < now.width; ++x) {
                if (now.At(x, y) == old.At(x, y)) continue;
                ++changed;
                // Counts pixels that differ but lie in no part. Drawing only the parts anew would
                // leave such a pixel with its old colour.
                missed += !isChanged(x, y);
            }
        }
        // Makes sure that the change could be seen at all; otherwise a case without any visible
        // effect would pass the check for missed pixels.
        EXPECT_EQ(changed > 0, widest > 0);
        EXPECT_EQ(missed, 0);
    }
}

TEST_F(Drawing, TilesThatNobodySeesAreNotLaid) {
    auto* const fog = app.stage().Create("fog")->Add<SpriteRenderer>();
    fog->SetSprite({std::make_shared<Texture>(Pixels(8, 8, red)), {0, 0, 8, 8}, {}, 1, {}});
    fog->tiledSize = {20000, 20000};
    fog->object().SetPosition({-600, -300});
    EXPECT_EQ(At({-590, -290}), Rgba(red));
    // The tiled area starts at its object's position and runs right and up, far beyond the screen,
    // so it must be filled up to the opposite corner though most of its tiles are left out.
    EXPECT_EQ(At({630, 350}), Rgba(red));
    EXPECT_EQ(At({-610, 0}), Rgba(0, 0, 0));
    app.graphics().Draw();
    // 160 by 90 tiles, 14400 in all, fill the screen, while the whole area would take 2500 by
    // 2500. With four vertices for each tile, the limit below leaves a tenth to spare for tiles
    // cut by the edge.
    constexpr std::size_t onScreen = 1280 / 8 * 720 / 8;
    EXPECT_LT(app.graphics().shown().vertices.size(), 4 * onScreen * 11 / 10);
}

TEST_F(Drawing, CameraKnowsScreenAndScene) {
    Camera* const camera = Camera::Main();
    EXPECT_EQ(camera->WorldToScreen({0, 360}), (Vec2{640, 720}));
    // Without a design the size alone counts: 4 units from the centre to the upper edge. The
    // viewport is the right half of the screen, so its middle lies at pixel 960. The camera stands
    // at 20, which puts the upper edge at 24, and 22 is three quarters of the way up.
    camera->designSize = {};
    camera->SetSize(4);
    camera->viewport = {0.5f, 0, 0.5f, 1};
    camera->object().SetLocalPosition({10, 20});
    EXPECT_EQ(camera->ScreenToWorld({960, 360}), (Vec2{10, 20}));
    EXPECT_EQ(camera->ScreenToWorld({960, 720}), (Vec2{10, 24}));
    EXPECT_FLOAT_EQ(camera->WorldToViewport({10, 22}).y, 0.75f);

    // A narrow screen still shows the whole design.
    app.graphics().SetResolution(720, 720);
    camera->viewport = {0, 0, 1, 1};
    camera->designSize = {1280, 720};
    // On a square screen the half height equals the half width, so 640 is needed to fit a design
    // 1280 wide; half of the design's height, 360, would cut off its sides.
    EXPECT_EQ(camera->size(), 640);
}

}  // namespace
