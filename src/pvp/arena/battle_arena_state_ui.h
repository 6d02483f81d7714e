// The gauges of both sides' total HP in a battle of the arena.
#pragma once

#include "core/battle/running_battle.h"
#include "engine/objects/object.h"

class BattleArenaStateUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;

private:
    struct Total {
        int hp = 1, max = 1;
        bool operator==(const Total&) const = default;
    };
    void OnBattleStart();
    void OnStatusChanged(ControlStatus status);
    void CheckChangedHP(bool isFresh);
    void UpdateGauge(const char* side, Total total) const;

    Total m_own, m_enemy;
};
