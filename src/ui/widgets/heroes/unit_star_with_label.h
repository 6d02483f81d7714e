// A star with a number, such as a hero's job level; hidden for 0.
#pragma once

#include "engine/objects/object.h"

class UnitStarWithLabel : public engine::Component {
public:
    void UpdateUI(int count) const;
};
