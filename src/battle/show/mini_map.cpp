/*
 * Draws the battle map into a texture on request and tells which part of it surrounds a place.
 * Init fits the camera and the texture to the map and has to come before the other calls;
 * RefreshTexture does nothing until there is a target.
 */
#include "battle/show/mini_map.h"
#include "core/battle/coordinate_system.h"

COMPONENT(MiniMap)

MiniMap* MiniMap::instance() { return s_instance; }

// The small map's camera draws only when it is told to.
void MiniMap::OnCreated() {
    s_instance = this;
    m_camera = object().Get<engine::Camera>();
    object().SetActive(false);
}

void MiniMap::Init(IntVector2 dimension) {
    if (!m_camera || dimension.x <= 0 || dimension.y <= 0) return;
    const float longer = static_cast<float>(std::max(dimension.x, dimension.y));
    // The longer side gets the full number of pixels, the other its share rounded up: 40 by 30
    // tiles make 584 by 438 pixels.
    const auto pixels = [longer](int tiles) {
        return static_cast<int>(std::ceil(static_cast<float>(tiles) / longer * MaxTextureSize));
    };
    m_worldSize = dimension.ToVector() * tileSize;
    m_camera->SetSize(m_worldSize.y / 2);
    m_camera->target = engine::Texture::ForDrawing(pixels(dimension.x), pixels(dimension.y));
    RefreshTexture();
    OnInitCompleted.Raise();
}

void MiniMap::RefreshTexture() {
    if (m_camera && m_camera->target) m_camera->Render();
}

engine::Rect MiniMap::GetLocalViewportRect(engine::Vec2 place, float size) const {
    const engine::Vec2 whole = m_worldSize, offset = place - object().position().xy();
    const float side = std::min({whole.x, whole.y, 2 * size});
    // Keeps a map without any extent from being divided by; the whole picture is the answer then.
    if (side <= 0) return {0, 0, 1, 1};
    const auto start = [side](float all, float from) {
        // The square is pushed back inside at the edges: with a whole of 40, a side of 10 and an
        // offset of 18, the start would be 0.825 and is held at 0.75.
        return std::clamp((all / 2 + from - side / 2) / all, 0.0f, 1 - side / all);
    };
    return {start(whole.x, offset.x), start(whole.y, offset.y), side / whole.x, side / whole.y};
}
