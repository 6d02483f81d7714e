// The marker of an instance shows how much time is left. When the time is over, the map closes the instance.
#pragma once

#include "engine/objects/object.h"

class InstanceMarker : public engine::Component {
public:
    void Show(int instanceId);

private:
    void Tick();

    int m_instance = 0;
};
