// The layer above every scene. It covers the screen with a colour while scenes change and scripts ask for it,
// frames screens that aren't 16:9, and holds the pause screen and short notices.
#pragma once

#include "ui/ui_label_localized.h"

class PanelPopupCenterText;
class PopupGamePause;

class Overlay : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    // The overlay of the first scene, which outlives that scene.
    static Overlay* instance() { return ms_instance; }

    // Covers the screen up to endAlpha, in real time; at once when the duration is 0. By default the fade
    // begins with what is seen now, in the last colour.
    void Fade(float endAlpha, float duration, std::optional<engine::Color> color = {},
              std::optional<float> startAlpha = {});
    void FadeOut(float duration, engine::Color color = {0, 0, 0, 1}) { Fade(1, duration, color); }
    void FadeIn(float duration) { Fade(0, duration); }
    engine::Routine WaitFadeFinish();
    float fadeAlpha() const { return m_alpha; }

    // Shows the pause screen, or asks whether to leave the game in modes that can't be paused.
    void ShowGamePause();
    void CloseGamePause();

    // Shows or hides the bars at the edges of screens that aren't 16:9.
    void ScreenDecoChangeStatus(bool active);

    // Notices that nobody has to answer.
    static PanelPopupCenterText* InstantiateCenterPopupText();
    static PanelPopupCenterText* InstantiateCenterMiddleAutoPopupText();
    static PanelPopupCenterText* InstantiateCenterPopupTextNoInput();

    void OnCreated() override;
    void OnStarted() override { ScreenDecoChangeStatus(true); }
    void OnUpdate() override;

private:
    void OnLoadingStart() { ScreenDecoChangeStatus(false); }
    void OnLoadingEnd();
    engine::Routine ShowHeapMemory();
    void ShowFade();

    static inline engine::Ref<Overlay> ms_instance;
    engine::Ref<engine::Object> m_screenFade;  // the picture that covers the screen
    engine::Ref<engine::Object> m_screenDeco;
    engine::Ref<PopupGamePause> m_gamePause;
    engine::Ref<UILabelLocalized> m_heapLabel;  // how much memory is in use, with the setting SHOW_MEMORY

    engine::Color m_color{0, 0, 0, 1};
    float m_alpha = 0, m_endAlpha = 0;
    float m_left = 0;  // seconds until the fade ends
    engine::Vec2 m_screen;
};
