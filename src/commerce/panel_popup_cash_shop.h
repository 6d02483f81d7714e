// The shop in which goods are bought for gold, and gold for money.
#pragma once

namespace PanelPopupCashShop {

void Show();

}  // namespace PanelPopupCashShop
