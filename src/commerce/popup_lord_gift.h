// A package that pays out as the player's level rises: to buy it, and to take what is due.
#pragma once

#include <set>

#include "engine/log.h"

class LordGiftButton;

namespace PopupLordGift {

// Tells the button what was bought and taken: places of the gift's rewards.
inline void Show(int /*cashshopId*/, int /*rankupGiftId*/, bool /*isPurchased*/,
                 const std::set<int>& /*taken*/, LordGiftButton&) {
    NOT_BUILT("packages that pay out as the player's level rises");
}

}  // namespace PopupLordGift
