/*
 * Covers the world map with one stretched picture and lays sharper parts over it while the camera
 * is near. Each frame the camera's view is compared with a grid of cells, and m_parts remembers
 * which cells have a part. Near cells are loaded one in a frame, and distant ones are destroyed
 * before their textures are released. Drawing the camera back removes all parts at once.
 */
#include "world/map/world_map_ground.h"

#include "core/battle/coordinate_system.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"

COMPONENT(WorldMapGround)

using engine::Rect;
using engine::Vec2;

namespace {

constexpr Vec2 land{halfWorldMap.x * 2, halfWorldMap.y * 2};
// The picture of the whole land is sharp enough when the camera's size is larger than this.
constexpr float nearSize = 9;
// The gap between the two distances keeps a part from being loaded and released over and over when
// the camera moves to and fro at its edge.
constexpr float margin = 1, farMargin = 8;  // distances from the view at which a part is loaded, and released

// A frame 512 pixels wide at 100 pixels per unit is 5.12 units wide, so a size of 10.24 gives a
// scale of 2. Without a sprite nothing is scaled, so the sprite must be set first.
void Fill(engine::SpriteRenderer& picture, Vec2 size) {
    if (const engine::SpriteFrame& frame = picture.sprite())
        picture.object().SetLocalScale(
            {size.x * frame.pixelsPerUnit / frame.size().x, size.y * frame.pixelsPerUnit / frame.size().y});
}
Rect Widened(const Rect& rect, float by) {
    return {rect.x - by, rect.y - by, rect.width + 2 * by, rect.height + 2 * by};
}

}  // namespace

void WorldMapGround::OnStarted() {
    if (auto* const whole = object().GetInChildren<engine::SpriteRenderer>()) Fill(*whole, land);
}

void WorldMapGround::OnUpdate() {
    const engine::Camera* const camera = engine::Camera::Main();
    if (!camera) return;
    const Rect view = camera->View();
    const bool isNear = camera->size() <= nearSize;
    const Vec2 size{land.x / columns, land.y / rows};
    bool mayLoad = true;  // only one part is loaded in a frame
    bool isAnyGone = false;
    for (int i = 0; i < columns * rows; ++i) {
        // Cells run from the left and from the top: number 7 is column 1, row 1, and its lower
        // edge lies at y = 0, the middle of the land.
        const int column = i % columns, row = i / columns;
        const Rect area{static_cast<float>(column) * size.x - land.x / 2,
                        land.y / 2 - static_cast<float>(row + 1) * size.y, size.x, size.y};
        engine::Ref<engine::Object>& part = m_parts[static_cast<std::size_t>(i)];
        if (part && !(isNear && area.Overlaps(Widened(view, farMargin)))) {
            part->DestroyNow();
            isAnyGone = true;
        } else if (!part && isNear && mayLoad && area.Overlaps(Widened(view, margin))) {
            // Spreads the loading over several frames; cells that are still empty get their turn
            // in the next ones.
            mayLoad = false;
            part = object().CreateChild("Part");
            part->SetPosition(area.center());
            auto* const picture = part->Add<engine::SpriteRenderer>();
            picture->SetSortingLayer("BackgroundMap");
            picture->SetOrder(1);
            // The row comes first in the name: cell 8 loads "12".
            picture->SetSprite(engine::Textures::Current().LoadFrame(
                "", "TextureAtlas/WorldMap/Ground/" + std::to_string(row) + std::to_string(column)));
            constexpr float overlap = 0.02f;  // hides the seams between parts
            Fill(*picture, size + Vec2{overlap, overlap});
        }
    }
    // Runs once after the loop, when the destroyed parts no longer hold their textures.
    if (isAnyGone) engine::Textures::Current().ReleaseUnused();
}
