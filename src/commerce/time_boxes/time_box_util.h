// The rules of time boxes.
#pragma once

#include "core/client_const.h"
#include "core/date_time.h"

struct Season;
struct TimeBoxDecide;

namespace TimeBoxUtil {

const Season* GetSeason();  // none between two
// Items ids of the looks that it brings.
std::vector<int> GetSpecialSkinIdsInSeason();

// The gold for which a box opens that much too early: for each minute that has begun.
constexpr int GetOpenBoxImmediateCost(TimeSpan remainTime) {
    const std::int64_t seconds = std::max<std::int64_t>(0, remainTime.ticks() / TimeSpan::ticksPerSecond);
    return static_cast<int>((seconds + 59) / 60) * ClientConst::TIMEBOX_COST_GOLD_PER_MIN;
}
// … and for which a slot can be bought.
constexpr int GetSlotCost(int slotIndex) {
    return slotIndex < ClientConst::TIMEBOX_RESERVED_SLOT_START_INDEX
               ? ClientConst::TIMEBOX_SLOT_ADD_GOLD_COST
           : slotIndex >= ClientConst::TIMEBOX_RESERVED_ARENA_SLOT_START_INDEX &&
                   slotIndex <= ClientConst::TIMEBOX_RESERVED_ARENA_SLOT_START_INDEX +
                                    ClientConst::TIMEBOX_ARENA_BOX_SLOT_COUNT
               ? ClientConst::TIMEBOX_ARENA_SLOT_ADD_GOLD_COST
               : 0;
}

// What comes in place of a reward that the player has already; an empty one when it comes itself.
TimeBoxDecide GetReplaceItem(int season, const TimeBoxDecide& decide);

}  // namespace TimeBoxUtil
