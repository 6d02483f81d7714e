// What is bought for money. Three take part: the game server begins a purchase, checks it and gives the
// goods; the store takes the money and is told in the end that the player has got them. Whatever happens in
// between, the store still holds the purchase at the next start, and it is settled then.
//
//     ZorvikIABManager::instance().StartPurchaseItem(product.m_productId);
#pragma once

#include <deque>
#include <map>
#include <set>

#include "commerce/purchase/store_records.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "player/goods/reward_info.h"

class ZorvikIABManager : public Singleton<ZorvikIABManager> {
public:
    static std::string_view market();  // the store in use

    // Begins anew, up to the list of what the store holds. What was paid before is settled after that.
    engine::Routine Init();
    bool isInitialized() const { return m_isInitialized; }          // purchases can be made
    const std::string& initErrMsg() const { return m_initErrMsg; }  // why not; a key, or empty
    bool isProcessing() const { return m_isProcessing; }            // purchases found at the start

    // "inapp", or "subs" for a subscription of the store. Does nothing while the store isn't ready.
    void StartPurchaseItem(const std::string& itemId, const std::string& itemType = "inapp");
    engine::Event<const ZorvikIAB::Purchase&> purchaseSucceed;  // the money is paid

    const ZorvikIAB::SkuDetails* GetSkuDetails(std::string_view productId) const;
    bool HasSkuDetails() const { return !m_inventory.skus.empty(); }
    // Bought once and for all.
    bool OwnsForEver(std::string_view productId) const;
    // Products that are offered one after the other, with this one among them; none for others.
    const std::vector<std::string>* FindChain(std::string_view productId) const;

    // What some stores want to hear with each purchase.
    static void SetArgument(std::string_view key, std::string_view value);
    static std::string GetArgument(std::string_view key);

private:
    enum class Step { check, verify, deliver, consume, complete, none };
    struct Settlement {
        ZorvikIAB::Purchase purchase;
        Step next;
        std::vector<RewardInfo> rewards = {};
    };

    bool ReadProducts(const JsonObject& packet);
    engine::Routine Buy(std::string itemId, std::string itemType);
    void OnPurchaseSucceed(const std::string& text);
    void OnPurchaseFailed(const std::string& error);

    void Settle(ZorvikIAB::Purchase purchase, Step next);
    engine::Routine SettleAll();
    // Steps of the first that waits. Each answers the next one.
    engine::RoutineOf<Step> Check();
    engine::RoutineOf<Step> Verify();
    engine::RoutineOf<Step> Deliver();
    engine::RoutineOf<Step> Consume();
    engine::Routine Complete();

    bool IsAutoRenewing(const ZorvikIAB::Purchase& purchase) const;

    bool m_isInitialized = false, m_isProcessing = false;
    std::string m_initErrMsg;
    // Whose purchase is on its way; another account's stops nobody.
    std::uint64_t m_buyer = 0;
    std::string m_itemInPurchase;

    ZorvikIAB::Inventory m_inventory;
    std::vector<std::string> m_productIds;
    std::set<std::string, std::less<>> m_nonConsumables, m_autoRenewalSubscriptions;
    std::vector<std::vector<std::string>> m_productRelation;
    std::deque<Settlement> m_settlements;  // one after the other
};
