// A popup with four choices.
#pragma once

#include "ui/popups/panel_popup_base.h"

class PanelPopup4Buttons : public PanelPopupBase {
public:
    static void Describe(engine::ComponentClass& type);
    static PanelPopup4Buttons* CreateInstance();  // the popup isn't shown yet; none without its template

    PopupEvent OnBtn1{PopupAnswer::first}, OnBtn2{PopupAnswer::second}, OnBtn3{PopupAnswer::third},
        OnBtn4{PopupAnswer::fourth};
    // Called for a tap beside the popup or the back key. The popup stays open, since one of the four must be
    // chosen.
    engine::Callback<void()> OnCloseByTappingOutSideCallback;
    // Fills in content that may have changed while another popup lay above. Runs when the popup is shown, and
    // whenever it gets the focus back.
    engine::Callback<void()> onSetContext;

    static constexpr engine::Color green{0.72f, 1, 0.7f}, orange{1, 0.72f, 0.45f};
    void SetButton(int number, LocalizedText text, engine::Color color = {},
                   bool isEnabled = true) const;  // numbers are 1 to 4

    void OnTappingOutSide() override { OnCloseByTappingOutSideCallback(); }

private:
    void ClickBtn1() { Press(OnBtn1); }
    void ClickBtn2() { Press(OnBtn2); }
    void ClickBtn3() { Press(OnBtn3); }
    void ClickBtn4() { Press(OnBtn4); }

    void OnSetContext() override { onSetContext(); }
    void ShowPanelImpl() override;
};
