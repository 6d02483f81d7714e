// Taxes that come in by themselves, for players of a high VIP rank who have switched it on: when the world
// map is first reached, and with a higher rank again and again.
#pragma once

#include "core/singleton.h"

class Periodic : public Singleton<Periodic> {
public:
    void StartVipHarvest();  // call it when the player has reached the world map, or has switched it on

private:
    static bool CanHarvest();
    void OnMinute();
    engine::Routine _VipHarvest();

    bool m_hasHarvested = false, m_isRepeating = false;
    double m_lastCheckTime = 0;  // in seconds since the application's start
};
