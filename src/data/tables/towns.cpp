/*
 * Lists the states that have a cloud, lowest instance levels first.
 */
#include "data/tables/towns.h"

std::vector<const State*> PermanentDataUtil::GetSortedStateList() {
    auto states = Rows<State>().Where([](const State& state) { return state.cloud != 0; });
    std::ranges::sort(states, {}, [](const State* state) {
        // On equal levels the higher id comes first; widening to 64 bits keeps the negation from
        // overflowing.
        return std::tuple(state->instanceMaxLv, state->instanceMinLv, -std::int64_t{state->id});
    });
    return states;
}
