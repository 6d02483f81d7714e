// The book of all treasures by their sources, with the number of each that the player has.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class ZorvikTabButtons;

class PanelTreasureBook : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void ShowAsPopup();

private:
    void ShowPanelImpl() override;
    ZorvikTabButtons* Tabs(std::string_view name) const;
    void ToggleMyTreasureShow();
    void UpdateGrid() const;

    bool m_showOnlyMyTreasure = false;
};
