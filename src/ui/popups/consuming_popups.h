// Asks the player to pay for something, and helps to find missing goods: by taxing the towns, by exchanging
// gold, or in the shop.
//
//     if (!co_await ConsumingGoodsPopupController::WaitForPayment(
//             {.title = "천도", .text = {"{0}을(를) 수도로 정하시겠습니까?", town.name}, .button = "천도"},
//             {{GoodsType::Silver, price}}))
//         co_return;
//     const Reply reply = co_await HttpRequest::SendAndWait("/town/moveCapital", {{"srl", town.srl}});
//
// The request itself takes the payment. Only one question is open at a time: while it is, every other
// question is answered no.
#pragma once

#include "core/enums/items.h"
#include "ui/popups/panel_popup_2buttons.h"

struct PaymentQuestion {
    LocalizedText title, text, button;
    bool skipStartingPopup = false;  // offers help at once when something is missing
    DepthManager::Grade depth = DepthManager::Grade::Normal5th;
    engine::Callback<void(PanelPopup2Buttons&)> fill =
        {};                                     // changes the popup; its yes and purchase buttons confirm
    engine::Callback<void()> onIfHarvest = {};  // called when towns were taxed to find the goods
};

namespace ConsumingGoodsPopupController {

struct Cost {
    EnumData::GoodsType type;
    int amount;
};
engine::RoutineOf<bool> WaitForPayment(PaymentQuestion question, std::vector<Cost> costs);
void ClickYes();  // answers for a player who lets the game play by itself

}  // namespace ConsumingGoodsPopupController

// Asks for passive points, which can be bought for gold.
namespace ConsumingPassivePointPopupController {

engine::RoutineOf<bool> WaitForPayment(PaymentQuestion question, int points);

}  // namespace ConsumingPassivePointPopupController

// Asks for items. Missing items are only named.
namespace ConsumingItemsPopupController {

struct Cost {
    int itemId;
    int count;
};
engine::RoutineOf<bool> WaitForPayment(PaymentQuestion question, std::vector<Cost> costs);

}  // namespace ConsumingItemsPopupController
