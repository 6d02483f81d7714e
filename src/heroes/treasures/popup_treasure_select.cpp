/*
 * Shows treasures in a catalogue with tabs by slot, and in a second popup those just received. The
 * Show overloads of the first differ in where the item ids come from: a box, a box sorted by
 * ownership, or the whole item table. Each goes through Create, which stores the ids and finds
 * their slots, then sets its own options before ShowPanel. Selecting the first tab fills the
 * catalogue, and later tab changes filter a copy of the ids. A choice is reported through a
 * callback, and the popup does not close itself.
 */
#include "heroes/treasures/popup_treasure_select.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "engine/widgets/grid.h"
#include "heroes/treasures/treasure_catalogue.h"
#include "player/goods/reward_info.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(PopupTreasureSelect)
COMPONENT(PopupTreasureSelectDirect)

using EnumData::ItemSlotType;

static bool HasItem(int itemId) { return Mine().items->HasItemByItemId(itemId); }

static std::vector<int> ItemsOfBox(int boxType) {
    std::vector<int> ids;
    // GetBoxItems takes a range of box types; the pointer and the count of 1 make one out of the
    // single parameter.
    for (const Item* const item : PermanentDataUtil::GetBoxItems({&boxType, 1})) ids.push_back(item->id);
    return ids;
}

void PopupTreasureSelect::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnSelect", &PopupTreasureSelect::OnSelect);
}

PopupTreasureSelect* PopupTreasureSelect::Create(std::vector<int> itemIds) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupTreasureSelect>(PrefabsLib::popupTreasureCreateSelect());
    if (!popup) return nullptr;
    popup->m_itemIds = std::move(itemIds);
    // The order of this list decides the order of the tabs, whatever the order in the box: a skin
    // followed by a weapon still gives weapon, then skin. Slots without an item are left out.
    // Every id needs a row in the item table, because the row is read without a check.
    for (const ItemSlotType slot : {ItemSlotType::WEAPON_TREASURE, ItemSlotType::ARMOR_TREASURE,
                                    ItemSlotType::KIT_TREASURE, ItemSlotType::SKIN})
        if (std::ranges::any_of(popup->m_itemIds,
                                [slot](int id) { return Rows<Item>()[id]->slot == ToInt(slot); }))
            popup->m_include.push_back(slot);
    return popup;
}

PopupTreasureSelect* PopupTreasureSelect::Show(int itemId, int tier, int boxType,
                                               engine::Callback<void(int)> onSelectItem) {
    constexpr int anyTreasure = 3100139;
    PopupTreasureSelect* const popup = Create(ItemsOfBox(boxType));
    if (!popup) return nullptr;
    popup->m_onSelectItem = std::move(onSelectItem);
    // The item id affects only the title. The overload without one passes 0 and so gets the title
    // with the tier, as in "5등급" for tier 5.
    Util::SetUILabel(popup->object().Find("Title/Label"), itemId == anyTreasure
                                                              ? LocalizedText("보물을 선택")
                                                              : LocalizedText("{0}등급 보물 선택", tier));
    popup->ShowPanel();
    return popup;
}

PopupTreasureSelect* PopupTreasureSelect::Show(ItemType ticket, int boxType,
                                               engine::Callback<void(bool)> onSelectUniqueItem) {
    constexpr int treasures = 183, moreTreasures = 184;
    std::vector<int> ids = ItemsOfBox(boxType);
    const bool isTicket = ticket == ItemType::TICKET_RAND_UNIQUE;
    // Moves the treasures that the player lacks to the front and keeps the order within both
    // groups. With ids 1, 2, 3, 4 of which 1 and 3 are owned, the list becomes 2, 4, 1, 3.
    if (isTicket) std::ranges::stable_partition(ids, std::not_fn(HasItem));
    PopupTreasureSelect* const popup = Create(std::move(ids));
    if (!popup) return nullptr;
    popup->m_isTicket = isTicket;
    popup->m_onSelectUniqueItem = std::move(onSelectUniqueItem);
    const engine::Object& screen = popup->object();
    // Other box types leave the title and the subtext as the template has them.
    if (boxType == looks) {
        Util::SetUILabel(screen.Find("Title/Label"), "확정 장수 외형 종류");
        Util::SetUILabel(screen.Find("Subtext"), "보유하지 않은 장수 외형 중 하나를 무작위로 획득합니다.");
    } else if (boxType == treasures || boxType == moreTreasures) {
        Util::SetUILabel(screen.Find("Title/Label"), "확정 장수 보물 종류");
        Util::SetUILabel(screen.Find("Subtext"),
                         "보유하지 않은 장수 전용 보물 중 하나를 무작위로 획득합니다.");
    }
    Util::SetUILabel(screen.Find("Select/Label"), "교환");
    popup->ShowPanel();
    return popup;
}

PopupTreasureSelect* PopupTreasureSelect::Show(std::vector<ItemSlotType> include, bool showTabButtons,
                                               engine::Callback<void(int)> onSelectItem) {
    std::vector<int> ids;
    // Takes items whose country's content is open and whose slot was asked for. An empty include
    // therefore gives an empty list.
    for (const Item& item : Rows<Item>())
        if (Util::OpenedContentByCountryCode(item.country) &&
            std::ranges::count(include, ItemSlotType{item.slot}) > 0)
            ids.push_back(item.id);
    PopupTreasureSelect* const popup = Create(std::move(ids));
    if (!popup) return nullptr;
    popup->m_showTabButtons = showTabButtons;
    // Replaces the slots that Create worked out, so the caller's order decides the tabs, and a
    // slot without items gets one too. It has to come after Create and before ShowPanel, which
    // builds the tabs.
    popup->m_include = std::move(include);
    popup->m_onSelectItem = std::move(onSelectItem);
    popup->ShowPanel();
    return popup;
}

void PopupTreasureSelect::ShowPanelImpl() {
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    auto* const catalogue = object().GetInChildren<TreasureCatalogue>(true);
    if (!tabs || !catalogue) return;
    // Set before the first tab is selected, because that selection already shows the catalogue.
    catalogue->isHasItemCheck = m_isTicket;
    // With fewer than two slots the tabs are hidden, yet tab 0 is still selected below and lists
    // all the items.
    tabs->object().SetActive(m_showTabButtons && m_include.size() >= 2);
    // Tab 0 stands for all slots, so tab i belongs to m_include[i - 1]. With five buttons and two
    // slots, tabs 1 and 2 are labelled, and 3 and 4 are hidden. Slots beyond the number of buttons
    // get no tab.
    for (std::size_t i = 1; i < tabs->buttons().size(); ++i) {
        engine::Object& tab = tabs->buttons()[i]->object();
        tab.SetActive(i <= m_include.size());
        if (i <= m_include.size())
            Util::SetUILabel(tab.Find("Label"), Util::GetItemSlotTypeDesc(m_include[i - 1]));
    }
    tabs->OnTabChanged.Add({this, &PopupTreasureSelect::OnTabChanged});
    tabs->SelectTab(0);
}
void PopupTreasureSelect::OnTabChanged(ZorvikButton& button) {
    const int tab = button.object().siblingIndex();
    // Filtering works on a copy, since the other tabs and OnSelect need the full list. Removal
    // keeps the order, so a ticket's missing treasures still come first.
    std::vector<int> ids = m_itemIds;
    // With weapon and skin in m_include, tab 2 reads index 1 and keeps the skins. A tab beyond the
    // slots would make at() throw; ShowPanelImpl hides those tabs.
    if (tab > 0)
        std::erase_if(ids, [slot = m_include.at(static_cast<std::size_t>(tab) - 1)](int id) {
            return Rows<Item>()[id]->slot != ToInt(slot);
        });
    object().GetInChildren<TreasureCatalogue>(true)->Show(ids);
}

// Both callbacks are called although each Show sets only one, so this relies on an empty callback
// doing nothing.
void PopupTreasureSelect::OnSelect() {
    m_onSelectItem(object().GetInChildren<TreasureCatalogue>(true)->selectedItemId());
    // Ownership is looked up at the moment of the choice. For a ticket the answer is true if at
    // least one listed treasure is missing; with an empty list all_of is true, so the answer is
    // false. Without a ticket it is always true.
    m_onSelectUniqueItem(!m_isTicket || !std::ranges::all_of(m_itemIds, HasItem));
}

// ---- Received treasures

void PopupTreasureSelectDirect::Show(const std::vector<int>& itemIds, engine::Callback<void()> onClose) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupTreasureSelectDirect>(PrefabsLib::popupTreasureCreate());
    // If the popup can't be created, the callback runs at once, so a caller that waits for the
    // closing still goes on.
    if (!popup) return onClose();
    popup->m_onClose = std::move(onClose);
    engine::Object* const grid = popup->object().Find("Results");
    // One entry is made for each id, so a duplicate appears twice. Ids without a row are skipped,
    // and without a grid the popup opens with no entries.
    for (const int id : itemIds) {
        const Item* const item = Rows<Item>()[id];
        engine::Object* const entry =
            item && grid ? Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Heroes/Treasures/Result"), grid)
                         : nullptr;
        if (!entry) continue;
        Util::SetObjectVisible(entry->Find("RetryCheck"), false);
        Util::SetUILabel(entry->Find("Name"), item->name);
        auto* const icon = entry->GetInChildren<ItemUI>(true);
        if (!icon) continue;
        icon->SetItem(id);
        // The id is captured by value because the tap comes after the loop has ended.
        icon->OnClickHandler = [id](ItemUI&) {
            Util::ShowTooltip(PrefabsLib::itemTooltip2Reward(), {.id = id});
        };
    }
    // One call after the loop arranges all the entries together.
    if (grid) grid->Get<engine::Grid>()->Reposition();
    popup->ShowPanel();
}
void PopupTreasureSelectDirect::Show(const std::vector<RewardInfo>& rewards,
                                     engine::Callback<void()> onClose) {
    std::vector<int> ids;
    for (const RewardInfo& reward : rewards) ids.push_back(reward.id);
    // Only the ids of the rewards are passed on. The vector of ints selects the other overload, so
    // this does not call itself.
    Show(ids, std::move(onClose));
}
