// The player's nation: its mercenaries, its research, and its record.
#pragma once

#include "core/enum.h"
#include "engine/objects/routine.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PanelNation : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(NationTab, Mercenary, Research, SecretScheme, Nation)

    static void Describe(engine::ComponentClass& type);
    static void Show() { ShowDetail(ms_currentTab); }  // opens the tab that was shown last
    static void ShowDetail(NationTab tab);
    static bool ShowTech(int techId);  // opens the page of research; false for an unknown technology

    void OnDestroyed() override;

private:
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void UpdateUI();
    void UpdateResearchInfo();

    void UpdateNationPanel();
    void UpdateShamInfos();
    void UpdateStateInfo();
    engine::Routine RequestShamInfos();
    void ClickChangeNationName();
    engine::Routine ChangeNationName();

    static inline NationTab ms_currentTab = NationTab::Mercenary;
    bool m_hasMercenaries = false;  // mercenaries are listed when their tab is first opened
    engine::RoutineHandle m_request;
};

// The row of a conquered state, with its daily reward.
class StateRewardListItem : public engine::Component {
public:
    void UpdateUI(const struct State& state) const;
};
