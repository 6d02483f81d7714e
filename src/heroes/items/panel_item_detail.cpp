/*
 * Shows one item in two forms: a detail panel for an owned, plain or store item, and a smaller one
 * that also leads to where the item is found. In PanelItemDetail the three update methods only set
 * the item, the owned piece and the stock, and UpdateUI then redraws everything from these. An
 * owned piece takes precedence, so its own count, price and stats replace those of the game data.
 */
#include "heroes/items/panel_item_detail.h"

#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/passive_util.h"
#include "data/permanent_data.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "heroes/items/popup_item_place.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "ui/item_texts.h"
#include "ui/tooltips/tooltip_parts.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

COMPONENT(PanelItemDetail)
COMPONENT(PanelItemInfo)

using EnumData::ItemSlotType;

void PanelItemDetail::UpdateUserItemDetail(std::shared_ptr<UserItem> userItem) {
    // With null, m_item stays as it was, so the panel falls back to the plain data of the item
    // shown before. UpdateItemDetail with null empties the panel.
    m_userItem = std::move(userItem);
    if (m_userItem) m_item = m_userItem->itemInfo;
    UpdateUI();
}
void PanelItemDetail::UpdateItemDetail(const Item* item) {
    // Without this reset the piece shown before would still win over the new item in UpdateUI.
    m_userItem = nullptr;
    m_item = item;
    UpdateUI();
}
void PanelItemDetail::UpdateStoreItemDetail(const StoreItem& entry) {
    // Set first, because both calls below redraw at once and GetCount reads the stock.
    m_stock = entry.amount;
    entry.shopMode == EnumData::ShopMode::SELL ? UpdateUserItemDetail(entry.userItem)
                                               : UpdateItemDetail(entry.item);
}

LocalizedText PanelItemDetail::GetCount() const {
    // An owned piece shows its own count even in a store. Otherwise the stock decides: -1 is
    // unlimited, 0 is sold out, 5 is shown as a number, and without any stock the label stays
    // empty.
    if (m_userItem) return Util::Commify(m_userItem->count);
    if (!m_item || !m_stock) return {};
    return *m_stock == -1  ? LocalizedText("무제한")
           : *m_stock == 0 ? LocalizedText("품절")
                           : LocalizedText(Util::Commify(*m_stock));
}

static LocalizedText TypeOf(const Item& item) {
    const std::string_view kind = Util::GetItemTypeDesc(EnumData::ItemType{item.itemType});
    return item.tresureType != 0 ? LocalizedText("보물 {0}", kind) : LocalizedText(kind);
}
static LocalizedText SpecialActionOf(const Item& item) {
    // Only the first passive is described; an id without a row in the game data gives an empty
    // text.
    const int id = item.passive.Get(0, 0), value = item.passiveVal.Get(0, 0);
    if (!Tables().passives[id]) return {};
    return {"{0}: {1}", Util::GetPassiveName(id, value), value};
}

void PanelItemDetail::UpdateUI() const {
    constexpr engine::Color orange{0.87f, 0.67f, 0.3f}, green{0.1f, 1, 0.1f};
    // Stands in when there is no item: the texts passed to `show` are worked out before it tests
    // m_item, so they need something to read. `show` then blanks the labels.
    static const Item nothing{};
    const UserItem* const owned = m_userItem.get();
    const Item& item = m_item ? *m_item : nothing;
    const auto show = [&](const char* name, LocalizedText text) {
        Util::SetUILabel(object().Find(name), m_item ? std::move(text) : LocalizedText());
    };
    if (auto* const icon = object().GetInChildren<ItemUI>(true)) {
        icon->object().SetActive(m_item);
        owned ? icon->SetUserItem(m_userItem) : icon->SetItem(item.id);
    }
    show("Name", item.name);
    Util::SetLabelColor(object().Find("Name"), item.tresureType != 0 ? orange : green);
    show("Type", TypeOf(item));
    // Experience is shown only for an owned battle item that isn't a treasure; for the rest the
    // label is emptied.
    const bool grows = owned && Util::IsBattleItem(&item) && !Util::IsTreasure(ItemSlotType{item.slot});
    show("Exp",
         grows ? LocalizedText("EXP: {0}/{1}", owned->expOnCurrentLev(), owned->needExp()) : LocalizedText());
    show("Desc", item.desc);
    show("Price", Util::Commify(owned ? owned->sellPrice() : item.price));
    show("Jobs", Util::GetItemJobTypes(item.id, 0));
    show("SpAction", SpecialActionOf(item));
    show("Num", GetCount());

    // An owned piece brings its own stats; otherwise the base values of the game data are used.
    const TroopStat stat =
        owned ? owned->stat() : TroopStat(item.atk, item.def, item.inte, item.agi, item.mor, 0);
    show("Atk", Util::Commify(stat.atk));
    show("Int", Util::Commify(stat.inte));
    show("Def", Util::Commify(stat.def));
    show("Agi", Util::Commify(stat.agi));
    show("Mor", Util::Commify(stat.mor));
    // Emptied first, because only an owned piece fills it again; otherwise the text of the item
    // shown before would remain.
    show("Stat", {});
    if (owned) Util::SetItemStat(object().Find("Stat"), item.id, owned->level(), 3);
}

// ---- In rows

void PanelItemInfo::Describe(engine::ComponentClass& type) {
    type.Operation("ShowObtainInfo", &PanelItemInfo::ShowObtainInfo);
}

void PanelItemInfo::SetItemData(const Item* item) {
    // Stored even when null, which turns off ShowObtainInfo; the labels then keep their old
    // contents.
    m_itemData = item;
    if (!item) return;
    if (auto* const icon = object().GetInChildren<ItemUI>(true)) icon->SetItem(item->id);
    Util::SetUILabel(object().Find("Name"), item->name);
    Util::SetUILabel(object().Find("Type"), Util::GetItemTypeDesc(EnumData::ItemType{item->itemType}));
    const int count = Mine().items->GetItemCount(item->id);
    Util::SetAmount(object().Find("Count"), count, count > 0);
    Util::SetUILabel(object().Find("Level"), {"착용 LV.{0}", item->unitLv});
    for (const TooltipComponent* const row : object().GetAllInChildren<TooltipComponent>(true))
        row->UpdateComponent({.id = item->id});
    // The rows are laid out only after their parts have been updated, and the view goes back to
    // its start after that, so both work with the new contents.
    if (auto* const rows = object().GetInChildren<engine::Table>(true)) rows->Reposition();
    if (auto* const view = object().GetInChildren<engine::ScrollView>(true)) view->ResetPosition();
}

void PanelItemInfo::ShowObtainInfo() {
    if (m_itemData) PopupItemPlace::Show(*m_itemData, 0);
}
