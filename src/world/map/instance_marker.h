// How much time an instance on the world map has left. When it is over, the map closes it.
#pragma once

#include "engine/objects/object.h"

class InstanceMarker : public engine::Component {
public:
    void Show(int instanceId);

private:
    void Tick();

    int m_instance = 0;
};
