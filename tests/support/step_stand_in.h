// A StepStandIn makes a step of a flow do something else than what its feature has filled in, while it lives.
#pragma once

#include "core/steps.h"

template <class Step>
class StepStandIn {
public:
    template <class Call>
    StepStandIn(Step step, Call call) : m_step(step), m_before(Steps<Step>::At(step)) {
        Steps<Step>::Fill(step, call);
    }
    ~StepStandIn() { Steps<Step>::At(m_step) = m_before; }
    StepStandIn(const StepStandIn&) = delete;

private:
    Step m_step;
    typename Steps<Step>::Work m_before;
};
