// The results of the player's payments: the VIP level and what all of them open, and the balance.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

// CashShopPopup's object is called "CashShopPopup".
class CashShopPopup : public ZorvikUIModalPopup {
public:
    static void Show();
    void OnStarted() override;

private:
    void OnTabChanged(ZorvikButton& button);
    void FillVipLevelPanel();
};
