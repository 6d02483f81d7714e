// What the shops of the local game server sell.
#pragma once

#include "server/call.h"

struct CashShop;

// By which the device's store knows a product.
std::string ProductId(int cashShopId);
// As lists of products tell it.
json::object DescribeProduct(Call& call, const CashShop& row);
// Whether its limit lets the player buy one more.
bool CanBuy(Call& call, const CashShop& product);
// Counts it as bought, and tells what it gives at once, as replies tell rewards.
void GiveProduct(Call& call, const CashShop& product, json::object& given);
