#include "ui/overlay.h"

#include "engine/application.h"
#include "engine/tint.h"

using namespace engine;

COMPONENT(Overlay)

void Overlay::Describe(ComponentClass& type) { type.Field("screenFade", &Overlay::m_screenFade); }

void Overlay::OnCreated() {
    object().top()->KeepAcrossScenes();
    ms_instance = this;
    Show();
}

void Overlay::FadeOut(float duration, Color color) {
    m_color = color;
    Fade(1, duration);
}

void Overlay::FadeIn(float duration) { Fade(0, duration); }

void Overlay::Fade(float alpha, float duration) {
    m_endAlpha = alpha;
    m_left = duration;
    if (duration <= 0) m_alpha = alpha;
    Show();
}

Routine Overlay::WaitFadeFinish() {
    while (m_left > 0) co_await NextFrame();
}

// No tween: whoever stops all tweens must not leave the screen dark.
void Overlay::OnUpdate() {
    if (m_left <= 0) return;
    const float step = std::min(Application::instance().time().unscaledDelta, m_left);
    m_alpha += (m_endAlpha - m_alpha) * step / m_left;
    m_left -= step;
    Show();
}

void Overlay::Show() {
    if (!m_screenFade) return;
    m_screenFade->SetActive(m_alpha > 0);
    SetColor(*m_screenFade, m_color.WithAlpha(m_alpha), true);
}
