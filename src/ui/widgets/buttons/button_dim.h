// A cover that greys a button and answers taps with an error's sound.
#pragma once

#include "engine/objects/object.h"

class ButtonDim : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    static void AddTo(engine::Object* button);
    static void RemoveFrom(engine::Object* button);
    static void Toggle(engine::Object* button, bool add) { add ? AddTo(button) : RemoveFrom(button); }

private:
    void OnClick();
};
