/*
 * Turns its object a little in each update, in proportion to the time passed, so the pace does not
 * depend on the frame rate.
 */
#include "core/looks/effect_rotate.h"

#include "engine/application.h"

void EffectRotate::Describe(engine::ComponentClass& type) { type.Field("speed", &EffectRotate::speed); }
void EffectRotate::OnUpdate() {
    // Only z of speed is used: 90 with a step of 0.1 seconds adds 9.
    object().SetLocalRotation(object().localRotation() +
                              speed.z * engine::Application::instance().time().delta);
}
COMPONENT(EffectRotate)
