// The end of a story battle: its missions as seals, what it has brought, and how the story goes on.
#pragma once

#include "battle/results/finish_with_seals.h"

class FinishScenario : public FinishWithSeals {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdatePanelUI() override;
    void ShowFinish() override;

protected:
    void RestartBattle() override;

private:
    engine::Routine SendScenarioBattleEnd(int victoryGrade);
    void OnProcessBattleEnd(const Reply& reply);
    void ReportVictory() const;
    void GoOnWithStory() const;
    engine::Routine OnPostEffect(int addUserExp);

    void SetButtonsEnable(bool isEnable) const override;
    bool CanPlayNextScenario() const;
    void GoToNextScenario();
    void GoToChart();
    engine::Routine SendSetRecentScenario(std::string goSceneName, bool autoDestroy);
};
