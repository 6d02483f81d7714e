// Purchases for money. Three sides take part: the game server begins a purchase, checks it and gives the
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
    static std::string_view market();  // the name of the store in use

    // Init begins anew and ends once the store's inventory is read. What was paid before is settled after
    // that.
    engine::Routine Init();
    bool isInitialized() const { return m_isInitialized; }  // purchases can be made
    // why no purchases can be made: a key, or empty
    const std::string& initErrMsg() const { return m_initErrMsg; }
    // purchases of an earlier start are still being settled
    bool isProcessing() const { return m_isProcessing; }

    // `itemType` is "inapp", or "subs" for a subscription. Does nothing while the store isn't ready.
    void StartPurchaseItem(const std::string& itemId, const std::string& itemType = "inapp");
    engine::Event<const ZorvikIAB::Purchase&> purchaseSucceed;  // the player has paid

    const ZorvikIAB::SkuDetails* GetSkuDetails(std::string_view productId) const;
    bool HasSkuDetails() const { return !m_inventory.skus.empty(); }
    // Whether the player owns a product that can be bought only once.
    bool OwnsForEver(std::string_view productId) const;
    // The chain of products, offered one after the other, that holds this one; none for a product outside of
    // chains.
    const std::vector<std::string>* FindChain(std::string_view productId) const;

    // Keeps an argument that some stores want with each purchase.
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
    // Each of these carries out a step of the first settlement, and answers the next step.
    engine::RoutineOf<Step> Check();
    engine::RoutineOf<Step> Verify();
    engine::RoutineOf<Step> Deliver();
    engine::RoutineOf<Step> Consume();
    engine::Routine Complete();

    bool IsAutoRenewing(const ZorvikIAB::Purchase& purchase) const;

    bool m_isInitialized = false, m_isProcessing = false;
    std::string m_initErrMsg;
    // The player whose purchase is on its way. It doesn't stop another account from buying.
    std::uint64_t m_buyer = 0;
    std::string m_itemInPurchase;

    ZorvikIAB::Inventory m_inventory;
    std::vector<std::string> m_productIds;
    std::set<std::string, std::less<>> m_nonConsumables, m_autoRenewalSubscriptions;
    std::vector<std::vector<std::string>> m_productRelation;
    std::deque<Settlement> m_settlements;  // settled one after the other
};
