/*
 * Reads the monthly payment records and finds one by its yyyymm text. The current month follows
 * the server's clock after Util::GetGMTTime.
 */
#include "player/goods/user_cumulative_purchase_amounts.h"

#include "core/game_time.h"
#include "net/server_time.h"
#include "player/user_data.h"

PLAYER_PART(UserCumulativePurchaseAmounts)

void UserCumulativePurchaseAmount::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("yyyymm", yyyymm);
    json.Read("purchase_amount", purchaseAmount);
    json.Read("currency_code", currencyCode);
    if (!json.Find("reward")) return;
    // The list is gathered apart, so a row without an index throws before the held rewards are
    // touched.
    std::vector<int> received;
    for (const json::value& reward : json.Array("reward")) {
        const JsonObject told(reward);
        if (!told.Find("index")) throw JsonError("a reward without \"index\"");
        received.push_back(told.Get("index", 0));
    }
    rewards = std::move(received);
}

UserCumulativePurchaseAmounts::Pointer UserCumulativePurchaseAmounts::GetTargetCPA(
    const std::string& yyyymm) const {
    if (const Pointer& held = First(&UserCumulativePurchaseAmount::yyyymm, yyyymm)) return held;
    // The stand-by record is not added to the collection: callers never get null, but changes to
    // it are not kept.
    const auto none = std::make_shared<UserCumulativePurchaseAmount>();
    none->yyyymm = yyyymm;
    return none;
}
UserCumulativePurchaseAmounts::Pointer UserCumulativePurchaseAmounts::GetCurrentCPA() const {
    return GetTargetCPA(Util::GetGMTTime(ServerTime::Now()));
}
