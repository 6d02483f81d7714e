// The end of an instance: its seals, what it has brought, and who is to govern a town that came with it.
#pragma once

#include "battle/results/finish_with_seals.h"
#include "player/land/user_defense_decks.h"

struct Instance;

class FinishInstance : public FinishWithSeals {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdatePanelUI() override;
    void ShowFinish() override;

private:
    void SetButtonsEnable(bool isEnable) const override;
    void ReportVictory(int grade) const;
    engine::Routine SendInstanceBattleEnd(int victoryGrade);
    void OnProcessBattleEnd(const Reply& reply);
    void ShowResult(const Reply& reply);
    engine::Routine OnPostEffect(int addUserExp);
    void Close();

    const Instance* m_instance = nullptr;
    DefenseDeckUnit m_mayor;
    bool m_wasOwnTerritory = false;
    bool m_isStateLost = false;  // the state wasn't conquered, so a run can't go on there
};
