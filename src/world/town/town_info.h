// The panel of the scene "Town": the town's yields, the goods to be collected, and its popularity.
#pragma once

#include "engine/objects/object.h"

class TownInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static void Refresh();  // does nothing in other scenes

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
