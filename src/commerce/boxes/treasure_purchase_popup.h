// The questions before a box is bought, the request that opens it, and what counts of that.
#pragma once

#include "commerce/boxes/treasure_box_item_info.h"
#include "core/json.h"

namespace TreasurePurchasePopup {

ENUM(TreasureBoxItemType, None, Item, Rune, Goods, EffectPoints)

// One of the things that came out.
struct TreasureBoxResult {
    std::uint64_t srl = 0;  // of a rune that the player has now
    int id = 0;             // of Items; also for goods, which an item stands for
    int count = 0;
    TreasureBoxItemType type = TreasureBoxItemType::None;
    int replaceItemId = 0, replaceItemCount = 0;  // comes by mail in place of what the player had
    int cardTier = 0;                             // how it is shown; 0: by its own tier
    bool isSure = false;                          // the box had to hold such a one

    void Read(const JsonObject& json);
    bool isReplaced() const { return replaceItemId > 0 && replaceItemCount > 0; }
    int GetTier() const;  // runes look like the items that are as rare
};

void CreateTreasurePurchasePopup(const TreasureBoxItemInfo& box, TreasureBoxItemInfo::Way way);

}  // namespace TreasurePurchasePopup
