// What the player's goods are for and where they come from, beside their counters.
#pragma once

#include "core/enums/items.h"
#include "engine/log.h"
#include "engine/math.h"

// Food and silver, with what the towns yield.
namespace PanelTooltipMoney {

inline void Show(EnumData::GoodsType, engine::Vec3) { NOT_BUILT("details of food and silver"); }

}  // namespace PanelTooltipMoney

namespace PopupTooltipGoods {

inline void Show(int, engine::Vec3) { NOT_BUILT("details of goods"); }  // an ItemLockers id

}  // namespace PopupTooltipGoods
