// What has been counted towards a player's missions or achievements since the server was told last, and which
// of them are complete without the player knowing yet.
#pragma once

#include <deque>

#include "core/dictionary.h"
#include "core/enums/missions.h"
#include "core/enums/signs.h"

class MissionCounter {
public:
    struct Counted {
        int value = 0;           // on top of what the server knows
        int requestedValue = 0;  // so much of it is on its way there
    };
    // By the id of the mission or achievement.
    const Dictionary<int, Counted>& counted() const { return m_counted; }
    bool isUpdatableState() const { return !m_counted.empty(); }
    void StoreRequestValues();                           // when all of it is sent
    void clearUpdateInfo(const std::vector<int>& keys);  // when the server has taken these over

    int GetNextNotice();  // takes the id out; 0 when there is none

    // Friendly matches between players count for nothing.
    static bool IsCounting();

protected:
    // What an event is about (a hero, a map, a cost …) against what a row asks for; both can leave it open.
    static bool IsAbout(int checkValue, int checkVal, EnumData::CompareSign sign) {
        return (checkValue <= 0 && checkVal <= 0) || EnumData::CheckCompare(checkValue, checkVal, sign);
    }
    // How the two are compared, for a condition that missions and achievements both know.
    static EnumData::CompareSign SignOf(EnumData::CommonMissionCheckType checkType);

    int CountedOf(int id) const { return m_counted.Get(id).value; }
    // Adds to what the server knows (`held`), or takes the amount for the new total. Changes nothing and
    // answers false once the limit is reached.
    bool CountUp(int id, int held, int limit, int amount, bool isOverwrite);
    void SetCounted(int id, int value) { m_counted[id].value = value; }

    void AddNotice(int id) { m_notices.push_back(id); }
    // Answers false when there is none, or when the player is reading another.
    bool ShowNextNotice();

private:
    Dictionary<int, Counted> m_counted;
    std::deque<int> m_notices;
};
