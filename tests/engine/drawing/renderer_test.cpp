/*
 * Draws sprites, meshes and particles through a test application and judges them by single pixels
 * of the picture it takes. The fixture sets up a camera whose design size makes one world unit one
 * pixel, so places can be worked out by hand. A test adds a renderer, sets its fields and asks for
 * the colour at a world position, and each such question draws a new picture. A changed field
 * therefore shows without stepping the application, while particles need steps because their time
 * has to pass.
 */
#include <gtest/gtest.h>

#include "engine/drawing/camera.h"
#include "engine/drawing/graphics.h"
#include "engine/drawing/mesh_renderer.h"
#include "engine/drawing/particle_system.h"
#include "engine/drawing/recolor.h"
#include "engine/drawing/sprite_renderer.h"
#include "support/test_application.h"

namespace {

using namespace engine;

// Two pixels side by side.
SpriteFrame Pair(Rgba left, Rgba right) {
    Pixels pixels(2, 1);
    pixels.At(0, 0) = left;
    pixels.At(1, 0) = right;
    // The part takes in both pixels and the pivot lies in their middle. The 0.01 counts pixels per
    // world unit, so 2 x 1 pixels become 2 / 0.01 = 200 by 1 / 0.01 = 100 units, from -100 to 100
    // across and from -50 to 50 upwards.
    return {std::make_shared<Texture>(std::move(pixels)), {0, 0, 2, 1}, {}, 0.01f, {0.5f, 0.5f}};
}

struct Renderers : testing::Test {
    Renderers() {
        // World positions are turned into pixels by the main camera, so it has to stand on the
        // stage before a test calls At.
        Camera* const camera = app.stage().Create("Camera")->Add<Camera>();
        camera->designSize = {1280, 720};
    }
    template <class T>
    T* Add() {
        return app.stage().Create("shown")->Add<T>();
    }
    Rgba At(Vec2 place) {
        const Vec2 pixel = Camera::Main()->WorldToScreen(place);
        // Screen positions count upwards from the bottom but the rows of a picture count downwards
        // from the top, so the row is turned over. In a picture 720 high, a screen height of 560
        // is row 719 - 560 = 159.
        return app.graphics().TakePicture().At(static_cast<int>(pixel.x), 719 - static_cast<int>(pixel.y));
    }
    TestApplication app;
};

TEST_F(Renderers, SpritesFlipAndRepeat) {
    SpriteRenderer* const sprite = Add<SpriteRenderer>();
    // The red half lies left of 0 and the blue one right of it, so the colour at -90 tells which
    // way round the picture is shown.
    sprite->SetSprite(Pair({255, 0, 0}, {0, 0, 255}));  // shown as 200 x 100
    EXPECT_EQ(sprite->Bounds(), (Rect{-100, -50, 200, 100}));
    EXPECT_EQ(At({-90, 0}), Rgba(255, 0, 0));
    sprite->flipX = true;
    EXPECT_EQ(At({-90, 0}), Rgba(0, 0, 255));
    sprite->flipX = false;
    // Tiles of 200 start at the left edge, -250, and follow at -50 and 150. The places asked for
    // lie 10 units into each of them, in the red half, and the third tile has 100 units left
    // before the area ends at 250.
    sprite->tiledSize = {500, 100};
    EXPECT_EQ(sprite->WorldBounds(), (Rect{-250, -50, 500, 100}));
    EXPECT_EQ(At({-240, 0}), Rgba(255, 0, 0));
    EXPECT_EQ(At({-40, 0}), Rgba(255, 0, 0));
    EXPECT_EQ(At({160, 0}), Rgba(255, 0, 0)) << "the last tile is cut, not squeezed";
    // The tiling is taken back first, so that the stretched size alone decides. The picture then
    // reaches from -50 to 50 with its blue half right of 0, whereas a piece of 100 units cut from
    // its left would be all red.
    sprite->tiledSize = {};
    sprite->stretchedSize = {100, 50};
    EXPECT_EQ(At({40, 0}), Rgba(0, 0, 255)) << "an area smaller than the picture still shows all of it";
}

TEST_F(Renderers, SpritesOfAnySizeAreDrawn) {
    SpriteRenderer* const sprite = Add<SpriteRenderer>();
    sprite->object().SetLocalScale({100, 100});
    for (const int width : {864, 960, 1152}) {  // hundredths of some widths round up
        Pixels pixels(width, 2);
        std::ranges::fill(pixels.data, Rgba(255, 0, 0));
        SpriteFrame frame;
        frame.texture = std::make_shared<Texture>(std::move(pixels));
        // The part reaches to the last column of the texture, so a width that came out of a
        // division slightly too large would stick out over the edge.
        frame.part = {0, 0, static_cast<float>(width), 2};
        sprite->SetSprite(frame);
        EXPECT_EQ(At({0, 0}), Rgba(255, 0, 0)) << width;
    }
}

TEST_F(Renderers, MaterialsDyeAndTellTheStatus) {
    const auto material = std::make_shared<Material>();
    // The mask is red over the left pixel and black over the right one. Where it is red, _RedColor
    // dyes the sprite, so white turns into that colour. Where it is black, the sprite keeps its
    // own.
    material->values.Set("_DyeTex", Pair({255, 0, 0}, {0, 0, 0}).texture);
    material->values.Set("_RedColor", Color{0, 1, 0});
    // This sprite has neither a material nor overrides and is created first. At a height of 200 it
    // covers 150 to 250, clear of the other one, so its red can change only if recolouring the
    // second sprite disturbs what was already drawn.
    SpriteRenderer* const earlier = Add<SpriteRenderer>();
    earlier->SetSprite(Pair({255, 0, 0}, {255, 0, 0}));
    earlier->object().SetLocalPosition({0, 200});
    SpriteRenderer* const sprite = Add<SpriteRenderer>();
    sprite->SetSprite(Pair({255, 255, 255}, {0, 0, 255}));
    sprite->material = material;
    EXPECT_EQ(At({-90, 0}), Rgba(0, 255, 0));
    EXPECT_EQ(At({90, 0}), Rgba(0, 0, 255)) << "the mask leaves it alone";

    // The alpha is the share of the status colour: 0.6 of red gives 255 * 0.6 = 153, and the
    // remaining 0.4 of blue gives 255 * 0.4 = 102.
    sprite->overrides.Set("_StatusColor", Color{1, 0, 0, 0.6f});
    EXPECT_EQ(At({90, 0}), Rgba(153, 0, 102));
    sprite->overrides.Set("_StatusColor", Color{0.299f, 0.587f, 0.114f, 1});
    EXPECT_EQ(At({0, 200}), Rgba(255, 0, 0)) << "recolouring in the middle of a picture leaves that alone";
    const Rgba grey = At({90, 0});
    EXPECT_EQ(grey.r, grey.b);
    // Without the overrides the colours come from the material alone again, which the next checks
    // rely on.
    sprite->overrides.Clear();

    material->values.Set("_RedColor", Color{1, 0, 0});
    EXPECT_EQ(At({-90, 0}), Rgba(255, 0, 0)) << "whoever shares a material sees its change";
    // OwnMaterial parts the sprite from the shared material, so the new colour must not reach the
    // latter. The mask has to come along, or the white pixel would stay white instead of turning
    // blue.
    sprite->OwnMaterial().values.Set("_RedColor", Color{0, 0, 1});
    EXPECT_EQ(*material->values.FindColor("_RedColor"), (Color{1, 0, 0}));
    EXPECT_EQ(At({-90, 0}), Rgba(0, 0, 255));
}

TEST_F(Renderers, CoveringsHidePartOfASprite) {
    SpriteRenderer* const sprite = Add<SpriteRenderer>();
    sprite->SetSprite(Pair({255, 0, 0}, {255, 0, 0}));
    Pixels grass(9, 9, {255, 255, 255});
    // Rows run from top to bottom, so the end of the data is the lowest three of nine rows. Over a
    // sprite 100 high they cover about 33 units, from -50 to -17: -40 turns black, while 20 lies
    // under white, which changes nothing.
    std::fill(grass.data.end() - 9 * 3, grass.data.end(), Rgba(0, 0, 0));
    sprite->overrides.Set("_RippleTex", std::make_shared<Texture>(std::move(grass)));
    EXPECT_EQ(At({0, 20}), Rgba(255, 0, 0));
    EXPECT_EQ(At({0, -40}), Rgba(0, 0, 0));
}

TEST_F(Renderers, TexturesChangeWhileShown) {
    SpriteRenderer* const sprite = Add<SpriteRenderer>();
    const SpriteFrame frame = Pair({255, 0, 0}, {0, 0, 255});
    sprite->SetSprite(frame);
    // The picture has to be drawn before the texture is read, so that the pixels have already gone
    // to the card.
    EXPECT_EQ(At({-90, 0}), Rgba(255, 0, 0));
    EXPECT_EQ(frame.texture->Read().At(1, 0), Rgba(0, 0, 255)) << "fetched back from the card";
    // The sprite isn't set again: it shares the texture with the frame, so new pixels of the same
    // size must appear by themselves.
    frame.texture->Update(Pixels(2, 1, {0, 255, 0}));
    EXPECT_EQ(At({-90, 0}), Rgba(0, 255, 0));
}

TEST_F(Renderers, MeshesShowTheirTriangles) {
    MeshRenderer* const mesh = Add<MeshRenderer>();
    // The long side of the triangle runs along x + y = 100. The place (20, 20) with a sum of 40
    // lies inside, and (80, 80) with 160 lies beyond it on the black background.
    mesh->SetMesh(
        {{{{0, 0}, {255, 0, 0}, {}}, {{100, 0}, {255, 0, 0}, {}}, {{0, 100}, {255, 0, 0}, {}}}, {0, 1, 2}});
    EXPECT_EQ(At({20, 20}), Rgba(255, 0, 0));
    EXPECT_EQ(At({80, 80}), Rgba(0, 0, 0));
    Object* const copy = app.stage().Instantiate(mesh->object());
    EXPECT_EQ(copy->Get<MeshRenderer>()->mesh(), mesh->mesh()) << "copies share it";
}

TEST_F(Renderers, ParticlesEndByThemselves) {
    ParticleSystem* const dust = Add<ParticleSystem>();
    dust->loops = false;
    // Nothing flows out steadily. The five particles of the burst are all there is, and without
    // speed they stay near the middle, where the colour is asked for.
    dust->rate = 0;
    dust->burst = 5;
    dust->duration = 0.1f;
    dust->lifetime = {0.5f, 0.5f};
    dust->speed = {0, 0};
    dust->startSize = {100, 100};
    dust->Restart();
    // Ten steps outlast the duration of 0.1 s but not the lifetime of 0.5 s, so nothing new is
    // sent out while the old particles are still to be seen.
    app.Step(10);
    EXPECT_FALSE(dust->IsPlaying());
    EXPECT_TRUE(dust->IsAlive());
    EXPECT_GT(At({}).r, 0);
    EXPECT_TRUE(app.StepUntil([&] { return !dust->IsAlive(); }, 30));
    // The first burst was gone after 10 + 30 steps at the latest. Particles that still live after
    // 60 steps therefore owe it to the multiplier, which makes 0.5 s into 1.5 s.
    dust->startLifetimeMultiplier = 3;
    dust->Restart();
    app.Step(60);
    EXPECT_TRUE(dust->IsAlive());
}

}  // namespace
