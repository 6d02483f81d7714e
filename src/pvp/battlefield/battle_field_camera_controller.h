// A second camera over the map's own, which darkens the map and shows above it whom the player is putting
// somewhere: what lies on the layer "BattleField". Stands on an object in the main camera's.
#pragma once

#include "engine/objects/object.h"

class UnitData;

class BattleFieldCameraController : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    // In place of the one before; nobody: the map is seen as always.
    static void Show(const UnitData* unit);

    void OnLateUpdate() override;  // sees what the map's camera sees

private:
    engine::Ref<engine::Object> m_shown;
};
