/*
 * Keeps counts on top of the values that the server knows, and a queue of notices. CountUp adds
 * events, StoreRequestValues marks what a request carries, and clearUpdateInfo takes off just the
 * marked part once the server has it. With 5 marked and 2 more counted while the request is under
 * way, the value is 7 and 2 remain.
 */
#include "player/missions/mission_counter.h"

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "social/missions/missions_notice.h"
#include "ui/construction.h"

bool MissionCounter::IsCounting() { return !TheBattle().isMultiplayMode() || runningMatch.isNormalBattle; }

EnumData::CompareSign MissionCounter::SignOf(EnumData::CommonMissionCheckType checkType) {
    using enum EnumData::CommonMissionCheckType;
    switch (checkType) {
        case DEFEAT_COST_OVER:
        case VICTORY_USE_COST_OVER:
            return EnumData::CompareSign::GREATER_THAN_OR_EQUAL_TO;
        case DEFEAT_COST_LOWER:
        case VICTORY_USE_COST_AVERAGE_LOWER:
        case VICTORY_USE_COST_LOWER:
            return EnumData::CompareSign::LESS_THAN_OR_EQUAL_TO;
        default:
            return EnumData::CompareSign::EQUAL;
    }
}

bool MissionCounter::CountUp(int id, int held, int limit, int amount, bool isOverwrite) {
    const int before = CountedOf(id);
    if (held + before >= limit) return false;
    // The stored count is relative to the server's value: with held 3 and a new total of 8 it
    // becomes 5. A result that isn't above the present count changes nothing.
    int value = isOverwrite ? amount - held : before + amount;
    // A count that replaces the total is limited, except for the first one.
    if (isOverwrite && before > 0) value = std::min(value, limit);
    if (value <= before) return false;
    SetCounted(id, value);
    return true;
}

void MissionCounter::StoreRequestValues() {
    for (auto& [id, counted] : m_counted) counted.requestedValue = counted.value;
}
void MissionCounter::clearUpdateInfo(const std::vector<int>& keys) {
    for (const int id : keys) {
        Counted* const counted = m_counted.Find(id);
        if (!counted) continue;
        // std::exchange also clears the mark, so that a second call for the same id takes nothing
        // off.
        counted->value -= std::exchange(counted->requestedValue, 0);
        if (counted->value <= 0) m_counted.Remove(id);
    }
}

int MissionCounter::GetNextNotice() {
    if (m_notices.empty()) return 0;
    const int id = m_notices.front();
    m_notices.pop_front();
    return id;
}
bool MissionCounter::ShowNextNotice() {
    return !m_notices.empty() && Util::GetUIRoot() && MissionsNotice::Begin();
}
