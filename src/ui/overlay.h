// The layer above every scene. It covers the screen with a colour while scenes change and scripts ask for it.
#pragma once

#include "engine/object.h"

class Overlay : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // The one of the first scene, which outlives it.
    static Overlay* instance() { return ms_instance; }

    // Covers and uncovers the screen, from what it is now, in real time; at once when the duration is 0.
    void FadeOut(float duration, engine::Color color = {0, 0, 0, 1});
    void FadeIn(float duration);
    engine::Routine WaitFadeFinish();
    float fadeAlpha() const { return m_alpha; }

    void OnCreated() override;
    void OnUpdate() override;

private:
    void Fade(float alpha, float duration);
    void Show();

    static inline engine::Ref<Overlay> ms_instance;
    engine::Ref<engine::Object> m_screenFade;  // what covers the screen
    engine::Color m_color{0, 0, 0, 1};
    float m_alpha = 0, m_endAlpha = 0;
    float m_left = 0;  // seconds until it is there
};
