/*
 * Shows the purchase event that is on offer now: its bonus slots, a gauge of what the player has
 * paid so far, and the products that belong to it. The popup takes the amount from the player's
 * data and doesn't ask for it, so the world map's button sends that request first and opens the
 * popup only if it succeeds. Whenever the popup is shown or comes to the front, the texts are
 * filled at once, and the products follow when the server has replied.
 */
#include "commerce/offers/monthly_purchase_event.h"

#include "commerce/offers/timed_offers.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/cash_shop_grid_item.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "data/tables/shops.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "net/http_request.h"
#include "player/goods/user_cumulative_purchase_amounts.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(PopupMonthlyPurchaseEvent)
COMPONENT(WorldmapMonthlyEventButton)

void PopupMonthlyPurchaseEvent::Show(const PurchaseEvent& event) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupMonthlyPurchaseEvent>(
        PrefabsLib::GetPrefab("Prefabs/CashShop/MonthlyPurchaseEvent"));
    if (!popup) return;
    // Must be set before ShowPanel, since UpdateUI does nothing without an event. Only the address
    // is kept, so the event has to outlive the popup, as a row of the table does.
    popup->m_eventPd = &event;
    popup->ShowPanel();
}

// A new month may have begun meanwhile, with another event.
void PopupMonthlyPurchaseEvent::OnFocusOn() {
    // If no event is running any more, the last one stays, so the pointer never goes back to null.
    if (const PurchaseEvent* const event = FindCurrentOffer(Rows<PurchaseEvent>())) m_eventPd = event;
    UpdateUI();
}
void PopupMonthlyPurchaseEvent::UpdateUI() {
    if (!m_eventPd) return;
    UpdateUpperUI();
    // While a request is running no second one starts, as both would fill the same grid.
    if (!m_request.IsRunning()) m_request = StartRoutine(RequestProducts());
}

// "12월 31일 09시 30분 (목)"
static std::string GetEventDateTimeString(DateTime date) {
    // The weekday has to come from the converted date too, because around midnight the day can
    // differ between zones.
    const DateTime own = Util::GetGMTTime(date);
    // ToString puts in the month, day and time and leaves the {0}, which Format then replaces with
    // the weekday.
    return Format(own.ToString(Localization::Get("MM월 dd일 HH시 mm분 ({0})")),
                  Localization::Get(Util::GetDayOfWeekString(own.dayOfWeek())));
}

void PopupMonthlyPurchaseEvent::UpdateUpperUI() const {
    const PurchaseEvent& event = *m_eventPd;
    const auto paid = Mine().userCumulativePurchaseAmounts->GetCurrentCPA();
    const SalePeriod period = SalePeriodOf(event);
    Util::SetUILabel(object().Find("Title/Label"), event.title);
    Util::SetUILabel(object().Find("Desc"), event.desc);
    Util::SetUILabel(object().Find("Period"),
                     {"{0} ~ {1}", GetEventDateTimeString(period.start), GetEventDateTimeString(period.end)});
    Util::SetObjectVisible(object().Find("Period"),
                           (period.end - period.start).days() <= Util::longestCountdown);
    // Slots are numbered from 1, so item 0 goes to Bonus1. The first slot that is missing ends the
    // loop, and items beyond it aren't shown.
    for (int i = 0; i < event.itemId.size(); ++i) {
        const engine::Object* const slot = object().Find("Bonus" + std::to_string(i + 1));
        if (!slot) break;
        Util::SetUILabel(slot->Find("Name"), i < event.slotName.size() ? event.slotName[i] : "");
        // A price of 0 marks the gift for the first purchase of the period, whatever it costs.
        Util::SetUILabel(slot->Find("Mission"),
                         event.price.Nearest(i) != 0
                             ? LocalizedText{"누적 구매\n{0} 이상", event.priceString[i]}
                             : LocalizedText("이벤트 기간\n첫 구매"));
        if (auto* const icon = slot->GetInChildren<ItemUI>()) {
            icon->SetItem(event.itemId[i]);
            icon->OnClickHandler = [id = event.itemId[i]](ItemUI&) {
                Util::ShowTooltip(PrefabsLib::itemTooltip2Reward(), {.id = id});
            };
        }
        Util::SetObjectVisible(slot->Find("Get"), paid->PurchaseRewardReceived(i));
    }
    // At least 1, so that the gauge never divides by zero. Payments beyond the last mark only fill
    // the gauge: with a mark of 50000, someone who has paid 70000 sees 50,000 / 50,000.
    const int most = std::max(event.price.Nearest(INT_MAX), 1),
              amount = std::clamp(paid->purchaseAmount, 0, most);
    Util::SetUIGauge(object().Find("Gauge/Fill"), static_cast<float>(amount) / static_cast<float>(most));
    Util::SetUILabel(object().Find("Gauge/Value"), {"{0} / {1}", Util::Commify(amount), Util::Commify(most)});
}

engine::Routine PopupMonthlyPurchaseEvent::RequestProducts() {
    json::array ids;
    for (const int id : m_eventPd->cashShopID) ids.emplace_back(id);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/cashshop/requestShopListForEventRecommend",
        {{"uid", Mine().info->uid}, {"market", ZorvikIABManager::market()}, {"cashshopIds", ids}});
    engine::Object* const grid = object().Find("Products/Grid");
    if (!reply.success() || !grid) co_return;
    const auto products = CashShopItemInfo::ReadList(reply.packet().Array("cashShopItemList"), false);
    // The old cells go only once a good reply is there, so a failed request leaves the earlier
    // products in place.
    Extensions::DeleteChild(*grid);
    // Going by the event's ids rather than by the reply keeps the products in the table's order.
    for (const int id : m_eventPd->cashShopID) {
        const auto product = std::ranges::find(products, id, &CashShopItemInfo::id);
        if (product == products.end() || product->scopeType == CashShopItemInfo::ScopeType::Placement)
            continue;
        if (auto* const cell = Util::InstantiateOn<CashShopGridItem>(PrefabsLib::cashShopGridItem(), grid))
            cell->UpdateData({.product = std::make_shared<const CashShopItemInfo>(*product)});
    }
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
    if (auto* const view = grid->parent()->Get<engine::ScrollView>(); view && view->ShouldMove())
        view->ResetPosition();
}

// ---- The world map's button

void WorldmapMonthlyEventButton::Describe(engine::ComponentClass& type) {
    type.Operation("OpenMonthlyEvent", &WorldmapMonthlyEventButton::OnClick);
}

void WorldmapMonthlyEventButton::OnStarted() {
    const PurchaseEvent* const event = FindCurrentOffer(Rows<PurchaseEvent>());
    object().SetActive(event != nullptr);
    auto* const icons = object().GetInChildren<ItemUIRotator>(true);
    if (event && icons) icons->SetItemIds({event->itemId.begin(), event->itemId.end()});
    for (ItemUI* const icon : object().GetAllInChildren<ItemUI>(true))
        icon->OnClickHandler = {this, [this](ItemUI&) { OnClick(); }};
}

engine::Routine WorldmapMonthlyEventButton::Open() {
    const Reply reply = co_await HttpRequest::SendAndWait("/cashshop/getCumulativePurchaseAmount", {});
    // Looked up after the wait, since the event may have ended or changed while the request was
    // running.
    const PurchaseEvent* const event = FindCurrentOffer(Rows<PurchaseEvent>());
    if (reply.success() && event) PopupMonthlyPurchaseEvent::Show(*event);
}
