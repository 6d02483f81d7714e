/*
 * Reads the store's records from JSON, writes them back under the same keys and keeps the
 * inventory with one record for each product. An inventory arrives as pairs of an id and a text
 * that is JSON itself, so Inventory::Read parses each record separately and hands it to the
 * record's own Read. Lookups and additions share FindSku, by which the first record of a product
 * wins.
 */
#include "commerce/purchase/store_records.h"

#include "engine/drawing/text.h"
#include "engine/log.h"

namespace ZorvikIAB {

// Clears the record first, so that nothing of an earlier one stays in fields that the object
// lacks.
void SkuDetails::Read(const JsonObject& object) {
    *this = {};
    object.Read("itemType", itemType);
    object.Read("sku", sku);
    object.Read("type", type);
    object.Read("price", price);
    object.Read("title", title);
    object.Read("description", description);
    object.Read("currencyCode", currencyCode);
    object.Read("priceMicros", priceMicros);
    object.Read("priceValue", priceValue);
    object.Read("json", json);
}

void SkuDetails::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("itemType", itemType);
    writer.Write("sku", sku);
    writer.Write("type", type);
    writer.Write("price", price);
    writer.Write("title", title);
    writer.Write("currencyCode", currencyCode);
    writer.Write("description", description);
    writer.Write("priceMicros", priceMicros);
    writer.Write("priceValue", priceValue);
    writer.Write("json", json);
    writer.EndObject();
}

double SkuDetails::GetPriceNumber() const {
    const auto micros = text::Parse<std::uint64_t>(priceMicros);
    if (!micros) return 0;
    // "1990000" gives 1.99. The way over a float's text drops the digits that widening the float
    // directly would show, such as 1.9900000095.
    const float price = static_cast<float>(static_cast<double>(*micros)) / 1'000'000;
    return *text::Parse<double>(text::From(price));
}

// Texts that the object lacks become empty, even if the record had them before. A record that is
// read over another one, as ZorvikIABManager does with the server's reply, therefore has to be
// complete.
void Purchase::Read(const JsonObject& json) {
    itemType = json.Get("itemType", "");
    orderId = json.Get("orderId", "");
    packageName = json.Get("packageName", "");
    sku = json.Get("sku", "");
    json.Read("purchaseTime", purchaseTime);
    json.Read("purchaseState", purchaseState);
    developerPayload = json.Get("developerPayload", "");
    token = json.Get("token", "");
    signature = json.Get("signature", "");
    originalJson = json.Get("originalJson", "");
    receipt = json.Get("receipt", "");
}

void Purchase::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("itemType", itemType);
    writer.Write("orderId", orderId);
    writer.Write("packageName", packageName);
    writer.Write("sku", sku);
    writer.Write("purchaseTime", purchaseTime);
    writer.Write("purchaseState", purchaseState);
    writer.Write("developerPayload", developerPayload);
    writer.Write("token", token);
    writer.Write("signature", signature);
    writer.Write("originalJson", originalJson);
    writer.Write("receipt", receipt);
    writer.EndObject();
}

// Gives a pointer into the vector, const or not as the records are. It no longer holds once the
// vector grows or loses an element.
template <class Records>
static auto FindSku(Records& records, std::string_view sku) {
    const auto found = std::ranges::find(records, sku, &Records::value_type::sku);
    return found == records.end() ? nullptr : &*found;
}
const SkuDetails* Inventory::GetSkuDetails(std::string_view sku) const { return FindSku(skus, sku); }
const Purchase* Inventory::GetPurchase(std::string_view sku) const { return FindSku(purchases, sku); }
void Inventory::AddPurchase(const Purchase& purchase) {
    // A second purchase of the same product isn't kept, even with another orderId.
    if (!GetPurchase(purchase.sku)) purchases.push_back(purchase);
}
void Inventory::RemovePurchase(std::string_view sku) {
    // The sku must not be a view into purchases itself, whose elements move while others are
    // erased.
    std::erase_if(purchases, [&](const Purchase& purchase) { return purchase.sku == sku; });
}

void Inventory::Read(const JsonObject& json) {
    const auto read = [&](const char* key, auto& records) {
        for (const json::value& element : json.Array(key)) {
            // The try is inside the loop, so a broken pair or record costs only itself and the
            // rest is still read.
            try {
                const json::array& pair = element.as_array();
                auto record = typename std::remove_cvref_t<decltype(records)>::value_type();
                record.Read(ParseJson(pair.at(1).as_string()));
                // The id of the pair replaces the one in the record, so lookups go by the pair.
                record.sku = std::string_view(pair.at(0).as_string());
                // Adds to what is there already, and older records win. To read a fresh inventory,
                // empty it first.
                if (!FindSku(records, record.sku)) records.push_back(std::move(record));
            } catch (const std::exception& error) {
                engine::LogWarning(std::string("the store tells a record that can't be read: ") +
                                   error.what());
            }
        }
    };
    read("skuMap", skus);
    read("purchaseMap", purchases);
}

}  // namespace ZorvikIAB
