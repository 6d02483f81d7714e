// The player's subscriptions from the cash shop.
#pragma once

#include "core/date_time.h"
#include "core/dictionary.h"
#include "core/enums/shops.h"
#include "core/json.h"
#include "engine/objects/callback.h"

class UserSubScriptions {
public:
    using SubScriptionType = EnumData::SubScriptionType;

    // Takes over the whole list from the reply to "/cashshop/getSubscriptions".
    void Deserialize(const JsonObject& reply);
    engine::Event<> updateCallback;

    bool ActiveSelf(SubScriptionType type) const;
    bool ActiveSelf(int cashShopId) const;
    // The time until a subscription ends; below zero when it is over or there is none.
    TimeSpan RemainTime(SubScriptionType type) const;
    TimeSpan RemainTime(int cashShopId) const;
    int GetCashShopId(SubScriptionType type) const;  // the subscribed product; 0 for none
    // The factor for the rewards of an instance.
    float GetInstanceBonus(EnumData::EventType eventType) const;

private:
    Dictionary<int, DateTime> m_finishTimes;  // CashShops id to the end of the subscription
};
