// What the shops of the local game server sell.
#pragma once

#include "core/enums/shops.h"
#include "server/call.h"

struct CashShop;

bool IsSubscribed(Call& call, EnumData::SubScriptionType type);
// By which the device's store knows a product.
std::string ProductId(int cashShopId);
// As lists of products tell it.
json::object DescribeProduct(Call& call, const CashShop& row);
// Whether its limit lets the player buy one more.
bool CanBuy(Call& call, const CashShop& product);
// Counts it as bought, and tells what it gives at once, as replies tell rewards.
void GiveProduct(Call& call, const CashShop& product, json::object& given);
