// The questions before a box is bought, the request that opens it, and what counts of that.
#pragma once

#include "commerce/boxes/treasure_box_item_info.h"
#include "core/json.h"

namespace TreasurePurchasePopup {

ENUM(TreasureBoxItemType, None, Item, Rune, Goods, EffectPoints)

// One of the things that came out of a box.
struct TreasureBoxResult {
    std::uint64_t srl = 0;  // the serial of the rune, which the player has now
    int id = 0;             // Items id; goods have an item that stands for them
    int count = 0;
    TreasureBoxItemType type = TreasureBoxItemType::None;
    // the item that comes by mail, because the player has the drawn one already
    int replaceItemId = 0, replaceItemCount = 0;
    int cardTier = 0;     // the tier that the card shows; 0: that of the item
    bool isSure = false;  // the box guarantees one of this tier

    void Read(const JsonObject& json);
    bool isReplaced() const { return replaceItemId > 0 && replaceItemCount > 0; }
    int GetTier() const;  // runes have the tier of items that are as rare
};

void CreateTreasurePurchasePopup(const TreasureBoxItemInfo& box, TreasureBoxItemInfo::Way way);

}  // namespace TreasurePurchasePopup
