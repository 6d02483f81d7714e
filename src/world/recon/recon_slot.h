// A tile on which somebody will stand in the coming battle. The player's own places bear their number.
#pragma once

#include "core/enums/sides.h"
#include "core/int_vector2.h"
#include "engine/object.h"

class ReconSlot : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    static ReconSlot* Create(engine::Object& parent, Zorvik::UnitSide side, int number, IntVector2 gridPos);

private:
    void Show(Zorvik::UnitSide side, int number);
};
