// The end of a battle against a raid's boss: the damage of this battle, and in all. A fallen boss can be
// summoned once more, for the same heroes.
#pragma once

#include "battle/results/finish_base.h"

struct Raid;

class FinishRaid : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type);

    void UpdatePanelUI() override;
    void ShowFinish() override;

private:
    engine::Routine SendRaidBattleEnd();
    void ShowDamage(const Reply& reply) const;
    void UpdateReplayButtonState() const;
    void OnReplayClicked();
    engine::Routine SummonAgain();
    void OnFailedProcessReplay() override { GoToWorldMap(); }
    void RestartBattle() override;

    const Raid* m_raidData = nullptr;
};
