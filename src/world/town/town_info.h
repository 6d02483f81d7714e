// What the town of the scene "Town" yields, what waits there to be collected, and how its people like the
// player.
#pragma once

#include "engine/objects/object.h"

class TownInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static void Refresh();  // nothing happens outside of that scene

    void OnCreated() override { ms_self = this; }
    void OnStarted() override { UpdateUI(); }
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdateUI();
    void UpdateHarvestAmount();
    void HarvestTown();
    void HarvestAllTowns();
    engine::Routine SendHarvest();
    engine::Routine SendHarvestAll();

    static inline engine::Ref<TownInfo> ms_self;
};
