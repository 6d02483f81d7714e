/*
 * Plays the store's part in a purchase: Call takes the name of a store method, works out the
 * result from the product table and the list of paid purchases, and has it told to the platform's
 * listeners. Results go through Answer and TellLater, so they arrive at least a frame after the
 * request. A sale enters m_paid and the file before its success is told, and consuming takes it
 * out of both again.
 */
#include "net/desktop_store.h"

#include <random>

#include "data/tables/shops.h"
#include "engine/application.h"
#include "engine/files/files.h"
#include "engine/files/settings.h"
#include "net/http_request.h"
#include "net/platform.h"
#include "net/server_time.h"
#include "ui/popups/panel_popup_2buttons.h"

using engine::Application;

namespace {

constexpr const char* file = "store/purchases.json";
constexpr const char* failure = "6:the desktop's store was told to fail";
constexpr const char* canceled = "1:the player has changed his mind";
constexpr const char* unknownProduct = "4:no such product";
constexpr const char* alreadyOwned = "7:paid before, and not delivered yet";

const engine::Settings& Settings() { return Application::instance().settings(); }

// A product's id ends with its number in the table.
const CashShop* FindProduct(std::string_view productId) {
    // "a.b.12" gives 12. Without a dot, rfind returns npos, and npos + 1 wraps round to 0, so the
    // whole id is read as the number.
    const auto number = text::Parse<int>(productId.substr(productId.rfind('.') + 1));
    return number ? Rows<CashShop>()[*number] : nullptr;
}

json::object Describe(std::string_view productId, const CashShop& product) {
    std::string digits(product.price);
    // Only the digits are kept: "1,200 won" becomes "1200", and the six zeros added below make it
    // 1200000000 micros.
    std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
    return {{"itemType", "inapp"},
            {"sku", productId},
            {"type", "inapp"},
            {"price", std::string_view(product.price)},
            {"title", std::string_view(product.title)},
            {"description", std::string_view(product.name)},
            {"currencyCode", "KRW"},
            {"priceMicros", digits + "000000"},
            {"json", "{}"}};
}

std::string NewOrder() {
    std::random_device random;
    // Two draws of 32 bits each fill the upper and the lower half of the number.
    return "DSK." + std::to_string((std::uint64_t{random()} << 32) + random());
}

engine::RoutineOf<bool> AskToPay(std::string title, std::string price) {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    // Without a popup nobody can be asked, and the purchase counts as agreed to.
    if (!popup) co_return true;
    popup->DepthGrade = DepthManager::Grade::Urgent5th;
    popup->SetTitle(title);
    popup->SetLabel2({"{0}\n연습용 상점입니다. 실제로 결제되지 않습니다.", price});
    popup->SetYes("구매");
    popup->SetCancel("취소");
    popup->ShowPanel();
    co_return co_await WaitForYes(popup);
}

engine::Routine TellLater(std::string message, std::string text) {
    // Lets Call return to the game before a listener hears the result, even with a delay of 0.
    co_await engine::NextFrame();
    if (const int delay = Settings().Number("STORE_DELAY"))
        co_await engine::RealSeconds(static_cast<float>(delay));
    for (int i = 0; i < (Settings().Flag("STORE_REPEATS") ? 2 : 1); ++i)
        Platform::instance().Tell(message, text);
}

}  // namespace

DesktopStore::DesktopStore() {
    engine::Guard("the desktop's store", [&] {
        // Without a file the list stays empty. A malformed one throws before m_paid is assigned,
        // which leaves it empty too.
        if (const auto kept = Application::instance().files().Read(file))
            m_paid = ParseJson(*kept).as_array();
    });
}

// True says only that the method is known. A refused purchase returns true as well, and its
// failure comes later as a message.
bool DesktopStore::Call(std::string_view method, const json::array& arguments) {
    const auto text = [&](std::size_t index) { return std::string(arguments.at(index).as_string()); };
    const bool fails = Settings().Flag("STORE_FAILS");
    if (method == "InitIabHelper") {
        Answer(fails ? "OnBillingInitFailed" : "OnBillingInitSucceed", fails ? failure : "");
    } else if (method == "QueryInventory") {
        Answer(fails ? "OnQueryInventoryFailed" : "OnQueryInventorySucceed",
               fails ? failure : TellInventory(arguments.at(0).as_array()));
    } else if (method == "PurchaseProduct" || method == "PurchaseSubscription") {
        HttpRequest::instance().StartRoutine(
            Sell(text(0), text(1), method == "PurchaseProduct" ? "inapp" : "subs"));
    } else if (method == "ConsumeProduct") {
        if (fails)
            Answer("OnConsumePurchaseFailed", failure);
        else
            Consume(text(0));
    } else {
        return false;
    }
    return true;
}

// Takes its strings by value, because the routine goes on after the player's answer, when those of
// the caller are gone.
engine::Routine DesktopStore::Sell(std::string productId, std::string payload, std::string itemType) {
    const CashShop* const product = FindProduct(productId);
    const auto isPaid = [&](const json::value& purchase) {
        return JsonObject(purchase).Get("sku", "") == productId;
    };
    // The first reason that applies wins. A product without a row has to be sorted out here, since
    // its title and price are read below. One that is paid but not consumed is refused even when
    // STORE_FAILS is set, with its own message.
    const char* error = !product                              ? unknownProduct
                        : std::ranges::any_of(m_paid, isPaid) ? alreadyOwned
                        : Settings().Flag("STORE_FAILS")      ? failure
                                                              : nullptr;
    // The popup comes last, so the player isn't asked about a purchase that is refused anyway.
    if (!error && Settings().Flag("STORE_ASKS", true) &&
        !co_await AskToPay(std::string(product->title), std::string(product->price)))
        error = canceled;
    if (error) {
        Answer("OnPurchaseFailed", error);
        co_return;
    }
    const std::string order = NewOrder();
    const json::object purchase{{"itemType", itemType},
                                {"orderId", order},
                                {"packageName", productId.substr(0, productId.rfind('.'))},
                                {"sku", productId},
                                {"purchaseTime", static_cast<std::int64_t>(ServerTime::GetNowUnixTime())},
                                {"purchaseState", 0},
                                {"developerPayload", payload},
                                {"token", "token-" + order}};
    m_paid.push_back(purchase);
    // Written before the success is told: if the client ends in between, the purchase is in the
    // file and turns up in the next inventory.
    Keep();
    Answer("OnPurchaseSucceed", ToJson(purchase));
}

void DesktopStore::Consume(std::string_view purchase) {
    // The purchase comes back as JSON text, but only its orderId is compared; the listeners then
    // get the same text again.
    const std::string order = JsonObject(ParseJson(purchase)).Get("orderId", "");
    const auto found = std::ranges::find_if(
        m_paid, [&](const json::value& paid) { return JsonObject(paid).Get("orderId", "") == order; });
    if (found == m_paid.end()) return Answer("OnConsumePurchaseFailed", "8:no such purchase");
    m_paid.erase(found);
    Keep();
    Answer("OnConsumePurchaseSucceed", std::string(purchase));
}

void DesktopStore::Answer(std::string message, std::string text) {
    HttpRequest::instance().StartRoutine(TellLater(std::move(message), std::move(text)));
}

void DesktopStore::Keep() const {
    // A failed write doesn't undo the sale or the consumption, which then hold only until the
    // client ends.
    if (!Application::instance().files().Write(file, ToJson(m_paid)))
        engine::LogError("the desktop's store can't keep what was paid");
}

// Products without a row are left out of skuMap, while purchaseMap holds each unconsumed purchase,
// asked for or not. Both are lists of pairs: a product's id and a text that is JSON itself.
std::string DesktopStore::TellInventory(const json::array& productIds) const {
    json::array skus, purchases;
    for (const json::value& id : productIds) {
        const std::string_view productId = id.as_string();
        if (const CashShop* const product = FindProduct(productId))
            skus.push_back({productId, ToJson(Describe(productId, *product))});
    }
    for (const json::value& paid : m_paid) purchases.push_back({paid.at("sku"), ToJson(paid)});
    return ToJson(json::object{{"skuMap", skus}, {"purchaseMap", purchases}});
}
