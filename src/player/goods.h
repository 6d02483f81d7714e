// Goods: the player's currencies and counters. What they are called, how they look, how much there is of
// them.
#pragma once

#include <string_view>

#include "core/enums/items.h"

namespace Util {

using EnumData::GoodsType;

std::string_view GetGoodsTypeName(GoodsType type);  // a key
// Pictures of the top bar, of the icon atlas and of the item atlas. Empty for goods that aren't shown there.
std::string_view GetCommonMoneySpriteName(GoodsType goodsType);
std::string_view GetGoodsSpriteNameOfIconAtlas(GoodsType goodsType);
std::string_view GetGoodsSpriteNameOfItemAtlas1(GoodsType goodsType);
constexpr std::string_view GetGoodsSpriteAtlasName(GoodsType goodsType) {  // the item atlas that has it
    return goodsType == GoodsType::Trace ? "item3" : "item1";
}
// Tickets and materials have a picture in the icon atlas too; empty for other items.
std::string_view GetItemSpriteNameOfIconAtlas(int itemId);
std::string_view GetItemSpriteNameOfIconAtlas(EnumData::ItemType itemType, int itemId);

int GetOwnedGoods(GoodsType goodsType);
bool CanUseGoods(GoodsType goodsType, int amount);
int GetItemCount(int itemId);

// How much one gold buys of some goods, and the gold for an amount of them: 1 also for none.
float ExchangeGoldRate(GoodsType type);
int GetExchangeGold(int value, float goldRate);

}  // namespace Util
