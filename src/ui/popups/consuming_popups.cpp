/*
 * Asks the player to agree to a price and, where goods or points are missing, offers ways to get
 * them, one popup at a time. The loops for goods and for points count the stock anew in each
 * round, so what happened while a popup was open decides the next step. Every popup with buttons
 * goes through Ask, which shows it, remembers it for ClickYes and closes it when the wait ends. A
 * Turn held for the whole call keeps a second question about goods or points from opening
 * meanwhile.
 */
#include "ui/popups/consuming_popups.h"

#include "commerce/shop/panel_popup_cash_shop.h"
#include "core/client_const.h"
#include "core/features.h"
#include "data/tables/items.h"
#include "data/tables/tutorials.h"
#include "engine/objects/routine.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_passives.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_center.h"
#include "ui/tooltips/goods_tooltips.h"
#include "world/map/world_map_control_flow.h"

using engine::RoutineOf;
using EnumData::GoodsType;
using Popup = engine::Ref<PanelPopup2Buttons>;

namespace {

// The popup that Ask showed last, kept so that ClickYes can reach it from outside the waiting
// routine.
Popup currentPopup;

// The turn to ask the player a question. Only one routine can hold it at a time.
class Turn {
public:
    // The exchange hands back the old flag: the first Turn gets false and owns the turn, while a
    // second one gets true and doesn't. Only the owner clears the flag, so a refused Turn can't
    // end the turn of another.
    Turn() : m_isMine(!std::exchange(s_isTaken, true)) {}
    ~Turn() {
        if (m_isMine) s_isTaken = false;
    }
    Turn(const Turn&) = delete;
    explicit operator bool() const { return m_isMine; }

private:
    static inline bool s_isTaken = false;
    bool m_isMine;
};

// Closes the popup when the routine that waits for its answer ends, as it does when its screen has gone.
struct GoesWithRoutine {
    Popup popup;
    ~GoesWithRoutine() {
        if (popup) engine::Guard("a question about a price", [this] { popup->ClosePanel(); });
    }
};

// Shows a popup and waits for its answer; false without a popup.
RoutineOf<bool> Ask(Popup popup, DepthManager::Grade depth) {
    if (!popup) co_return false;
    // This lives in the coroutine's frame, so the popup is closed after an answer and also when
    // the routine is destroyed while it waits. It stands before ShowPanel so that an exception
    // from there on closes the popup, too.
    const GoesWithRoutine open{popup};
    popup->DepthGrade = depth;
    popup->ShowPanel();
    currentPopup = popup;
    co_return co_await WaitForYes(popup);
}

// The popup isn't shown yet: callers first add prices and a yes, purchase or confirm button, then
// pass it to Ask. Null is passed on for them to handle.
PanelPopup2Buttons* MakePopup(const LocalizedText& title, const LocalizedText& text) {
    PanelPopup2Buttons* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetTitle(title);
    popup->SetLabel1(text);
    popup->SetCancel("아니오");
    return popup;
}

// Shows the first two prices, since the popup has no room for more.
void ShowPrices(PanelPopup2Buttons& popup, const std::vector<Price>& prices) {
    // An empty list leaves the popup without a price. The question about items relies on this: it
    // passes no prices and sets its items afterwards.
    if (prices.size() == 1) popup.SetResource(prices[0]);
    if (prices.size() > 1) popup.SetResource(prices[0], prices[1]);
}

// The first question, asked while something is still missing. It leaves out question.fill, which
// is kept for the confirmation.
Popup MakeQuestion(const PaymentQuestion& question, const std::vector<Price>& prices) {
    PanelPopup2Buttons* const popup = MakePopup(question.title, question.text);
    if (!popup) return {};
    ShowPrices(*popup, prices);
    popup->SetYes(question.button);
    return popup;
}
Popup MakeConfirmation(const PaymentQuestion& question, const std::vector<Price>& prices) {
    const Popup popup = MakeQuestion(question, prices);
    if (!popup) return {};
    // Runs last, so that fill can replace the prices and the button set before.
    if (question.fill) question.fill(*popup);
    return popup;
}
// Its answer never counts as consent: the callers say no after a notice, whatever was clicked.
Popup MakeNotice(const LocalizedText& title, const LocalizedText& text) {
    PanelPopup2Buttons* const popup = MakePopup(title, text);
    if (popup) popup->SetConfirm("확인");
    return popup;
}

// A popup that leads to the shop, and closes by itself once the player comes back with enough gold.
class GoldPopup : public PanelPopup2Buttons {
public:
    // A function rather than a number, because the stock changes while the popup is open.
    engine::Callback<int()> lack;

private:
    void OnSetContext() override {
        // Counts anew each time, so that gold bought in the meantime lowers the amount shown or,
        // once nothing is missing, closes the popup.
        const int missing = lack();
        if (missing < 1) return ClosePanel();
        SetResource(Price::Lacking(GoodsType::Gold, missing));
    }
};

// Leads the player to the shop, and tells whether there is enough gold in the end. The shop would open under
// an urgent screen.
RoutineOf<bool> FindGold(engine::Callback<int()> lack, DepthManager::Grade depth) {
    if (depth >= DepthManager::Grade::Urgent5th) {
        PanelPopupCenterText::Show("금전이 부족합니다.", 1);
        co_return false;
    }
    auto* const popup = PanelPopup2Buttons::CreateInstance<GoldPopup>();
    if (!popup) co_return false;
    // OnSetContext calls this, so it must be set before Ask shows the popup.
    popup->lack = lack;
    popup->SetTitle("구매");
    popup->SetLabel1("금전이 부족합니다.");
    popup->SetYes("상점이동");
    popup->SetCancel("아니오");
    // The popup stays open behind the shop, and the routine goes on waiting until the player is
    // back.
    popup->OnYes.Add([] { return PanelPopupCashShop::MoveToGoldTab(), PopupState::KeepOpen; });
    // The answer is ignored on purpose: the popup may have closed itself after a purchase, so only
    // the gold owned now decides.
    co_await Ask(popup, depth);
    co_return lack() < 1;
}

// ---- Goods

// The missing part of some costs, and its price in gold.
struct Shortfall {
    // For costs of 100 gold and 50 food with 40 gold and 20 food owned, 60 gold and 30 food are
    // missing. If 30 food are worth 15 gold, exchangeGold is 115 and lackingGold is 75.
    explicit Shortfall(const std::vector<ConsumingGoodsPopupController::Cost>& costs) {
        int gold = 0;
        for (const auto& [type, amount] : costs) {
            const int lack = std::max(0, amount - Util::GetOwnedGoods(type));
            all.emplace_back(type, lack);
            // The full cost in gold is added, not its missing part, because lackingGold takes off
            // all the gold owned. Adding the missing part would count that gold twice.
            if (type == GoodsType::Gold) gold += amount;
            // Goods that can't be exchanged stay in the list without a price, and WaitForPayment
            // handles them in other ways.
            if (lack > 0 && Util::IsExchangeable(type))
                gold += Util::GetExchangeGold(lack, Util::ExchangeGoldRate(type));
        }
        exchangeGold = gold;
    }

    // A type that isn't among the costs counts as not missing, so callers can ask for types
    // without checking first.
    int operator[](GoodsType type) const {
        const auto found = std::ranges::find(all, type, &std::pair<GoodsType, int>::first);
        return found == all.end() ? 0 : found->second;
    }
    // With no type allowed, each missing amount has to be 0. An empty list of costs passes as
    // well.
    bool IsNone() const { return IsOnlyOf({}); }
    // Also true when nothing is missing, so WaitForPayment tests IsNone before it.
    bool IsOnlyOf(std::initializer_list<GoodsType> types) const {
        return std::ranges::all_of(all, [&](const auto& each) {
            return each.second == 0 || std::ranges::find(types, each.first) != types.end();
        });
    }
    int lackingGold() const { return std::max(0, exchangeGold - Util::GetOwnedGoods(GoodsType::Gold)); }

    // Follows the order of the given types, not that of the costs, and skips those that aren't
    // missing.
    std::vector<Price> Prices(std::initializer_list<GoodsType> types) const {
        std::vector<Price> prices;
        for (const GoodsType type : types)
            if ((*this)[type] > 0) prices.push_back(Price::Lacking(type, (*this)[type]));
        return prices;
    }

    std::vector<std::pair<GoodsType, int>> all;  // missing amounts in the order of the costs
    int exchangeGold = 0;  // the price of missing goods, and the costs that are in gold anyway
};

// Traces come first and hide missing food or silver. AskForExchange chooses its prices by the same
// rule, so that text and prices agree.
LocalizedText LackText(const Shortfall& lack) {
    if (lack[GoodsType::Trace] > 0) return {"{0}이 부족합니다.", "사신의 흔적"};
    if (lack[GoodsType::Food] > 0 && lack[GoodsType::Silver] > 0) return "군량과 은전이 부족합니다.";
    return lack[GoodsType::Silver] > 0 ? "은전이 부족합니다." : "군량이 부족합니다.";
}

// Only asks. The taxing itself is up to WaitForPayment.
RoutineOf<bool> AskForTaxes(Shortfall lack, DepthManager::Grade depth) {
    PanelPopup2Buttons* const popup = MakePopup("구매", LackText(lack));
    if (!popup) co_return false;
    ShowPrices(*popup, lack.Prices({GoodsType::Food, GoodsType::Silver}));
    popup->SetYes("징세");
    co_return co_await Ask(popup, depth);
}

// Taxes can't help while the stores are full.
bool AreStoresFull(const Shortfall& lack) {
    const MyUserData& mine = Mine();
    const bool food = lack[GoodsType::Food] > 0 && mine.info->food() >= mine.GetUserMaxFood();
    const bool silver = lack[GoodsType::Silver] > 0 && mine.info->silver() >= mine.GetUserMaxSilver();
    // A type that isn't missing doesn't count against the result. With both missing, full food
    // stores and room for silver give false, since taxes can still bring the silver.
    return (food || lack[GoodsType::Food] == 0) && (silver || lack[GoodsType::Silver] == 0);
}

RoutineOf<bool> AskForExchange(Shortfall lack, DepthManager::Grade depth) {
    PanelPopup2Buttons* const popup = MakePopup("구매", LackText(lack));
    if (!popup) co_return false;
    ShowPrices(*popup, lack[GoodsType::Trace] > 0 ? lack.Prices({GoodsType::Trace})
                                                  : lack.Prices({GoodsType::Food, GoodsType::Silver}));
    // The price covers everything that is missing and any cost in gold, even where only the traces
    // are listed above it.
    popup->SetPurchase("구매", {GoodsType::Gold, lack.exchangeGold});
    co_return co_await Ask(popup, depth);
}

// The answer is no in any case, because the question ends when the player leaves for the place
// that gives stamps. Without a row for the item or its shortcut the player stays here.
RoutineOf<bool> LeadToStamps(int lack, DepthManager::Grade depth) {
    PanelPopup2Buttons* const popup = MakePopup("확인(알림)", "공적이 부족합니다.");
    if (!popup) co_return false;
    popup->SetResource(Price::Lacking(GoodsType::Stamp, lack));
    popup->SetYes("공적 획득");
    if (!co_await Ask(popup, depth)) co_return false;
    const ItemLocker* const stamps = Rows<ItemLocker>()[PopupTooltipGoods::stamps];
    if (const Shortcut* const way = stamps ? Rows<Shortcut>()[stamps->shortcutId1] : nullptr)
        CommonMissionShortCut::ShortCut(*way);
    co_return false;  // the player is on the way somewhere else
}

}  // namespace

void ConsumingGoodsPopupController::ClickYes() {
    if (currentPopup) currentPopup->ClickYes();
}

RoutineOf<bool> ConsumingGoodsPopupController::WaitForPayment(PaymentQuestion question,
                                                              std::vector<Cost> costs) {
    // Held until this routine ends, through all the popups that follow. A call made meanwhile gets
    // no at once and shows nothing.
    const Turn turn;
    if (!turn) co_return false;
    bool isAsked = question.skipStartingPopup, isTaxed = false;
    for (;;) {
        using enum GoodsType;
        std::vector<Price> prices;
        for (const auto& [type, amount] : costs)
            if (amount > 0) prices.emplace_back(type, amount);
        // Built anew in each round, since taxes, the shop or an exchange elsewhere may have
        // changed the stock.
        const Shortfall lack(costs);
        if (lack.IsNone()) co_return co_await Ask(MakeConfirmation(question, prices), question.depth);

        // The first round with something missing shows the plain question. A yes goes round the
        // loop, and the next round finds isAsked set and offers help. With skipStartingPopup the
        // help comes first.
        if (!std::exchange(isAsked, true)) {
            if (!co_await Ask(MakeQuestion(question, prices), question.depth)) co_return false;
        } else if (lack.IsOnlyOf({Gold})) {
            // The callback keeps its own copy of the costs and counts the stock in each call, so
            // the popup notices gold bought in the shop.
            if (!co_await FindGold([costs] { return Shortfall(costs)[Gold]; }, question.depth))
                co_return false;
        } else if (lack.IsOnlyOf({Stamp})) {
            co_return co_await LeadToStamps(lack[Stamp], question.depth);
        } else if (!isTaxed && lack.IsOnlyOf({Food, Silver}) && Features::Manager::IsEnabled("전체징수")) {
            if (!co_await AskForTaxes(lack, question.depth)) co_return false;
            // This and the list of towns are read before taxing, which can change both. They tell
            // whether there was anything to collect.
            const bool isTooEarly = WorldMapControlFlow::GetHarvestWaitTime() >= 1;
            const bool hasTowns = !WorldMapControlFlow::GetHarvestAvailableTownIds(
                                       WorldMapControlFlow::sortType::status, true, true, true)
                                       .empty();
            const bool isDone = co_await WorldMapControlFlow::HarvestAll();
            // Only taxing whose request has failed is offered again: otherwise the next offer is to pay with
            // gold, which is a way on at any time.
            isTaxed = isDone || isTooEarly || !hasTowns || AreStoresFull(lack);
            if (isDone) {
                question.onIfHarvest();
            } else if (AreStoresFull(lack)) {
                PanelPopupCenterText::Show(
                    "보유한 군량, 은전이 국가 군량고, 은전고의 허용량을 이미 초과하여 징세할 수 없습니다.",
                    1);
            }
        } else if (lack.IsOnlyOf({Food, Silver, Trace})) {
            if (!co_await AskForExchange(lack, question.depth)) co_return false;
            // Agreeing to the purchase is the consent here, so no confirmation follows.
            if (lack.lackingGold() == 0) co_return true;  // the server takes gold for the missing goods
            // With enough gold found, the loop offers the exchange again, now at a price the
            // player can pay.
            if (!co_await FindGold([costs] { return Shortfall(costs).lackingGold(); }, question.depth))
                co_return false;
        } else {
            // Reached by mixes that no branch covers, such as missing gold together with missing
            // food. Only what is missing is listed.
            const Popup notice = MakeNotice("확인(알림)", "아래 비용이 부족합니다.");
            std::vector<Price> missing;
            for (const auto& [type, amount] : lack.all)
                if (amount > 0) missing.push_back(Price::Lacking(type, amount));
            if (notice) ShowPrices(*notice, missing);
            co_await Ask(notice, question.depth);
            co_return false;
        }
    }
}

// ---- Passive points

static constexpr std::string_view pointIcon = "icon_coin_passivepoint_80x80";

RoutineOf<bool> ConsumingPassivePointPopupController::WaitForPayment(PaymentQuestion question, int points) {
    const Turn turn;
    if (!turn) co_return false;
    const auto lackingPoints = [points] {
        // Reads the points at each call, so every round and the callback below see the current
        // number.
        return std::max(0, points - Mine().userUnitPassiveInfo->current_point);
    };
    // Copies what it needs, because FindGold hands it on to a popup. With 10 points asked and 7
    // owned, it is the price of 3 points less the gold owned, but at least 0.
    const auto lackingGold = [=] {
        return std::max(
            0, lackingPoints() * ClientConst::PASSIVE_EQUIP_COST - Util::GetOwnedGoods(GoodsType::Gold));
    };
    bool isAsked = question.skipStartingPopup;
    for (;;) {
        const int lack = lackingPoints();
        const std::vector<Price> price{{pointIcon, points, lack == 0}};
        if (lack == 0) co_return co_await Ask(MakeConfirmation(question, price), question.depth);

        if (!std::exchange(isAsked, true)) {
            if (!co_await Ask(MakeQuestion(question, price), question.depth)) co_return false;
            continue;
        }
        // Gold comes before the offer, so that the player is only offered points that can be paid
        // for.
        if (lackingGold() > 0 && !co_await FindGold(lackingGold, question.depth)) co_return false;
        PanelPopup2Buttons* const popup = MakePopup("구매", {"{0}이(가) 부족합니다.", "효과 점수"});
        if (!popup) co_return false;
        const int gold = lack * ClientConst::PASSIVE_EQUIP_COST;
        popup->SetResource({pointIcon, lack, false});
        popup->SetPurchase("구매", {GoodsType::Gold, gold});
        if (!co_await Ask(popup, question.depth)) co_return false;
        const Reply reply =
            co_await HttpRequest::SendAndWait("/unit/purchasePassivePoint", {{"point", lack}});
        // After a failed request the next round counts the points again and repeats the offer if
        // they are still missing.
        if (!reply.success()) continue;
        PluginManager::TrackCommodity(GoodsType::Gold, "PurchasePassivePoint", gold, true);
        // Buying the points counts as agreement, so the confirmation is left out.
        co_return true;
    }
}

// ---- Items

RoutineOf<bool> ConsumingItemsPopupController::WaitForPayment(PaymentQuestion question,
                                                              std::vector<Cost> costs) {
    // One item short is enough to turn the whole question into a notice.
    const bool isLacking = std::ranges::any_of(
        costs, [](const Cost& cost) { return Util::GetItemCount(cost.itemId) < cost.count; });
    const Popup popup =
        isLacking ? MakeNotice("수량 부족", "아래 아이템이 부족합니다.") : MakeConfirmation(question, {});
    // Items without a row are left out of the display, but they still count in isLacking.
    std::vector<std::pair<const Item*, int>> shown;
    for (const auto& [itemId, count] : costs)
        if (const Item* const item = Rows<Item>()[itemId]) shown.emplace_back(item, count);
    if (popup && shown.size() == 1)
        PopupCenter::SetItemResource(*popup, *shown[0].first, shown[0].second, isLacking);
    if (popup && shown.size() > 1)
        PopupCenter::SetItemResource(*popup, *shown[0].first, shown[0].second, *shown[1].first,
                                     shown[1].second, isLacking);
    // The popup is awaited first, so a notice is shown as well, but missing items turn any answer
    // into no.
    co_return co_await Ask(popup, question.depth) && !isLacking;
}
