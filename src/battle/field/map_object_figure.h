// The figure of a map object. The rules tell the figure what they have changed and never wait for it; a
// battle that nobody watches has no figures.
#pragma once

#include "engine/objects/object.h"

struct MapObjectStatus;

class MapObjectFigure : public engine::Component {
public:
    // Shows a state once the clips of those before are over.
    virtual void Enqueue(const MapObjectStatus& status) = 0;
    virtual void OnActiveChanged() = 0;  // the object came, or is gone
    virtual void OnOwnerChanged() = 0;
    virtual void OnUnitSizeChanged() = 0;
};
