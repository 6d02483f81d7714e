// Asks the player to pay for something, and helps to find what is missing: by taxing the towns, by exchanging
// gold, or in the shop.
//
//     if (!co_await ConsumingGoodsPopupController::WaitForPayment(
//             {.title = "천도", .text = {"{0}을(를) 수도로 정하시겠습니까?", town.name}, .button = "천도"},
//             {{GoodsType::Silver, price}}))
//         co_return;
//     const Reply reply = co_await HttpRequest::SendAndWait("/town/moveCapital", {{"srl", town.srl}});
//
// The request itself takes the payment. Only one question is open at a time: while it is, another one is
// answered no.
#pragma once

#include "core/enums/items.h"
#include "ui/popups/panel_popup_2buttons.h"

struct PaymentQuestion {
    LocalizedText title, text, button;
    bool skipStartingPopup = false;  // when something is missing, goes on to what helps at once
    DepthManager::Grade depth = DepthManager::Grade::Normal5th;
    engine::Callback<void(PanelPopup2Buttons&)> fill =
        {};                                     // says it in its own way; yes and purchase confirm
    engine::Callback<void()> onIfHarvest = {};  // after the towns were taxed on the way
};

namespace ConsumingGoodsPopupController {

struct Cost {
    EnumData::GoodsType type;
    int amount;
};
engine::RoutineOf<bool> WaitForPayment(PaymentQuestion question, std::vector<Cost> costs);
void ClickYes();  // for the player, who lets the game play by itself

}  // namespace ConsumingGoodsPopupController

// Passive points can be bought for gold.
namespace ConsumingPassivePointPopupController {

engine::RoutineOf<bool> WaitForPayment(PaymentQuestion question, int points);

}  // namespace ConsumingPassivePointPopupController

// For items there is no help.
namespace ConsumingItemsPopupController {

struct Cost {
    int itemId;
    int count;
};
engine::RoutineOf<bool> WaitForPayment(PaymentQuestion question, std::vector<Cost> costs);

}  // namespace ConsumingItemsPopupController
