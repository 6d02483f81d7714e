/*
 * Reads the player's select boxes and derives their limits and costs from the shop tables, and
 * tells by the server's clock whether a treasure box is available.
 */
#include "player/user_boxes.h"

#include "core/game_time.h"
#include "data/permanent_data.h"
#include "data/tables/shops.h"
#include "net/server_time.h"
#include "player/user_data.h"

PLAYER_PART(UserTreasureBoxes)
PLAYER_PART(UserSelectBoxes)

void UserSelectBox::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", userId);
    json.Read("cashshop_id", cashShopId);
    json.Read("selectbox_id", selectBoxId);
    json.Read("purchase_count", purchaseCount);
    json.Read("refresh_count", m_refreshCount);
    json.Read("refresh_last_date", refreshLastDate);
    json.Read("selectbox_status", status);
    // Without the key the known rewards stay; with it they are replaced, not extended.
    if (!json.Find("rewards")) return;
    selectBoxRewards.clear();
    for (const json::value& reward : json.Array("rewards"))
        selectBoxRewards.push_back(RewardInfo::DeserializeItem(reward));
}

const SelectBox* UserSelectBox::selectBoxPd() const {
    return PermanentData::instance().selectBoxes[selectBoxId];
}
const CashShop* UserSelectBox::cashShopPd() const { return PermanentData::instance().cashShops[cashShopId]; }
int UserSelectBox::maxPurchaseCount() const { return cashShopPd() ? cashShopPd()->saleCount : 0; }

int UserSelectBox::refreshCount() const {
    // The stored count is good for the day of the last refresh: 3 refreshes yesterday count as 0
    // today, even before a new reply.
    const DateTime today = Util::GetGMTTime(ServerTime::Now()).date();
    return Util::GetGMTTime(refreshLastDate).date() < today ? 0 : m_refreshCount;
}
// The table lists the costs by refresh, so the length of the list is the limit.
int UserSelectBox::maxRefreshCount() const { return selectBoxPd() ? selectBoxPd()->refreshcost.size() : 0; }
int UserSelectBox::refreshCost() const {
    // -1 means that the box has no table row, since a cost from the table is raised to at least 0.
    return selectBoxPd() ? std::max(0, selectBoxPd()->refreshcost.Nearest(refreshCount())) : -1;
}

// The time of day is dropped: a box due at 18:00 is available from just after midnight of that
// day.
bool UserTreasureBox::IsAvailable() const { return unlockDateTime.date() < ServerTime::Now(); }
