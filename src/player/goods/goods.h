// Goods: the player's currencies and counters. What they are called, how they look, how much there is of
// them.
#pragma once

#include <string_view>

#include "core/enums/items.h"
#include "core/enums/modes.h"

namespace Util {

using EnumData::GoodsType;

std::string_view GetGoodsTypeName(GoodsType type);  // a key
// Pictures of the top bar, of the icon atlas and of the item atlas. Empty for goods that aren't shown there.
std::string_view GetCommonMoneySpriteName(GoodsType goodsType);
std::string_view GetGoodsSpriteNameOfIconAtlas(GoodsType goodsType);
std::string_view GetGoodsSpriteNameOfItemAtlas1(GoodsType goodsType);
constexpr std::string_view GetGoodsSpriteAtlasName(GoodsType goodsType) {
    return goodsType == GoodsType::Trace ? "item3" : "item1";
}
// Tickets and materials have a picture in the icon atlas too; empty for other items.
std::string_view GetItemSpriteNameOfIconAtlas(int itemId);
std::string_view GetItemSpriteNameOfIconAtlas(EnumData::ItemType itemType, int itemId);
std::string_view GetCommonMoneySpriteName(EnumData::ItemType itemType);
constexpr bool IsSilverGoodsType(GoodsType type) {
    return type == GoodsType::FreeSilver || type == GoodsType::ChargedSilver || type == GoodsType::Silver;
}
constexpr bool IsGoldGoodsType(GoodsType type) {
    return type == GoodsType::FreeGold || type == GoodsType::ChargedGold || type == GoodsType::Gold;
}

int GetOwnedGoods(GoodsType goodsType);
bool CanUseGoods(GoodsType goodsType, int amount);
int GetItemCount(int itemId);

// The item that stands for some goods in rewards: -1 for none. Throws for goods that are never given.
int GoodTypeToItemID(GoodsType type);
// How much of some goods a reward of the game data gives at least, as such or as that item.
int GetGoodFromReward(int rewardID, GoodsType type);

// What a battle field yields each hour: some goods, or else (None) an item.
GoodsType GetBattleFieldRewardGoodsType(EnumData::BattleFieldRewardType type);
int GetBattleFieldRewardItemId(EnumData::BattleFieldRewardType type);

// Whether gold pays for what a player lacks of these goods.
constexpr bool IsExchangeable(GoodsType type) {
    return type == GoodsType::Food || type == GoodsType::Silver || type == GoodsType::Trace;
}
// How much one gold buys of some goods, and the gold for an amount of them: 1 also for none.
float ExchangeGoldRate(GoodsType type);
int GetExchangeGold(int value, float goldRate);

}  // namespace Util
