// The chart of a storybook: its scenarios with the ways between them, three abreast. The player looks at one,
// chooses how hard it should be, and enters it.
#pragma once

#include <map>

#include "core/enums/missions.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"
#include "ui/self_registering.h"
#include "ui/widgets/scenario_ui.h"

struct Scenario;

// The object "Stage_Select2".
class PanelStageSelect : public SelfRegister2UIComponentsBehaviour {
public:
    using ScenarioModeLevel = EnumData::ScenarioModeLevel;

    static void Describe(engine::ComponentClass& type);
    static PanelStageSelect* instance() { return ms_instance; }  // none in other scenes

    void FocusScenario(int scenarioId);  // called by event scripts

    void OnCreated() override { ms_instance = this; }
    void OnStarted() override;
    void OnUpdate() override;
    void OnDestroyed() override;

private:
    ScenarioUI*& Focusing();
    static const Scenario* RowOf(const ScenarioUI* tile) { return tile ? tile->scenarioData() : nullptr; }

    // ---- The chart

    void DrawChart();
    void DrawWays();
    void ScrollCenterFocusingScenario();
    void UpdateChapter();
    void ShowChapterPicture();
    engine::Routine ChangeChapterPicture();
    void UpdateScenarioUIs();
    void InitScenarioFocusing();
    void OnItemClick(ScenarioUI& tile);
    void OnDoubleClicked(ScenarioUI& tile);

    // ---- The details and the buttons of the scenario

    void UpdateFocusingScenarioInfo();
    void UpdateBtns();
    const char* GetGuideToEnter() const;
    void OnNeedUnitBtnClick();
    void showLikeAbilityState();
    void ShowNeedUnitList() const;

    // ---- The difficulty

    void OnLevelModeChanged();
    void UpdateLevelMode();
    void OnBtnResetClassicMode() { StartRoutine(ResetClassicMode()); }
    engine::Routine ResetClassicMode();
    void OnBtnClassicStamp();
    void OnBtnOpenStampBox();
    void OnClassicStampBoxInfomationClicked();
    void UpdateClassicStampUI();

    // ---- Entering the scenario

    void GoScenarioCheck();
    engine::Routine CheckAndGo();
    engine::RoutineOf<bool> ConfirmRollback(const Scenario& scenario);
    engine::Routine ShowNeedUnitEnergy(int unitId);
    void GoScenarioMap();
    void GoWorldMap();

    // ---- Episodes that come one by one

    void OnBtnDownLoad();
    engine::Routine DownLoadEventScript();

    static inline engine::Ref<PanelStageSelect> ms_instance;
    std::map<int, ScenarioUI*> m_tiles;  // tiles by Scenarios id
    std::vector<ScenarioUI*> m_inOrder;
    std::array<ScenarioUI*, 3> m_focusing{};  // focused tile by ScenarioModeLevel
    bool m_isStageNeedUnitPopup = false;  // true: heroes are missing; false: heroes have fallen in the story
    int m_chapter = 0;
    bool m_hasPicture = false, m_isCentred = false;
    engine::RoutineHandle m_chapterChange;
};
