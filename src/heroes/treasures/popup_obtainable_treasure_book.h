// Lists the treasures that a box or a recipe of the workshop can give.
#pragma once

#include "data/obtainable_items.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PopupObtainableTreasureBook : public ZorvikUIModalPopup {
public:
    static void Show(std::unique_ptr<TreasureBook::ObtainableBookMode> mode);

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& button);

    std::unique_ptr<TreasureBook::ObtainableBookMode> m_mode;
};
