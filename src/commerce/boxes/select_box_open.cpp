/*
 * A select box shows its dealt rewards as cards and lets the player buy them or pay gold for
 * others. The world map's button finds the product on sale, has the server deal rewards if needed
 * and calls SelectBoxOpen::Show. Show looks up the player's box, and Open asks for the store's
 * product id before it builds the scene. Refresh comes back through Show with a new scene, while
 * Buy passes through a confirmation to PurchaseItem. The limits on purchases and changes are read
 * from the player's box, which may be null while nothing was dealt.
 */
#include "commerce/boxes/select_box_open.h"

#include "commerce/purchase/purchase_item.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/panel_popup_cash_shop_confirm.h"
#include "core/build.h"
#include "core/central_timer.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/format.h"
#include "core/texts/localization.h"
#include "data/period.h"
#include "data/tables/shops.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "ui/cells.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(SelectBoxOpen)
COMPONENT(SelectBoxWorldmapButton)

using EnumData::GoodsType;
using TreasurePurchasePopup::TreasureBoxItemType;

namespace {

UserSelectBoxes::Pointer BoxOf(int cashShopId) {
    return Mine().userSelectBoxes->GetBoxByCashShopId(cashShopId);
}

struct Offer {
    const CashShop* product = nullptr;
    TimeSpan left;
};
// The first product of the table that is on sale now.
Offer FindOffer() {
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    for (const CashShop& row : Rows<CashShop>()) {
        // Just products that carry a box, belong to the lobby event and are open in the player's
        // country count.
        if (row.boxId == 0 || row.scope != ToInt(CashShopItemInfo::ScopeType::LobbyEvent) ||
            !Util::OpenedContentByCountryCode(row.country))
            continue;
        const auto sale = ReadPeriod(row.startDate, row.endDate, Util::GetGMTTime);
        // Both ends of the period belong to the sale, so the time left can be zero. Rows whose
        // period cannot be read are skipped, and when sales overlap the earlier row of the table
        // wins.
        if (sale && sale->start <= now && now <= sale->end) return {&row, sale->end - now};
    }
    return {};
}

}  // namespace

void SelectBoxOpen::Describe(engine::ComponentClass& type) {
    TreasureBoxOpen::Describe(type);
    type.Operation("OnOpenRefreshClicked", &SelectBoxOpen::OnOpenRefreshClicked);
    type.Operation("OnBuyClicked", &SelectBoxOpen::OnBuyClicked);
}

static engine::RoutineOf<std::string> AskForProduct(int cashShopId) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/selectbox/getProductId", {{"market", ZorvikIABManager::market()}, {"cashshop_id", cashShopId}});
    co_return reply.packet().Get("productId", "");
}
void SelectBoxOpen::SetProduct(const std::string& productId) {
    m_productId = productId;
    const ZorvikIAB::SkuDetails* const details = ZorvikIABManager::instance().GetSkuDetails(productId);
    // m_box must be set before this, because the price falls back to the one in the table when the
    // store does not know the product.
    m_price = details ? details->price : std::string(m_box->cashShopPd()->price);
}

void SelectBoxOpen::Show(int cashShopId) {
    // Open uses both table rows without checking them, so a box that lacks either is not shown.
    if (const auto box = BoxOf(cashShopId); box && box->cashShopPd() && box->selectBoxPd())
        HttpRequest::instance().StartRoutine(Open(box));
}
engine::Routine SelectBoxOpen::Open(UserSelectBoxes::Pointer box) {
    // The product id is awaited before the scene is created, so the scene appears with its price
    // filled in.
    const std::string productId = co_await AskForProduct(box->cashShopId);
    auto* const scene = Util::InstantiateOnUIRoot<SelectBoxOpen>(PrefabsLib::selectBoxOpen());
    if (!scene) co_return;
    scene->m_box = box;
    scene->SetProduct(productId);

    Results cards;
    for (const RewardInfo& reward : box->selectBoxRewards)
        cards.push_back({.id = reward.id, .count = reward.min, .type = TreasureBoxItemType::Item});
    scene->Fill({SpritesLib::GetShopIcon(box->cashShopPd()->texture), box->selectBoxPd()->boxEffect}, cards);
    const auto part = [&](const char* path) { return scene->object().Find(path); };
    const int refreshes = box->refreshCount(), mostRefreshes = box->maxRefreshCount();
    Util::SetUILabel(part("BtnOpenRefresh/Count"), {"( {0}/{1} )", refreshes, mostRefreshes});
    Util::SetUILabel(part("BtnBuy/Count"), {"( {0}/{1} )", box->purchaseCount, box->maxPurchaseCount()});
    Util::SetUILabel(part("BtnBuy/Label"), scene->m_price);
    // Both buttons go dead at their limits: with "( 3/3 )" no further change is possible.
    Util::SetButtonEnable(part("BtnOpenRefresh"), refreshes < mostRefreshes);
    Util::SetButtonEnable(part("BtnBuy"), box->purchaseCount < box->maxPurchaseCount());
    scene->ShowPanel();
}

void SelectBoxOpen::CloseBought() {
    if (engine::Object* const open = UIComponents::instance().Item("SelectBox"))
        if (auto* const scene = open->Get<SelectBoxOpen>()) scene->ClosePanel();
}

// The buy button takes the place of the open-all button once the cards are open.
void SelectBoxOpen::OnAllOpen() {
    Util::SetObjectVisible(object().Find("BtnOpenAll"), false);
    Util::SetObjectVisible(object().Find("BtnBuy"), true);
}

engine::Routine SelectBoxOpen::Refresh() {
    // A bought box is tested first, so its message wins when both limits are reached.
    const bool isBought = m_box->purchaseCount >= m_box->maxPurchaseCount();
    if (isBought || m_box->refreshCount() >= m_box->maxRefreshCount()) {
        PanelPopupCenterText::Show(isBought ? "이미 구매하였습니다." : "더 이상 변경할 수 없습니다.", 1);
        co_return;
    }
    const int cost = m_box->refreshCost();
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("보물 변경");
    popup->SetLabel2(
        "획득 가능한 보물들을 변경합니다.\n[FF0000FF]변경 후 이전 보물 구성은 구매가 불가능합니다.");
    PopupCenter::SetSelectBoxRefreshText(*popup, m_box->refreshCount(), m_box->maxRefreshCount());
    popup->SetPurchase("변경", {GoodsType::Gold, cost});
    popup->SetCancel("취소");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    // The gold is checked after the answer, as the player's amount may have changed while the
    // popup was open. The cost is the one the popup showed.
    if (!Util::CanUseGoods(GoodsType::Gold, cost)) {
        PanelPopupCenterText::Show("금전이 부족합니다.", 1);
        co_return;
    }
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/selectbox/refreshSelectBox",
        {{"cashshop_id", m_box->cashShopId}, {"selectbox_id", m_box->selectBoxId}});
    if (!reply.success()) co_return;
    // Show looks the box up again by its product instead of keeping m_box. After a failed request
    // the routine has ended above, and the current scene stays open.
    Show(m_box->cashShopId);
    ClosePanel();
}

// The product is asked for anew, since the store may sell the box by another one by now.
engine::Routine SelectBoxOpen::Buy() {
    if (m_box->purchaseCount >= m_box->maxPurchaseCount()) {
        PanelPopupCenterText::Show("더 이상 구매할 수 없습니다.", 1);
        ClosePanel();
        co_return;
    }
    // This renews m_price as well, so the confirmation shows the price that goes with the new
    // product id.
    SetProduct(co_await AskForProduct(m_box->cashShopId));
    if (m_productId.empty()) {
        PanelPopupCenterText::Show("구매할 수 없는 상품입니다.", 1);
        co_return;
    }
    // Nothing is bought yet: PurchaseItem runs from the callback, once the player has confirmed.
    PanelPopUpCashShopConfirm::CreatePopup(
        m_box->cashShopId, m_box->purchaseCount, m_price, m_box->selectBoxRewards,
        {this, [this] {
             PurchaseItem(std::string(Localization::Get(m_box->cashShopPd()->title)), m_price, m_productId);
         }});
}

// ---- The world map's button

void SelectBoxWorldmapButton::Describe(engine::ComponentClass& type) {
    type.Operation("OpenSelectBox", &SelectBoxWorldmapButton::OnClick);
}
void SelectBoxWorldmapButton::OnStarted() {
    CentralTimer::instance().AddTimer(1, {this, &SelectBoxWorldmapButton::OnTimer});
    // The first call is made by hand, so the button need not wait for the timer to be shown or
    // hidden correctly.
    OnTimer();
}

void SelectBoxWorldmapButton::OnTimer() {
    const Offer offer = FindOffer();
    const auto box = offer.product ? BoxOf(offer.product->id) : nullptr;
    // A missing box means that nothing was dealt yet, so nothing can have been bought and the
    // button is shown. A box bought up to its limit hides it although the sale goes on.
    const bool isShown = offer.product && (!box || box->purchaseCount < box->maxPurchaseCount());
    if (isShown != object().IsActiveSelf()) Util::ShowInRow(object(), isShown);
    if (!isShown) return;
    constexpr int day = 86400, soon = 100 * day;
    // The time is capped before the cast, so a sale that ends far in the future cannot overflow
    // the int. At the cap of 100 days the title is shown instead of a countdown. Below it, 200000
    // seconds give 2 days, and 3725 seconds give 1 hour, 2 minutes and 5 seconds.
    const auto seconds = static_cast<int>(std::min<double>(offer.left.totalSeconds(), soon));
    Util::SetUILabel(object().Find("Name"),
                     seconds >= soon  ? LocalizedText(offer.product->title)
                     : seconds >= day ? LocalizedText{"{0}일 남음", seconds / day}
                                      : LocalizedText(Format("{0:D02}:{1:D02}:{2:D02}", seconds / 3600,
                                                             seconds / 60 % 60, seconds % 60)));
}

// The server deals rewards when the player has none, or has bought them.
engine::Routine SelectBoxWorldmapButton::Open() {
    // The offer is searched anew on the click, as the sale may have ended since the timer last
    // ran.
    const CashShop* const product = FindOffer().product;
    if (!product) co_return;
    const auto box = BoxOf(product->id);
    // A refresh count of -1 counts as not dealt. With status Purchase, 1 of 2 purchases asks for a
    // new deal, while 2 of 2 does not and shows the box as it is.
    const bool isDealt =
        box && box->refreshCount() != -1 &&
        (box->status != EnumData::SelectBoxStatus::Purchase || box->purchaseCount >= box->maxPurchaseCount());
    if (!isDealt) {
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/selectbox/refreshSelectBox", {{"cashshop_id", product->id}, {"selectbox_id", product->boxId}});
        if (!reply.success()) co_return;
    }
    SelectBoxOpen::Show(product->id);
}
