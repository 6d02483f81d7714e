// The end of a battle of the annihilation war: what it has done to the player's points, place and tier.
#pragma once

#include "battle/results/finish_base.h"

class FinishAnnihilationWar : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowFinish() override;

private:
    engine::Routine SendAnnihilationWarEnd();
    void UpdateAnnihilationWarInfo(const JsonObject& packet);
    void OnBtnUserInfo();
    void GoToAnnihilationWar() { LeaveBattle("AnnihilationWar", false); }
};
