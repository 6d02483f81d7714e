/*
 * Keeps the season passes merged from the player's data and, apart from them, the shop's offer
 * from another reply. The month by the server's clock, as text such as "202405", ties them
 * together: it selects the current pass, leads from there to the table row, and marks the month of
 * a purchase.
 */
#include "player/goods/user_season_passes.h"

#include "core/build.h"
#include "core/game_time.h"
#include "data/tables/seasons.h"
#include "net/server_time.h"
#include "player/user_data.h"

PLAYER_PART(UserSeasonPasses)

void UserSeasonPasses::Deserialize(const JsonObject& myData) {
    if (!myData.Find("userSeasonPasses")) return;
    Merge(myData);
    deserializeCallback.Raise();  // raised also when no pass has changed
}

std::string UserSeasonPasses::GetCurrentYYYYMM() {
    return Util::GetGMTTime(ServerTime::Now()).ToString("yyyyMM");
}

int UserSeasonPasses::GetCurrentLevel() const {
    const Pointer& pass = GetCurrentSeasonPass();
    const SeasonPass* const row = pass ? GetSeasonPassPd(pass->yyyymm) : nullptr;
    // With 250 exp, a maxExp of 100 and a maxLevel of 30 the level is 2. The test of maxExp
    // prevents a division by zero.
    return row && row->maxExp > 0 ? std::min(pass->exp / row->maxExp, row->maxLevel) : 0;
}

const SeasonPass* UserSeasonPasses::GetSeasonPassPd(const std::string& yyyymm) {
    const auto month = DateTime::ParseExact(yyyymm, "yyyyMM");
    const auto isOfMonth = [&](const SeasonPass& row) {
        return Util::OpenedContentByCountryCode(row.country) && DateTime::Parse(row.startDate) == month;
    };
    return month ? Rows<SeasonPass>().First(isOfMonth) : nullptr;
}

void UserSeasonPasses::DeserializeCashshopInfo(const JsonObject& packet) {
    const auto read = [&](const char* key, std::optional<CashShopItemInfo>& product) {
        // An offer missing from the packet keeps its former value.
        if (packet.Find(key)) (product ? *product : product.emplace()).Read(packet.Object(key));
    };
    read("cashshopItemInfo", cashshopItemInfo);
    read("cashshopDcItemInfo", discountedCashshopItemInfo);
    // Unlike the offers, a missing flag clears the purchase.
    m_purchasedMonth = packet.Get("cashshopItemPurchased", false) ? GetCurrentYYYYMM() : "";
    purchaseLastDay = packet.Get("purchaseLastDay", 1);
    deserializeCashShopInfoCallback.Raise();
}
