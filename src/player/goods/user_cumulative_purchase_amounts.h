// The player's payments of each month, and the rewards for it that were already received.
#pragma once

#include "player/records.h"

struct UserCumulativePurchaseAmount {
    std::uint64_t srl = 0;
    std::string yyyymm;
    int purchaseAmount = 0;
    std::string currencyCode;
    std::vector<int> rewards;  // places of received rewards in the month's event

    void Read(const JsonObject& json);
    bool PurchaseRewardReceived(int index) const { return std::ranges::count(rewards, index) > 0; }
};

class UserCumulativePurchaseAmounts : public Records<UserCumulativePurchaseAmount> {
public:
    UserCumulativePurchaseAmounts() : Records("userCumulativePurchaseAmounts") {}

    // A month without a record counts as nothing paid.
    Pointer GetTargetCPA(const std::string& yyyymm) const;
    Pointer GetTargetCPA(DateTime date) const { return GetTargetCPA(date.ToString("yyyyMM")); }
    Pointer GetCurrentCPA() const;
};
