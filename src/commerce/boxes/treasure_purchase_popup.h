// The questions before a box is bought, and the request that opens it.
#pragma once

#include "commerce/boxes/treasure_box_item_info.h"
#include "engine/log.h"

namespace TreasurePurchasePopup {

inline void CreateTreasurePurchasePopup(const TreasureBoxItemInfo&, TreasureBoxItemInfo::Way) {
    NOT_BUILT("buying boxes");
}

}  // namespace TreasurePurchasePopup
