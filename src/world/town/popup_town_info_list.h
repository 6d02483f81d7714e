// The list of the player's castles with their mayors, yields and defenders. A tap on a castle makes it the
// acting town, on which the buttons act. Other screens go from town to town in this order.
#pragma once

#include "core/enums/world.h"
#include "heroes/lists/list_sort_popups.h"
#include "ui/self_registering.h"
#include "ui/ui_reuse_grid.h"

class UserTown;

class PopupTownInfoList : public PanelSelfRegister2UIComponentsBehaviour {
public:
    using TownSortType = EnumData::TownSortType;
    static void Describe(engine::ComponentClass& type);

    static void Show();
    // Does nothing when the list isn't open.
    static void Close();
    static void RefreshUI();
    static void AdjustPanelDepth(bool isBelowDeck);

    void ShowPanel() override;
    void ClosePanel() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void Select(int townId);

    static PopupTownInfoList* GetInstance();
    const std::vector<int>& towns() const { return m_towns; }

private:
    void AdjustDepth(bool isBelowDeck);
    void UpdateUI();
    void ShowHead() const;
    template <TownSortType type>
    void SortBy() {
        Sort(type);
    }
    void Sort(TownSortType type);
    void OnBtnGoToTown();
    void OnBtnTownManagement();
    void OnBtnMayorChange();
    void OnBtnDefenseDeck();

    engine::Ref<UIReuseGrid> m_grid;
    std::vector<int> m_towns;  // Towns ids in the list's order
    // the town of the scene "Town", which becomes the acting one again when the list closes; 0 in other
    // scenes
    int m_shownTown = 0;
    TownSortType m_sortType = TownSortType::NAME;
    bool m_isReversed = false;
};

// The orders of the town list as a drop-down list, for screens without room for columns.
class TownInfoListSort : public ListSortPopup {
public:
    void Show(engine::Callback<void(EnumData::TownSortType)> choose);
};

class TownInfoListItem : public UIReuseScrollViewCell<int> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const int& townId) override;

private:
    void OnSelectItem();
    int m_townId = 0;
};

// The towns before and after this one, in the order of the town list if it is there, else by name; null for a
// single town.
std::pair<std::shared_ptr<UserTown>, std::shared_ptr<UserTown>> TownNeighbours(const UserTown* town);
