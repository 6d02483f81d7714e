// An open part of the screen that shows the player what to touch. A touch or the back key hides it, by which
// the script knows that the step was taken.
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
