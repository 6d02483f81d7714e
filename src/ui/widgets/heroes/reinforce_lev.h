// Shows how often a hero was reinforced, as a grade: "一" for not at all, up to "十二".
#pragma once

#include "engine/objects/object.h"

class ReinforceLev : public engine::Component {
public:
    void UpdateUI(int reinforceLev) const;
    static std::string_view GetReinforceLev(int lev);
};
