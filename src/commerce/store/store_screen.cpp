/*
 * Shows a list of store entries with one of them selected, and lets the player choose a count and
 * trade. ShowItems takes a new list and carries the selection over; ShowRows then fills the grid
 * and ShowSelection the detail pane. A click on a row comes back through SelectItem to Select,
 * which redraws both. Trade is left to the concrete store, which gets the selected entry and the
 * slider's count, and Confirm can ask the player to agree to the payment. Rows and selection hold
 * copies of entries, so they are matched with IsSameAs.
 */
#include "commerce/store/store_screen.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "player/my_user_data.h"
#include "ui/item_texts.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/quantity_slider.h"

COMPONENT(StoreItemUI)

static LocalizedText NameOf(const StoreItem& entry) {
    // Goods put the count before the name, items after it; a single piece shows no count.
    const bool isMany = entry.pieces > 1;
    const std::string count = Util::Commify(entry.pieces);
    if (entry.goods != EnumData::GoodsType::None) {
        const std::string_view name = Util::GetGoodsTypeName(entry.goods);
        return isMany ? LocalizedText{"{0} {1}", count, name} : LocalizedText(name);
    }
    return isMany ? LocalizedText{"{0} {1}개", entry.item->name, count} : LocalizedText(entry.item->name);
}
static std::string_view KindOf(const StoreItem& entry) {
    return entry.goods != EnumData::GoodsType::None
               ? Util::GetGoodsTypeName(entry.goods)
               : Util::GetItemTypeDesc(EnumData::ItemType{entry.item->itemType});
}

// ---- A row

void StoreItemUI::Describe(engine::ComponentClass& type) {
    type.Operation("SelectItem", &StoreItemUI::SelectItem);
}

// The grid can give a row's widget other data later, so every part is set each time, hidden ones
// included. Setting only what applies would leave a lock or a sold-out mark of the entry shown
// before.
void StoreItemUI::UpdateData(const StoreRow& row) {
    m_row = row;
    const StoreItem& entry = row.entry;
    if (auto* const icon = object().GetInChildren<ItemUI>()) {
        icon->IsCountable = true;
        if (entry.userItem)
            icon->SetUserItem(entry.userItem);
        else
            icon->SetItem(entry.item->id, entry.pieces > 1 ? entry.pieces : 0);
        // The icon takes clicks of its own, so they are passed on to select the row as a click
        // beside the icon does.
        icon->OnClickNoCheckValidHandler = {this, [this](ItemUI&) { SelectItem(); }};
    }
    Util::SetUILabel(object().Find("Name"), NameOf(entry));
    entry.GetPrice(1).Show(object().Find("Price"));
    const int vip = entry.GetVipLock(), guild = entry.GetGuildLock();
    // A lock hides the sold-out mark: for a player who can't buy the entry yet, the level needed
    // matters more than the stock.
    const bool isLocked = vip > 0 || guild > 0, isSoldOut = !isLocked && entry.amount == 0;
    Util::SetObjectVisible(object().Find("Lock"), isLocked);
    Util::SetUILabel(object().Find("Lock/Label"),
                     vip > 0 ? LocalizedText{"VIP {0}", vip} : LocalizedText{"연합 LV. {0}", guild});
    Util::SetObjectVisible(object().Find("SoldOut"), isSoldOut);
    Util::SetUILabel(object().Find("SoldOut/Label"), entry.GetSoldOutText());
    Util::SetObjectVisible(object().Find("Stock"), !isLocked);
    // For an own item the amount is what the player holds, not what the store has left, so its
    // kind is shown instead. The same goes for unlimited (-1) and sold-out (0) entries.
    Util::SetUILabel(object().Find("Stock"), entry.amount > 0 && !entry.userItem
                                                 ? LocalizedText{"{0}개 남음", entry.amount}
                                                 : LocalizedText(KindOf(entry)));
    Util::SetObjectVisible(object().Find("Selected"), row.isSelected);
}

void StoreItemUI::SelectItem() {
    // A locked entry only tells the level it needs and is never selected from here. Sold-out
    // entries can be selected, and the detail pane then says why they can't be bought.
    if (const int rank = m_row.entry.GetVipLock())
        return PanelPopupCenterText::Show({"VIP {0} 레벨 부터 구매하실 수 있습니다.", rank}, 1.6f);
    if (const int level = m_row.entry.GetGuildLock())
        return PanelPopupCenterText::Show({"연합 {0} 레벨 부터 구매하실 수 있습니다.", level}, 1.6f);
    if (m_row.screen) m_row.screen->Select(m_row.entry);
}

// ---- The screen

void StoreScreen::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickTrade", &StoreScreen::OnClickTrade);
    type.Operation("ShowDetails", &StoreScreen::ShowDetails);
}

void StoreScreen::OnStarted() {
    if (auto* const slider = object().GetInChildren<QuantitySlider>())
        slider->OnChanged = {this, &StoreScreen::ShowPrice};
    // The player's goods may change while the screen is open, and prices have to follow.
    Mine().info->deserializeCallback.Add({this, &StoreScreen::ShowPrices});
    ShowSelection();
}

void StoreScreen::ShowItems(std::vector<StoreItem> items, const LocalizedText& whyEmpty) {
    const auto isSelected = [this](const StoreItem& entry) {
        return m_selected && entry.IsSameAs(*m_selected);
    };
    // The place and the comparison of sizes need the old list, so both must be worked out before
    // m_items is replaced.
    const auto place = static_cast<std::size_t>(std::ranges::find_if(m_items, isSelected) - m_items.begin());
    // A sale is recognised by its effect: the list for selling has become shorter by exactly one.
    const bool isSold =
        m_selected && m_selected->shopMode == StoreItem::ShopMode::SELL && items.size() + 1 == m_items.size();
    m_items = std::move(items);
    const auto same = std::ranges::find_if(m_items, isSelected);
    // The entry is taken from the new list, not kept, so that its amount and price are current.
    m_selected = same == m_items.end() ? std::nullopt : std::optional(*same);
    // The first entry that is neither sold out nor locked. If there is none, nothing is selected
    // and the detail pane is hidden.
    const auto first = std::ranges::find_if(m_items, [](const StoreItem& entry) {
        return entry.amount != 0 && entry.GetVipLock() == 0 && entry.GetGuildLock() == 0;
    });
    // With five entries and the third sold, place 2 now holds the former fourth. If the fifth was
    // sold, place 4 is cut to 3, the new last one. Finding a first entry also proves that the list
    // isn't empty, so size() - 1 can't wrap.
    if (!m_selected && first != m_items.end())  // what was sold leaves its place to the next entry
        m_selected = isSold ? m_items[std::min(place, m_items.size() - 1)] : *first;
    Util::SetObjectVisible(object().Find("Empty"), m_items.empty());
    Util::SetUILabel(object().Find("Empty"), whyEmpty);
    ShowRows();
    ShowSelection();
}

void StoreScreen::ShowRows() {
    auto* const grid = object().GetInChildren<UIReuseGrid>();
    if (!grid) return;
    std::vector<StoreRow> rows;
    // Each row carries this screen, so that a click can find its way back to Select.
    for (const StoreItem& entry : m_items)
        rows.push_back({entry, m_selected && entry.IsSameAs(*m_selected), this});
    grid->ChangeItem(std::move(rows));
}

void StoreScreen::ScrollToTop() const {
    if (auto* const grid = object().GetInChildren<UIReuseGrid>()) grid->SetPostion(0);
}

void StoreScreen::Select(const StoreItem& entry) {
    m_selected = entry;
    ShowRows();
    ShowSelection();
}

void StoreScreen::ShowSelection() {
    engine::Object* const detail = object().Find("Detail");
    Util::SetObjectVisible(detail, m_selected.has_value());
    if (!m_selected || !detail) return;
    const StoreItem& entry = *m_selected;
    if (auto* const icon = detail->GetInChildren<ItemUI>()) {
        icon->SetItem(entry.item->id);
        icon->OnClickNoCheckValidHandler = {this, [this](ItemUI&) { ShowDetails(); }};
    }
    Util::SetUILabel(detail->Find("Name"), NameOf(entry));
    Util::SetUILabel(detail->Find("Kind"), KindOf(entry));
    Util::SetUILabel(detail->Find("Desc"), entry.item->desc);
    Util::SetUILabel(detail->Find("Owned"), {"{0}개 보유중", Util::Commify(entry.GetOwned())});
    // Everything below hangs on this count. At 0 the button is disabled and the slider gives way
    // to a text with the reason: sold out if amount is 0, otherwise no more room, as with an
    // unlimited item of which the player has 999.
    const int most = entry.GetMaxCount();
    const bool isSale = entry.shopMode == StoreItem::ShopMode::SELL;
    Util::SetUILabel(detail->Find("Trade/Label"), isSale ? "판매" : "구매");
    Util::SetButtonEnable(detail->Find("Trade"), most > 0);
    Util::SetObjectVisible(detail->Find("Slider"), most > 0);
    Util::SetUILabel(detail->Find("Full"),
                     entry.amount == 0 ? entry.GetSoldOutText() : "더 가질 수 없습니다.");
    Util::SetObjectVisible(detail->Find("Full"), most <= 0);
    // The slider is left alone when nothing can be chosen, as its range would run from 1 to 0.
    if (auto* const slider = detail->GetInChildren<QuantitySlider>(); slider && most > 0)
        slider->Set({.min = 1, .max = most, .value = 1});
    ShowPrice(most > 0 ? 1 : 0);
}

void StoreScreen::ShowPrice(int count) {
    if (m_selected) m_selected->GetPrice(count).Show(object().Find("Detail/Trade/Icon"));
}
// Prices are red while the player can't pay them, which changes with the player's goods.
void StoreScreen::ShowPrices() {
    ShowRows();
    // Uses the count on the slider and not ShowSelection, which would set the player's choice back
    // to 1.
    if (const auto* const slider = object().GetInChildren<QuantitySlider>()) ShowPrice(slider->value());
}

void StoreScreen::ShowDetails() {
    if (!m_selected) return;
    Util::ShowTooltip(PrefabsLib::itemTooltip(),
                      {.type = TooltipSubject::Type::Item,
                       .id = m_selected->item->id,
                       .userItem = m_selected->userItem,
                       .stock = TooltipStock{m_selected->shopMode, m_selected->amount, NameOf(*m_selected),
                                             KindOf(*m_selected)}});
}

void StoreScreen::OnClickTrade() {
    const auto* const slider = object().GetInChildren<QuantitySlider>();
    // The button does nothing without a selection or with a count of 0. The count is read once
    // here, so moving the slider during the trade doesn't change it.
    if (m_selected && slider && slider->value() > 0) StartRoutine(Trade(*m_selected, slider->value()));
}

// Not a coroutine itself: it builds the question and returns the popup's routine, whose bool the
// caller waits for.
engine::RoutineOf<bool> StoreScreen::Confirm(StoreItem entry, int count) {
    // The text counts pieces, the cost counts purchases: 3 purchases of 10 pieces at 200 read as
    // 30 pieces for 600.
    const LocalizedText goods{"{0} {1}개", entry.item->name, Util::Commify(count * entry.pieces)};
    PaymentQuestion question{
        .title = "구매", .text = {"{0}을(를) 구매합니다.", goods.Build()}, .button = "구매"};
    const int cost = count * entry.price;
    // The same precedence as in StoreItem::GetPrice, so the popup asks for what the price showed.
    if (entry.costItemId > 0)
        return ConsumingItemsPopupController::WaitForPayment(std::move(question), {{entry.costItemId, cost}});
    return ConsumingGoodsPopupController::WaitForPayment(std::move(question), {{entry.costType, cost}});
}
