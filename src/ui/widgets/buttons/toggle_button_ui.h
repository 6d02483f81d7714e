// An on/off switch. Its child "on" is shown while it is on, "off" while it is off.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class ToggleButtonUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    bool isOn() const { return m_isOn; }
    void SetIsOn(bool isOn);
    engine::Callback<void(bool)> OnClickHandler;  // gets the new state after a tap

private:
    void OnClick();

    bool m_isOn = true;
};
