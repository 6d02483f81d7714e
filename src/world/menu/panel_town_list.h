// The list of the player's castles below the map: sorting them, taxing them all, and going into one. A tap on
// a castle moves the map there.
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_panel.h"
#include "world/map/world_map_control_flow.h"

class PanelTownList : public ZorvikUIPanel {
public:
    using sortType = WorldMapControlFlow::sortType;

    static void Describe(engine::ComponentClass& type);

    // true when the list has closed, and the map's own buttons have room again
    static inline engine::Event<bool> OnTownListToggled;
    static void Close();  // closes the list on the map, if it is open
    void TogglePanel(bool isVisible);
    void UpdateTown(int townId);
    int focusedTownID() const { return m_focusedTownID; }
    void ClickTownListItem(int townId);

    void OnDestroyed() override;

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void UpdateGrid();
    template <sortType order>
    void SortBy() {
        SortingList(order);
    }
    void SortingList(sortType order);
    void ShowArrows() const;
    void HarvestAll();
    engine::Routine SendHarvestAll();
    void GoMyCapital();
    void GoToSelectedTown();
    void ShowTownPopularity();
    void OnTownInfoListBtn();

    // The order is kept until the application ends.
    static inline sortType ms_curSortingOrder = sortType::regionName;
    static inline bool ms_isDescend = false;

    engine::Ref<UIReuseGrid> m_grid;
    std::vector<int> m_towns;  // Towns ids in the list's order
    int m_focusedTownID = 0;
};

class TownListItem : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& townId) override;

private:
    void OnClick();
    int m_townId = 0;
};
