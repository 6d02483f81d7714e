// Everything that the player owns as a plain number: how it is called, drawn and counted.
#pragma once

#include <string_view>

#include "core/enums/items.h"
#include "core/enums/modes.h"

namespace Util {

using EnumData::GoodsType;

std::string_view GetGoodsTypeName(GoodsType type);  // a key
// Pictures in the top bar, in the icon atlas and in the item atlas; empty for goods without one.
std::string_view GetCommonMoneySpriteName(GoodsType goodsType);
std::string_view GetGoodsSpriteNameOfIconAtlas(GoodsType goodsType);
std::string_view GetGoodsSpriteNameOfItemAtlas1(GoodsType goodsType);
constexpr std::string_view GetGoodsSpriteAtlasName(GoodsType goodsType) {
    return goodsType == GoodsType::Trace ? "item3" : "item1";
}
// The picture of a ticket or material in the icon atlas; empty for other items.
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

// The item that stands for these goods in rewards; -1 when there is none. Throws for goods that are never
// given.
int GoodTypeToItemID(GoodsType type);
// The least amount of these goods that a reward gives, as goods or as the item that stands for them.
int GetGoodFromReward(int rewardID, GoodsType type);

// The hourly yield of a battle field: goods, or an item when the goods type is None.
GoodsType GetBattleFieldRewardGoodsType(EnumData::BattleFieldRewardType type);
int GetBattleFieldRewardItemId(EnumData::BattleFieldRewardType type);

// Whether gold pays for what a player lacks of these goods.
constexpr bool IsExchangeable(GoodsType type) {
    return type == GoodsType::Food || type == GoodsType::Silver || type == GoodsType::Trace;
}
// How much of these goods one gold buys, and the gold that an amount costs: at least 1, even for an amount of
// 0.
float ExchangeGoldRate(GoodsType type);
int GetExchangeGold(int value, float goldRate);

}  // namespace Util
