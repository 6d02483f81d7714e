// For what shows itself bit by bit, such as a guide: it is done after so many seconds, or once its machine
// has come to a state. Shown anew, it begins again.
#pragma once

#include "engine/objects/object.h"

class UIDirectingLiftTime : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    bool isDirectingDone() const { return m_isDone; }
    engine::Callback<void()> OnDirectionEnd;
    // Neither the object nor anything in which it hangs is still on its way.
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
