// The boat that carries a unit over water. It turns with the unit, and both bob.
#pragma once

#include "core/enums/sides.h"
#include "engine/objects/object.h"

class ShipDirectionUpdater : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void Turn(Zorvik::UnitDirection direction);

    std::string spritePrefixFormat = "Ship_{0}";  // of the boat's clips

    void OnCreated() override;
    void OnStarted() override;
    void OnEnabled() override;
    void OnDestroyed() override;
};
