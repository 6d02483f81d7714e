// The one way in which features have the player pay for something.
#pragma once

#include "engine/log.h"
#include "engine/routine.h"
#include "player/goods.h"

namespace ConsumingGoodsPopupController {

struct Question {
    std::string_view title, text, button;  // keys
    EnumData::GoodsType goodsType;
    int amount;
};
// Answers yes once the player agrees and has enough of it.
inline engine::RoutineOf<bool> Ask(Question) { co_return NOT_BUILT("asking the player about a price"); }

}  // namespace ConsumingGoodsPopupController
