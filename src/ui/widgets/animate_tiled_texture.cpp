/*
 * Plays frames by moving the visible part of a TextureView across its picture, in a routine that
 * waits between frames.
 */
#include "ui/widgets/animate_tiled_texture.h"

#include "engine/widgets/sprite.h"

COMPONENT(AnimateTiledTexture)

void AnimateTiledTexture::Describe(engine::ComponentClass& type) {
    type.Field("Columns", &AnimateTiledTexture::Columns);
    type.Field("Rows", &AnimateTiledTexture::Rows);
    type.Field("FramesPerSecond", &AnimateTiledTexture::FramesPerSecond);
    type.Field("RunOnce", &AnimateTiledTexture::RunOnce);
}

engine::Routine AnimateTiledTexture::Play() {
    const engine::Ref view = object().Get<engine::TextureView>();
    if (!view || Columns < 1 || Rows < 1 || FramesPerSecond <= 0) co_return;
    view->SetEnabled(true);
    const float width = 1 / static_cast<float>(Columns), height = 1 / static_cast<float>(Rows);
    do {
        // Rows count down because the upper row has the largest y. With 4 columns and 2 rows the
        // first frame starts at (0, 0.5) and measures 0.25 by 0.5.
        for (int row = Rows - 1; row >= 0; --row)
            for (int column = 0; column < Columns; ++column) {
                view->part = {static_cast<float>(column) * width, static_cast<float>(row) * height, width,
                              height};
                co_await engine::Seconds(1 / FramesPerSecond);
                // The view may have gone during the wait.
                if (!view) co_return;
            }
    } while (!RunOnce);
    view->SetEnabled(false);
}
