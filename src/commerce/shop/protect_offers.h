// Protection that is bought for gold: of several kinds, each of which can be bought again after a pause.
#pragma once

#include <memory>

#include "core/date_time.h"
#include "core/json.h"

struct Protect;

// The times at which the player last bought each kind of protection.
class ProtectPurchasedInfo {
public:
    void Read(const JsonObject& protectReceipt);  // kinds that the receipt doesn't tell keep their date
    DateTime operator[](int protectId) const;     // the largest date for an unknown kind
    void UpdatePurchasedTime(int protectId, DateTime time) { m_purchasedTimes[protectId] = time; }

private:
    std::map<int, DateTime> m_purchasedTimes;
};

struct CashShopProtectInfo {
    const Protect* row = nullptr;
    DateTime purchasedTime = DateTime::MinValue;  // of a kind that was never bought

    CashShopProtectInfo(int protectId, const ProtectPurchasedInfo& purchased);
    bool canPurchaseNow() const;
    TimeSpan repurchaseLeftTime() const;  // below zero once the protection can be bought again
};

namespace PopupBuyProtects {

// Asks the player, buys the protection and notes it in `purchased`.
void Show(const Protect& kind, std::shared_ptr<ProtectPurchasedInfo> purchased);

}  // namespace PopupBuyProtects
