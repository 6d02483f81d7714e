// A popup with two choices, each with its price or without, and a cancel button.
#pragma once

#include "ui/popups/panel_popup_base.h"

class PanelPopup3Buttons : public PanelPopupBase {
public:
    static void Describe(engine::ComponentClass& type);
    static PanelPopup3Buttons* CreateInstance();  // the popup isn't shown yet; none without its template
    PanelPopup3Buttons() { m_pausesBattle = false; }

    PopupEvent Btn1Pressed{PopupAnswer::cancel};  // also raised by a tap beside the popup and the back key
    PopupEvent Btn2Pressed{PopupAnswer::second}, Btn3Pressed{PopupAnswer::third};
    // Fills in content that may have changed while another popup lay above, such as prices. Runs when the
    // popup is shown, and whenever it gets the focus back.
    engine::Callback<void()> onSetContext;

    void SetButton2(LocalizedText text) { SetButton("btn_2", std::move(text), nullptr); }
    void SetButton3(LocalizedText text) { SetButton("btn_3", std::move(text), nullptr); }
    void SetButton2(LocalizedText text, const Price& price) { SetButton("btn_2", std::move(text), &price); }
    void SetButton3(LocalizedText text, const Price& price) { SetButton("btn_3", std::move(text), &price); }
    void SetEnableBtn2(bool enable) const;
    void SetEnableBtn3(bool enable) const;

    void SetCenterItemResource(int itemId, int amount);

    // Lets the player choose a quantity. A button's price is that of the whole quantity, and turns red above
    // the limit.
    struct UnitPrice {
        int each = 0, limit = 0;
    };
    void SetSlider(QuantitySlider::Range range, UnitPrice second, UnitPrice third, LocalizedText text);

    void OnTappingOutSide() override { Press(Btn1Pressed); }

private:
    void SetButton(std::string_view name, LocalizedText text, const Price* price);
    void ClickBtn1() { Press(Btn1Pressed); }
    void ClickBtn2() { Press(Btn2Pressed); }
    void ClickBtn3() { Press(Btn3Pressed); }

    void OnSetContext() override { onSetContext(); }
    void ShowPanelImpl() override;
};
