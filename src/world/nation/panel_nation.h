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
    static void Show() { ShowDetail(ms_currentTab); }  // as it was left
    static void ShowDetail(NationTab tab);
    static bool ShowTech(int techId);  // on the page of research; false for an unknown one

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
    bool m_hasMercenaries = false;  // they are listed when they are first looked at
    engine::RoutineHandle m_request;
};

// A conquered state and what it pays each day.
class StateRewardListItem : public engine::Component {
public:
    void UpdateUI(const struct State& state) const;
};
