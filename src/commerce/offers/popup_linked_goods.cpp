/*
 * Sells a chain of products in which a step opens after the one before it has been bought, and
 * lets the player begin the chain anew if its record allows that. A refresh of the popup asks the
 * server for the products and joins the reply with the player's own counts of purchases and
 * resets. The world map's button chooses the offer, checks it every second and hands it to the
 * popup. Both keep plain pointers to offers, so the table's rows must stay where they are.
 */
#include "commerce/offers/popup_linked_goods.h"

#include "commerce/offers/timed_offers.h"
#include "commerce/purchase/zorvik_iab_manager.h"
#include "commerce/shop/cash_shop_grid_item.h"
#include "core/central_timer.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/time_texts.h"
#include "data/tables/shops.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "player/goods/user_linked_goods.h"
#include "player/my_user_data.h"
#include "ui/cells.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(PopupLinkedGoods)
COMPONENT(WorldMapLinkedGoodsButton)

void PopupLinkedGoods::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickReset", &PopupLinkedGoods::OnClickReset);
}

void PopupLinkedGoods::Show(const LinkedGoods& offer) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupLinkedGoods>(PrefabsLib::linkedGoodsPopup());
    if (!popup) return;
    popup->m_linkedGoodsPd = &offer;
    popup->ShowPanel();
}

void PopupLinkedGoods::UpdateUI() {
    if (!m_linkedGoodsPd) return;
    Util::SetUILabel(object().Find("Title/Label"), m_linkedGoodsPd->title);
    Util::SetUILabel(object().Find("Desc"), m_linkedGoodsPd->desc);
    const TimeSpan left = SalePeriodOf(*m_linkedGoodsPd).end - ServerTime::Now();
    // An offer with more days left than longestCountdown shows no time at all. In the last second
    // the label is no longer written, so it never shows a negative time.
    Util::SetObjectVisible(object().Find("Time"), left.days() <= Util::longestCountdown);
    if (left >= TimeSpan::FromSeconds(1))
        Util::SetUILabel(object().Find("Time"), {"남은 판매 기간 : {0}", Util::GetRemainingTime(left, 2)});
    if (!m_request.IsRunning()) m_request = StartRoutine(RequestProducts());
}

engine::Routine PopupLinkedGoods::RequestProducts() {
    const MyUserData& mine = Mine();
    const LinkedGoods& chain = *m_linkedGoodsPd;
    json::array ids;
    for (const int id : chain.productID) ids.emplace_back(id);
    const Reply reply = co_await HttpRequest::SendAndWait("/linkedGoods/getProductList",
                                                          {{"uid", mine.info->uid},
                                                           {"market", ZorvikIABManager::market()},
                                                           {"cashshopIds", ids},
                                                           {"linkedGoodsId", chain.id}});
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!reply.success() || !grid) co_return;
    // Looked up after the wait, as the player's data may change while the request is running. A
    // chain without a record offers no reset.
    const auto& record = mine.userLinkedGoodses->GetUserLinkedGoods(chain.id);
    Util::SetObjectVisible(object().Find("BtnReset"), record && record->CycleRepeatable());
    // The first number is the resets that are left: with 3 allowed and 1 used, the label ends in (
    // 2 / 3 ).
    if (record)
        Util::SetUILabel(object().Find("BtnReset/Label"),
                         {"구매 초기화 ( {0} / {1} )", record->maxCycleCount() - record->resetCount,
                          record->maxCycleCount()});

    // A chain can mix products of both lists, so they are joined before the search by id.
    auto products = CashShopItemInfo::ReadList(reply.packet().Array("cashShopItemList"), false);
    for (CashShopItemInfo& goods :
         CashShopItemInfo::ReadList(reply.packet().Array("goodsShopItemList"), true))
        products.push_back(std::move(goods));
    // The list is asked for whenever the popup lies in front again. Its cells stay, since the player may be
    // tapping one.
    const engine::Object* const card = PrefabsLib::GetPrefab("Prefabs/CashShop/CashShopBigItem");
    // Counts the cells in use, while i is the step in the chain. If the reply lacks the second of
    // three products, the third goes into the second cell but keeps index 2, which its purchase
    // limit is read by. Cells left over are destroyed at once, because the loop that removes them
    // waits for childCount to fall.
    int shown = 0;
    for (int i = 0; i < chain.productID.size(); ++i) {
        const auto product = std::ranges::find(products, chain.productID[i], &CashShopItemInfo::id);
        if (product == products.end()) continue;
        auto* const cell = shown < grid->childCount() ? grid->Child(shown)->Get<CashShopGridItem>()
                                                      : Util::InstantiateOn<CashShopGridItem>(card, grid);
        if (!cell) continue;
        ++shown;
        ShowProduct(*cell, *product, i);
    }
    while (grid->childCount() > shown) grid->Child(shown)->DestroyNow();
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}

void PopupLinkedGoods::ShowProduct(CashShopGridItem& cell, const CashShopItemInfo& product, int index) const {
    const LinkedGoods& chain = *m_linkedGoodsPd;
    const bool isOpen = UserLinkedGoodses::CheckPrecedingCondition(chain.id, product.id);
    // Stays 0 if the player has no node for this product.
    int bought = 0;
    for (const auto& node : Mine().userLinkedGoodsNodes->GetNodesByLinkedGoodsId(chain.id))
        if (node->pdId == product.id) bought = node->purchaseCount;
    const int allowed = chain.saleCount.Nearest(index);
    cell.UpdateData({.product = std::make_shared<const CashShopItemInfo>(product),
                     .inChain = ShopOffer::InChain{bought, allowed}});
    Util::SetUISprite(cell.object().Find("Button"), isOpen ? "main_n" : "button_d");
    // A limit of 0 never sells out. With a limit of 2, the second purchase closes the step, and
    // this goes before the check whether the step is open.
    if (allowed > 0 && bought >= allowed) {
        cell.SetSoldOut();
    } else if (!isOpen) {
        cell.onBuy = [] {
            PanelPopup1BtnConfirm::ShowPopup("알림",
                                             "이전 상품 구매 완료 후\n해당 상품을 구입할 수 있습니다.");
        };
    }
    // The first step has nothing before it and so needs no mark.
    if (index == 0) return;
    // A cell kept from an earlier refresh may have its mark already, so one is made only if none
    // is found.
    engine::Object* mark = cell.object().Find("LinkedGoodsMark");
    if (!mark)
        mark = Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/CashShop/LinkedGoodsMark"), &cell.object());
    if (!mark) return;
    Util::SetObjectVisible(mark->Find("Lock"), !isOpen);
    Util::SetObjectVisible(mark->Find("Open"), isOpen);
}

void PopupLinkedGoods::OnClickReset() { StartRoutine(Reset()); }

// Without a record that can be repeated, nothing happens. If the chain isn't finished, the player
// is told why it can't be reset. Otherwise the request goes out only after a yes.
engine::Routine PopupLinkedGoods::Reset() {
    const auto& record = Mine().userLinkedGoodses->GetUserLinkedGoods(m_linkedGoodsPd->id);
    if (!record || !record->CycleRepeatable()) co_return;
    if (!record->CanResetCycle()) {
        PanelPopup1BtnConfirm::ShowPopup(
            "구매 초기화", "마지막 단계의 상품까지 구매하면,\n전체 상품의 구매 횟수를 초기화할 수 있습니다.");
        co_return;
    }
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("구매 초기화");
    popup->SetLabel2("전체 상품의 구매 횟수를 초기화하시겠습니까? 초기화 후 1단계부터 재구매가 가능합니다.");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/linkedGoods/resetCycle",
                                                          {{"linkedGoodsId", m_linkedGoodsPd->id}});
    if (reply.success())
        PanelPopupCenterText::Show("구매 초기화에 성공하였습니다.", 1.6f);
    else if (reply.errorType() == "exceed reset count")
        PanelPopupCenterText::Show("구매 초기화에 실패하였습니다.", 1.6f);
    // Also done after a failure, so that the popup again shows what the player's data says.
    UpdateUI();
}

// ---- The world map's button

void WorldMapLinkedGoodsButton::Describe(engine::ComponentClass& type) {
    type.Operation("OpenLinkedGoods", &WorldMapLinkedGoodsButton::OnClick);
}
void WorldMapLinkedGoodsButton::OnCreated() {
    CentralTimer::instance().AddTimer(1, {this, &WorldMapLinkedGoodsButton::UpdateEachSecond});
    // Sets the right state at once instead of leaving it to the timer.
    UpdateEachSecond();
}
void WorldMapLinkedGoodsButton::OnDestroyed() {
    // The pair of object and method has to be the one that was given to AddTimer.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &WorldMapLinkedGoodsButton::UpdateEachSecond});
}

// Of several offers that run, the newest is shown, which stands last in the table. The others follow when it
// is over.
void WorldMapLinkedGoodsButton::ChooseOffer() {
    const auto& offers = Rows<LinkedGoods>();
    // An offer that still runs is kept, even if a newer one has begun meanwhile.
    if (m_offer && IsOnOffer(*m_offer)) return;
    // The exchange stores the offer just found but tests the old one. If an offer was shown and
    // has ended, the one found takes its place, or the button disappears when there is none. If
    // nothing was shown before, the loop below goes on to the last running row: with the second
    // and fourth rows running, it ends at the fourth.
    if (std::exchange(m_offer, FindCurrentOffer(offers))) return;
    for (const LinkedGoods& offer : offers)
        if (IsOnOffer(offer)) m_offer = &offer;
}

void WorldMapLinkedGoodsButton::UpdateEachSecond() {
    ChooseOffer();
    // The row is only touched when the visibility changes, not every second.
    if (const bool isShown = m_offer != nullptr; isShown != object().IsActiveSelf())
        Util::ShowInRow(object(), isShown);
    if (!m_offer) return;
    const TimeSpan left = SalePeriodOf(*m_offer).end - ServerTime::Now();
    LocalizedText caption = m_offer->title;
    // Within longestCountdown, 1 day and 5 hours reads as 1 day left, and 5 hours, 3 minutes and 9
    // seconds as 05:03:09. An offer that lasts longer keeps its title as the caption.
    if (left.days() <= Util::longestCountdown)
        caption = left.days() > 0
                      ? LocalizedText{"{0}일 남음", left.days()}
                      : LocalizedText{"{0:00}:{1:00}:{2:00}", left.hours(), left.minutes(), left.seconds()};
    Util::SetUILabel(object().Find("Name"), std::move(caption));
}

void WorldMapLinkedGoodsButton::OnClick() {
    if (m_offer) PopupLinkedGoods::Show(*m_offer);
}
