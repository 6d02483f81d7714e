// The price in gold of the day's next refresh of a store's goods: the same for players and for the game
// server.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>

#include "core/enums/shops.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "data/leader_effect.h"

namespace RefreshCost {

// The effects of a thrifty lord that make the refresh cheaper.
constexpr std::array<int, 1> Ranges(EnumData::ShopMode mode) {
    using enum EnumData::LeaderEffectRange;
    return {ToInt(mode == EnumData::ShopMode::VIP ? BrandShopRenew : TradeShopRenew)};
}

inline int Of(EnumData::ShopMode mode, int refreshCount, int thriftOfLord) {
    const int step = RoundToInt(std::pow(static_cast<float>(std::min(refreshCount, 10)), 1.3f) * 20) / 10;
    const int base = mode == EnumData::ShopMode::VIP ? step * 30 + 150 : step * 10 + 50;
    return Util::Percent(base, 100 - thriftOfLord);
}

}  // namespace RefreshCost
