// The missions of the game, by their titles: the epic ones page by page with what the chosen one is about,
// all others in a list.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

struct CommonMission;
struct CommonMissiontitle;
class LevelsBefore;
class UIReuseGrid;

class PanelMissions : public ZorvikUIModalPopup {
public:
    PanelMissions();
    ~PanelMissions() override;
    static void Describe(engine::ComponentClass& type);
    static void Show();

    void OnCreated() override;
    void OnDestroyed() override;
    void OnUpdate() override;

private:
    using MissionRows = std::vector<const CommonMission*>;

    void ClosePanelImpl() override;
    void UpdateUI() { m_isOld = true; }
    void MakeTabs();
    void SelectTab(int titleId);
    void ShowEpics(const MissionRows& missions);
    void GoOnWithEpics(const MissionRows& missions);
    void SelectEpic(int missionId);
    void OnClickEpicPagePrev() { TurnPage(-1); }
    void OnClickEpicPageNext() { TurnPage(1); }
    void TurnPage(int pages);

    bool m_isOld = true;  // the panel is drawn once a frame, since a reply tells of many missions
    int m_selectedTabId = 0;
    int m_selectedEpicId = 0, m_currentEpicPage = 0;
    bool m_wasTaken = true;  // whether the selected mission's reward was taken when the panel was last drawn
    std::unique_ptr<LevelsBefore> m_before;
};
