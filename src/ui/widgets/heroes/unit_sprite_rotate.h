// A hero's figure that the player turns: by dragging across it, or by buttons.
#pragma once

#include "player/units/unit_look.h"

class HeroFigure;

class UnitSpriteRotate : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);  // templates bind RotateLeft and RotateRight

    void Show(UnitLook look);  // none before; it keeps the way that it faces

    void ChangeUnitAnimation(float diff);  // to the next side, or back

private:
    void OnGrab(bool grabbed);
    void OnDrag();
    void RotateLeft() { ChangeUnitAnimation(-1); }
    void RotateRight() { ChangeUnitAnimation(1); }

    engine::Ref<HeroFigure> m_figure;
    float m_tileSize = 240;
    float m_dragStart = 0;  // in pixels of the screen
};
