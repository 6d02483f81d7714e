// The end of a battle in the arena: its missions as seals, and the rewards that they add to the run.
#pragma once

#include "battle/results/finish_with_seals.h"

struct ArenaLevel;

class FinishArena : public FinishWithSeals {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdatePanelUI() override;
    void ShowFinish() override;

private:
    void ShowRewards(const ArenaLevel& level) const;
    void ShowCoins(int amount) const;
    void SetButtonsEnable(bool isEnable) const override;
    engine::Routine SendArenaBattleEnd();
    void CountBattle(int level) const;
    engine::Routine TakeSupply();
    void OnSupplyButton() {
        if (!m_supply.IsRunning()) m_supply = StartRoutine(TakeSupply());
    }
    void GoToArena() { LeaveBattle("Arena", false); }

    engine::RoutineHandle m_supply;
};
