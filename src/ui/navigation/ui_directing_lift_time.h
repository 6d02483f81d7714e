// Tells when an object that shows itself bit by bit, such as a guide, is done: after some seconds, or when
// its machine has come to a state. Showing it again begins anew.
#pragma once

#include "engine/objects/object.h"

class UIDirectingLiftTime : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    bool isDirectingDone() const { return m_isDone; }
    engine::Callback<void()> OnDirectionEnd;
    // Whether neither the object nor any of its parents is still showing itself.
    static bool IsDone(const engine::Object* object);

    void OnEnabled() override;
    void OnUpdate() override;

private:
    bool m_useLifeTime = false;
    float m_lifeTime = 1;  // seconds of real time
    std::string m_endStateName;
    double m_startTime = 0;
    bool m_isDone = false;
};
