// Small motions that stand in templates. Angles are degrees.
#pragma once

#include "engine/objects/tweener.h"

// Turns by an angle each frame, from zero.
class FrameSpin : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnUpdate() override { object().SetLocalRotation(m_rotation += rotationPerFrame); }

    float rotationPerFrame = 0;

private:
    float m_rotation = 0;
};

// Turns by a step every few frames, like a dial that ticks.
class DigitalFrameSpin : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;
    void OnUpdate() override;

    float angleStep = 0;
    int frameStep = 2;

private:
    float m_rotation = 0;
    int m_frames = 0;
};

// Turns by a step for each span of time, beginning at the object's own angle.
class DigitalSpin : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override { m_accumTime = 0; }
    void OnUpdate() override;

    float angleStep = 25;
    float timeStep = 0.1f;  // seconds; 0: the object stands still
    bool ignoreTimeScale = false;

private:
    float m_accumTime = 0;
};

// Starts the tweeners of a whole tree anew whenever it is shown. The one with the shortest delay comes last:
// where several move the same thing, it decides what is seen first.
class UITweenReset : public engine::Component {
public:
    void OnCreated() override;
    void OnEnabled() override;

private:
    std::vector<engine::Ref<engine::Tweener>> m_uiTweeners;
};

// Keeps a camera where its target is.
class ZorvikCaptureVideoCamera : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void Initiate(engine::Object* newTarget) { target = newTarget; }
    void OnUpdate() override {
        if (target) object().SetLocalPosition(target->localPosition());
    }

    engine::Ref<engine::Object> target;
};
