// The end of an attack on a battle field. After a victory the player arranges the field's defence at once.
#pragma once

#include "battle/results/finish_base.h"

class FinishBattleField : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowFinish() override;

private:
    engine::Routine SendBattleFieldBattleEnd();
    void SetButtonsEnable(bool isEnable) const override;
    void GoToRecon();
};
