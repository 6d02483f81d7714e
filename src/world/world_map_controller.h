// Leads the world map's scene.
#pragma once

#include "core/enum.h"
#include "engine/log.h"
#include "engine/object.h"

class WorldMapController : public engine::Component {
public:
    // None outside of that scene.
    static WorldMapController* instance() { return ms_instance; }

    CLASS_ENUM(WorldMapStep, Lobby, GetWorldMapInfo, StandBy)
    void SetWorldMapStep(WorldMapStep) { NOT_BUILT("the steps of the world map"); }

private:
    static inline engine::Ref<WorldMapController> ms_instance;
};
