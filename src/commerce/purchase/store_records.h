// Records of the device's store about its products and purchases. Its texts go on to the game server as they
// are.
#pragma once

#include <string>
#include <vector>

#include "core/json.h"

namespace ZorvikIAB {

struct SkuDetails {
    std::string itemType;  // "inapp" or "subs"
    std::string sku;       // the product's id at the store
    std::string type;
    std::string price;  // as the store shows it: "₩10,000"
    std::string title, description;
    std::string currencyCode;
    std::string priceMicros;  // in millionths of the currency
    std::string json, priceValue;

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
    // The price with seven digits, 0 when the store doesn't tell it.
    double GetPriceNumber() const;
};

struct Purchase {
    std::string itemType, orderId, packageName, sku;
    std::int64_t purchaseTime = 0;  // milliseconds since 1970
    int purchaseState = 0;          // 0 bought, 1 cancelled, 2 given back
    std::string developerPayload;   // the text that the game server gave out for the purchase
    std::string token, signature, originalJson, receipt;

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

template <class Record>
std::string ToText(const Record& record) {
    JsonWriter writer;
    writer.Write(record);
    return writer.text();
}

// The store's records: one for each product; the first counts.
struct Inventory {
    std::vector<SkuDetails> skus;
    std::vector<Purchase> purchases;  // purchases that were not consumed yet

    // none for a product that the store doesn't know
    const SkuDetails* GetSkuDetails(std::string_view sku) const;
    const Purchase* GetPurchase(std::string_view sku) const;
    void AddPurchase(const Purchase& purchase);
    void RemovePurchase(std::string_view sku);

    // Pairs of a product's id and the text of its record, as the store writes them.
    void Read(const JsonObject& json);
};

}  // namespace ZorvikIAB
