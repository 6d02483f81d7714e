// Explains what each kind of ground on the map does to which classes. While the panel is open, a tap on the
// map shows the ground there.
#pragma once

#include "ui/zorvik_ui_panel.h"

// The object "TileInfo".
class PanelTileInfo : public ZorvikUIPanel {
public:
    static void Describe(engine::ComponentClass& type);
    static PanelTileInfo* Shown();  // none while the panel is closed
    void FocusTile(int tileId);

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void ShowParts() const;
    void ToggleTileListPanel();
    void ToggleTileInfoPopup();
    void UpdateTileList();
    void ShowInList(int tileId) const;
    void UpdateTilePopUpInfo() const;
    static void LookAt(int tileId);

    int m_focusedTileId = 0;
    bool m_isVisibleTileListPanel = true, m_isVisibleTileInfoPopup = true;
};
