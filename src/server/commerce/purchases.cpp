// Purchases for money on the local game server. A purchase is known by the store's order: it is checked once
// and given once, however often the client asks, and stays in the player's "_orders".
#include "data/tables/shops.h"
#include "server/commerce/shops.h"

using EnumData::SubScriptionType;

namespace {

constexpr std::string_view application = "com.vornel.zorvik.";

int ProductOf(std::string_view productId) {
    return productId.starts_with(application)
               ? text::Parse<int>(productId.substr(application.size())).value_or(0)
               : 0;
}

// A refused purchase is a good reply whose "billingError" tells why.
bool Refuse(Call& call, const char* errorType) {
    call.packet["billingError"] = {{"errorType", errorType}};
    return true;
}

void GetProductIds(Call& call) {
    json::array ids, relations;
    for (const CashShop& product : Rows<CashShop>()) {
        ids.emplace_back(ProductId(product.id));
        if (product.is1st == 0 || product.nextId == 0) continue;
        json::array chain;
        for (const CashShop* next = &product; next && chain.size() < 20;
             next = Rows<CashShop>()[next->nextId])
            chain.emplace_back(ProductId(next->id));
        relations.push_back(std::move(chain));
    }
    call.packet["productIds"] = std::move(ids);
    call.packet["productRelations"] = std::move(relations);
    call.packet["nonConsumables"] = json::array();
    call.packet["autoRenewalSubscriptions"] = json::array();
}

void StartPurchase(Call& call) {
    const std::string itemId = call.arguments.Get("itemId", "");
    call.packet["itemId"] = itemId;
    call.packet["itemType"] = call.arguments.Get("itemType", "");
    const CashShop* const product = Rows<CashShop>()[ProductOf(itemId)];
    Require(product, "no such product");
    if (!CanBuy(call, *product)) {
        Refuse(call, "cannot buy more");
        return;
    }
    json::object& promise = call.player["_promises"].Add({{"product", product->id}});
    call.packet["developerPayload"] =
        std::to_string(call.player.uid) + ":" + std::to_string(NumberOf(promise, "srl"));
}

// The store's order with what the server knows of it; `known` is none for an order that is new or another
// player's.
struct Order {
    JsonObject purchase() const { return text; }
    json::value text;
    const CashShop* product = nullptr;
    const json::object* known = nullptr;
};
Order OrderOf(Call& call) {
    Order order{.text = call.arguments.Nested("purchaseMap")};
    const std::string id = NameIn(order.purchase(), "orderId");
    order.product = Rows<CashShop>()[ProductOf(order.purchase().Get("sku", ""))];
    Require(order.product, "no such purchase");
    for (const auto& [srl, known] : call.player["_orders"])
        if (JsonObject(known).Get("order_id", "") == id) order.known = &known;
    Require(!order.known || NumberOf(*order.known, "product") == order.product->id, "another product");
    return order;
}
// The promise that this player was given for the order: each promise holds for one order. 0 for no promise.
ServerRecords::Key PromiseFor(Call& call, const Order& order) {
    const std::string payload = order.purchase().Get("developerPayload", "");
    const std::size_t colon = payload.find(':');
    if (colon == payload.npos || payload.substr(0, colon) != std::to_string(call.player.uid)) return 0;
    const auto srl = text::Parse<ServerRecords::Key>(payload.substr(colon + 1)).value_or(0);
    const json::object* const promise = call.player["_promises"].Find(srl);
    return promise && NumberOf(*promise, "product") == order.product->id ? srl : 0;
}
bool IsProvided(const Order& order) { return order.known && NumberOf(*order.known, "provided") == 1; }

void PurchaseProduct(Call& call) {
    const Order order = OrderOf(call);
    if (IsProvided(order)) {
        Refuse(call, "ALREADY_PROVIDED");
    } else if (!order.known) {
        const ServerRecords::Key promise = PromiseFor(call, order);
        if (promise == 0) {
            Refuse(call, "INVALID_PAYLOAD");
            return;
        }
        call.player["_promises"].Remove(promise);
        call.packet["firstPurchase"] = call.player["_orders"].size() == 0;
        call.player["_orders"].Add({{"order_id", order.purchase().Get("orderId", "")},
                                    {"product", order.product->id},
                                    {"provided", 0}});
    }
}

void ConsumePurchase(Call& call) {
    const Order order = OrderOf(call);
    if (IsProvided(order)) {
        Refuse(call, "ALREADY_PROVIDED");
    } else if (!order.known) {
        Refuse(call, "NOT_VERIFIED");
    } else {
        ServerRecords& orders = call.player["_orders"];
        orders.Change(orders.KeyOf(*order.known))["provided"] = 1;
        json::object given;
        GiveProduct(call, *order.product, given);
        call.reply["providedItems"] = std::move(given);
    }
}

void CheckQueriedPurchase(Call& call) {
    const Order order = OrderOf(call);
    if (IsProvided(order))
        Refuse(call, "ALREADY_PROVIDED");
    else
        call.packet["state"] = order.known ? "purchased" : PromiseFor(call, order) ? "pending" : "unknown";
}

const Serves purchases({{"/iab/getProductIds", GetProductIds},
                        {"/iab/startPurchase/", StartPurchase},
                        {"/iab/purchaseProduct/", PurchaseProduct},
                        {"/iab/consumePurchase", ConsumePurchase},
                        {"/iab/checkQueriedPurchase", CheckQueriedPurchase}});

}  // namespace

std::string ProductId(int cashShopId) { return std::string(application) + std::to_string(cashShopId); }
