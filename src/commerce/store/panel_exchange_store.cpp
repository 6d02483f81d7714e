/*
 * Runs the screen where event tickets are traded for goods. GetActivateShopList picks the open
 * shops; the screen keeps them in m_shops in tab order and the chosen one in m_current. A timer
 * compares the kept list with a new one and rebuilds the tabs when they differ. The histories of
 * earlier trades come by request and go into m_histories, from which the entries of the list learn
 * how much was bought of them. A trade takes in the histories of its reply and builds the list
 * anew.
 */
#include "commerce/store/panel_exchange_store.h"

#include "core/build.h"
#include "core/central_timer.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "data/period.h"
#include "data/tables/items.h"
#include "data/tables/shops.h"
#include "data/tables/tutorials.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "world/menu/marked_menu.h"

COMPONENT(PanelExchangeStore)

using EnumData::ExchangeShopSlotType;

static std::optional<Period> PeriodOf(const ExchangeShop& shop) {
    return ReadPeriod(shop.startDate, shop.endDate, Util::GetGMTTime);
}
// None when the shop names no known item; such a shop opens by its dates instead.
static const Item* OpenedBy(const ExchangeShop& shop) { return Rows<Item>()[shop.openItemID]; }

std::vector<const ExchangeShop*> PanelExchangeStore::GetActivateShopList() {
    std::vector<const ExchangeShop*> open;
    const DateTime now = Util::GetGMTTime(ServerTime::Now());
    for (const ExchangeShop& shop : Rows<ExchangeShop>()) {
        const auto sale = PeriodOf(shop);
        // A shop with an opening item is open while the player holds one, whatever its dates say.
        // The others need a readable period, which includes its start and excludes its end: a sale
        // from 10:00 to 12:00 is open at 10:00 and closed at 12:00.
        const bool isOpen = OpenedBy(shop) ? Util::GetItemCount(shop.openItemID) > 0
                                           : sale && sale->start <= now && now < sale->end;
        if (shop.slotType != ToInt(ExchangeShopSlotType::NONE) && isOpen &&
            Util::OpenedContentByCountryCode(shop.country))
            open.push_back(&shop);
    }
    // A stable sort keeps the table's order among shops of one slot type. OnTick compares whole
    // lists, so an order that wavered would look like a change.
    std::ranges::stable_sort(open, {}, &ExchangeShop::slotType);
    return open;
}
bool PanelExchangeStore::InProgressEvent() {
    return std::ranges::any_of(GetActivateShopList(), [](const ExchangeShop* shop) {
        return shop->slotType == ToInt(ExchangeShopSlotType::EVENT);
    });
}

// ---- Shops that the player has seen. A shop that opens again counts as new.

static std::string SeenKey(const ExchangeShop& shop) { return Format("EXCSHOP_ALARM_{0}", shop.id); }

int PanelExchangeStore::CountNewShops() {
    const engine::Preferences& kept = engine::Stored();
    return static_cast<int>(std::ranges::count_if(
        GetActivateShopList(), [&](const ExchangeShop* shop) { return !kept.GetBool(SeenKey(*shop)); }));
}
static void RememberShops() {
    engine::Preferences& kept = engine::Stored();
    const auto open = PanelExchangeStore::GetActivateShopList();
    // Closed shops are written too, as unseen; otherwise a shop seen once would keep its flag and
    // not count as new when it opens again.
    for (const ExchangeShop& shop : Rows<ExchangeShop>())
        kept.SetBool(SeenKey(shop), std::ranges::count(open, &shop) > 0);
    MarkedMenu::UpdateAlarms();
}

// ---- The screen

void PanelExchangeStore::Show() {
    auto* const panel = Util::InstantiateOnUIRoot<PanelExchangeStore>(PrefabsLib::exchangeShop());
    if (!panel) return;
    panel->ShowPanel();
    RememberShops();
}

void PanelExchangeStore::OnStarted() {
    StoreScreen::OnStarted();
    object().Find("Tabs")->Get<ZorvikTabButtons>()->OnTabChanged.Add(
        {this, &PanelExchangeStore::OnTabChanged});
    CentralTimer::instance().AddTimer(1, {this, &PanelExchangeStore::OnTick});
    // The shops must be known before the tabs are drawn and before the histories are asked for, as
    // both go through m_shops. The list is first shown without histories and built again when they
    // arrive.
    m_shops = GetActivateShopList();
    m_current = m_shops.empty() ? nullptr : m_shops.front();
    ShowTabs();
    UpdateItemList();
    StartRoutine(AskForHistories());
}
void PanelExchangeStore::OnDisabled() {
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &PanelExchangeStore::OnTick});
}

void PanelExchangeStore::ShowTabs() {
    auto* const tabs = object().Find("Tabs")->Get<ZorvikTabButtons>();
    const auto& buttons = tabs->buttons();
    // Buttons and shops are matched by place: with 5 buttons and 3 shops the last 2 buttons are
    // hidden. Shops beyond the last button get no tab.
    for (std::size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->object().SetActive(i < m_shops.size());
        if (i < m_shops.size()) Util::SetUILabel(buttons[i]->object().Find("Label"), m_shops[i]->Title);
    }
    tabs->object().Get<engine::Grid>()->Reposition();
    const auto current = std::ranges::find(m_shops, m_current);
    if (current != m_shops.end()) tabs->SelectTab(static_cast<int>(current - m_shops.begin()));
}
void PanelExchangeStore::OnTabChanged(ZorvikButton& button) {
    const auto& buttons = object().Find("Tabs")->Get<ZorvikTabButtons>()->buttons();
    for (std::size_t i = 0; i < std::min(buttons.size(), m_shops.size()); ++i)
        if (buttons[i] == &button) m_current = m_shops[i];
    UpdateItemList();
}

// Shops open and close while the screen is shown.
void PanelExchangeStore::OnTick() {
    std::vector<const ExchangeShop*> open = GetActivateShopList();
    const bool isSame = open == m_shops;
    m_shops = std::move(open);
    // Ends the screen at the change to an empty list, not when it was empty from the start.
    // m_current still points to the shop that was chosen last, and tells whether its item ran out
    // or its time did.
    if (!isSame && m_shops.empty()) {
        const Item* const opener = m_current ? OpenedBy(*m_current) : nullptr;
        PanelPopup1BtnConfirm::ShowPopup("판매 종료",
                                         opener ? LocalizedText{"{0}을 모두 소진하였습니다.", opener->name}
                                                : "판매 기간이 종료되었습니다.");
        return ClosePanel();
    }
    if (!isSame) {
        // The chosen shop stays chosen while it is open; otherwise the first takes its place. The
        // list isn't empty here, as that case has returned above.
        if (std::ranges::count(m_shops, m_current) == 0) m_current = m_shops.front();
        ShowTabs();
        UpdateItemList();
    }
    ShowTime();
}

void PanelExchangeStore::ShowTime() const {
    // A shop that an opening item unlocks may have no dates; the label is then hidden and nothing
    // is written.
    const auto sale = m_current ? PeriodOf(*m_current) : std::nullopt;
    Util::SetObjectVisible(object().Find("Bottom/Time"), sale && m_current->dateHidden == 0);
    if (!sale) return;
    const char* const caption = m_current->alarmRibbon == 1   ? "상품 변경 시간 : "
                                : m_current->alarmRibbon == 2 ? "남은 이벤트 기간 : "
                                                              : "";
    Util::SetUILabel(
        object().Find("Bottom/Time"),
        {"{0}{1}", caption, Util::GetRemainingTime(sale->end - Util::GetGMTTime(ServerTime::Now()), 1)});
}

void PanelExchangeStore::UpdateItemList() {
    std::vector<StoreItem> items;
    for (int slot = 0; m_current && slot < m_current->itemId.size(); ++slot) {
        // A place with neither an item nor a kind of goods is unused. `slot` remains the place in
        // the shop's row, which the histories and the request go by, so skipped places must not
        // shift it.
        if (m_current->itemId[slot] <= 0 && m_current->goodsType[slot] <= 0) continue;
        try {  // goods that are never given have no item to show, and throw
            StoreItem entry = StoreItem::OfExchange(*m_current, slot, BoughtOf(m_current->id, slot));
            if (entry.item && entry.price > 0) items.push_back(std::move(entry));
        } catch (const std::invalid_argument& error) {
            engine::LogWarning(std::string("the exchange leaves out a slot: ") + error.what());
        }
    }
    ShowItems(std::move(items), "지금은 열린 교환소가 없습니다.");
    ShowTime();
    Util::SetObjectVisible(object().Find("Bottom/Level"), m_current != nullptr);
    if (const Item* const ticket = m_current ? Rows<Item>()[m_current->tradeItemID] : nullptr)
        Util::SetUILabel(object().Find("Bottom/Level"),
                         {"{0} {1}개", ticket->name, Util::Commify(Util::GetItemCount(ticket->id))});
}

// ---- Earlier exchanges

engine::Routine PanelExchangeStore::AskForHistories() {
    std::vector<int> ids;
    for (const ExchangeShop* const shop : m_shops) ids.push_back(shop->id);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/store/requestExchangeStoreHistory", {{"shopIds", ids}}, {.showNetworkIndicator = false});
    if (!reply.success()) co_return;
    TakeHistories(reply.packet());
    UpdateItemList();
}
void PanelExchangeStore::TakeHistories(const JsonObject& packet) {
    const JsonObject told = packet.Object("exchangeShopHistory");
    // Deleted records go first, so that a serial named in both lists ends up stored.
    for (const JsonObject gone : told.Array("deleted")) m_histories.erase(gone.Get("srl", std::uint64_t{0}));
    for (const JsonObject json : told.Array("upserted")) {
        History& history = m_histories[json.Get("srl", std::uint64_t{0})];
        json.Read("shop_id", history.shopId);
        json.Read("shop_slot", history.slot);
        json.Read("purchase_count", history.count);
    }
}
int PanelExchangeStore::BoughtOf(int shopId, int slot) const {
    int bought = 0;  // the latest record of the place counts
    // The map runs by rising serial and later records overwrite earlier ones: with serials 5 and 9
    // holding counts 2 and 3, the result is 3. A place without a record gives 0.
    for (const auto& [srl, history] : m_histories)
        if (history.shopId == shopId && history.slot == slot) bought = history.count;
    return bought;
}

// ---- Trade

engine::Routine PanelExchangeStore::Trade(StoreItem entry, int count) {
    const ExchangeShop* const shop = Rows<ExchangeShop>()[entry.pDataId];
    if (!shop) co_return;
    // A negative amount sets no limit here. With 2 left, a trade of 3 is refused before the player
    // is asked or a request is sent.
    if (entry.amount >= 0 && entry.amount < count) {
        PanelPopup1BtnConfirm::ShowPopup("구매 불가", "해당 상품은 더이상 구매할 수 없습니다.");
        co_return;
    }
    // The price is for one exchange: 3 exchanges at 20 tickets need 60.
    const int cost = count * entry.price;
    if (Util::GetItemCount(entry.costItemId) < cost) {
        co_await TellMissing(*shop, cost);
        co_return;
    }
    if (!co_await Confirm(entry, count)) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/store/purchaseExchangeStore",
        {{"shopId", entry.pDataId}, {"slotIndex", entry.slot}, {"buyCount", count}});
    if (!reply.success()) co_return;
    // A refusal inside a successful reply skips the tracking and the message, but its histories
    // are still taken below, so the list follows what the server told.
    if (!reply.Refusal("error")) {
        PluginManager::TrackExchange(entry.costItemId, Format("교환소 구매({0})", shop->id), entry.price,
                                     true);
        if (entry.item->tresureType != 0) PluginManager::TrackPurchaseTreasure(entry.item->id);
        // Counts pieces, not exchanges: 3 exchanges of 5 pieces add 15.
        Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::DO_PURCHASE_SHOP_ITEM, 0,
                                                 count * entry.pieces);
        CommonMissionsDistribution::CheckMissions();
        PanelPopupCenterText::Show(reply.body().Get("byMail", false)
                                       ? "구매하신 물품이 서신으로 발송되었습니다."
                                       : "구매하였습니다.",
                                   1.5f);
    }
    TakeHistories(reply.packet());
    UpdateItemList();
}

// Tells which tickets are missing, and leads to the place where they can be had.
engine::Routine PanelExchangeStore::TellMissing(const ExchangeShop& shop, int cost) {
    const auto& ways = Rows<Shortcut>();
    const Shortcut* const first = ways[shop.shortcutId1];
    const Shortcut* const second = ways[shop.shortcutId2];
    const Shortcut* chosen = nullptr;
    // Two ways need a popup with three buttons; one way or none gets the popup with two.
    if (first && second) {
        const engine::Ref popup = PanelPopup3Buttons::CreateInstance();
        if (!popup) co_return;
        popup->SetTitle("수량 부족");
        popup->SetLabel1(shop.desc);
        popup->SetButton2(first->quickText);
        popup->SetButton3(second->quickText);
        popup->ShowPanel();
        const PopupAnswer answer = co_await WaitForAnswer(popup);
        // The second button leads to the first way and the third to the second; other answers lead
        // nowhere.
        chosen = answer == PopupAnswer::second ? first : answer == PopupAnswer::third ? second : nullptr;
    } else {
        const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
        if (!popup) co_return;
        popup->SetTitle("수량 부족");
        popup->SetLabel1(shop.desc);
        popup->SetResource(Price::OfItem(shop.tradeItemID, cost));
        if (first) {
            popup->SetYes(first->quickText);
            popup->SetCancel("취소");
        } else {
            popup->SetConfirm({});
        }
        popup->ShowPanel();
        // Without a way `first` is null, so a confirmed popup leads nowhere either.
        if (co_await WaitForYes(popup)) chosen = first;
    }
    if (chosen)
        CommonMissionShortCut::ShortCut(*chosen, {}, [] {
            PanelPopupCenterText::Show("바로 가기 기능을 이용할 수 없는 물품입니다.", 2);
        });
}
