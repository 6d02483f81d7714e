// A flow that touches many features in a fixed order lists its steps in an enumeration; each feature fills
// its own, once, in one of its sources:
//
//     static const bool closesPause = Steps<SceneStep>::Fill(SceneStep::closeGamePause, [] { … });
//
// A step that nobody has filled does nothing.
#pragma once

#include "engine/log.h"

template <class Step>
class Steps {
public:
    // Work that goes on for some frames answers how much is left, and is called again until that is 0.
    template <class Call>
    requires std::is_empty_v<Call>  // a lambda without captures
    static bool Fill(Step step, Call) {
        At(step) = [] {
            if constexpr (std::is_void_v<std::invoke_result_t<Call>>) {
                Call()();
                return 0;
            } else {
                return Call()();
            }
        };
        return true;
    }
    static int Run(Step step) {
        int left = 0;
        if (At(step)) engine::Guard("step", [&] { left = At(step)(); });
        return left;
    }
    static void Run(Step first, Step last) {
        for (int step = static_cast<int>(first); step <= static_cast<int>(last); ++step) Run(Step{step});
    }

    using Work = int (*)();
    static Work& At(Step step) {
        static Work all[static_cast<std::size_t>(Step::count)];
        return all[static_cast<std::size_t>(step)];
    }
};
