// Keeps effects within screens that are narrower than 16:9.
#pragma once

#include "engine/objects/object.h"

class ParticleResizer : public engine::Component {
public:
    void OnCreated() override;
};
