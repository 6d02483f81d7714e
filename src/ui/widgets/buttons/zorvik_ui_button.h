// The base of a battle's buttons, which do nothing while a scene is loading.
#pragma once

#include "ui/self_registering.h"

class ZorvikUIButton : public ButtonSelfRegister2UIComponentsBehaviour {
public:
    void OnClick() final;

protected:
    virtual void UpdateButtonState() = 0;
    virtual void OnClickImpl() = 0;
};
