/*
 * Fills one cell of a shop list with a product or a treasure box, and starts the purchase when its
 * button is tapped. UpdateData hides the optional parts, then ShowProduct or ShowBox turns on
 * those the offer needs. ShowTimes runs at the end of UpdateData and then on the central timer
 * while the cell is enabled; it keeps the countdown, the limit and the dimming up to date, and
 * redraws a box's buttons when its free opening comes or goes. Taps lead to BuyProduct or BuyBox,
 * which check the conditions again, as these may have changed since the button was drawn.
 */
#include "commerce/shop/cash_shop_grid_item.h"

#include "commerce/boxes/treasure_purchase_popup.h"
#include "commerce/purchase/purchase_item.h"
#include "commerce/shop/goods_shop_popup.h"
#include "commerce/shop/panel_popup_cash_shop_confirm.h"
#include "core/build.h"
#include "core/central_timer.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/localization.h"
#include "core/texts/time_texts.h"
#include "data/tables/texts.h"
#include "engine/widgets/grid.h"
#include "heroes/treasures/popup_obtainable_treasure_book.h"
#include "player/user_options.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(CashShopGridItem)

using PopupMode = TreasureBoxItemInfo::PopupMode;
using enum CashShopItemInfo::SaleType;

namespace {

constexpr engine::Color soldOut{1, 0.34f, 0.27f}, available{0.95f, 0.92f, 0.82f}, ofVipRank{0.12f, 1, 0.38f};
// "Button" stands alone, while "Button1" and "Button11" are the pair for a box with two ways to
// pay. A prefab may lack some of them, as ShowButton passes over a missing one.
constexpr const char* buttons[] = {"Button", "Button1", "Button11"};

// The texts on a button: how many it buys, and the price or a word.
struct Caption {
    // The count is shown from 2 up, so the default of 0 and a count of 1 both leave the label
    // hidden.
    int count = 0;
    std::optional<Price> price = {};
    LocalizedText text = {};
};
void ShowButton(engine::Object* button, const Caption& face, engine::Callback<void()> onClick) {
    if (!button) return;
    button->SetActive(true);
    Util::SetObjectVisible(button->Find("Count"), face.count > 1);
    Util::SetUILabel(button->Find("Count"), {"{0}회", face.count});
    Util::SetObjectVisible(button->Find("Icon"), face.price.has_value());
    if (face.price) face.price->Show(button->Find("Icon"));
    // The price and the text exclude each other: a caption's text is seen only when it has no
    // price.
    Util::SetObjectVisible(button->Find("Text"), !face.price);
    Util::SetUILabel(button->Find("Text"), face.text);
    Util::SetButtonEnable(button, true);
    // The old handler is replaced, not added to. Otherwise a reused button would also run the
    // purchase of the offer it showed before.
    Util::ReplaceButtonClick(button, std::move(onClick));
}

// Clock writes the time left as "30:00:05", or in days when there are some and `inHours` is false.
LocalizedText Clock(const char* caption, TimeSpan left, bool inHours) {
    // What is left below a whole day is dropped: 2 days and 5 hours are written as 2 days.
    if (!inHours && left.days() > 0)
        return {"{0} {1}", caption, LocalizedText{"{0}일 남음", left.days()}.Build()};
    // Days are folded into the hours: 1 day, 6 hours and 5 seconds give 1 * 24 + 6 = 30, hence
    // "30:00:05".
    return {"{0} {1:00}:{2:00}:{3:00}", caption, left.days() * 24 + left.hours(), left.minutes(),
            left.seconds()};
}

}  // namespace

void CashShopGridItem::Describe(engine::ComponentClass& type) {
    type.Operation("ToggleTooltip", &CashShopGridItem::ToggleTooltip);
    type.Operation("ShowObtainableItems", &CashShopGridItem::ShowObtainableItems);
}

void CashShopGridItem::OnEnabled() {
    // The timer now holds a callback into this cell. OnDisabled has to take off the same one, or
    // it would go on being called for a cell that is no longer in use.
    CentralTimer::instance().AddTimer(1, {this, &CashShopGridItem::ShowTimes});
}
void CashShopGridItem::OnDisabled() {
    // Asked first, so that a cell disabled when there is no timer doesn't reach for one.
    if (CentralTimer::HasInstance())
        CentralTimer::instance().RemoveTimer({this, &CashShopGridItem::ShowTimes});
}

void CashShopGridItem::UpdateData(const ShopOffer& offer) {
    m_offer = offer;
    // The cell is reused for other offers, so the last offer's replacement for the purchase must
    // go. Whoever needs one sets `onBuy` after UpdateData, not before.
    onBuy = nullptr;
    // What the former offer turned on would stay visible otherwise, such as a box's second button
    // under a product.
    for (const char* const part :
         {"Button", "Button1", "Button11", "Goods", "Items", "Bonus", "Comment", "Explanation", "Limit",
          "Ribbon", "Time", "Dim", "Tooltip", "ItemTypeIcon"})
        Util::SetObjectVisible(object().Find(part), false);
    // A product goes first if an offer has both, and an offer with neither leaves these parts
    // hidden.
    if (m_offer.product)
        ShowProduct();
    else if (m_offer.box)
        ShowBox();
    // Comes last because it tints the buttons set up above, and so that the times are right at
    // once instead of after the timer's next call.
    ShowTimes();
}

void CashShopGridItem::ToggleTooltip() {
    if (engine::Object* const tooltip = object().Find("Tooltip"))
        tooltip->SetActive(!tooltip->IsActiveSelf());
}

void CashShopGridItem::ShowObtainableItems() {
    if (m_offer.box)
        PopupObtainableTreasureBook::Show(
            std::make_unique<TreasureBook::ObtainableUniqueInBoxShop>(m_offer.box->id));
}

// ---- Products

void CashShopGridItem::ShowProduct() {
    const CashShopItemInfo& product = *m_offer.product;
    Util::SetUILabel(object().Find("Name"), product.name);
    Util::SetUITexture(object().Find("Picture"), SpritesLib::GetShopIcon(product.imageName));
    Util::SetUILabel(object().Find("Tooltip/Desc"), product.tooltipDesc);
    Util::SetObjectVisible(object().Find("Tooltip/BtnDetail"), false);
    Util::SetObjectVisible(object().Find("ExMark"), !product.tooltipDesc.empty());
    const auto ribbon = m_offer.ribbon.value_or(product.saleRibbon);
    // In a chain the text is empty, which hides the ribbon, even one that the offer brings along.
    const std::string_view ribbonText =
        m_offer.inChain ? "" : CashShopItemInfo::GetSaleRibbonToString(ribbon);
    Util::SetObjectVisible(object().Find("Ribbon"), !ribbonText.empty());
    Util::SetUILabel(object().Find("Ribbon/Label"), ribbonText);

    ShowContent();

    // Products that aren't for goods, and those without a row, keep their own price as the
    // button's text. A row gives the button an icon and a cost in its place.
    const GoodsShop* const row = product.isForGoods ? Rows<GoodsShop>()[product.id] : nullptr;
    Caption face{.text = product.price};
    if (row) face.price = Price(EnumData::GoodsType{row->goodType}, row->cost);
    ShowButton(object().Find("Button"), face, {this, &CashShopGridItem::BuyProduct});
}

// Goods are told in words, unless the product holds items, too.
void CashShopGridItem::ShowContent() const {
    const CashShopItemInfo& product = *m_offer.product;
    const auto rewards = RewardInfo::GetRewardInfos(product.reward0, EnumData::RewardType::Normal);
    const bool hasThings = std::ranges::any_of(
        rewards, [](const RewardInfo& reward) { return reward.type != RewardInfo::Type::Good; });
    engine::Object* const icons = object().Find("Items");
    Util::SetObjectVisible(icons, hasThings);
    if (auto* const grid = hasThings && icons ? icons->Get<engine::Grid>() : nullptr) {
        // From four rewards on, the cells shrink from 62 to 46. The scale below is the same number
        // divided by 100, so the two have to change together.
        const bool isFull = rewards.size() > 3;
        const float size = isFull ? 46 : 62;
        grid->cellSize = {size, size};
        Util::AddRewardUI(icons, rewards, {.scale = isFull ? 0.46f : 0.62f, .depth = 3, .showLimit = 4});
    }
    const bool hasGoods = product.rewardType != EnumData::GoodsType::None && !product.content.empty();
    Util::SetObjectVisible(object().Find("Goods"), hasGoods && !hasThings);
    // The amount of 0 doesn't matter, as only the icon of this Price is used.
    if (hasGoods) Util::SetUISprite(object().Find("Goods/Icon"), Price(product.rewardType, 0).icon);
    Util::SetUILabel(object().Find("Goods/Value"), product.content);
    if (!hasGoods && !hasThings) Explain(product.tooltipDesc);
}

// The explanation is shown where the cell has nothing else to show.
void CashShopGridItem::Explain(LocalizedText text) const {
    Util::SetObjectVisible(object().Find("Explanation"), !text.IsEmpty());
    Util::SetUILabel(object().Find("Explanation"), std::move(text));
}

void CashShopGridItem::SetSoldOut() {
    ShowButton(object().Find("Button"), {.text = "구매 완료"}, {});
    // ShowButton enables what it shows, so the button is disabled after that call. UpdateData sets
    // the button up anew, so SetSoldOut has to follow it, too.
    Util::SetButtonEnable(object().Find("Button"), false);
}

// Shows how many the player can still buy of a limited product. The answer: whether none are left.
bool CashShopGridItem::ShowLimit() const {
    const CashShopItemInfo& product = *m_offer.product;
    const auto [bought, allowed] =
        m_offer.inChain.value_or(ShopOffer::InChain{product.buyCount, product.saleCount});
    engine::Object* const line = object().Find("Limit");
    const bool isOnce = product.saleType == Once || product.saleType == OncePerUser;
    // In a chain the count is shown for subscriptions and one-time sales as well; outside a chain
    // these have none. An allowed count of 0 hides the line, and the answer is then that the
    // product isn't sold out.
    const bool isCounted = allowed > 0 && (m_offer.inChain || (!product.isSubscription() && !isOnce));
    Util::SetObjectVisible(line, isCounted);
    if (!isCounted) return false;
    const char* const period = m_offer.inChain               ? nullptr
                               : product.saleType == Monthly ? "매월"
                               : product.saleType == Daily   ? "매일"
                               : product.saleType == Weekly  ? "매주"
                                                             : nullptr;
    // The space belongs to the prefix, so that without a period the text starts right at the
    // bracket.
    const std::string prefix = period ? std::string(Localization::Get(period)) + ' ' : "";
    // With 3 bought of 3 allowed the line turns red and the answer is true; with 2 of 3 it stays
    // pale and the answer is false.
    const bool isSoldOut = bought >= allowed;
    Util::SetUILabel(
        line, isSoldOut ? soldOut : available,
        {isSoldOut ? "{0}({1}/{2} 구매불가)" : "{0}({1}/{2} 구매가능)", prefix, bought, allowed});
    return isSoldOut;
}

// Whether the server sells the product to this player now.
static bool IsForSale(const CashShopItemInfo& product) {
    // The option holds back only subscriptions that aren't for goods; those paid with goods stay
    // on sale when it is off.
    const bool isSwitchedOff =
        product.isSubscription() && !product.isForGoods && !UserOptions::instance().subscriptionShopEnabled;
    return product.CanPurchase() && !isSwitchedOff;
}

void CashShopGridItem::BuyProduct() {
    // This copy of the shared pointer goes into the callback below and keeps the product alive. By
    // the time the player confirms, the cell may show another offer.
    const auto product = m_offer.product;
    // The replacement runs before the checks below, so whoever sets it decides alone what is
    // checked.
    if (onBuy) return onBuy();
    if (!IsForSale(*product)) return PanelPopupCenterText::Show("구매할 수 없는 상품입니다.", 1);
    if (product->isForGoods) return GoodsShopPopup::Show(*product);
    const int limit = UserOptions::instance().subscriptionLimit;
    // A season ticket can't be extended while more than `limit` days are left. With a limit of 30,
    // exactly 30 days still pass, but 30 days and an hour are refused.
    if (product->scopeType == CashShopItemInfo::ScopeType::SeasonTicket && product->isSubscription() &&
        product->GetLastSubsActivatedTime() > TimeSpan::FromDays(limit)) {
        PanelPopup1BtnConfirm::ShowPopup(
            "정기권 구매 불가",
            {"현재 해당 정기권 기능이 {0}일 이상 남아\n추가 구매가 불가능합니다.", limit});
        return;
    }
    PanelPopUpCashShopConfirm::CreatePopup(*product, [product] {
        PurchaseItem(std::string(Localization::Get(product->name)), product->price, product->productId);
    });
}

// ---- Boxes

void CashShopGridItem::ShowBox() {
    const TreasureBoxItemInfo box(*m_offer.box);
    Util::SetUILabel(object().Find("Name"), box.row->name);
    Util::SetUITexture(object().Find("Picture"), SpritesLib::GetShopIcon(box.row->icon));
    if (!box.row->itemTypeIcon.empty()) {
        Util::SetObjectVisible(object().Find("ItemTypeIcon"), true);
        Util::SetUITexture(object().Find("ItemTypeIcon"), SpritesLib::GetShopIcon(box.row->itemTypeIcon));
    }
    Util::SetUILabel(object().Find("Tooltip/Desc"), box.row->perDesc);
    Util::SetObjectVisible(object().Find("Tooltip/BtnDetail"), box.row->detail == 1);
    // For a box the mark depends on the country alone; for a product it depends on whether there
    // is a tooltip text.
    Util::SetObjectVisible(object().Find("ExMark"), !Util::IsValidCountryCode(EnumData::CountryCode::JPN));
    // A box uses the limit line for the VIP level it needs. ShowTimes calls ShowLimit for products
    // only, so the line isn't overwritten later.
    if (box.row->groupId > 0) {
        Util::SetObjectVisible(object().Find("Limit"), true);
        Util::SetUILabel(object().Find("Limit"), ofVipRank, {"VIP LV {0}", box.row->needVipLevel});
    }
    ShowMileage(box);
    ShowBoxButtons(box);
    m_wasFree = box.AvailableByFree();
}

// Boxes with a mileage tell how many are left until the extra reward; others tell what is in them.
void CashShopGridItem::ShowMileage(const TreasureBoxItemInfo& box) const {
    using enum EnumData::TreasureBoxOption;
    const EnumData::TreasureBoxOption option{box.row->boxOption};
    const int needed = box.row->bonusCount, mileage = box.GetMileage();
    Util::SetObjectVisible(object().Find("Comment"), option == Package);
    if (option == Package) return;
    // This also keeps a zero out of the division below. Boxes that collect no mileage show their
    // description instead.
    if (needed <= 0 || (option != Normal && option != NormalOrPackage)) return Explain(box.row->perDesc);
    Util::SetObjectVisible(object().Find("Bonus"), true);
    // A mileage of 7 with 10 needed fills the gauge to 0.7. Without the casts the division of
    // whole numbers would give 0.
    Util::SetUIGauge(object().Find("Bonus/Fill"), static_cast<float>(mileage) / static_cast<float>(needed));
    Util::SetUILabel(object().Find("Bonus/Value"), {"{0}/{1}", mileage, needed});
    const Mail* const mail = Rows<Mail>()[box.row->mailId];
    const auto bonus = RewardInfo::GetRewardInfos(mail ? mail->reward0 : 0, EnumData::RewardType::Normal);
    // Only the first reward of the mail is named, even if it holds several.
    if (!bonus.empty())
        Util::SetUILabel(object().Find("Bonus/Desc"),
                         {"{0} {1}개 추가 지급", bonus[0].GetName(), bonus[0].min});
}

void CashShopGridItem::ShowBoxButtons(const TreasureBoxItemInfo& box) const {
    // ShowTimes calls this for cells that are already filled, where two buttons may become one, so
    // all are hidden before the right ones are shown.
    for (const char* const button : buttons) Util::SetObjectVisible(object().Find(button), false);
    const auto show = [&](const char* name, const TreasureBoxItemInfo::Way& way) {
        const auto& [mode, costIdx] = way;
        if (mode == PopupMode::None) return;
        Caption face{.text = "수령"};
        // A negative index stands for a way without a cost. The arrays must not be read with it,
        // and the button keeps the word alone.
        if (costIdx >= 0) {
            face.count = box.row->openCount[costIdx];
            face.price = mode == PopupMode::Goods
                             ? Price(box.GetCostGoodsType(costIdx), box.row->cost[costIdx])
                             : Price::OfItem(box.row->needItemId[costIdx], box.row->needItemCount[costIdx]);
        }
        // The method is const, but the tap has to reach BuyBox, which isn't.
        auto* const self = const_cast<CashShopGridItem*>(this);
        // `way` is captured by value, because the one it refers to is a local of this method and
        // is gone when the button is tapped.
        ShowButton(object().Find(name), face, {self, [self, way] { self->BuyBox(way); }});
    };
    const TreasureBoxItemInfo::Way first = box.GetMode();
    // If the first way has no cost, the second is the same and gives no button of its own. Two
    // buttons need a second index above the first: 0 and 1 give two, 0 and 0 give one.
    const TreasureBoxItemInfo::Way second = first.costIdx >= 0 ? box.GetMode(first.costIdx) : first;
    // A player with a key for one box uses it before buying several.
    const bool hasTwo =
        EnumData::TreasureBoxOption{box.row->boxOption} == EnumData::TreasureBoxOption::NormalOrPackage &&
        second.costIdx > first.costIdx && (first.mode != PopupMode::Token || second.mode == PopupMode::Token);
    show(hasTwo ? "Button1" : "Button", first);
    if (hasTwo) show("Button11", second);
}

void CashShopGridItem::BuyBox(TreasureBoxItemInfo::Way way) {
    const TreasureBoxItemInfo box(*m_offer.box);
    using enum EnumData::PanelPopupCenterTextColor;
    // The first condition that fails shows its message and ends the purchase; the popup opens only
    // when none of them does.
    if (LoadedSceneCheckUtil::isBattleState()) {
        PanelPopupCenterText::Show("전투중에는 보물 상자 구매가 불가능 합니다.", 1.6f, red);
    } else if (!box.IsOnSale()) {
        PanelPopupCenterText::Show({"{0} 판매 기간이 종료되었습니다.", box.row->name}, 1.6f, red);
        Util::SetObjectVisible(object().Find("Dim"), true);
    } else if (way.mode == PopupMode::Free && !box.AvailableByFree()) {
        // Passing true keeps a wait of more than a day in hours, as ShowTimes does for the same
        // countdown.
        PanelPopupCenterText::Show(Clock("무료 지급 : ", box.GetLastCooltime(), true), 1.6f);
    } else {
        TreasurePurchasePopup::CreateTreasurePurchasePopup(box, way);
    }
}

// ---- Times and countdowns

void CashShopGridItem::ShowTimes() {
    bool isDim = false;
    std::optional<LocalizedText> time;
    if (m_offer.box) {
        const TreasureBoxItemInfo box(*m_offer.box);
        // The exchange stores the present state and gives back the last one, so the buttons are
        // redrawn only when the free opening comes or goes, not at each call.
        if (box.CanBuyFree() && std::exchange(m_wasFree, box.AvailableByFree()) != box.AvailableByFree())
            ShowBoxButtons(box);
        // The wait for the free opening goes before the end of the sale: a box that has both shows
        // only the wait.
        if (box.CanBuyFree() && box.IsOnCoolTime()) {
            time = Clock("무료 지급 : ", box.GetLastCooltime(), true);
            // The wait alone doesn't dim a box that can still be had for goods or a token.
            isDim = !box.CanBuyGoods() && !box.CanBuyToken();
        } else if (box.LimitedTimeOffer() && !box.row->endDate.empty()) {
            const TimeSpan left = box.GetLastTermtime();
            isDim = left == TimeSpan();
            // An end further off than `longestCountdown` days isn't told. Only whole days are
            // compared, so if that were 7, an end in 7 days and 20 hours would still be shown.
            if (!isDim && left.days() <= Util::longestCountdown) time = Clock("판매 종료 : ", left, false);
        }
    } else if (m_offer.product) {
        const CashShopItemInfo& product = *m_offer.product;
        // ShowLimit draws the count and also gives the first reason to dim. Those below are added
        // with |=, so that none takes an earlier one back.
        isDim = ShowLimit();
        const TimeSpan subscribed =
            product.isSubscription() ? product.GetLastSubsActivatedTime() : TimeSpan();
        if (product.isSubscription()) isDim |= !IsForSale(product);
        // While a subscription runs, its own time left is shown, and the end of the sale is
        // neither told nor a reason to dim.
        if (subscribed > TimeSpan()) {
            time = {"{0} 남음", Util::GetRemainingTime(subscribed, 2)};
        } else if (product.LimitedTimeOffer()) {
            const TimeSpan left = product.GetRemainTime();
            if (left > TimeSpan() && left.days() <= Util::longestCountdown)
                time = Clock("판매 종료 : ", left, false);
            isDim |= left <= TimeSpan();
        }
    }
    Util::SetObjectVisible(object().Find("Dim"), isDim);
    for (const char* const button : buttons)  // a dimmed button still says when tapped why it can't be used
        Util::SetUISpriteColor(object().Find(button),
                               isDim ? engine::Color{0.45f, 0.45f, 0.45f} : engine::Color());
    Util::SetObjectVisible(object().Find("Time"), time.has_value());
    if (time) Util::SetUILabel(object().Find("Time"), *time);
}
