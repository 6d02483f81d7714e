// What the player has subscribed to in the cash shop.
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
    // Until it ends. Below zero when that is over, or there is none.
    TimeSpan RemainTime(SubScriptionType type) const;
    TimeSpan RemainTime(int cashShopId) const;
    int GetCashShopId(SubScriptionType type) const;  // the product; 0 for none
    // By what the rewards of an instance are multiplied.
    float GetInstanceBonus(EnumData::EventType eventType) const;

private:
    Dictionary<int, DateTime> m_finishTimes;  // by CashShops id
};
