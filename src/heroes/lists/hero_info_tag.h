// A row of small marks for a hero's special properties; marks that don't apply are hidden.
#pragma once

#include "engine/objects/object.h"

class HeroInfoTag : public engine::Component {
public:
    void SetUnitId(int unitId) const;  // an unknown id hides the whole row
};
