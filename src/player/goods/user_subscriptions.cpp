/*
 * Holds the end time of each subscription by product id, replaced as a whole with each successful
 * reply. Every question about a subscription comes down to the time left by the server's clock, so
 * one that runs out turns inactive without a new reply. Questions by type go through the CashShop
 * table to find the product.
 */
#include "player/goods/user_subscriptions.h"

#include "data/tables/shops.h"
#include "net/server_time.h"
#include "player/user_data.h"

PLAYER_PART(UserSubScriptions)

namespace {
// Being negative, this fails the test in ActiveSelf just as a subscription that is over does.
const TimeSpan noSubscription = -TimeSpan::FromSeconds(3661);
}

void UserSubScriptions::Deserialize(const JsonObject& reply) {
    const JsonObject packet = reply.Object("packet");
    // Leaving before the Clear keeps the former list when a request fails.
    if (!reply.Get("success", false) || !packet.Find("subscriptions")) return;
    m_finishTimes.Clear();
    for (const json::value& element : packet.Array("subscriptions")) {
        const JsonObject json(element);
        m_finishTimes[json.Get("pdID", 0)] = json.Get("subsFinishTime", DateTime::MinValue);
    }
    updateCallback.Raise();
}

bool UserSubScriptions::ActiveSelf(SubScriptionType type) const {
    // Several products can share a type, so each is tried; GetCashShopId may stop at one that is
    // over.
    return std::ranges::any_of(Rows<CashShop>(), [&](const CashShop& product) {
        return product.type == ToInt(type) && ActiveSelf(product.id);
    });
}
bool UserSubScriptions::ActiveSelf(int cashShopId) const { return RemainTime(cashShopId) >= TimeSpan(); }

TimeSpan UserSubScriptions::RemainTime(SubScriptionType type) const {
    return RemainTime(GetCashShopId(type));
}
TimeSpan UserSubScriptions::RemainTime(int cashShopId) const {
    const DateTime* const finishTime = m_finishTimes.Find(cashShopId);
    return finishTime ? *finishTime - ServerTime::Now() : noSubscription;
}

int UserSubScriptions::GetCashShopId(SubScriptionType type) const {
    for (const auto& [cashShopId, finishTime] : m_finishTimes) {
        const CashShop* const product = Rows<CashShop>()[cashShopId];
        if (product && product->type == ToInt(type)) return cashShopId;
    }
    return 0;
}

float UserSubScriptions::GetInstanceBonus(EnumData::EventType eventType) const {
    using enum EnumData::EventType;
    return (eventType == Normal || eventType == Special) && ActiveSelf(SubScriptionType::Instance_31) ? 2 : 1;
}
