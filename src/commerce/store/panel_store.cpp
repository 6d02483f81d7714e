/*
 * Runs the ordinary stores, the guild's store and the sale of the player's own goods on one
 * screen. m_mode tells which store is shown, and the goods come from StoreLists, which Fetch asks
 * for a new list. OpenStore draws the tabs, then the list, then sees to a fetch. Changes to the
 * player's items or the guild mark the list as dirty, and OnUpdate builds it anew. Trade hands an
 * entry to Buy, BuyFromGuild or Sell, which confirm with the player, send the request and report
 * the outcome.
 */
#include "commerce/store/panel_store.h"

#include "core/central_timer.h"
#include "core/features.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "data/item_kinds.h"
#include "data/kinds.h"
#include "data/tables/guilds.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/lords.h"
#include "engine/widgets/grid.h"
#include "guild/guild_manager.h"
#include "heroes/runes/popup_rune_reward.h"
#include "heroes/treasures/popup_treasure_select.h"
#include "modes/pedlar_state_manager.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/goods/reward_info.h"
#include "player/goods/user_items.h"
#include "player/goods/user_runes.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_instance.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/top_goods_info.h"

COMPONENT(PanelStore)

using EnumData::GoodsType;
using EnumData::ItemFilterType;
using EnumData::ItemSlotType;
using enum EnumData::ShopMode;

namespace {

// GUILD has no entry, as its store is shown without tabs.
constexpr std::pair<EnumData::ShopMode, const char*> storeTabs[] = {
    {MARKET, "tab_01"}, {TRADE, "tab_02"},   {VIP, "tab_03"},     {HONOR, "tab_04"},
    {SELL, "tab_05"},   {PACKMAN, "tab_06"}, {MATERIAL, "tab_07"}};

// A treasure goes with the gear of its kind: WEAPON takes WEAPON_TREASURE too. NONE and other
// filters without a case let all goods through.
bool Accepts(ItemFilterType filter, ItemSlotType slot) {
    using enum ItemSlotType;
    switch (filter) {
        case ItemFilterType::WEAPON:
            return slot == WEAPON || slot == WEAPON_TREASURE;
        case ItemFilterType::ARMOR:
            return slot == ARMOR || slot == ARMOR_TREASURE;
        case ItemFilterType::KIT:
            return slot == KIT || slot == KIT_TREASURE;
        case ItemFilterType::CONSUMABLE:
            return slot == CONSUMABLE;
        case ItemFilterType::CRAFT_INGREDIENT:
            return slot == CRAFT;
        case ItemFilterType::TOKEN:
            return slot == TOKEN;
        default:
            return true;
    }
}

const Item* MaterialTicket() {
    return Rows<Item>().First(&Item::itemType, ToInt(EnumData::ItemType::MATERIAL_TICKET));
}

// The pedlar's goods depend on how hard it was to free him.
const char* PedlarDifficulty() {
    const StoreLists::List* const list = StoreLists::Find(PACKMAN);
    if (!list || list->items.empty()) return "발견 되지 않음";
    const auto instance = PedlarStateManager::GetPedlarUserInstance();
    constexpr const char* levels[] = {"매우 쉬움", "쉬움", "쉬움", "보통", "보통", "어려움", "어려움"};
    const int difficulty = instance ? instance->instData->difficulty : 0;
    // The difficulty is an index into the texts: 3 gives the fourth, "보통". A value outside 0 to 6
    // gives an empty text instead of reading past the array, and a missing instance counts as 0.
    return difficulty >= 0 && difficulty < static_cast<int>(std::size(levels)) ? levels[difficulty] : "";
}

// The guild's store has no weapons, the stores of the realm no tickets.
bool IsOffered(ItemFilterType filter, bool isGuild) {
    using enum ItemFilterType;
    // Weapons, armour and kits are for stores other than the guild's, tokens for the guild's
    // alone; the remaining filters are offered in both.
    if (filter == WEAPON || filter == ARMOR || filter == KIT) return !isGuild;
    return filter != TOKEN || isGuild;
}

bool CanBeRefreshed(EnumData::ShopMode mode) { return mode == TRADE || mode == VIP; }

void CountPurchase(const StoreItem& entry, int count) {
    const MyUserData& mine = Mine();
    using Achievement = EnumData::AchievementCheckType;
    mine.achievements->OnUpdateAchievement(Achievement::DO_PURCHASE_SHOP_ITEM, 0, count);
    // Purchases with material tickets count for the general achievement alone, not for the mission
    // on the item or the achievement for gold.
    if (entry.shopMode != MATERIAL) {
        mine.commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::DO_PURCHASE_SHOP_ITEM,
                                                   entry.item->id, count);
        if (Util::IsGoldGoodsType(entry.costType))
            mine.achievements->OnUpdateAchievement(Achievement::DO_PURCHASE_SHOP_ITEM_BY_GOLD, 0, count);
    }
    CommonMissionsDistribution::CheckMissions();
}

}  // namespace

void PanelStore::Describe(engine::ComponentClass& type) {
    StoreScreen::Describe(type);
    type.Operation("Refresh", &PanelStore::Refresh);
}

// ---- Opening

void PanelStore::Show(ShopMode mode) {
    // other scenes show the goods at the top already
    if (LoadedSceneCheckUtil::isScenarioMap()) TopGoodsInfo::Show();
    // The name finds a store that is already open, which then changes its mode instead of a second
    // panel being made. A new panel must get the same name, or the next call wouldn't find it.
    engine::Object* const open = UIComponents::instance().IsActiveInHierarchy("PanelBuyItem_all")
                                     ? UIComponents::instance().Item("PanelBuyItem_all")
                                     : nullptr;
    if (auto* const panel = open ? open->Get<PanelStore>() : nullptr) return panel->OpenStore(mode);
    auto* const panel = Util::InstantiateOnUIRoot<PanelStore>(PrefabsLib::panelTacticStore());
    if (!panel) return;
    panel->object().SetName("PanelBuyItem_all");
    // Set before the panel starts, because OnStarted opens the store that m_mode names.
    panel->m_mode = mode;
    panel->ShowPanel();
}

void PanelStore::OnStarted() {
    StoreScreen::OnStarted();
    object().Find("Tabs")->Get<ZorvikTabButtons>()->OnTabChanged.Add({this, &PanelStore::OnTabChanged});
    object().Find("Filter")->Get<ZorvikTabButtons>()->OnTabChanged.Add({this, &PanelStore::OnFilterChanged});
    // However often these callbacks come between two updates, the list is built once, in OnUpdate.
    Mine().items->deserializeCallback.Add({this, &PanelStore::SetDirty});
    MyGuildData::instance().deserializeStoreHistories.Add({this, &PanelStore::SetDirty});
    MyGuildData::instance().deserializeMeCallback.Add({this, &PanelStore::SetDirty});
    GuildManager::OnGuildError.Add({this, &PanelStore::OnGuildError});
    CentralTimer::instance().AddTimer(1, {this, &PanelStore::OnTick});
    OpenStore(m_mode);
}
void PanelStore::OnDisabled() {
    if (CentralTimer::HasInstance()) CentralTimer::instance().RemoveTimer({this, &PanelStore::OnTick});
}

void PanelStore::OpenStore(ShopMode mode) {
    m_mode = mode;
    ShowTabs();
    UpdateItemList();
    ScrollToTop();
    // The guild's goods are asked for at each opening. Other stores keep a list that is still
    // valid, and OnTick asks for one when it is missing or over and the pause has passed.
    if (mode == GUILD)
        StartRoutine(Fetch());
    else
        OnTick();
}
// The guild's store has no tabs beside it. Each store begins without a filter.
void PanelStore::ShowTabs() {
    const bool isGuild = m_mode == GUILD;
    Util::SetUILabel(object().Find("Title/Label"), isGuild ? "연합상점" : "상점");
    if (engine::Object* const level = object().Find("Bottom/Level"))  // the level takes the place of the tabs
        level->SetLocalPosition({level->localPosition().x, isGuild ? 538.0f : 0.0f, 0});
    auto* const tabs = object().Find("Tabs")->Get<ZorvikTabButtons>();
    for (const auto& [mode, tab] : storeTabs) {
        Util::SetObjectVisible(tabs->object().Find(tab), !isGuild && StoreLists::IsActivatedShopMode(mode));
        // Selecting the tab may report a change; m_mode is already set by then, so OnTabChanged
        // finds the same mode and doesn't open the store again.
        if (mode == m_mode) tabs->SelectTab(tab);
    }
    tabs->object().Get<engine::Grid>()->Reposition();
    auto* const filters = object().Find("Filter")->Get<ZorvikTabButtons>();
    // The buttons are named after the filters, and OnFilterChanged reads the same names. A button
    // whose name is no filter stays as it is.
    for (ZorvikButton* const button : filters->buttons())
        if (const auto filter = ParseEnum<ItemFilterType>(button->object().name()))
            button->object().SetActive(IsOffered(*filter, isGuild));
    filters->object().Get<engine::Grid>()->Reposition();
    filters->SelectTab(EnumName(ItemFilterType::NONE));
}
void PanelStore::OnTabChanged(ZorvikButton& button) {
    for (const auto& [mode, tab] : storeTabs)
        if (button.object().name() == tab && mode != m_mode) OpenStore(mode);
}
void PanelStore::OnFilterChanged(ZorvikButton& button) {
    m_filter = ParseEnum<ItemFilterType>(button.object().name()).value_or(ItemFilterType::NONE);
    UpdateItemList();
    ScrollToTop();
}

// ---- The list

void PanelStore::OnUpdate() {
    if (std::exchange(m_isDirty, false)) UpdateItemList();
}

// A list that is empty or over is asked for again after a pause.
void PanelStore::OnTick() {
    const StoreLists::List* const list = StoreLists::Find(m_mode);
    const bool isPedlarAway = m_mode == PACKMAN && !PedlarStateManager::IsShopOpen();
    // Three things hold a fetch back: a list that is still valid, a pedlar who is away, and the
    // pause. The pause is kept per mode, so a fetch for one store doesn't delay another.
    if ((!list || list->IsOver()) && !isPedlarAway && ServerTime::Now() >= m_nextFetch[m_mode])
        StartRoutine(Fetch());
    // The pedlar can leave while his goods are shown; the list is then built again for as long as
    // it isn't empty.
    if (isPedlarAway && !IsEmpty()) UpdateItemList();
    ShowBottomInfo();
}
engine::Routine PanelStore::Fetch() {
    constexpr int pause = 10;
    // Set before the wait, or the ticks until the reply would send further requests. A fetch at
    // 12:00:00 holds the next one back until 12:00:10.
    m_nextFetch[m_mode] = ServerTime::Now() + TimeSpan::FromSeconds(pause);
    co_await StoreLists::Ask(m_mode);
    UpdateItemList();
}

void PanelStore::UpdateItemList() {
    std::vector<StoreItem> shown;
    const StoreLists::List* const list = StoreLists::Find(m_mode);
    if (list)
        std::ranges::copy_if(list->items, std::back_inserter(shown), [&](const StoreItem& entry) {
            return Accepts(m_filter, ItemSlotType{entry.item->slot});
        });
    // The text for an empty list: goods that exist but were filtered out come first, then the
    // reasons particular to a store. A missing list gives no text except for the pedlar and for
    // selling, whose cases are tested earlier.
    ShowItems(std::move(shown),
              list && !list->items.empty() ? "조건에 맞는 상품이 없습니다."
              : m_mode == PACKMAN
                  ? LocalizedText{"{0}\n{1}", "보부상을 구출하시면 보부상 상점을 이용하실 수 있습니다.",
                                  "보부상은 전투에서 승리하면 드물게 등장합니다."}
              : m_mode == SELL ? "판매 가능한 장비나 도구가 없습니다."
              : list           ? "지금은 판매하는 상품이 없습니다."
                               : "");  // the list is on its way
    ShowBottomInfo();
}

// Shows the level on which the store's goods depend, and the time until others come.
void PanelStore::ShowBottomInfo() const {
    const auto tech = [](int id) {
        const Tech* const row = Rows<Tech>()[id];
        if (!row) return LocalizedText();
        const int level = Features::Manager::GetTechLevel(id, 0);
        return LocalizedText{
            "{0} LV: {1}", row->name,
            level > 0 ? LocalizedText(std::to_string(level)).Build() : LocalizedText("미획득").Build()};
    };
    constexpr int trade = 2501002, greatTrade = 2501003;
    LocalizedText level;
    if (m_mode == MARKET) level = tech(Ids::market);
    // greatTrade replaces trade on the label from its first level on: with trade at 5 and
    // greatTrade at 1, the label tells level 1.
    if (m_mode == TRADE)
        level = tech(Features::Manager::GetTechLevel(greatTrade, 0) > 0 ? greatTrade : trade);
    if (m_mode == VIP) level = {"VIP {0}", Mine().info->vipLevel()};
    if (m_mode == GUILD)
        level = {"상점 등급 {0}   연합 공적 {1}", StoreLists::GetGuildShopGrade(),
                 Util::Commify(GuildManager::guildPoint())};
    if (m_mode == PACKMAN) level = PedlarDifficulty();
    if (const Item* const ticket = m_mode == MATERIAL ? MaterialTicket() : nullptr)
        level = {"{0} {1}개", ticket->name, Util::Commify(Util::GetItemCount(ticket->id))};
    Util::SetUILabel(object().Find("Bottom/Level"), level);

    const StoreLists::List* const list = StoreLists::Find(m_mode);
    // The largest date marks a list without an end to count down to, and a list that is over has
    // no time left to tell; both hide the label.
    const bool hasTime = list && list->validDate != DateTime::MaxValue && !list->IsOver();
    Util::SetObjectVisible(object().Find("Bottom/Time"), hasTime);
    if (hasTime)
        Util::SetUILabel(object().Find("Bottom/Time"),
                         {"남은 시간 : {0}", Util::GetRemainingTime(list->validDate - ServerTime::Now(), 2)});
    Util::SetObjectVisible(object().Find("Bottom/BtnRenewal"), CanBeRefreshed(m_mode));
}

void PanelStore::Refresh() { StartRoutine(AskToRefresh()); }
engine::Routine PanelStore::AskToRefresh() {
    // Copied because the player may change the store while the popup is open; the cost, the
    // request and the tracking must mean the same one.
    const ShopMode mode = m_mode;
    const int used = Mine().dailyCounts->GetCurrentRefreshCount(mode);
    // The limit is the feature's value plus 5, so a value of 3 allows 8 a day. The cost is that of
    // the next refresh: after 2 it is asked for number 3.
    const int most = Features::Manager::GetValue("상점리셋(한도)") + 5;
    const int cost = StoreLists::GetRefreshCost(mode, used + 1);
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("물품 갱신");
    popup->SetLabel2(used < most ? "금전을 사용하여 물품 목록을 갱신합니다."
                                 : "오늘 목록 갱신 회수를 모두 사용하였습니다.");
    PopupCenter::SetStoreRefreshText(*popup, used, most);
    if (used < most) {
        popup->SetPurchase("갱신", {GoodsType::Gold, cost});
        popup->SetCancel("취소");
    } else {
        popup->SetConfirm({});
    }
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    if (!Util::CanUseGoods(GoodsType::Gold, cost)) {
        PanelPopupCenterText::Show("금전이 부족합니다.", 1);
        co_return;
    }
    const Reply reply =
        co_await HttpRequest::SendAndWait("/store/refreshStoreItemList", {{"shopMode", EnumName(mode)}});
    if (!reply.success()) co_return;
    PluginManager::TrackCommodity(GoodsType::Gold, Format("상점 목록 갱신({0})", EnumName(mode)), cost, true);
    StoreLists::Take(reply.packet());
    UpdateItemList();
}

// ---- Trade. A purchase keeps its own entry until the reply: the player may have chosen something else
// meanwhile.

engine::Routine PanelStore::Trade(StoreItem entry, int count) {
    // An entry carries the mode of its store, so the choice holds even if another store is shown
    // by now.
    if (entry.shopMode == SELL) return Sell(std::move(entry), count);
    return entry.shopMode == GUILD ? BuyFromGuild(std::move(entry), count) : Buy(std::move(entry), count);
}

engine::Routine PanelStore::Buy(StoreItem entry, int count) {
    // A ticket for runes is turned down before the player confirms when the rune inventory reports
    // its maximum for this count.
    const bool isRune = entry.item->itemType == ToInt(EnumData::ItemType::TICKET_RAND_TIER_RUNE);
    if (isRune && Mine().userRuneItems->isInvenMaxAmount(count)) {
        PanelPopup1BtnConfirm::ShowPopup("보유 보패 최대치 도달",
                                         "보유 중인 보패가 최대치에 도달하여\n보패를 획득할 수 "
                                         "없습니다.\n불필요한 보패를 분해한 후에 다시 시도해주세요.");
        co_return;
    }
    if (!co_await Confirm(entry, count)) co_return;
    Reply reply;
    // The store of materials names a row by its id and an amount. The others name the list and the
    // entry's serial on it, and can be answered with "old list".
    if (entry.shopMode == MATERIAL) {
        reply = co_await HttpRequest::SendAndWait(
            "/store/purchaseMaterialStore",
            {{"shopMode", EnumName(MATERIAL)}, {"ticketShopId", entry.pDataId}, {"buyAmount", count}});
    } else {
        // buyItems is a text that holds JSON, here a list of one: serial 12 and count 3 give
        // [{"srl":12,"amount":3}].
        const std::string items = ToJson(json::array(1, {{"srl", entry.srl}, {"amount", count}}));
        reply = co_await HttpRequest::SendAndWait(
            "/store/purchaseItems",
            {{"shopMode", EnumName(entry.shopMode)}, {"listSrl", entry.listSrl}, {"buyItems", items}});
    }
    if (reply.errorType() == "no money")
        PanelPopupCenterText::Show(
            {"{0}이 부족합니다.", Util::GetGoodsTypeName(reply.body().Get("lackCostType", entry.costType))},
            1);
    if (reply.errorType() == "Not enough MaterialTicket")
        if (const Item* const ticket = Rows<Item>()[entry.costItemId])
            PanelPopupCenterText::Show({"{0}이 부족합니다.", ticket->name}, 1);
    // The entry belongs to a list that no longer holds, so a new one is asked for. The purchase
    // isn't repeated; the player has to choose again.
    if (reply.errorType() == "old list") {
        PanelPopupCenterText::Show("상품 목록이 바뀌었습니다. 다시 골라 주세요.", 1.5f);
        co_await StoreLists::Ask(entry.shopMode);
        UpdateItemList();
    }
    if (!reply.success()) co_return;
    if (reply.Refusal("error")) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "상품 구매에 실패 했습니다.\n다시 시도해 주세요.");
    } else {
        PluginManager::TrackCommodity(entry.costType, Format("상점 구매({0})", EnumName(entry.shopMode)),
                                      entry.price, true);
        if (entry.item->tresureType != 0) PluginManager::TrackPurchaseTreasure(entry.item->id);
        CountPurchase(entry, count);
        PanelPopupCenterText::Show(reply.body().Get("byMail", false)
                                       ? "구매하신 물품이 서신으로 발송되었습니다."
                                       : "구매하였습니다.",
                                   1.5f);
    }
    // The reply may bring a list with it, after a refusal too; it must be taken before the goods
    // are drawn below.
    if (reply.packet().Find("itemList")) StoreLists::Take(reply.packet());
    // The type of the first reward decides the popup for them all; without rewards none is shown.
    const auto rewards = RewardInfo::Deserialize(reply.body().Object("rewardSet"));
    if (!rewards.empty())
        rewards[0].type == RewardInfo::Type::Rune ? PopupRuneCreate::Show(rewards)
                                                  : PopupTreasureSelectDirect::Show(rewards);
    UpdateItemList();
}

engine::Routine PanelStore::BuyFromGuild(StoreItem entry, int count) {
    if (!co_await Confirm(entry, count)) co_return;
    const Reply reply = co_await GuildManager::PurchaseItem(entry.pDataId, count);
    if (!reply.success()) co_return;
    if (const GuildShop* const row = Rows<GuildShop>()[entry.pDataId])
        PluginManager::TrackUnionShop(*row, count, GuildManager::guildPoint(), GuildManager::myGuild().level);
    PluginManager::TrackCommodity(GoodsType::GuildPoint, "연합상점 구매", entry.price * count, true);
    // Treasures among the new items get a popup that shows them, in place of the short message.
    // Items without a row are passed over.
    std::vector<int> treasures;
    for (const JsonObject item : reply.packet().Array("new_items")) {
        const Item* const row = Rows<Item>()[item.Get("itemId", 0)];
        if (row && Util::IsTreasure(ItemSlotType{row->slot})) treasures.push_back(row->id);
    }
    if (treasures.empty())
        PanelPopupCenterText::Show("구매하였습니다.", 1.5f);
    else
        PopupTreasureSelectDirect::Show(treasures);
    UpdateItemList();
}
void PanelStore::OnGuildError(const std::string& error, bool&) {
    // A player who isn't in a guild can't go on in its store; with another store open the error
    // changes nothing here.
    if (m_mode == GUILD && error == "guild_err_not_in_guild") ClosePanel();
}

engine::Routine PanelStore::Sell(StoreItem entry, int count) {
    constexpr const char* notTreasures = "보물아이템은 판매할 수 없습니다.";
    // Refused before the popup opens; the server's own refusal of treasures gets the same message
    // below.
    if (entry.userItem->isTreasure()) {
        PanelPopupCenterText::Show(notTreasures, 1);
        co_return;
    }
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("판매");
    const LocalizedText goods{"{0} {1}개", entry.item->name, Util::Commify(count)};
    popup->SetLabel2({"다음 아이템을 {0}합니다.\n {1}", "판매", goods.Build()});
    popup->SetPurchase("판매", entry.GetPrice(count));
    popup->SetCancel("취소");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    // The request's items field is a text holding an object with a list: serial 12 and count 3
    // give {"items":[{"srl":12,"amount":3}]}.
    const std::string items =
        ToJson(json::object{{"items", json::array(1, {{"srl", entry.userItem->srl}, {"amount", count}})}});
    const Reply reply = co_await HttpRequest::SendAndWait("/item/sellItems", {{"items", items}});
    if (reply.errorType() == "cannot sell treasuretype") PanelPopupCenterText::Show(notTreasures, 1);
    // The list isn't rebuilt here: OnStarted hooked SetDirty to the player's items, so it follows
    // when these are read anew.
    if (reply.success()) PanelPopupCenterText::Show("판매하였습니다.", 1);
}
