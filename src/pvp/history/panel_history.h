// News since the player's last visit: taxes to collect, heroes who can grow, battles for towns, and
// storybooks. The world map opens the panel once by itself.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PanelBattleDetail;
class UIReuseGrid;
class UserUnit;
class ZorvikButton;
struct BattleList;

class PanelHistory : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);

    static void Show();
    static void Close();
    static void Refresh();        // updates the panel if it is open
    static bool HasNewHistory();  // something in the history waits for the player

    CLASS_ENUM(HistoryTab, All, Battle, Event)
    CLASS_ENUM(EventTab, Event, Scenario)

    // Shows the battles for a town beside the list. If they have earned honour, it is collected now.
    void Select(const std::shared_ptr<BattleList>& battles);
    bool IsSelected(const BattleList& battles) const;

private:
    static PanelHistory* Open();
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void OnEventTabChanged(ZorvikButton& tab);
    void OpenBattleHistory() { SelectTab(HistoryTab::Battle); }
    void OpenEventHistory();
    void SelectTab(HistoryTab tab);
    void UpdateUI();
    void UpdateHarvestAmount();  // called every second
    void UpdateAllTab();
    void UpdateBattleTab();
    void UpdateScenarioList();
    void UpdateBattleCount() const;
    engine::Routine ClaimHonor(std::shared_ptr<BattleList> battles);

    void GoToUnitManagement();
    void ShowTownList();
    void ShowNotice();         // the publisher's board, which phones have
    void ShowZtArenaNotice();  // the game's own banners

    HistoryTab m_historyTab = HistoryTab::All;
    std::shared_ptr<UserUnit> m_unitToManage;
    int m_selectedSrl = 0;  // srl of the newest battle in the selected list
};
