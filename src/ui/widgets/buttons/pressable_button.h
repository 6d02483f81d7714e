// Repeats an action while its button is held, faster and faster.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class PressableButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    engine::Callback<void(int)> OnPressedLogic;  // gets the number of steps to take at once

    bool pressing() const { return m_pressing; }
    void OnPress(bool isPressed);

    void OnUpdate() override;
    void OnDisabled() override { m_pressing = false; }

private:
    bool m_pressing = false;
    double m_firstPressedTime = 0;  // real time
    float m_logicCallElapsedTime = 0;
};
