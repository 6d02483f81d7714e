/*
 * Takes purchases from the player's wish to the goods. Init loads the product lists, starts the
 * store and queues purchases that the store still holds; Buy asks the game server and opens the
 * store's screen, whose outcome arrives at the listeners set in Init. Both ways meet in Settle,
 * which feeds one queue. SettleAll works on its front alone, through check, verify, deliver,
 * consume and complete, each step naming the next. m_itemInPurchase marks what the player is
 * buying now: it blocks a second purchase and decides who is told of a delay.
 */
#include "commerce/purchase/zorvik_iab_manager.h"

#include "commerce/boxes/select_box_open.h"
#include "commerce/offers/monthly_purchase_event.h"
#include "commerce/offers/popup_linked_goods.h"
#include "commerce/purchase/store_back_end.h"
#include "commerce/season_pass/popup_season_pass_pay.h"
#include "commerce/shop/panel_popup_cash_shop.h"
#include "commerce/shop/popup_lord_gift.h"
#include "core/of_player.h"
#include "core/texts/localization.h"
#include "core/zorvik_load_indicator.h"
#include "net/attribution_tracking.h"
#include "net/http_request.h"
#include "net/platform.h"
#include "net/plugin_manager.h"
#include "player/goods/user_subscriptions.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/application_popups.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/ui_components.h"

using namespace engine;
using ZorvikIAB::Purchase;

namespace {

// Screens that sell something: the first one that is open shows what a purchase has changed.
struct Seller {
    const char* name;  // the name of the screen's object
    void (*Refresh)();
};
// For popups that renew themselves in OnFocusOn, as PopupLinkedGoods does. Nothing happens when
// the popup isn't found.
template <class Popup>
void GiveFocus() {
    if (auto* const popup = Stage::Current().FindComponent<Popup>()) popup->OnFocusOn();
}
constexpr Seller sellers[] = {{"SelectBox", SelectBoxOpen::CloseBought},
                              {"Popup_SeasonPassPay", PopupSeasonPassPay::Refresh},
                              {"MonthlyPurchaseEvent", GiveFocus<PopupMonthlyPurchaseEvent>},
                              {"LinkedGoods", GiveFocus<PopupLinkedGoods>},
                              {"CashShop", PanelPopupCashShop::Refresh},
                              {"LordGift", PopupLordGift::Refresh}};

const RequestOptions asked{.disableAutoRetry = true};
// Differs from asked in showing no network indicator, for the request that Init makes unprompted.
const RequestOptions unseen{.showNetworkIndicator = false, .disableAutoRetry = true};

std::map<std::string, std::string, std::less<>>& Arguments() {
    static OfPlayer<std::map<std::string, std::string, std::less<>>> arguments;
    return arguments;
}

// A reply can succeed and still carry a refusal, so both are looked at. Check tests them apart
// because one refusal there means progress.
bool IsGood(const Reply& reply) { return reply.success() && !reply.Refusal("billingError"); }

// The server may send the purchase back as a record or as its text.
void Overwrite(Purchase& purchase, const JsonObject& packet) {
    // If the packet has no such object, the purchase stays as it was.
    if (const json::value told = packet.Nested("purchaseMap"); told.is_object()) purchase.Read(told);
}

// The player has money in it, so the notice waits for the scene that is being loaded.
Routine TellWhenSceneIsThere(const char* title, LocalizedText text) {
    co_await While([] { return ZorvikLoadIndicator::instance().isLoading(); });
    PanelPopup1BtnConfirm::ShowUrgentPopup(title, std::move(text), {});
}
void TellFailure(const char* title, const char* text, const std::string& error) {
    // Runs on HttpRequest and not on the manager. The store's error follows in brackets under the
    // general text.
    HttpRequest::instance().StartRoutine(TellWhenSceneIsThere(
        title,
        {"{0}\n({1})", Localization::Get(text), Localization::Get(StoreBackEnd::GetErrorMessage(error))}));
}

Routine AskForSubscriptions() {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/cashshop/getSubscriptions", {}, {.showNetworkIndicator = false});
    Mine().subScriptions->Deserialize(reply.body());
}

}  // namespace

std::string_view ZorvikIABManager::market() { return StoreBackEnd::GetMarketName(); }

void ZorvikIABManager::SetArgument(std::string_view key, std::string_view value) {
    Arguments().insert_or_assign(std::string(key), value);
}
std::string ZorvikIABManager::GetArgument(std::string_view key) {
    const auto found = Arguments().find(key);
    return found == Arguments().end() ? "" : found->second;
}

const ZorvikIAB::SkuDetails* ZorvikIABManager::GetSkuDetails(std::string_view productId) const {
    return m_inventory.GetSkuDetails(productId);
}
bool ZorvikIABManager::OwnsForEver(std::string_view productId) const {
    // Relies on Consume leaving purchases of these products in the inventory.
    return m_nonConsumables.contains(productId) && m_inventory.GetPurchase(productId);
}
const std::vector<std::string>* ZorvikIABManager::FindChain(std::string_view productId) const {
    // The pointer is into m_productRelation and holds until ReadProducts fills it anew.
    const auto found = std::ranges::find_if(
        m_productRelation, [&](const auto& chain) { return std::ranges::count(chain, productId) > 0; });
    return found == m_productRelation.end() ? nullptr : &*found;
}
bool ZorvikIABManager::IsAutoRenewing(const Purchase& purchase) const {
    return m_autoRenewalSubscriptions.contains(purchase.sku);
}

// ---- The start

Routine ZorvikIABManager::Init() {
    // Until this is true again at the end, StartPurchaseItem does nothing.
    m_isInitialized = m_isProcessing = false;
    m_initErrMsg.clear();
    // The listeners stay registered after Init, so they hold a Ref and look whether the manager is
    // still there.
    const Ref manager = this;
    auto& listeners = Platform::instance().listeners;
    listeners["OnPurchaseSucceed"] = [manager](const std::string& text) {
        if (manager) manager->OnPurchaseSucceed(text);
    };
    listeners["OnPurchaseFailed"] = [manager](const std::string& error) {
        if (manager) manager->OnPurchaseFailed(error);
    };
    // Only tells the player. The purchase itself is picked up by the inventory query of a later
    // Init.
    listeners["OnPurchasesUpdated"] = [](const std::string&) {
        if (Mine().online)
            PanelPopup1BtnConfirm::ShowPopup(
                "결제 확인", "새로운 결제 내역을 발견하였습니다.\n재로그인 시 보상을 수령할 수 있습니다.",
                {.depthGrade = DepthManager::Grade::Urgent5th, .ignoreTappingOutside = true});
    };

    const Reply products = co_await HttpRequest::SendAndWait(
        "/iab/getProductIds", {{"uid", Mine().info->uid}, {"market", market()}}, unseen);
    // Leaves m_initErrMsg empty: only failures of the store, or of reading its inventory, set a
    // message.
    if (!IsGood(products) || !ReadProducts(products.packet())) co_return;
    const StoreBackEnd::Answer start = co_await StoreBackEnd::Start();
    // An item left from before would make tellDelay treat a purchase found below as one that was
    // just paid.
    m_itemInPurchase.clear();
    const json::value ids = json::value_from(m_productIds);
    // A failed start is passed on as the stock's answer, so both failures are handled in one
    // place.
    const StoreBackEnd::Answer stock =
        !start.succeeded ? start : co_await StoreBackEnd::Ask("QueryInventory", {ids, ids}, "QueryInventory");
    if (!stock.succeeded) {
        m_initErrMsg = StoreBackEnd::GetErrorMessage(stock.text);
        co_return;
    }
    try {
        // Inventory::Read adds to what is there and lets older records win, so old ones have to go
        // first.
        m_inventory = {};
        m_inventory.Read(ParseJson(stock.text));
    } catch (const std::exception& error) {
        LogWarning(std::string("the store's inventory can't be read: ") + error.what());
        m_initErrMsg = "결제 API에서 치명적 에러가 발생했습니다.";
        co_return;
    }
    m_isInitialized = true;
    // SettleAll clears this when the queue is empty. Without purchases it isn't started, so the
    // flag must be false from here.
    m_isProcessing = !m_inventory.purchases.empty();
    // Goes through a copy, since settling removes purchases from the inventory.
    for (const Purchase& purchase : std::vector(m_inventory.purchases)) Settle(purchase, Step::check);
}

bool ZorvikIABManager::ReadProducts(const JsonObject& packet) try {
    // Checked before any member is changed, so a packet without these lists leaves the earlier
    // ones in place. The other two lists may be absent.
    if (!packet.Find("productIds") || !packet.Find("nonConsumables")) return false;
    const auto read = [&](const char* key) {
        std::vector<std::string> ids;
        // Entries that aren't texts are skipped and don't spoil the list.
        for (const json::value& id : packet.Array(key))
            if (id.is_string()) ids.emplace_back(id.get_string());
        return ids;
    };
    const auto readSet = [&](const char* key) {
        const auto ids = read(key);
        return std::set<std::string, std::less<>>(ids.begin(), ids.end());
    };
    m_productIds = read("productIds");
    m_nonConsumables = readSet("nonConsumables");
    m_autoRenewalSubscriptions = readSet("autoRenewalSubscriptions");
    m_productRelation.clear();
    // A chain is dropped if its first product is in an earlier one: after {a, b}, {b, c} is
    // dropped. {c, a} is kept, but FindChain still gives {a, b} for a.
    for (auto& chain : packet.Get("productRelations", std::vector<std::vector<std::string>>()))
        if (!chain.empty() && !FindChain(chain.front())) m_productRelation.push_back(std::move(chain));
    return true;
} catch (const std::exception& error) {
    LogWarning(std::string("the list of products can't be read: ") + error.what());
    return false;
}

// ---- A purchase

void ZorvikIABManager::StartPurchaseItem(const std::string& itemId, const std::string& itemType) {
    // Before Init has succeeded the wish is dropped without a word.
    if (m_isInitialized) StartRoutine(Buy(itemId, itemType));
}

// Takes copies, since the routine waits for the server while the caller's texts may go.
Routine ZorvikIABManager::Buy(std::string itemId, std::string itemType) {
    const UserInfo& player = *Mine().info;
    // One purchase at a time for a player. An item left by another uid doesn't block, and while a
    // scene is loading the refusal is silent.
    if (!m_itemInPurchase.empty() && m_buyer == player.uid) {
        if (!ZorvikLoadIndicator::instance().isLoading()) Util::ShowPurchaseErrorPopup();
        co_return;
    }
    m_buyer = player.uid;
    // Set before the request is sent, so that a second tap during the wait is refused above.
    m_itemInPurchase = itemId;
    const Reply reply = co_await HttpRequest::SendAndWait("/iab/startPurchase/",
                                                          {{"uid", player.uid},
                                                           {"itemId", itemId},
                                                           {"itemType", itemType},
                                                           {"market", market()},
                                                           {"country", player.nation},
                                                           {"currencyCode", ""},
                                                           {"isFree", 0}},
                                                          asked);
    std::string soldId, error;
    // Stays false unless the block below gets to its end, so a packet that can't be read counts as
    // not sold.
    bool isSold = false;
    Guard("the start of a purchase", [&] {
        const JsonObject packet = reply.packet();
        soldId = packet.Get("itemId", "");
        error = reply.Refusal("billingError").value_or("");
        const std::string type = packet.Get("itemType", "");
        // The type in the server's reply decides, not the one that was asked for. With any other
        // type there is no method and nothing is sold.
        const char* const method = type == "inapp"  ? "PurchaseProduct"
                                   : type == "subs" ? "PurchaseSubscription"
                                                    : nullptr;
        // The order matters: the store's screen opens only after the server has agreed and a
        // method is known. The server's developerPayload goes along with the sale.
        isSold =
            IsGood(reply) && method && StoreBackEnd::Sell(method, soldId, packet.Get("developerPayload", ""));
    });
    // The store's screen is open now. m_itemInPurchase stays set until the outcome has been dealt
    // with.
    if (isSold) co_return;
    m_itemInPurchase.clear();  // the player hasn't paid yet
    // A failed request gets no text from here; the messages below are for replies that came but
    // led to no sale.
    if (!reply.success()) co_return;
    if (error == "cannot buy more") {
        PanelPopupCenterText::Show("이미 구매하신 상품입니다.", 1);
        // The server's refusal shows that the player has this product, so the tag is set here as
        // it is after a purchase.
        PluginManager::SetPurchasedUserTag(soldId);
    } else if (error == "cannot add subscription period") {
        PanelPopup1BtnConfirm::ShowPopup(
            "정기권 구매 불가", {"현재 해당 정기권 기능이 {0}일 이상 남아\n추가 구매가 불가능합니다.",
                                 UserOptions::instance().subscriptionLimit});
    } else {
        PanelPopupCenterText::Show("구매에 실패하였습니다.", PanelPopupCenterText::toRead);
    }
}

void ZorvikIABManager::OnPurchaseSucceed(const std::string& text) {
    Purchase purchase;
    purchase.Read(ParseJson(text));
    const Purchase* const known = m_inventory.GetPurchase(purchase.sku);
    // Both product and order must match. With another orderId the purchase is still settled,
    // though AddPurchase keeps the record that it has.
    if (known && known->orderId == purchase.orderId) return;  // the store has told this order twice
    m_inventory.AddPurchase(purchase);
    // Skips the check, which is meant for purchases found at the start.
    Settle(purchase, Step::verify);
    // Raised on payment: the settlement has been queued, but the goods may still be on their way.
    purchaseSucceed.Raise(purchase);
}
void ZorvikIABManager::OnPurchaseFailed(const std::string& error) {
    // Lets the player try again at once, since Buy refuses while an item is set.
    m_itemInPurchase.clear();
    TellFailure("구매 실패", "구매에 실패하였습니다.", error);
}

// ---- From the payment to the goods

void ZorvikIABManager::Settle(Purchase purchase, Step next) {
    m_settlements.push_back({std::move(purchase), next});
    // A size of 1 means that the queue was empty and no SettleAll is running. The purchase being
    // settled stays at the front until it is done, so a second routine can't start beside the
    // first.
    if (m_settlements.size() == 1) StartRoutine(SettleAll());
}

Routine ZorvikIABManager::SettleAll() {
    // The store keeps what can't be settled for the next start. A player who has just paid is told so.
    const auto tellDelay = [this] {
        // Purchases found at the start normally don't match, so they are put off silently.
        if (m_settlements.front().purchase.sku == m_itemInPurchase)
            PanelPopup1BtnConfirm::ShowUrgentPopup(
                "결제 확인", "결제가 완료되었습니다.\n물품은 게임을 다시 시작하면 지급됩니다.", {});
    };
    for (; !m_settlements.empty(); m_settlements.pop_front()) {
        // Held over the waits below, while Settle may add to the queue. The container must
        // therefore keep references to its elements valid when it grows.
        Step& next = m_settlements.front().next;
        try {
            // The tests stand in the order of the steps, so one pass can run through them all: a
            // check that answers deliver skips verify and goes on to consume and complete.
            if (next == Step::check) next = co_await Check();
            if (next == Step::verify) next = co_await Verify();
            if (next == Step::deliver) next = co_await Deliver();
            // Stands before consume on purpose. A none from there has already been reported by
            // Consume and must not bring a second notice.
            if (next == Step::none) tellDelay();
            if (next == Step::consume) next = co_await Consume();
            if (next == Step::complete) co_await Complete();
        } catch (const std::exception& error) {
            // The exception ends this purchase alone; the loop goes on with the next.
            LogError(std::string("a purchase can't be settled: ") + error.what());
            tellDelay();
        }
    }
    m_isProcessing = false;
}

// Check asks how far the game server has come with a purchase that the store still holds.
RoutineOf<ZorvikIABManager::Step> ZorvikIABManager::Check() {
    Purchase& purchase = m_settlements.front().purchase;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/iab/checkQueriedPurchase",
                                          {{"market", market()},
                                           {"purchaseMap", ZorvikIAB::ToText(purchase)},
                                           {"autoRenewalSubscription", IsAutoRenewing(purchase) ? 1 : 0}},
                                          asked);
    // Without an answer nothing is known, so the purchase stays in the inventory, unlike at the
    // end of this method.
    if (!reply.success()) co_return Step::none;
    const JsonObject packet = reply.packet();
    if (const auto refusal = reply.Refusal("billingError")) {
        // The goods were given out earlier and only the store still holds the purchase. Going
        // straight to consume keeps them from being given twice.
        if (refusal == "ALREADY_PROVIDED") co_return Step::consume;
    } else {
        const std::string state = packet.Get("state", "");
        if (state == "purchased" || packet.Get("redeem", false)) Overwrite(purchase, packet);
        if (state == "purchased") co_return Step::deliver;
        // The server knows of the purchase but hasn't finished it, so it goes the way of a new
        // one.
        if (state == "pending") co_return Step::verify;
    }
    // Reached with any other refusal or state. The purchase leaves this inventory only; the store
    // isn't told to consume it.
    m_inventory.RemovePurchase(purchase.sku);
    co_return Step::none;
}

RoutineOf<ZorvikIABManager::Step> ZorvikIABManager::Verify() {
    Purchase& purchase = m_settlements.front().purchase;
    // May be null for a product that the store doesn't list; the price is then sent as 0 and the
    // other details as empty texts.
    const ZorvikIAB::SkuDetails* const details = GetSkuDetails(purchase.sku);
    const UserInfo& player = *Mine().info;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/iab/purchaseProduct/",
                                          {{"uid", player.uid},
                                           {"market", market()},
                                           {"purchaseMap", ZorvikIAB::ToText(purchase)},
                                           {"skuDetail", details ? ZorvikIAB::ToText(*details) : ""},
                                           {"price", details ? details->GetPriceNumber() : 0.0},
                                           {"country", player.nation},
                                           {"currencyCode", details ? details->currencyCode : ""},
                                           {"autoRenewalSubscription", IsAutoRenewing(purchase) ? 1 : 0}},
                                          asked);
    if (!IsGood(reply)) co_return Step::none;
    // Deliver sends the record on, so it has to be the one that the server gave back.
    Overwrite(purchase, reply.packet());
    if (reply.packet().Get("firstPurchase", false))
        AttributionTracking::Event(AttributionTracking::EventType::FIRST_PURCHASE);
    co_return Step::deliver;
}

// Despite the request's name, this is where the game server gives out the goods. The store's own
// consumption follows in Consume, so if the game stops in between, the store still holds the
// purchase and Check can take it up again.
RoutineOf<ZorvikIABManager::Step> ZorvikIABManager::Deliver() {
    Settlement& settlement = m_settlements.front();
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/iab/consumePurchase",
        {{"uid", Mine().info->uid},
         {"market", market()},
         {"purchaseMap", ZorvikIAB::ToText(settlement.purchase)},
         {"isAutoRenewalSubscription", IsAutoRenewing(settlement.purchase) ? 1 : 0}},
        asked);
    if (!IsGood(reply)) co_return Step::none;
    // Kept with the settlement until Complete shows them.
    settlement.rewards = RewardInfo::Deserialize(reply.body().Object("providedItems"));
    co_return Step::consume;
}

RoutineOf<ZorvikIABManager::Step> ZorvikIABManager::Consume() {
    const Purchase& purchase = m_settlements.front().purchase;
    // The store itself consumes subscriptions that renew themselves.
    const StoreBackEnd::Answer answer =
        IsAutoRenewing(purchase)
            ? StoreBackEnd::Answer{.succeeded = true}
            : co_await StoreBackEnd::Ask("ConsumeProduct", {ZorvikIAB::ToText(purchase)}, "ConsumePurchase");
    // Called whether or not the store has consumed the purchase, because the game server has
    // provided the goods by now.
    PendingEffectManager::instance().CallEffect();
    // The purchase stays in the inventory, and what follows, the tracking included, is left out.
    if (!answer.succeeded) {
        TellFailure("지급 실패", "아이템 지급이 실패하였습니다.", answer.text);
        co_return Step::none;
    }
    PluginManager::SetPurchasedUserTag(purchase.sku);
    // Revenue is reported only for a product with details, as price and currency come from there.
    if (const ZorvikIAB::SkuDetails* const details = GetSkuDetails(purchase.sku)) {
        PluginManager::TrackPurchase(details->sku, details->currencyCode, details->GetPriceNumber());
        AttributionTracking::SetRevenue(details->GetPriceNumber(), details->currencyCode);
    }
    // Products that are owned for good stay, since OwnsForEver looks for them here. Others must
    // go, or GetPurchase would go on finding them.
    if (!m_nonConsumables.contains(purchase.sku)) m_inventory.RemovePurchase(purchase.sku);
    co_return Step::complete;
}

Routine ZorvikIABManager::Complete() {
    // Done before the popup is shown, so that the player can buy again without waiting for the end
    // of this method.
    m_itemInPurchase.clear();
    // Stays empty while a scene is loading, and then the wait at the end is over at once.
    Ref<ZorvikUIModalPopup> popup;
    if (const auto& rewards = m_settlements.front().rewards; ZorvikLoadIndicator::instance().isLoading()) {
        // The player sees the goods in the scene that is being loaded.
    } else if (rewards.empty()) {
        // There are no rewards to list if the server named none, or if Check went straight to
        // consume and Deliver was left out.
        popup = PanelPopup1BtnConfirm::ShowUrgentPopup("구매 완료", "아이템 지급이 완료되었습니다.", {});
    } else {
        PopupGetReward::Show(rewards);
        // The popup is looked up after Show, because the wait below needs a Ref to it.
        popup = Stage::Current().FindComponent<PopupGetReward>();
    }
    const auto open = std::ranges::find_if(sellers, [](const Seller& seller) {
        return UIComponents::instance().IsActiveInHierarchy(seller.name);
    });
    // Just one screen is refreshed, the first open one in the order of sellers, and none if all
    // are closed.
    if (open != std::end(sellers)) open->Refresh();
    // Not waited for: the subscriptions are brought up to date while the popup is open.
    HttpRequest::instance().StartRoutine(AskForSubscriptions());
    // Holds up the queue until the player closes the popup, so that the next purchase doesn't show
    // its goods over this one's.
    co_await Until([popup] { return !popup; });
}
