// The mark of what a hero's class is like: its only child that is shown. "purple" is good at everything,
// "red" leads troops, "blue" knows stratagems, "object" is no hero at all.
#pragma once

#include "engine/objects/object.h"

class UserUnit;

class JobStyleUI : public engine::Component {
public:
    void SetUserUnit(const UserUnit& userUnit) const;  // a class that the game data lacks changes nothing
};
