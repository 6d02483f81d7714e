// A toast: a line in the middle of the screen that needs no answer and fades by itself.
//
//     PanelPopupCenterText::Show("금전이 부족합니다.", 1);
#pragma once

#include "core/enums/screens.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelPopupCenterText : public ZorvikUIModalPopup {
public:
    // The colour of the letters' outline: black for Color::white, which is that of the letters, or red.
    using Color = EnumData::PanelPopupCenterTextColor;
    static constexpr float toRead = 1.6f;  // seconds for a line that explains a refusal
    static void Show(const LocalizedText& text, float duration, Color color = Color::white);
    static void ShowInputIgnored(const LocalizedText& text, float duration, Color color = Color::white);
    static void ShowCenterMiddle(const LocalizedText& text, float duration, Color color = Color::white);
    // Shows a toast that stays until it is closed.
    static PanelPopupCenterText* ShowAndNoHide(const LocalizedText& text, Color color = Color::white);

    // Fills a toast that was created with Overlay::InstantiateCenterPopupText, out of the way of the popups.
    // Without a duration it stays.
    void UpdateUI(const LocalizedText& text, std::optional<float> duration, Color color = Color::white);

    engine::Callback<void()> OnUpdateOnce;  // called once, in the next frame
    engine::Callback<void()> OnClose;       // called once

    void OnTappingOutSide() override {}

    void OnCreated() override;
    void OnUpdate() override { engine::TakeAndCall(OnUpdateOnce); }
    void OnDestroyed() override;

private:
    void ClosePanelImpl() override { engine::TakeAndCall(OnClose); }
};
