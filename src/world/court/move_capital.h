// Moving the capital to the acting town, for silver.
#pragma once

#include "engine/objects/object.h"

class MoveCapital : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

private:
    void SetCapital() { StartRoutine(Move()); }
    engine::Routine Move();
};
