// The goods in the shops of the local game server.
#pragma once

#include "core/enums/shops.h"
#include "server/call.h"

struct CashShop;

bool IsSubscribed(Call& call, EnumData::SubScriptionType type);
bool HasSeasonPass(Call& call);  // whether the player has bought the pass of this month
// The name by which the device's store knows a product.
std::string ProductId(int cashShopId);
// A product as lists of products tell it.
json::object DescribeProduct(Call& call, const CashShop& row);
// Whether the product's limit lets the player buy one more.
bool CanBuy(Call& call, const CashShop& product);
// Counts the product as bought, and adds what it gives at once to `given`, as replies tell rewards.
void GiveProduct(Call& call, const CashShop& product, json::object& given);
