// The player's castles below the map: their order, taxing them all, and going into one. A tap on one leads
// the map there.
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_panel.h"
#include "world/map/world_map_control_flow.h"

class PanelTownList : public ZorvikUIPanel {
public:
    using sortType = WorldMapControlFlow::sortType;

    static void Describe(engine::ComponentClass& type);

    static inline engine::Event<bool> OnTownListToggled;  // whether the map's own buttons have room again
    static void Close();                                  // the one on the map, if it is open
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

    // Every list of this run is sorted like the last one.
    static inline sortType ms_curSortingOrder = sortType::regionName;
    static inline bool ms_isDescend = false;

    engine::Ref<UIReuseGrid> m_grid;
    std::vector<int> m_towns;  // as they are listed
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
