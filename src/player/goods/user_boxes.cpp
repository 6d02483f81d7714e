/*
 * Reads select boxes and tells what the player can still do with them, and when treasure boxes
 * open. Days are compared after Util::GetGMTTime, against the server's clock.
 * GetTreasureBoxRemainTime looks only at boxes that GetTreasureBoxesAsCoolTime finds fit for the
 * player's level, VIP level and country.
 */
#include "player/goods/user_boxes.h"

#include "core/build.h"
#include "core/game_time.h"
#include "data/tables/shops.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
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
    // A reply without rewards leaves the held ones alone; one with rewards replaces them all.
    if (!json.Find("rewards")) return;
    selectBoxRewards.clear();
    for (const json::value& reward : json.Array("rewards"))
        selectBoxRewards.push_back(RewardInfo::DeserializeItem(reward));
}

const SelectBox* UserSelectBox::selectBoxPd() const { return Rows<SelectBox>()[selectBoxId]; }
const CashShop* UserSelectBox::cashShopPd() const { return Rows<CashShop>()[cashShopId]; }
int UserSelectBox::maxPurchaseCount() const { return cashShopPd() ? cashShopPd()->saleCount : 0; }

int UserSelectBox::refreshCount() const {
    const DateTime today = Util::GetGMTTime(ServerTime::Now()).date();
    // The stored count belongs to the day of refreshLastDate. Once that day is past it reads as 0,
    // while the field itself stays unchanged.
    return Util::GetGMTTime(refreshLastDate).date() < today ? 0 : m_refreshCount;
}
int UserSelectBox::maxRefreshCount() const { return selectBoxPd() ? selectBoxPd()->refreshcost.size() : 0; }
int UserSelectBox::refreshCost() const {
    // Prices are kept at 0 or above, so that -1 can only mean an unknown box.
    return selectBoxPd() ? std::max(0, selectBoxPd()->refreshcost.Nearest(refreshCount())) : -1;
}

bool UserTreasureBox::IsAvailable() const {
    // Only the unlock time is cut to its day: a box due at 18:00 opens right after that day's
    // midnight.
    return Util::GetGMTTime(unlockDateTime).date() < Util::GetGMTTime(ServerTime::Now());
}

std::vector<int> Util::GetTreasureBoxesAsCoolTime() {
    const UserInfo& player = *Mine().info;
    std::vector<int> ids;
    for (const BoxShop& box : Rows<BoxShop>())
        if (box.coolTime >= 1 && box.needLordRank <= player.level() &&
            box.needVipLevel <= player.vipLevel() && box.IsForVip(player.vipLevel()) &&
            OpenedContentByCountryCode(box.country))
            ids.push_back(box.recordId());
    return ids;
}
DateTime Util::GetTreasureBoxRemainTime() {
    DateTime next = DateTime::MinValue;
    for (const int id : GetTreasureBoxesAsCoolTime()) {
        const auto& box = (*Mine().treasureBoxes)[id];
        if (!box) continue;
        if (box->IsAvailable()) return DateTime::MinValue;
        const DateTime time = box->unlockDateTime;
        // MinValue means that no time was found yet. It needs its own test, as no later time would
        // be less than it.
        if (time > ServerTime::Now() && (next == DateTime::MinValue || time < next)) next = time;
    }
    return next;
}
