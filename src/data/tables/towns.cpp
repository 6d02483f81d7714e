#include "data/tables/towns.h"

#include "data/permanent_data.h"

std::vector<const State*> PermanentDataUtil::GetSortedStateList() {
    auto states = Tables().states.Where([](const State& state) { return state.cloud != 0; });
    std::ranges::sort(states, {}, [](const State* state) {
        return std::tuple(state->instanceMaxLv, state->instanceMinLv, -std::int64_t{state->id});
    });
    return states;
}
