// Draws the contents of boxes for the local game server, by the ratios of their kind.
#pragma once

#include "server/call.h"

struct CashShop;

struct Drawn {
    int itemId = 0, count = 1;  // an Items or Runes id
};
Drawn DrawFromBox(World& world, int boxType);

// Boxes whose rewards the player has seen before paying: whether there are rewards, and giving them.
bool HasChosenBox(Call& call, int cashShopId);
void GiveChosenBox(Call& call, int cashShopId, json::object& given);

// Clients offer a free box once there is a record of it: the first can be taken at once.
void SettleBoxes(const World& world, Holder& player);
