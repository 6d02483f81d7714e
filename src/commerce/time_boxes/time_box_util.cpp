/*
 * Finds the season that is running by the server's clock, and looks up in the game data which
 * looks it brings and what a reward already owned turns into.
 */
#include "commerce/time_boxes/time_box_util.h"

#include "data/tables/items.h"
#include "data/tables/seasons.h"
#include "net/server_time.h"
#include "player/goods/user_items.h"
#include "player/goods/user_time_boxes.h"
#include "player/my_user_data.h"

const Season* TimeBoxUtil::GetSeason() { return PermanentDataUtil::GetSeason(ServerTime::Now()); }

std::vector<int> TimeBoxUtil::GetSpecialSkinIdsInSeason() {
    std::vector<int> ids;
    const Season* const season = GetSeason();
    if (!season) return ids;
    for (const int id : season->itemId) {
        // Ids without a row are passed over, as are items whose skinId is 0.
        const Item* const item = Rows<Item>()[id];
        if (item && item->skinId != 0) ids.push_back(id);
    }
    return ids;
}

TimeBoxDecide TimeBoxUtil::GetReplaceItem(int season, const TimeBoxDecide& decide) {
    // An item that the player lacks needs no replacement, hence the empty result.
    if (!Mine().items->HasItemByItemId(decide.itemId)) return {};
    const auto [itemId, amount] = PermanentDataUtil::GetSeasonReplacement(season, decide.itemId);
    return {.itemId = itemId, .itemAmount = amount};
}
