// A label with the combat power of the stored defence, and the power after the player's changes.
#pragma once

#include "engine/objects/object.h"

class DefenceDeckTotalCombatPower : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnEnabled() override;
    void OnDisabled() override;
    void OnLateUpdate() override;

private:
    void OnChanged() { m_isOld = true; }

    bool m_isOld = true;
};
