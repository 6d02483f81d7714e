/*
 * Adds up real time and moves on by at most one frame per update, so a picture with fewer than two
 * frames or a rate below 1 stands still.
 */
#include "ui/widgets/image_masking.h"

#include "engine/application.h"
#include "engine/widgets/sprite.h"

COMPONENT(ImageMasking)

void ImageMasking::Describe(engine::ComponentClass& type) {
    type.Field("FPS", &ImageMasking::m_FPS);
    type.Field("loop", &ImageMasking::m_Loop);
    type.Field("frames", &ImageMasking::m_frames);
}

void ImageMasking::OnUpdate() {
    auto* const picture = object().Get<engine::Sprite>();
    // Adding 1 to the index, not taking 1 from the size, keeps an empty list from wrapping round.
    const bool isAtEnd = !m_Loop && m_index + 1 >= m_frames.size();
    if (!picture || m_frames.size() < 2 || m_FPS < 1 || isAtEnd) return;
    const float period = 1 / static_cast<float>(m_FPS);
    m_shownFor += engine::Application::instance().time().unscaledDelta;
    if (m_shownFor <= period) return;
    // The rest is kept for an even pace: at 10 frames a second, an update of 0.13 s leaves 0.03 s
    // for the next frame.
    m_shownFor -= period;
    m_index = (m_index + 1) % m_frames.size();
    picture->SetSprite(m_frames[m_index]);
}
