// A part of the screen that is left open while the player is shown what to touch. A touch closes it, which
// tells that the step was taken; so does the back key.
#pragma once

#include "engine/objects/object.h"

class Event431Helper : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) {
        type.Operation("OnClick", &Event431Helper::OnClick);
    }

private:
    void OnClick() { object().SetActive(false); }
};
