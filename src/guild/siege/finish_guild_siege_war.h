// The end of an attack on another guild's facility, or of a battle for practice: the opponent, what the
// battle is worth in the war, and which defenders still stand.
#pragma once

#include "battle/results/finish_base.h"

class FinishGuildSiegeWar : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowFinish() override;

private:
    void ShowDefender() const;
    void ShowWar(int gained, bool isMember) const;
    engine::Routine Report();
    engine::Routine End();
    void GoToGuildSiegeWar() { LeaveBattle("GuildSiegeWar", true); }
};
