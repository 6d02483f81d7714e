// Cases of passives that change numbers: a unit that has the passive with that value turns a number into
// another.
#pragma once

#include <gtest/gtest.h>

#include "support/sample_battle.h"

struct PassiveCase {
    EnumData::spAction id;
    int value;
    float from, to;
};

// Asks a unit that has the passive, and nothing else, for each case.
template <class Ask>
void ExpectPassives(UnitData& unit, std::initializer_list<PassiveCase> cases, Ask ask) {
    for (const auto& [id, value, from, to] : cases) {
        SampleBattle::Give(unit, id, value);
        EXPECT_FLOAT_EQ(ask(id, from), to) << EnumName(id) << " of " << value;
        unit.userUnit().RemoveSpAction(SpActionBase::Origin::Cheat);
    }
}
