// The battle's clock. No other code may set how fast game time runs while the battle's scene lives.
#pragma once

#include "core/singleton.h"
#include "engine/objects/callback.h"

class TimeController : public SceneSingleton<TimeController> {
public:
    float timeScale() const { return m_timeScale; }
    void SetTimeScale(float scale);
    engine::Event<> OnTimeScaleChanged;

    // Each step makes game time run that much faster, as far as the player's research allows.
    static constexpr int fastestStep = 7;
    static float SpeedOf(int step) { return static_cast<float>(step + 1); }
    int fastStep() const { return m_fastStep; }
    void SetSpeed(int step);                    // a step that isn't allowed becomes the first one
    void ToggleSpeed();                         // goes to the next step, and tells the player
    void UpdateFastBtnClickedCount(int count);  // adds the taps that had to wait for the end of an action

    bool paused() const { return m_paused; }
    void Pause() { SetPaused(true); }
    void Resume() { SetPaused(false); }

    // While the pace is held, time runs as it did when the hold began, whatever is asked for.
    void SetHoldTimeScale(bool hold);

    void OnDestroyed() override;

private:
    void SetPaused(bool paused);

    float m_timeScale = 1;
    int m_fastStep = 0;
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
