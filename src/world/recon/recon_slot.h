// A tile for a unit in the coming battle. The player's own places show their number, if they have one.
#pragma once

#include "core/enums/sides.h"
#include "core/int_vector2.h"
#include "engine/drawing/texture.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class ReconSlot : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    static ReconSlot* Create(engine::Object& parent, Zorvik::UnitSide side, int number, IntVector2 gridPos);
    void SetTargetFocusing(bool isFocus);  // marks the tile while a unit waits to be put there
    void SetDim();                         // no unit can be put there now
    void Twinkle();                        // a unit can be put there now
    void HideTile();                       // leaves only the number visible
    void ShowNumber(int number, engine::Color tint = {});  // hidden when `number` is below 1

private:
    void Show(Zorvik::UnitSide side, int number);
    void ShowTile(const engine::SpriteFrame& frame);
    engine::Routine ChangeTargetFocus();

    Zorvik::UnitSide m_side{};
    engine::RoutineHandle m_focus;
};
