// Marks where the player's finger is, for films of the screen.
#pragma once

#include "engine/objects/object.h"

class MTouchPointer : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    static bool isOn() { return s_shown != nullptr; }
    static void Show(bool isShown);
    void OnUpdate() override;

private:
    static inline engine::Ref<MTouchPointer> s_shown;
};
