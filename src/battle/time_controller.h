// The battle's clock: the only one who sets how fast game time runs while its scene lives.
#pragma once

#include "core/singleton.h"

class TimeController : public SceneSingleton<TimeController> {
public:
    float timeScale() const { return m_timeScale; }
    void SetTimeScale(float scale);

    bool paused() const { return m_paused; }
    void Pause() { SetPaused(true); }
    void Resume() { SetPaused(false); }

    // While held, time runs as it did when the hold began, whatever is asked for.
    bool holdTimeScale() const { return m_held.has_value(); }
    void SetHoldTimeScale(bool hold);

    void OnDestroyed() override;

private:
    void SetPaused(bool paused);

    float m_timeScale = 1;
    bool m_paused = false;
    std::optional<float> m_held;
};

// Gives the battle its pace back when the screen that changed it goes.
class RecoverTimeScale : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) {
        type.Field("timeScale", &RecoverTimeScale::timeScale);
    }
    void OnDisabled() override;

    float timeScale = 1;
};
