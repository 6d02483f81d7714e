// Thin lines between the tiles of the battle map, for players who want them.
#pragma once

#include "engine/drawing/drawable.h"

class BattleMapGrid : public engine::Drawable {
public:
    static void Describe(engine::ComponentClass& type) { Drawable::Describe(type); }
    void Draw(engine::Canvas& canvas) override;
};
