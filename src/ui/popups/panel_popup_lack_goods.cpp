/*
 * Asks the player in a loop to make up for missing silver or food, until nothing is missing or an
 * attempt ends in a refusal. Each round measures the shortage anew and prices it in gold before
 * AskToExchange shows the choice. Both taxing and buying lead back to the start, so success is
 * decided by the goods that the player then owns and not by the answer of a request.
 */
#include "ui/popups/panel_popup_lack_goods.h"

#include "core/features.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/stock_messages.h"
#include "world/map/world_map_control_flow.h"

using EnumData::GoodsType;

namespace {

engine::RoutineOf<PopupAnswer> AskToExchange(int silver, int food, int gold) {
    PanelPopup3Buttons* const popup = PanelPopup3Buttons::CreateInstance();
    if (!popup) co_return PopupAnswer::none;
    popup->SetTitle("구매");
    if (silver > 0 && food > 0) {
        popup->SetLabel1("군량과 은전이 부족합니다.");
        popup->SetResource(Price::Lacking(GoodsType::Food, food), Price::Lacking(GoodsType::Silver, silver));
    } else {
        popup->SetLabel1(silver > 0 ? "은전이 부족합니다." : "군량이 부족합니다.");
        popup->SetResource(silver > 0 ? Price::Lacking(GoodsType::Silver, silver)
                                      : Price::Lacking(GoodsType::Food, food));
    }
    popup->SetButton2("징세");
    popup->SetEnableBtn2(Features::Manager::IsEnabled("전체징수"));
    popup->SetButton3("구매", {GoodsType::Gold, gold});
    popup->ShowPanel();
    co_return co_await WaitForAnswer(popup);
}

}  // namespace

engine::RoutineOf<bool> PanelPopupLackGoods::WaitForGoods(int silver, int food) {
    for (;;) {
        // Needing 500 with 300 owned lacks 200; owning more than is needed gives 0 instead of a
        // negative shortage.
        const int lackingSilver = std::max(0, silver - Util::GetOwnedGoods(GoodsType::Silver));
        const int lackingFood = std::max(0, food - Util::GetOwnedGoods(GoodsType::Food));
        if (lackingSilver == 0 && lackingFood == 0) co_return true;
        int gold = 0;
        for (const int lack : {lackingSilver, lackingFood})
            if (lack > 0) gold += Util::GetExchangeGold(lack, Util::ExchangeGoldRate(GoodsType::Silver));

        const PopupAnswer choice = co_await AskToExchange(lackingSilver, lackingFood, gold);
        const bool taxes = choice == PopupAnswer::second;
        // The first button and a popup that went without an answer both end here.
        if (!taxes && choice != PopupAnswer::third) co_return false;
        if (taxes) {
            if (co_await WorldMapControlFlow::HarvestAll())
                PanelPopupCenterText::Show("점령한 도시들로부터 세금을 징수하였습니다", 1);
            continue;
        }
        if (const int lackingGold = gold - Util::GetOwnedGoods(GoodsType::Gold); lackingGold > 0) {
            PanelPopupNeedGold::Show(lackingGold);
            co_return false;
        }
        // Shared with the handler, which may run after this function has suspended. The optional
        // tells a reply of false from no reply yet.
        const auto answer = std::make_shared<std::optional<bool>>();
        // Takes the amounts needed in total, not the shortages: 500 in the example above, and 0
        // for goods of which there is enough.
        Mine().ExchangeByGold(lackingSilver > 0 ? silver : 0, lackingFood > 0 ? food : 0,
                              [answer](bool isDone) { *answer = isDone; });
        co_await engine::Until([answer] { return answer->has_value(); });
        if (!**answer) co_return false;
    }
}
