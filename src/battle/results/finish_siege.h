// The end of a siege: how much of the town was taken, what that brings, and who is to govern it. Whether the
// town changes hands is for the server to say.
#pragma once

#include "battle/results/finish_base.h"
#include "player/land/user_defense_decks.h"

class FinishSiege : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type) { FinishBase::Describe(type); }

    void ShowFinish() override;

protected:
    // The mean of what was carried off from the stores of food and silver, in percent.
    static float GetOccupationPct();
    engine::Routine OnPostEffect(int addUserExp);
    virtual engine::Routine AfterVictory();
    float ShowOccupation(int bonus) const;  // answers the percentage without the leaders' bonus
    // Shows the rewards that all sieges have in common, once the server has taken the report.
    void TakeRewards(const Reply& reply);

private:
    engine::Routine SendMultiBattleEnd(float occupationPct);
    void OnProcessBattleEnd(const Reply& reply);

    // The hero whom the server makes mayor for now, when he stood in another town's defence.
    DefenseDeckUnit m_mayor;
};
