// Spins its object: a template tells how fast.
#pragma once

#include "engine/objects/object.h"

class EffectRotate : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnUpdate() override;

    engine::Vec3 speed;  // degrees a second; the scene is flat, so that only the last one shows
};
