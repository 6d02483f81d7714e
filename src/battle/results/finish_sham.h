// The end of a practice battle against another player's castle: the score, and the place that it brings.
#pragma once

#include "battle/results/finish_siege.h"

class FinishSham : public FinishSiege {
public:
    static void Describe(engine::ComponentClass& type) { FinishBase::Describe(type); }
    void ShowFinish() override;

private:
    engine::Routine SendShamBattleEnd(float occupationPct);
    void OnProcessBattleEnd(const Reply& reply);
    void UpdateShamPointInfo(const JsonObject& reply) const;
    engine::Routine AfterVictory() override { co_return; }
};
