// The mark for the style of a hero's class. Only one of its children is shown: "purple" is good at
// everything, "red" leads troops, "blue" knows stratagems, "object" is no hero at all.
#pragma once

#include "engine/objects/object.h"

class UserUnit;

class JobStyleUI : public engine::Component {
public:
    // a class that is missing in the game data changes nothing
    void SetUserUnit(const UserUnit& userUnit) const;
};
