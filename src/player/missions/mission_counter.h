// Counts towards a player's missions or achievements that the server doesn't know yet, and notices of
// completed ones that the player hasn't seen.
#pragma once

#include <deque>

#include "core/dictionary.h"
#include "core/enums/missions.h"
#include "core/enums/signs.h"

class MissionCounter {
public:
    struct Counted {
        int value = 0;           // the count since the server's own value
        int requestedValue = 0;  // the part of value that is being sent
    };
    // Counts by the id of the mission or achievement.
    const Dictionary<int, Counted>& counted() const { return m_counted; }
    bool isUpdatableState() const { return !m_counted.empty(); }
    void StoreRequestValues();  // call this when all counts are sent
    // Call this when the server has taken over the counts of these ids.
    void clearUpdateInfo(const std::vector<int>& keys);

    int GetNextNotice();  // removes the next id from the notices; 0 when there is none

    // False in friendly matches between players, which count for nothing.
    static bool IsCounting();

protected:
    // Compares what an event is about (a hero, a map, a cost …) with what a row asks for. Both can be 0, for
    // anything.
    static bool IsAbout(int checkValue, int checkVal, EnumData::CompareSign sign) {
        return (checkValue <= 0 && checkVal <= 0) || EnumData::CheckCompare(checkValue, checkVal, sign);
    }
    // How a condition that both missions and achievements have is compared.
    static EnumData::CompareSign SignOf(EnumData::CommonMissionCheckType checkType);

    int CountedOf(int id) const { return m_counted.Get(id).value; }
    // Adds the amount to the count; with isOverwrite the amount is the new total. `held` is the value that
    // the server knows. Returns false and changes nothing once the limit is reached.
    bool CountUp(int id, int held, int limit, int amount, bool isOverwrite);
    void SetCounted(int id, int value) { m_counted[id].value = value; }

    void AddNotice(int id) { m_notices.push_back(id); }
    // Returns false when there is no notice, or when the player is reading another.
    bool ShowNextNotice();

private:
    Dictionary<int, Counted> m_counted;
    std::deque<int> m_notices;
};
