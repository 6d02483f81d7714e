// What has happened while the player was away: taxes that wait, heroes who can grow, battles for towns, and
// stories that go on. The world map opens it by itself once.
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
    static void Refresh();        // the open one
    static bool HasNewHistory();  // something in it waits for the player

    CLASS_ENUM(HistoryTab, All, Battle, Event)
    CLASS_ENUM(EventTab, Event, Scenario)

    // Battles for one town, beside the list; those whose honour waits bring it now.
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
    void UpdateHarvestAmount();  // each second
    void UpdateAllTab();
    void UpdateBattleTab();
    void UpdateScenarioList();
    void UpdateBattleCount() const;
    engine::Routine ClaimHonor(std::shared_ptr<BattleList> battles);

    void GoToUnitManagement();
    void ShowTownList();
    void ShowNotice();

    HistoryTab m_historyTab = HistoryTab::All;
    std::shared_ptr<UserUnit> m_unitToManage;
    int m_selectedSrl = 0;  // the newest of the chosen battles
};
