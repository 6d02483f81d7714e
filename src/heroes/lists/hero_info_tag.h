// What is special about a hero, as a row of small marks: shown are those that apply.
#pragma once

#include "engine/objects/object.h"

class HeroInfoTag : public engine::Component {
public:
    void SetUnitId(int unitId) const;  // an id that the game data lacks hides the row
};
