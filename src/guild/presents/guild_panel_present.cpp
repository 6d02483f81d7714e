/*
 * Shows a guild's store with the log of gains and presents, and lets stock be handed out to
 * members. The store panel subscribes to storage updates and guild errors, then runs one request
 * coroutine whose pages are merged into two lists and drawn together. Choosing an entry opens a
 * tooltip, whose buttons lead to the popup for handing out or to the one for the conditions. The
 * popup for handing out keeps members and shares as parallel lists: sliders, the even split and
 * the split by merit change the shares, and Present sends them. On success it calls back to the
 * panel, which asks for the newest log pages.
 */
#include "guild/presents/guild_panel_present.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "data/tables/guilds.h"
#include "data/tables/items.h"
#include "engine/drawing/text.h"
#include "engine/widgets/grid.h"
#include "guild/guild_manager.h"
#include "guild/guild_member_list_view.h"
#include "guild/guild_permission.h"
#include "guild/guild_rules.h"
#include "guild/guild_texts.h"
#include "player/goods/goods.h"
#include "player/user_data_set.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/reward_grid.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/quantity_slider.h"

COMPONENT(GuildPanelPresent)
COMPONENT(GuildUIInventoryItem)
COMPONENT(GuildUIPresentHistoryListItem)
COMPONENT(GuildPopupSharePresent)
COMPONENT(GuildUIPresentMemberListItem)
COMPONENT(GuildPopupPresentCondition)

using EnumData::GoodsType;
using EnumData::ItemType;

namespace {

// For goods, itemId holds a GoodsType value and not a key of the item table, so it is converted
// before the lookup. The row can be null, which NameOf, ConditionsOf and UpdateStorageUI check
// for.
const Item* RowOf(const GuildItem& item) {
    return Rows<Item>()[item.isGoods() ? Util::GoodTypeToItemID(GoodsType{item.itemId}) : item.itemId];
}
std::string NameOf(const GuildItem& item) {
    const Item* const row = RowOf(item);
    return row ? Localization::Get(row->name) : std::string();
}
// Null, whether the item row or the conditions are lacking, means that the item can't be given:
// AllowanceOf then yields 0 and the tooltip offers no button for presenting.
const GuildPresent* ConditionsOf(const GuildItem& item) {
    const Item* const row = RowOf(item);
    return row ? Rows<GuildPresent>().First(&GuildPresent::item, row->id) : nullptr;
}
// What the member may still get: their limit less what they have been given. With a limit of 5 and
// 3 given, 2 remain; with 7 given, the clamp makes it 0, so no negative allowance enters the
// shares.
int AllowanceOf(const GuildMember& member, const GuildItem& item) {
    const GuildPresent* const conditions = ConditionsOf(item);
    return conditions ? std::max(member.GetPresentLimit(*conditions) - item.GetHistory(member.uid), 0) : 0;
}
// The guild's own money looks like silver.
int LookOf(const GuildItem& item) {
    // Swaps the look alone; names, conditions and the request to hand out still go by the item's
    // own id. The result is a GoodsType value for goods and an item id otherwise, so it must be
    // passed on with the matching type.
    const bool isMoney = item.isGoods() && GoodsType{item.itemId} == GoodsType::GuildMoney;
    return isMoney ? ToInt(GoodsType::Silver) : item.itemId;
}
// Shows the icon without the amount, which stands beside it.
void ShowIcon(engine::Object* grid, const GuildItem& item, float scale) {
    Util::AddRewardUI(grid,
                      RewardInfo{.type = item.isGoods() ? RewardInfo::Type::Good : RewardInfo::Type::Item,
                                 .id = LookOf(item)},
                      {.scale = scale, .depth = 1, .countable = false});
}

}  // namespace

// ---- The store

void GuildPanelPresent::Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }

void GuildPanelPresent::Show() {
    auto* const panel = Util::InstantiateOnUIRoot<GuildPanelPresent>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Guild/GuildPresent"));
    if (panel) panel->ShowPanel();
}

// Both subscriptions are made before the request starts, so its replies find the handlers in
// place. ClosePanelImpl has to remove the same two.
void GuildPanelPresent::ShowPanelImpl() {
    MyGuildData& guild = MyGuildData::instance();
    guild.storage.deserializeCallback.Add({this, &GuildPanelPresent::UpdateStorageUI});
    GuildManager::OnGuildError.Add({this, &GuildPanelPresent::OnGuildError});
    // The handler is attached before the tab is selected, so that it is there should the selection
    // itself raise the event.
    const auto start = [this](const char* name, auto handler, int tab) {
        auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), name);
        if (!tabs) return;
        tabs->OnTabChanged.Add({this, handler});
        tabs->SelectTab(tab);
    };
    start("HistoryTabs", &GuildPanelPresent::OnHistoryTabChanged, 0);
    start("FilterTabs", &GuildPanelPresent::OnFilterChanged, ToInt(ms_curFilter));
    m_request = StartRoutine(Request());
}
void GuildPanelPresent::ClosePanelImpl() {
    if (!GuildDataSet::HasInstance()) return;
    MyGuildData::instance().storage.deserializeCallback.Remove({this, &GuildPanelPresent::UpdateStorageUI});
    GuildManager::OnGuildError.Remove({this, &GuildPanelPresent::OnGuildError});
}
// Closes the panel when the player turns out to be in no guild, and marks that error as dealt
// with. Other errors leave isHandled untouched for whoever else listens.
void GuildPanelPresent::OnGuildError(const std::string& errorType, bool& isHandled) {
    if (errorType != "guild_err_not_in_guild") return;
    isHandled = true;
    ClosePanel();
}

// Asks for the store and its logs; a refused part is left out, and the rest is shown all the same. The first
// request gets the latest page of each log, later ones the next pages, and after something was handed out the
// latest page again.
engine::Routine GuildPanelPresent::Request(bool isForNewest) {
    MyGuildData& guild = MyGuildData::instance();
    // Merges a page into the entries by srl, because a newest page can overlap with what is
    // already held. The lowest srl seen becomes the point from which the next page is asked for,
    // and 0 stands for none yet: entries 40, 39 and 38 take it from 0 to 38.
    const auto read = [=](const GuildPresentHistories& log, int toldLast,
                          std::vector<GuildPresentHistory>& entries, int& last) {
        // Has to be settled before the loop fills the entries. A refresh of a log that already has
        // some must not move its paging point: with last at 38, new entries 42 and 41 leave it
        // there, while a told last of 41 would make the next request fetch known pages again.
        const bool isNext = !isForNewest || entries.empty();
        for (const GuildPresentHistory& entry : log.page)
            if (std::ranges::find(entries, entry.srl, &GuildPresentHistory::srl) == entries.end()) {
                entries.push_back(entry);
                last = last == 0 ? entry.srl : std::min(last, entry.srl);
            }
        // When the reply names its own point, that one takes precedence over the lowest srl found.
        if (isNext && toldLast > 0) last = toldLast;
    };
    // Two empty logs stand for the first request, so paging and refreshing don't fetch the storage
    // again once a log has entries.
    if (m_gains.empty() && m_presents.empty()) co_await GuildManager::GetGuildStorage();
    const Reply gains = co_await GuildManager::GetStorageLog(isForNewest ? 0 : m_storageLastSrl);
    if (gains.success())
        read(guild.storageHistories, gains.packet().Get("storage_log_last", 0), m_gains, m_storageLastSrl);
    const Reply presents = co_await GuildManager::GetPresentLog(isForNewest ? 0 : m_presentLastSrl);
    if (presents.success())
        read(guild.presentHistories, presents.packet().Get("present_log_last", 0), m_presents,
             m_presentLastSrl);
    // OnSelectedInven opens no tooltip until this is true, since the allowances depend on what
    // members have been given. A refusal in a later request sets it back to false.
    m_knowsPresents = (co_await GuildManager::RequestMemberPresentHistory()).success();
    UpdateHistoryUI();
}

// The button's place among its siblings is cast to the filter, so the tabs must stand in the order
// of InvenFilterType. ShowPanelImpl relies on the same order when it selects the tab.
void GuildPanelPresent::OnFilterChanged(ZorvikButton& tab) {
    ms_curFilter = InvenFilterType{tab.object().siblingIndex()};
    UpdateStorageUI();
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Inventory/Scroll View/Grid"))
        grid->SetPostion(0);
}
void GuildPanelPresent::UpdateStorageUI() {
    auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "Inventory/Scroll View/Grid");
    if (!grid) return;
    std::vector<GuildInvenCellData> cells;
    for (const GuildItem& item : MyGuildData::instance().storage.all) {
        const Item* const row = RowOf(item);
        const ItemType type = row ? ItemType{row->itemType} : ItemType::NONE;
        const bool isGoods = item.isGoods(), isTool = type == ItemType::CRAFT_INGREDIENT;
        // The first part is a range over the enum's order, both ends included, so a type inserted
        // between them in ItemType would be left out of the last tab as well.
        const bool isNeither =
            (type >= ItemType::GOODS_CASH && type <= ItemType::EXP_UNIT) || type == ItemType::ACTIVITY_POINT;
        // An entry without an item row appears under All, and under Goods if it is goods; the last
        // tab demands a row, since without one the type is unknown.
        const bool fits = ms_curFilter == InvenFilterType::All     ? true
                          : ms_curFilter == InvenFilterType::Goods ? isGoods
                          : ms_curFilter == InvenFilterType::Tools ? !isGoods && isTool
                                                                   : !isGoods && row && !isTool && !isNeither;
        if (fits) cells.push_back({item, this});
    }
    Util::SetObjectVisible(object().Find("Inventory/Empty"), cells.empty());
    grid->ChangeItem(std::move(cells));
}

// As with the filter, the tab's place is the enum's value. The scroll position is reset here and
// not in UpdateHistoryUI, which also runs after a further page has loaded and would then throw the
// reader back to the top.
void GuildPanelPresent::OnHistoryTabChanged(ZorvikButton& tab) {
    m_curHistory = HistoryType{tab.object().siblingIndex()};
    UpdateHistoryUI();
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "History/Scroll View/Grid"))
        grid->SetPostion(0);
}
void GuildPanelPresent::UpdateHistoryUI() {
    auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), "History/Scroll View/Grid");
    if (!grid) return;
    std::vector<GuildPresentHistory> entries;
    // Presents stand in both logs.
    if (m_curHistory != HistoryType::Present)
        std::ranges::copy_if(m_gains, std::back_inserter(entries),
                             [](const GuildPresentHistory& entry) { return !entry.isPresent(); });
    if (m_curHistory != HistoryType::Gain) std::ranges::copy(m_presents, std::back_inserter(entries));
    // Newest first, across both logs. Entries with the same regDate keep the order in which they
    // were added, gains before presents, so they don't swap places between redraws.
    std::ranges::stable_sort(entries, std::greater(), &GuildPresentHistory::regDate);
    Util::SetObjectVisible(object().Find("History/Empty"), entries.empty());
    // Asks for the next pages when the grid wants more. While a request runs, another isn't
    // started: it could set out from the same last srl and fetch the same page twice.
    grid->callBackNextLoading = {this, [this] {
                                     if (!m_request.IsRunning()) m_request = StartRoutine(Request());
                                 }};
    grid->ChangeItem(std::move(entries));
}

// While the members' presents aren't known, a click shows nothing; it starts a request for them
// unless one is running, and the player has to click again afterwards.
void GuildPanelPresent::OnSelectedInven(const GuildItem& item) {
    if (!m_knowsPresents) {
        if (!m_request.IsRunning()) m_request = StartRoutine(Request(true));
        return;
    }
    const GuildPresent* const conditions = ConditionsOf(item);
    // Conditions whose limits are all 0 count the same as no conditions: the tooltip then says
    // that the item can't be given.
    const bool canBeGiven =
        conditions && std::ranges::any_of(conditions->maxLimit, [](int limit) { return limit > 0; });
    TooltipSubject subject{.type = item.isGoods() ? TooltipSubject::Type::Goods : TooltipSubject::Type::Item,
                           .id = LookOf(item),
                           .amount = item.amount};
    // The tooltip and the popup opened from it may outlast this panel, so the callback holds a Ref
    // and tests it before starting the request.
    const engine::Ref panel = this;
    // Handing out needs the permission; the conditions can be looked up without it.
    if (canBeGiven && GuildPermission::HasPermission(GuildPermission::Present))
        subject.buttons.push_back({"BtnPresent", [item, panel] {
                                       GuildPopupSharePresent::Show(item, [panel] {
                                           if (panel)
                                               panel->m_request = panel->StartRoutine(panel->Request(true));
                                       });
                                   }});
    if (canBeGiven)
        subject.buttons.push_back({"BtnCondition", [item] { GuildPopupPresentCondition::Show(item); }});
    else
        subject.origin = {"{0}\n", LocalizedText("수여할 수 없는 물품입니다.").Build()};
    Util::ShowTooltip(item.isGoods() ? PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Guild/Tooltip_GuildGoods")
                                     : PrefabsLib::guildItemTooltip(),
                      std::move(subject));
}

void GuildUIInventoryItem::Describe(engine::ComponentClass& type) {
    type.Operation("ItemClicked", &GuildUIInventoryItem::ItemClicked);
}
// The data is kept for ItemClicked, so a click concerns the entry that the cell was last filled
// with.
void GuildUIInventoryItem::UpdateData(const GuildInvenCellData& data) {
    m_data = data;
    ShowIcon(object().Find("Grid"), data.item, 0.9f);
    Util::SetUILabel(object().Find("Name"), {"{0}", NameOf(data.item)});
    Util::SetUILabel(object().Find("Amount"), Util::Commify(data.item.amount));
}
void GuildUIInventoryItem::ItemClicked() {
    if (m_data.panel) m_data.panel->OnSelectedInven(m_data.item);
}

void GuildUIPresentHistoryListItem::UpdateData(const GuildPresentHistory& history) {
    // The goods type takes precedence; itemId counts only when that is None.
    const int itemId =
        history.goodsType != GoodsType::None ? Util::GoodTypeToItemID(history.goodsType) : history.itemId;
    const Item* const item = Rows<Item>()[itemId];
    Util::SetUILabel(object().Find("Date"), history.regDate.ToLocalTime().ToString("yy.MM.dd"));
    Util::SetUILabel(object().Find("Type"), GuildManager::GetPresentTypeText(history));
    Util::SetUILabel(object().Find("Item"), {"{0} {1}개", item ? Localization::Get(item->name) : "",
                                             Util::Commify(history.amount())});
    engine::Object* const label = object().Find("Name");
    // Cleared at once, because the name may come later and the cell would show that of its former
    // entry until then.
    Util::SetUILabel(label, "");
    const GuildMember* const member = MyGuildData::instance().members[history.userId];
    // Gains without a giver are the guild's own.
    const std::string& known = history.userId == 0 ? GuildManager::myGuild().name
                               : member            ? member->name
                                                   : std::string();
    // The guild itself and its present members are named from the data at hand. Anyone else, such
    // as a member who has left, is looked up by user id below.
    if (!known.empty()) return Util::SetUILabel(label, {"{0}", text::AsWritten(known)});
    // The reply can arrive after the cell has moved on to another row. The index captured now is
    // compared with the current one, and a name for a row no longer shown is dropped.
    UserDataSet::instance().GetUserInfoAsync(
        history.userId, {this, [this, label = engine::Ref(label), index = Index](UserInfo& info) {
                             if (index == Index)
                                 Util::SetUILabel(label, {"{0}", text::AsWritten(info.nationName)});
                         }});
}

// ---- Handing out

void GuildPopupSharePresent::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnPresentClicked", &GuildPopupSharePresent::OnPresentClicked);
    type.Operation("OnFairPresentClicked", &GuildPopupSharePresent::OnFairPresentClicked);
    type.Operation("OnWeeklyRagePointPresentClicked",
                   &GuildPopupSharePresent::OnWeeklyRagePointPresentClicked);
    type.Operation("OnWeeklyContributionPresentClicked",
                   &GuildPopupSharePresent::OnWeeklyContributionPresentClicked);
    type.Operation("OnWeeklyActivityPointPresentClicked",
                   &GuildPopupSharePresent::OnWeeklyActivityPointPresentClicked);
}

void GuildPopupSharePresent::Show(const GuildItem& item, engine::Callback<void()> onPresented) {
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupSharePresent>(PrefabsLib::popupGuildSharePresent());
    if (!popup) return;
    const GuildItem* const held = MyGuildData::instance().storage[item.itemId];
    popup->m_item = held ? *held : item;  // the store's record also has what members have been given
    // Items go out singly, FreeGold in tens and other goods in ten thousands. This step is used
    // for the sliders and for the even split.
    popup->m_step = !item.isGoods() ? 1 : GoodsType{item.itemId} == GoodsType::FreeGold ? 10 : 10000;
    // Cut down to whole steps: 25,300 at a step of 10,000 leaves 20,000 to hand out, and 9,999
    // leaves 0, which PresentByPoint reports as a shortage.
    popup->m_maxAmount = item.amount / popup->m_step * popup->m_step;
    popup->m_onPresented = std::move(onPresented);
    popup->ShowPanel();
    popup->Fill();
}

// Reads m_item, which Show must have set before, and m_maxAmount through UpdateSliders. It appends
// to the lists, so a second call would enter the members twice.
void GuildPopupSharePresent::Fill() {
    // Both lists grow together: an index means the same member in m_members and m_shares. PlaceOf,
    // most, SetAmount and Present depend on this, so neither list may be sorted or shortened by
    // itself. The list shown gets its own copy through SetMembers.
    for (const auto& member : MyGuildData::instance().members) {
        m_members.push_back(member);
        m_shares.push_back({.allowance = AllowanceOf(*member, m_item)});
    }
    ShowIcon(object().Find("Item/Grid"), m_item, 1);
    Util::SetUILabel(object().Find("Item/Name"), {"{0}", NameOf(m_item)});
    // Builds a column from one figure of a share. The share is looked up whenever text or order is
    // asked for, so the column follows later changes; the difference of two figures gives the
    // order by its sign.
    const auto column = [this](int PresentShares::Share::*figure) {
        const auto of = [this, figure](const GuildMember& member) {
            return m_shares[PlaceOf(member)].*figure;
        };
        return GuildUIMemberListObject::CustomColumn{
            .text = [of](const GuildMember& member) { return Util::Commify(of(member)); },
            .compare = [of](const GuildMember& one,
                            const GuildMember& other) { return of(one) - of(other); }};
    };
    if (auto* const list = object().GetInChildren<GuildUIMemberListObject>(true)) {
        list->customColumns = {column(&PresentShares::Share::allowance),
                               column(&PresentShares::Share::amount)};
        list->customColumns.back().text = nullptr;  // the slider shows the amount
        list->SetMembers(m_members);
    }
    UpdateSliders();
}
// Compares addresses, not uids, so the member must be one of the objects held in m_members. For
// another it returns the size of the list, which is no valid index into m_shares.
std::size_t GuildPopupSharePresent::PlaceOf(const GuildMember& member) const {
    const auto isMember = [&](const auto& other) { return other.get() == &member; };
    return static_cast<std::size_t>(std::ranges::find_if(m_members, isMember) - m_members.begin());
}

// The highest amount this member's slider may take. Their own amount is added back, since a new
// one replaces it: with 100 to hand out, 70 assigned and 20 of that theirs, 30 + 20 = 50 is
// available, and an allowance of 40 makes it 40.
int GuildPopupSharePresent::most(std::size_t member) const {
    const PresentShares::Share& share = m_shares[member];
    return std::min(share.allowance, m_maxAmount - PresentShares::TotalAmount(m_shares) + share.amount);
}
// An unchanged amount ends early and spares the redraw of the whole list. Otherwise the cap is
// worked out while the old amount still stands in the shares, as most expects.
void GuildPopupSharePresent::SetAmount(std::size_t member, int amount) {
    if (m_shares[member].amount == amount) return;
    m_shares[member].amount = std::min(amount, most(member));
    UpdateSliders();
}
void GuildPopupSharePresent::UpdateSliders() {
    Util::SetUILabel(object().Find("Item/Rest"),
                     {"남은 수량 {0}", Util::Commify(m_maxAmount - PresentShares::TotalAmount(m_shares))});
    // What one member gets reduces what is left for the others, so all cells are refreshed and not
    // just the one whose slider moved.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true))
        for (int i = 0; i < grid->MaxCellData(); ++i) grid->UpdateCellData(i);
}

void GuildPopupSharePresent::TellShortage() const {
    PanelPopup1BtnConfirm::ShowPopup("분배 불가",
                                     {"{0}이(가) 부족하여 분배를 진행할 수 없습니다.", NameOf(m_item)});
}

void GuildPopupSharePresent::OnFairPresentClicked() {
    const auto candidates = std::ranges::count_if(
        m_shares, [](const PresentShares::Share& share) { return share.allowance > 0; });
    if (candidates == 0) {
        PanelPopup1BtnConfirm::ShowPopup("분배 불가",
                                         "수여할 수 있는 연합원이 없어 분배를 진행할 수 없습니다.");
        return;
    }
    // Everyone with an allowance must be able to get at least one step: three candidates at a step
    // of 10 need 30.
    if (m_maxAmount < candidates * m_step) return TellShortage();
    // Cut to whole steps, so that the level fits the slider: 37 at a step of 10 becomes 30, and
    // anything under 10 becomes 0, which ends the split with a notice.
    const int level = PresentShares::FairLevel(m_shares, m_maxAmount) / m_step * m_step;
    if (level == 0) return PanelPopupCenterText::Show("더 이상 분배할 수 없습니다.", 2);
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    // Shared by the two callbacks below, which run after this method has returned. It starts at
    // the full level, so confirming without touching the slider applies that.
    const auto amount = std::make_shared<int>(level);
    popup->SetTitle("균등 분배");
    popup->SetSlider({.min = 0, .max = level, .value = level, .step = m_step}, GoodsType::None,
                     [](int) { return 0; },
                     {"연합원마다 {0}을(를) 얼마나 수여할지 정합니다.", NameOf(m_item)});
    popup->OnSlider.Add([amount](int value) { *amount = value; });
    popup->SetYes("확인");
    popup->SetCancel("취소");
    // The shares change only on confirmation; moving the slider merely notes the value, and a
    // cancelled popup leaves earlier amounts as they were.
    popup->OnYes.Add({this, [this, amount] {
                          PresentShares::SetFairAmount(m_shares, *amount);
                          UpdateSliders();
                      }});
    popup->ShowPanel();
}

void GuildPopupSharePresent::OnWeeklyRagePointPresentClicked() {
    PresentByPoint(&GuildMember::beforeWeeklyRaidRage);
}
void GuildPopupSharePresent::OnWeeklyContributionPresentClicked() {
    PresentByPoint(&GuildMember::beforeWeeklyContribution);
}
void GuildPopupSharePresent::OnWeeklyActivityPointPresentClicked() {
    PresentByPoint(&GuildMember::beforeWeeklyActivityPoint);
}
// The three buttons for points differ only in the getter they pass. Its figures become the merits
// by which the stock is split.
void GuildPopupSharePresent::PresentByPoint(int (GuildMember::*point)() const) {
    if (m_maxAmount == 0) return TellShortage();
    // Merits are written anew for every member, so nothing of an earlier split by other points
    // remains.
    for (std::size_t i = 0; i < m_members.size(); ++i) m_shares[i].merit = ((*m_members[i]).*point)();
    if (!PresentShares::SplitByMerit(m_shares, m_maxAmount)) {
        PanelPopup1BtnConfirm::ShowPopup("분배 불가",
                                         "수여할 수 있는 연합원이 없어 분배를 진행할 수 없습니다.");
        return;
    }
    UpdateSliders();
}

// Hands out the presents. After a refusal the amounts stay.
engine::Routine GuildPopupSharePresent::Present() {
    std::vector<GuildManager::Present> presents;
    for (std::size_t i = 0; i < m_members.size(); ++i)
        if (m_shares[i].amount > 0) presents.push_back({m_members[i]->uid, m_shares[i].amount});
    // With nothing assigned, no request is sent and the popup stays open.
    if (presents.empty()) {
        PanelPopup1BtnConfirm::ShowPopup("수여 실패",
                                         "수여할 물품의 수량을 설정하지 않아\n수여를 진행할 수 없습니다.");
        co_return;
    }
    const Reply reply = co_await GuildManager::PresentItems(m_item.itemId, presents);
    // This refusal gets its own message, as the choice of recipients caused it; others bring none
    // from here.
    if (reply.errorType() == "exit member")
        PanelPopup1BtnConfirm::ShowPopup("수여 실패",
                                         "수여 대상 중, 탈퇴한 연합원이 있어 수여를 진행할 수 없습니다.");
    // Checked ahead of the success, so that a player who is no longer in a guild doesn't keep the
    // popup open after a refusal.
    if (!GuildManager::isGuildMember()) ClosePanel();
    if (!reply.success()) co_return;
    PanelPopup1BtnConfirm::ShowPopup("수여 완료", {"연합원에게 {0}을(를) 수여하였습니다.", NameOf(m_item)});
    // Tells the opener, here the store panel, before closing, while the popup that owns the
    // callback is still open.
    m_onPresented();
    ClosePanel();
}

void GuildUIPresentMemberListItem::UpdateData(const GuildUIMemberListObject::Entry& entry) {
    GuildUIRecruitMemberListItem::UpdateData(entry);
    const engine::Ref popup = object().GetInParents<GuildPopupSharePresent>();
    auto* const slider = object().GetInChildren<QuantitySlider>(true);
    if (!popup || !slider) return;
    const std::size_t member = popup->PlaceOf(*entry.member);
    const PresentShares::Share& share = popup->m_shares[member];
    // With no allowance left there is nothing to choose, so the HasAll mark stands in place of the
    // slider.
    slider->object().SetActive(share.allowance > 0);
    Util::SetObjectVisible(object().Find("HasAll"), share.allowance == 0);
    m_isFilling = true;  // the slider's first value isn't the player's choice
    // Bound anew at every filling, because the cell may now stand for another member. While
    // m_isFilling is set, the value put in by Set is ignored; otherwise it would go to SetAmount,
    // which can refresh the whole list in the middle of this filling.
    slider->OnChanged = {this, [this, popup, member](int amount) {
                             if (!m_isFilling && popup) popup->SetAmount(member, amount);
                         }};
    slider->Set({.min = 0, .max = popup->most(member), .value = share.amount, .step = popup->m_step});
    m_isFilling = false;
}

// ---- GuildPopupPresentCondition

void GuildPopupPresentCondition::Show(const GuildItem& item) {
    const GuildPresent* const conditions = ConditionsOf(item);
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupPresentCondition>(PrefabsLib::popupGuildPresentCondition());
    if (!popup || !conditions) return;
    popup->ShowPanel();
    engine::Object& object = popup->object();
    ShowIcon(object.Find("Item/Grid"), item, 1);
    Util::SetUILabel(object.Find("Item/Name"), {"{0}", NameOf(item)});
    // The table gives the upper bounds, and each tier starts one above the last. Bounds of 100,
    // 500 and 0 read as 0 ~ 100, 101 ~ 500 and 501 ~, because a bound below the start means an
    // open end. Such a tier has to come last, as the next start is taken from its bound.
    int from = 0;
    engine::Object* const tiers = object.Find("Tiers/Scroll View/Grid");
    // Stops at the shorter of the two lists, since a tier needs both a bound and a limit.
    for (int i = 0; i < std::min(conditions->contribution.size(), conditions->maxLimit.size()); ++i) {
        engine::Object* const tier =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Guild/PresentTier"), tiers);
        if (!tier) break;
        const int to = conditions->contribution[i];
        Util::SetUILabel(tier->Find("Contribution/Label"),
                         to >= from ? LocalizedText("{0} ~ {1}", Util::Commify(from), Util::Commify(to))
                                    : LocalizedText("{0} ~", Util::Commify(from)));
        Util::SetUILabel(tier->Find("Value/Label"), Util::Commify(conditions->maxLimit[i]));
        from = to + 1;
    }
    // Laid out once, after the tiers have been added.
    if (auto* const grid = tiers ? tiers->Get<engine::Grid>() : nullptr) grid->Reposition();
    auto* const list = object.GetInChildren<GuildUIMemberListObject>(true);
    if (!list) return;
    const GuildItem* const held = MyGuildData::instance().storage[item.itemId];
    // A copy, which the columns below capture by value, since the list can call them after this
    // method has returned. The passed item serves when the store no longer holds it.
    const GuildItem known = held ? *held : item;
    const auto column = [](auto figure) {
        return GuildUIMemberListObject::CustomColumn{
            .text = [figure](const GuildMember& member) { return Util::Commify(figure(member)); },
            .compare = [figure](const GuildMember& one,
                                const GuildMember& other) { return figure(one) - figure(other); }};
    };
    // The first column is what the member has been given, the second what they may still get. Both
    // read the same record, so they agree with each other even if the store changes while the
    // popup is open.
    list->customColumns = {
        column([known](const GuildMember& member) { return known.GetHistory(member.uid); }),
        column([known](const GuildMember& member) { return AllowanceOf(member, known); })};
    const GuildMembers& members = MyGuildData::instance().members;
    list->SetMembers({members.begin(), members.end()});
}
