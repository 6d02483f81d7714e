// The player's units in a row: who can still act, and where they are.
#pragma once

#include "ui/zorvik_ui_panel.h"

class UnitData;

// The object "OwnTroopPanel".
class PanelOwnTroopInfo : public ZorvikUIPanel {
private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void SelectUnit(engine::Ref<engine::Object> slot, UnitData& unit);

    engine::Ref<engine::Object> m_selectedSlot;
    UnitData* m_selectedUnit = nullptr;
};
