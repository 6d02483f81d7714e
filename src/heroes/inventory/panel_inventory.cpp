/*
 * Lists what the player owns according to the locker rows of the game data, and lets the player
 * use the selected entry or go to where it belongs. Collect builds the entries, UpdateUI sorts
 * them and finds the earlier selection again, and Select hands marked copies to the grid and fills
 * the details and the button. A tapped row calls back into Select through the panel reference in
 * its entry. The order is stored per player and has to be loaded before the first UpdateUI.
 */
#include "heroes/inventory/panel_inventory.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/kinds.h"
#include "data/tables/items.h"
#include "data/tables/tutorials.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "heroes/items/panel_my_item.h"
#include "heroes/lists/list_sort_popups.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/goods/user_subscriptions.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_passives.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/popups/popup_select_short_cut.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(InventoryListItem)
COMPONENT(PanelInventory)

using EnumData::GoodsType;
using EnumData::ItemSlotType;
using EnumData::ItemType;

namespace {

// Needs an entry from Collect, which drops items without itemInfo; the pointer isn't tested here.
bool IsSubscription(const InventoryEntry& entry) {
    return ItemSlotType{entry.item->itemInfo->slot} == ItemSlotType::SUBSCRIPTION;
}

// Rows for single items are read last: they add only what the rows for kinds of items haven't added.
std::vector<InventoryEntry> Collect() {
    const MyUserData& mine = Mine();
    std::vector<InventoryEntry> entries;
    // An entry is identified by id and srl together: two pieces with the same id but different srl
    // are both listed, while a piece found through a second row is skipped. Items with a count of
    // 0 or without itemInfo are dropped.
    const auto add = [&](std::shared_ptr<UserItem> item, const ItemLocker& row) {
        const bool isListed = std::ranges::any_of(entries, [&](const InventoryEntry& entry) {
            return entry.item->id == item->id && entry.item->srl == item->srl;
        });
        if (item->count > 0 && item->itemInfo && !isListed)
            entries.push_back({.item = std::move(item), .locker = &row, .panel = {}});
    };
    const auto& lockers = Rows<ItemLocker>();
    for (const ItemLocker& row : lockers) {
        // This pass takes only rows for kinds. A row's goodsType goes before its itemtype, which
        // is read only when goodsType isn't above 0.
        if (!row.showInLocker || row.itemId > 0) continue;
        if (row.goodsType > 0) {
            const GoodsType goods{row.goodsType};
            const int amount = mine.info->GetOwnedGoods(goods);
            // Goods are turned into an item id only when the player owns some, and goods without a
            // row in the item table are left out.
            const int itemId = amount > 0 ? Util::GoodTypeToItemID(goods) : 0;
            if (Rows<Item>()[itemId])
                add(UserItem::MakeNPCConsumableItem(static_cast<std::uint64_t>(row.goodsType), itemId,
                                                    amount),
                    row);
        } else if (ItemType{row.itemtype} == ItemType::PASSIVE_POINT) {
            if (mine.userUnitPassiveInfo->current_point > 0)
                add(UserItem::MakeNPCConsumableItem(0, Ids::passivePoint,
                                                    mine.userUnitPassiveInfo->current_point),
                    row);
        } else {
            for (const auto& item : mine.items->GetItemWithType(ItemType{row.itemtype})) add(item, row);
        }
    }
    // If an item came in through the row of its type, add skips it here, and the loop below only
    // exchanges its locker. Its shortcuts, popupDesc and popupButton then come from its own row.
    for (const ItemLocker& row : lockers)
        if (row.showInLocker && row.itemId > 0)
            if (const auto& item = mine.items->GetItem(row.itemId)) add(item, row);
    // An item's own row has a better description than the row of its kind.
    for (InventoryEntry& entry : entries)
        if (const ItemLocker* const own = lockers.First(
                [&](const ItemLocker& row) { return row.showInLocker && row.itemId == entry.item->id; }))
            entry.locker = own;
    // The entries are in the order in which the rows brought them in. UpdateUI's stable sorting
    // keeps that order between entries that are equal in both type and name.
    return entries;
}

}  // namespace

// ---- A row of the list

void InventoryListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &InventoryListItem::Select);
}
void InventoryListItem::Select() {
    // The reference is empty until UpdateData has given this row an entry with a panel.
    if (m_entry.panel) m_entry.panel->Select(m_entry);
}
void InventoryListItem::UpdateData(const InventoryEntry& entry) {
    // The grid reuses its rows for other entries, so everything visible, including the selection
    // mark, has to be set anew from the entry each time.
    m_entry = entry;
    if (auto* const icon = object().GetInChildren<ItemUI>()) {
        icon->showDesc = false;  // the row tells the number
        icon->SetUserItem(entry.item);
        icon->OnClickNoCheckValidHandler = {this, [this](ItemUI&) { Select(); }};
    }
    Util::SetUILabel(object().Find("Name"), entry.item->itemInfo->name);
    Util::SetUILabel(object().Find("Count"), {"{0}개 보유중", Util::Commify(entry.item->count)});
    Util::SetObjectVisible(object().Find("Selected"), entry.isSelected);
}

// ---- The order

static std::string OrderKey(std::size_t rank) {
    // The uid in the key keeps apart the orders of several accounts on one device. Rank 0 is the
    // order that decides first.
    return Format("INVENTORY_SORTORDER_{0}_{1}", Mine().info->uid, rank);
}
// Directions are stored by type and not by rank, so a direction stays with its type when the two
// change places.
static std::string DirectionKey(std::size_t type) {
    return Format("INVENTORY_DESCENDING_{0}_{1}", Mine().info->uid, type);
}

void PanelInventory::Order::Load() {
    const engine::Preferences& stored = engine::Stored();
    // Reading rank 0 is enough: with two types, the other one must come second. Without a stored
    // value, or with one other than NAME, the default of TYPE before NAME stays.
    const SortType first{stored.GetInt(OrderKey(0), ToInt(SortType::TYPE))};
    if (first == SortType::NAME) types = {SortType::NAME, SortType::TYPE};
    for (std::size_t type = 0; type < isDescending.size(); ++type)
        isDescending[type] = stored.GetBool(DirectionKey(type));
}
void PanelInventory::Order::Save() const {
    engine::Preferences& stored = engine::Stored();
    // Here `i` is a rank for `types` but a type for `isDescending`. One loop can serve both
    // because both arrays have two elements.
    for (std::size_t i = 0; i < types.size(); ++i) {
        stored.SetInt(OrderKey(i), ToInt(types[i]));
        stored.SetBool(DirectionKey(i), isDescending[i]);
    }
}
// Choosing the same order again reverses it.
void PanelInventory::Order::Choose(SortType type) {
    // For example, choosing NAME while the order is TYPE, NAME swaps them and leaves both
    // directions alone; choosing NAME once more only flips the direction of NAME.
    if (type == types.front()) {
        // The type's number is the index, and at() throws for 2 or more, so a third type needs
        // larger arrays as well as more than a swap below.
        bool& direction = isDescending.at(static_cast<std::size_t>(ToInt(type)));
        direction = !direction;
    } else {
        std::swap(types[0], types[1]);
    }
    Save();
}

void PanelInventory::OnSortButton() {
    if (auto* const list = object().GetInChildren<PanelInventoryListSort>(true))
        list->Show(m_order.types.front(), {this, [this, list](SortType type) {
                                               SetSortType(type);
                                               list->Close();
                                           }});
}
void PanelInventory::SetSortType(SortType type) {
    m_order.Choose(type);
    UpdateUI();
}

// ---- The panel

void PanelInventory::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnSortButton", &PanelInventory::OnSortButton);
    type.Operation("OnGainInfoButton", &PanelInventory::OnGainInfoButton);
    type.Operation("OnEquipmentButton", &PanelInventory::OnEquipmentButton);
}

static void TellOfNothing() { PanelPopupCenterText::Show("물품함에 보관된 물품이 없습니다.", 2); }

void PanelInventory::Show() {
    // Tested before anything is created, so an empty inventory opens no panel. UpdateUI collects
    // again for the panel itself.
    if (Collect().empty()) return TellOfNothing();
    if (auto* const panel = Util::InstantiateOnUIRoot<PanelInventory>(PrefabsLib::panelInventory()))
        panel->ShowPanel();
}
void PanelInventory::ShowPanelImpl() {
    m_order.Load();
    UpdateUI();
}
void PanelInventory::ClosePanelImpl() {
    // The flags are cleared only on closing, so they last while the panel is open, and before the
    // callback is raised, so its listeners see them cleared.
    for (const InventoryEntry& entry : m_entries) entry.item->isAdded = false;
    Mine().items->deserializeCallback.Raise();  // menus mark new items
}

void PanelInventory::UpdateUI() {
    m_entries = Collect();
    if (m_entries.empty()) {  // the last item was used up
        TellOfNothing();
        return ClosePanel();
    }
    // Sorts by the less important type first. The stable second sort keeps that result among
    // equals: with NAME, TYPE the entries are sorted by type, then by name, and those with the
    // same name remain sorted by type.
    for (const SortType type : std::views::reverse(m_order.types)) {
        const auto compare = Util::GetInvenItemSortingFunc(
            type, m_order.isDescending.at(static_cast<std::size_t>(ToInt(type))));
        // `compare` gives a number below, at or above 0. Only "below" may count as less, since
        // sorting needs a comparison that is false for equal items.
        std::ranges::stable_sort(m_entries, [&](const InventoryEntry& a, const InventoryEntry& b) {
            return compare(*a.item, *b.item) < 0;
        });
    }
    Util::SetUILabel(object().Find("BtnSort/Label"), Util::GetInventorySortingLabel(m_order.types.front()));
    // Has to come before Select, which copies the entries to the grid; a row whose copy lacks the
    // panel ignores taps.
    for (InventoryEntry& entry : m_entries) entry.panel = this;
    // Compares id and srl instead of pointers, because Collect makes the items for goods and
    // points anew each time. On the first call nothing is selected yet, so no entry matches and
    // the first one is taken.
    const auto same = std::ranges::find_if(m_entries, [this](const InventoryEntry& entry) {
        return m_selected.item && entry.item->id == m_selected.item->id &&
               entry.item->srl == m_selected.item->srl;
    });
    Select(same == m_entries.end() ? m_entries.front() : *same);
}

void PanelInventory::Select(const InventoryEntry& selected) {
    // Copied before anything else: `selected` may refer to the m_entry of a tapped row, which can
    // be overwritten once the grid gets its new entries. From here on only m_selected is used.
    m_selected = selected;
    // Pointers are enough here, because the copies in the rows share their items with m_entries.
    for (InventoryEntry& entry : m_entries) entry.isSelected = entry.item == m_selected.item;
    if (auto* const grid = object().GetInChildren<UIReuseGrid>()) grid->ChangeItem(m_entries);
    if (auto* const details = object().GetInChildren<TooltipContentsGenerator>(true)) {
        details->Embed();
        details->UpdateTooltip(
            {.type = TooltipSubject::Type::Item, .id = m_selected.item->id, .userItem = m_selected.item});
    }
    engine::Object* const button = object().Find("BtnGainInfo");
    constexpr int use = 3;  // a row's popupButton for items that can be used
    // The label follows the locker row, while OnGainInfoButton decides by the item's slot, so the
    // game data has to keep the two in agreement.
    Util::SetUILabel(button->Find("Label"), m_selected.locker->popupButton == use ? "사용" : "바로 가기");
    // A subscription can be used without any shortcut; other entries need at least the first one.
    Util::SetButtonEnable(button, IsSubscription(m_selected) || m_selected.locker->shortcutId1 > 0);
}

// ---- The buttons

void PanelInventory::OnEquipmentButton() { PanelMyItem::Show(); }

void PanelInventory::OnGainInfoButton() {
    if (IsSubscription(m_selected)) {
        // What was used is told even when the inventory is closed meanwhile.
        HttpRequest::instance().StartRoutine(UseSubscription(this, m_selected));
        return;
    }
    const auto& shortcuts = Rows<Shortcut>();
    const Shortcut* const way = shortcuts[m_selected.locker->shortcutId1];
    const Shortcut* const other = shortcuts[m_selected.locker->shortcutId2];
    const auto fail = [] { PanelPopupCenterText::Show("바로 가기 기능을 이용할 수 없는 물품입니다.", 2); };
    // With two ways the player picks one; with only the first, it is taken at once. `fail` is
    // handed on for the shortcut code to call.
    if (way && other) {
        PopupSelectShortCut::Show(*way, *other, {}, fail);
    } else if (way) {
        CommonMissionShortCut::ShortCut(*way, {}, fail);
    }
}

// Static and with its parameters by value, because the routine waits for the player and the
// server: the panel may close or select something else meanwhile, while the copied entry keeps its
// item alive.
engine::Routine PanelInventory::UseSubscription(engine::Ref<PanelInventory> panel, InventoryEntry entry) {
    const int limit = UserOptions::instance().subscriptionLimit;
    // Used twice: for the check made here before asking, and for the server's own refusal.
    const auto refuse = [limit] {
        PanelPopup1BtnConfirm::ShowPopup(
            "아이템 사용 불가",
            {"현재 해당 정기권 기능이 {0}일 이상 남아\n아이템을 사용할 수 없습니다", limit});
    };
    const Item& item = *entry.item->itemInfo;
    const TimeSpan rest = Mine().subScriptions->RemainTime(EnumData::SubScriptionType{item.payType});
    // Only more than the limit is refused: with a limit of 30, exactly 30 days left still pass,
    // but 30 days and an hour don't.
    if (rest > TimeSpan::FromDays(limit)) co_return refuse();

    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle(item.name);
    popup->SetLabel1(entry.locker->popupDesc);
    PopupCenter::SetSubscriptionRemainTime(*popup, item);
    popup->SetYes("사용");
    popup->SetCancel("취소");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    const auto reply =
        co_await HttpRequest::SendAndWait("/item/useSubscriptionItem", {{"itemSrl", entry.item->srl}});
    // The server can still refuse after the check above has passed. Only this error brings up the
    // notice about the limit; after other failures the routine simply ends.
    if (reply.failed() && reply.errorType() == "cannot add subscription period") refuse();
    if (!reply.success()) co_return;
    // The new remaining time is fetched from the server and not worked out here, and the next
    // opening of a subscription item checks against it.
    const auto subscriptions =
        co_await HttpRequest::SendAndWait("/cashshop/getSubscriptions", {}, {.showNetworkIndicator = false});
    Mine().subScriptions->Deserialize(subscriptions.body());
    // Collects again, so the used item's count is renewed, or the panel closes if nothing is left.
    // The message below appears either way.
    if (panel) panel->UpdateUI();
    PanelPopup1BtnConfirm::ShowPopup(item.name, {"{0}의 기간이 적용되었습니다.", item.name});
}
