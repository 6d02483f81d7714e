// The rules of time boxes.
#pragma once

#include "core/client_const.h"
#include "core/date_time.h"

struct Season;
struct TimeBoxDecide;

namespace TimeBoxUtil {

const Season* GetSeason();  // none between two seasons
// Items ids of the looks that the season brings.
std::vector<int> GetSpecialSkinIdsInSeason();

// The gold for which a box opens `remainTime` too early: so much for each minute that has begun.
constexpr int GetOpenBoxImmediateCost(TimeSpan remainTime) {
    const std::int64_t seconds = std::max<std::int64_t>(0, remainTime.ticks() / TimeSpan::ticksPerSecond);
    return static_cast<int>((seconds + 59) / 60) * ClientConst::TIMEBOX_COST_GOLD_PER_MIN;
}
// The gold for which a slot can be bought.
constexpr int GetSlotCost(int slotIndex) {
    return slotIndex < ClientConst::TIMEBOX_RESERVED_SLOT_START_INDEX
               ? ClientConst::TIMEBOX_SLOT_ADD_GOLD_COST
           : slotIndex >= ClientConst::TIMEBOX_RESERVED_ARENA_SLOT_START_INDEX &&
                   slotIndex <= ClientConst::TIMEBOX_RESERVED_ARENA_SLOT_START_INDEX +
                                    ClientConst::TIMEBOX_ARENA_BOX_SLOT_COUNT
               ? ClientConst::TIMEBOX_ARENA_SLOT_ADD_GOLD_COST
               : 0;
}

// The reward that takes the place of one that the player has already, or an empty one.
TimeBoxDecide GetReplaceItem(int season, const TimeBoxDecide& decide);

}  // namespace TimeBoxUtil
