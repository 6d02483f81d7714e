// Keeps effects within screens that are narrower than 16:9.
#pragma once

#include "engine/object.h"

class ParticleResizer : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;
};
