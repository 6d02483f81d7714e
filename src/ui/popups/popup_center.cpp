/*
 * Fills the middle of a two-button popup that its caller has created and will show. The public
 * functions choose texts and numbers and leave the parts to the helpers above them. Helpers that
 * go through ShowCenter hide the other middle parts, so a later call replaces an earlier one.
 * Functions that go through Part switch on their own block and leave the rest alone, which lets
 * SetCraftAllInfo combine an item with a list of ingredients.
 */
#include "ui/popups/popup_center.h"

#include "core/texts/number_util.h"
#include "data/kinds.h"
#include "data/tables/items.h"
#include "engine/widgets/grid.h"
#include "player/goods/user_subscriptions.h"
#include "player/missions/user_instance.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"

namespace {

// The colour changes when the limit is reached, not when it is passed: with a most of 5, counts up
// to 4 take the first colour and 5 takes the second.
void SetCount(PanelPopup2Buttons& popup, std::string_view whatFor, int count, int most) {
    Util::SetUILabel(popup.ShowCenter("Center_1/Text_1line"),
                     {"{0}: {1}{2}", whatFor, count < most ? "[FFFFFFFF]" : "[FF0000FF]",
                      LocalizedText("{0}/{1}회", count, most).Build()});
}

// Does nothing without a tree or an icon in it, so callers can pass on the result of a search
// unchecked.
void SetItemOf(const engine::Object* tree, int itemId, int amount = 0) {
    if (ItemUI* const icon = tree ? tree->GetInChildren<ItemUI>(true) : nullptr)
        icon->SetItem(itemId, amount);
}

// Shows an item with its number, also for items that don't come in piles.
void SetCountOf(const engine::Object* tree, int itemId, int count) {
    // Set before SetItemOf, so that the icon already counts as countable when it receives its
    // number.
    if (ItemUI* const icon = tree ? tree->GetInChildren<ItemUI>(true) : nullptr) icon->IsCountable = true;
    SetItemOf(tree, itemId, count);
}

void SetHeld(PanelPopup2Buttons& popup, int itemId, LocalizedText text) {
    const engine::Object* const center = popup.ShowCenter("Center_1/AutoClear");
    if (!center) return;
    SetItemOf(center, itemId);
    Util::SetUILabel(center->Find("Value"), std::move(text));
}

// Shows the present state on the left and the new one on the right, in one line or two.
void SetBeforeAndAfter(PanelPopup2Buttons& popup, const std::array<LocalizedText, 2>& before,
                       const std::array<LocalizedText, 2>& after) {
    const engine::Object* const center = popup.ShowCenter("Center_1/AutoClear2");
    if (!center) return;
    const auto show = [&](std::string_view label, const LocalizedText& text) {
        // A caller that gives one text leaves the second element of the array empty, and its line
        // is hidden.
        Util::SetObjectVisible(center->Find(label), !text.IsEmpty());
        Util::SetUILabel(center->Find(label), text);
    };
    show("Amount/Value1", before[0]);
    show("Amount/Value2", before[1]);
    show("Use/Value1", after[0]);
    show("Use/Value2", after[1]);
}

// Writes a time in its largest unit of which a whole one is left.
std::string InOneUnit(TimeSpan span) {
    // The cast cuts the fraction off: 47 hours are 1.96 days and read as 1 day, 90 seconds read as
    // 1 minute. Less than a second reads as 0 seconds.
    const auto text = [](double value, const char* unit) {
        return LocalizedText("{0}{1}", static_cast<int>(value), unit).Build();
    };
    if (span.totalDays() >= 1) return text(span.totalDays(), "일");
    if (span.totalHours() >= 1) return text(span.totalHours(), "시간");
    if (span.totalMinutes() >= 1) return text(span.totalMinutes(), "분");
    return text(span.totalSeconds(), "초");
}

// Shows an item with its name and the number that is needed.
void SetItemBlock(const engine::Object* block, const Item& item, int cost, bool lackResource) {
    if (!block) return;
    SetItemOf(block, item.id);
    Util::SetUILabel(block->Find("ItemName"), item.name);
    Util::SetUILabel(block->Find("ItemCount"), lackResource ? Util::lacking : Util::payable,
                     {"{0}개", Util::Commify(cost)});
}

}  // namespace

namespace PopupCenter {

void SetStoreRefreshText(PanelPopup2Buttons& popup, int todayCount, int maxCount) {
    SetCount(popup, "오늘 목록 갱신 횟수", todayCount, maxCount);
}
void SetSelectBoxRefreshText(PanelPopup2Buttons& popup, int refreshCount, int maxCount) {
    SetCount(popup, "오늘 보물 변경 횟수", refreshCount, maxCount);
}
void SetFreeAutoClearCenterText(PanelPopup2Buttons& popup, int usedFreeCount, int availableFreeCount) {
    // Shows what is left, not what was used: 3 available and 1 used give 2.
    Util::SetUILabel(popup.ShowCenter("Center_1/Text_1line"),
                     {"오늘 {0} 회 무료", availableFreeCount - usedFreeCount});
}

void SetTicketAutoClearCenterText(PanelPopup2Buttons& popup, int itemCount) {
    SetHeld(popup, UserInstance::autoClearTicket, {"보유 토벌권 x {0}", itemCount});
}
void SetTicketWorldbossCenterText(PanelPopup2Buttons& popup, int participationCount) {
    SetHeld(popup, Ids::worldBossTicket, {"보유 참가권 x {0}", participationCount});
}
void SetResetUnitTraining(PanelPopup2Buttons& popup, const Item& item, int amount, int cost) {
    // The amount is what the player holds and goes into the text; the cost is what the button
    // takes.
    SetHeld(popup, item.id, {"보유 {0} x {1}", item.name, amount});
    popup.SetPurchase("회수", Price::OfItem(item.id, cost));
}

void SetStateAutoClearCenterText(PanelPopup2Buttons& popup, int itemCount, int freeCount, int clearCount) {
    // With 2 free clears, 5 clears use both and 3 tickets, while 1 clear uses a free one and no
    // ticket. The max keeps the tickets from going below zero.
    const int free = std::min(clearCount, freeCount), tickets = std::max(clearCount - freeCount, 0);
    const LocalizedText held("보유 토벌권 x {0}", itemCount), used("토벌권 사용 x {0}", tickets);
    // Without a free clear to use, the second line is left out on both sides.
    if (free < 1) return SetBeforeAndAfter(popup, {held}, {used});
    SetBeforeAndAfter(popup, {held, {"오늘 {0}회 무료", freeCount}}, {used, {"무료 횟수 {0}회 사용", free}});
}

void SetSubscriptionRemainTime(PanelPopup2Buttons& popup, const Item& item) {
    const TimeSpan remains =
        Mine().subScriptions->RemainTime(static_cast<EnumData::SubScriptionType>(item.payType));
    // Nothing is running, so the new time is that of the item alone.
    if (remains <= TimeSpan())
        return SetBeforeAndAfter(popup, {"미적용"}, {LocalizedText("{0}일 남음", item.typeValue)});
    // The left side uses the largest unit, the right side whole days. With 2 days and 5 hours
    // left, an item of 30 days shows 2 days before and 32 after; with 5 hours left it shows 5
    // hours before and 30 days after.
    SetBeforeAndAfter(
        popup, {LocalizedText("{0} 남음", InOneUnit(remains))},
        {LocalizedText("{0} 남음", LocalizedText("{0}일", remains.days() + item.typeValue).Build())});
}

void SetItemResource(PanelPopup2Buttons& popup, const Item& item, int cost, bool lackResource,
                     engine::Callback<void(ItemUI&)> onClick) {
    engine::Object* const block = popup.Part("CenterItem_1");
    Util::SetObjectVisible(block, true);
    SetItemBlock(block, item, cost, lackResource);
    // An empty onClick is stored as well, and so replaces a handler that the icon had before.
    if (ItemUI* const icon = block ? block->GetInChildren<ItemUI>(true) : nullptr)
        icon->OnClickHandler = std::move(onClick);
}

void SetItemResource(PanelPopup2Buttons& popup, const Item& item0, int cost0, const Item& item1, int cost1,
                     bool lackResource) {
    // One flag serves both items, so they are marked as lacking together even if just one of them
    // is short.
    Util::SetObjectVisible(popup.Part("CenterItem_2"), true);
    SetItemBlock(popup.Part("CenterItem_2/Item1"), item0, cost0, lackResource);
    SetItemBlock(popup.Part("CenterItem_2/Item2"), item1, cost1, lackResource);
}

void SetItemInfo(PanelPopup2Buttons& popup, const Item& item, int amount, int cost, bool lackResource) {
    engine::Object* const block = popup.Part("CenterComposeAll");
    if (!block) return;
    block->SetActive(true);
    SetCountOf(block, item.id, amount);
    Util::SetUILabel(block->Find("ItemName"), item.name);
    Util::SetAmount(block->Find("Silver/Label"), cost, !lackResource);
}

void SetItemList(PanelPopup2Buttons& popup, const Ingredients& items) {
    Util::SetObjectVisible(popup.Part("Resources"), true);
    engine::Object* const list = popup.Part("Resources/Scroll View/Grid");
    if (!list) return;
    // Ingredients with a count of zero get no icon. The icons are added to what the grid already
    // holds, so this should run once for a popup.
    for (const auto& [itemId, count] : items)
        if (count != 0) SetCountOf(Util::InstantiateOn(PrefabsLib::itemUI(), list), itemId, count);
    // Comes after the loop, since the grid has to lay out the icons that were just added.
    if (auto* const grid = list->Get<engine::Grid>()) grid->Reposition();
}

void SetCraftAllInfo(PanelPopup2Buttons& popup, const Item& item, int amount, int cost,
                     const Ingredients& items, bool lackResource) {
    SetItemInfo(popup, item, amount, cost, lackResource);
    SetItemList(popup, items);
}

}  // namespace PopupCenter
