// The pause screen of battles.
#pragma once

#include "engine/object.h"

class PopupGamePause : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show();
    void Close();
};
