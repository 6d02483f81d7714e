// Controls the first scene: the client opens with it, and every restart comes back to it.
#pragma once

#include "engine/object.h"

class Entrance : public engine::Component {
public:
    void OnCreated() override;
    void OnStarted() override;
};
