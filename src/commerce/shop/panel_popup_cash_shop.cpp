/*
 * Fetches the shop's lists from the server and only then creates the panel, which shows the
 * products of one tab at a time and counts down to the end of that tab's event. m_currentMenu
 * decides what is on the screen: the table of tabs ties it to a button and a filter, GetOffers
 * applies the filter to the stored lists, and UpdateUI hands the result to the base class. Refresh
 * and RefreshGoodShopGrid each replace one list in an open panel and redraw it. The lists must be
 * stored before OnStarted runs, since it settles the first tab by them.
 */
#include "commerce/shop/panel_popup_cash_shop.h"

#include "commerce/purchase/zorvik_iab_manager.h"
#include "core/central_timer.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/time_texts.h"
#include "data/table.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PanelPopupCashShop)

using Scope = CashShopItemInfo::ScopeType;
using enum PanelPopupCashShop::TabMenu;

namespace {

struct Tab {
    PanelPopupCashShop::TabMenu menu;
    const char* button;
    std::optional<Scope> scope = {};  // the scope of products that are sold for money
    std::optional<int> tabInfo = {};  // the number of the tab for products that are sold for goods
    const char* placement = nullptr;  // the place whose banners are shown beside the products
};
// A tab with a scope filters the products for money, and one with a tabInfo filters the goods.
// RECOMMEND has neither and is filled from m_recommended alone. The button names must equal the
// names of the objects, because OnTabClicked finds the tab by comparing them.
const Tab shopTabs[] = {{GOLD, "BtnGold", Scope::Constant},
                        {PACKAGE, "BtnPackage", Scope::Package},
                        {SEASON_TICKET, "BtnSeasonTicket", Scope::SeasonTicket},
                        {GOODS, "BtnGoldGoods", {}, 0, "cashshop_goldshop"},
                        {RECOMMEND, "BtnRecommend", {}, {}, "cashshop_recommendation"},
                        {SPECIAL, "BtnSpecial", {}, 1},
                        {LIMIT, "BtnLimit", Scope::Limit}};
// The result isn't checked against the end of the table, so a new TabMenu value that is passed
// here needs a row in shopTabs.
const Tab& Find(PanelPopupCashShop::TabMenu menu) { return *std::ranges::find(shopTabs, menu, &Tab::menu); }

RequestArguments WhoAsks() { return {{"uid", Mine().info->uid}, {"market", ZorvikIABManager::market()}}; }

template <class Product>
void Sort(std::vector<Product>& products) {
    // Equal orders are settled by id, so products keep their places from one refresh to the next.
    // As pairs of order and id, (2, 7), (1, 9), (1, 4) become (1, 4), (1, 9), (2, 7).
    std::ranges::sort(products, {},
                      [](const Product& product) { return std::pair(product.order, product.id); });
}

}  // namespace

// ---- Opening, and what the server offers

PanelPopupCashShop* PanelPopupCashShop::OpenOne() {
    if (!UIComponents::instance().IsActiveInHierarchy("CashShop")) return nullptr;
    return UIComponents::instance().Item("CashShop")->Get<PanelPopupCashShop>();
}

void PanelPopupCashShop::ShowTab(TabMenu tab) {
    // While no shop is open there is no panel to run the routine, so HttpRequest runs it.
    if (PanelPopupCashShop* const open = OpenOne())
        open->tabs()->SelectTab(Find(tab).button);
    else
        HttpRequest::instance().StartRoutine(Open(tab));
}

engine::Routine PanelPopupCashShop::Open(TabMenu tab) {
    // The requests run one after the other. One that fails leaves its own list empty and doesn't
    // keep the shop from opening.
    co_await CheckStore();
    std::vector<RecommendShopItemInfo> recommended = co_await AskForRecommended();
    std::vector<CashShopItemInfo> goods = co_await AskForGoods();
    Products products = co_await AskForProducts();
    // This has to follow the last co_await: nothing waits between the check and the creation of
    // the panel, so another Open can't slip in there.
    if (OpenOne()) co_return;  // the shop may have been opened by an earlier tap
    auto* const panel = Util::InstantiateOnUIRoot<PanelPopupCashShop>(PrefabsLib::panelCashShop());
    if (!panel) co_return;
    panel->m_currentMenu = tab;
    panel->m_recommended = std::move(recommended);
    panel->m_goods = std::move(goods);
    panel->m_products = std::move(products);
    panel->ShowPanel();
    ShopEvents::Remember();
}

engine::RoutineOf<PanelPopupCashShop::Products> PanelPopupCashShop::AskForProducts() {
    const Reply reply = co_await HttpRequest::SendAndWait("/cashshop/requestShopList", WhoAsks());
    if (!reply.success()) co_return Products();
    Products products{.forMoney =
                          CashShopItemInfo::ReadList(reply.packet().Array("cashShopItemList"), false)};
    Sort(products.forMoney);
    // The event's scope is read as the number of a tab. An event that isn't activated is skipped,
    // and of two events for one tab the later in the list wins.
    for (const ShopEvent& event : reply.packet().Get("eventShops", std::vector<ShopEvent>()))
        if (event.IsActivated()) products.events[TabMenu{event.scope}] = event;
    co_return products;
}

engine::RoutineOf<std::vector<CashShopItemInfo>> PanelPopupCashShop::AskForGoods() {
    const Reply reply = co_await HttpRequest::SendAndWait("/goodsshop/requestGoodsShopList", WhoAsks());
    std::vector<CashShopItemInfo> goods;
    if (reply.success()) goods = CashShopItemInfo::ReadList(reply.packet().Array("cashShopItemList"), true);
    Sort(goods);
    co_return goods;
}

engine::RoutineOf<std::vector<RecommendShopItemInfo>> PanelPopupCashShop::AskForRecommended() {
    const Reply reply = co_await HttpRequest::SendAndWait("/cashshop/requestRecommendShopList", {});
    std::vector<RecommendShopItemInfo> recommended;
    if (reply.success())
        recommended = RecommendShopItemInfo::ReadList(reply.packet().Array("RecommendShopItemList"));
    Sort(recommended);
    co_return recommended;
}

void PanelPopupCashShop::Refresh() {
    // Does nothing while the shop is closed, as the next Open asks for all the lists anyway.
    if (PanelPopupCashShop* const open = OpenOne()) open->StartRoutine(open->AskAgain(false));
}
void PanelPopupCashShop::RefreshGoodShopGrid() {
    if (PanelPopupCashShop* const open = OpenOne()) open->StartRoutine(open->AskAgain(true));
}
// Replaces just one of the lists. The recommendations aren't asked for again, but FindRecommended
// looks their products up in the new lists, so they follow the change too.
engine::Routine PanelPopupCashShop::AskAgain(bool forGoods) {
    if (forGoods)
        m_goods = co_await AskForGoods();
    else
        m_products = co_await AskForProducts();
    UpdateTabs();
    UpdateUI();
}

// ---- The screen

void PanelPopupCashShop::OnStarted() {
    // SettleTab comes before UpdateTabs, which keeps the current tab visible even when it is
    // empty. The closing UpdateUI is what draws the first tab, because OnTabClicked ignores a tab
    // that is already current.
    PanelPopupBaseShop::OnStarted();
    SettleTab();
    UpdateTabs();
    tabs()->SelectTab(Find(m_currentMenu).button);
    tabs()->OnTabChanged.Add({this, &PanelPopupCashShop::OnTabClicked});
    CentralTimer::instance().AddTimer(1, {this, &PanelPopupCashShop::UpdateRemainingTime});
    UpdateUI();
}
void PanelPopupCashShop::OnDisabled() {
    // Takes away the same pair of object and method that OnStarted added. HasInstance is asked
    // first, so that a panel disabled after the timer is gone doesn't call on it.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &PanelPopupCashShop::UpdateRemainingTime});
}

bool PanelPopupCashShop::IsThere(TabMenu menu) const {
    const auto& options = UserOptions::instance();
    const Tab& tab = Find(menu);
    if (menu == PACKAGE) return options.packageShopEnabled;
    if (menu == RECOMMEND) return options.recommendShopEnabled;
    if (menu == LIMIT)
        return std::ranges::count(m_products.forMoney, Scope::Limit, &CashShopItemInfo::scopeType) > 0;
    // Tabs without a tabInfo that get this far, GOLD and SEASON_TICKET, are there even when empty.
    // The others need at least one visible product with their number.
    return !tab.tabInfo || std::ranges::any_of(m_goods, [&](const CashShopItemInfo& goods) {
        return goods.WillShow(m_goods) && TabInfoOf(goods) == *tab.tabInfo;
    });
}
// A tab that has just become empty stays while the player is on it.
void PanelPopupCashShop::UpdateTabs() const {
    for (const Tab& tab : shopTabs)
        Util::SetObjectVisible(tabs()->object().Find(tab.button),
                               tab.menu == m_currentMenu || IsThere(tab.menu));
    if (auto* const row = tabs()->object().Get<engine::Grid>()) row->Reposition();
}
void PanelPopupCashShop::SettleTab() {
    // GOLD is the last resort because IsThere holds for it in every case. If LIMIT is wanted, no
    // limited product exists and the recommendations are switched off, the shop opens on GOLD.
    if (!IsThere(m_currentMenu)) m_currentMenu = IsThere(RECOMMEND) ? RECOMMEND : GOLD;
}

void PanelPopupCashShop::OnTabClicked(ZorvikButton& button) {
    const auto tab = std::ranges::find_if(
        shopTabs, [&](const Tab& each) { return button.object().name() == each.button; });
    // A tap on the current tab ends here, so the list keeps its scroll position.
    if (tab == std::end(shopTabs) || tab->menu == m_currentMenu) return;
    m_currentMenu = tab->menu;
    UpdateUI();
    ScrollToTop();
    if (tab->placement) PluginManager::ShowPlacementContent(tab->placement);
}

void PanelPopupCashShop::UpdateUI() {
    std::vector<ShopOffer> offers = GetOffers();
    // Must be worked out before the offers are moved away, and before UpdateRemainingTime reads
    // it. An empty tab counts as sold out too, since none_of holds for an empty list.
    m_isSoldOut = std::ranges::none_of(
        offers, [](const ShopOffer& offer) { return offer.product && offer.product->CanPurchase(); });
    ShowOffers(std::move(offers));
    if (m_currentMenu == GOLD && !m_products.forMoney.empty())
        for (const char* const placement : {"CashShop1", "CashShop2", "CashShop3"})
            PluginManager::ShowPlacementContent(placement);
    UpdateRemainingTime();
    UpdateVipBtnNewTag();
}

int PanelPopupCashShop::TabInfoOf(const CashShopItemInfo& goods) {
    const GoodsShop* const row = Rows<GoodsShop>()[goods.id];
    // Goods without a row get -1, which matches no tab, as the table above uses only 0 and 1.
    return row ? row->tabInfo : -1;
}
bool PanelPopupCashShop::WillShow(const CashShopItemInfo& product) const {
    // Goods return here, so the store is asked about lasting ownership only for products that cost
    // money.
    if (product.isForGoods) return product.WillShow(m_goods);
    return product.WillShow(m_products.forMoney) &&
           !ZorvikIABManager::instance().OwnsForEver(product.productId);
}

std::vector<ShopOffer> PanelPopupCashShop::GetOffers() const {
    std::vector<ShopOffer> offers;
    const Tab& tab = Find(m_currentMenu);
    if (m_currentMenu == RECOMMEND)
        for (const RecommendShopItemInfo& recommended : m_recommended)
            if (auto offer = FindRecommended(recommended)) offers.push_back(std::move(*offer));
    // On RECOMMEND this walks through m_goods but adds nothing, since a tab with neither scope nor
    // tabInfo makes isOfTab false.
    for (const CashShopItemInfo& product : tab.scope ? m_products.forMoney : m_goods) {
        const bool isOfTab = tab.scope     ? product.scopeType == *tab.scope
                             : tab.tabInfo ? TabInfoOf(product) == *tab.tabInfo
                                           : false;
        // The offer gets its own copy of the product and so stays valid when a refresh replaces
        // the lists.
        if (isOfTab && WillShow(product))
            offers.push_back({.product = std::make_shared<CashShopItemInfo>(product)});
    }
    return offers;
}

std::optional<ShopOffer> PanelPopupCashShop::FindRecommended(const RecommendShopItemInfo& recommended) const {
    using enum RecommendShopItemInfo::ShopType;
    // None has to be sorted out first, because the next line looks for anything other than
    // CashShop among the goods.
    if (recommended.shopType == None) return std::nullopt;
    const auto& products = recommended.shopType == CashShop ? m_products.forMoney : m_goods;
    const auto product = std::ranges::find(products, recommended.productId, &CashShopItemInfo::id);
    if (product == products.end() || !WillShow(*product)) return std::nullopt;
    return ShopOffer{.product = std::make_shared<CashShopItemInfo>(*product),
                     .ribbon = recommended.saleRibbon};
}

// The banner counts down to the end of the tab's event. The server sells other products then.
void PanelPopupCashShop::UpdateRemainingTime() {
    const auto event = m_products.events.find(m_currentMenu);
    const bool isOn = event != m_products.events.end();
    // A sold-out tab hides the banner, but the method goes on, so that the end of the event still
    // brings in the new products.
    Util::SetObjectVisible(object().Find("Info/Event"), isOn && !m_isSoldOut);
    if (!isOn) return;
    const TimeSpan left = event->second.endDate - Util::GetGMTTime(ServerTime::Now());
    // The event is erased before Refresh, so the next tick finds none and doesn't send a second
    // request while the first is under way. A remaining time of exactly zero already counts as the
    // end.
    if (left <= TimeSpan()) {
        m_products.events.erase(event);
        Util::SetObjectVisible(object().Find("Info/Event"), false);
        return Refresh();
    }
    Util::SetUILabel(object().Find("Info/Event/Title"), event->second.title);
    Util::SetUILabel(object().Find("Info/Event/Day"), {"남은 시간 : {0}", Util::GetRemainingTime(left, 3)});
}
