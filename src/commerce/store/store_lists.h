// Goods of the stores: lists of the server, kept until they are over, and those that the client makes by
// itself.
#pragma once

#include <vector>

#include "commerce/store/store_item.h"
#include "engine/objects/routine.h"

namespace StoreLists {

using EnumData::ShopMode;

struct List {
    std::vector<StoreItem> items = {};
    DateTime validDate = DateTime::MaxValue;  // the list is replaced then
    bool IsOver() const;
};
// None while the server is still to be asked, and none for a pedlar who has left.
const List* Find(ShopMode mode);
engine::Routine Ask(ShopMode mode);
void Take(const JsonObject& packet);  // takes over the list that a reply tells

// Whether the store is open in this country and to this player.
bool IsActivatedShopMode(ShopMode mode);
int GetGuildShopGrade();
// The price in gold of the day's refresh number `refreshCount`.
int GetRefreshCost(ShopMode mode, int refreshCount);

}  // namespace StoreLists
