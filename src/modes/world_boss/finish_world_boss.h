// The end of a battle against the world boss: the damage of this battle, and of the best.
#pragma once

#include "battle/results/finish_base.h"

class FinishWorldBoss : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type) { FinishBase::Describe(type); }
    void ShowFinish() override;

private:
    engine::Routine SendWorldBossEnd();
    void UpdateInfo(const Reply& reply, int damage);
};
