// A hero's figure that the player can turn, by dragging across it or with buttons.
#pragma once

#include "player/units/unit_look.h"

class HeroFigure;

class UnitSpriteRotate : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);  // templates bind RotateLeft and RotateRight

    void Show(UnitLook look);  // creates the figure; a new look keeps its direction

    void ChangeUnitAnimation(float diff);  // turns to the next side; a negative diff turns back

private:
    void OnGrab(bool grabbed);
    void OnDrag();
    void RotateLeft() { ChangeUnitAnimation(-1); }
    void RotateRight() { ChangeUnitAnimation(1); }

    engine::Ref<HeroFigure> m_figure;
    float m_tileSize = 240;
    float m_dragStart = 0;  // in pixels of the screen
};
