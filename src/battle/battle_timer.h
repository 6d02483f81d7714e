// The battle's clock on the screen: counts down to a moment of the server's time, rings shortly before, and
// tells when the time is over. In competitions it also shows both players and how much of a turn is left.
#pragma once

#include "core/date_time.h"
#include "engine/objects/callback.h"
#include "ui/self_registering.h"
#include "ui/ui_label_localized.h"

class CompetitionProfile;

class BattleTimer : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static BattleTimer* Shown();  // null in modes without a clock

    // A clock that runs already only gets a new end. A new start (init) forgets alarm and handler, so set
    // them after it. While the opponent is waited for, time stands still.
    void StartTimer(DateTime expireTime, bool init, bool opponentWait = false);
    // For so long, but never for more than ten seconds: the player must be able to retreat.
    void WaitForOpponent(float seconds = std::numeric_limits<float>::max());
    bool competitionOpponentWait() const { return m_opponentWait; }
    void StopTimer();
    // Calls onAlarm all through the second in which alarmSec seconds are left.
    void AddAlarm(int alarmSec, engine::Callback<void(int)> onAlarm);
    engine::Callback<void()> OnTimeOver;

    DateTime expireTime() const;
    int remainSec() const;  // rounded up
    float remainSecFloat() const;
    bool timeOver() const { return m_timeOver; }

    void OnUpdate() override;
    void OnApplicationPause(bool paused) override;
    void OnDestroyed() override;

private:
    void Init();
    void UpdateTime();
    void ShowTime(int seconds);
    void GoOn(float secondsWaited);

    engine::Ref<UILabelLocalized> m_timeLabel;
    engine::Ref<CompetitionProfile> m_profile;
    DateTime m_expireTime = DateTime::MaxValue;
    // Seconds left while the clock doesn't go by the server's time: a replay goes by the frames, and a wait
    // for the opponent stops it.
    float m_ownSec = 0;
    int m_totalSeconds = 0;  // between the last start and the end
    int m_shownSeconds = -1;
    int m_alarmSec = 0;
    engine::Callback<void(int)> m_onAlarm;
    bool m_timeOver = false, m_opponentWait = false;
};
