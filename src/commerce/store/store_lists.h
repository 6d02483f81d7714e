// What the stores have: lists of the server, kept until they are over, and those that the client makes by
// itself.
#pragma once

#include <vector>

#include "commerce/store/store_item.h"
#include "engine/objects/routine.h"

namespace StoreLists {

using EnumData::ShopMode;

struct List {
    std::vector<StoreItem> items = {};
    DateTime validDate = DateTime::MaxValue;  // others come then
    bool IsOver() const;
};
// None that the server is still to be asked for, and none of a pedlar who has left.
const List* Find(ShopMode mode);
engine::Routine Ask(ShopMode mode);
void Take(const JsonObject& packet);  // of a reply that tells a list

// Whether the store is open in this country, to this player.
bool IsActivatedShopMode(ShopMode mode);
int GetGuildShopGrade();
// The price of the day's next refresh, in gold.
int GetRefreshCost(ShopMode mode, int refreshCount);

}  // namespace StoreLists
