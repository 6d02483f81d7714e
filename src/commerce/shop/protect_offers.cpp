#include "commerce/shop/protect_offers.h"

#include "data/permanent_data.h"
#include "data/tables/towns.h"
#include "net/server_time.h"

void ProtectPurchasedInfo::Read(const JsonObject& protectReceipt) {
    for (const Protect& row : PermanentData::instance().protects)
        protectReceipt.Read(std::to_string(row.id), m_purchasedTimes[row.id]);
}
DateTime ProtectPurchasedInfo::operator[](int protectId) const {
    const auto found = m_purchasedTimes.find(protectId);
    return found == m_purchasedTimes.end() ? DateTime::MaxValue : found->second;
}

CashShopProtectInfo::CashShopProtectInfo(int protectId, const ProtectPurchasedInfo& purchased)
    : row(PermanentData::instance().protects[protectId]), purchasedTime(purchased[protectId]) {}

TimeSpan CashShopProtectInfo::repurchaseLeftTime() const {
    return purchasedTime - ServerTime::Now() + TimeSpan::FromHours(row ? row->coolTime : 0);
}
bool CashShopProtectInfo::canPurchaseNow() const { return row && repurchaseLeftTime() < TimeSpan(); }
