// A second camera over the map's own, on a child of the main camera. It darkens the map, and shows above it
// the unit that the player is placing: everything on the layer "BattleField".
#pragma once

#include "engine/objects/object.h"

class UnitData;

class BattleFieldCameraController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    // Shows this unit instead of the previous one. Without a unit the map looks as usual.
    static void Show(const UnitData* unit);

    void OnLateUpdate() override;  // keeps the zoom of the map's camera

private:
    engine::Ref<engine::Object> m_shown;
};
