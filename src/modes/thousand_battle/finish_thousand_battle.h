// The end of a battle before a gate of the thousand battle.
#pragma once

#include "battle/results/finish_base.h"

class FinishThousandBattle : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowFinish() override;

private:
    engine::Routine SendThousandBatleEnd();
    void GotoThousandBattle() { LeaveBattle("ThousandBattle", false); }
};
