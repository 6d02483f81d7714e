/*
 * The box shop filters the table of boxes by tab, sale and player, and hands the sorted offers to
 * the base shop's list. ShowTab either switches the shop that is open or starts Open, which checks
 * the store before it creates the panel. From then on m_currentMenu decides what UpdateUI shows,
 * and OnTabClicked changes it. Changes to the player's items refresh the ticket texts alone, not
 * the list.
 */
#include "commerce/boxes/panel_popup_box_shop.h"

#include "core/build.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/items.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(PanelPopupBoxShop)

using enum PanelPopupBoxShop::TabMenu;

// Each tab needs an entry here, as ButtonOf uses the search result without checking it.
// OnTabClicked compares the same names with the clicked object's name.
constexpr std::pair<PanelPopupBoxShop::TabMenu, const char*> boxTabs[] = {
    {TREASURE_BOX, "BtnTreasure"}, {RUNE_BOX, "BtnRune"}, {PROMOTE_BOX, "BtnPromote"}};

static const char* ButtonOf(PanelPopupBoxShop::TabMenu tab) {
    return std::ranges::find(boxTabs, tab, &std::pair<PanelPopupBoxShop::TabMenu, const char*>::first)
        ->second;
}

// Whether the player may see the box: the lord's rank opens some, and each VIP rank has its own box of a
// group.
static bool IsShown(const BoxShop& row) {
    const UserInfo& player = *Mine().info;
    return Util::OpenedContentByCountryCode(row.country) && TreasureBoxItemInfo(row).IsOnSale() &&
           player.level() >= row.needLordRank && row.IsForVip(player.vipLevel());
}

PanelPopupBoxShop* PanelPopupBoxShop::OpenOne() {
    // A shop that exists but is inactive counts as not open.
    if (!UIComponents::instance().IsActiveInHierarchy("BoxShop")) return nullptr;
    return UIComponents::instance().Item("BoxShop")->Get<PanelPopupBoxShop>();
}
void PanelPopupBoxShop::Show() {
    ShowTab(TREASURE_BOX);
    PluginManager::ShowPlacementContent("cashshop_box");
}
void PanelPopupBoxShop::ShowTab(TabMenu tab) {
    if (PanelPopupBoxShop* const open = OpenOne())
        open->tabs()->SelectTab(ButtonOf(tab));
    else
        HttpRequest::instance().StartRoutine(Open(tab));
}
engine::Routine PanelPopupBoxShop::Open(TabMenu tab) {
    co_await CheckStore();
    // Another call may have opened the shop while this one waited for the store, so it is checked
    // again to avoid a second panel.
    if (OpenOne()) co_return;
    auto* const panel = Util::InstantiateOnUIRoot<PanelPopupBoxShop>(PrefabsLib::panelBoxShop());
    if (!panel) co_return;
    // The tab has to be known before the panel starts, since OnStarted selects its button from
    // this field.
    panel->m_currentMenu = tab;
    panel->ShowPanel();
}
void PanelPopupBoxShop::RefreshBoxTicket() {
    if (PanelPopupBoxShop* const open = OpenOne()) open->UpdateUI();
}

void PanelPopupBoxShop::OnStarted() {
    PanelPopupBaseShop::OnStarted();
    tabs()->SetActiveButton("BtnRune", UserOptions::instance().runeEnable);
    // The first tab is selected before the listener is added, so this selection does not reach
    // OnTabClicked; UpdateUI below fills the list instead.
    tabs()->SelectTab(ButtonOf(m_currentMenu));
    tabs()->OnTabChanged.Add({this, &PanelPopupBoxShop::OnTabClicked});
    Mine().items->deserializeCallback.Add({this, [this] { UpdateTickets(); }});
    UpdateUI();
}
void PanelPopupBoxShop::OnTabClicked(ZorvikButton& button) {
    for (const auto& [tab, name] : boxTabs) {
        // The tab that is already shown is passed over, so clicking it neither scrolls to the top
        // nor asks for the publisher's offers again.
        if (button.object().name() != name || tab == m_currentMenu) continue;
        m_currentMenu = tab;
        UpdateUI();
        ScrollToTop();
        if (tab == TREASURE_BOX) PluginManager::ShowPlacementContent("cashshop_box");
        return;
    }
}

void PanelPopupBoxShop::UpdateUI() {
    const bool areRunes = m_currentMenu == RUNE_BOX;  // runes have a list of their own
    Util::SetObjectVisible(object().Find("LongList"), !areRunes);
    Util::SetObjectVisible(object().Find("RuneBoxes"), areRunes);
    std::vector<ShopOffer> offers;
    for (const BoxShop& row : Rows<BoxShop>())
        if ((row.tabInfo == 0) == (m_currentMenu == TREASURE_BOX) && IsShown(row))
            offers.push_back({nullptr, &row});
    // Boxes of equal order are sorted by id, which keeps their places fixed: order 1 with id 9
    // comes before order 2 with id 3, but after order 1 with id 3.
    std::ranges::sort(offers, {},
                      [](const ShopOffer& offer) { return std::pair(offer.box->order, offer.box->id); });
    if (areRunes)
        Util::SetObjectVisible(object().Find("Empty"), false);
    else
        ShowOffers(std::move(offers));
    UpdateTickets();
    UpdateVipBtnNewTag();
}

void PanelPopupBoxShop::UpdateTickets() const {
    constexpr int key = ClientConst::TREASUREBOX_TICKET_ID,
                  storyStamp = ClientConst::ScenarioClassicStampItemID;
    Util::SetUILabel(object().Find("Info/Event/Title"),
                     {"{0} {1}개", Rows<Item>()[key]->name, Util::Commify(Util::GetItemCount(key))});
    Util::SetObjectVisible(object().Find("Info/Event"), m_currentMenu != RUNE_BOX);
    // The stamp is null outside the promotion tab. That one pointer decides whether the second
    // text is visible, whether the first moves up by 14 to make room, and whether an amount is
    // written.
    const Item* const stamp = m_currentMenu == PROMOTE_BOX ? Rows<Item>()[storyStamp] : nullptr;
    Util::SetObjectVisible(object().Find("Info/Event/Day"), stamp != nullptr);
    if (engine::Object* const keys = object().Find("Info/Event/Title"))  // a single text stands in the middle
        keys->SetLocalPosition({0, stamp ? 14.0f : 0.0f, 0});
    if (stamp)
        Util::SetUILabel(object().Find("Info/Event/Day"),
                         {"{0} {1}개", stamp->name, Util::Commify(Util::GetItemCount(storyStamp))});
}
