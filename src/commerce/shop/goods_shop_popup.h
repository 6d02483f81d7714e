// The question before a product is bought for goods of the game.
#pragma once

class CashShopItemInfo;

namespace GoodsShopPopup {

void Show(const CashShopItemInfo& product);

}  // namespace GoodsShopPopup
