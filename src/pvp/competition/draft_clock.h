// The time for a decision before a match, as a label that counts down. When it is over, the client decides
// for the player.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"
#include "pvp/multiplay/steps.h"

class DraftClock : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    // The clock stops once both players have done what the step asks for.
    void Begin(Multiplay::Step step, float seconds, engine::Callback<void()> onTimeUp);
    void Stop() { m_onTimeUp = nullptr; }
    float secondsLeft() const;
    static int remainingTime();  // whole seconds of the clock that began last; 0 without one

    void OnUpdate() override;

private:
    Multiplay::Step m_step = Multiplay::Step::None;
    double m_end = 0;
    engine::Callback<void()> m_onTimeUp;
    static inline engine::Ref<DraftClock> s_running;
};
