/*
 * These methods tell how a treasure box can be paid for and how long it is on sale or locked. They
 * combine the table's row with the player's goods, items and box records, judged at the server's
 * time. The costs lie in parallel arrays, where one index means the same way of opening in each.
 */
#include "commerce/boxes/treasure_box_item_info.h"

#include "core/game_time.h"
#include "data/period.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "player/goods/user_boxes.h"
#include "player/my_user_data.h"

using PopupMode = TreasureBoxItemInfo::PopupMode;

bool TreasureBoxItemInfo::AvailableByGoods(int count, int costIdx) const {
    // A way without a kind of goods is never affordable, whatever its cost says. The cost grows
    // with the count: 10 boxes at 300 need 3000.
    const EnumData::GoodsType type = GetCostGoodsType(costIdx);
    return type != EnumData::GoodsType::None && Util::CanUseGoods(type, count * row->cost[costIdx]);
}
bool TreasureBoxItemInfo::AvailableByToken(int count, int costIdx) const {
    const int itemId = row->needItemId[costIdx];
    return itemId > 0 && Util::GetItemCount(itemId) >= count * row->needItemCount[costIdx];
}
bool TreasureBoxItemInfo::CanBuyGoods() const {
    return std::ranges::any_of(row->cost, [](int cost) { return cost > 0; });
}
bool TreasureBoxItemInfo::CanBuyToken() const {
    return std::ranges::any_of(row->needItemCount, [](int count) { return count > 0; });
}

// The order is free, a token the player has, then goods. The search starts behind the given index,
// so -1 covers all ways. If way 0 costs 500 gold and way 1 a token, a player with 600 gold and no
// token gets way 0, but with a token gets way 1.
TreasureBoxItemInfo::Way TreasureBoxItemInfo::GetMode(int after) const {
    if (AvailableByFree()) return {PopupMode::Free};
    std::vector<int> tokens, goods;
    for (int i = after + 1; i < static_cast<int>(row->openCount.size()); ++i) {
        if (row->needItemId[i] > 0) tokens.push_back(i);
        if (row->goodType[i] != 0) goods.push_back(i);
    }
    const auto affordableToken = std::ranges::find_if(tokens, [&](int i) { return AvailableByToken(1, i); });
    if (affordableToken != tokens.end())
        return {row->goodType[*affordableToken] == 0 ? PopupMode::Token : PopupMode::TokenOrGoods,
                *affordableToken};
    // When nothing is affordable, the first way is still returned, so the caller has a price to
    // show.
    if (goods.empty() && !tokens.empty()) return {PopupMode::Token, tokens.front()};
    const auto affordable = std::ranges::find_if(goods, [&](int i) { return AvailableByGoods(1, i); });
    if (!goods.empty()) return {PopupMode::Goods, affordable == goods.end() ? goods.front() : *affordable};
    return {CanBuyFree() ? PopupMode::Free : PopupMode::None};
}

bool TreasureBoxItemInfo::IsOnCoolTime() const { return Mine().treasureBoxes->IsOnCoolTime(row->recordId()); }
TimeSpan TreasureBoxItemInfo::GetLastCooltime() const {
    if (!IsOnCoolTime()) return {};
    const DateTime unlockDay = Mine().treasureBoxes->GetUnlockDateTime(row->recordId());
    return std::max(TimeSpan(), unlockDay - Util::GetGMTTime(ServerTime::Now()));
}
TimeSpan TreasureBoxItemInfo::GetLastTermtime() const {
    const auto sale = ReadPeriod(row->startDate, row->endDate, Util::GetGMTTime);
    // Zero stands for a sale without an end as well as for one that is over, so it does not tell
    // the two apart.
    if (!sale || row->endDate.empty()) return {};
    return std::max(TimeSpan(), sale->end - Util::GetGMTTime(ServerTime::Now()));
}
bool TreasureBoxItemInfo::IsOnSale() const {
    return PermanentDataUtil::IsOnTreasureBox(Util::GetGMTTime(ServerTime::Now()), row);
}
int TreasureBoxItemInfo::GetMileage() const {
    const auto& box = (*Mine().treasureBoxes)[row->id];
    // A box the player has no record of has no mileage.
    return box ? box->mileage : 0;
}
