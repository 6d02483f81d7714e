// The gauge of a battle field's occupation, in its battle. It follows a save flag that the battle's script
// raises.
#pragma once

#include "ui/self_registering.h"

class PopupBattleOccupied : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
    void OnEnabled() override;  // shows the latest value without an animation

private:
    void CheckFlag();
    void Show(float share) const;

    int m_toValue = 0;
};
