/*
 * Runs small motions: turning objects by frames or by time, and replaying tweeners. The two
 * stepping spinners gather frames or time in a private counter that enabling sets back to zero.
 * The tweener list is collected and sorted once at creation, then replayed in that order at each
 * enabling.
 */
#include "core/looks/spinners.h"

#include "engine/application.h"

using engine::ComponentClass;

void FrameSpin::Describe(ComponentClass& type) {
    type.Field("rotationPerFrame", &FrameSpin::rotationPerFrame);
}
COMPONENT(FrameSpin)

void DigitalFrameSpin::Describe(ComponentClass& type) {
    type.Field("angleStep", &DigitalFrameSpin::angleStep);
    type.Field("frameStep", &DigitalFrameSpin::frameStep);
}
COMPONENT(DigitalFrameSpin)

void DigitalFrameSpin::OnEnabled() {
    m_rotation = 0;
    m_frames = 0;
}

void DigitalFrameSpin::OnUpdate() {
    // With frameStep 2 the angle grows on every second update; 1 or less makes it grow on each.
    if (++m_frames >= frameStep) {
        m_rotation += angleStep;
        m_frames = 0;
    }
    object().SetLocalRotation(m_rotation);
}

void DigitalSpin::Describe(ComponentClass& type) {
    type.Field("angleStep", &DigitalSpin::angleStep);
    type.Field("timeStep", &DigitalSpin::timeStep);
    type.Field("ignoreTimeScale", &DigitalSpin::ignoreTimeScale);
}
COMPONENT(DigitalSpin)

void DigitalSpin::OnUpdate() {
    if (timeStep <= 0) return;
    const engine::Time& time = engine::Application::instance().time();
    m_accumTime += ignoreTimeScale ? time.unscaledDelta : time.delta;
    // With timeStep 0.1 and 0.25 gathered, ceil(2.5) - 1 gives 2 steps and 0.05 is kept, so a slow
    // frame loses no turning.
    const float steps = std::ceil(m_accumTime / timeStep) - 1;  // an exact span has not passed yet
    if (steps <= 0) return;
    m_accumTime -= steps * timeStep;
    object().SetLocalRotation(object().localRotation() + steps * angleStep);
}

COMPONENT(UITweenReset)

void UITweenReset::OnCreated() {
    for (engine::Tweener* tweener : object().GetAllInChildren<engine::Tweener>(true))
        m_uiTweeners.push_back(tweener);
    // Stable, so tweeners with equal delays keep the order of the tree.
    std::ranges::stable_sort(m_uiTweeners, std::greater(),
                             [](const auto& tweener) { return tweener->delay; });
}

void UITweenReset::OnEnabled() {
    for (const auto& tweener : m_uiTweeners) {
        if (!tweener) continue;
        tweener->PlayForward();
        tweener->ResetToBeginning();
    }
}

void ZorvikCaptureVideoCamera::Describe(ComponentClass& type) {
    type.Field("target", &ZorvikCaptureVideoCamera::target);
}
COMPONENT(ZorvikCaptureVideoCamera)
