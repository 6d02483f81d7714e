// How far the occupation of a battle field has come, in its battle. The battle's script raises the flag that
// this follows.
#pragma once

#include "ui/self_registering.h"

class PopupBattleOccupied : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override;
    void OnEnabled() override;  // there at once, however it has changed meanwhile

private:
    void CheckFlag();
    void Show(float share) const;

    int m_toValue = 0;
};
