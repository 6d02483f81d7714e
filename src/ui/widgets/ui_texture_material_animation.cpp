/*
 * Plays the mask over the picture as changing transparency. Play reads the mask and starts the
 * time, OnUpdate counts it, and Draw mixes two frames into the alpha of the corners. While nothing
 * plays, also when the mask can't be used or a single run has ended, TextureView draws the picture
 * without the mask.
 */
#include "ui/widgets/ui_texture_material_animation.h"

#include "engine/application.h"

COMPONENT(UITextureMaterialAnimation)

void UITextureMaterialAnimation::Describe(engine::ComponentClass& type) {
    TextureView::Describe(type);
    type.Field("mask", &UITextureMaterialAnimation::m_maskPath);
    type.Field("Columns", &UITextureMaterialAnimation::m_columns);
    type.Field("Rows", &UITextureMaterialAnimation::m_rows);
    type.Field("FPS", &UITextureMaterialAnimation::m_FPS);
    type.Field("loop", &UITextureMaterialAnimation::m_Loop);
    type.Field("replayOnEnable", &UITextureMaterialAnimation::m_replayOnEnable);
}

void UITextureMaterialAnimation::ReadMask() {
    const auto picture = engine::Textures::Current().Load(m_maskPath);
    if (!picture || m_columns < 1 || m_rows < 1) return;
    m_mask = picture->Read();
    m_width = m_mask.width / m_columns;
    m_height = m_mask.height / m_rows;
    m_corners.resize(static_cast<std::size_t>(m_width) * m_height);
    for (int y = 1; y < m_height; ++y)
        for (int x = 1; x < m_width; ++x) {
            // Two triangles fill the square up and left of each corner: with frames 4 pixels wide,
            // corner 5 gives 0, 1, 5 and 0, 5, 4.
            const int corner = y * m_width + x, above = corner - m_width;
            m_triangles.insert(m_triangles.end(), {above - 1, above, corner, above - 1, corner, corner - 1});
        }
}

void UITextureMaterialAnimation::OnEnabled() {
    if (m_replayOnEnable) Play();
}

void UITextureMaterialAnimation::Play() {
    // m_corners stays empty when the mask can't be loaded, so the next Play tries again.
    if (m_corners.empty()) ReadMask();
    m_shownFor = 0;
    // A frame less than 2 pixels wide or high gives no triangles and doesn't play, which keeps the
    // divisors in Draw above zero.
    m_isPlaying = !m_triangles.empty() && m_FPS > 0;
}

void UITextureMaterialAnimation::OnUpdate() {
    if (!m_isPlaying) return;
    m_shownFor += engine::Application::instance().time().unscaledDelta;
    // 16 frames at 5 a second last 3.2 seconds.
    const float length = static_cast<float>(m_columns * m_rows) / static_cast<float>(m_FPS);
    if (m_shownFor < length) return;
    m_shownFor = 0;
    m_isPlaying = m_Loop;
}

void UITextureMaterialAnimation::Draw(engine::Canvas& canvas) {
    if (!m_isPlaying) return TextureView::Draw(canvas);
    const engine::Color color = shownColor();
    if (color.a <= 0 || !texture()) return;

    // Between two frames the mask changes evenly.
    const float time = m_shownFor * static_cast<float>(m_FPS);
    const int count = m_columns * m_rows, now = std::min(static_cast<int>(time), count - 1);
    // At time 2.25, frame 2 is mixed with a quarter of frame 3. The last frame leads to the first
    // in a loop, and otherwise to itself.
    const int next = now + 1 < count ? now + 1 : m_Loop ? 0 : now;
    const float share = time - static_cast<float>(now);
    // Frames count along the rows: with 4 columns, frame 5 lies in column 1 of row 1, both counted
    // from 0.
    const auto seen = [this](int frame, int x, int y) {
        return static_cast<float>(
            m_mask.At(frame % m_columns * m_width + x, frame / m_columns * m_height + y).r);
    };
    const engine::Rect all = Bounds();
    auto corner = m_corners.begin();
    for (int y = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x) {
            const float right = static_cast<float>(x) / static_cast<float>(m_width - 1),
                        up = 1 - static_cast<float>(y) / static_cast<float>(m_height - 1);
            const float light = std::lerp(seen(now, x, y), seen(next, x, y), share);
            *corner++ = {{all.x + right * all.width, all.y + up * all.height},
                         {255, 255, 255, static_cast<std::uint8_t>(light)},
                         {part.x + right * part.width, 1 - part.y - up * part.height}};
        }
    canvas.Triangles(texture().get(), m_corners, m_triangles, color);
}
