// The end of the battle, or of the story, in which heroes seal their bond.
#pragma once

#include "battle/results/finish_base.h"

class FinishRelationBattle : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type);
    // Shows the screen after a story: the player decides whether to see it again.
    static void Show(engine::Callback<void()> restart, engine::Callback<void()> exit);

    void UpdatePanelUI() override;
    void ShowFinish() override;

private:
    engine::Routine SendRelationBattleEnd();
    engine::Routine OnPostEffect(int addUserExp);
    void SetButtonsEnable(bool isEnable) const override;
    void UpdateFaces(const struct RelationList& relation) const;
    void Exit();
    void Restart();

    engine::Callback<void()> m_restart, m_exit;
    bool m_wasCompleted = false;  // whether the relation was completed before this battle
};
