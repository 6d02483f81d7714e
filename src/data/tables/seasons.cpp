/*
 * Finds the season running at a given time and what a time box gives in place of an item already
 * owned. Both scan their table in row order and stop at the first match.
 */
#include "data/tables/seasons.h"

#include "core/build.h"
#include "core/enums/items.h"
#include "core/game_time.h"
#include "data/period.h"
#include "data/tables/items.h"

const Season* PermanentDataUtil::GetSeason(DateTime time) {
    const DateTime now = Util::GetGMTTime(time);
    for (const Season& season : Rows<Season>()) {
        if (!Util::OpenedContentByCountryCode(season.country)) continue;
        const auto period = ReadPeriod(season.startDate, season.endDate, Util::GetGMTTime);
        // The end is exclusive, so a season starting at that very moment takes over without
        // overlap.
        if (period && period->start <= now && now < period->end) return &season;
    }
    return nullptr;
}

std::pair<int, int> PermanentDataUtil::GetSeasonReplacement(int seasonId, int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    if (!item) return {};
    for (const SeasonReward& row : Rows<SeasonReward>()) {
        if (row.seasonId != seasonId || row.slot != item->slot || row.treasureType != item->tresureType ||
            row.itemtier != item->tier)
            continue;
        const Item* const replacement = Rows<Item>()[row.replaceitemId];
        // The first matching row decides: without its item, later rows aren't tried.
        if (!replacement) return {};
        const bool isTicket = replacement->itemType == ToInt(EnumData::ItemType::TICKET_RAND_TIER_ITEM);
        // A ticket of this type is given once, whatever the row's count.
        return {replacement->id, isTicket ? 1 : row.replaceitemCount};
    }
    return {};
}
