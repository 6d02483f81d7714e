/*
 * Buys and lists goods of the web store through requests to the game server, and turns what comes
 * back into the ZorvikIAB records that the other store's code uses. The token and membership
 * number are read from ZorvikIABManager's arguments at the time of each request. PurchaseProduct
 * begins a transaction, shows its page in the browser and waits until the page reports an address,
 * from which ReadResult takes the outcome. Errors travel as text in the Answer, mostly as
 * "ErrorCode: " and a number.
 */
#include "commerce/purchase/arena_store.h"

#include "commerce/purchase/zorvik_iab_manager.h"
#include "engine/drawing/text.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "ui/popups/dwarf_browser.h"

using ZorvikIAB::Purchase;

namespace ArenaStore {

static std::string Token() { return ZorvikIABManager::GetArgument("arenaToken"); }
static int MembershipNo() {
    // A number that is absent or can't be parsed becomes 0, which Init takes as not known.
    return text::Parse<int>(ZorvikIABManager::GetArgument("membershipNo")).value_or(0);
}
static Answer Failure(const std::string& code) { return {false, "ErrorCode: " + code}; }
static Answer Failure(ErrorCode code) { return Failure(std::to_string(code)); }

// ---- Items of the store

void Item::Read(const JsonObject& json) {
    json.Read("item_id", itemId);
    json.Read("item_transaction_id", itemTransactionId);
    json.Read("name", name);
    json.Read("description", description);
    json.Read("status", status);
    json.Read("price", price);
    json.Read("is_prepayed_only", isPrepayedOnly);
}
int Item::GetPurchaseState() const {
    constexpr std::pair<std::string_view, int> states[] = {
        {"pending", -1}, {"ready", -1}, {"pickedup", 0}, {"cancelled", 1}, {"refunded", 2}};
    // The search is exact, so a status in other letter case or outside the table gives -2.
    const auto* const state = std::ranges::find(states, status, &std::pair<std::string_view, int>::first);
    return state == std::end(states) ? -2 : state->second;
}
Purchase Item::ToPurchase(const std::string& token) const {
    const json::object original{{"item_id", itemId},
                                {"item_transaction_id", itemTransactionId},
                                {"name", name},
                                {"description", description},
                                {"status", status},
                                {"price", price},
                                {"is_prepaid_only", isPrepayedOnly}};
    Purchase purchase;
    purchase.itemType = "inapp";
    purchase.orderId = itemTransactionId;
    // The package is the id up to its last dot: "com.shop.gold1" gives "com.shop". Without a dot
    // rfind gives npos, and the whole id is kept.
    purchase.packageName = itemId.substr(0, itemId.rfind('.'));
    purchase.sku = itemId;
    purchase.purchaseTime = static_cast<std::int64_t>(ServerTime::GetNowUnixTime());
    purchase.purchaseState = GetPurchaseState();
    purchase.token = token;
    purchase.originalJson = ToJson(original);
    return purchase;
}

// ---- Requests

Answer Init() {
    // Either of the two is enough to go on; only a player with neither is refused.
    const bool isKnown = !Token().empty() || MembershipNo() != 0;
    return isKnown ? Answer{.succeeded = true} : Failure(INVALID_AUTHORIZATION_TOKEN);
}

engine::RoutineOf<Answer> QueryInventory() {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/iab/arenaQueryInventory", {{"token", Token()}, {"membershipNo", MembershipNo()}},
        {.disableAutoRetry = true});
    if (!reply.success()) co_return Answer{false, "response result is failed"};
    json::array skus, purchases;
    for (const JsonObject each : reply.packet().Array("skuDetails")) {
        ZorvikIAB::SkuDetails details;
        details.Read(each);
        // Id first, record's text second: Inventory::Read takes the pair apart by these places.
        skus.push_back({details.sku, ZorvikIAB::ToText(details)});
    }
    for (const Item& item : reply.packet().Get("items", std::vector<Item>()))
        purchases.push_back({item.itemId, ZorvikIAB::ToText(item.ToPurchase(Token()))});
    co_return Answer{
        true, ToJson(json::object{{"skuMap", std::move(skus)}, {"purchaseMap", std::move(purchases)}})};
}

engine::RoutineOf<Answer> PurchaseProduct(std::string itemId) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/iab/arenaTransaction",
        {{"arenaToken", Token()}, {"itemId", itemId}, {"membershipNo", MembershipNo()}, {"publicIp", ""}},
        {.disableAutoRetry = true});
    if (!reply.success())
        co_return Answer{false,
                         reply.errorType().empty() ? "unknown response err" : std::string(reply.errorType())};
    const JsonObject transaction = reply.packet().Object("transaction");
    const auto items = transaction.Get("items", std::vector<Item>());
    // The first item is needed below to make the purchase, so a transaction without items ends
    // before a page is opened.
    if (items.empty()) co_return Failure(IMPROPER_TRANSACTION_STATUS);
    // The browser's callback shares ownership of this, so it can still write the address if the
    // routine is gone by then.
    const auto end = std::make_shared<std::optional<std::string>>();
    DwarfBrowser::Show(transaction.Get("authorize_url", ""), 1024, 768, false,
                       [end](const std::string& address) { *end = address; });
    // There is no time limit here: the routine waits for as long as the player stays on the page.
    co_await engine::Until([end] { return end->has_value(); });
    co_return ReadResult(**end, items.front());
}

Answer ReadResult(std::string_view address, const Item& item) {
    // Keys and values are views into address, so they hold no longer than the caller's text does.
    std::map<std::string_view, std::string_view> query;
    const auto parts = text::Split(address, '?');
    for (const std::string_view pair : text::SplitFilled(parts.size() > 1 ? parts[1] : "", '&'))
        if (const std::size_t sign = pair.find('='); sign != pair.npos)
            query[pair.substr(0, sign)] = pair.substr(sign + 1);
    // A missing result makes an empty entry here, which ends as UNDEFINED_ERROR below.
    const std::string result = text::ToLower(query["result"]);
    if (result == "success") return {true, ZorvikIAB::ToText(item.ToPurchase(Token()))};
    if (result == "cancel") return Failure(CANCEL_TRANSACTION);
    if (result != "failed") return Failure(UNDEFINED_ERROR);
    // For example "page?result=failed&error_code=4000005" gives "ErrorCode: 4000005". The code is
    // passed on as text and isn't checked against ErrorCode.
    return query.contains("error_code") ? Failure(std::string(query["error_code"]))
                                        : Failure(INTERNAL_SERVER_ERROR);
}

std::string GetErrorMessage(std::string_view error) {
    const auto parts = text::Split(error, ':');
    // Text without a colon, such as "unknown response err", holds no code and is given back as it
    // is.
    if (parts.size() < 2) return std::string(error);
    const auto code = text::Parse<int>(parts[1]);
    return code ? std::to_string(*code) : "";
}

}  // namespace ArenaStore
