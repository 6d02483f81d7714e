// Every countdown and every periodic job of the client, on real time: they go on while the game is paused.
//
//     CentralTimer::instance().AddTimer(60, {this, &Heart::Beat});  …  RemoveTimer({this, &Heart::Beat});
//
// A timer is found again by an equal callback, the newest first, and ends quietly with the callback's target.
#pragma once

#include "core/singleton.h"
#include "engine/objects/callback.h"

class CentralTimer : public Singleton<CentralTimer> {
public:
    using Callback = engine::Callback<void()>;
    static constexpr int SEC = 1, MIN = 60, HOUR = 3600;

    // Calls back every `term` seconds, as often as told: without end when negative, never when 0.
    void AddTimer(float term, Callback callback, int repeatCount = -1);
    bool HasTimer(const Callback& callback) { return Find(callback) != nullptr; }
    void RemoveTimer(const Callback& callback);
    void RefreshTimer(float duration, const Callback& callback);  // sets a new period, which begins now
    void HoldTimer(const Callback& callback, bool hold);

    void OnCreated() override;
    void OnUpdate() override;

private:
    struct Timer {
        Callback callback;
        float term;
        float remaining;
        int repeats;
        bool hold = false;
        bool ended = false;  // ended timers leave the list when no tick walks it
    };
    Timer* Find(const Callback& callback);
    void Elapse(std::size_t index, float seconds);

    std::vector<Timer> m_timers;  // in the order of adding
    double m_lastTick = 0;
};
