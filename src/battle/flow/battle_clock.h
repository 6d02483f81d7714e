// The time that a battle, or a unit's turn in a match, may take, and what happens when it is over. A
// BattleTimer counts it down on the screen; without one there is no hurry.
#pragma once

#include <map>

#include "core/date_time.h"
#include "core/singleton.h"

class BattleClock : public SceneSingleton<BattleClock> {
public:
    void SetBattleTimer(bool opponentWait);  // does nothing in modes that have no clock
    void StopTimer();
    // The opponent's client tells when a unit turn of a match ends.
    void SetExpireTime(int unitTurnIdx, DateTime expireTime);
    void AddUnitTurnTime(int seconds, int alarmSeconds);

private:
    struct Deadline {
        DateTime expireTime = DateTime::MaxValue;
        int alarmSeconds = 0;
    };
    Deadline GetDeadline() const;
    DateTime GetExpireTimeOfUnitTurn() const;
    void StartTimer(Deadline deadline, bool init, bool opponentWait);
    void OnAlarm(int secondsLeft);
    void OnTimeOver();
    engine::Routine EndByTime();

    bool m_isTimeShort = false;
    std::map<int, DateTime> m_expireTimes;  // when unit turns to come will end, by their number
};
